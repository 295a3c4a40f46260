#pragma once

#include "features/battle/DeckPicker.h"

class CardCooldownView;
class NavigationBar;

// The second quest's lesson: all cards sleep, and the player wakes two of them for gold. Their rest is made up on this
// device, so the server lets them off for nothing, and the gold is lent. A card that truly rests costs what it always
// does; the bar shows the player's own gold again when the lesson is over.
class CooldownLesson : public BaseView {
public:
    struct Options {
        DeckPicker& picker;
        NavigationBar& bar;
    };

    explicit CooldownLesson(const Options& options);

    // Before the cards are offered. Without lent gold the bar is left alone.
    void begin(bool lendsGold);
    void end();
    bool isOn() const { return isOn_; }

    // A card has come into sight. The hero isn't put to sleep.
    void dress(SelectableCard& view, bool isHero);
    // `done` runs when two cards are awake, or as many as there are.
    void pointAtCooldown(const Action& done);
    // Ends the rests that it has made up.
    void wakeUp();

private:
    struct MadeUpRest {
        Seconds trueLastUse = 0;
        Seconds since = 0;
    };

    void putToRest(SelectableCard& view);
    // Null if the card is awake or out of sight.
    CardCooldownView* cooldownOf(int cardId) const;
    std::vector<int> sleepers() const;
    void pointAtNextCooldown();
    void didPressCooloffButton(int cardId);
    void didCooldownCallback(int cardId, std::int64_t price);
    void failedCooldownCallback(int cardId, const Failure& failure);
    void finish();
    void showCoinsSpreadEffect(const std::string& particles);

    Ref<DeckPicker> picker_;
    Ref<NavigationBar> bar_;

    bool isOn_ = false;
    std::map<int, MadeUpRest> rests_;
    // While the player has to wake cards, and only then.
    Action done_;
    Life waking_{life};
    bool isBuying_ = false;
};
