#pragma once

#include "base/Json.h"
#include "core/HubFrames.h"

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace standin {

// Passes records on to the lines that have subscribed to their channel. It only sees bytes: whoever has the sockets
// carries them in and out.
class Hub {
public:
    // All lines listen to it.
    static constexpr char everyone[] = "everyone";

    // What the game server does about what comes in.
    struct Duties {
        // What a line hears that begins to listen to a channel: what has been said in that room, and the news of a live
        // battle.
        std::function<std::vector<Json>(const std::string& channel)> recall{};
        // Publishes what somebody has written in a room, if it may be.
        std::function<void(const std::string& channel, const Json& record)> takeChat{};
    };

    // One client's connection. It is part of the hub for as long as somebody holds it.
    struct Line {
        // For the client. Whoever sends it takes it away.
        std::string output{};
        std::set<std::string> channels{everyone};
        HubFrameReader reader;
        // Whoever has the socket hangs up when it no longer is.
        bool isWelcome = true;

        bool hasNoChannel() const { return channels.size() == 1; }
    };

    Hub(std::string key, Duties duties) : key_(std::move(key)), duties_(std::move(duties)) {}

    std::shared_ptr<Line> connect();
    // Takes bytes from a client, in pieces of any size. Of a great many frames only some are dealt with at once, so
    // call it again soon, whether or not there are more bytes.
    void receive(Line& line, std::string_view bytes);

    void publish(const std::string& channel, const Json& record);
    bool hasSubscribers(const std::string& channel) const;
    // All that somebody listens to.
    std::set<std::string> channels() const;

private:
    void subscribe(Line& line, const std::string& channel) const;
    void takeRecord(const Line& sender, const Json& record) const;
    std::string frame(const Json& record) const;

    std::string key_;
    Duties duties_;
    std::vector<std::weak_ptr<Line>> lines_;
};

} // namespace standin
