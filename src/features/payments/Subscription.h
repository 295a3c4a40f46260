#pragma once

#include "features/payments/Payment.h"

// The special membership. It is bought like any product, by `SKComponent.buy`.
Purchase membership();

// ---- Nothing in the game calls these.

// Asks the store whether that subscription is running.
void checkSubscription(const std::string& productId, std::function<void(bool isActive)> onAnswer);

// The listener gets the game server's whole reply.
using SubscriptionListener = std::function<void(const Json& reply)>;
void checkSubscriptionWithServer(const Payment::Proof& proof, SubscriptionListener listener, FailureCallback onFailure);
void cancelSubscription(const Payment::Proof& proof, SubscriptionListener listener, FailureCallback onFailure);
