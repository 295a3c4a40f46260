/*
 * Shows one card in a panel over the current scene, with its story and the buttons for selling,
 * enhancing and evolving it. `create` settles which state of the card to show, then lays out the
 * card, the actions and the story, in that order, because the story gets the height that the
 * actions leave. The buttons lead on to an alert or to another scene, and pass along the card or
 * its id. Lessons can point at the two action buttons, and the scene that follows is then told
 * that it is part of a lesson.
 */
#include "features/cards/CardOverlay.h"

#include "base/Strings.h"
#include "core/BackKey.h"
#include "core/Checks.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/cards/CardView.h"
#include "features/cards/CardsScreen.h"
#include "features/navigation/CardScenes.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/CardUtils.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Exhibits.h"
#include "ui/Label.h"
#include "ui/Panel.h"
#include "ui/ParentStandardBaseOverlayClass.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr Size panelSize{350, 295};
constexpr Size cardRoom{179, 246};
constexpr double newArtHeight = 200;
constexpr double gap = 8;
constexpr double buttonHeight = 30;
constexpr double buttonPitch = 34;
constexpr int fadeTime = 150;

void sell(int cardId)
{
    // Looked up again by id, for the alert has been open in the meantime. If the card is gone,
    // nothing is sold.
    const UserCard* card = mainPlayer.card(cardId);
    if (!card)
        return;
    // The callback owns the hold on the activity indicator, so the hold lasts as long as the
    // callback does.
    const auto didSell = [busy = activityIndicator.hold(Language["Auction"])] { CardsScreen::refreshIfLoaded(); };
    card->auctionCard(didSell, showFailureOrOfferReload("Error"));
}

// The alert takes the place of the card's overlay, which comes back unless the card is sold.
void askToSell(const UserCard& card)
{
    // Keeps its own copy of the card, since `card` refers to a field of the overlay that the alert
    // replaces.
    const Action comeBack = [card] { scenes.showOverlay(CardOverlayParams{.card = card}); };
    // In the middle of a sentence.
    const std::string price = Language.amount(card.auctionPriceForCard()) + " " + lowerCase(Language["Gold coins"]);
    showSimpleDialog({.title = "Auction",
                      .text = Language.localizedString("Card auction alert", {{"price", price}}),
                      .buttonText = "Auction",
                      .action = [id = card.id] { sell(id); },
                      .buttonText2 = "Cancel",
                      .action2 = comeBack,
                      .onBack = comeBack});
}

// One card, large, with its story and with what the player may do to it.
class CardOverlayClass final : public ParentStandardBaseOverlayClass {
    void create(const SceneParams& params) override
    {
        ParentStandardBaseOverlayClass::create(params);
        tutorialHosts.host(*this);
        // Offered before the buttons exist. The fields are passed by reference and looked at when
        // a lesson asks for them.
        offerPointing("pointAtEnhance", enhanceButton_);
        offerPointing("pointAtEvolve", evolveButton_);
        const auto [card, noButtons] = params.as<CardOverlayParams>();
        // Without a card the overlay takes itself down again, and nothing below may run, for
        // `*card` would have no value.
        if (!checkValidityAssert(card, "A card needs to be provided in the params field.", "CardOverlay"))
            return scenes.hideOverlay();
        // A notification may be opened long after it came, and its card be gone or changed.
        const UserCard* owned = noButtons ? nullptr : mainPlayer.card(card->id);
        // The player's present card wins over the one in the params. With `noButtons`, or if he no
        // longer has it, the card is shown as it was passed, and there are no actions.
        card_ = owned ? *owned : *card;

        mask->onTap = closer();
        backKey.claim(*this, "hideOverlay");
        panel_ = contentGroup->add<Panel>({}, {.size = panelSize, .title = Language["Card Details"]});
        const Rect body = panel_->body();
        addCornerButton(-1, "BattleItems/close.png", "close", closer());
        contentGroup->add<CardView>({Language.mirrorX(body.left() + cardRoom.width / 2), body.centre().y},
                                    {.size = CardSize::big,
                                     .cardId = owned ? owned->id : 0,
                                     .card = card_,
                                     .cardHeight = CardView::showNewSeriesOfCards() ? newArtHeight : cardRoom.height,
                                     .shortPower = false,
                                     .id = "cardUI"});

        // The card's room and the gap take 179 + 8 = 187 of the body's width, and the column gets
        // the rest. It is worked out from left to right and then mirrored for languages that run
        // the other way.
        column_ = Language.mirrored(
            {body.left() + cardRoom.width + gap, body.top(), body.width - cardRoom.width - gap, body.height});
        // Has to come before the story, whose `maxHeight` is read from what is left of the column.
        // Two buttons, for example, take 68 from it.
        if (owned)
            addActions();
        auto& story =
            contentGroup->add<Text>({column_.centre().x, column_.top() + 2}, {.text = card_.base().description,
                                                                              .size = 13,
                                                                              .color = Palette::darkBlueColor,
                                                                              .width = column_.width - 4,
                                                                              .align = Language.languageAlignment(),
                                                                              .maxHeight = column_.height - gap,
                                                                              .anchor = Anchor::top,
                                                                              .id = "description"});
        exhibits.add(story);
    }

    // The column is filled from below.
    void addActions()
    {
        const BaseCard& kind = card_.base();
        // Heroes and cards with a veteran level get no sell button. It sits on the panel's corner
        // and so takes no place in the column.
        if (mainPlayer.level >= Constants.UnlockLevel_Auction && kind.veteran_level == 0 && !card_.isPlayersHero())
            addCornerButton(1, "Auction/Sell-button.png", "sell", [this] { askToSell(card_); });
        // A card at work in a building can be neither enhanced nor evolved, but the sell button
        // above doesn't depend on that.
        if (mainPlayer.level < Constants.UnlockLevel_Enhance || card_.cardUsedForBuilding)
            return;

        // Evolving needs a tribe as well as the level. A hero must have a next card to turn into,
        // any other card a free twin. If that is all that is missing, neither a button nor a
        // notice appears, and `evolveButton_` stays empty.
        if (mainPlayer.tribe && mainPlayer.level >= Constants.UnlockLevel_Tribe) {
            if (!kind.cardIsEvolvable())
                addNotice("Max Rarity");
            else if (card_.isPlayersHero() ? UserCard::getNextCardForbaseId(kind.id) != nullptr
                                           : CardUtils::freeTwinOf(card_).has_value())
                evolveButton_ = addButton("Evolve", [this] { evolve(); });
        }
        // Measured without boosts, so a card that passes the limit only by a boost can still be
        // enhanced.
        if (card_.unboostedPower() < kind.powerLimit)
            enhanceButton_ = addButton("Enhance", [this] { enhance(); });
        else
            addNotice("Max Power Reached");
    }

    // On the panel's top left corner for a `side` of -1, on its top right for 1.
    void addCornerButton(int side, const char* imageName, const char* id, Action onRelease)
    {
        contentGroup->add<ZNButtonView>(
            panel_->corner(side),
            {.imageName = imageName, .size = Panel::cornerButtonSize, .onRelease = onRelease, .id = id});
    }

    ZNButtonView& addButton(const char* key, Action onRelease)
    {
        // The key serves as the id too, which keeps the id the same in all languages while the
        // label is translated.
        return contentGroup->add<ZNButtonView>(takeButtonPlace(), {.imageName = "CardScene/button.png",
                                                                   .size = {column_.width, buttonHeight},
                                                                   .label = Language[key],
                                                                   .onRelease = onRelease,
                                                                   .id = key});
    }

    // Stands where a button would.
    void addNotice(const char* key)
    {
        const Point place = takeButtonPlace();
        contentGroup->add<Image>(place,
                                 {.name = "CardScene/maxRarityFrame.png", .size = {column_.width, buttonHeight}});
        contentGroup->add<Label>(place,
                                 {.text = Language[key], .size = 11, .maxWidth = column_.width - 2 * gap, .id = key});
    }

    // Hands out places from the foot of the column upwards and shortens the column by each. In one
    // 200 high, the first button's middle is 15 above the bottom and 166 remain; the next stands
    // 34 higher, which leaves 4 between the two.
    Point takeButtonPlace()
    {
        const Point place{column_.centre().x, column_.bottom() - buttonHeight / 2};
        column_.height -= buttonPitch;
        return place;
    }

    void enhance() const
    {
        // Filled in before the question is asked and copied into `go`, so the answer doesn't
        // depend on what is showing by then.
        const EnhanceParams params{
            .enhanceCard = card_.id, .previousScene = scenes.currentPath(), .isTutorial = isTutorial_};
        const Action go = [params] { scenes.gotoScene(params); };
        // The question comes up just for a hero that is opened from the hero scene. From
        // elsewhere, and for other cards, the button leads straight on.
        if (card_.isPlayersHero() && scenes.currentPath() == HeroParams::scenePath)
            showSimpleDialog({.title = "Active Hero",
                              .text = "Are you sure this is your active hero?",
                              .action = go,
                              .buttonText2 = "Cancel"});
        else
            go();
    }

    void evolve() const
    {
        if (card_.isPlayersHero())
            scenes.gotoScene(HeroEvolveParams{.evolveCard = card_.id, .previousScene = scenes.currentPath()});
        else
            scenes.gotoScene(
                EvolveParams{.evolveCard = card_.id, .previousScene = scenes.currentPath(), .isTutorial = isTutorial_});
    }

    // The screen that the button leads to goes on with the lesson.
    void offerPointing(const char* key, const Ref<ZNButtonView>& button)
    {
        // `button` refers to a field of this overlay, not to a local, so it is still good when the
        // lesson calls.
        tutorialHosts.offer(*this, key, [this, &button](const TutorialStep&, Action done) {
            // The card may not allow this action. The lesson's sequence is then passed over
            // instead of waiting for a button that isn't there.
            if (!button)
                return TutorialManager2.passOverSequence();
            // Stays set while the overlay lives, and goes into the params of `enhance` and, except
            // for heroes, of `evolve`.
            isTutorial_ = true;
            spotlight.shineOn(*button, std::move(done));
        });
    }

    void close() override
    {
        hideWithAnimation();
        if (!card_.isPlayersHero())
            CardsScreen::refreshIfLoaded();
    }

    // The card as settled in `create`; the actions and `close` go by this copy.
    UserCard card_;
    // What is still free beside the card.
    Rect column_;
    // Made in `create` before the corner buttons, which take their positions from it.
    Ref<Panel> panel_;
    // This and the next are empty unless `addActions` has made the button.
    Ref<ZNButtonView> enhanceButton_;
    Ref<ZNButtonView> evolveButton_;
    // A lesson waits for the press of one of them.
    bool isTutorial_ = false;
};

} // namespace

void showCardOverlay(const CardOverlayParams& params)
{
    scenes.showOverlay(params, {.fadeTime = fadeTime});
}

std::unique_ptr<Scene> makeCardOverlay()
{
    return std::make_unique<CardOverlayClass>();
}

// The card that leads the list.
SceneParams sampleCardOverlay()
{
    // If the player has no cards the params stay empty, and `create` hides the overlay.
    const auto ids = CardUtils::sortCardsWithPower(mainPlayer.cards);
    return CardOverlayParams{.card = ids.empty() ? std::nullopt : std::optional(*mainPlayer.card(ids.front()))};
}
