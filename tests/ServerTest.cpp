/*
 * Builds a whole server inside the test process, on a database file in a temporary folder, and
 * checks how it answers, stores, runs jobs and passes records on. The fixture gives it a clock
 * that tests move by hand, and can build it again over the same file, which is what a restart
 * amounts to here. Requests go in through a scripted player or straight into the server. Their
 * outcome is read from the reply, the tables and the records that listeners on the hub received.
 */
#include "server/Server.h"
#include "base/Files.h"
#include "core/Envelope.h"
#include "core/ErrorCode.h"
#include "server/Certificate.h"
#include "server/Chat.h"
#include "tests/ScriptedPlayer.h"

#include <atomic>
#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/x509.h>
#include <thread>

using namespace standin;

namespace {

// As it was before it had indexes.
struct OldBasket {
    // Basket inherits this name, so both types read and write one table.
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
        // The column is called ripe, not isRipe, and the indexes and queries go by the column's
        // name.
        f("ripe", isRipe);
    }
};

// Adds no fields, so the columns stay as they were. The base counts as a nested part of the
// aggregate, hence the doubled braces where baskets are written out.
struct Basket : OldBasket {
    // Each entry lists the columns of one index. The same text ends up in the index's name, as in
    // "baskets by ripe, weight".
    static constexpr Sql indexes[] = {"fruit COLLATE NOCASE", "ripe, weight"};
};

// Saves, publishes and signs in, and then ends as it is told to.
Answer fillBasket(Call& call)
{
    Basket basket;
    // The three effects come before the ending is looked at, so a failing call has something to
    // undo in the table, on the hub and in the session.
    call.database.save(basket);
    call.publish("user1", {{"basket", basket.id}});
    call.playerId = call.body["player"].integer();

    const std::string ending = call.body["ending"].text();
    if (ending == "refusal")
        return Refusal{102, {5, "Kiwi"}};
    // The vector is empty, so at(1) throws and no answer is ever built.
    if (ending == "exception")
        return Json(std::vector<int>().at(1));
    if (ending == "bad SQL")
        call.database.select<Basket>("WHERE nonsense");
    // A call without an ending matches none of the cases and succeeds.
    return {};
}

// The server is declared last, so it is destroyed first, while the clock and the folder it uses
// still exist.
class ServerTest : public testing::Test {
protected:
    ServerTest() { start(); }

    // Emplacing destroys a running server before the next one opens the same file. Routes belong
    // to the server object, so they have to be added again each time.
    void start()
    {
        server.emplace(Server::Options{settings, [this] { return now; }, Random(1), folder.path() + "server.sqlite"});
        // Open to callers without a session, because this call is what gives them one. The route
        // below it answers AccessDenied to such callers.
        server->routes().postForAnyone("fill", fillBasket);
        server->routes().post("whoami", [](Call& call) -> Answer { return {{"id", call.playerId}}; });
    }

    // The subscriptions last as long as the returned player does, so the result must be kept while
    // records are expected.
    ScriptedPlayer listenTo(const std::vector<std::string>& channels)
    {
        ScriptedPlayer listener(*server);
        for (const std::string& channel : channels)
            listener.subscribe(channel);
        return listener;
    }

    const BuildSettings settings = BuildSettings::load();
    const Envelope envelope{settings};
    const TemporaryFolder folder;
    // The server reads this through the lambda in start(), so an assignment moves its clock at
    // once.
    Seconds now = 1000;
    std::optional<Server> server;
};

} // namespace

TEST_F(ServerTest, CookiesTellPlayersApartAndOutliveARestart)
{
    ScriptedPlayer player(*server);
    EXPECT_EQ(player.post("whoami")["data"]["code"], ErrorCode::AccessDenied);
    player.post("fill", {{"player", 7}});
    // Emptying the cookie makes the next call start a session of its own instead of changing the
    // player of this one.
    const std::string first = std::exchange(player.cookie, "");
    player.post("fill", {{"player", 8}});

    start();
    EXPECT_EQ(player.post("whoami")["data"]["id"], 8);
    // The session has to be found among other cookies, not just at the start of the text.
    player.cookie = "theme=dark; " + first;
    EXPECT_EQ(player.post("whoami")["data"]["id"], 7);
    // This must be compared as plain text that no session has. Pasted into a query, it would match
    // every row.
    player.cookie = "session=' OR 1=1 --";
    EXPECT_EQ(player.post("whoami")["data"]["code"], ErrorCode::AccessDenied);

    server.reset();
    // What follows the equals sign is the session's secret part. The restarted server recognised
    // it, yet the file must not hold it as it stands.
    EXPECT_EQ(readFile(folder.path() + "server.sqlite")->find(first.substr(first.find('=') + 1)), std::string::npos);
}

TEST_F(ServerTest, ARequestThatDoesNotSucceedChangesNothing)
{
    // Listens on the channel that fillBasket publishes to, so a record that escaped a failed call
    // would show up here.
    ScriptedPlayer player = listenTo({"user1"});
    const std::pair<const char*, Json> cases[] = {
        {"refusal", {{"code", 102}, {"arguments", Json::array({5, "Kiwi"})}}},
        {"exception", {{"code", ErrorCode::Unexpected}}},
        {"bad SQL", {{"code", ErrorCode::Unexpected}}},
    };
    for (const auto& [ending, data] : cases) {
        EXPECT_EQ(player.post("fill", {{"player", 7}, {"ending", ending}}), (Json{{"status", false}, {"data", data}}));
        EXPECT_EQ(server->database().count<Basket>(), 0) << ending;
        EXPECT_EQ(player.takeRecords().size(), 0U) << ending;
        EXPECT_EQ(player.cookie, "") << ending;
    }

    // The same call without an ending shows that the effects missing above do take place when
    // nothing fails.
    EXPECT_EQ(player.post("fill", {{"player", 7}}), (Json{{"status", true}, {"data", Json::object()}}));
    EXPECT_EQ(server->database().count<Basket>(), 1);
    EXPECT_EQ(player.takeRecords().size(), 1U);
}

TEST_F(ServerTest, BadInputGetsAnErrorCode)
{
    ScriptedPlayer player(*server);
    const std::string good = envelope.wrapRequest({{"player", 7}});
    // In order: nothing, a broken escape, a text cut short, one with its last character changed,
    // an array where an object belongs, and a request wrapped with a different key.
    const std::string forms[] = {
        "",
        "edata=%&version=2",
        good.substr(0, 12) + "&version=2",
        good.substr(0, good.size() - 1) + "1",
        envelope.wrapRequest(Json::array({1, 2})),
        Envelope({.keys = {{"server", "another key"}}}).wrapRequest({{"player", 7}}),
    };
    for (const std::string& form : forms)
        EXPECT_EQ(player.postForm("fill", form)["data"]["code"], ErrorCode::Inconsistency) << form;
    EXPECT_EQ(player.post("no/such/path")["data"]["code"], ErrorCode::Unexpected);
    // A path that was added for POST is not found by GET, while a method the server does not take
    // gets 405 instead.
    EXPECT_EQ(server->handle({"/fill", "GET"}).status, 404);
    EXPECT_EQ(server->handle({"", "DELETE"}).status, 405);
}

TEST_F(ServerTest, APageIsFoundByTheLongestPathThatFits)
{
    // A path that ends in a slash fits whatever lies below it, and one without fits only itself.
    // So /pool/list2 falls back to "pool/", and /pool, lacking the slash, fits nothing.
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
    // Repeated seconds add no run, and a jump adds one: from 1001 to 1060 the job runs once, not
    // once for each of the 58 seconds between.
    for (const Seconds time : {1000, 1000, 1001, 1060, 1060}) {
        now = time;
        server->tick();
    }
    EXPECT_EQ(runs, (std::vector<Seconds>{1000, 1001, 1060}));
}

TEST_F(ServerTest, RecordsAreKeptByTheirFieldLists)
{
    Database& database = server->database();
    // The names try letters beyond ASCII, quotes with SQL's comment dashes, and digits that must
    // stay text. An id of 0 marks a record as new, and saving fills in the real one.
    Basket baskets[] = {{{0, "کیوی", 30, true}}, {{0, "it's \"ripe\"; --", 4}}, {{0, "12", 200}}};
    for (Basket& basket : baskets)
        database.save(basket);
    baskets[0].weight = 31;
    // The id is set by now, so this overwrites the row instead of adding a fourth.
    database.save(baskets[0]);

    EXPECT_EQ(database.find<Basket>(baskets[0].id)->weight, 31);
    for (const Basket& basket : baskets)
        EXPECT_EQ(database.findBy<Basket>("fruit", basket.fruit).value().id, basket.id);
    EXPECT_EQ(database.where<Basket>("ripe", false).size(), 2);
    // By falling weight the baskets are 200, 31 and 4. The limit keeps the first two, so the last
    // one returned weighs 31.
    EXPECT_EQ(database.select<Basket>("ORDER BY weight DESC LIMIT ?", 2).back().weight, 31);

    database.remove(baskets[2]);
    EXPECT_FALSE(database.find<Basket>(baskets[2].id));
    Basket next;
    database.save(next);
    // An id is not handed out again, even when the removed row had the highest one.
    EXPECT_GT(next.id, baskets[2].id);
}

TEST_F(ServerTest, AnOldTableGetsItsIndexesAndAQueryCanNameNothingElse)
{
    // Saving the plain type first creates the table without indexes, as an older program would
    // have left it.
    OldBasket old{0, "Kiwi", 30, true};
    server->database().save(old);
    start();
    // The first request that needs them is undone, and they with it.
    ScriptedPlayer(*server).post("fill", {{"ending", "refusal"}});

    // SQLite refuses these if it can't go by the index.
    Database& database = server->database();
    EXPECT_EQ(database.count<Basket>(R"(INDEXED BY "baskets by fruit COLLATE NOCASE" WHERE fruit IS ?)", "KIWI"), 1);
    EXPECT_EQ(database.count<Basket>(R"(INDEXED BY "baskets by ripe, weight" WHERE ripe = 1 AND weight > 29)"), 1);
    // Account is not indexed by gold, so the search makes the call fail, which perform reports as
    // false.
    EXPECT_FALSE(server->perform([](Call& call) { call.database.findBy<Account>("gold", 5); }));
}

TEST_F(ServerTest, WhoeverWaitsToWriteIsNext)
{
    // Declared before the thread, whose destructor asks it to stop and joins it, so the counter
    // outlives its last use.
    std::atomic<int> written = 0;
    const std::jthread busy([&](const std::stop_token& end) {
        // Holds the write lock for 100 milliseconds at a time with hardly a gap between. The limit
        // of 30 ends the thread after about three seconds, even if the server never gets its turn.
        for (Database database(folder.path() + "server.sqlite"); !end.stop_requested() && written < 30; ++written)
            database.transaction([] {
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
                return true;
            });
    });
    // Once one transaction is over, the thread is known to be in the middle of its run.
    while (written == 0)
        std::this_thread::yield();
    EXPECT_TRUE(server->perform([](Call&) {}));
    // A count of 30 would mean that the server got in only after the other writer had finished.
    EXPECT_LT(written, 30);
}

TEST(Certificate, HoldsWhateverTheClockSaysAndReplacesOneThatDoesNot)
{
    const TemporaryFolder folder;
    const std::string path = folder.path() + "certificate.pem";
    const auto provide = [&] { return provideCertificate(path, folder.path() + "key.pem", {"api.test"}); };
    const auto change = [&](const std::function<void(X509*)>& step) {
        const std::unique_ptr<BIO, int (*)(BIO*)> file(BIO_new_file(path.c_str(), "r+"), BIO_free);
        const std::unique_ptr<X509, void (*)(X509*)> certificate(
            PEM_read_bio_X509(file.get(), nullptr, nullptr, nullptr), X509_free);
        step(certificate.get());
        // Reading has moved the position, so without this the changed certificate would land
        // behind the old one.
        BIO_seek(file.get(), 0);
        PEM_write_bio_X509(file.get(), certificate.get());
    };

    ASSERT_TRUE(provide());
    change([](X509* certificate) { X509_gmtime_adj(X509_getm_notBefore(certificate), 20 * 365 * 86'400); });
    ASSERT_TRUE(provide());
    change([](X509* certificate) {
        for (std::time_t time : {std::time_t(1), std::time(nullptr), std::time_t(99'999'999'999)}) {
            // The comparison gives 0 on an error, so these strict checks also refuse a time that
            // can't be read.
            EXPECT_LT(X509_cmp_time(X509_get0_notBefore(certificate), &time), 0);
            EXPECT_GT(X509_cmp_time(X509_get0_notAfter(certificate), &time), 0);
        }
    });
}

TEST_F(ServerTest, TheHubPassesOnOnlyChatAndOnlyWhereItsSenderListens)
{
    // Asking for tribe5 twice must not bring two copies of a line, as the counts of 1 below
    // confirm.
    auto sender = listenTo({"user1", "tribe5", "tribe5", "livebattle9"});
    auto mate = listenTo({"user1", "tribe5"});
    auto rival = listenTo({"tribe6", "livebattle9"});

    // Each is put into a whole line.
    const std::pair<Json, std::array<std::size_t, 3>> cases[] = {
        {{{"channel", "tribe5"}}, {1, 1, 0}},
        {{{"isLiveBattle", true}}, {1, 0, 1}},
        {{{"channel", "tribe6"}}, {}},
        {{{"channel", "user1"}}, {}},
        {{{"channel", Hub::everyone}}, {}},
        {Json::object(), {}},
        {{{"channel", "tribe5"}, {"push_message_type", "tribe_kick"}}, {}},
        {{{"channel", "tribe5"}, {"sender", nullptr}}, {}},
    };
    // The counts are for sender, mate and rival. A line to tribe5 gives {1, 1, 0}, and a live
    // battle line reaches the two in livebattle9, {1, 0, 1}. Empty braces mean three zeros, as for
    // user1, which takes no chat although the sender listens there.
    for (const auto& [changes, expected] : cases) {
        Json record = chatLine("Hello", "Mango", now);
        for (const auto& [name, value] : changes.members())
            record.set(name, value);
        sender.publish(record);
        EXPECT_EQ((std::array{sender.takeRecords().size(), mate.takeRecords().size(), rival.takeRecords().size()}),
                  expected)
            << changes.dump();
    }

    // The JSON breaks off after the colon, and such a record is dropped.
    sender.send({HubFrame::Kind::Record, R"({"push_message_type":)"});
    EXPECT_TRUE(mate.takeRecords().empty());

    rival.send({HubFrame::Kind::Unsubscribe, "tribe6"});
    EXPECT_FALSE(server->hub().hasSubscribers("tribe6"));
    // The returned player is destroyed at the end of this statement, which must also end its
    // subscription.
    listenTo({"user2"});
    EXPECT_FALSE(server->hub().hasSubscribers("user2"));
}

TEST_F(ServerTest, TheHubHangsUpOnABrowserAndOnAFlood)
{
    auto mate = listenTo({"tribe5"});
    const std::string key = settings.key("hub");
    // The subscription comes first, because a line may only write to a channel it listens to.
    const std::string frames =
        HubFrame{HubFrame::Kind::Subscribe, "tribe5"}.encode(key) +
        HubFrame{.payload = chatLine("Hello", "Mango", now).set("channel", "tribe5").dump()}.encode(key);
    const std::pair<std::string, bool> cases[] = {
        {frames, true},
        {"POST / HTTP/1.1\r\nHost: 127.0.0.1:1337\r\nContent-Type: text/plain\r\n\r\n" + frames, false},
        // A page whose own address has come to mean this machine may choose the first word.
        {frames + " / HTTP/1.1\r\nHost: grovanta.test:1337\r\n\r\n", false},
        {"P", false},
        {"__JSON__START__" + std::string(2'000'000, 'a'), false},
    };
    for (const auto& [words, isWelcome] : cases) {
        const auto line = server->hub().connect();
        // Words that cost a line its welcome pass nothing on, not even the valid frames among
        // them. A lone "P" is already enough.
        server->hub().receive(*line, words);
        EXPECT_EQ(line->isWelcome, isWelcome) << words.substr(0, 80);
        EXPECT_EQ(mate.takeRecords().size(), isWelcome ? 1U : 0U) << words.substr(0, 80);
    }
}

TEST_F(ServerTest, TheHubKeepsNothingForRoomsThatAreMadeUp)
{
    // Tried are a number padded with zeros, a missing number, a trailing space and an unknown kind
    // of room.
    for (const std::string& name : {"tribe" + std::string(400'000, '0') + "5", std::string("tribe"),
                                    std::string("tribe5 "), std::string("kiwi5")}) {
        const auto listener = listenTo({name});
        EXPECT_FALSE(server->hub().hasSubscribers(name)) << name.substr(0, 20);
    }

    auto writer = listenTo({"tribe0", "tribe77"});
    for (const char* room : {"tribe0", "tribe77"})
        writer.publish(chatLine("Hello", "Mango", now).set("channel", room));
    // Both lines are passed on to whoever listens, but only one of them is stored.
    EXPECT_EQ(writer.takeRecords().size(), 2U);
    EXPECT_EQ(server->database().count<ChatLine>(), 1);
}
