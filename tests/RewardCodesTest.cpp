/*
 * Drives the rewards tab by the labels of its buttons and checks invite codes, gift codes, sharing
 * the player's own code and paid page visits. A test builds a TestGame, opens the tab through
 * openRewards, presses its way to a box and then compares the global mainPlayer, settings or phone
 * with what it expects. Where a reply must be chosen or lost, game.answer is called before the
 * code is entered, since it decides what the next request gets. The globals belong to the running
 * game, so balances are read only after the TestGame exists.
 */
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "data/BaseAchievements.h"
#include "features/profile/CodeScenes.h"
#include "features/rewards/RewardEndpoints.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "server/Account.h"
#include "server/ErrorCodes.h"
#include "tests/ProfileSteps.h"
#include "tests/TutorialPlace.h"

namespace {

constexpr char inviteButton[] = "Invite Button Label";
constexpr char giftButton[] = "Reward Code Title";

// Called again after a change to the player or the constants, because the tab shows the new state
// only when it is opened anew.
void openRewards(TestGame& game)
{
    game.open(SocialParams::scenePath, SocialParams{SocialParams::rewardsTab});
}

} // namespace

TEST(RewardCodes, AtMostOneBoxIsOffered)
{
    struct Case {
        int level;
        bool hasSetting;
        bool hasAchievement;
        bool canUseVitrin;
        std::string offered;
    };
    // At level 5 either mark of an earlier invitation, the setting or the achievement, is enough
    // to take the invite box away. At level 6 the gift box takes its place whatever the marks say,
    // and without canUseVitrin neither box appears.
    const Case cases[] = {
        {5, false, false, true, inviteButton}, {5, true, false, true, ""},          {5, false, true, true, ""},
        {6, true, true, true, giftButton},     {6, false, false, true, giftButton}, {5, false, false, false, ""},
        {6, false, false, false, ""}};
    TestGame game({.player = TestGame::Who::Fresh, .store = "appstore"});
    // The loop variable has to be a reference into the array, because the failure message takes
    // the row's index from its address.
    for (const Case& each : cases) {
        mainPlayer.level = each.level;
        mainPlayer.canUseVitrin = each.canUseVitrin;
        settings.setSettingForKey(Setting::isInvited, each.hasSetting);
        mainPlayer.achievements = {each.hasAchievement ? AchievementId::Invitation : 1};
        openRewards(game);
        // Both labels are joined before comparing, so showing the two boxes at once gives a string
        // that matches no row.
        EXPECT_EQ(concat(game.shows(inviteButton) ? inviteButton : "", game.shows(giftButton) ? giftButton : ""),
                  each.offered)
            << &each - cases;
    }
}

TEST(RewardCodes, TheOfferNamesWhatTheServerPays)
{
    TestGame game({.player = TestGame::Who::Rich});
    openRewards(game);
    // The constants change after a first opening, which proves that the help text is built from
    // their present values and not kept. 12000 gets a thousands separator and 750 needs none.
    Constants.Player_InviterReward = 12000;
    Constants.Player_InviteeReward = 750;
    openRewards(game);
    EXPECT_TRUE(game.text("inviteHelp").ends_with("you get 12,000 gold and they get 750."));
}

TEST(RewardCodes, AnInviteCodeCanBeTriedAgainAndLeavesTheTutorialWhereItIs)
{
    TestGame game({.player = TestGame::Who::Fresh, .others = standin::Others::Still});
    const std::int64_t gold = mainPlayer.gold;
    // The next lesson waits for a much higher level.
    placeAtStep(2500);
    // Remembered so that the end of the test can show that a redeemed invitation moved neither the
    // lesson's id nor the index.
    const int place = TutorialManager2.tutorialIndex;
    openRewards(game);
    push(game, inviteButton);
    push(game, "validate");
    ASSERT_TRUE(showsAlert(game, "Invite Code"));
    escapeTo(game, InviteInputParams::scenePath);
    // The one request is the load that started the game. An invite code travels with that same
    // endpoint, so a second request here would mean that the empty code had been sent.
    EXPECT_EQ(game.requests(API_LoadPath).size(), 1U);

    // A refused code must leave isInvited false, otherwise the box could not be used for the
    // second try.
    enterCode(game, "lemon");
    escapeTo(game, InviteInputParams::scenePath);
    EXPECT_EQ(settings[Setting::isInvited], Json(false));

    // The leading space and the capital are deliberate: the code must count as the same one as
    // "melon".
    enterCode(game, " Melon");
    escapeTo(game, "");
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    EXPECT_EQ(mainPlayer.gold, gold + Constants.Player_InviteeReward);
    EXPECT_EQ(settings[Setting::isInvited], Json(true));
    EXPECT_TRUE(mainPlayer.achievements.contains(AchievementId::Invitation));
    EXPECT_EQ(std::pair(TutorialManager2.tutorialId, TutorialManager2.tutorialIndex), std::pair(2500, place));

    // The next account on this device has an invitation of its own.
    gameLoad.restorePlayer(platform.settings.key("samplePlayer"), "");
    ASSERT_TRUE(comesHome(game));
    // The setting was true a moment ago for the former account, so it has to follow the account
    // and not the device.
    EXPECT_FALSE(settings[Setting::isInvited].boolean());
    game.setLevel(6);
    // The server refuses the code by level on its own, in step with the first test, where level 6
    // is no longer offered the invite box.
    EXPECT_EQ(game.load({.invitationTicket = "melon"}).value().code, ErrorCode::TooLateForInvitation);
}

TEST(RewardCodes, AnInvitationWhoseAnswerIsLostComesWithTheReload)
{
    TestGame game({.player = TestGame::Who::Fresh, .others = standin::Others::Still});
    const std::int64_t gold = mainPlayer.gold;
    openRewards(game);
    push(game, inviteButton);
    // Set before the code is entered, so that the load which carries the code is the one whose
    // answer gets lost.
    game.answer(API_LoadPath, standin::Fault::Lost);
    enterCode(game, "melon");
    game.tap("Reload");
    ASSERT_TRUE(comesHome(game));
    // A lower bound is enough here: the reward must be in the reloaded balance, though the client
    // never saw the answer that granted it.
    EXPECT_GE(mainPlayer.gold, gold + Constants.Player_InviteeReward);
    openRewards(game);
    EXPECT_FALSE(game.shows(inviteButton));
}

TEST(RewardCodes, TheGiftIsToldInOneSentence)
{
    TestGame game({.player = TestGame::Who::Rich});
    openRewards(game);
    // A key that is present is named even when its amount is 0, and an absent key is left out.
    // Gold is grouped in thousands while 1500 Nectar is not, and "and" stands only before the last
    // part.
    const std::pair<Json, const char*> cases[] = {
        {{{"added_gold", 12000}, {"added_potion", 5}}, "12,000 Gold and 5 Potion"},
        {{{"added_gold", 0}, {"added_nectar", 1500}, {"added_potion", 2}}, "0 Gold, 1500 Nectar and 2 Potion"},
        {{{"added_nectar", 3}}, "3 Nectar"},
    };
    for (const auto& [reply, sentence] : cases) {
        push(game, giftButton);
        // The prepared reply takes the place of the server's own, which is why the code entered
        // next can be any word.
        game.answer(API_RedeemGift, reply);
        enterCode(game, "any");
        ASSERT_TRUE(showsAlert(game, giftButton));
        EXPECT_EQ(game.text("alertText"), Language.localizedString("Successful Redeeming", {{"rewards", sentence}}));
        escapeTo(game, "");
    }

    push(game, giftButton);
    // No reply is prepared this time, so the amounts in the sentence are those that the test
    // server itself pays for this code.
    enterCode(game, "welcome");
    EXPECT_EQ(game.text("alertText"),
              Language.localizedString("Successful Redeeming", {{"rewards", "5,000 Gold and 10 Nectar"}}));
}

TEST(RewardCodes, AGiftWhoseAnswerIsLostComesWithTheReload)
{
    TestGame game({.player = TestGame::Who::Rich});
    const std::int64_t gold = mainPlayer.gold;
    openRewards(game);
    push(game, giftButton);
    game.answer(API_RedeemGift, standin::Fault::Lost);
    enterCode(game, "welcome");
    game.tap("Reload");
    ASSERT_TRUE(comesHome(game));
    // Equality also catches a gift paid twice, once for the lost answer and once for the reload.
    EXPECT_EQ(mainPlayer.gold, gold + 5000);
}

TEST(RewardCodes, OnlyAnEmptyGiftCodeBringsItsBoxBack)
{
    TestGame game({.player = TestGame::Who::Rich});
    openRewards(game);
    push(game, giftButton);
    escapeTo(game, RewardCodeParams::scenePath);
    push(game, "consume");
    escapeTo(game, RewardCodeParams::scenePath);
    // Pressing "consume" with nothing typed brings the box back without asking the server.
    EXPECT_TRUE(game.requests(API_RedeemGift).empty());
    // An unknown code does reach an alert, and leaving that alert ends with no box, unlike the
    // empty code above.
    enterCode(game, "unheard of");
    ASSERT_TRUE(showsAlert(game, giftButton));
    escapeTo(game, "");
}

TEST(RewardCodes, TheCodeIsSharedAsTheDeviceAllows)
{
    using enum Phone::Popup;
    // Versions have to be compared as numbers: as text "10.3" would sort before "8" and fall back
    // to mail. Version 7.1 gets mail even with every popup available, and the last row expects no
    // popup at all.
    const std::tuple<const char*, const char*, bool, std::optional<Phone::Popup>> cases[] = {
        {"Android", "14", true, share},        {"Android", "14", false, mail},   {"iPhone OS", "10.3", true, activity},
        {"iPhone OS", "8", true, activity},    {"iPhone OS", "7.1", true, mail}, {"iPhone OS", "10.3", false, mail},
        {"Mac OS X", "14", true, std::nullopt}};
    TestGame game({.player = TestGame::Who::Rich});
    openRewards(game);
    for (const auto& [system, version, hasServices, expected] : cases) {
        platform.device.platformName = system;
        platform.device.platformVersion = version;
        phone.availablePopups = hasServices ? std::set{share, activity, mail} : std::set{mail};
        phone.requestedPopups.clear();
        push(game, "Share Code");
        // With no popup expected the list must be empty, and the loop below then has nothing to
        // check.
        ASSERT_EQ(phone.requestedPopups.size(), expected ? 1U : 0U);
        for (const Phone::PopupRequest& request : phone.requestedPopups) {
            EXPECT_EQ(request.kind, expected) << system << version;
            EXPECT_NE(request.message.find(mainPlayer.inviteKey), std::string::npos);
            EXPECT_TRUE(request.message.ends_with(Constants.Social_SharingURL));
        }
    }
    // Speaks for the last row only: where no popup fits, the code is shown in an alert instead.
    EXPECT_TRUE(showsAlert(game, "Invite Code"));
}

TEST(RewardCodes, AVisitToThePhotoPageIsPaidAndOneToTheSiteIsNot)
{
    TestGame game({.player = TestGame::Who::Rich});
    const std::int64_t gold = mainPlayer.gold;
    // Both visits last equally long and end in the same way, so the button is the only thing that
    // can make a difference to the gold.
    const auto visit = [&](const char* button) {
        openRewards(game);
        push(game, button);
        game.skip(301);
        game.tap("Close");
        game.advance(100);
    };
    visit("Grovanta site");
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.gold, gold);

    visit("Instagram Page");
    ASSERT_TRUE(showsAlert(game, "Instagram Reward"));
    game.pressBack();
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.gold, gold + Constants.Player_InstagramLikeBonus);
    // Shows that the unpaid visit did take place; without this, a button that did nothing would
    // pass as well.
    EXPECT_EQ(phone.openedURLs, (std::vector{Constants.App_Website, Constants.APP_InstagramPage}));
}
