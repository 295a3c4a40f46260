#pragma once

#include "base/Json.h"
#include "base/Life.h"
#include "core/HubFrames.h"
#include "platform/Transport.h"

#include <set>
#include <vector>

// The line to the hub: it subscribes to channels, publishes records, and hands each record that comes to one callback,
// without knowing what they mean. Nothing here waits. A line that breaks is made again, with all its channels.
//
// The callback may do anything to the client, even destroy it.
class QuillhubClient {
public:
    using Callback = std::function<void(const Json& record)>;

    // Begins to connect at once. Null for a build that has no hub.
    static std::unique_ptr<QuillhubClient> create(std::string server, int port);

    // The callback takes the place of the last one, for all channels.
    void subscribe(const std::string& channel, Callback callback = {});
    void unsubscribeChannel(const std::string& channel);
    // Says whether there is a line to carry the record. It is kept until it has arrived, and goes out again on the next
    // line if this one breaks before. So it may arrive twice.
    bool publish(const Json& message);

    // Those that haven't arrived yet. They are the caller's now.
    std::vector<Json> takeUnsent();

    // Connects now if there is no line. False before the first `subscribe`.
    bool reconnect();
    // Closes the line and drops what it has brought; the channels are remembered.
    void unsubscribe();
    // Closes the line and forgets the channels. The next `subscribe` starts afresh.
    void removeHub();

    bool isConnected() const { return sock_ && sock_->state() == Socket::State::Open; }

private:
    QuillhubClient(std::string server, int port);

    void socketConnect();
    void tellHub(HubFrame::Kind kind, const std::string& channel);
    void sendUnsent();
    void enterFrame();
    void lose();

    std::string server_;
    int port_;
    std::string key_;
    std::unique_ptr<Socket> sock_;
    HubFrameReader buffer_{key_};
    std::set<std::string> channels_;
    std::optional<Callback> callback_;
    // The oldest first, and how many of them are on their way.
    std::vector<Json> unsent_;
    std::ptrdiff_t onTheWay_ = 0;
    // Connections that a change of channels has asked for ahead of their time.
    int reconnectCounter_ = 0;
    int pause_;
    // Of the polling of one connection, or of the wait for the next.
    Life line_;
};
