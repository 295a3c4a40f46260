#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "core/Language.h"
#include "features/chat/MessagePipe.h"
#include "features/navigation/TribeScenes.h"
#include "features/tribe/TribeEndpoints.h"
#include "features/tribe/TribeUpgradeView.h"
#include "model/Player.h"
#include "scene/TextField.h"
#include "tests/Launch.h"

#include <gtest/gtest.h>

namespace {

using standin::Fault;
using standin::Refusal;

struct TribeGold : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};

    void showUpgrades() { stage.sceneLayer.add<TribeUpgradeView>(TopBar::contentCentre()).show(); }

    void press(std::string_view name)
    {
        game.tap(name);
        game.advance(600);
    }

    void retype(std::string_view field, const std::string& text)
    {
        game.get<TextField>(field).setText("");
        game.tap(field);
        game.type(text);
    }
};

} // namespace

TEST_F(TribeGold, AnUpgradeShowsWhatTheServerMadeOfItAndTheLastLevelHasNone)
{
    mainPlayer.building(BuildingType::mainhall)->level = 9;
    showUpgrades();
    EXPECT_EQ(game.text("mainhall.upgrade"), "Upgrade to 55");
    EXPECT_EQ(game.text("mainhall.upgrade.price"), "1,350K");
    EXPECT_EQ(game.text("mainhall.bonus"), "Bonus: room for 50");
    game.answer(API_UpgradeBuilding, Json{{"player_gold", 5000}, {"tribe_gold", 1234}, {"level", 10}});
    press("mainhall.upgrade");
    EXPECT_EQ(readAlert(game), Language["Succes message for upgarde"]);
    EXPECT_EQ(mainPlayer.gold, 5000);
    EXPECT_EQ(game.text("tribeGold"), Language.shortAmount(1234));
    EXPECT_EQ(game.text("mainhall.bonus"), "Bonus: room for 55");
    EXPECT_FALSE(game.shows("mainhall.upgrade"));
}

TEST_F(TribeGold, AFailedUpgradeChangesNothingAndALostAnswerOffersAReload)
{
    showUpgrades();
    const std::string tribeGold = game.text("tribeGold");
    const std::string offer = game.text("offensive.upgrade");
    game.answer(API_UpgradeBuilding, Refusal{ErrorCode::Inconsistency});
    press("offensive.upgrade");
    readAlert(game);
    EXPECT_EQ(game.text("tribeGold"), tribeGold);
    EXPECT_EQ(game.text("offensive.upgrade"), offer);

    game.answer(API_UpgradeBuilding, Fault::Lost);
    press("offensive.upgrade");
    ASSERT_TRUE(showsAlert(game, "Network error"));
    EXPECT_TRUE(game.shows("Reload"));
}

TEST_F(TribeGold, WhatAMateHasJustBuiltIsNotBoughtAtAPriceThatNobodyHasSeen)
{
    showUpgrades();
    const int level = mainPlayer.building(BuildingType::mainhall)->level;
    MessagePipe.pushed.emit(
        {{"push_message_type", "tribe_join"},
         {"tribe", Json{{"id", mainPlayer.tribe->id}, {"gold", 12}, {"mainhall_building_level", level + 1}}}});
    game.answer(API_UpgradeBuilding, Refusal{ErrorCode::Inconsistency});
    press("mainhall.upgrade");
    EXPECT_EQ(game.requests(API_UpgradeBuilding).back()["level"].integer(), level + 1);
    EXPECT_EQ(game.text("tribeGold"), "12");
}

TEST_F(TribeGold, ADonationReachesThePageAndARefusedOneKeepsTheAmount)
{
    showUpgrades();
    press("donate");
    EXPECT_EQ(game.get<TextField>("amount").text(), "100");
    retype("amount", "2500");
    game.answer(API_Donate, Refusal{ErrorCode::Inconsistency});
    game.press({"return"});
    game.advance(600);
    readAlert(game);
    ASSERT_EQ(scenes.overlayPath(), DonateParams::scenePath);
    EXPECT_EQ(game.get<TextField>("amount").text(), "2500");

    game.answer(API_Donate, Json{{"player_gold", 7}, {"tribe_gold", 190'000}});
    press("giveGold");
    EXPECT_EQ(game.requests(API_Donate).back()["gold"].text(), "2500");
    EXPECT_EQ(readAlert(game), Language["Donate was successfull"]);
    EXPECT_FALSE(scenes.overlay());
    EXPECT_EQ(mainPlayer.gold, 7);
    EXPECT_EQ(game.text("tribeGold"), "190K");
}

TEST_F(TribeGold, ALostAnswerToADonationOffersAReloadInPlaceOfTheForm)
{
    game.open(DonateParams::scenePath);
    game.answer(API_Donate, Fault::Lost);
    press("giveGold");
    ASSERT_TRUE(showsAlert(game, "Network error"));
    EXPECT_TRUE(game.shows("Reload"));
}

TEST_F(TribeGold, TheChiefsMessageIsMeasuredInLettersAndSurvivesEveryRefusal)
{
    const auto letters = [](int count) {
        std::string text;
        while (count-- > 0)
            text += "س";
        return text;
    };
    game.open(TribeChiefMessageParams::scenePath);
    game.advance(500);
    struct Case {
        std::string title;
        std::string body;
        const char* complaint;
    };
    for (const Case& attempt : {Case{letters(21), "", "Long Title Alert"},
                                {letters(20), "", "Empty Message Body Alert"},
                                {letters(20), "   ", "Empty Message Body Alert"},
                                {"", letters(201), "Long Body Message Alert"}}) {
        retype("title", attempt.title);
        retype("body", attempt.body);
        press("send");
        EXPECT_EQ(readAlert(game), Language[attempt.complaint]);
        EXPECT_EQ(game.get<TextField>("body").text(), attempt.body);
    }
    EXPECT_TRUE(game.requests(API_BroadcastChiefMassage).empty());

    retype("title", "");
    game.press({"return"});
    EXPECT_TRUE(game.get<TextField>("body").hasFocus());
    retype("body", letters(200));
    game.press({"return"});
    EXPECT_FALSE(game.get<TextField>("body").hasFocus());
    game.answer(API_BroadcastChiefMassage, Refusal{ErrorCode::Inconsistency});
    press("send");
    readAlert(game);
    EXPECT_EQ(game.get<TextField>("body").text(), letters(200));

    game.answer(API_BroadcastChiefMassage, Json{});
    press("send");
    EXPECT_EQ(readAlert(game), Language["Successful Tribe Chief Message"]);
    EXPECT_FALSE(scenes.overlay());
    const Json sent = game.requests(API_BroadcastChiefMassage).back();
    EXPECT_EQ(sent["title"].text(), Language["No Title"]);
    EXPECT_EQ(sent["message"].text(), letters(200));
}
