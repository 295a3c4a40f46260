/*
 * Speaks to the server directly, without a game. post wraps a request in an Envelope, and postForm
 * hands it over with the cookie and unwraps the reply. Hub traffic goes as frames over a line that
 * the first send opens and takeRecords empties. load has to come before anything that needs the
 * account, since it sets the id by which that is found.
 */
#include "tests/ScriptedPlayer.h"

#include "base/Strings.h"
#include "core/Endpoints.h"
#include "core/Envelope.h"
#include "server/Presence.h"

#include <stdexcept>

namespace standin {

Json chatLine(const std::string& text, const std::string& sender, Seconds date)
{
    // say takes the time of the last load as the date, which is also the id, so only this count
    // tells two equal lines of his apart.
    static int count = 0;
    return {{"push_message_type", "chat"}, {"messageType", 1}, {"text", text},        {"sender", sender},
            {"creationDate", date},        {"id", date},       {"timestamp", ++count}};
}

Json ScriptedPlayer::load(const std::string& restoreKey)
{
    const Json reply = post(API_LoadPath, restoreKey.empty() ? Json::object() : Json{{"restore_key", restoreKey}});
    if (!reply["status"].boolean())
        throw std::runtime_error("the scripted player could not be loaded: " + reply.dump());
    const Json& data = reply["data"];
    id_ = data["id"].integer();
    // Drops the old line with its channels, so that loading as somebody else doesn't leave him
    // listening to the former player's.
    hangUp();
    subscribe(channelOf(id_));
    subscribe("tribe" + data["tribe"]["id"].text());
    return data;
}

Account ScriptedPlayer::account() const
{
    return server_.database().find<Account>(id_).value();
}

void ScriptedPlayer::changeAccount(const std::function<void(Call&, Account&)>& change)
{
    standin::changeAccount(server_, id_, change);
}

Json ScriptedPlayer::post(std::string_view path, const Json& body)
{
    return postForm(path, Envelope(server_.settings()).wrapRequest(body));
}

Json ScriptedPlayer::postForm(std::string_view path, const std::string& form)
{
    const HttpReply reply = server_.handle({concat('/', path), "POST", {{"cookie", cookie}}, form});
    // Only the part before the semicolon is kept: "session=abc; Path=/" becomes "session=abc".
    // Without a new cookie the old one stays.
    for (const std::string& header : headerValues(reply.responseHeaders, "Set-Cookie"))
        cookie = header.substr(0, header.find(';'));
    return Envelope(server_.settings()).unwrapReply(reply.response).value_or("unreadable");
}

void ScriptedPlayer::say(const std::string& channel, const std::string& text)
{
    const Account sender = account();
    publish(chatLine(text, sender.name, sender.lastLoadAt).set("channel", channel));
}

void ScriptedPlayer::send(const HubFrame& frame)
{
    if (!line_)
        line_ = server_.hub().connect();
    server_.hub().receive(*line_, frame.encode(server_.settings().key("hub")));
}

std::vector<Json> ScriptedPlayer::takeRecords()
{
    HubFrameReader reader(server_.settings().key("hub"));
    // Leaves the line's output empty, so that each record is given out once.
    if (line_)
        reader.append(std::exchange(line_->output, {}));
    std::vector<Json> records;
    while (const auto frame = reader.next())
        records.push_back(Json::parse(frame->payload).value());
    return records;
}

void changeAccount(Server& server, int playerId, const std::function<void(Call&, Account&)>& change)
{
    server.perform([&](Call& call) {
        Account account = call.database.find<Account>(playerId).value();
        change(call, account);
        // The change was made on a copy, so it counts only once saved, and is lost if change
        // throws.
        call.database.save(account);
    });
}

} // namespace standin
