#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Names in any case; a name may occur more than once.
using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

// The values of all headers of that name, in their order.
std::vector<std::string> headerValues(const HttpHeaders& headers, std::string_view name);

struct HttpRequest {
    std::string url{};
    std::string method = "GET";
    HttpHeaders headers{};
    std::string body{};
    // Milliseconds for the whole exchange.
    int timeout = 30000;
    // It does no harm if the server gets it twice. A GET need not say so.
    bool isRepeatable = false;

    bool mayArriveTwice() const { return isRepeatable || method == "GET"; }
};

struct HttpReply {
    static constexpr int noReply = -1;

    // The exchange broke off or never began. A whole reply with a status such as 404 is no error here.
    bool isError = false;
    int status = noReply;
    std::string response{};
    HttpHeaders responseHeaders{};
    // Not a byte of the request went out. After any other error the server may have done what was asked.
    bool hasNeverLeft = false;

    bool isOk() const { return !isError && status == 200; }
};

// A TCP connection that never blocks. Destroying it closes it.
class Socket {
public:
    enum class State { Connecting, Open, Closed };

    virtual ~Socket() = default;

    virtual State state() = 0;
    // What can't go out now is kept and sent later, in order.
    virtual void send(std::string_view bytes) = 0;
    // Whether all of it has reached the other machine; once it is closed, whether it had by then.
    virtual bool hasDelivered() = 0;
    // What has arrived since the last call.
    virtual std::string receive() = 0;
    // Why it closed.
    virtual std::string error() const = 0;
};

// The way to other machines: the real network, or in tests the stand-in server in the same process.
class Transport {
public:
    virtual ~Transport() = default;

    // `onReply` runs exactly once, from a later `poll`, and is let go of right after. The request goes out at most
    // once, unless it `mayArriveTwice`.
    virtual void request(HttpRequest request, std::function<void(const HttpReply&)> onReply) = 0;
    virtual std::unique_ptr<Socket> connect(const std::string& host, int port) = 0;

    // Hands out the replies that have come. Called once a frame.
    virtual void poll() = 0;
};
