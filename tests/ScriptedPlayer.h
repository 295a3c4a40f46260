#pragma once

#include "server/Account.h"
#include "server/Server.h"

namespace standin {

// A line of a chat as a client writes it. No two are alike.
Json chatLine(const std::string& text, const std::string& sender, Seconds date);

// Another person at the same server, without a game: a cookie and a line to the hub, worked by the test. All that he
// does reaches the server at once.
//
//     ScriptedPlayer rival(game.server());
//     rival.load(game.server().settings().key("secondSamplePlayer"));
//     rival.post(API_CollectGold);
class ScriptedPlayer {
public:
    // The server must outlive him.
    explicit ScriptedPlayer(Server& server) : server_(server) {}

    // Signs in, as a new player if there is no key, and listens to his own channel and his tribe's as the game does.
    // Gives the reply's "data", and throws if he is refused.
    Json load(const std::string& restoreKey = "");
    // The server's record of him.
    Account account() const;
    void changeAccount(const std::function<void(Call&, Account&)>& change);

    // These give the whole reply: "status", and "data" with the refusal's "code" if there is one.
    Json post(std::string_view path, const Json& body = Json::object());
    Json postForm(std::string_view path, const std::string& form);

    void subscribe(const std::string& channel) { send({HubFrame::Kind::Subscribe, channel}); }
    void publish(const Json& record) { send({HubFrame::Kind::Record, record.dump()}); }
    // Writes a line into a chat that he listens to.
    void say(const std::string& channel, const std::string& text);
    // Opens the line if there is none.
    void send(const HubFrame& frame);
    // What the hub has sent him since he was last asked.
    std::vector<Json> takeRecords();
    // Closes the line, as a window that is shut.
    void hangUp() { line_.reset(); }

    // "session=...", once he has signed in.
    std::string cookie;

private:
    Server& server_;
    int id_ = 0;
    std::shared_ptr<Hub::Line> line_;
};

// Changes the server's record of any player.
void changeAccount(Server& server, int playerId, const std::function<void(Call&, Account&)>& change);

} // namespace standin
