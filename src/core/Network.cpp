/*
 * Carries every exchange from the call to its callback. Each is kept in a map under its own id,
 * and transport and timers know only that id. A request or web request goes through send, receive
 * and handOut, which retries, fails or delivers it; replies of the game server pass through
 * readEnvelope as well. Gated requests wait in held_ while a captcha is wanted, until
 * resumeRequests or giveUpHeld empties that list. An exchange leaves the map just before its
 * callback runs, so the callback may begin new requests.
 */
#include "core/Network.h"

#include "base/Log.h"
#include "base/Url.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Envelope.h"
#include "core/ErrorController.h"
#include "platform/HttpDate.h"
#include "platform/Platform.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

namespace {

// Set by send alone: a plain request keeps the timeout that it came with.
constexpr int timeout = 15000;
constexpr int retryPause = 1000;
// How long no overlay may be open before the captcha counts as given up.
constexpr int captchaPatience = 1000;

Failure unanswered(const char* text, bool hasNeverLeft = false)
{
    return {.text = text, .isUnanswered = true, .hasNeverLeft = hasNeverLeft};
}

bool isBehindCaptcha(std::string_view path)
{
    return path == API_Battle || path == API_Quest || path == API_CollectGold;
}

// What never left can't have been carried out, so it may go again whatever it does. Otherwise the
// request itself must allow a second arrival.
bool mayTryAgain(const HttpRequest& request, const HttpReply& reply)
{
    return reply.hasNeverLeft || request.mayArriveTwice();
}

// Null if it can't be read.
Json unwrap(const HttpReply& reply)
{
    return Envelope(platform.settings).unwrapReply(reply.response).value_or(Json());
}

// The signs are sought anywhere in the lower-cased name, so "AccessToken" is caught by "token".
bool isSecret(std::string_view name, const Json& value)
{
    constexpr std::string_view signs[] = {"key",   "mail", "pass",  "phone",  "mobile",    "address", "realname",
                                          "birth", "udid", "token", "ticket", "signature", "receipt", "google_id"};
    // A code that is a text is one that the player typed; the server's error codes are numbers.
    return (name == "code" && value.isText()) ||
           std::ranges::any_of(signs, [name = lowerCase(name)](auto sign) { return name.find(sign) != name.npos; });
}

// Debug builds show their log on a screen, and players send pictures of it.
Json withoutSecrets(const Json& value)
{
    // Single values are copied, while arrays and objects start empty and are refilled below, so
    // that masking reaches members at any depth.
    Json result = value.isArray() ? Json::array() : value.isObject() ? Json::object() : value;
    for (const Json& item : value.items())
        result.push(withoutSecrets(item));
    for (const auto& [name, member] : value.members())
        result.set(name, isSecret(name, member) ? "***" : withoutSecrets(member));
    return result;
}

void logBody(std::string_view what, std::string_view path, const Json& body)
{
    if (Log::_debugMode)
        log3(what, path, withoutSecrets(body).dump());
}

} // namespace

// The order decides which text comes out. A success must have "data" with all that is required.
// Otherwise a code in "data" goes to ErrorController, with the bare code to fall back on, and only
// then does the reply's own "error" count.
std::optional<Failure> checkForErrors(const Json& reply, const std::vector<std::string>& required)
{
    const Json& data = reply["data"];
    if (!reply.isObject())
        return unanswered("Response error (Invalid JSON)");

    if (reply["status"] == true) {
        if (data.isNull())
            return Failure{"Response did not contain data field"};
        if (!data.hasAll(required))
            return Failure{"Response error detected, please try again or contact support for help."};
        return {};
    }

    if (const auto code = data["code"].asText())
        return Failure{ErrorController.getErrorMessage(data).value_or(*code), data["code"].as<std::optional<int>>()};
    const std::string reason = reply["error"].text();
    return Failure{reason.empty() ? "Response did not return success status" : reason};
}

void Network::request(Request request)
{
    const Json body = request.body.isNull() ? Json{{"client", "iOS"}} : std::move(request.body);
    logBody("request is :", request.path, body);
    const std::string url = concat(Constants.API_Path, request.path);
    send(keep({.request = {.url = url,
                           .method = "POST",
                           .body = Envelope(platform.settings).wrapRequest(body),
                           .isRepeatable = request.isRepeatable},
               .onFailure = std::move(request.onFailure),
               .onData = std::move(request.onReply),
               .onWholeReply = std::move(request.onWholeReply),
               .required = std::move(request.required),
               .checkSignIn = std::move(request.checkSignIn),
               .isEnveloped = true,
               .isGated = isBehindCaptcha(request.path)}));
}

void Network::webRequest(WebRequest request)
{
    send(keep({.request = {.url = request.url,
                           .method = request.method,
                           .body = request.body,
                           .isRepeatable = request.isRepeatable},
               .onFailure = std::move(request.onFailure),
               .onWebReply = std::move(request.onReply)}));
}

void Network::plainNetworkRequest(HttpRequest request, std::function<void(const HttpReply&)> onReply)
{
    // Only the callback is kept, since this path bypasses send and handOut. A new session doesn't
    // end it either: the reply is delivered without a look at the session.
    const int id = keep({.onWebReply = std::move(onReply)});
    platform.transport->request(
        std::move(request), life_.guard([this, id](const HttpReply& reply) { callIfSet(take(id).onWebReply, reply); }));
}

void Network::beginSession()
{
    // This ends the watches that keep has handed out. Exchanges under way notice it when their
    // reply comes or before their next try.
    session_.renew();
    // They now belong to an earlier session, so they fail instead of going out.
    resumeRequests();
}

void Network::resumeRequests(const std::shared_ptr<const void>& busy)
{
    // Cleared before the loop, or send would put each gated request straight back into held_.
    needsCaptcha_ = false;
    captchaWatch_.renew();
    for (const int id : std::exchange(held_, {})) {
        exchanges_.at(id).busy = busy;
        send(id);
    }
}

// Ids count up from 1 and aren't reused, so a late timer or reply can't meet another exchange.
int Network::keep(Exchange exchange)
{
    exchange.session = session_.watch();
    exchanges_.emplace(++lastId_, std::move(exchange));
    return lastId_;
}

// The id must still be in the map, for an empty node has nothing to give. Every path that ends an
// exchange therefore takes it once and returns.
Network::Exchange Network::take(int id)
{
    return std::move(exchanges_.extract(id).mapped());
}

void Network::send(int id)
{
    Exchange& exchange = exchanges_.at(id);
    // It would go out with the cookie of the new player.
    if (!exchange.session.isAlive()) {
        // Failing through a timer keeps the callback out of the call that began the exchange.
        stage.after(life_, 0, [this, id] { fail(id, unanswered("Network error")); });
        return;
    }
    if (exchange.isGated && needsCaptcha_)
        return hold(id);

    // Each try gets a new number. If the first went out as 7 and another request as 8, the retry
    // is 9 and counts as asked after both.
    exchange.number = ++requestCount_;
    // The kept request stays untouched for further tries. The headers are made afresh each time,
    // so a retry carries the cookies that have come in since.
    HttpRequest request = exchange.request;
    request.timeout = timeout;
    request.headers = getDefaultHeader(Url::parse(request.url).host);
    platform.transport->request(std::move(request),
                                life_.guard([this, id](const HttpReply& reply) { receive(id, reply); }));
}

void Network::receive(int id, const HttpReply& reply)
{
    // Filled in before handOut, which may remove the exchange and whose callbacks read the stamp.
    // A missing date becomes 0, which isOlderThan never takes for older.
    currentReply_ = {exchanges_.at(id).number, requestCount_, dateOf(reply.responseHeaders).value_or(0)};
    shield([&] { handOut(id, reply); });
    currentReply_ = {};
}

void Network::handOut(int id, const HttpReply& reply)
{
    Exchange& exchange = exchanges_.at(id);
    const Url url = Url::parse(exchange.request.url);
    // Comes before the cookies are read, so that a late reply to the earlier player leaves none in
    // the jar.
    if (!exchange.session.isAlive())
        return fail(id, unanswered("Network error"));

    // A proxy's page and half a reply say no more than none.
    const Json content = exchange.isEnveloped && !reply.isError ? unwrap(reply) : Json();
    // A web reply only has to arrive without a transport error. An enveloped one must also unwrap
    // to an object.
    const bool isRead = !reply.isError && (!exchange.isEnveloped || content.isObject());
    // With an API_RetryCount of 2, a request goes out three times at most. The retry passes
    // through send again, and so through the session check and the captcha gate.
    if (!isRead && mayTryAgain(exchange.request, reply) && exchange.retryCount < Constants.API_RetryCount) {
        ++exchange.retryCount;
        stage.after(life_, retryPause, [this, id] { send(id); });
        return;
    }
    if (reply.isError) {
        log1("Base network error", reply.status, url.path);
        return fail(id, unanswered("Network error occured and unable to retry", reply.hasNeverLeft));
    }

    if (exchange.isEnveloped)
        return readEnvelope(id, reply, content);
    // Cookies are stored before the callback, so that a request begun there already carries them.
    cookies_.parseResposeHeader(url.host, reply.responseHeaders);
    callIfSet(take(id).onWebReply, reply);
}

void Network::readEnvelope(int id, const HttpReply& reply, const Json& content)
{
    const Exchange& exchange = exchanges_.at(id);
    const Url url = Url::parse(exchange.request.url);
    // Every enveloped reply that gets here sets this anew: one without the demand lifts it.
    needsCaptcha_ = content["data"]["needs_captcha"] == true;
    logBody("response is :", url.path, content);
    if (content.isNull())
        return fail(id, {.text = "response is nil", .isUnanswered = true, .cause = Failure::Cause::unreadableReply});

    // A successful reply that is wanted whole skips the check of "data" and of the required
    // members. Any other status still goes through checkForErrors, so onWholeReply sees successes
    // only.
    const bool isWantedWhole = exchange.onWholeReply && content["status"] == true;
    auto failure = isWantedWhole ? std::nullopt : checkForErrors(content, exchange.required);
    if (!failure && exchange.checkSignIn)
        failure = exchange.checkSignIn(content["data"]);
    // A failed reply may set cookies too, except for a sign-in, where they would belong to a
    // player who was turned away.
    if (!failure || !exchange.checkSignIn)
        cookies_.parseResposeHeader(url.host, reply.responseHeaders);
    // It went out because another reply had made the demand forgotten. One captcha is enough for a call: the overlay
    // has no way out, and a server that refused it again and again would lock the player in.
    if (exchange.isGated && needsCaptcha_ && content["status"] == false && !exchange.hasWaited)
        return hold(id);
    if (failure)
        return fail(id, *failure);
    if (isWantedWhole)
        return take(id).onWholeReply(content);
    // What take returns lives until the end of this statement, so the callback, and busy with it,
    // lasts while it runs although the map has let go.
    callIfSet(take(id).onData, content["data"]);
}

void Network::fail(int id, const Failure& failure)
{
    // The local copy keeps busy alive until the callback has returned.
    const Exchange exchange = take(id);
    if (exchange.onFailure)
        exchange.onFailure(failure);
    else
        errorLog("A request failed:", Url::parse(exchange.request.url).path, failure.text);
}

void Network::hold(int id)
{
    log2("Showing capcha input before continuing with request.");
    held_.push_back(id);
    // Makes a second refusal after the captcha end in the failure callback instead of waiting
    // again.
    exchanges_.at(id).hasWaited = true;
    // Opened anew, the overlay would lose what the player has typed.
    if (scenes.overlayPath() != CaptchaParams::scenePath)
        scenes.showOverlay(CaptchaParams{});

    // Drops the listener of an earlier hold, so that a single one watches over the whole list.
    captchaWatch_.renew();
    // Any open overlay restarts the wait. If the last one is seen at 5000, the requests are given
    // up in the first frame at 6000 or later.
    stage.enterFrame.connect(captchaWatch_, [this, lastSeen = stage.now()]() mutable {
        if (!scenes.overlayPath().empty())
            lastSeen = stage.now();
        else if (stage.now() - lastSeen >= captchaPatience)
            giveUpHeld();
    });
}

// The demand itself stays, so the next gated request opens the overlay again unless a reply has
// lifted it meanwhile.
void Network::giveUpHeld()
{
    captchaWatch_.renew();
    for (const int id : std::exchange(held_, {}))
        shield([&] { fail(id, {"Please answer the question before proceeding"}); });
}

HttpHeaders Network::getDefaultHeader(const std::string& host) const
{
    HttpHeaders headers{{"Content-Type", "application/x-www-form-urlencoded"}};
    // Without cookies for the host the header is left out altogether.
    if (std::string cookies = cookies_.header(host); !cookies.empty())
        headers.emplace_back("Cookie", std::move(cookies));
    return headers;
}
