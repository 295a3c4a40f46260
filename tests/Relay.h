#pragma once

#include "platform/Tcp.h"
#include "scene/Stage.h"

// Stands between the game and a port of a real server, and spoils what the server sends when it is told to.
class Relay {
public:
    explicit Relay(int serverPort) : serverPort_(serverPort) {}

    int port() const { return listener_.port().value(); }
    // From now on, once a frame.
    void run()
    {
        stage.enterFrame.connect(life_, [this] { pump(); });
    }

    // Of the next piece of at least that size only half gets through, and then the connection breaks.
    void cutInHalf(std::size_t size = 1) { sizeToCut_ = size; }
    // The next piece that comes while the condition holds is lost, and the connection breaks.
    void loseWhen(std::function<bool()> condition) { loses_ = std::move(condition); }
    // Goes out ahead of the next piece.
    void slipIn(std::string bytes) { slippedIn_ = std::move(bytes); }

private:
    struct Connection {
        std::unique_ptr<Socket> client;
        std::unique_ptr<Socket> server;
    };

    void pump()
    {
        while (auto client = listener_.accept())
            connections_.push_back({std::move(client), connectTcp("127.0.0.1", serverPort_)});
        std::erase_if(connections_, [this](const Connection& connection) { return !carry(connection); });
    }

    // Says whether the connection still stands.
    bool carry(const Connection& connection)
    {
        const auto& [client, server] = connection;
        const bool stands = client->state() != Socket::State::Closed && server->state() != Socket::State::Closed;
        server->send(client->receive());
        const std::string piece = server->receive();
        if (piece.empty())
            return stands;
        if (loses_ && loses_()) {
            loses_ = {};
            return false;
        }
        if (sizeToCut_ && piece.size() >= *sizeToCut_) {
            sizeToCut_.reset();
            client->send(piece.substr(0, piece.size() / 2));
            return false;
        }
        client->send(std::exchange(slippedIn_, {}) + piece);
        return stands;
    }

    int serverPort_;
    TcpListener listener_{"127.0.0.1", 0};
    std::vector<Connection> connections_;
    std::optional<std::size_t> sizeToCut_;
    std::function<bool()> loses_;
    std::string slippedIn_;
    Life life_;
};
