/*
 * Plays two live battles from the call to the outcome, first as the one attacked and then as a
 * mate's helper. Each follows the same order: take the ticket to the board, play cards, wait for
 * the outcome, go back home. Playing needs the battle that the ticket opened, and the next call is
 * awaited at home.
 */
#include "core/CommonScenes.h"
#include "core/ServerTime.h"
#include "features/chat/MessagePipe.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/navigation/LiveBattleScenes.h"
#include "model/CardUtils.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "server/Account.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// What somebody meets who plays alone, with computer players only.

namespace {

class LonePlayerAtWar : public testing::Test {
protected:
    LonePlayerAtWar()
    {
        settings.saveSetting(Setting::liveBattleIsOn, true);
        MessagePipe.createHub();
        MessagePipe.initHub();
    }

    // He waits at home until he is called, and follows.
    void followCall(BattleTicket::Type type, Seconds limit)
    {
        const auto isCalled = [type] {
            return std::ranges::count(battleManager.tickets(), type, &BattleTicket::ticketType) > 0;
        };
        // Each turn skips ahead and then runs 100 ms so that news can be handled. The loop also
        // ends at the limit, so the assertion below tells a call from a timeout.
        for (const Seconds start = serverNow(); !isCalled() && serverNow() < start + limit; game.advance(100))
            game.skip(3);
        ASSERT_TRUE(isCalled());
        game.advance(1000);
        game.tap("ticketTab");
        game.advance(500);
        game.tap("ticket");
        game.advance(1000);
        ASSERT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
    }

    void playBestCards()
    {
        std::vector<UserCard> cards;
        for (const auto& [id, card] : mainPlayer.cards)
            if (!card.cardUsedForBuilding && !card.isUnavailable() && !card.isPlayersHero())
                cards.push_back(card);
        std::ranges::sort(cards, std::greater(), &UserCard::power);
        for (const UserCard& card : cards | std::views::take(LiveBattles::roundCount)) {
            battleManager.sendSelectedCardToBattle(card.id);
            game.advance(300);
        }
        EXPECT_EQ(battleManager.current()->cardsOf(mainPlayer.id).size(), 4U);
    }

    void seeTheOutcome()
    {
        ASSERT_TRUE(
            game.advanceUntil([] { return scenes.currentPath() == LiveBattleOutcomeParams::scenePath; }, 120'000));
        // What the client has booked must equal the server's account, so a missed or doubled
        // reward shows here.
        EXPECT_EQ(mainPlayer.gold, game.account().gold);
        EXPECT_EQ(mainPlayer.xp, game.account().xp);
        EXPECT_TRUE(game.advanceUntil([] { return !MessagePipe.battleMessages.lines().empty(); }))
            << "somebody says a word";
        game.pressBack();
        ASSERT_EQ(scenes.currentPath(), HomeParams::scenePath);
    }

    TestGame game{{.scene = HomeParams::scenePath, .others = standin::Others::Active}};
};

} // namespace

TEST_F(LonePlayerAtWar, DefendsHimselfWithHisMatesAndThenHelpsOne)
{
    followCall(BattleTicket::Type::attack, 180);
    playBestCards();
    // Measured before the call for help, so that a rise of the whole side above it shows what a
    // mate has added.
    const std::int64_t own = battleManager.current()->powerOfParticipant(mainPlayer.id);
    battleManager.requestHelp({});
    EXPECT_TRUE(game.advanceUntil([own] { return battleManager.current()->powerOfSide(true) > own; }, 60'000))
        << "a mate has come and played a card";
    seeTheOutcome();

    // Cards from the first battle must be playable again. The change is made to the server's
    // account, so the client sees it only after the load that follows.
    game.changeAccount([](standin::Call&, standin::Account& account) {
        for (auto& [id, card] : account.cards)
            card.lastUsedAt = 0;
    });
    game.load();
    followCall(BattleTicket::Type::help, 300);
    playBestCards();
    seeTheOutcome();
}
