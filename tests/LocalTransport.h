#pragma once

#include "base/Life.h"
#include "base/Url.h"
#include "server/Server.h"

#include <deque>
#include <variant>

namespace standin {

// What can go wrong with an answer.
enum class Fault {
    // The server has done its work, but its answer is spoiled, or never comes.
    Garbage,
    Empty,
    CutInHalf,
    Lost,
    // The server never hears of it: of a game-server request with all its retries, or of one try.
    NoConnection,
    Hiccup,
};

// All of a reply, "status" and the rest, as the client is to see it once unscrambled.
struct WholeReply {
    Json reply;
};

// Given in place of the server's answer. A Json is the "data" of a success, or for a GET the whole body.
using Substitute = std::variant<Fault, Refusal, Json, WholeReply, Page>;

// The way to a server in the same process, for tests and tools: no socket, no thread, no real time. A request reaches
// the server at once; its answer, like all that the hub pushes, comes when the clock has moved on.
class LocalTransport final : public Transport {
public:
    static constexpr double usualDelay = 50;

    struct Sent {
        HttpRequest request;
        std::string path;
        // What the envelope held, or else the fields of the form or the query.
        Json body;
    };

    // The clock counts milliseconds. The server must outlive the transport, and the transport its sockets.
    LocalTransport(Server& server, std::function<double()> clock) : server_(server), clock_(std::move(clock)) {}

    void request(HttpRequest request, std::function<void(const HttpReply&)> onReply) override;
    std::unique_ptr<Socket> connect(const std::string& host, int port) override;
    void poll() override;

    // Keeps answers and pushed records back, and lets them come.
    void hold() { isHolding_ = true; }
    void release() { isHolding_ = false; }
    // While the server can't be reached, no request and no connection gets through, and the hub's lines are cut.
    void setReachable(bool isReachable);
    // The hub's lines look open, but carry nothing any more. New ones do.
    void muteLines() { signal_.renew(); }
    // For the next request to that path. Several are used up in their order.
    void answer(std::string_view path, Substitute substitute);
    // The next answer from that path is so many milliseconds late, and others overtake it.
    void delay(std::string_view path, double time) { delays_[std::string(path)] = time; }
    // Asked about each request for which no substitute is waiting.
    std::function<std::optional<Substitute>(const std::string& path)> meddle;
    // May change the "data" of each of the server's own replies on its way.
    std::function<void(const std::string& path, Json& data)> tamper;

    // Every try counts, also one that found no connection.
    const std::vector<Sent>& sent() const { return sent_; }
    // The bodies of the requests to that path.
    std::vector<Json> requests(std::string_view path) const;
    int connectionAttempts() const { return connectionAttempts_; }
    bool isIdle() const { return pending_.empty(); }

private:
    class HubSocket;

    struct Pending {
        double dueAt;
        HttpReply reply;
        std::function<void(const HttpReply&)> onReply;
    };

    HttpReply replyTo(const HttpRequest& request, const Url& url, bool isEnveloped);
    HttpReply tampered(HttpReply reply, const std::string& path, bool isEnveloped) const;
    HttpReply spoil(const HttpRequest& request, Fault fault);
    bool isDue(double time) const { return !isHolding_ && time <= clock_(); }

    Server& server_;
    std::function<double()> clock_;
    bool isHolding_ = false;
    bool isReachable_ = true;
    int connectionAttempts_ = 0;
    std::map<std::string, std::deque<Substitute>> substitutes_;
    std::map<std::string, double> delays_;
    // The next one first.
    std::deque<Pending> pending_;
    std::vector<Sent> sent_;
    // Ending it cuts the lines to the hub.
    Life lines_;
    // Ending it silences them.
    Life signal_;
};

} // namespace standin
