#pragma once

// The banners with which the home screen now and then invites the player elsewhere.
namespace HomeNotices {

// Draws one of them at most every four hours, and brings out all banners that are waiting.
void checkForRandomNotificationDisplay();
// The banner of a draw from 1 to 20, if it has one and that suits the player.
void post(int draw);

} // namespace HomeNotices
