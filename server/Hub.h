#pragma once

#include "base/Json.h"
#include "core/HubFrames.h"

#include <memory>
#include <set>
#include <string>
#include <vector>

namespace standin {

// Passes records on to the lines that have subscribed to their channel. It only sees bytes: whoever has the sockets
// carries them in and out.
class Hub {
public:
    // One client's connection. It is part of the hub for as long as somebody holds it.
    struct Line {
        // For the client. Whoever sends it takes it away.
        std::string output{};
        std::set<std::string> channels{};
        HubFrameReader reader;
    };

    explicit Hub(std::string key) : key_(std::move(key)) {}

    std::shared_ptr<Line> connect();
    // Takes bytes from a client, in pieces of any size.
    void receive(Line& line, std::string_view bytes);

    void publish(const std::string& channel, const Json& record);
    bool hasSubscribers(const std::string& channel) const;

private:
    void passOnChat(const Line& sender, const Json& record);
    void deliver(const std::set<std::string>& channels, const Json& record);

    std::string key_;
    std::vector<std::weak_ptr<Line>> lines_;
};

} // namespace standin
