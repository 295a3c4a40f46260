/*
 * Passes requests straight to a server in the same process and keeps its answers until the clock
 * says they are due. A request is logged, answered at once by the server or by a queued
 * substitute, and filed by the time its reply is due; poll() later hands over the replies whose
 * time has come. Hub sockets share the same clock and hold, and are cut or muted through the two
 * Life members that they watch.
 */
#include "tests/LocalTransport.h"

#include "base/Shield.h"
#include "core/Constants.h"
#include "core/Envelope.h"

namespace standin {

class LocalTransport::HubSocket final : public Socket {
public:
    HubSocket(LocalTransport& transport, bool isAccepted)
        : transport_(transport), cable_(transport.lines_.watch()), signal_(transport.signal_.watch())
    {
        // A socket that isn't accepted never gets a line, so it reports Closed from the start.
        if (isAccepted)
            line_ = transport.server_.hub().connect();
    }

    State state() override
    {
        // The line is dropped for good, since nothing sets it again: a closed socket stays closed,
        // and the client has to connect anew.
        if (!cable_.isAlive() || (line_ && !line_->isWelcome))
            line_.reset();
        return line_ ? State::Open : State::Closed;
    }

    void send(std::string_view bytes) override
    {
        if (state() != State::Open)
            return;
        if (signal_.isAlive())
            transport_.server_.hub().receive(*line_, bytes);
        else
            hasDelivered_ = false;
    }

    bool hasDelivered() override { return hasDelivered_; }

    std::string receive() override
    {
        // On a muted line even the records already under way stay back, though state() still says
        // Open.
        if (state() == State::Closed || !signal_.isAlive())
            return {};
        // The empty input brings no bytes from the client; it lets the hub work on the line before
        // its output is collected.
        transport_.server_.hub().receive(*line_, {});
        if (!line_->output.empty())
            onTheWay_.emplace_back(transport_.clock_() + usualDelay, std::exchange(line_->output, {}));
        std::string bytes;
        for (; !onTheWay_.empty() && transport_.isDue(onTheWay_.front().first); onTheWay_.pop_front())
            bytes += onTheWay_.front().second;
        return bytes;
    }

    std::string error() const override { return "closed"; }

private:
    LocalTransport& transport_;
    Life::Watch cable_;
    Life::Watch signal_;
    bool hasDelivered_ = true;
    std::shared_ptr<Hub::Line> line_;
    std::deque<std::pair<double, std::string>> onTheWay_;
};

void LocalTransport::request(HttpRequest request, std::function<void(const HttpReply&)> onReply)
{
    const Url url = Url::parse(request.url);
    const auto enveloped = Envelope(server_.settings()).unwrapRequest(request.body);
    sent_.push_back({request, url.path, enveloped.value_or(parseForm(request.body + '&' + url.query))});
    // The extra delay is reset as it is read, so it counts once. With a delay of 200, a request at
    // 1000 is due at 1250, and one sent at 1010 overtakes it at 1060.
    const double dueAt = clock_() + usualDelay + std::exchange(delays_[url.path], 0);
    // upper_bound puts a reply behind those due at the same time, so equal times keep the order of
    // the requests.
    pending_.insert(std::ranges::upper_bound(pending_, dueAt, {}, &Pending::dueAt),
                    {dueAt, replyTo(request, url, enveloped.has_value()), std::move(onReply)});
}

std::unique_ptr<Socket> LocalTransport::connect(const std::string& host, int)
{
    ++connectionAttempts_;
    return std::make_unique<HubSocket>(*this, isReachable_ && server_.settings().standIn.plays(host));
}

void LocalTransport::poll()
{
    server_.tick();
    while (!pending_.empty() && isDue(pending_.front().dueAt)) {
        // Taken out of the queue before the call, because onReply may send a new request and so
        // change pending_.
        const Pending next = std::move(pending_.front());
        pending_.pop_front();
        shield([&] { next.onReply(next.reply); });
    }
}

void LocalTransport::setReachable(bool isReachable)
{
    isReachable_ = isReachable;
    // Only going offline renews the Life. Coming back doesn't revive the lines that were cut.
    if (!isReachable)
        lines_.renew();
}

void LocalTransport::answer(std::string_view path, Substitute substitute)
{
    substitutes_[std::string(path)].push_back(std::move(substitute));
}

std::vector<Json> LocalTransport::requests(std::string_view path) const
{
    std::vector<Json> bodies;
    for (const Sent& sent : sent_)
        if (sent.path == path)
            bodies.push_back(sent.body);
    return bodies;
}

HttpReply LocalTransport::replyTo(const HttpRequest& request, const Url& url, bool isEnveloped)
{
    auto& waiting = substitutes_[url.path];
    // What meddle returns joins the empty queue and is used up just below, like a substitute set
    // by answer().
    if (const auto substitute = waiting.empty() && meddle ? meddle(url.path) : std::nullopt)
        waiting.push_back(*substitute);
    if (waiting.empty()) {
        const bool getsThrough = isReachable_ && server_.settings().standIn.plays(url.host);
        return getsThrough ? tampered(server_.handle(request), url.path, isEnveloped)
                           : spoil(request, Fault::NoConnection);
    }
    const Substitute substitute = std::move(waiting.front());
    waiting.pop_front();

    const auto replyWith = [&](const Json& reply) {
        return (isEnveloped ? Page{Envelope(server_.settings()).wrapReply(reply)} : Page::json(reply)).toHttp();
    };
    if (const auto* refusal = std::get_if<Refusal>(&substitute))
        return replyWith(Answer(*refusal).toReply());
    if (const auto* data = std::get_if<Json>(&substitute))
        return replyWith(isEnveloped ? Answer(*data).toReply() : *data);
    if (const auto* whole = std::get_if<WholeReply>(&substitute))
        return replyWith(whole->reply);
    if (const auto* page = std::get_if<Page>(&substitute))
        return page->toHttp();

    const Fault fault = std::get<Fault>(substitute);
    // The client's retries must fail too, ahead of any other substitute. With a retry count of 2,
    // one NoConnection would use up three tries.
    if (fault == Fault::NoConnection && isEnveloped)
        waiting.insert(waiting.begin(), Constants.API_RetryCount, Fault::Hiccup);
    return spoil(request, fault);
}

HttpReply LocalTransport::tampered(HttpReply reply, const std::string& path, bool isEnveloped) const
{
    if (!tamper)
        return reply;
    const Envelope envelope(server_.settings());
    auto content = isEnveloped ? envelope.unwrapReply(reply.response) : Json::parse(reply.response);
    // A reply without "data", or one that can't be read, goes on unchanged.
    if (!content || !content->has("data"))
        return reply;
    Json data = (*content)["data"];
    tamper(path, data);
    content->set("data", std::move(data));
    reply.response = isEnveloped ? envelope.wrapReply(*content) : content->dump();
    return reply;
}

HttpReply LocalTransport::spoil(const HttpRequest& request, Fault fault)
{
    // Returns before the server is asked, so nothing changes there. The faults below let it do its
    // work first.
    if (fault == Fault::NoConnection || fault == Fault::Hiccup)
        return {.isError = true, .hasNeverLeft = true};
    HttpReply reply = server_.handle(request);
    if (fault == Fault::Lost)
        return {.isError = true};
    if (fault == Fault::Garbage)
        reply.response = "<html>\xff\xfe Bad {gateway</html>";
    else
        reply.response.resize(fault == Fault::CutInHalf ? reply.response.size() / 2 : 0);
    // Garbage and Empty arrive as if all went well; only their content is wrong.
    reply.isError = fault == Fault::CutInHalf;
    return reply;
}

} // namespace standin
