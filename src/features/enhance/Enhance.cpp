/*
 * Raises one card's power, either by giving up other cards and gold or by spending nectar. Taps in
 * the list keep chosen_ up to date, and the figures, the notice and the button's state are worked
 * out from it afresh. A press goes through its checks and perhaps a question to the request, whose
 * success opens the animation with copies of the cards. Beside this, showcase_ tells where the
 * tutorial's finger points, and onEnhanced_ keeps a tutorial step waiting until the card is
 * enhanced or the screen is hidden.
 */
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/cards/CardLessons.h"
#include "features/enhance/AnimationScenes.h"
#include "features/enhance/CardsTabelView.h"
#include "features/enhance/ImprovementScreen.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/CurrencyCheck.h"
#include "features/tutorial/RetiredLessons.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Card.h"
#include "model/CardUtils.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "rules/Amounts.h"
#include "rules/CardPowers.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/EffectsManager.h"

namespace {

constexpr int helpId = 22;
constexpr double gap = 6;
constexpr double rowGap = 4.5;
constexpr double widestColumn = 160;
constexpr double noticeHeight = 20;
constexpr double boxHeight = 46;
constexpr double buttonHeight = 32;

// The crystal cards of level 7 and the monsters of level 5. The player is asked before he gives one up.
constexpr int valuableCrystals[] = {386, 393, 400, 407, 414};
constexpr int valuableMonsters[] = {340, 341, 342, 343, 344};

// The text key of the most precious kind among these cards. Null if none of them is worth a question.
const char* valuableKindAmong(const std::vector<UserCard>& cards)
{
    // A hero is just noted and the search goes on, as a crystal or monster further on outranks
    // him: a hero followed by card 386 gives "Sacrificed Crystal". Between a crystal and a monster
    // the one that comes first decides.
    const char* kind = nullptr;
    for (const UserCard& card : cards) {
        if (std::ranges::count(valuableCrystals, card.baseId) > 0)
            return "Sacrificed Crystal";
        if (std::ranges::count(valuableMonsters, card.baseId) > 0)
            return "Sacrificed Monster";
        if (card.base().isHero)
            kind = "Hero";
    }
    return kind;
}

bool takesNectar(const UserCard& card)
{
    // Heroes and monsters qualify, once their power is above a share of their limit. Were the
    // modifier 0.5 and the limit 1000, a power of 500 would not do, but 501 would.
    const BaseCard& kind = card.base();
    return (kind.isHero || Card.catalogue().categoryOf(kind) == FruitCategory::Monster) &&
           double(card.power) > Constants.Card_EnhanceWithNectarModifier * double(kind.powerLimit);
}

// Raises a card's power, for other cards and gold or for nectar: first the sacrifices, then the card in the middle, and
// last what it comes to.
class Enhance final : public ImprovementScreen {
    // Builds the frame that stays the same for all cards. What depends on the card or the choice
    // is filled in by showCard and showFigures.
    void create(const SceneParams&) override
    {
        const Rect room = addNavigationBar({.title = Language["Enhance"], .helpId = helpId});
        addChatButton([this] { return !isTutorial(); });
        tutorialHosts.host(*this);
        didShow.connect(life, [] { TutorialManager::checkForTutorial("Enhance"); });
        tutorialHosts.offer(*this, "pointAtCard",
                            [this](const TutorialStep&, Action done) { pointAtCard(std::move(done)); });

        const double tableEnd = room.left() + CardsTabelView::rowWidth;
        // The list calls the selection handlers before the press handler, so chosen_ already holds
        // the tap's outcome when didPressRow shows the figures.
        table_ = content->add<CardsTabelView>({Language.mirrorX((room.left() + tableEnd) / 2), 0},
                                              {.height = room.height,
                                               .endMargin = chatButtonRoom,
                                               .didSelectedRow = [this](int id) { chosen_.insert(id); },
                                               .didDeselectedRow = [this](int id) { chosen_.erase(id); },
                                               .didPressRowWithCardId = [this](int) { didPressRow(); }});
        content->add<Shape>({Language.mirrorX(tableEnd), 0},
                            {.size = {3, room.height}, .fill = Palette::greenColorSceneBorder});

        // Right to left, the chat button's corner is where the column ends.
        const double end = room.right() - (Language.isLanguageRightToLeft() ? chatButtonRoom : 0);
        // The column gives way on a narrow screen so that the three gaps, before the card, after
        // it and at the end, keep at least 6. With 200 left beside the card it is 160 wide and the
        // gaps are 13.3; with 150 left it shrinks to 132 and the gaps to 6.
        const double width = std::min(widestColumn, end - tableEnd - cardSize.width - 3 * gap);
        const double space = (end - tableEnd - cardSize.width - width) / 3;
        cardPlace_ = content->add<Group>({Language.mirrorX(tableEnd + space + cardSize.width / 2), 0});
        addColumn(Rect::around({Language.mirrorX(end - space - width / 2), 0}, {width, cardSize.height}));
    }

    void addColumn(Rect free)
    {
        // Cuts the next row off the top of the free room and moves the top down past it, so the
        // order of the calls is the order on the screen. After the notice of 20 the next box
        // starts 24.5 lower. It holds free by reference, which lets the extra step further down
        // set the buttons apart from the figures.
        const auto take = [&free](double height) {
            const Rect row{free.x, free.y, free.width, height};
            free.y += height + rowGap;
            return row;
        };
        maxPowerReached_ = content->add<Text>(take(noticeHeight).centre(), {.text = Language["Max Power Reached"],
                                                                            .size = 13,
                                                                            .font = Font::Title,
                                                                            .color = Palette::sharpRedColor,
                                                                            .maxWidth = free.width,
                                                                            .id = "maxPowerReached"});
        cardsUsed_ = addFigure(take(boxHeight), "Cards Used", "cardsUsed");
        powerIncrease_ = addFigure(take(boxHeight), "Power Increase", "powerIncrease");
        cost_ = addFigure(take(boxHeight), "Cost", "cost", Theme::goldIconImage);
        free.y += rowGap;
        enhanceButton_ = addButton(take(buttonHeight), "Enhance", "enhanceButton", [this] { didPressEnhance(); });
        nectarButton_ =
            addButton(take(buttonHeight), "Enhance With Nectar", "nectarButton", [this] { didPressNectar(); });
    }

    ZNNumberLabelView& addFigure(const Rect& box, const char* title, const char* id, const char* icon = "")
    {
        content->add<Shape>(box.centre(), {.size = box.size(), .radius = 8, .fill = Palette::lightBlueColor});
        content->add<Text>(
            box.centre() - Point{0, 12},
            {.text = Language[title], .size = 11, .color = Palette::darkBlueColor, .maxWidth = box.width - 2 * gap});
        return content->add<ZNNumberLabelView>(
            box.centre() + Point{0, 9},
            {.fontSize = 18, .labelColor = Palette::darkBlueColor, .image = icon, .id = id});
    }

    ZNButtonView& addButton(const Rect& box, const char* label, const char* id, Action onRelease)
    {
        return content->add<ZNButtonView>(box.centre(), {.imageName = "CardScene/button.png",
                                                         .size = box.size(),
                                                         .label = Language[label],
                                                         .fontSize = 14,
                                                         .onRelease = onRelease,
                                                         .id = id});
    }

    Visit readVisit(const SceneParams& params) const override
    {
        const auto visit = params.as<EnhanceParams>();
        return {visit.enhanceCard, visit.previousScene, visit.isTutorial};
    }

    void showCard(bool isNewVisit) override
    {
        // The big card is built anew at each showing, as its power may have changed since the
        // last.
        cardPlace_->removeChildren();
        cardPlace_->add<CardView>({}, bigCard(card().id));
        nectarButton_->isVisible = takesNectar(card());

        auto others = CardUtils::freeCards(mainPlayer.cards);
        std::erase(others, card().id);
        // If the player comes back to the same list, his marks and the scroll position stay. It is
        // reloaded for a new visit, or when a card came, went or changed its place in the order.
        // Both sides have been through the same sorting, which is what makes them comparable.
        if (isNewVisit || CardsTabelView::sortCardsWithPower(others) != table_->sortedCardKeys()) {
            // Reloading drops the list's marks without calling the handlers, so chosen_ has to be
            // emptied along with it, or the figures would count cards that no longer look marked.
            chosen_.clear();
            table_->reloadTabelWithNewContent(others);
        }
        showFigures();
    }

    void hide(Phase phase) override
    {
        if (phase != Phase::Will)
            return;
        // Takes the finger away without moving the tutorial on, unlike endShowcase: the player
        // left without pressing the button.
        if (std::exchange(showcase_, Showcase::off) != Showcase::off)
            EffectsManager.removePoint();
        // A step still waiting is dropped here, so a later enhancement cannot complete it.
        onEnhanced_ = {};
    }

    // ---- Choosing.

    std::vector<int> chosenIds() const { return {chosen_.begin(), chosen_.end()}; }
    // Asked of the card each time rather than stored, so it cannot lag behind chosen_.
    std::int64_t powerIncrease() { return card().enhancementPowerWithCards(chosenIds()); }
    std::int64_t cost() { return wholeAmount(card().enhancementCostWithCards(chosenIds())); }
    // Reaching the limit exactly is allowed. With a limit of 1000 and an unboosted power of 900,
    // an increase of 100 passes and one of 101 does not.
    bool passesLimit() { return card().unboostedPower() + powerIncrease() > card().base().powerLimit; }

    void showFigures()
    {
        cardsUsed_->setValue(std::ssize(chosen_), Pace::AtOnce);
        powerIncrease_->setValue(powerIncrease(), Pace::AtOnce);
        cost_->setValue(cost(), Pace::AtOnce);
        maxPowerReached_->isVisible = passesLimit();
        setButtonEnabled(*enhanceButton_, !chosen_.empty() && !passesLimit());
    }

    void didPressRow()
    {
        // The first tap while the finger points at the cards sends it on to the button. Later taps
        // find another state and just refresh the figures.
        showFigures();
        if (showcase_ == Showcase::atCard)
            showcaseButton();
    }

    // ---- Enhancing.

    void didPressEnhance()
    {
        endShowcase();
        allowLeaving();
        // Copies, because the animation shows these cards after they are used up. Going through
        // the free cards means that each id looked up belongs to a card the player has; the result
        // can be empty even though chosen_ is not.
        std::vector<UserCard> sacrifices;
        for (const int id : CardUtils::freeCards(mainPlayer.cards))
            if (chosen_.contains(id))
                sacrifices.push_back(*mainPlayer.card(id));
        if (sacrifices.empty())
            return showSimpleDialog("Enhance", "Select at least one sacrifice");
        // The price and the remaining deck are checked before the question, so the player is not
        // asked to confirm what would then be refused.
        if (!checkPlayerCurrency(cost()))
            return;
        if (!CardUtils::leavesADeck(chosen_))
            return showSimpleDialog(
                "Enhance", "You've selected too many cards and you won't be able to go to battles and quests!");

        // Holds the copies by value, since the answer to the question comes after this method has
        // returned.
        const auto send = [this, sacrifices] { enhanceWithCards(sacrifices); };
        if (const char* kind = valuableKindAmong(sacrifices))
            confirm("You are about to sacrifice veteran card. Are you sure?", {{"TypeOfCard", Language[kind]}}, send);
        else
            send();
    }

    void enhanceWithCards(const std::vector<UserCard>& sacrifices)
    {
        // The success handler is made before the request starts, and so it notes the power from
        // before the enhancement.
        card().enhanceWithCards(chosenIds(), waitAndAnimate(sacrifices), tellOfFailure("Card Enhance"));
    }

    void didPressNectar()
    {
        const std::int64_t price = card().getEnhancementCostWithNectar();
        if (!checkPlayerCurrency(price, true))
            return;
        // The empty list tells the animation that it was nectar. The handlers are made inside the
        // action, so the waiting starts with the player's consent and not with the question.
        confirm("You are about to spend Nectar. Are You Sure?",
                {{"cardname", card().base().name}, {"nectar", Language.amount(price)}},
                [this] { card().enhanceWithNectar(waitAndAnimate({}), showFailureOrOfferReload("Card Enhance")); });
    }

    void confirm(const char* question, const std::vector<Placeholder>& arguments, Action send)
    {
        showSimpleDialog({.title = "Alert",
                          .text = Language.localizedString(question, arguments),
                          .action = shown.guard(send),
                          .buttonText2 = "Cancel"});
    }

    // What a request's success leads to. The player waits for as long as it is kept.
    Action waitAndAnimate(std::vector<UserCard> sacrifices)
    {
        const auto busy = activityIndicator.hold(Language["Enhancing Card"]);
        // The handler carries the busy hold with it, so the indicator goes when the handler is let
        // go. The old power is read now, because by the time of success card() has the new one.
        return shown.guard([this, busy, sacrifices, originalPower = card().power] {
            endLesson();
            // Taken out before it is called, so it runs once at most. It has to come before the
            // change of scene, since hiding this screen empties onEnhanced_.
            callIfSet(std::exchange(onEnhanced_, {}));
            scenes.gotoScene(EnhanceAnimationParams{card(), originalPower, sacrifices});
        });
    }

    // ---- The tutorial.

    enum class Showcase { off, atCard, atButton };

    void startTutorialSequence(const std::string& state) override
    {
        if (state == RetiredLessons::showcaseEnhance)
            showcaseCard();
    }

    void showcaseCard()
    {
        EffectsManager.pointAt(*this, {Language.adjustX(30), 60});
        showcase_ = Showcase::atCard;
    }

    void showcaseButton()
    {
        // The second stage of the showcase: the finger at the cards is removed before a new one is
        // set at the button, with sparkles over the area that spans the increase and the cost.
        showcase_ = Showcase::atButton;
        EffectsManager.removePoint();
        EffectsManager.sparkle(*content, 2000, powerIncrease_->bounds().joined(cost_->bounds()), 20);
        EffectsManager.pointAtObjectInView(*enhanceButton_, *this);
    }

    void endShowcase()
    {
        // Without a showcase this does nothing, and the exchange ends a running one, so a second
        // press does not move the tutorial on again.
        if (std::exchange(showcase_, Showcase::off) == Showcase::off)
            return;
        EffectsManager.removePoint();
        TutorialManager::moveOnTo(RetiredLessons::goBackHome);
    }

    // The step is over once the card has been enhanced. Without the better lesson only the finger shows the way, and
    // the player may choose another.
    void pointAtCard(Action done)
    {
        // If there is no card to give up, the step could not be completed, so the sequence is
        // passed over and done is not kept.
        const auto sacrifice = CardLessons::sacrificeFor(card());
        if (!sacrifice)
            return TutorialManager2.passOverSequence();
        onEnhanced_ = std::move(done);
        if (!mainPlayer.improveEnhanceTutorial)
            return showcaseCard();
        // A function rather than a pointer, for the list may build its rows anew while it scrolls.
        // Each call finds the row again and scrolls to it if need be. Once the row's turn is over,
        // the light goes to the button.
        const auto row = [this, sacrifice] { return table_->bringIntoSight(*sacrifice); };
        spotlight.shineOn(*this, row, [this] { spotlight.shineOn(*enhanceButton_, [] {}); });
    }

    // The ids marked in the list, kept in step by its two selection handlers and by showCard.
    std::set<int> chosen_;
    Showcase showcase_ = Showcase::off;
    // Of the tutorial's step.
    Action onEnhanced_;

    Ref<CardsTabelView> table_;
    Ref<Group> cardPlace_;
    Ref<Text> maxPowerReached_;
    Ref<ZNNumberLabelView> cardsUsed_;
    Ref<ZNNumberLabelView> powerIncrease_;
    Ref<ZNNumberLabelView> cost_;
    Ref<ZNButtonView> enhanceButton_;
    Ref<ZNButtonView> nectarButton_;
};

} // namespace

std::unique_ptr<Scene> makeEnhance()
{
    return std::make_unique<Enhance>();
}

// The card that leads the player's list.
SceneParams sampleEnhance()
{
    // A player without cards gets the id 0.
    const auto ids = CardUtils::sortCardsWithPower(mainPlayer.cards);
    return EnhanceParams{.enhanceCard = ids.empty() ? 0 : ids.front()};
}
