/*
 * Changes gold or nectar in many ways through the game's own calls and checks that the currency
 * bar of the open screen follows. All cases run one after another in a single game, so each
 * compares with the amount its predecessor left.
 */
#include "core/CommonScenes.h"
#include "features/adverts/AdController.h"
#include "features/battle/BattleEndpoints.h"
#include "features/battle/Opponents.h"
#include "features/home/HomeCalls.h"
#include "features/rewards/RewardCalls.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "server/Account.h"
#include "tests/TestGame.h"
#include "ui/ZNCurrencyHUDView.h"

#include <gtest/gtest.h>

// None of these knows of a bar.
TEST(Money, WhateverChangesItTheBarOfTheScreenThatShowsTellsSo)
{
    using enum ZNCurrencyHUDView::Currency;
    const struct {
        const char* name;
        ZNCurrencyHUDView::Currency currency;
        Action change;
    } cases[] = {
        {"a collection", gold, [] { collectGold(); }},
        {"a hero item", nectar, [] { ItemModel::buyHeroItem(3, {}, {}); }},
        {"an upgrade", gold, [] { mainPlayer.goldBuilding->upgrade({}, {}); }},
        {"a cooled card", gold, [] { mainPlayer.cards.begin()->second.cooldownCard({}, {}); }},
        {"a scouted rival", gold, [] { opponents.scout(1, 500, {}, {}); }},
        {"the chance box", gold, [] { turnTheWheel({}, {}); }},
        {"an advert", gold, [] { Adverts::claimRewardForAd({}, {}); }},
        {"an achievement", gold, [] { AchievementManager.earn(2001); }},
        {"a page that was liked", gold, [] { claimFBReward({}, {}); }},
        {"a deposit", gold, [] { depositToBank({}, {}); }},
        {"a withdrawal", gold, [] { withdrawFromBank(1, {}, {}); }},
    };
    TestGame game({.player = TestGame::Who::Rich});
    // The card has just been used, so there is something to cool, and without achievements 2001
    // can be earned anew. The load that follows brings both to the client.
    game.changeAccount([](standin::Call& call, standin::Account& account) {
        account.cards.begin()->second.lastUsedAt = call.now;
        account.achievements.clear();
    });
    game.load();
    // A canned answer, so that scouting needs no real rival on the server.
    game.answer(API_Scout, Json::object());
    game.open(HelpParams::scenePath);
    const auto& display = game.get<ZNCurrencyHUDView>("currency");
    for (const auto& each : cases) {
        // Reads the player's current amount at each call, which lets the same function serve
        // before and after the change.
        const auto amount = [&]() -> std::int64_t {
            return each.currency == gold ? mainPlayer.gold : mainPlayer.nectar;
        };
        const std::int64_t before = amount();
        each.change();
        game.advance(1500);
        // Without this, a change that did nothing would pass, for the bar could show the right
        // amount all along.
        EXPECT_NE(amount(), before) << each.name;
        EXPECT_EQ(std::pair(display.currentCurrency(), display.currencyLabel->value()),
                  std::pair(each.currency, amount()))
            << each.name;
    }
}
