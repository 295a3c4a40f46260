/*
 * These tests cover the profile page, the player's own and that of a stranger, with its pickers
 * and text boxes. Most of them give the server's answer or type a detail, and then compare the row
 * on the page, the requests sent and the account on the server. A stranger's profile opens as an
 * overlay, while the player's own page is a scene with a second pane for private details. Edits
 * there are collected and sent when the pane or page is left, which several tests rely on.
 */
#include "core/CachedImageView.h"
#include "core/Endpoints.h"
#include "data/GameData.h"
#include "features/avatars/AvatarSets.h"
#include "features/avatars/AvatarView.h"
#include "features/navigation/ProfileScenes.h"
#include "features/profile/PickerScenes.h"
#include "model/Player.h"
#include "scene/ScrollView.h"
#include "server/Account.h"
#include "tests/ProfileSteps.h"
#include "ui/Screen.h"

namespace {

// Outside the overlay's box, where a tap closes it.
constexpr Point besideTheBox{4, 160};

// Sold worldwide, so that a phone number is typed like the other details.
class ProfilePage : public testing::Test {
protected:
    void openStranger(const Json& profile)
    {
        // The answer must be in place before the overlay opens, as opening it sends the request.
        game.answer(API_PROFILE_GET_PLAYER_INFO, profile);
        scenes.showOverlay(ProfileParams{999, "Stranger"});
        game.advance(800);
    }

    std::vector<int> gridAvatars(bool onlyTicked = false) const
    {
        std::vector<int> ids;
        // Walks through everything in the grid and keeps the avatar tiles, in the order in which
        // they are met. With onlyTicked, just the selected ones count.
        game.get<Group>("grid").forEachDescendant([&](const DisplayObject& object) {
            if (const auto* tile = dynamic_cast<const AvatarView*>(&object); tile && (!onlyTicked || tile->selected()))
                ids.push_back(tile->avatar.id);
        });
        return ids;
    }

    // Holds all such requests since the game began, so tests that want the new ones compare the
    // count before and after.
    std::vector<Json> sent() const { return game.requests(API_PROFILE_SET_PLAYER_INFO); }
    std::string value(const std::string& row) const { return game.text(row + ".value"); }

    TestGame game{{.scene = SocialParams::scenePath, .store = "google"}};
};

} // namespace

TEST_F(ProfilePage, EachFactIsWrittenByItsRule)
{
    const std::string missing = Language["_"];
    // Ids 7 and 11 are the first and fifth steps of this league. An id that doesn't exist, or a
    // missing rank, gives the sign for a missing value.
    const std::string crystal = Language["League Crystal"];
    // Sixteen letters fit. Of seventeen, the first fifteen stay and dots follow. The ratio is
    // rounded to one decimal: 5234 of 10000 gives 52.3%, and 29 of 100 gives 29% without a zero
    // behind it. No battles at all count as 0%, but an unknown number of losses leaves the ratio
    // blank.
    const std::tuple<const char*, const char*, std::string> cases[] = {
        {R"({"name": "Sixteen letters!"})", "Name", "Sixteen letters!"},
        {R"({"name": "Seventeen letters"})", "Name", "Seventeen lette..."},
        {R"({"tribe_name": "هندوانه‌های خیلی بزرگ"})", "Tribe",
         "هندوانه‌های خیل..."},
        {R"({"last_load_at": 1695459900})", "Last Used", "09:05, September 23, 2023"},
        {R"({"league_id": 7, "league_rank": 12})", "League Rank", crystal + " - I , 12"},
        {R"({"league_id": 27, "league_rank": 12})", "League Rank", missing},
        {R"({"prev_league_id": 11, "prev_league_rank": 3})", "PreLeague Rank", crystal + " - V , 3"},
        {R"({"prev_league_id": 11})", "PreLeague Rank", missing},
        {R"({"won_battle_num": 5234, "lost_battle_num": 4766})", "Battle Won Ratio", "52.3%"},
        {R"({"won_battle_num": 29, "lost_battle_num": 71})", "Battle Won Ratio", "29%"},
        {R"({"won_battle_num": 0, "lost_battle_num": 0})", "Battle Won Ratio", "0%"},
        {R"({"won_battle_num": 4})", "Battle Won Ratio", missing},
        {R"({"won_battle_num": 4, "lost_battle_num": 3})", "No. Battle", "7"},
    };
    for (const auto& [profile, row, expected] : cases) {
        openStranger(Json::parse(profile).value());
        EXPECT_EQ(value(row), expected) << profile;
    }

    Language.setLanguagePrefrence("fa");
    // One win in eight battles is 12.5%, here with Persian digits. The percent sign comes first,
    // and the rank stands before the league.
    openStranger({{"league_id", 7}, {"league_rank", 12}, {"won_battle_num", 1}, {"lost_battle_num", 7}});
    EXPECT_EQ(value("Battle Won Ratio"), "٪۱۲.۵");
    EXPECT_EQ(value("League Rank"), "۱۲ , I - " + Language["League Crystal"]);
    // Compares places across the page, which is mirrored in Persian: the medal case is furthest to
    // the right.
    const auto across = [this](const char* id) { return game.get(id).localToContent().x; };
    EXPECT_GT(across("medalCase"), across("left-info"));
    EXPECT_GT(across("left-info"), across("right-info"));
}

TEST_F(ProfilePage, WhoeverIsPutOutOfHisTribeSeesItAtOnce)
{
    EXPECT_EQ(value("Tribe"), mainPlayer.tribe->name);
    // The page is open and isn't opened again, so the row must follow the change by itself.
    mainPlayer.changeTribe({}, TribePosition::None);
    EXPECT_EQ(value("Tribe"), Language["_"]);
}

TEST_F(ProfilePage, AnothersProfileOpensOnlyItsMedalsAndComesBackFromThem)
{
    scenes.gotoScene(HomeParams{});
    openStranger({{"name", "Stranger"}, {"avatar_id", 4}, {"medals", {{"10001", 0}, {"10006", 3}}}});
    EXPECT_FALSE(game.shows("privatePageButton") || game.shows("medal10002"));
    // The texts are joined, so "3" means that a medal won no times shows no number.
    EXPECT_EQ(game.text("count10001") + game.text("count10006"), "3");
    // On the player's own page the avatar and mood open pickers. Here a tap must leave the profile
    // on top.
    for (const char* name : {"avatar", "Mood", "Name"}) {
        push(game, name);
        EXPECT_EQ(scenes.overlayPath(), ProfileParams::scenePath) << name;
    }

    push(game, "medal10006");
    EXPECT_EQ(game.text("description"), gameData.medals().at(MedalId::Legend).description);
    escapeTo(game, ProfileParams::scenePath);
    // Coming back from a medal shows the profile again without asking the server a second time.
    EXPECT_EQ(game.requests(API_PROFILE_GET_PLAYER_INFO).size(), 1U);

    game.tapAt(besideTheBox);
    // The overlay is still there after 600 milliseconds and gone after 800.
    game.advance(600);
    EXPECT_TRUE(scenes.overlay());
    game.advance(200);
    EXPECT_FALSE(scenes.overlay());
}

TEST_F(ProfilePage, AProfileThatCannotBeHadStaysOpenAndBlank)
{
    scenes.gotoScene(HomeParams{});
    scenes.showOverlay(ProfileParams{999, "Nobody"});
    ASSERT_TRUE(showsAlert(game, "Profile getPlayerInfo ERROR :"));
    closeAlert(game);
    game.advance(700);
    EXPECT_EQ(game.text("title"), "Nobody");
    // Three rows joined, each with a single dash.
    EXPECT_EQ(value("Name") + value("Mood") + value("Total Rank"), "---");
    EXPECT_FALSE(game.shows("avatar"));
    EXPECT_TRUE(game.canReach("close"));
}

TEST_F(ProfilePage, TheGridOffersWhatIsFreeOrOwnedAndKeepsTheChoiceAcrossSets)
{
    push(game, "avatar");
    push(game, "avatar1");
    // The second choice takes the tick from the first.
    push(game, "avatar2");
    EXPECT_EQ(gridAvatars(true), std::vector{2});
    // A tap on the ticked avatar takes the tick away, so there is nothing to accept.
    push(game, "avatar2");
    push(game, "accept");
    ASSERT_TRUE(showsAlert(game, "Avatar"));
    closeAlert(game);

    push(game, "avatar5");
    game.get<ScrollView>("sets").scrollTo(100);
    push(game, "set4");
    // Avatar 304 is left out, being neither free nor owned.
    EXPECT_EQ(gridAvatars(), (std::vector{301, 302, 303, 305}));
    push(game, "accept");
    // The choice was made in another set than the one now shown, and it must still be what is
    // sent, once.
    EXPECT_EQ(sent(), (std::vector<Json>{{{"avatar_id", 5}}}));
    EXPECT_EQ(game.get<CachedImageView>("avatarPicture").pictureName(), "Avatars/Avatar5.png");
}

TEST_F(ProfilePage, ASetAfterAGapShowsItsOwnAvatars)
{
    addAvatar(801);
    push(game, "avatar");
    auto& sets = game.get<ScrollView>("sets");
    sets.scrollTo(sets.maxOffset());
    // Avatar 801 belongs to set 9 as 301 belongs to set 4. The number must hold even where a set
    // before it has no avatars.
    push(game, "set9");
    EXPECT_EQ(gridAvatars(), std::vector{801});
}

TEST_F(ProfilePage, ALockedTileTakesTapsOnlyWhileItsLockIsHidden)
{
    int taps = 0;
    auto& tile = stage.topLayer.add<AvatarView>(
        stage.centre(), {.avatarId = 509, .delegate = {{.avatarSelected = [&](AvatarView&) { ++taps; }}}});
    EXPECT_TRUE(game.shows("lock"));
    // The lock is shown already. Showing it again must not make a second hiding necessary.
    tile.showLockView();
    game.tap("avatar509");
    tile.hideLockView();
    tile.setSimpleAction();
    game.tap("avatar509");
    tile.setSelectable(false);
    game.tap("avatar509");
    // Only the middle tap counts: the first meets the lock, the last a tile that can't be
    // selected. The simple action reports the tap without ticking the tile.
    EXPECT_EQ(taps, 1);
    EXPECT_FALSE(tile.selected());
}

TEST_F(ProfilePage, TheMoodPickerTellsOfEveryEnd)
{
    std::string heard;
    // The same parameters are used for each visit, so the text collects how all four ended, in
    // order.
    const MoodSelectParams picker{{.onSelect = [&] { heard += "taken "; }, .onFailed = [&] { heard += "failed "; }}};
    const auto pick = [&](std::vector<const char*> taps) {
        scenes.showOverlay(picker);
        game.advance(overlayPause);
        for (const char* name : taps)
            push(game, name);
    };

    pick({"choice2"});
    game.tapAt(besideTheBox);
    game.advance(overlayPause);
    EXPECT_FALSE(scenes.overlay());
    pick({"choice2", "close"});
    game.answer(API_PROFILE_SET_PLAYER_INFO, standin::Fault::NoConnection);
    // The choice fails for want of a connection, so the player's mood must stay as it was.
    pick({"choice2", "accept"});
    ASSERT_TRUE(showsAlert(game, "Profile setMood ERROR :"));
    EXPECT_EQ(mainPlayer.mood->id, 3);
    pick({"choice2", "choice4", "accept"});
    // A tap beside the box, the close button and the lost connection each count as failed. The
    // last visit takes choice 4, the later of its two.
    EXPECT_EQ(heard, "failed failed failed taken ");
    EXPECT_EQ(game.account().profile.moodId, 4);
}

TEST_F(ProfilePage, ATextThatDoesNotFitIsKeptForAnotherTry)
{
    movePane(game);
    // Each row has a text just too long and one that fits. Twenty Persian letters fit though they
    // take forty bytes, so letters are counted. A year may have four digits, may be empty and may
    // be typed in Persian digits, but can't be negative.
    const std::tuple<const char*, std::string, std::string> cases[] = {
        {"Real Name", std::string(21, 'a'), utf8::encode(std::u32string(20, U'ک'))},
        {"Address", std::string(38, 'a'), std::string(37, 'a')},
        {"Phone", "+441234567890", "+44123456789"},
        {"Birth Year", "20100", "2010"},
        {"Birth Year", "-201", ""},
        {"Birth Year", "kiwi", "۱۳۹۰"},
    };
    for (const auto& [row, wrong, right] : cases) {
        const std::string before = value(row);
        enterDetail(game, row, wrong);
        ASSERT_TRUE(showsAlert(game, "wrong data")) << wrong;
        escapeTo(game, SetTextParams::scenePath);
        // The refused text is still in the box to be corrected, and the row keeps its old value.
        EXPECT_EQ(game.get<TextField>("text").text(), wrong);
        EXPECT_EQ(value(row), before);
        game.get<TextField>("text").setText(right);
        push(game, "confirm");
        EXPECT_FALSE(scenes.overlay()) << right;
        // Each right value must differ from the one before it, or this check would say nothing.
        EXPECT_NE(value(row), before);
    }
    EXPECT_EQ(mainPlayer.birthYear, 1390);
}

TEST_F(ProfilePage, EditsGoOutOnceHoweverThePageIsLeft)
{
    movePane(game);
    for (const char* way : {"chatButton", "help", "tab2", "privatePageButton"}) {
        const std::size_t before = sent().size();
        // The name of the way is typed as the real name, so that each round makes a change of its
        // own.
        enterDetail(game, "Real Name", way);
        EXPECT_EQ(sent().size(), before);
        // The answer is held back while the page is left twice, by the button and by the scene
        // change. The edit under way must not be sent again.
        game.hold();
        game.tap(way);
        game.advance(1300);
        scenes.gotoScene(SocialParams{});
        game.release();
        game.advance(200);
        EXPECT_EQ(sent().size(), before + 1) << way;
        EXPECT_EQ(game.account().profile.realName, way);
    }
}

TEST_F(ProfilePage, ARefusedYearIsToldAndCanBeTakenBack)
{
    movePane(game);
    // The text box takes this year, but the server refuses it, so the alert comes when the pane is
    // left.
    enterDetail(game, "Birth Year", "12");
    enterDetail(game, "Address", "Orchard 3");
    movePane(game);
    ASSERT_TRUE(showsAlert(game, "Profile setInfo ERROR :"));
    closeAlert(game);

    movePane(game);
    push(game, "Birth Year");
    // An empty text takes the year back. Leaving again must then succeed, and the address must
    // have reached the account.
    game.get<TextField>("text").setText("");
    push(game, "confirm");
    movePane(game);
    EXPECT_FALSE(scenes.overlay() || game.account().profile.birthYear);
    EXPECT_EQ(game.account().profile.address, "Orchard 3");
}

TEST_F(ProfilePage, APressOnTheWayTurnsThePaneBack)
{
    const Point start = game.get("medalCase").localToContent();
    game.tap("privatePageButton");
    game.advance(200);
    // Pressed 200 milliseconds into the move, the button sends the pane back to exactly where it
    // began.
    movePane(game);
    EXPECT_EQ(game.get("medalCase").localToContent(), start);
    movePane(game);
    EXPECT_TRUE(game.canReach("Address"));
}

TEST_F(ProfilePage, EveryVisitBeginsOnTheFirstTabUnlessItNamesAnother)
{
    scenes.gotoScene(SocialParams{SocialParams::rewardsTab});
    EXPECT_TRUE(game.shows("inviteKey"));
    push(game, "help");
    mainPlayer.name = "Renamed";
    push(game, "back");
    // Coming back from the help page begins on the first tab, not on the rewards where he left,
    // and shows the name changed meanwhile.
    EXPECT_EQ(value("Name"), "Renamed");
    push(game, "tab3");
    // The lesson needs the profile, so starting it must bring the first tab to the front.
    Screen::current()->startTutorialSequence("showProfile");
    EXPECT_TRUE(game.canReach("avatar"));
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
}
