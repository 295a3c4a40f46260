#pragma once

#include "platform/Transport.h"

#include <optional>

// Returns at once; the name is looked up and the connection made in the background.
std::unique_ptr<Socket> connectTcp(const std::string& host, int port);

// A port that takes connections and never blocks.
class TcpListener {
public:
    // Port 0 takes any that is free.
    TcpListener(const std::string& address, int port);
    ~TcpListener();
    TcpListener(const TcpListener&) = delete;
    TcpListener& operator=(const TcpListener&) = delete;

    // Nothing if the port could not be had.
    std::optional<int> port() const { return port_; }
    // Null while nobody is waiting.
    std::unique_ptr<Socket> accept();

private:
    int descriptor_ = -1;
    std::optional<int> port_;
};
