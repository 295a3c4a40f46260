#pragma once

#include "features/battle/CooldownLesson.h"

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
    // The screen is left.
    void wakeUp() { cooldowns_->wakeUp(); }

    // The player attacks. `send` runs at once, or once he has seen his deck's power beside the enemy's.
    void finishShowAttackButtonAction(const Action& send);

private:
    void offerActions();
    void dress(SelectableCard& view);
    void ringPowers(bool areRinged);
    void showHeroLevelDialog();

    void animateCardPower(const TutorialStep& step, const Action& done);
    void showOpponentPower(const TutorialStep& step, const Action& done);
    void pointAtFirstCard(const TutorialStep& step, const Action& done);
    void pointAtHeroCard(const TutorialStep& step, const Action& done);
    void cardSelectCallback(const TutorialStep& step, const Action& done);
    bool givesUpWithoutCards() const;
    void pickWithSpotlight(int cardId, const Action& done);
    void didPick(int cardId);
    void didChangeDeck(int sparks, int time);
    void checkDeck();
    bool hasEnoughCards() const;
    void animateCardToSelectedCardRegion(const CardView& view);
    void hideSlotsOfFlyingCards();

    void pointAtCooldown(const TutorialStep& step, const Action& done);
    void showAttackButton(const TutorialStep& step, const Action& done);
    void pointAtAttackButton(const TutorialStep& step, const Action& done);
    void fadeInAttackButton();
    void pointAtWhatIsNext();

    Ref<DeckPicker> picker_;
    Ref<NavigationBar> bar_;
    Ref<DisplayObject> comboButton_;
    Ref<CooldownLesson> cooldowns_;
    // Boards and flying cards.
    Ref<Group> effects_;

    std::string mode_;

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
};
