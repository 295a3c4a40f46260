/*
 * Drives the network layer against the test world's server, whose routes mostly hand the request's
 * body back. The fixture notes each outcome as a string in endings, and a shared counter, busy,
 * tells whether a callback is still held somewhere. Most tests queue requests with ask(),
 * substitute an answer for a path, move the clock and compare the endings. The game sits in an
 * optional, so that a test can end it or start another on the same world, and some tests put a
 * real HTTPS port in front of that world's server.
 */
#include "core/Network.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "model/GameLoad.h"
#include "platform/SystemTransport.h"
#include "server/Certificate.h"
#include "server/HttpsPort.h"
#include "tests/Relay.h"
#include "tests/TestGame.h"

#include <atomic>
#include <gtest/gtest.h>

using namespace standin;
using enum Fault;

namespace {

using Endings = std::vector<std::string>;

constexpr char noConnection[] = "Network error occured and unable to retry";
// Longer than a request with all its retries.
constexpr int longWait = 5000;

class NetworkTest : public testing::Test {
protected:
    NetworkTest()
    {
        Routes& routes = world->server.routes();
        // The three game paths echo as well, so the endings tell which of the requests held for
        // the captcha came back, and in what order.
        for (const char* path : {"echo", API_Battle, API_Quest, API_CollectGold})
            routes.postForAnyone(path, [](Call& call) { return call.body; });
        // Answers with the player of the session, not with anything in the body. Together with
        // signin, which sets that player, it shows whether the session's cookie was kept and sent.
        routes.post("whoami", [](Call& call) -> Answer { return {{"id", call.playerId}}; });
        routes.postForAnyone("signin", [](Call& call) -> Answer {
            call.playerId = call.body["id"].integer();
            return {};
        });
    }

    // Notes how it ends: with its data, or with the text and the code of its failure.
    void ask(std::string_view path, Json body = {}, std::vector<std::string> required = {})
    {
        // Both callbacks carry a copy of busy, so its count stays above 1 for as long as the
        // network keeps either. A failure with a code is noted as its text, a space and the
        // number, such as "Card not found. #102".
        network.request({.path = path,
                         .body = std::move(body),
                         .onFailure =
                             [this, held = busy](const Failure& failure) {
                                 endings.push_back(failure.text + (failure.code ? concat(" #", *failure.code) : ""));
                             },
                         .onReply = [this, held = busy](const Json& data) { endings.push_back(data.dump()); },
                         .required = std::move(required)});
    }

    // Also checks that no callback is kept.
    Endings endingsAfter(int milliseconds)
    {
        game->advance(milliseconds);
        EXPECT_EQ(busy.use_count(), 1);
        // Hands the endings over and leaves the list empty, so that the next call sees just what
        // has come since.
        return std::exchange(endings, {});
    }

    void demandCaptcha()
    {
        // The echo sends needs_captcha back, which the network takes for the server's demand. The
        // ending of this request is then dropped, so that a test finds its own alone.
        ask("echo", {{"needs_captcha", true}});
        endingsAfter(100);
    }

    // Opens a real port to the world's server, and gives the settings that trust it.
    BuildSettings serveOverHttps()
    {
        BuildSettings settings = world->settings;
        settings.standIn.folder = world->documents.path();
        const std::string certificate = standInCertificate(settings.standIn);
        const std::string key = settings.standIn.folder + "key.pem";
        EXPECT_TRUE(provideCertificate(certificate, key, {Constants.API_Host}));
        // Port 0 lets the system choose a free one, which https->port() then tells. The handler is
        // the world's own server, so a request over the real port meets the same routes and
        // accounts.
        https.emplace(
            HttpsPort::Options{"127.0.0.1", 0, certificate, key, std::bind_front(&Server::handle, &world->server)});
        return settings;
    }

    void restartOnPort(BuildSettings settings, int port)
    {
        // Each kind of server is pointed at the given port, which may be a relay's instead of the
        // server's. The emplace below ends the running game before it builds the new one.
        for (auto& [type, addresses] : settings.servers)
            addresses.apiPort = port;
        game.emplace(TestGame::Options{.world = world, .realServer = settings});
    }

    std::string lastCookies()
    {
        // Looks at the request sent last, so one must have gone out. It needs no answer: a test
        // may ask straight after sending.
        const auto values = headerValues(game->transport().sent().back().request.headers, "Cookie");
        return values.empty() ? "none" : values.front();
    }

    // Must stay ahead of https and game. The port holds a plain pointer into this world and the
    // game is built from it, and members are destroyed in the opposite order.
    std::shared_ptr<TestWorld> world = std::make_shared<TestWorld>();
    std::optional<HttpsPort> https;
    std::optional<TestGame> game{std::in_place, TestGame::Options{.world = world}};
    std::shared_ptr<int> busy = std::make_shared<int>();
    Endings endings;
};

} // namespace

TEST_F(NetworkTest, ARequestGoesOutInTheEnvelopeAndComesBackLater)
{
    // With no body of its own a request still brings {"client":"iOS"} to the server, while a body
    // with fields arrives unchanged.
    ask("echo");
    ask("echo", {{"name", "انار & co+"}}, {"name"});
    // No callback runs inside request(). Endings come only once the clock moves.
    EXPECT_EQ(endings, Endings{});
    EXPECT_EQ(endingsAfter(100), (Endings{R"({"client":"iOS"})", R"({"name":"انار & co+"})"}));

    const HttpRequest& sent = game->transport().sent().front().request;
    EXPECT_EQ(sent.url, Constants.API_Path + "echo");
    EXPECT_EQ(sent.timeout, 15000);
    EXPECT_EQ(sent.headers, (HttpHeaders{{"Content-Type", "application/x-www-form-urlencoded"}}));
}

TEST_F(NetworkTest, WhateverComesBackEndsInExactlyOneCallback)
{
    // A plain Json answer becomes the data of a reply. This one is the whole reply, so that its
    // status and data can be wrong or absent.
    const auto whole = [](const char* text) { return WholeReply{Json::parse(text).value()}; };
    const std::string incomplete = "Response error detected, please try again or contact support for help.";
    const struct {
        Substitute answer;
        std::string ending;
        // Counts the first request too: NoConnection is tried once and then three times more,
        // whereas a reply that is lost or unreadable ends the request at the first try.
        std::size_t tries = 1;
    } cases[] = {
        {Hiccup, R"({"a":1,"b":2})", 2},
        {NoConnection, noConnection, 4},
        {CutInHalf, noConnection},
        {Lost, noConnection},
        {Garbage, "response is nil"},
        {Empty, "response is nil"},
        {Page::notFound(), "response is nil"},
        {Json{{"a", 0}, {"b", false}}, R"({"a":0,"b":false})"},
        {Json{{"a", 1}, {"b", nullptr}}, incomplete},
        {Json::object(), incomplete},
        {Refusal{102}, "Card not found. #102"},
        {Refusal{98765}, "98765 #98765"},
        {Refusal{.text = "Opponent is BUSY"}, "Opponent is BUSY"},
        {whole(R"({"status":false,"data":{"code":"102"}})"), "Card not found. #102"},
        {whole(R"({"status":true})"), "Response did not contain data field"},
        {whole(R"({"status":false,"data":{}})"), "Response did not return success status"},
        {whole(R"({"status":1,"data":{"a":1,"b":2}})"), "Response did not return success status"},
        {whole("[true]"), "Response error (Invalid JSON)"},
    };
    for (const auto& [answer, ending, tries] : cases) {
        // The requests pile up from case to case, so each case counts from here.
        const std::size_t before = game->requests("echo").size();
        game->answer("echo", answer);
        // Both fields are required of the reply. Zero and false fulfil that, while null counts as
        // absent, like a field that isn't there at all.
        ask("echo", {{"a", 1}, {"b", 2}}, {"a", "b"});
        EXPECT_EQ(endingsAfter(longWait), Endings{ending});
        EXPECT_EQ(game->requests("echo").size() - before, tries) << ending;
    }
    // The caller took each failure, so the network has put up no dialog of its own.
    EXPECT_EQ(scenes.overlayPath(), "");
}

TEST_F(NetworkTest, AfterALostOrSpoiledReplyOnlyWhatIsRepeatableGoesOutAgain)
{
    const std::string url = Constants.API_Path + "echo";
    const std::vector<Substitute> partial{Lost, CutInHalf};
    const std::vector<Substitute> spoiled{Lost, CutInHalf, Garbage, Empty, Page::notFound(), WholeReply{"[true]"}};
    const struct {
        Action send;
        std::vector<Substitute> answers;
        // One means that it wasn't sent again, as the server may already have acted on it. A POST
        // goes out a second time only when marked repeatable. The last case, which names no
        // method, does so without the mark.
        std::size_t tries;
    } cases[] = {
        {[] { network.request({.path = "echo"}); }, spoiled, 1},
        {[] { network.request({.path = "echo", .isRepeatable = true}); }, spoiled, 2},
        {[&] { network.webRequest({.url = url, .method = "POST"}); }, partial, 1},
        {[&] { network.webRequest({.url = url, .method = "POST", .isRepeatable = true}); }, partial, 2},
        {[&] { network.webRequest({.url = url}); }, partial, 2},
    };
    for (const auto& [send, answers, tries] : cases)
        for (const Substitute& answer : answers) {
            const std::size_t before = game->requests("echo").size();
            game->answer("echo", answer);
            send();
            game->advance(longWait);
            EXPECT_EQ(game->requests("echo").size() - before, tries) << before;
        }
}

TEST_F(NetworkTest, OverRealHttpsAPurchaseWhoseReplyIsLostIsMadeOnce)
{
    // Atomic, so that the route, the relay's check and the test may each use it from a thread of
    // their own.
    std::atomic<int> purchases = 0;
    world->server.routes().postForAnyone("buy", [&](Call&) -> Answer { return {{"count", ++purchases}}; });
    const BuildSettings settings = serveOverHttps();
    Relay relay(https->port().value());
    restartOnPort(settings, relay.port());
    relay.run();
    // The loss begins once the route has counted a purchase. The request thus reaches the server
    // and just its reply disappears.
    relay.loseWhen([&] { return purchases > 0; });

    // The first leaves a connection open.
    for (const char* path : {"echo", "buy"}) {
        ask(path);
        // Real connections take as long as they take, so this waits until the callbacks have been
        // let go instead of for a fixed time.
        game->advanceUntil([&] { return busy.use_count() == 1; });
    }
    EXPECT_EQ(endings, (Endings{R"({"client":"iOS"})", noConnection}));
    // The purchase went over a connection that had already served the echo, a case in which HTTP
    // clients may send a request again by themselves. A 2 here would be a second purchase.
    EXPECT_EQ(purchases, 1);
}

TEST_F(NetworkTest, RetriesAreASecondApart)
{
    game->answer("echo", NoConnection);
    ask("echo");
    // After 1000 ms the second try is still to come, and by 1200 ms it has gone out. The margin
    // leaves room for the first try to fail before the pause begins.
    game->advance(1000);
    EXPECT_EQ(game->requests("echo").size(), 1);
    game->advance(200);
    EXPECT_EQ(game->requests("echo").size(), 2);
}

TEST_F(NetworkTest, AFailureThatNobodyTakesShowsNothing)
{
    game->answer("echo", Refusal{102});
    network.request({.path = "echo"});
    game->advance(500);
    EXPECT_EQ(scenes.overlayPath(), "");
}

TEST_F(NetworkTest, OnlyACallThatWentOutAndGotNoAnswerOffersTheReload)
{
    int reloads = 0;
    // Puts a counter in the place of the real reload, which would otherwise start when the button
    // is tapped.
    gameLoad.reload = [&] { ++reloads; };
    // A refusal is an answer, and without a connection nothing went out. Garbage leaves open what
    // the server did, so a reload has to find out.
    for (const auto& [reply, button] :
         {std::pair<standin::Substitute, std::string>{Refusal{102}, "OK"}, {NoConnection, "OK"}, {Garbage, "Reload"}}) {
        game->answer("echo", reply);
        network.request({.path = "echo", .onFailure = showFailureOrOfferReload("Shop")});
        game->advance(longWait);
        // Compares two truths: the text is the network error exactly when the button is the
        // reload.
        EXPECT_EQ(game->text("alertText") == Language["Network error"], button == "Reload");
        game->tap(Language[button]);
        // The count isn't set back between cases. Garbage comes last, so it reads 0, 0 and then 1.
        EXPECT_EQ(reloads, button == "Reload" ? 1 : 0);
    }
}

TEST_F(NetworkTest, CallbacksGoWithTheGame)
{
    demandCaptcha();
    // This one is held back for the captcha and the echo below is on its way, so the game ends
    // with a callback in both places. Each must be released without being called.
    ask(API_Battle);
    ask("echo");
    game.reset();
    EXPECT_EQ(busy.use_count(), 1);
    EXPECT_EQ(endings, Endings{});
}

TEST_F(NetworkTest, TheSessionCookieLastsToTheNextStartAndGoesToNoOtherHost)
{
    ask("signin", {{"id", 7}});
    endingsAfter(100);
    // A new game on the same world finds the cookie among the documents that the first one left.
    game.emplace(TestGame::Options{.world = world});
    ask("whoami");
    EXPECT_EQ(endingsAfter(100), Endings{R"({"id":7})"});

    network.webRequest({.url = Constants.API_Path + "bot/getcaptcha"});
    EXPECT_TRUE(lastCookies().starts_with(" session="));
    // The address of the game's server stands in the query here. The cookie must be chosen by
    // host, not by finding that address somewhere in the text.
    network.webRequest({.url = "https://store.grovanta.test/pay?back=" + Constants.API_Path});
    EXPECT_EQ(lastCookies(), "none");
    // Even to the game's own server a plain request carries no cookie.
    network.plainNetworkRequest({.url = Constants.API_Path + "config.json"}, {});
    EXPECT_EQ(lastCookies(), "none");
}

TEST_F(NetworkTest, TheSessionHoldsOverRealHttpsEvenIfItsFileCannotBeWritten)
{
    const BuildSettings settings = serveOverHttps();
    // A folder now stands where the cookie file belongs, so the file can't be written and the
    // session has to live in memory.
    makeFolder(world->documents.path() + Path_Cookies);
    restartOnPort(settings, https->port().value());

    for (const char* path : {"signin", "whoami"}) {
        // Both requests carry the id, but whoami ignores it. Its 7 can come only from the session.
        ask(path, {{"id", 7}});
        game->advanceUntil([&] { return busy.use_count() == 1; });
    }
    EXPECT_EQ(endings, (Endings{"{}", R"({"id":7})"}));
}

TEST_F(NetworkTest, CookiesAreReadAsBrowsersReadThem)
{
    // Each cookie is written as a space, the pair, a semicolon and a space, hence the two spaces
    // between neighbours. The jar is kept from step to step: a new value takes the old one's place
    // in the order, Max-Age=0 removes a cookie, and a line break or an absent name leaves the jar
    // as it was.
    const std::pair<const char*, const char*> steps[] = {
        {"a=1; Path=/; Max-Age=3600;", " a=1; "},  {"b_2=x-y/z==", " a=1;  b_2=x-y/z==; "},
        {"a=new", " a=new;  b_2=x-y/z==; "},       {"b_2=gone; max-age=0", " a=new; "},
        {"evil=1\r\nHost: elsewhere", " a=new; "}, {"; Secure", " a=new; "},
    };
    CookieJar jar;
    for (const auto& [header, expected] : steps) {
        jar.parseResposeHeader("host", {{"set-cookie", header}});
        EXPECT_EQ(jar.header("host"), expected);
    }
}

TEST_F(NetworkTest, ACookieThatHasExpiredByItsSendersClockIsWithdrawn)
{
    const struct {
        const char* attributes;
        bool isKept;
        // The sender's clock, where it gives one. In the last case it reads 1 January 2001 and the
        // cookie runs to the 2nd, so it is kept, however late the phone thinks it is.
        const char* date = "";
    } cases[] = {
        {"expires=Thu, 01-Jan-1970 00:00:01 GMT; path=/", false},
        {"Expires=Thu, 01 Jan 1970 00:00:00 GMT", false},
        {"Expires=Fri, 01 Jan 2100 00:00:00 GMT", true},
        {"Expires=soon", true},
        {"Max-Age=60; Expires=Thu, 01 Jan 1970 00:00:00 GMT", true},
        {"Expires=Tue, 02 Jan 2001 00:00:00 GMT", true, "Mon, 01 Jan 2001 00:00:00 GMT"},
    };
    CookieJar jar;
    for (const auto& [attributes, isKept, date] : cases) {
        // Puts an older value in first. An expired cookie must take that away too, so the jar ends
        // empty and not with a=1.
        jar.parseResposeHeader("host", {{"Set-Cookie", "a=1"}});
        jar.parseResposeHeader("host", {{"Date", date}, {"Set-Cookie", concat("a=2; ", attributes)}});
        EXPECT_EQ(jar.header("host"), isKept ? " a=2; " : "") << attributes;
    }
}

TEST_F(NetworkTest, WhatWasAskedForAnEarlierPlayerFailsAndLeavesNoTrace)
{
    // The first try fails and the next is due a second later, so after 100 ms the echo is waiting
    // between two tries.
    game->answer("echo", Hiccup);
    ask("echo");
    game->advance(100);
    ask("signin", {{"id", 7}});
    // Nobody takes the failure of this one, so it must end without a dialog.
    network.request({.path = "whoami"});

    network.beginSession();
    // These belong to the echo and the signin. The count below shows that the echo's second try
    // was called off.
    EXPECT_EQ(endingsAfter(longWait), (Endings{"Network error", "Network error"}));
    EXPECT_EQ(game->requests("echo").size(), 1);
    EXPECT_EQ(scenes.overlayPath(), "");
    ask("echo");
    // The signin was answered too late to matter: its cookie must not reach the new session.
    EXPECT_EQ(lastCookies(), "none");
    EXPECT_EQ(endingsAfter(100), Endings{R"({"client":"iOS"})"});
}

TEST(ReplyStamps, TellWhichOfTwoRepliesTheServerWroteFirst)
{
    // Only the first case is older: an earlier request with a smaller server date. Equal dates
    // prove nothing, a date of 0 is unknown, and request 3 came after this one, so its date of 50
    // doesn't count against it.
    const ReplyStamp known{.request = 2, .lastRequest = 2, .date = 100};
    const struct {
        const char* late;
        ReplyStamp stamp;
        bool isOlder;
    } cases[] = {
        {"its reply was overtaken", {1, 2, 99}, true},
        {"within a second the last reply counts", {1, 2, 100}, false},
        {"the server doesn't say", {1, 2, 0}, false},
        {"its request was overtaken", {1, 2, 101}, false},
        {"asked later, of a server whose clock has been put back", {3, 3, 50}, false},
        {"no reply", {}, false},
    };
    for (const auto& each : cases)
        EXPECT_EQ(each.stamp.isOlderThan(known), each.isOlder) << each.late;
}

TEST_F(NetworkTest, AllThatTheCaptchaHoldsGoesOutOnceItIsSolved)
{
    demandCaptcha();
    ask(API_Battle, {{"n", 1}});
    // Taken after the first held request, to show that the next two leave the overlay alone and
    // don't open another.
    const Scene* overlay = scenes.overlay();
    ask(API_Quest, {{"n", 2}});
    ask(API_CollectGold, {{"n", 3}});
    EXPECT_EQ(scenes.overlayPath(), "Scenes.CaptchaOverlay");
    EXPECT_EQ(scenes.overlay(), overlay);

    // A wrong answer leads through a dialog and back.
    showSimpleDialog("Captcha", "Wrong");
    game->advance(longWait);
    // Closes the dialog, not the captcha. The captcha is back 200 ms later, and the held requests
    // must outlast the gap.
    scenes.hideOverlay();
    game->advance(200);
    scenes.showOverlay("Scenes.CaptchaOverlay");
    game->advance(longWait);
    for (const char* held : {API_Battle, API_Quest, API_CollectGold})
        EXPECT_TRUE(game->requests(held).empty()) << held;

    // Has to come before the overlay is hidden. Hiding it with the requests still held counts as
    // giving up, and they would fail.
    network.resumeRequests();
    scenes.hideOverlay();
    EXPECT_EQ(endingsAfter(longWait), (Endings{R"({"n":1})", R"({"n":2})", R"({"n":3})"}));
}

TEST_F(NetworkTest, WhatTheCaptchaHoldsFailsWhenItIsGivenUp)
{
    demandCaptcha();
    ask(API_Battle);
    ask(API_Quest);
    // Hidden without resumeRequests(), so both held requests fail with the same text.
    scenes.hideOverlay();
    EXPECT_EQ(endingsAfter(longWait), Endings(2, "Please answer the question before proceeding"));

    ask(API_Battle);
    network.beginSession();
    // A new session doesn't call the callbacks from inside beginSession() either. The failure
    // follows with the clock.
    EXPECT_EQ(endings, Endings{});
    EXPECT_EQ(endingsAfter(100), Endings{"Network error"});
    for (const char* held : {API_Battle, API_Quest})
        EXPECT_TRUE(game->requests(held).empty()) << held;
}

TEST_F(NetworkTest, TheLastReplyDecidesAboutTheCaptcha)
{
    // The steps build on each other. A refusal can demand the captcha, a request without a reply
    // leaves the demand standing, and a reply that doesn't mention it ends it.
    const std::pair<Substitute, bool> steps[] = {
        {Refusal{.code = 123, .needsCaptcha = true}, true}, {NoConnection, true}, {Json::object(), false}};
    for (const auto& [answer, needsCaptcha] : steps) {
        game->answer("echo", answer);
        ask("echo");
        EXPECT_EQ(endingsAfter(longWait).size(), 1);
        EXPECT_EQ(network.needsCaptcha(), needsCaptcha);
    }
}

TEST_F(NetworkTest, TheDebugLogShowsRequestsWithoutTheirSecrets)
{
    Log::setDebugMode(true);
    clearLog();
    // One secret lies at the top and one inside an array, so the search for them must go to any
    // depth here. The name shows that the request was logged at all.
    ask("echo", {{"restore_key", "hush"}, {"more", Json::array({Json{{"new_email", "hush"}}})}, {"name", "Kiwi"}});
    endingsAfter(100);
    EXPECT_NE(readLog().find("Kiwi"), std::string::npos);
    EXPECT_EQ(readLog().find("hush"), std::string::npos);
    EXPECT_EQ(readLog().find("edata"), std::string::npos);
}
