/*
 * Keeps a connection to the hub alive and loses no subscription or unsent record when it breaks.
 * `channels_` and `unsent_` outlast the socket: a new one subscribes to all channels again and
 * sends what wasn't confirmed. `enterFrame` does the regular work, from confirming and sending to
 * reading and noticing the end, after which `lose` plans the next try. `line_` lives as long as
 * one connection and takes its frame handler and planned retry with it.
 */
#include "features/chat/QuillhubClient.h"

#include "base/Log.h"
#include "platform/Platform.h"
#include "scene/Stage.h"

namespace {

constexpr int mostCountedReconnects = 3;
// The wait for the next try doubles from the one to the other.
constexpr int shortestPause = 1000;
constexpr int longestPause = 16000;

} // namespace

std::unique_ptr<QuillhubClient> QuillhubClient::create(std::string server, int port)
{
    if (server.empty() || port == 0) {
        log("Quillhub requires server and port to be specified");
        return nullptr;
    }
    return std::unique_ptr<QuillhubClient>(new QuillhubClient(std::move(server), port));
}

QuillhubClient::QuillhubClient(std::string server, int port)
    : server_(std::move(server)), port_(port), key_(platform.settings.key("hub")), pause_(shortestPause)
{
    socketConnect();
}

void QuillhubClient::subscribe(const std::string& channel, Callback callback)
{
    log3("hub/subscribe: channel=", channel);
    channels_.insert(channel);
    // Channel and callback are stored before the hub is told: without a socket `tellHub` may
    // reconnect, which needs a callback and subscribes to what `channels_` holds.
    callback_ = std::move(callback);
    tellHub(HubFrame::Kind::Subscribe, channel);
}

void QuillhubClient::unsubscribeChannel(const std::string& channel)
{
    log3("hub/unsubscribeChannel", channel);
    channels_.erase(channel);
    tellHub(HubFrame::Kind::Unsubscribe, channel);
}

// False may also mean that the record is waiting for the connection to open.
bool QuillhubClient::publish(const Json& message)
{
    if (!sock_ && !reconnect())
        return false;
    unsent_.push_back(message);
    sendUnsent();
    return isConnected();
}

std::vector<Json> QuillhubClient::takeUnsent()
{
    onTheWay_ = 0;
    return std::exchange(unsent_, {});
}

bool QuillhubClient::reconnect()
{
    if (!callback_)
        return false;
    if (!sock_) {
        log2("hub/reconnect: attempt to reconnect...");
        socketConnect();
    }
    return true;
}

// Half a frame left in the buffer would spoil the next connection's first. With the count at 0,
// records sent but not confirmed go out again.
void QuillhubClient::unsubscribe()
{
    line_.renew();
    sock_.reset();
    buffer_.clear();
    onTheWay_ = 0;
}

void QuillhubClient::removeHub()
{
    unsubscribe();
    channels_.clear();
    unsent_.clear();
    reconnectCounter_ = 0;
    pause_ = shortestPause;
}

void QuillhubClient::socketConnect()
{
    unsubscribe();
    sock_ = platform.transport->connect(server_, port_);
    for (const std::string& channel : channels_)
        tellHub(HubFrame::Kind::Subscribe, channel);
    stage.enterFrame.connect(line_, [this] { enterFrame(); });
}

// Without a line there is nothing to tell: the next one subscribes to the channels as they are then.
void QuillhubClient::tellHub(HubFrame::Kind kind, const std::string& channel)
{
    if (sock_) {
        sock_->send(HubFrame{kind, channel}.encode(key_));
    } else if (reconnectCounter_ < mostCountedReconnects) {
        ++reconnectCounter_;
        reconnect();
    }
}

void QuillhubClient::sendUnsent()
{
    // `onTheWay_` counts the records at the front that have been sent: with 2 of 5 on the way,
    // this sends the last three.
    if (isConnected())
        for (; onTheWay_ < std::ssize(unsent_); ++onTheWay_)
            sock_->send(HubFrame{HubFrame::Kind::Record, unsent_[onTheWay_].dump()}.encode(key_));
}

void QuillhubClient::enterFrame()
{
    // Asked first, so that what came just before the end is still read.
    const Socket::State state = sock_->state();
    // Before `sendUnsent` raises the count, or records sent just now would pass for delivered.
    if (onTheWay_ > 0 && sock_->hasDelivered())
        unsent_.erase(unsent_.begin(), unsent_.begin() + std::exchange(onTheWay_, 0));
    if (state == Socket::State::Open) {
        pause_ = shortestPause;
        sendUnsent();
    }
    buffer_.append(sock_->receive());

    // A callback may end this connection or destroy the client. The watch tells, and then no
    // member may be touched.
    const Life::Watch line = line_.watch();
    while (const auto frame = buffer_.next()) {
        const auto record = frame->kind == HubFrame::Kind::Record ? Json::parse(frame->payload) : std::nullopt;
        if (record && callback_)
            shield([&] { callIfSet(*callback_, *record); });
        if (!line.isAlive())
            return;
    }
    if (state == Socket::State::Closed)
        lose();
}

void QuillhubClient::lose()
{
    // Once, not at every try.
    if (pause_ == shortestPause)
        log("hub/connect: connection error:", sock_->error());
    // Before the retry is planned, since this renews `line_` and would cancel it. The pauses run
    // 1000, 2000, 4000, 8000, 16000 and stay there until a connection opens.
    unsubscribe();
    stage.after(line_, pause_, [this] { reconnect(); });
    pause_ = std::min(2 * pause_, longestPause);
}
