#pragma once

#include "platform/Transport.h"

#include <optional>

namespace standin {

// Takes HTTPS requests, on threads of its own, for as long as it lives.
class HttpsPort {
public:
    struct Options {
        std::string address{};
        // 0 takes any that is free.
        int port = 0;
        std::string certificatePath{};
        std::string keyPath{};
        // Called from many threads at once.
        std::function<HttpReply(const HttpRequest&)> handle{};
    };

    explicit HttpsPort(Options options);
    ~HttpsPort();

    // Nothing if the port could not be had.
    std::optional<int> port() const { return port_; }

private:
    struct Listener;

    std::unique_ptr<Listener> listener_;
    std::optional<int> port_;
};

} // namespace standin
