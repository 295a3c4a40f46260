#pragma once

#include "features/livebattle/LiveBattle.h"
#include "ui/BaseView.h"
#include "ui/Spotlight.h"

#include <deque>

class BattleCardSlots;
class BattleHand;
class LiveBattleHelpPanel;
class PlayerHeroView;

// A lesson on the board, in a practice battle. There are three: against a weak enemy, against one who is too strong
// without a friend, and against one whom the player's hero outdoes. The settings keep the player's place, and the
// screen of opponents leads to each.
//
// A lesson is a list of steps. A step watches the battle for what the player is to do there, so no event can be lost.
class LiveBattleLesson : public BaseView {
public:
    // What it speaks of. The board owns all that, and the lesson too.
    struct Props {
        BattleHand& hand;
        BattleCardSlots& ownSlots;
        BattleCardSlots& enemySlots;
        PlayerHeroView& hero;
        LiveBattleHelpPanel& helpPanel;
        DisplayObject& friends;
        DisplayObject& powers;
        DisplayObject& chooseButton;
    };

    // Puts a practice battle on the board if that is the player's place.
    static void prepareBattle();

    LiveBattleLesson(const std::string& state, const Props& props);

    // The board calls these around each update of its views. Time passes only in some of the steps.
    void keepTime();
    void goOn();
    // Between his turns, the player only watches.
    bool isPlayersTurn() const { return isPlayersTurn_; }
    // With its light and its mentor.
    void end();

private:
    using Steps = std::deque<Action>;
    using Condition = std::function<bool(const LiveBattle&)>;

    Steps weakEnemy();
    Steps strongEnemy();
    Steps heroAbilities();

    // ---- Each of these makes a step.

    Action letPlay(bool isHero);
    Action letCallForHelp();
    Action letUsePower();
    Action wait(int time);
    // Shows these texts, and lights up what they are about.
    Action speak(std::vector<std::string> textKeys, DisplayObject* subject = nullptr);
    // His power is that of the player's first card, multiplied and then raised. Without a kind, so is his card's kind.
    Action letEnemyPlay(double factor, std::int64_t more, std::optional<int> baseId = {});
    Action letFriendJoin();
    Action letFriendPlay();
    Action hurryClock();
    Action leave(std::string nextState);

    void next();
    // The step is over once this holds.
    void awaitThat(Condition isOver) { isOver_ = std::move(isOver); }
    // Nothing but what this finds can be touched until the step is over.
    void light(Spotlight::Target target) { spotlight.shineOn(*this, std::move(target)); }

    Props props_;
    Steps steps_;
    Condition isOver_;
    bool isPlayersTurn_ = false;
    bool isClockRunning_ = false;
    Seconds lastTime_;
    Ref<DisplayObject> mentor_;
};
