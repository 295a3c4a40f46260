/*
 * Takes the server's record of a finished battle, brings the player's account up to date at once,
 * and shows the result after a pause. takeBattleResult() lets one complete record through for each
 * battle, and what applyToPlayer() finds improved travels with the record to show(). There it
 * depends on where the player is by then: from the board of that battle he goes to the outcome,
 * elsewhere he may get a notification and a fresh home screen.
 */
#include "features/livebattle/LiveBattleResult.h"

#include "base/Strings.h"
#include "core/CommonScenes.h"
#include "core/Language.h"
#include "features/cards/CardOverlay.h"
#include "features/cards/CardsScreen.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/navigation/HomeScreen.h"
#include "features/navigation/LiveBattleScenes.h"
#include "features/tutorial/TutorialManager.h"
#include "model/AchievementManager.h"
#include "model/Card.h"
#include "model/Medals.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/NotificationView.h"

namespace {

using Participant = LiveBattleOutcomeParams::Participant;

constexpr double pauseBeforeOutcome = 2000;

// The record, as the player reads it.
struct Result {
    // A side goes by the id of its main player: a helper whose owner_team_id is 12 has won if
    // winner_id is 12. The members are initialised in the order of their declaration below, so
    // players and result must stay ahead of those that read them.
    explicit Result(const Json& record)
        : players(record["players_info"]), own(players[concat(mainPlayer.id)]), result(record["result"]),
          winnerId(result["winner_id"].integer()), loserId(result["loser_id"].integer()),
          hasWon(own["owner_team_id"].integer() == winnerId)
    {}

    // Without these values hasWon and the choice of sides would rest on nothing, so this has to be
    // asked before anything is applied.
    bool isComplete() const
    {
        return own.isObject() && own["owner_team_id"].asInteger() && winnerId > 0 && loserId > 0;
    }
    // Of the winner's or the loser's side.
    std::string tribe(bool ofWinner) const
    {
        return result[ofWinner ? "winner_tribe_name" : "loser_tribe_name"].text();
    }
    std::int64_t score(bool ofWinner) const
    {
        return result[ofWinner ? "winner_added_score" : "loser_added_score"].int64();
    }

    const Json players;
    const Json own;
    const Json result;
    const int winnerId;
    const int loserId;
    const bool hasWon;
};

// What has changed for the better, to be shown later.
struct Gains {
    // Ranks count downwards: from 120 to 95 is a rise.
    bool isRankBetter = false;
    bool isGoldMore = false;
    bool isLevelUp = false;
    std::optional<UserCard> giftCard{};
};

Gains applyToPlayer(const Result& result, const Json& medals)
{
    // The old values have to be taken before the first read, which overwrites the player's.
    const int oldRank = mainPlayer.rank;
    const std::int64_t oldGold = mainPlayer.gold;
    const int oldLevel = mainPlayer.level;

    Fields read = Fields::reading(result.own);
    read("gold", mainPlayer.gold);
    read("xp", mainPlayer.xp);
    mainPlayer.reachLevel(result.own["level"].integer(mainPlayer.level));
    read("rank", mainPlayer.rank);
    // A record without a league rank sets it to 1, whatever it was before.
    mainPlayer.leagueRank = result.own["league_rank"].integer(1);
    read("won_battle_num", mainPlayer.wonBattleNum);
    read("lost_battle_num", mainPlayer.lostBattleNum);
    read("q", mainPlayer.q);
    if (mainPlayer.tribe) {
        read("tribe_rank", mainPlayer.tribe->rank);
        // Read after the player's own entry, so the rank given for his side prevails if the record
        // has both.
        Fields::reading(result.result)(result.hasWon ? "winner_tribe_rank" : "loser_tribe_rank",
                                       mainPlayer.tribe->rank);
    }
    addToMedals(medals);

    Gains gains{.isRankBetter = oldRank > mainPlayer.rank,
                .isGoldMore = mainPlayer.gold > oldGold,
                .isLevelUp = mainPlayer.level > oldLevel};
    const Json& gift = result.own["gift_card"];
    if (const auto card = gift.isObject() ? UserCard::fromRecord(gift) : std::nullopt) {
        gains.giftCard = mainPlayer.addCard(*card);
        CardsScreen::refreshIfLoaded();
    }
    // This comes after the gift card has been added, so the checks find it among the player's
    // cards.
    if (gains.isLevelUp) {
        TutorialManager::unlockLiveBattles();
        AchievementManager.checkColletionAchievements();
        AchievementManager.checkSecretAchievements();
        AchievementManager.checkLevelAchievement();
    }
    return gains;
}

// Nothing for one who stayed away and has won all the same.
std::string wordsFor(const Result& result)
{
    // Being ignored goes first among the defeats, then being one of the two main players. A helper
    // who took part and lost gets the third text for a defeat.
    const bool isIgnored = result.own["is_ignored"].boolean();
    const bool isOpponent = mainPlayer.id == result.winnerId || mainPlayer.id == result.loserId;
    if (isIgnored && result.hasWon)
        return "";
    const int opponentId = result.hasWon ? result.loserId : result.winnerId;
    const char* key = result.hasWon ? (isOpponent ? "Livebattle win notification1" : "Livebattle win notification2")
                      : isIgnored   ? "Livebattle lose notification2"
                      : isOpponent  ? "Livebattle lose notification1"
                                    : "Livebattle lose notification3";
    // Amounts lose their sign, as the chosen text already says whether it was a victory: an added
    // score of -12 is passed on as 12.
    return Language.localizedString(key, {{"opponent", result.players[concat(opponentId)]["name"].text()},
                                          {"gold", Language.shortAmount(std::abs(result.own["added_gold"].int64()))},
                                          {"seed", Language.amount(std::abs(result.score(result.hasWon)))}});
}

void announceLevel(const Gains& gains)
{
    // A gift card is announced along with a new level, and not by itself.
    if (!gains.isLevelUp)
        return;
    if (!gains.giftCard) {
        notifications.post({.text = Language["You've leveled up!"]});
        return;
    }
    // The action holds its own copy of the card, since the button may be pressed when the gains
    // are long gone.
    notifications.post({.text = Language["You've leveled up and have received a bonus card"],
                        .image = "Cards/" + gains.giftCard->base().picture(),
                        .buttonLabel = Language["View"],
                        .action = [card = *gains.giftCard] { showCardOverlay({.card = card}); }});
}

LiveBattleOutcomeParams outcomeOf(const LiveBattle& battle, const Result& result, const Gains& gains)
{
    LiveBattleOutcomeParams outcome{.battleId = battle.id,
                                    .hasWon = result.hasWon,
                                    .enemiesTribe = result.tribe(!result.hasWon),
                                    .showRankupAnimation = gains.isRankBetter,
                                    .showGoldAnimation = gains.isGoldMore};
    for (const auto& [id, entry] : result.players.members()) {
        auto participant = entry.as<Participant>();
        // The cards come from the battle kept by the manager, for the record is asked for the
        // other values alone.
        for (const LiveBattle::PlayedCard& played : battle.cardsOf(participant.id))
            participant.cards.push_back(played.card);
        // The record has one score for each side, and it goes to the main player. Helpers keep
        // what their own entry gave them.
        if (participant.id == result.winnerId || participant.id == result.loserId)
            participant.score = result.score(participant.id == result.winnerId);
        const bool isFriend = battle.isOwnSide(entry["owner_team_id"].integer());
        (isFriend ? outcome.friends : outcome.enemies).push_back(std::move(participant));
    }
    // The player comes first, then a main player, then the helpers. If he is helper 7 of player
    // 12, the order 30, 12, 7 becomes 7, 12, 30. Sorting is stable, so helpers stay in the order
    // of the record.
    const auto place = [&result](const Participant& participant) {
        const bool isHelper = participant.id != result.winnerId && participant.id != result.loserId;
        return participant.id == mainPlayer.id ? 0 : isHelper ? 2 : 1;
    };
    std::ranges::stable_sort(outcome.friends, {}, place);
    std::ranges::stable_sort(outcome.enemies, {}, place);
    return outcome;
}

void show(int battleId, const Result& result, const Gains& gains)
{
    announceLevel(gains);
    // Looked up anew, because during the pause the player may have left the board or begun another
    // battle.
    const LiveBattle* battle = battleManager.current();
    if (scenes.currentPath() == LiveBattleParams::scenePath && battle && battle->id == battleId)
        return scenes.gotoScene(outcomeOf(*battle, result, gains));

    // Neither another battle nor its outcome is to be disturbed.
    const bool isAmongOthers = scenes.currentPath() == LiveBattleParams::scenePath ||
                               scenes.currentPath() == LiveBattleOutcomeParams::scenePath;
    if (const std::string words = wordsFor(result); !words.empty() && !isAmongOthers)
        notifications.post({.text = words});
    auto* home = scenes.find<HomeScreen>();
    if (!home || scenes.currentPath() != HomeParams::scenePath)
        return;
    // The player hasn't left the screen that shows his level and ranks.
    home->updateUI();
    if (gains.isRankBetter)
        home->animateRankUp();
}

} // namespace

void takeBattleResult(const Json& record)
{
    const int id = record["id"].integer();
    const Result result(record);
    // The order matters: the battle is marked as finished only if the record is complete, so a
    // broken one doesn't shut out a good one that follows. A repeated record finds the mark and
    // stops here, before medals and gift card are added again.
    if (id <= 0 || !result.isComplete() || std::exchange(battleManager.battleWithId(id).isFinished, true))
        return;
    const Gains gains = applyToPlayer(result, record["medals"]);
    // Id, result and gains are copied, as the record may be gone by then. The wait is tied to the
    // manager's life, so a result isn't shown to the account that comes next.
    stage.after(battleManager.life, pauseBeforeOutcome, [id, result, gains] { show(id, result, gains); });
}
