#pragma once

#include "base/BuildSettings.h"

// How requests and replies travel between the client and the game server: JSON, scrambled with the key they share.
class Envelope {
public:
    explicit Envelope(const BuildSettings& settings) : key_(settings.key("server")) {}

    // A request is a form with the fields "edata" and "version".
    std::string wrapRequest(const Json& body) const;
    std::optional<Json> unwrapRequest(std::string_view form) const;

    std::string wrapReply(const Json& reply) const;
    std::optional<Json> unwrapReply(std::string_view text) const;

private:
    std::string key_;
};
