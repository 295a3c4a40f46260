#pragma once

#include "base/Signal.h"
#include "platform/Transport.h"
#include "platform/practice/Content.h"

#include <deque>

// Lies between the game and its transport, so that the practice phone can use the same line. The game's replies wait
// here for its own `poll`: none reaches it while it is suspended behind the browser.
class Antenna final : public Transport {
public:
    explicit Antenna(std::unique_ptr<Transport> line) : line_(std::move(line)) {}

    void request(HttpRequest request, std::function<void(const HttpReply&)> onReply) override;
    std::unique_ptr<Socket> connect(const std::string& host, int port) override { return line_->connect(host, port); }
    void poll() override;

    // For the phone's own requests.
    Transport& line() { return *line_; }

    Signal<const TextMessage&> textMessage;

private:
    std::deque<Action> arrived_;
    std::unique_ptr<Transport> line_;
};
