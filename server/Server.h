#pragma once

#include "server/Hub.h"
#include "server/Routes.h"

namespace standin {

// Whether the computer players follow their habits.
enum class Others { Still, Active };

// The stand-in for the game server and the hub, without any socket: the program around it and the tests' transport
// hand it requests. One thread at a time.
class Server {
public:
    struct Options {
        BuildSettings settings{};
        // Calls are ahead of it by the days that have been skipped.
        std::function<Seconds()> clock{};
        Random random{1};
        std::string databasePath = Database::inMemory;
        int utcOffset = 0;
    };

    explicit Server(Options options);
    ~Server();

    // Brings in the computer players, and says whether it could. Call it again to wake or still them.
    bool populate(Others others);
    // Beginners, unless this is called.
    void welcome(Newcomers newcomers) { newcomers_ = newcomers; }
    // Whatever the request holds, it gets an answer. What has fallen due happens first.
    HttpReply handle(const HttpRequest& request);
    // Runs the features' jobs and habits if the clock has moved on. Call it often.
    void tick();
    // Runs a job now, the way a request is run, and says whether what it did was kept. Tests set the scene with it.
    bool perform(const Routes::Job& job);

    Routes& routes() { return routes_; }
    Database& database() { return database_; }
    Hub& hub() { return hub_; }
    Tuning& tuning() { return *tuning_; }
    const BuildSettings& settings() const { return options_.settings; }

private:
    bool transact(const std::function<bool(Call&)>& work);
    std::vector<Json> recall(const std::string& channel);
    void takeChat(const std::string& channel, const Json& record);
    HttpReply answer(const HttpRequest& request);
    HttpReply handlePost(const HttpRequest& request);
    Page handlePage(const HttpRequest& request, const Routes::PageHandler& handler, const std::string& fields);

    Options options_;
    // Behind a pointer, so that a change of the tuning compiles no test anew that only has a server.
    std::unique_ptr<Tuning> tuning_;
    Database database_;
    Hub hub_;
    Routes routes_;
    Others others_ = Others::Still;
    Newcomers newcomers_ = Newcomers::Beginners;
    std::optional<Seconds> lastTick_;
};

} // namespace standin
