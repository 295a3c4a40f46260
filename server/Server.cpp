#include "server/Server.h"

#include "base/Log.h"
#include "base/Url.h"
#include "core/Envelope.h"
#include "server/Calendar.h"
#include "server/Secret.h"
#include "server/World.h"

namespace standin {

namespace {

constexpr std::string_view cookieName = "session";
constexpr int tokenLength = 32;

// Nobody's if the request names none that is known.
Session sessionOf(const HttpRequest& request, Database& database)
{
    for (const std::string& header : headerValues(request.headers, "Cookie"))
        for (const std::string& cookie : split(header, ';'))
            if (const auto [name, token] = splitPair(cookie); name == cookieName)
                return findSecret<Session>(database, token).value_or(Session{});
    return {};
}

// Gives the "Set-Cookie" header's value.
std::string beginSession(Call& call)
{
    const std::string token = secureRandomText(tokenLength);
    keepSecret(call.database, token, Session{{.playerId = call.playerId}, call.keyId});
    return concat(cookieName, '=', token, "; Path=/; Secure; HttpOnly");
}

} // namespace

Server::Server(Options options)
    : options_(std::move(options)), database_(options_.databasePath), hub_(options_.settings.key("hub"))
{
    addFeatures(routes_);
}

bool Server::populate(Others others)
{
    others_ = others;
    return perform(provideWorld);
}

HttpReply Server::handle(const HttpRequest& request)
{
    tick();
    if (request.method == "POST")
        return handlePost(request);
    if (request.method == "GET")
        return handleGet(request).toHttp();
    return Page{"Method not allowed", "text/plain", 405}.toHttp();
}

void Server::tick()
{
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
    Call call{settings(), tuning_, database_, options_.random, hub_, options_.clock(), options_.utcOffset};
    const bool isKept = database_.transaction([&] {
        try {
            call.now += skippedTime(database_);
            return work(call);
        } catch (const std::exception& error) {
            log("The server stumbled over", call.path, error.what());
            return false;
        }
    });
    if (isKept)
        for (const auto& [channel, record] : call.published)
            hub_.publish(channel, record);
    return isKept;
}

HttpReply Server::handlePost(const HttpRequest& request)
{
    const Envelope envelope(settings());
    const auto replyWith = [&](const Answer& answer) {
        return Page{envelope.wrapReply(answer.toReply()), "text/plain"}.toHttp();
    };

    const std::string path = Url::parse(request.url).path;
    const auto route = routes_.posts_.find(path);
    if (route == routes_.posts_.end())
        return replyWith(Refusal{ErrorCode::Unexpected});
    const auto body = envelope.unwrapRequest(request.body);
    if (!body || !body->isObject())
        return replyWith(Refusal{ErrorCode::Inconsistency});

    Answer answer;
    HttpHeaders headers;
    const bool isKept = transact([&](Call& call) {
        const Session session = sessionOf(request, database_);
        call.path = path;
        call.body = *body;
        call.playerId = session.playerId;
        call.keyId = session.keyId;
        answer = route->second(call);
        if (call.playerId != session.playerId || call.keyId != session.keyId)
            headers.emplace_back("Set-Cookie", beginSession(call));
        if (call.textMessage)
            headers.push_back(call.textMessage->toHeader());
        return answer.keepsChanges();
    });
    if (!isKept)
        return replyWith(answer.refusal.value_or(Refusal{ErrorCode::Unexpected}));

    HttpReply reply = replyWith(answer);
    std::ranges::move(headers, std::back_inserter(reply.responseHeaders));
    return reply;
}

Page Server::handleGet(const HttpRequest& request)
{
    const Url url = Url::parse(request.url);
    const Routes::PageHandler* handler = routes_.findPage(url.path);
    if (!handler)
        return Page::notFound();

    Page page;
    const bool isKept = transact([&](Call& call) {
        call.path = url.path;
        call.body = parseForm(url.query);
        call.playerId = sessionOf(request, database_).playerId;
        page = (*handler)(call);
        return page.status == 200;
    });
    return isKept || page.status != 200 ? page : Page{"Server error", "text/plain", 500};
}

} // namespace standin
