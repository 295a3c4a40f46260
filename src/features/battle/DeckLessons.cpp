/*
 * Runs the lessons of the deck screen on top of the picker, the navigation bar and the combo
 * button. `setupForTutorialMode` chooses the lesson and hides what would distract; the tutorial's
 * steps then arrive through the actions offered in the constructor. A step that waits for the
 * player leaves its `done` in `onEnoughCards_` or `onAttack_`, and changes of the deck go through
 * `checkDeck`, which releases the first of them and points at what comes next.
 * `finishShowAttackButtonAction` releases the rest before the deck goes off, and
 * `cleanUpAfterTutorial` restores the screen.
 */
#include "features/battle/DeckLessons.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "features/battle/FightScenes.h"
#include "features/battle/PowerBoards.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"
#include "ui/Exhibits.h"
#include "ui/NavigationBar.h"

using namespace DeckLesson;

namespace {

// Below it the navigation bar stays, for the gold in it.
constexpr int lastLevelWithBar = 2;

// The cards of a first deck, where a step names no number.
constexpr int usualCount = 2;

constexpr int flightTime = 550;
constexpr int fadeTime = 300;
constexpr int blinkPeriod = 1500;

bool isNewTutorial()
{
    return settings[Setting::newTutorial].boolean();
}

int activeHeroCard()
{
    // The active hero is stored by his base, while the picker works with card ids, so his card has
    // to be searched for. 0 stands for none.
    for (const auto& [id, card] : mainPlayer.cards)
        if (card.baseId == mainPlayer.activeHeroID && card.isPlayersHero())
            return id;
    return 0;
}

bool isReady(int cardId)
{
    const UserCard* card = mainPlayer.card(cardId);
    return card && !card->cardUsedForBuilding && !card->isUnavailable();
}

// The cards that could be sent now, without heroes and the strongest first.
std::vector<int> readyCards()
{
    std::vector<int> ids = CardUtils::sortCardsWithPower(mainPlayer.cards);
    // `isReady` comes first, because it also rules out a card that doesn't exist before the card
    // is asked whether it is a hero. Erasing keeps the order that the sort has made.
    std::erase_if(ids, [](int id) { return !isReady(id) || mainPlayer.card(id)->isPlayersHero(); });
    return ids;
}

} // namespace

DeckLessons::DeckLessons(const Options& options)
    : BaseView("deckLessons"), picker_(options.picker), bar_(options.bar), comboButton_(options.comboButton),
      cooldowns_(add<CooldownLesson>({}, {options.picker, options.bar})), effects_(add<Group>())
{
    offerActions();
    // The cards are offered again after the clean-up, since the views in sight still carry what
    // the lesson has changed.
    tutorialHosts.lessonDropped.connect(life, [this] {
        if (!isOn())
            return;
        cleanUpAfterTutorial();
        picker_->offerCards();
    });
    picker_->list->cardShown.connect(life, [this](SelectableCard& view) { dress(view); });
    picker_->picked.connect(life, [this](int cardId) { didPick(cardId); });
    // A dropped card goes through the same check as a picked one: the deck may have become too
    // small, and the finger must go back to the cards.
    picker_->dropped.connect(life, [this](int) { didChangeDeck(8, 1000); });
}

void DeckLessons::offerActions()
{
    using Operation = void (DeckLessons::*)(const TutorialStep&, const Action&);
    // The keys are the names under which the tutorial calls the steps. All the methods share one
    // signature, so the loop below can wrap them alike.
    const std::pair<const char*, Operation> actions[] = {{"animateCardPower", &DeckLessons::animateCardPower},
                                                         {"showOpponentPower", &DeckLessons::showOpponentPower},
                                                         {"pointAtFirstCard", &DeckLessons::pointAtFirstCard},
                                                         {"pointAtHeroCard", &DeckLessons::pointAtHeroCard},
                                                         {"cardSelectCallback", &DeckLessons::cardSelectCallback},
                                                         {"pointAtCooldown", &DeckLessons::pointAtCooldown},
                                                         {"showAttackButton", &DeckLessons::showAttackButton},
                                                         {"pointAtAttackButton", &DeckLessons::pointAtAttackButton}};
    for (const auto& [key, operation] : actions)
        tutorialHosts.offer(*this, key, [this, operation](const TutorialStep& step, const Action& done) {
            // A step may come late, when the player has sent his deck off already.
            isShowing() ? (this->*operation)(step, done) : done();
        });
    tutorialHosts.offer(*this, "hideIt", [this] {
        if (heroDialog_)
            heroDialog_->hideWithAnimation();
    });
}

// ---- The visit.

void DeckLessons::setupForTutorialMode(const std::string& mode)
{
    // Starts from the ordinary screen, whatever an earlier lesson has left behind, even if no new
    // one follows.
    cleanUpAfterTutorial();
    const bool isKnown = mode == firstQuest || mode == secondQuest || mode == thirdQuest || mode == battle;
    // The second quest may begin without a ready card, for its lesson is to wake them. The others
    // would have nothing to point at.
    if (!isKnown || (mode != secondQuest && readyCards().empty()))
        return;

    mode_ = mode;
    // In the new tutorial the bar stays at levels 1 and 2, stripped of its items, and goes from
    // level 3 on.
    const bool keepsBar = isNewTutorial() && mainPlayer.level <= lastLevelWithBar;
    bar_->isVisible = keepsBar;
    bar_->hideItems();
    comboButton_->isVisible = false;
    // In a quest the button stays away until `checkDeck` or a step fades it in.
    picker_->button->isVisible = mode == battle;
    picker_->title->isVisible = mode != firstQuest;
    // Made transparent rather than removed, so the line keeps its place until `showOpponentPower`
    // brings it out.
    picker_->opStat.alpha = mode == firstQuest && !isNewTutorial() ? 0 : 1;
    // Gold is lent only if the bar that shows it is there.
    if (mode == secondQuest)
        cooldowns_->begin(keepsBar);

    const int hero = mode == firstQuest || mode == secondQuest ? activeHeroCard() : 0;
    // The hero is either chosen in advance, if he is ready, or, below his unlock level, shown but
    // dimmed. In the third quest and in a battle `hero` is 0, and neither happens.
    if (mainPlayer.heroTutorialAtFirstAndSelected || mainPlayer.heroTutorialAtFirstAndSelectedWithAnimation)
        picker_->presetHero = isReady(hero) ? hero : 0;
    else if (mainPlayer.heroTutorialAtFirst && mainPlayer.level < Constants.UnlockLevel_Hero)
        dimmedHero_ = hero;
}

void DeckLessons::cleanUpAfterTutorial()
{
    // Takes back the lent gold, so that `updateGold` further down shows the player's own.
    cooldowns_->end();
    // The finger belongs to a waiting step, so this has to be asked before the two actions are
    // emptied.
    if (onAttack_ || onEnoughCards_)
        EffectsManager.removePoint();
    // The actions are dropped without being run: the lesson is over, and no further step should
    // follow from it.
    for (Action* waiting : {&onEnoughCards_, &onAttack_})
        *waiting = {};
    effects_->removeChildren();
    mode_.clear();
    ringsPowers_ = false;
    dimmedHero_ = picker_->presetHero = 0;
    count_ = usualCount;

    bar_->isVisible = comboButton_->isVisible = true;
    bar_->makeItemsVisible();
    bar_->updateGold(Pace::AtOnce);
    picker_->title->isVisible = picker_->button->isVisible = true;
    picker_->opStat.alpha = 1;
}

// A view lasts only while its card is in sight, so this gives it all that the lesson has changed.
void DeckLessons::dress(SelectableCard& view)
{
    if (!isOn())
        return;
    const int id = view.cardId();
    const bool isActiveHero = id == activeHeroCard();
    view.setCooldownTimeVisibility(mode_ != firstQuest);
    // The hero is left out, so the rings mark only the ordinary cards.
    view.animateCardPowerLabel(ringsPowers_ && !isActiveHero);
    if (cooldowns_->isOn())
        cooldowns_->dress(view, isActiveHero);
    if (id == dimmedHero_) {
        view.disable();
        view.onTap = [this] { showHeroLevelDialog(); };
    }
}

void DeckLessons::ringPowers(bool areRinged)
{
    // The flag serves the cards that scroll into sight later, through `dress`. The loop reaches
    // those that are in sight now.
    ringsPowers_ = areRinged;
    for (const int id : CardUtils::freeCards(mainPlayer.cards))
        if (SelectableCard* view = picker_->list->view(id))
            dress(*view);
}

void DeckLessons::showHeroLevelDialog()
{
    // Unless the lesson waits for the player, another mentor is speaking or about to.
    if (!onEnoughCards_ && !onAttack_ && !cooldowns_->isOn())
        return;
    const std::string text = Language.localizedString("You can send hero to the battle on second level",
                                                      {{"level", Constants.UnlockLevel_Hero}});
    heroDialog_ = ZNDialogView::open({.mentorImage = "Tutorial/GV-Olive.png",
                                      .mentorWidth = 111,
                                      .mentorHeight = 115,
                                      .texts = {text},
                                      .mode = ZNDialogView::Mode::semi,
                                      .delay = 100,
                                      .id = "Hero Dialog"});
}

// ---- Powers.

void DeckLessons::animateCardPower(const TutorialStep& step, const Action& done)
{
    ringPowers(true);
    // The rings last as long as the mentor speaks, and go before the next step begins.
    TutorialManager2.processInformativeTutorial(step, life.guard([this, done] {
        ringPowers(false);
        done();
    }));
}

void DeckLessons::showOpponentPower(const TutorialStep& step, const Action& done)
{
    FigureRow& line = picker_->opStat;
    // In a first quest the line may still be transparent, and the frame would surround nothing.
    line.alpha = 1;
    // Lies in `effects_`, so the clean-up removes it even if the mentor is cut short.
    auto& frame = effects_->add<Shape>(contentToLocal(line.localToContent()), {.size = line.size(),
                                                                               .radius = 6,
                                                                               .fill = Color::clear(),
                                                                               .stroke = Palette::regularRedColor,
                                                                               .strokeWidth = 2,
                                                                               .id = "powerFrame"});
    frame.ignoresTouches = true;
    exhibits.add(frame);
    stage.blink(frame, blinkPeriod);
    const Action finish = life.guard([frame = Ref<Shape>(frame), done] {
        frame.remove();
        done();
    });
    TutorialManager2.processInformativeTutorial(step, life.guard([this, finish] {
        // With the board the frame stays on until the board calls `finish`; without it, it goes as
        // soon as the mentor is done.
        mainPlayer.betterQuestTutorial ? PowerBoards::showQuestRange(*effects_, picker_->questPower(), finish)
                                       : finish();
    }));
}

// ---- Choosing.

bool DeckLessons::hasEnoughCards() const
{
    // A step can't ask for more cards than are ready: of three wanted with two ready, two will do.
    // Both sides are at least 1, so an empty deck is not enough even if the step names 0.
    const auto wanted = std::min<std::size_t>(std::max(count_, 1), std::max<std::size_t>(readyCards().size(), 1));
    return picker_->chosen().size() >= wanted;
}

// Without a card to send there is nothing to teach, and the player must be free to leave.
bool DeckLessons::givesUpWithoutCards() const
{
    const bool hasNone = readyCards().empty();
    // The whole sequence is passed over, so callers return without running their own `done`.
    if (hasNone)
        TutorialManager2.passOverSequence();
    return hasNone;
}

void DeckLessons::pointAtFirstCard(const TutorialStep&, const Action& done)
{
    if (givesUpWithoutCards())
        return;
    // The check above has made sure that there is a first card, and it is the strongest.
    pickWithSpotlight(readyCards().front(), done);
}

// Nobody speaks of a hero who is resting.
void DeckLessons::pointAtHeroCard(const TutorialStep& step, const Action& done)
{
    const int hero = activeHeroCard();
    // The sequence goes on without this step if he can't be sent or has no slot to go to.
    if (!isReady(hero) || !picker_->heroSlot->isVisible)
        return done();
    TutorialManager2.processInformativeTutorial(step,
                                                life.guard([this, hero, done] { pickWithSpotlight(hero, done); }));
}

void DeckLessons::pickWithSpotlight(int cardId, const Action& done)
{
    // A card that is already in the deck needs no tap, and the step is done.
    if (std::ranges::count(picker_->chosen(), cardId) > 0 || picker_->hero() == cardId)
        return done();
    picker_->list->scrollTo(cardId);
    // The view is looked up by a function rather than held, since the list may drop it and make
    // another while the light is on.
    spotlight.shineOn(
        *this, [this, cardId] { return picker_->list->view(cardId); }, done);
}

void DeckLessons::cardSelectCallback(const TutorialStep& step, const Action& done)
{
    if (givesUpWithoutCards())
        return;
    // Number and action are set before the check, so that a deck which is already large enough
    // completes the step at once.
    count_ = step.count;
    onEnoughCards_ = done;
    checkDeck();
}

void DeckLessons::didPick(int cardId)
{
    const UserCard* card = mainPlayer.card(cardId);
    const bool isHero = card && card->isPlayersHero();
    if (mode_ == firstQuest || (mode_ == thirdQuest && isHero))
        picker_->keep(cardId);
    // Only a card in sight has a place to fly from. Without a view its slot simply shows it.
    if (const CardView* view = picker_->list->view(cardId); view && mode_ == firstQuest && !isHero)
        animateCardToSelectedCardRegion(*view);
    didChangeDeck(24, 1500);
}

void DeckLessons::didChangeDeck(int sparks, int time)
{
    // The sparks are shared by the two lines: 24 for a picked card make 12 on each, 8 for a
    // dropped one make 4.
    if (isOn())
        for (const FigureRow* line : {&picker_->opStat, &picker_->totalPower})
            EffectsManager.sparkle(*picker_->column, time, line->bounds(), sparks / 2);
    // Dropping a card may move the others to different slots, so the transparency is worked out
    // anew for all of them.
    hideSlotsOfFlyingCards();
    checkDeck();
}

void DeckLessons::checkDeck()
{
    if (!hasEnoughCards())
        return pointAtWhatIsNext();
    // In these two quests the button appears with the first deck that is large enough. In the
    // first quest it is left to a step.
    if (mode_ == secondQuest || mode_ == thirdQuest)
        fadeInAttackButton();
    if (onEnoughCards_)
        EffectsManager.removePoint();
    // Emptied before it runs: the action may lead straight to a step that waits for more cards,
    // and what that step stores must survive.
    callIfSet(std::exchange(onEnoughCards_, {}));
    // By now a new step may be waiting, and the finger goes to whatever that one needs.
    pointAtWhatIsNext();
}

// The card flies into its slot, and is there when it arrives.
void DeckLessons::animateCardToSelectedCardRegion(const CardView& view)
{
    const int id = view.cardId();
    const auto found = std::ranges::find(picker_->chosen(), id);
    if (found == picker_->chosen().end())
        return;
    const Group& slot = picker_->slots->slot(int(found - picker_->chosen().begin()));
    // A copy flies, above the picker, while the card's own view stays with the list and may scroll
    // away.
    auto& card = effects_->add<CardView>(contentToLocal(view.localToContent()),
                                         {.size = CardSize::small, .cardId = id, .id = "flyingCard"});
    card.ignoresTouches = true;
    // Starts at the height that the card has in the list: a view 120 high and a copy 60 high give
    // a scale of 2.
    card.setScale(view.contentBounds().height / card.height());
    const Point end = contentToLocal(slot.localToContent());
    stage.moveTo(card, {.time = flightTime,
                        .x = end.x,
                        .y = end.y,
                        .scale = slot.contentBounds().height / card.height(),
                        .easing = Easing::inOutQuart,
                        .onComplete = [this, &card] {
                            // Removing the copy also empties its entry in `flying_`, which is why
                            // the next line can make the slot visible.
                            card.removeSelf();
                            hideSlotsOfFlyingCards();
                        }});
    // Entered before `didPick` goes on to `didChangeDeck`, which then hides the slot until the
    // copy arrives.
    flying_[id] = card;
}

void DeckLessons::hideSlotsOfFlyingCards()
{
    const std::vector<int>& chosen = picker_->chosen();
    // A card that has not flown gets an empty entry here, which counts as not flying.
    for (int index = 0; index < std::ssize(chosen); ++index)
        picker_->slots->slot(index).alpha = flying_[chosen[index]] ? 0 : 1;
}

// ---- Attacking.

void DeckLessons::pointAtCooldown(const TutorialStep&, const Action& done)
{
    // The step may come on a visit that was set up otherwise. The lesson is then started here, and
    // the cards are offered again so that they are dressed and put to rest.
    if (!cooldowns_->isOn()) {
        setupForTutorialMode(secondQuest);
        picker_->offerCards();
    }
    cooldowns_->pointAtCooldown(done);
}

// What is fully transparent takes no touch, so the button is there from the first moment.
void DeckLessons::fadeInAttackButton()
{
    // `checkDeck` comes here after many a change of the deck, but only the call that finds the
    // button hidden fades it in.
    if (!std::exchange(picker_->button->isVisible, true))
        stage.moveFrom(*picker_->button, {.time = fadeTime, .alpha = 0.1});
}

void DeckLessons::showAttackButton(const TutorialStep& step, const Action& done)
{
    // Without fighters the button would only bring up a message, so the finger leads to the cards
    // instead.
    if (!picker_->hasFighters())
        return pointAtAttackButton(step, done);
    fadeInAttackButton();
    spotlight.shineOn(*picker_->button, done);
}

void DeckLessons::pointAtAttackButton(const TutorialStep&, const Action& done)
{
    if (givesUpWithoutCards())
        return;
    fadeInAttackButton();
    // Stays until the deck is really sent: `finishShowAttackButtonAction` runs it, and a mere
    // change of the deck doesn't.
    onAttack_ = done;
    pointAtWhatIsNext();
}

// The player is free to choose otherwise, so there is only the finger.
void DeckLessons::pointAtWhatIsNext()
{
    if (!onAttack_ && !onEnoughCards_)
        return;
    // The finger is placed in the group that holds its target, so a card's finger scrolls along
    // with the list.
    const auto pointAt = [](const DisplayObject& object, Group& group) {
        EffectsManager.performPointing(group, group.contentToLocal(object.localToContent()),
                                       object.contentBounds().size());
    };
    if (hasEnoughCards())
        return pointAt(*picker_->button, *picker_->column);
    for (const int id : readyCards()) {
        if (std::ranges::count(picker_->chosen(), id) > 0)
            continue;
        // Scrolling comes first, for the view that is used next exists only while its card is in
        // sight.
        picker_->list->scrollTo(id);
        return pointAt(*picker_->list->view(id), picker_->list->scroller->content);
    }
}

void DeckLessons::finishShowAttackButtonAction(const Action& send)
{
    // Has to come before the loop, which empties both actions and may start steps that point anew.
    if (onAttack_ || onEnoughCards_)
        EffectsManager.removePoint();
    // The order matters: if the first action leads to a step that sets `onAttack_`, the second
    // pass still releases it, and no step is left waiting for an attack that is already on its
    // way.
    for (Action* waiting : {&onEnoughCards_, &onAttack_})
        callIfSet(std::exchange(*waiting, {}));
    // Whoever gets his hero later has to lose the second quest first, whatever the powers say.
    const bool mayWin = !mainPlayer.heroTutorialAfterSecondQuest || !mainPlayer.heroSet.empty();
    // Without a hero in the set, and with the flag for getting him after the second quest, that
    // quest's powers aren't compared. The first quest's are, if the flag for the better tutorial
    // is set.
    const bool isCompared = mainPlayer.betterQuestTutorial && (mode_ == firstQuest || (mode_ == secondQuest && mayWin));
    // The board takes over `send` and decides when the deck goes off; otherwise it goes at once.
    isCompared ? PowerBoards::comparePowers(*effects_, picker_->power(), picker_->questPower().realPower, send)
               : send();
}
