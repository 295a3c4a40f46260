#pragma once

#include "features/battle/DeckPicker.h"

class NavigationBar;
class ZNDialogView;
struct TutorialStep;

// Leads a new player through his first fights on the deck screen. A lesson begins with the visit; the tutorial's steps
// then drive it, by the actions that it offers. When the screen is left, or the lesson is given up, all is as ever.
class DeckLessons : public BaseView {
public:
    struct Options {
        DeckPicker& picker;
        NavigationBar& bar;
        DisplayObject& comboButton;
    };

    explicit DeckLessons(const Options& options);

    // "first quest", "second quest", "third quest" or "battle". The cards must be offered afterwards. A player without
    // a single card to send gets no lesson, and so keeps the way back.
    void setupForTutorialMode(const std::string& mode);
    void cleanUpAfterTutorial();
    bool isOn() const { return !mode_.empty(); }
    // Ends the rests that a lesson has made up.
    void wakeUp();

    // The player attacks. `send` runs at once, or once he has seen his deck's power beside the enemy's.
    void finishShowAttackButtonAction(const Action& send);

private:
    // A rest that only this device knows of.
    struct MadeUpRest {
        Seconds trueLastUse = 0;
        Seconds since = 0;
    };

    void offerActions();
    void dress(CardView& view);
    void ringPowers(bool areRinged);
    void showHeroLevelDialog();

    void animateCardPower(const TutorialStep& step, const Action& done);
    void showOpponentPower(const TutorialStep& step, const Action& done);
    Group& addBoard(Size size);
    void showQuestRange(Action next);
    void comparePowers(Action next);

    void pointAtFirstCard(const Action& done);
    void pointAtHeroCard(const Action& done);
    void cardSelectCallback(int count, const Action& done);
    bool givesUpWithoutCards() const;
    void pickWithSpotlight(int cardId, const Action& done);
    void didPick(int cardId);
    void didChangeDeck(int sparks, int time);
    void checkDeck();
    bool hasEnoughCards() const;
    void animateCardToSelectedCardRegion(const CardView& view);
    void hideSlotsOfFlyingCards();

    void showAttackButton(const Action& done);
    void pointAtAttackButton(const Action& done);
    void fadeInAttackButton();
    void pointAtWhatIsNext();

    void putToRest(CardView& view);
    void pointAtCooldown(const Action& done);
    void pointAtNextCooldown();
    void didPressCooloffButton(CardView& view);
    void didCooldownCallback(int cardId);
    void failedCooldownCallback(int cardId, const Failure& failure);
    void finishCooldowns();
    void showCoinsSpreadEffect(const std::string& particles);

    Ref<DeckPicker> picker_;
    Ref<NavigationBar> bar_;
    Ref<DisplayObject> comboButton_;

    std::string mode_;
    // Of the visit's lesson, and of its waking of cards.
    Life lesson_{life};
    Life cooling_{lesson_};

    bool ringsPowers_ = false;
    // The hero who isn't ready for a fight yet.
    int dimmedHero_ = 0;
    Ref<ZNDialogView> heroDialog_;
    std::map<int, Ref<CardView>> flying_;

    // How many cards make a deck, and what waits for them.
    int count_ = 0;
    Action onEnoughCards_;
    // What waits for the attack. Meanwhile the finger shows the way there.
    Action onAttack_;

    std::map<int, MadeUpRest> rests_;
    Action onCooledOff_;
    // What the bar shows in place of the player's gold, and what the last cool-off takes from it.
    std::optional<std::int64_t> fakeGold_;
    std::int64_t price_ = 0;
    bool isBuying_ = false;
};
