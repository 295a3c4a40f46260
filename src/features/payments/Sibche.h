#pragma once

#include "base/Signal.h"
#include "core/Failure.h"

// The player's account at the Sibche store, which has a web service of its own.
namespace Sibche {

struct User {
    std::string email{};
    std::string password{};
};

// Whoever has last logged in or registered. The password is only ever in the phone's protected storage.
User sibcheUser();

// These two remember the user if they succeed.
void logIn(const User& user, Action onSuccess, FailureCallback onFailure);
void registerUser(const User& user, const std::string& name, Action onSuccess, FailureCallback onFailure);
void recoverPassword(const std::string& email, Action onSuccess, FailureCallback onFailure);

// Opens the payment for that product, or the login if the store doesn't know the player.
// Nothing in the game calls it.
void checkUserLogin(const std::string& productId);

} // namespace Sibche
