/*
 * Takes requests and chat lines, runs what has fallen due, and answers. handle ticks first, then
 * answer sends the request to a page, a form or an enveloped post by its method and path. Jobs,
 * requests and the hub's callbacks all do their work through transact, which gives each a fresh
 * Call and one database transaction. What a Call publishes reaches the hub only once its changes
 * are kept.
 */
#include "server/Server.h"

#include "base/Log.h"
#include "base/Url.h"
#include "core/Envelope.h"
#include "core/Tuning.h"
#include "server/Calendar.h"
#include "server/Chat.h"
#include "server/LiveBattles.h"
#include "server/MissedNews.h"
#include "server/Secret.h"
#include "server/World.h"

#include <ctime>

namespace standin {

namespace {

constexpr std::string_view cookieName = "session";
constexpr int tokenLength = 32;

// A name may come twice, in one header or in several. The first one counts: "a=1;a=2" gives 1.
Json cookiesOf(const HttpRequest& request)
{
    Json cookies;
    for (const std::string& header : headerValues(request.headers, "Cookie"))
        for (const std::string& cookie : split(header, ';'))
            if (const auto [name, value] = splitPair(cookie); !cookies.has(name))
                cookies.set(name, value);
    return cookies;
}

// Nobody's if the request names none that is known.
Session sessionOf(const Call& call)
{
    // The empty Session has player id 0 and key id 0, which handlers get as the caller's.
    return findSecret<Session>(call.database, call.cookies[cookieName].text()).value_or(Session{});
}

// Gives its cookie.
std::string beginSession(Call& call)
{
    // The client gets the text itself and the table only its digest, so the cookie can't be made
    // again from the database.
    const std::string token = secureRandomText(tokenLength);
    keepSecret(call.database, token, Session{{.playerId = call.playerId}, call.keyId});
    return concat(cookieName, '=', token);
}

// As every server names the time of its reply.
std::string toHttpDate(Seconds time)
{
    const std::time_t seconds = time;
    std::tm parts{};
    char text[64];
    // strftime returns the length it has written, which becomes the string's. Time 0 gives "Thu,
    // 01 Jan 1970 00:00:00 GMT".
    return {text, std::strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S GMT", gmtime_r(&seconds, &parts))};
}

} // namespace

// The hub's key is read from options_, so options_ must stay declared before hub_. Both callbacks
// hold this, so the server has to stay where it was built. The routes are filled in the body, when
// all members exist.
Server::Server(Options options)
    : options_(std::move(options)), tuning_(std::make_unique<Tuning>()), database_(options_.databasePath),
      hub_(options_.settings.key("hub"),
           {.recall = [this](const std::string& channel) { return recall(channel); },
            .takeChat = [this](const std::string& channel, const Json& record) { takeChat(channel, record); }})
{
    addFeatures(routes_);
}

// Defined here because unique_ptr needs the whole Tuning to delete it, and the header does
// without.
Server::~Server() = default;

bool Server::populate(Others others)
{
    others_ = others;
    return perform(provideWorld);
}

HttpReply Server::handle(const HttpRequest& request)
{
    tick();
    HttpReply reply = answer(request);
    reply.responseHeaders.emplace_back("Date", toHttpDate(options_.clock()));
    return reply;
}

HttpReply Server::answer(const HttpRequest& request)
{
    const Url url = Url::parse(request.url);
    if (request.method == "GET") {
        const Routes::PageHandler* page = routes_.findPage(url.path);
        return (page ? handlePage(request, *page, url.query) : Page::notFound()).toHttp();
    }
    if (request.method != "POST")
        return Page{"Method not allowed", "text/plain", 405}.toHttp();
    const auto form = routes_.forms_.find(url.path);
    // A path that is no form goes to handlePost, which refuses unknown ones inside an envelope
    // rather than with a 404 page.
    return form == routes_.forms_.end() ? handlePost(request)
                                        : handlePage(request, form->second, request.body).toHttp();
}

void Server::tick()
{
    // Many calls at one reading of the clock do the work once. The first call of all finds
    // lastTick_ empty and so goes on. The reading is stored before the jobs run, not after.
    const Seconds now = options_.clock();
    if (std::exchange(lastTick_, now) == now)
        return;
    if (others_ == Others::Active)
        for (const Routes::Job& habit : routes_.habits_)
            perform(habit);
    for (const Routes::Job& job : routes_.jobs_)
        perform(job);
}

bool Server::perform(const Routes::Job& job)
{
    return transact([&](Call& call) {
        job(call);
        return true;
    });
}

bool Server::transact(const std::function<bool(Call&)>& work)
{
    Call call{settings(), *tuning_, database_, options_.random, hub_, options_.clock(), options_.utcOffset, newcomers_};
    const bool isKept = database_.transaction([&] {
        try {
            // The skipped days are in the database, so the date is worked out inside the
            // transaction. From here on, work sees the game's time and not the clock's.
            call.now = dateOf(database_, call.now);
            const bool isDone = work(call);
            // In the same transaction as the work, so that what is kept for the absent is undone
            // with it if something throws.
            keepForAbsent(call);
            return isDone;
        } catch (const std::exception& error) {
            log("The server stumbled over", call.path, error.what());
            return false;
        }
    });
    // Only after the transaction, so that nobody hears of changes that were rolled back.
    if (isKept)
        for (const auto& [channel, record] : call.published)
            hub_.publish(channel, record);
    return isKept;
}

std::vector<Json> Server::recall(const std::string& channel)
{
    std::vector<Json> records;
    perform([&](Call& call) {
        for (const ChatLine& line : linesIn(call, channel))
            records.push_back(line.record);
        std::ranges::move(recallLiveBattles(call, channel), std::back_inserter(records));
        std::ranges::move(takeMissedNews(call, channel), std::back_inserter(records));
    });
    return records;
}

void Server::takeChat(const std::string& channel, const Json& record)
{
    // Chat lines arrive through the hub and not through handle, so what is due has to be run here
    // too.
    tick();
    perform([&](Call& call) { passOn(call, channel, record); });
}

HttpReply Server::handlePost(const HttpRequest& request)
{
    const Envelope envelope(settings());
    const auto replyWith = [&](const Answer& answer, const std::string& cookie = {}) {
        return Page{.body = envelope.wrapReply(answer.toReply()), .contentType = "text/plain", .cookie = cookie}
            .toHttp();
    };

    const std::string path = Url::parse(request.url).path;
    const auto route = routes_.posts_.find(path);
    if (route == routes_.posts_.end())
        return replyWith(Refusal{ErrorCode::Unexpected});
    const auto body = envelope.unwrapRequest(request.body);
    if (!body || !body->isObject())
        return replyWith(Refusal{ErrorCode::Inconsistency});

    // These outlive the Call, since the reply is put together after the transaction has ended.
    Answer answer;
    std::string cookie;
    HttpHeaders headers;
    const bool isKept = transact([&](Call& call) {
        call.cookies = cookiesOf(request);
        const Session session = sessionOf(call);
        call.path = path;
        call.body = *body;
        call.playerId = session.playerId;
        call.keyId = session.keyId;
        answer = route->second(call);
        // A handler signs someone in by changing these ids. The new session is saved in the same
        // transaction as the handler's other changes.
        if (call.playerId != session.playerId || call.keyId != session.keyId)
            cookie = beginSession(call);
        if (call.textMessage)
            headers.push_back(call.textMessage->toHeader());
        return answer.keepsChanges();
    });
    // Either the handler refused, or something threw and there may be no refusal to show. The
    // cookie and the headers are dropped, since the session behind the cookie is gone too.
    if (!isKept)
        return replyWith(answer.refusal.value_or(Refusal{ErrorCode::Unexpected}));

    HttpReply reply = replyWith(answer, cookie);
    std::ranges::move(headers, std::back_inserter(reply.responseHeaders));
    return reply;
}

Page Server::handlePage(const HttpRequest& request, const Routes::PageHandler& handler, const std::string& fields)
{
    Page page;
    const bool isKept = transact([&](Call& call) {
        call.path = Url::parse(request.url).path;
        call.body = parseForm(fields);
        call.cookies = cookiesOf(request);
        call.playerId = sessionOf(call).playerId;
        page = handler(call);
        return page.status == 200;
    });
    // Any status but 200 undoes the handler's changes, yet its page is still sent, such as a 404.
    // A 200 whose changes were lost becomes a 500.
    return isKept || page.status != 200 ? page : Page{"Server error", "text/plain", 500};
}

} // namespace standin
