/*
 * Plays a scripted lesson as a queue of steps on the current practice battle. The three list
 * builders only make closures; next() takes the first one out and runs it. A step then goes on by
 * a timer, calls next() itself, or leaves a condition in isOver_ that goOn() tests against the
 * battle. Steps change the battle directly and emit its change, without asking the server. Every
 * list ends with leave(), which doesn't call next(), so the queue is never read when empty.
 */
#include "features/livebattle/LiveBattleLesson.h"

#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/battle/FightScenes.h"
#include "features/cards/SelectableCard.h"
#include "features/livebattle/BattleCardSlots.h"
#include "features/livebattle/BattleHand.h"
#include "features/livebattle/LiveBattleHelpPanel.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/livebattle/PlayerHeroView.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialOverlays.h"
#include "model/Player.h"
#include "rules/Amounts.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"
#include "ui/ZNDialogView.h"

using LiveBattles::heroRound;

namespace {

// Nobody pays it.
constexpr std::int64_t helpPrice = 5000;
constexpr Seconds timeForHelp = 4;
constexpr Seconds hurry = 3;

// The enemy of a practice has the id -1, so the friend needs another one.
constexpr int friendId = -2;
constexpr int weakCard = 177;
constexpr std::int64_t weakPower = 10;
constexpr int friendsCard = 100;
// Of the enemy's.
constexpr int friendsStrength = 2;
constexpr std::int64_t lentPower = 40;

constexpr int enemyThinks = 5000;
constexpr double standsLower = 20;

// From one second to the next. Any longer, and the player has been away.
constexpr Seconds longestTick = 3;

// Skips the hero's card and gives null if there is no other. The pointer leads into the battle's
// own cards, so read it before they change.
const LiveBattle::PlayedCard* firstFruitOf(const LiveBattle& battle, int playerId)
{
    const auto found = std::ranges::find_if(battle.cards(), [playerId](const LiveBattle::PlayedCard& played) {
        return played.playerId == playerId && played.round != heroRound;
    });
    return found == battle.cards().end() ? nullptr : &*found;
}

} // namespace

void LiveBattleLesson::prepareBattle()
{
    // A real one that runs goes first.
    const LiveBattle* battle = battleManager.current();
    // The test doesn't ask for the kind of battle, so a practice that still has a round stays as
    // it is too.
    if (!LiveBattleCourse::isPracticeBattle(TutorialManager::state()) || (battle && battle->round(serverNow())))
        return;
    LiveBattle& practice = battleManager.beginPractice(Language["TestOpponent"], serverNow());
    practice.helpCost = helpPrice;
    practice.helpEnd = 0;
}

LiveBattleLesson::LiveBattleLesson(const std::string& state, const Props& props)
    : BaseView("lesson"), props_(props), lastTime_(serverNow())
{
    // Any other state gets the hero's lesson.
    if (state == LiveBattleCourse::weakEnemy)
        steps_ = weakEnemy();
    else if (state == LiveBattleCourse::strongEnemy)
        steps_ = strongEnemy();
    else
        steps_ = heroAbilities();
    // Once it is on the board.
    stage.after(life, 1, [this] { next(); });
}

// ---- The lessons.

LiveBattleLesson::Steps LiveBattleLesson::weakEnemy()
{
    BattleCardSlot& secondRound = props_.ownSlots.slot(2);
    // letPlay() comes first in every full lesson because letEnemyPlay() reads the player's card.
    // With a factor of 0 the enemy gets 10, however strong that card is.
    return {letPlay(false),
            wait(enemyThinks),
            letEnemyPlay(0, weakPower, weakCard),
            wait(4000),
            speak({"LiveBattleTutState1Step4Part1", "LiveBattleTutState1Step4Part2"}, &props_.powers),
            wait(4000),
            speak({"LiveBattleTutState1Step5Part1", "LiveBattleTutState1Step5Part2"}, &secondRound),
            hurryClock(),
            wait(4000),
            speak({"LiveBattleTutState1Step6", "LiveBattleTutState1Step7"}, &secondRound),
            leave(LiveBattleCourse::strongEnemy)};
}

LiveBattleLesson::Steps LiveBattleLesson::strongEnemy()
{
    // If the player's card has 100, the enemy gets 4 * 100 + 1 = 401 and the friend later 802.
    // Where the lesson leads is settled here, when the list is built, and not when its last step
    // runs.
    return {letPlay(false),
            wait(enemyThinks),
            letEnemyPlay(4, 1),
            wait(2000),
            speak({"LiveBattleTutState2Step4Part1", "LiveBattleTutState2Step4Part2"}, &props_.enemySlots.slot(1)),
            letCallForHelp(),
            wait(2000),
            letFriendJoin(),
            speak({"LiveBattleTutState2Step5"}, &props_.friends),
            wait(6000),
            letFriendPlay(),
            speak({"LiveBattleTutState2Step6", "LiveBattleTutState2Step7"}, &props_.friends),
            leave(mainPlayer.heroSet.empty() ? LiveBattleCourse::opponents : LiveBattleCourse::hero)};
}

LiveBattleLesson::Steps LiveBattleLesson::heroAbilities()
{
    // He may be at the auction.
    if (props_.hand.strongest(true) == 0)
        return {leave(LiveBattleCourse::opponents)};
    // The hero must be in the battle before his power is used, or there would be nothing to take
    // the raise from.
    return {letPlay(false),
            wait(enemyThinks),
            letEnemyPlay(1.1, 0),
            wait(4000),
            speak({"LiveBattleTutStateHeroStep4"}),
            letPlay(true),
            letUsePower(),
            wait(3000),
            speak({"LiveBattleTutStateHeroStep7"}, &props_.hero),
            leave(LiveBattleCourse::opponents)};
}

// ---- What the player does.

Action LiveBattleLesson::letPlay(bool isHero)
{
    return [this, isHero] {
        const int cardId = props_.hand.strongest(isHero);
        LiveBattle& battle = *battleManager.current();
        // All his cards are at work or at the auction, so he is lent one.
        if (cardId == 0)
            battle.playMadeUp(battle.playerId, battle.ownerTeamId, 1, friendsCard, lentPower);
        // If he was lent a card, the condition below holds already, and the next goOn() ends the
        // step.
        isPlayersTurn_ = true;
        props_.hand.deselect();
        props_.hand.holdInMiddle(cardId);
        // A function and not a fixed view, since the place to press moves from the card to the
        // button once a card is selected.
        light([this, cardId]() -> DisplayObject* {
            if (props_.hand.selected() != 0)
                return &props_.chooseButton;
            return props_.hand.view(cardId);
        });
        awaitThat([isHero](const LiveBattle& battle) {
            return isHero ? battle.hasHero(battle.playerId) : firstFruitOf(battle, battle.playerId) != nullptr;
        });
    };
}

Action LiveBattleLesson::letCallForHelp()
{
    return [this] {
        // Counted from the start of this step, however long the steps before it took.
        battleManager.current()->helpEnd = serverNow() + timeForHelp;
        light([this] { return &props_.helpPanel.button(); });
        awaitThat([](const LiveBattle& battle) { return battle.hasCalledForHelp(battle.playerId); });
        battleManager.changed.emit(battleManager.current()->id);
    };
}

Action LiveBattleLesson::letUsePower()
{
    return [this] {
        light([this] { return props_.hero.ring(LiveBattle::AbilityType::Power); });
        awaitThat([](const LiveBattle& battle) { return !battle.abilities().empty(); });
    };
}

// ---- What happens to him.

Action LiveBattleLesson::wait(int time)
{
    return [this, time] {
        // Only this step lets the battle's clock run; next() stops it again.
        isClockRunning_ = true;
        stage.after(life, time, [this] { next(); });
    };
}

Action LiveBattleLesson::speak(std::vector<std::string> textKeys, DisplayObject* subject)
{
    return [this, textKeys = std::move(textKeys), subject] {
        if (subject) {
            light([subject] { return subject; });
            // There is nothing to press.
            EffectsManager.removePoint();
        }
        // Looked up when the step runs, not when the list is built.
        std::vector<std::string> texts;
        for (const std::string& key : textKeys)
            texts.push_back(Language[key]);
        auto& mentor = openLessonMentor(std::move(texts), ZNDialogView::Side::right, life.guard([this] { goOn(); }));
        // So that he hides no more of the player's cards than he must.
        mentor.y = standsLower;
        // Both the end of his speech and an update of the board lead to goOn(). Whichever comes
        // first moves on, and next() clears the condition, so one speech can't skip two steps.
        mentor_ = mentor;
        // Also if somebody else has sent him away.
        awaitThat([this](const LiveBattle&) { return !mentor_; });
    };
}

Action LiveBattleLesson::letEnemyPlay(double factor, std::int64_t more, std::optional<int> baseId)
{
    return [this, factor, more, baseId] {
        LiveBattle& battle = *battleManager.current();
        // Not checked for null: the player's card must have been played in an earlier step.
        const UserCard& rival = firstFruitOf(battle, battle.playerId)->card;
        // A player's card of 50 meets 0 * 50 + 10 = 10 in the first lesson and 4 * 50 + 1 = 201 in
        // the second. The enemy's own id serves as the id of his team.
        battle.playMadeUp(battle.mainEnemyId, battle.mainEnemyId, 1, baseId.value_or(rival.baseId),
                          wholeAmount(factor * rival.power) + more);
        // isOver_ is empty during this step, so a listener that calls goOn() can't move the lesson
        // on before the call below does.
        battleManager.changed.emit(battle.id);
        next();
    };
}

Action LiveBattleLesson::letFriendJoin()
{
    return [this] {
        LiveBattle& battle = *battleManager.current();
        battle.join({friendId, Language["Friend"], battle.ownerTeamId});
        battleManager.changed.emit(battle.id);
        next();
    };
}

Action LiveBattleLesson::letFriendPlay()
{
    return [this] {
        LiveBattle& battle = *battleManager.current();
        // Needs the enemy's card, so letEnemyPlay() has to come earlier in the list.
        battle.playMadeUp(friendId, battle.ownerTeamId, 2, friendsCard,
                          friendsStrength * firstFruitOf(battle, battle.mainEnemyId)->card.power);
        battleManager.changed.emit(battle.id);
        next();
    };
}

Action LiveBattleLesson::hurryClock()
{
    return [this] {
        LiveBattle& battle = *battleManager.current();
        // With 20 seconds left this postpones by 3 - 20 = -17, which brings the end nearer until 3
        // seconds remain.
        battle.postpone(hurry - battle.secondsLeft(serverNow()));
        battleManager.changed.emit(battle.id);
        next();
    };
}

Action LiveBattleLesson::leave(std::string nextState)
{
    // The new place is set before the scene changes, so the next screen already finds it.
    return [nextState = std::move(nextState)] {
        TutorialManager::moveOnTo(nextState);
        scenes.gotoScene(OpponentsParams{});
    };
}

// ---- Going on.

void LiveBattleLesson::next()
{
    // Must come before the flag is cleared, because the time that has passed belongs to the step
    // that ends here.
    keepTime();
    spotlight.remove();
    isOver_ = {};
    isPlayersTurn_ = false;
    isClockRunning_ = false;
    // Taken out of the queue before it runs: a step may call next() itself, which would otherwise
    // destroy the closure while it is still at work.
    const Action step = std::move(steps_.front());
    steps_.pop_front();
    step();
}

void LiveBattleLesson::goOn()
{
    // While a step waits for a timer there is no condition, and this does nothing.
    if (isOver_ && isOver_(*battleManager.current()))
        next();
}

void LiveBattleLesson::keepTime()
{
    // While the clock stands, a second that passes is added to the battle again, so its time left
    // stays the same. While it runs, up to 3 seconds count as they are, but a gap of 10 is given
    // back whole.
    const Seconds passed = serverNow() - std::exchange(lastTime_, serverNow());
    if (!isClockRunning_ || passed > longestTick)
        battleManager.current()->postpone(passed);
}

void LiveBattleLesson::end()
{
    mentor_.remove();
    spotlight.remove();
    removeSelf();
}
