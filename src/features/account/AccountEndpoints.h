/*
 * Holds the server paths of the account calls; the captcha picture's is appended to
 * `Constants.API_Path`.
 */
#pragma once

inline constexpr char API_Captcha[] = "bot/getcaptcha";
inline constexpr char API_SubmitCaptcha[] = "bot/challengeresponse";
inline constexpr char API_SetEmail[] = "player/setemail";
inline constexpr char API_SET_MOBILE_NUMBER[] = "player/setmobilenumber";
inline constexpr char API_VERIFY_MOBILE_NUMBER[] = "player/verifymobilenumber";
