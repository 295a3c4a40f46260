/*
 * Names the server path that receives the items of the heroes.
 */
#pragma once

inline constexpr char API_SetHeroItems[] = "cards/equipheroitems";
