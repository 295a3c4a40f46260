/*
 * Asks the server for the ids of the collected cards and hands them to the caller, who has to
 * store them if they are to be kept.
 */
#include "features/collection/CardCollection.h"

#include "base/Fields.h"
#include "base/Signal.h"
#include "core/Analytics.h"
#include "core/Network.h"
#include "features/collection/CollectionEndpoints.h"

void getCardCollection(std::function<void(const std::vector<int>&)> onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Collection Called");
    // The reply is declared to require "collection", which is read here without a further check.
    const auto take = [=](const Json& data) { callIfSet(onSuccess, data["collection"].as<std::vector<int>>()); };
    network.request({.path = API_CardCollection,
                     .onFailure = onFailure,
                     .onReply = take,
                     .required = {"collection"},
                     .isRepeatable = true});
}
