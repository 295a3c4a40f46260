/*
 * Gives the path for reporting the player's tutorial step to the server.
 */
#pragma once

inline constexpr char API_TutorialStateSet[] = "player/tutorial";
