#include "features/battle/DeckLessons.h"

#include "core/BackKey.h"
#include "core/Build.h"
#include "core/ClockEvents.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "model/Setting.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Label.h"
#include "ui/NavigationBar.h"
#include "ui/ParticleDesigner.h"

namespace {

constexpr char firstQuest[] = "first quest";
constexpr char secondQuest[] = "second quest";
constexpr char thirdQuest[] = "third quest";
constexpr char battle[] = "battle";

// The cards that the second quest's lesson wakes, and the gold that it lends for that.
constexpr int cooldownsToLearn = 2;
constexpr int lentGold = 16;
// Below it the navigation bar stays, for the gold in it.
constexpr int lastLevelWithBar = 2;

// The cards of a first deck, where a step names no number.
constexpr int usualCount = 2;

constexpr double coinsMargin = 60;
constexpr int flightTime = 550;
constexpr int fadeTime = 300;
constexpr int readingTime = 2000;
constexpr int blinkPeriod = 1500;

bool isNewTutorial()
{
    return mainPlayer.settings[Setting::newTutorial].boolean();
}

int activeHeroCard()
{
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
    std::erase_if(ids, [](int id) { return !isReady(id) || mainPlayer.card(id)->isPlayersHero(); });
    return ids;
}

} // namespace

DeckLessons::DeckLessons(const Options& options)
    : BaseView("deckLessons"), picker_(options.picker), bar_(options.bar), comboButton_(options.comboButton)
{
    offerActions();
    tutorialHosts.lessonDropped.connect(life, [this] {
        if (!isOn())
            return;
        cleanUpAfterTutorial();
        picker_->offerCards();
    });
    picker_->adjustCard = [this](CardView::Options& card) {
        if (mode_ != secondQuest)
            return;
        card.setFakeGoldAmount = [this](std::int64_t price) { price_ = price; };
        card.didPressCooloffButton = [this](CardView& view) { didPressCooloffButton(view); };
    };
    picker_->list->cardShown.connect(life, [this](CardView& view) { dress(view); });
    picker_->picked.connect(life, [this](int cardId) { didPick(cardId); });
    picker_->dropped.connect(life, [this](int) { didChangeDeck(8, 1000); });
}

void DeckLessons::offerActions()
{
    using Operation = void (DeckLessons::*)(const Action&);
    const auto offer = [this](const char* key, Operation operation) {
        tutorialHosts.offer(*this, key,
                            [this, operation](const TutorialStep&, const Action& done) { (this->*operation)(done); });
    };
    offer("pointAtFirstCard", &DeckLessons::pointAtFirstCard);
    offer("pointAtHeroCard", &DeckLessons::pointAtHeroCard);
    offer("showAttackButton", &DeckLessons::showAttackButton);
    offer("pointAtAttackButton", &DeckLessons::pointAtAttackButton);
    offer("pointAtCooldown", &DeckLessons::pointAtCooldown);
    tutorialHosts.offer(*this, "cardSelectCallback",
                        [this](const TutorialStep& step, const Action& done) { cardSelectCallback(step.count, done); });
    tutorialHosts.offer(*this, "animateCardPower",
                        [this](const TutorialStep& step, const Action& done) { animateCardPower(step, done); });
    tutorialHosts.offer(*this, "showOpponentPower",
                        [this](const TutorialStep& step, const Action& done) { showOpponentPower(step, done); });
    tutorialHosts.offer(*this, "hideIt", [this] {
        if (heroDialog_)
            heroDialog_->hideWithAnimation();
    });
}

// ---- The visit.

void DeckLessons::setupForTutorialMode(const std::string& mode)
{
    cleanUpAfterTutorial();
    const bool isKnown = mode == firstQuest || mode == secondQuest || mode == thirdQuest || mode == battle;
    if (!isKnown || (mode != secondQuest && readyCards().empty()))
        return;

    mode_ = mode;
    const bool keepsBar = isNewTutorial() && mainPlayer.level <= lastLevelWithBar;
    bar_->isVisible = keepsBar;
    bar_->hideItems();
    comboButton_->isVisible = false;
    picker_->button->isVisible = mode == battle;
    picker_->title->isVisible = mode != firstQuest;
    picker_->opStat.alpha = mode == firstQuest && !isNewTutorial() ? 0 : 1;
    if (mode == secondQuest && keepsBar) {
        fakeGold_ = mainPlayer.gold + lentGold;
        bar_->setGold(*fakeGold_);
        bar_->showMoney();
    }

    const int hero = mode == firstQuest || mode == secondQuest ? activeHeroCard() : 0;
    if (mainPlayer.heroTutorialAtFirstAndSelected || mainPlayer.heroTutorialAtFirstAndSelectedWithAnimation)
        picker_->presetHero = isReady(hero) ? hero : 0;
    else if (mainPlayer.heroTutorialAtFirst && mainPlayer.level < Constants.UnlockLevel_Hero)
        dimmedHero_ = hero;
}

void DeckLessons::cleanUpAfterTutorial()
{
    lesson_.renew();
    cooling_.renew();
    wakeUp();
    if (onAttack_ || onEnoughCards_)
        EffectsManager.removePoint();
    for (Action* waiting : {&onEnoughCards_, &onAttack_, &onCooledOff_})
        *waiting = {};
    removeChildren();
    mode_.clear();
    dimmedHero_ = picker_->presetHero = 0;
    count_ = usualCount;
    isBuying_ = false;
    price_ = 0;
    fakeGold_.reset();

    bar_->isVisible = comboButton_->isVisible = true;
    bar_->makeItemsVisible();
    bar_->updateGold();
    picker_->title->isVisible = picker_->button->isVisible = true;
    picker_->opStat.alpha = 1;
}

// A view lasts only while its card is in sight, so this gives it all that the lesson has changed.
void DeckLessons::dress(CardView& view)
{
    if (!isOn())
        return;
    const int id = view.cardId();
    const bool isActiveHero = id == activeHeroCard();
    view.setCooldownTimeVisibility(mode_ != firstQuest);
    view.animateCardPowerLabel(ringsPowers_ && !isActiveHero);
    if (mode_ == secondQuest && !isActiveHero && !rests_.contains(id))
        putToRest(view);
    if (id == dimmedHero_) {
        view.disable();
        view.onTap = [this] { showHeroLevelDialog(); };
    }
}

void DeckLessons::ringPowers(bool areRinged)
{
    ringsPowers_ = areRinged;
    for (const int id : CardUtils::freeCards(mainPlayer.cards))
        if (CardView* view = picker_->list->view(id))
            dress(*view);
}

void DeckLessons::showHeroLevelDialog()
{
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
    TutorialManager2.processInformativeTutorial(step, life.guard([this, done] {
        ringPowers(false);
        done();
    }));
}

void DeckLessons::showOpponentPower(const TutorialStep& step, const Action& done)
{
    FigureRow& line = picker_->opStat;
    line.alpha = 1;
    auto& frame = picker_->column->add<Shape>(line.position(), {.size = line.size(),
                                                                .radius = 6,
                                                                .fill = Color::clear(),
                                                                .stroke = Theme::colorsSet::regularRedColor,
                                                                .strokeWidth = 2,
                                                                .id = "powerFrame"});
    frame.ignoresTouches = true;
    stage.blink(frame, blinkPeriod);
    const Action finish = life.guard([frame = Ref<Shape>(frame), done] {
        frame.remove();
        done();
    });
    TutorialManager2.processInformativeTutorial(
        step, life.guard([this, finish] { mainPlayer.betterQuestTutorial ? showQuestRange(finish) : finish(); }));
}

Group& DeckLessons::addBoard(Size size)
{
    auto& board = add<Group>(stage.centre());
    board.id = "board";
    board.add<Shape>({}, {.size = Stage::fullScreen, .fill = Color::black(0.4)}).blockTouches();
    board.add<Image>({}, {.name = "General/Lumber.png", .size = size});
    backKey.claim(board);
    stage.moveFrom(board, {.time = fadeTime, .alpha = 0});
    return board;
}

void DeckLessons::showQuestRange(Action next)
{
    const Size size{360, 64};
    Group& board = addBoard(size);
    const QuestPower& power = picker_->questPower();
    board.add<Label>({}, {.text = Language.localizedString(
                              "Quest Power Range Text", {{"minpower", power.minPower}, {"maxpower", power.maxPower}}),
                          .size = 16,
                          .maxWidth = size.width - 30,
                          .id = "questRange"});
    stage.moveFrom(board, {.time = fadeTime, .scale = 0.2, .easing = Easing::outBack});
    stage.fadeAway(board, {.time = fadeTime, .delay = readingTime, .onComplete = std::move(next)});
}

// Each number slides in from its own side.
void DeckLessons::comparePowers(Action next)
{
    constexpr double columnX = 92;
    const Size size{380, 92};
    Group& board = addBoard(size);
    const auto addPower = [&](const char* key, std::int64_t power, double x, const char* id) -> Text& {
        board.add<Label>({Language.mirrorX(x), -20}, {.text = Language[key], .size = 13, .maxWidth = 150});
        auto& label = board.add<Label>({Language.mirrorX(x), 14},
                                       {.text = Language.shortAmount(power), .size = 28, .maxWidth = 130, .id = id});
        stage.moveFrom(label, {.time = 450, .x = Language.mirrorX(2 * x), .easing = Easing::outBounce});
        return label;
    };
    const std::int64_t ours = picker_->power();
    const std::int64_t theirs = picker_->questPower().realPower;
    Text& power = addPower("Your Power", ours, -columnX, "ourPower");
    addPower("opponent Power", theirs, columnX, "theirPower");

    // The sign opens towards the greater number, on whichever side that stands.
    const double order = Language.mirrorX(double(ours - theirs));
    auto& sign = board.add<Label>({0, 14}, {.text = order > 0   ? ">"
                                                    : order < 0 ? "<"
                                                                : "=",
                                            .size = 28,
                                            .isLeftToRight = true,
                                            .id = "sign"});
    sign.alpha = 0;
    stage.moveTo(sign, {.time = fadeTime, .delay = 500, .alpha = 1});
    stage.moveTo(power, {.time = 600, .delay = 500, .scale = 1.25, .goesBack = true});
    if (ours > theirs)
        stage.after(power.life, 800, [&power] { power.color = Palette::brightGreenColor.withAlpha(1); });
    stage.fadeAway(board, {.time = fadeTime, .delay = readingTime + 500, .onComplete = std::move(next)});
}

// ---- Choosing.

bool DeckLessons::hasEnoughCards() const
{
    const auto wanted = std::min<std::size_t>(std::max(count_, 1), std::max<std::size_t>(readyCards().size(), 1));
    return picker_->chosen().size() >= wanted;
}

// Without a card to send there is nothing to teach, and the player must be free to leave.
bool DeckLessons::givesUpWithoutCards() const
{
    const bool hasNone = readyCards().empty();
    if (hasNone)
        TutorialManager2.passOverSequence();
    return hasNone;
}

void DeckLessons::pointAtFirstCard(const Action& done)
{
    if (givesUpWithoutCards())
        return;
    pickWithSpotlight(readyCards().front(), done);
}

void DeckLessons::pointAtHeroCard(const Action& done)
{
    const int hero = activeHeroCard();
    picker_->heroSlot->isVisible&& isReady(hero) ? pickWithSpotlight(hero, done) : done();
}

void DeckLessons::pickWithSpotlight(int cardId, const Action& done)
{
    if (std::ranges::count(picker_->chosen(), cardId) > 0 || picker_->hero() == cardId)
        return done();
    picker_->list->scrollTo(cardId);
    spotlight.shineOn(
        *this, [this, cardId] { return picker_->list->view(cardId); }, done);
}

void DeckLessons::cardSelectCallback(int count, const Action& done)
{
    if (givesUpWithoutCards())
        return;
    count_ = count;
    onEnoughCards_ = done;
    checkDeck();
}

void DeckLessons::didPick(int cardId)
{
    const UserCard* card = mainPlayer.card(cardId);
    const bool isHero = card && card->isPlayersHero();
    if (mode_ == firstQuest || (mode_ == thirdQuest && isHero))
        picker_->keep(cardId);
    if (const CardView* view = picker_->list->view(cardId); view && mode_ == firstQuest && !isHero)
        animateCardToSelectedCardRegion(*view);
    didChangeDeck(24, 1500);
}

void DeckLessons::didChangeDeck(int sparks, int time)
{
    if (isOn())
        for (const FigureRow* line : {&picker_->opStat, &picker_->totalPower})
            EffectsManager.sparkle(*picker_->column, time, line->bounds(), sparks / 2);
    hideSlotsOfFlyingCards();
    checkDeck();
}

void DeckLessons::checkDeck()
{
    if (!hasEnoughCards())
        return pointAtWhatIsNext();
    if (mode_ == secondQuest || mode_ == thirdQuest)
        fadeInAttackButton();
    if (onEnoughCards_)
        EffectsManager.removePoint();
    callIfSet(std::exchange(onEnoughCards_, {}));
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
    auto& card = add<CardView>(contentToLocal(view.localToContent()),
                               {.size = CardSize::small, .cardId = id, .id = "flyingCard"});
    card.ignoresTouches = true;
    card.setScale(view.contentBounds().height / card.height());
    const Point end = contentToLocal(slot.localToContent());
    stage.moveTo(card, {.time = flightTime,
                        .x = end.x,
                        .y = end.y,
                        .scale = slot.contentBounds().height / card.height(),
                        .easing = Easing::inOutQuart,
                        .onComplete = [this, &card] {
                            card.removeSelf();
                            hideSlotsOfFlyingCards();
                        }});
    flying_[id] = card;
}

void DeckLessons::hideSlotsOfFlyingCards()
{
    const std::vector<int>& chosen = picker_->chosen();
    for (int index = 0; index < std::ssize(chosen); ++index)
        picker_->slots->slot(index).alpha = flying_[chosen[index]] ? 0 : 1;
}

// ---- Attacking.

void DeckLessons::fadeInAttackButton()
{
    if (!std::exchange(picker_->button->isVisible, true))
        stage.moveFrom(*picker_->button, {.time = fadeTime, .alpha = 0});
}

void DeckLessons::showAttackButton(const Action& done)
{
    if (!picker_->hasFighters())
        return pointAtAttackButton(done);
    fadeInAttackButton();
    spotlight.shineOn(*picker_->button, done);
}

void DeckLessons::pointAtAttackButton(const Action& done)
{
    if (givesUpWithoutCards())
        return;
    fadeInAttackButton();
    onAttack_ = done;
    pointAtWhatIsNext();
}

// The player is free to choose otherwise, so there is only the finger.
void DeckLessons::pointAtWhatIsNext()
{
    if (!onAttack_ && !onEnoughCards_)
        return;
    const auto pointAt = [](const DisplayObject& object, Group& group) {
        EffectsManager.performPointing(group, group.contentToLocal(object.localToContent()));
    };
    if (hasEnoughCards())
        return pointAt(*picker_->button, *picker_->column);
    for (const int id : readyCards()) {
        if (std::ranges::count(picker_->chosen(), id) > 0)
            continue;
        picker_->list->scrollTo(id);
        return pointAt(*picker_->list->view(id), picker_->list->scroller->content);
    }
}

void DeckLessons::finishShowAttackButtonAction(const Action& send)
{
    if (onAttack_)
        EffectsManager.removePoint();
    callIfSet(std::exchange(onAttack_, {}));
    const bool isCompared = mainPlayer.betterQuestTutorial && (mode_ == firstQuest || mode_ == secondQuest);
    isCompared ? comparePowers(send) : send();
}

// ---- Waking cards. Their rest is made up, so the server lets them off for nothing.

void DeckLessons::putToRest(CardView& view)
{
    const UserCard* card = mainPlayer.card(view.cardId());
    if (!card)
        return;
    MadeUpRest& rest = rests_.try_emplace(card->id, MadeUpRest{.trueLastUse = card->lastUsageDate}).first->second;
    view.showFakeCooldownGroup(true, bool(onCooledOff_));
    view.animateCooldownLabel(!isNewTutorial() && !onCooledOff_);
    rest.since = card->lastUsageDate;
    // Some kinds never rest.
    if (!card->isUnavailable())
        view.showFakeCooldownGroup(false);
}

void DeckLessons::wakeUp()
{
    for (const auto& [id, rest] : std::exchange(rests_, {})) {
        UserCard* card = mainPlayer.card(id);
        if (!card || card->lastUsageDate != rest.since)
            continue;
        card->setLastUsageDate(rest.trueLastUse);
        if (CardView* view = picker_->list->view(id)) {
            view->showFakeCooldownGroup(false);
            view->refresh();
        }
    }
}

void DeckLessons::pointAtCooldown(const Action& done)
{
    if (mode_ != secondQuest) {
        setupForTutorialMode(secondQuest);
        picker_->offerCards();
    }
    onCooledOff_ = done;
    CardView::setCoolDownCostForTutorial(true);
    // While the mentor spoke, the cards may have had their rest.
    for (const auto& [id, rest] : std::map(rests_))
        if (CardView* view = picker_->list->view(id); view && mainPlayer.card(id)->lastUsageDate == rest.since)
            putToRest(*view);
    cooldownEvent.connect(cooling_, [this] {
        if (!isBuying_)
            pointAtNextCooldown();
    });
    pointAtNextCooldown();
}

void DeckLessons::pointAtNextCooldown()
{
    std::vector<int> resting;
    for (const auto& [id, rest] : rests_)
        if (!isReady(id))
            resting.push_back(id);
    const std::size_t wanted = std::min<std::size_t>(cooldownsToLearn, rests_.size());
    if (rests_.size() - resting.size() >= wanted)
        return finishCooldowns();

    const int next = CardUtils::sortCardKeysWithCooldown(CardUtils::sortCardKeysWithPower(resting)).front();
    picker_->list->scrollTo(next);
    picker_->list->view(next)->pointAtCooldownButton();
}

void DeckLessons::didPressCooloffButton(CardView& view)
{
    const int id = view.cardId();
    const UserCard* card = mainPlayer.card(id);
    if (!card || std::exchange(isBuying_, true))
        return;
    view.animateCooldown();
    card->cooldownCard(lesson_.guard([this, id] { didCooldownCallback(id); }),
                       lesson_.guard([this, id](const Failure& failure) { failedCooldownCallback(id, failure); }));
}

// The coins fly to the card while it still lingers.
void DeckLessons::didCooldownCallback(int cardId)
{
    isBuying_ = false;
    const std::int64_t price = std::exchange(price_, 0);
    if (fakeGold_) {
        CardView::setRemoveCooldownWithDelay(true);
        fakeGold_ = std::max<std::int64_t>(*fakeGold_ - price, 0);
        bar_->setGold(*fakeGold_, Pace::Animated);
        AudioManager.playEffect("Audio/GV-laughing.wav");
        showCoinsSpreadEffect("Effects/sendCoinsToCard.json");
    } else {
        bar_->updateGold(Pace::Animated);
    }
    if (CardView* view = picker_->list->view(cardId))
        view->stopAnimatingCooldown();
    if (onCooledOff_)
        stage.after(cooling_, fakeGold_ ? CardView::lingerTime : 0, [this] { pointAtNextCooldown(); });
}

// A refusal is for good: he can't pay for a card that truly rests. Then the others are simply woken.
void DeckLessons::failedCooldownCallback(int cardId, const Failure& failure)
{
    isBuying_ = false;
    price_ = 0;
    if (CardView* view = picker_->list->view(cardId))
        view->stopAnimatingCooldown();
    showFailure("Cooldown")(failure);
    if (onCooledOff_)
        afterOverlay(cooling_, [this, isRefused = failure.code.has_value()] {
            isRefused ? finishCooldowns() : pointAtNextCooldown();
        });
}

// The bar returns to the player's own gold.
void DeckLessons::finishCooldowns()
{
    cooling_.renew();
    spotlight.remove();
    if (std::exchange(fakeGold_, {}))
        bar_->updateGold(Pace::Animated);
    if (readyCards().empty())
        wakeUp();
    callIfSet(std::exchange(onCooledOff_, {}));
}

void DeckLessons::showCoinsSpreadEffect(const std::string& particles)
{
    if (Build::_isFillterSupport)
        ParticleDesigner::newEmitter(*this, {stage.width() - coinsMargin, TopBar::barHeight}, particles);
}
