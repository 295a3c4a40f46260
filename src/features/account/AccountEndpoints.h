#pragma once

inline constexpr char API_Captcha[] = "bot/getcaptcha";
