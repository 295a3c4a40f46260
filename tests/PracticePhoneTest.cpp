/*
 * Here the phone's own sheets, browser and popup are used on top of a running game, to see who
 * gets the input and when the game sleeps. The fixture opens the home screen, puts in a desktop
 * that takes notes, serves two linked payment pages and records each system event. The tests open
 * a page or sheet, press its buttons by name and then compare the recorded events, links and
 * addresses. The last test does without the fixture and talks to a real server program.
 */
#include "core/Constants.h"
#include "core/Stores.h"
#include "features/account/AccountCalls.h"
#include "features/home/HomeNotices.h"
#include "features/rewards/RewardCalls.h"
#include "model/Player.h"
#include "platform/Phone.h"
#include "scene/TextField.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "tests/RealServer.h"
#include "ui/ActivityIndicatorView.h"

using enum SystemEvent::Type;

namespace {

// The order number 7 is handed on from page to page and comes back in the receipt link.
constexpr char payPage[] = "https://pay.grovanta.test/pay?order=7";
constexpr char receipt[] = "grovanta://receipt/7";

// One that has a browser.
struct NotingDesktop : Desktop {
    void setTyping(bool typing) override { isTyping = typing; }
    bool openURL(const std::string& url) override
    {
        // The address is only noted, and the answer true tells the caller that it has been opened.
        opened.push_back(url);
        return true;
    }

    bool isTyping = false;
    std::vector<std::string> opened;
};

class Practice : public testing::Test {
protected:
    Practice()
    {
        // The platform owns the desktop from here on. The fixture keeps the plain pointer to read
        // its notes and must not delete it.
        platform.desktop.reset(desktop);
        // Each page builds its link from the order in the call, so a lost query would show in the
        // receipt.
        game.server().routes().get("pay", [](standin::Call& call) {
            return standin::Page::web({.links = {{{"Pay"}, "/paid?order=" + call.body["order"].text()}}});
        });
        game.server().routes().get("paid", [](standin::Call& call) {
            return standin::Page::web({.links = {{{"Return"}, "grovanta://receipt/" + call.body["order"].text()}}});
        });
        stage.systemEvent.connect(stage.life, [this](const SystemEvent& event) {
            heard.push_back(event.type);
            // Each event overwrites the link, so it holds the address of the latest event, while
            // the types add up in order.
            link = event.url;
        });
    }

    void press(const std::string& name)
    {
        // Pages arrive some time after they are asked for, so this waits until the button can be
        // reached. If it never can, the failure prints the whole tree, and only this helper is
        // left, not the test.
        ASSERT_TRUE(game.advanceUntil([&] { return game.canReach(name); })) << name << '\n' << game.tree();
        game.tap(name);
    }

    void open(const std::string& url)
    {
        phone.openURL(url);
        game.advance(100);
    }

    TestGame game{"Scenes.Home"};
    NotingDesktop* desktop = new NotingDesktop;
    std::vector<SystemEvent::Type> heard;
    std::string link;
};

} // namespace

TEST_F(Practice, ASheetKeepsAllInputFromTheGameAndGivesTheKeyboardBack)
{
    auto& field = stage.topLayer.add<TextField>({60, 20}, {.size = {100, 24}});
    const Point quest = game.get("quest").contentBounds().centre();
    // The finger goes down on the quest button before the sheet opens and is lifted after it. The
    // quest must not take that as a tap.
    game.send(Touch{TouchPhase::Began, quest});
    zarnNative.initCon();
    game.advance(50);
    EXPECT_TRUE(desktop->isTyping);

    // Neither the finger that was down before, nor a new one.
    game.send(Touch{TouchPhase::Ended, quest});
    game.tapAt(quest);
    game.type("kiwi");
    EXPECT_EQ(game.text("phoneField"), "kiwi");

    // At home the back key would end the game.
    game.pressBack();
    game.advance(500);
    // One press of the back key closes the sheet and does nothing else: the game goes on and
    // typing ends.
    EXPECT_FALSE(game.shows("phoneField") || platform.wantsExit || desktop->isTyping);
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");

    field.focus();
    // The field has the focus when this sheet opens. What is typed meanwhile must not reach it,
    // and after the sheet closes it takes text again without a new tap.
    phone.requestAppPermission({}, {});
    game.advance(50);
    game.type("lost");
    press("Allow");
    game.type("found");
    EXPECT_EQ(field.text(), "found");
    EXPECT_TRUE(desktop->isTyping);
}

TEST_F(Practice, TheSignInTakesOnlyAnAddress)
{
    std::vector<std::string> addresses;
    // The sign-in reports a JSON text, of which only the address matters here.
    zarnNative.getUserInformationCallback.connect(
        stage.life, [&](const std::string& text) { addresses.push_back((*Json::parse(text))["playerEmail"].text()); });
    zarnNative.initCon();
    game.advance(50);
    // Nothing has been typed yet, so this must do no harm.
    game.press({"backspace"});
    game.type("kiwiی");
    game.tap("Sign in");
    game.press({"return"});
    EXPECT_TRUE(addresses.empty());

    // One backspace takes away the whole Persian letter, though it is two bytes long in UTF-8, and
    // leaves "kiwi".
    game.press({"backspace"});
    // The space before and the line break after the pasted text must not be in the address that is
    // reported.
    desktop->setClipboard(" @grove.test\n");
    game.press({.name = "v", .control = true});
    game.press({"return"});
    EXPECT_EQ(addresses, std::vector<std::string>{"kiwi@grove.test"});
}

TEST_F(Practice, EveryLinkOfTheGameHasAPageThatFitsInBothLanguages)
{
    // A set, because several stores share addresses and each needs just one visit per language.
    std::set<std::string> links{Constants.APP_FacebookPage, Constants.APP_InstagramPage, StoreLeaguePages::registration,
                                StoreLeaguePages::leaderboard};
    for (const char* store : {"appstore", "sibche", "google", "bazar", "myket", "zarn", "iraqapps", "zarinpal"}) {
        // A copy, so that the platform keeps its own store while the identities of the others are
        // built.
        BuildSettings settings = platform.settings;
        settings.storeType = store;
        Identity identity(settings, {settings, platform.device});
        links.insert({identity.App_Website, identity.Path_AppLinkInStore, identity.Social_SharingURL});
        // This changes the store link of the same identity, so its links are collected once more.
        identity.useSibcheStore();
        links.insert({identity.Path_AppLinkInStore, identity.marketURL()});
    }
    for (const char* language : {"en", "fa"}) {
        Language.setLanguagePrefrence(language);
        for (const std::string& link : links) {
            open(link);
            EXPECT_NE(game.text("phoneTitle").find(Language.lang == "fa" ? "گروانتا" : "Grovanta"), std::string::npos)
                << link;
            // The frame is painted into a list instead of onto a screen, so that each text's
            // layout can be asked whether it had to be cut.
            DrawList list;
            game.game().paint(list);
            for (const DrawItem& item : list)
                if (const auto* text = std::get_if<TextDraw>(&item.content)) {
                    EXPECT_FALSE(text->layout->isCut()) << link;
                }
            press("Close");
        }
    }
    // The phone has shown all these pages itself and handed none to the desktop.
    EXPECT_TRUE(desktop->opened.empty());
}

TEST_F(Practice, TheGameSleepsBehindTheBrowserUntilALinkLeadsBack)
{
    // The indicator is held until the test ends. The page's buttons must work all the same.
    const auto busy = activityIndicator.hold();
    bool isAnswered = false;
    // The call is under way when the page opens, so its answer falls into the time in which the
    // game sleeps.
    claimFBReward([&] { isAnswered = true; }, {});
    open(payPage);
    // Bringing the window back doesn't bring the game before the browser.
    game.send(SystemEvent{applicationSuspend});
    game.send(SystemEvent{applicationResume});
    press("Pay");
    game.advance(1000);
    // The one suspend comes from opening the page. The pair sent by hand adds nothing, as the game
    // was asleep already and has to stay so.
    EXPECT_EQ(heard, std::vector{applicationSuspend});
    EXPECT_FALSE(isAnswered);

    press("Return");
    // The game wakes before it is given the link, and the answer that had to wait is delivered as
    // well.
    EXPECT_EQ(heard, (std::vector{applicationSuspend, applicationResume, applicationOpen}));
    EXPECT_EQ(link, receipt);
    EXPECT_TRUE(isAnswered);
    EXPECT_FALSE(game.shows("phoneAddress"));
}

TEST_F(Practice, APageThatFailsCanBeTriedAgainAndOneThatIsLeftStaysAway)
{
    // The garbage is served once, so the second try gets the real page.
    game.answer("pay", standin::Fault::Garbage);
    open(payPage);
    press("Try again");
    press("Pay");
    // Back is pressed while the next page is still on its way. That page must not open the browser
    // again when it arrives.
    game.pressBack();
    game.advance(500);
    EXPECT_FALSE(game.shows("phoneAddress"));
    // Leaving by the back key wakes the game but brings no link, so there is no open event.
    EXPECT_EQ(heard, (std::vector{applicationSuspend, applicationResume}));
}

TEST_F(Practice, FiveMinutesOnTheSocialPageEarnItsGold)
{
    const std::int64_t before = mainPlayer.gold;
    HomeNotices::post(5);
    game.advance(1000);
    game.tap("Instagram");
    game.advance(100);
    // One second more than the five minutes that are asked for.
    game.skip(301);
    press("Close");
    ASSERT_TRUE(showsAlert(game, "Instagram Reward"));
    // The server's account is compared, so the alert alone would not be enough.
    EXPECT_GT(game.account().gold, before);
}

TEST_F(Practice, TimeWithoutFocusIsASuspendOnlyAfterALinkToTheDesktop)
{
    // Takes the focus away and gives it back, and returns whether the game was suspended in
    // between. It must be awake afterwards in either case.
    const auto lookAway = [this] {
        game.send(Focus{false});
        const bool wasSuspended = game.game().isSuspended();
        game.send(Focus{true});
        EXPECT_FALSE(game.game().isSuspended());
        return wasSuspended;
    };
    EXPECT_FALSE(lookAway());
    // The host begins with the game's name but ends in another domain, so the link goes to the
    // desktop. Opening it is no suspend yet.
    open("https://grovanta.test.example.com/");
    EXPECT_EQ(desktop->opened.size(), 1U);
    EXPECT_TRUE(heard.empty());
    EXPECT_TRUE(lookAway());
    // The link counts for one loss of focus, and the next one is ordinary again.
    EXPECT_FALSE(lookAway());
}

TEST_F(Practice, APopupAsksBeforeEachAddressAndLeavesTheRestOfTheWindowToTheGame)
{
    std::vector<std::string> asked;
    int errors = 0;
    // The popup notes each address before it is loaded and refuses just the receipt.
    WebPopup::Options options{.frame = {200, 20, 200, 150},
                              .url = payPage,
                              .shouldLoad = [&](const std::string& url) { return asked.emplace_back(url) != receipt; },
                              .onError = [&](const std::string&) { ++errors; }};
    phone.webPopup.show(options);
    press("Pay");
    game.advance(100);
    // The popup covers only its frame, so unlike the sheets it leaves the quest button within
    // reach.
    EXPECT_TRUE(game.canReach("quest"));
    press("Return");
    // The first page is asked about too. The refused receipt closes the popup and sends the game
    // no event.
    EXPECT_EQ(asked, (std::vector<std::string>{payPage, "https://pay.grovanta.test/paid?order=7", receipt}));
    EXPECT_FALSE(phone.webPopup.shown());
    EXPECT_TRUE(heard.empty());

    // Closed while its page is on the way, and when it has come.
    for (const int time : {20, 200}) {
        phone.webPopup.show(options);
        game.advance(time);
        phone.webPopup.close();
        game.advance(200);
        EXPECT_FALSE(game.shows("Pay"));
    }

    // With nobody to ask, the receipt link goes to the game as a system event.
    options.shouldLoad = {};
    phone.webPopup.show(options);
    press("Pay");
    press("Return");
    EXPECT_EQ(link, receipt);

    options.url = "https://pay.grovanta.test/nothing";
    phone.webPopup.show(options);
    game.advance(200);
    // No page answers at that address, which is one error. The count also shows that the earlier
    // visits caused none.
    EXPECT_EQ(errors, 1);
}

// The game's links name neither the server's port nor a host of its certificate.
TEST(PracticePhone, GetsPagesAndMessagesFromTheServerProgram)
{
    const RealServer server;
    TestGame game({.player = TestGame::Who::Fresh, .realServer = server.settings()});
    // The player comes from another program, so the test waits for him instead of counting on a
    // fixed time.
    ASSERT_TRUE(game.advanceUntil([] { return mainPlayer.isLoaded(); }));
    sendMobileNumberToServer("09123456789", {}, {});
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("Copy the code"); }));
    game.tap("Close");

    phone.openURL(Constants.App_Website);
    EXPECT_TRUE(game.advanceUntil([&] { return game.text("phoneTitle") == "Grovanta"; }));
}
