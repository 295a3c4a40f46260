// The store's own league: its badge at home, the hub's answers, and the store's pages on the practice phone.
#include "features/rankings/MyketGameHub.h"
#include "features/rankings/RankingEndpoints.h"
#include "platform/Phone.h"
#include "tests/Home.h"
#include "tests/ScriptedPlayer.h"

namespace {

class StoreCompetition : public testing::Test {
protected:
    // Lets the village appear and its silent first call go out before a test begins.
    void SetUp() override { game.advance(500); }

    void press(std::string_view name)
    {
        game.tap(name);
        game.advance(800);
    }

    // Speaks for the store's application: the method name is emitted as if the phone had sent it.
    void answerOfHub(const char* method)
    {
        zarnNative.myketGamehubCallback.emit(method, "");
        game.advance(500);
    }

    int rank() const { return MyketGameHub.MyketRank; }

    TestGame game{{.scene = HomeParams::scenePath, .others = standin::Others::Still}};
};

} // namespace

TEST_F(StoreCompetition, APlayerSignsUpAndAFightChangesHisBadge)
{
    // The first call, as the village appears, is silent.
    EXPECT_EQ(game.requests(API_MyketGetUser).size(), 1u);
    EXPECT_FALSE(scenes.overlay() || MyketGameHub.isConnected);

    press("storeCompetition");
    // Two different buttons: "Sign Up" is in the game's question, "Sign up" on the store's page.
    press("Sign Up");
    press("Sign up");
    press("Back to the game");
    // Coming back from the store's page connects nothing by itself; the next press of the badge
    // does.
    EXPECT_FALSE(MyketGameHub.isConnected);
    press("storeCompetition");
    ASSERT_TRUE(MyketGameHub.isConnected);
    const int before = rank();
    EXPECT_TRUE(game.shows(toText(before)));

    MyketGameHub.postScore(5, "Win");
    game.advance(300);
    // A better rank is a smaller number.
    EXPECT_LT(rank(), before);
    EXPECT_TRUE(game.shows(toText(rank())));

    press("storeCompetition");
    press("OK");
    EXPECT_TRUE(phone.openedURLs.back().ends_with("ranking?player=grovanta%2F" + MyketGameHub.UserGameId));
}

TEST_F(StoreCompetition, NobodyElseReportsFightsForHim)
{
    for (const char* button : {"storeCompetition", "Sign Up", "Sign up", "Back to the game", "storeCompetition"})
        press(button);
    MyketGameHub.postScore(5, "Win");
    game.advance(300);
    const int before = rank();

    standin::ScriptedPlayer stranger(game.server());
    stranger.load();
    const Json reply = stranger.post(API_MyketPostScore,
                                     {{"UserGameId", MyketGameHub.UserGameId}, {"Duration", 5}, {"Status", "Lost"}});
    EXPECT_EQ(reply["data"]["status"], false);
    // Reads both values anew, since the client's own copies couldn't show what the stranger's post
    // did on the server.
    MyketGameHub.refreshRankAndScore();
    game.advance(300);
    EXPECT_EQ(std::pair(rank(), MyketGameHub.MyketScore), std::pair(before, 5));
}

TEST_F(StoreCompetition, ARefusalAsksToSignUpAndABrokenLineDoesNot)
{
    press("storeCompetition");
    press("Cancel");
    EXPECT_EQ(game.text("alertText"), "Sign up to take part in the Myket League.");
    press("OK");

    game.answer(API_MyketGetUser, standin::Fault::NoConnection);
    press("storeCompetition");
    game.advance(4000);
    EXPECT_TRUE(game.shows("alertText"));
    EXPECT_FALSE(game.shows("Sign Up"));
}

TEST_F(StoreCompetition, AnOldStoreApplicationIsToBeUpdatedUnlessTheCallWasSilent)
{
    // Keeps the phone from answering by itself, so that the answer given below is the one that
    // counts.
    phone.answers.isMuted = true;
    MyketGameHub.isConnected = true;
    answerOfHub("devApiNotSupported");
    EXPECT_FALSE(scenes.overlay() || MyketGameHub.isConnected);

    // The call from SetUp was silent and its refusal shows nothing; this one isn't, so the same
    // answer brings the alert.
    MyketGameHub.init(false);
    answerOfHub("devApiNotSupported");
    EXPECT_EQ(game.text("alertText"), "Update your Myket app to take part in the Myket League.");
}

TEST_F(StoreCompetition, NoIdBreaksOutOfTheAddress)
{
    MyketGameHub.UserGameId = "a&b/#?%";
    MyketGameHub.registerIntent();
    // The special characters of the id are escaped, & as %26 and # as %23. Bare, the one would
    // start another parameter and the other cut off the rest.
    EXPECT_TRUE(phone.openedURLs.back().ends_with("player=grovanta%2Fa%26b%2F%23%3F%25"));
}
