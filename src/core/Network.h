#pragma once

#include "base/Global.h"
#include "base/Json.h"
#include "base/Life.h"
#include "core/CookieJar.h"
#include "core/Failure.h"
#include "core/ReplyStamp.h"
#include "platform/Transport.h"

#include <map>
#include <vector>

// The one road to the game server: the scrambled envelope, retries, cookies, the captcha gate and the reply check.
//
// Every exchange ends in exactly one of its two callbacks, never inside the call that began it, and both are let go of
// right then. Both may be left out. A failure without a callback is only logged: what the player must know of takes
// `showFailure(title)` or its like.
//
// A request is tried again only if it never left. One whose reply is lost or can't be read fails, for the server may
// have carried it out, unless it `isRepeatable`.
class Network {
public:
    using ReplyCheck = std::function<std::optional<Failure>(const Json& data)>;

    struct Request {
        // One of the `API_` paths.
        std::string_view path{};
        Json body{};
        FailureCallback onFailure{};
        // Gets the reply's "data".
        std::function<void(const Json& data)> onReply{};
        // In its place, for a call that reads more than "data", or less: gets all of any reply whose status is true.
        std::function<void(const Json& reply)> onWholeReply{};
        // What "data" must hold, or else the request has failed.
        std::vector<std::string> required{};
        // It is tried again also when its reply is lost or spoiled. Only for a call that changes nothing the second
        // time: one that reads, sets something to what it is by then, or leads into a battle that is there. Never for
        // one that would spend, give, bid or make anything again.
        bool isRepeatable = false;
        // For a call that signs a player in. A reply that fails this check, or any other, leaves no cookie behind.
        ReplyCheck checkSignIn{};
    };

    // An exchange without the envelope, but with the retries and the cookies of its host.
    struct WebRequest {
        std::string url{};
        std::string method = "GET";
        // A form, already encoded.
        std::string body{};
        FailureCallback onFailure{};
        // Gets any whole reply, whatever its status.
        std::function<void(const HttpReply&)> onReply{};
        // As for a `Request`. A GET need not say so.
        bool isRepeatable = false;
    };

    void request(Request request);
    void webRequest(WebRequest request);

    // The request as it is: no envelope, no retries, no cookies. For downloads.
    void plainNetworkRequest(HttpRequest request, std::function<void(const HttpReply&)> onReply);

    // The content type of a form, and the cookies of that host.
    HttpHeaders getDefaultHeader(const std::string& host) const;

    // The reply whose callback is running. Outside one it is a blank, which is older than none.
    const ReplyStamp& currentReply() const { return currentReply_; }

    // Call when the player is loaded anew. What was asked before belongs to the earlier player: it ends in its failure
    // callback, whatever the server answers.
    void beginSession();

    // While the server wants a captcha solved, battles, quests and gold collections wait behind the captcha overlay, as
    // does one that it has refused for that. They fail if the player leaves it for good: a dialog in its place may
    // still lead back to it.
    bool needsCaptcha() const { return needsCaptcha_; }
    // The captcha is solved: sends all that waits. `busy` is kept until the last of them has ended.
    void resumeRequests(const std::shared_ptr<const void>& busy = {});

private:
    struct Exchange {
        HttpRequest request;
        FailureCallback onFailure;
        std::function<void(const HttpReply&)> onWebReply;
        std::function<void(const Json&)> onData;
        std::function<void(const Json&)> onWholeReply;
        std::vector<std::string> required;
        ReplyCheck checkSignIn;
        bool isEnveloped = false;
        bool isGated = false;
        // Behind the captcha.
        bool hasWaited = false;
        Life::Watch session;
        int number = 0;
        int retryCount = 0;
        std::shared_ptr<const void> busy;
    };

    int keep(Exchange exchange);
    Exchange take(int id);
    void send(int id);
    void receive(int id, const HttpReply& reply);
    void handOut(int id, const HttpReply& reply);
    void readEnvelope(int id, const HttpReply& reply, const Json& content);
    void fail(int id, const Failure& failure);
    void hold(int id);
    void giveUpHeld();

    Life life_;
    Life session_{life_};
    Life captchaWatch_{life_};
    CookieJar cookies_;
    bool needsCaptcha_ = false;
    // The callbacks stay here, not with the transport or a timer, so that none outlives the network.
    std::map<int, Exchange> exchanges_;
    int lastId_ = 0;
    int requestCount_ = 0;
    ReplyStamp currentReply_;
    std::vector<int> held_;
};

inline Network& network = globalPlace<Network>.object;

// The one check of a game-server reply: nothing if it is a success whose "data" holds all that is required.
std::optional<Failure> checkForErrors(const Json& reply, const std::vector<std::string>& required = {});
