#include "server/Server.h"
#include "base/Files.h"
#include "core/Envelope.h"
#include "core/ErrorCode.h"

#include <gtest/gtest.h>

using namespace standin;

namespace {

struct Basket {
    static constexpr Sql table = "baskets";
    int id = 0;
    std::string fruit{};
    int weight = 0;
    bool isRipe = false;

    void fields(Fields& f)
    {
        f("id", id);
        f("fruit", fruit);
        f("weight", weight);
        f("ripe", isRipe);
    }
};

// Saves, publishes and signs in, and then ends as it is told to.
Answer fillBasket(Call& call)
{
    Basket basket;
    call.database.save(basket);
    call.publish("user1", {{"basket", basket.id}});
    call.playerId = call.body["player"].integer();

    const std::string ending = call.body["ending"].text();
    if (ending == "refusal")
        return Refusal{102, {5, "Kiwi"}};
    if (ending == "exception")
        return Json(std::vector<int>().at(1));
    if (ending == "bad SQL")
        call.database.select<Basket>("WHERE nonsense");
    return {};
}

class ServerTest : public testing::Test {
protected:
    ServerTest() { start(); }

    void start()
    {
        server.emplace(Server::Options{settings, [this] { return now; }, Random(1), folder.path() + "server.sqlite"});
        server->routes().postForAnyone("fill", fillBasket);
        server->routes().post("whoami", [](Call& call) -> Answer { return {{"id", call.playerId}}; });
    }

    Json send(const std::string& path, const std::string& form)
    {
        const HttpReply reply = server->handle({"/" + path, "POST", {{"cookie", "theme=dark; " + cookie}}, form});
        for (const std::string& header : headerValues(reply.responseHeaders, "Set-Cookie"))
            cookie = header.substr(0, header.find(';'));
        return envelope.unwrapReply(reply.response).value_or("unreadable");
    }

    Json post(const std::string& path, const Json& body = Json::object())
    {
        return send(path, envelope.wrapRequest(body));
    }

    void say(Hub::Line& line, HubFrame::Kind kind, const std::string& payload)
    {
        server->hub().receive(line, HubFrame{kind, payload}.encode(settings.key("hub")));
    }

    std::shared_ptr<Hub::Line> listenTo(const std::vector<std::string>& channels)
    {
        auto line = server->hub().connect();
        for (const std::string& channel : channels)
            say(*line, HubFrame::Kind::Subscribe, channel);
        return line;
    }

    int takeRecords(Hub::Line& line)
    {
        HubFrameReader reader(settings.key("hub"));
        reader.append(std::exchange(line.output, {}));
        int count = 0;
        while (reader.next())
            ++count;
        return count;
    }

    const BuildSettings settings = BuildSettings::load();
    const Envelope envelope{settings};
    const TemporaryFolder folder;
    Seconds now = 1000;
    std::string cookie;
    std::optional<Server> server;
};

} // namespace

TEST_F(ServerTest, CookiesTellPlayersApartAndOutliveARestart)
{
    EXPECT_EQ(post("whoami")["data"]["code"], ErrorCode::AccessDenied);
    post("fill", {{"player", 7}});
    const std::string first = std::exchange(cookie, "");
    post("fill", {{"player", 8}});

    start();
    EXPECT_EQ(post("whoami")["data"]["id"], 8);
    cookie = first;
    EXPECT_EQ(post("whoami")["data"]["id"], 7);
    cookie = "session=' OR 1=1 --";
    EXPECT_EQ(post("whoami")["data"]["code"], ErrorCode::AccessDenied);

    server.reset();
    EXPECT_EQ(readFile(folder.path() + "server.sqlite")->find(first.substr(first.find('=') + 1)), std::string::npos);
}

TEST_F(ServerTest, ARequestThatDoesNotSucceedChangesNothing)
{
    const auto line = listenTo({"user1"});
    const std::pair<const char*, Json> cases[] = {
        {"refusal", {{"code", 102}, {"arguments", Json::array({5, "Kiwi"})}}},
        {"exception", {{"code", ErrorCode::Unexpected}}},
        {"bad SQL", {{"code", ErrorCode::Unexpected}}},
    };
    for (const auto& [ending, data] : cases) {
        EXPECT_EQ(post("fill", {{"player", 7}, {"ending", ending}}), (Json{{"status", false}, {"data", data}}));
        EXPECT_EQ(server->database().count<Basket>(), 0) << ending;
        EXPECT_EQ(takeRecords(*line), 0) << ending;
        EXPECT_EQ(cookie, "") << ending;
    }

    EXPECT_EQ(post("fill", {{"player", 7}}), (Json{{"status", true}, {"data", Json::object()}}));
    EXPECT_EQ(server->database().count<Basket>(), 1);
    EXPECT_EQ(takeRecords(*line), 1);
}

TEST_F(ServerTest, BadInputGetsAnErrorCode)
{
    const std::string good = envelope.wrapRequest({{"player", 7}});
    const std::string forms[] = {
        "",
        "edata=%&version=2",
        good.substr(0, 12) + "&version=2",
        good.substr(0, good.size() - 1) + "1",
        envelope.wrapRequest(Json::array({1, 2})),
        Envelope({.keys = {{"server", "another key"}}}).wrapRequest({{"player", 7}}),
    };
    for (const std::string& form : forms)
        EXPECT_EQ(send("fill", form)["data"]["code"], ErrorCode::Inconsistency) << form;
    EXPECT_EQ(post("no/such/path")["data"]["code"], ErrorCode::Unexpected);
    EXPECT_EQ(server->handle({"/fill", "GET"}).status, 404);
    EXPECT_EQ(server->handle({"", "DELETE"}).status, 405);
}

TEST_F(ServerTest, APageIsFoundByTheLongestPathThatFits)
{
    for (const std::string route : {"pool/", "pool/heroes/", "pool/list"})
        server->routes().get(route, [route](Call& call) { return Page{route + "|" + call.body["t"].text()}; });

    EXPECT_EQ(server->handle({"/pool/heroes/a.png?t=5"}).response, "pool/heroes/|5");
    EXPECT_EQ(server->handle({"/pool/list"}).response, "pool/list|");
    EXPECT_EQ(server->handle({"/pool/list2"}).response, "pool/|");
    EXPECT_EQ(server->handle({"/pool"}).status, 404);
}

TEST_F(ServerTest, JobsRunOnceForEachSecondThatIsSeen)
{
    std::vector<Seconds> runs;
    server->routes().everySecond([&](Call& call) { runs.push_back(call.now); });
    for (const Seconds time : {1000, 1000, 1001, 1060, 1060}) {
        now = time;
        server->tick();
    }
    EXPECT_EQ(runs, (std::vector<Seconds>{1000, 1001, 1060}));
}

TEST_F(ServerTest, RecordsAreKeptByTheirFieldLists)
{
    Database& database = server->database();
    Basket baskets[] = {{0, "کیوی", 30, true}, {0, "it's \"ripe\"; --", 4}, {0, "12", 200}};
    for (Basket& basket : baskets)
        database.save(basket);
    baskets[0].weight = 31;
    database.save(baskets[0]);

    EXPECT_EQ(database.find<Basket>(baskets[0].id)->weight, 31);
    for (const Basket& basket : baskets)
        EXPECT_EQ(database.findBy<Basket>("fruit", basket.fruit).value().id, basket.id);
    EXPECT_EQ(database.where<Basket>("ripe", false).size(), 2);
    EXPECT_EQ(database.select<Basket>("ORDER BY json_extract(data, '$.weight') DESC LIMIT ?", 2).back().weight, 31);

    database.remove(baskets[2]);
    EXPECT_FALSE(database.find<Basket>(baskets[2].id));
    Basket next;
    database.save(next);
    EXPECT_GT(next.id, baskets[2].id);
}

TEST_F(ServerTest, TheHubPassesOnOnlyChatAndOnlyWhereItsSenderListens)
{
    const auto sender = listenTo({"user1", "tribe5", "tribe5", "livebattle9"});
    const auto mate = listenTo({"user1", "tribe5"});
    const auto rival = listenTo({"tribe6", "livebattle9"});

    const std::pair<const char*, std::array<int, 3>> cases[] = {
        {R"({"push_message_type":"chat","channel":"tribe5"})", {1, 1, 0}},
        {R"({"push_message_type":"chat","isLiveBattle":true})", {1, 0, 1}},
        {R"({"push_message_type":"chat","channel":"tribe6"})", {}},
        {R"({"push_message_type":"chat","channel":"user1"})", {}},
        {R"({"push_message_type":"chat"})", {}},
        {R"({"push_message_type":"tribe_kick","channel":"tribe5"})", {}},
        {R"({"push_message_type":)", {}},
    };
    for (const auto& [record, expected] : cases) {
        say(*sender, HubFrame::Kind::Record, record);
        EXPECT_EQ((std::array{takeRecords(*sender), takeRecords(*mate), takeRecords(*rival)}), expected) << record;
    }

    say(*rival, HubFrame::Kind::Unsubscribe, "tribe6");
    EXPECT_FALSE(server->hub().hasSubscribers("tribe6"));
    listenTo({"user2"});
    EXPECT_FALSE(server->hub().hasSubscribers("user2"));
}
