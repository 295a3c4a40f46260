/*
 * Lets the player put potion into a hero and then evolve it. showCard lays the views out afresh
 * from the player's data, with the potion buttons and the evolve button sharing one place. Both
 * ways of adding potion end in addPotion, whose success callback moves the bar and, when the hero
 * is full, calls offerEvolution to swap the buttons. The evolve button sends the request and goes
 * on to the animation with the card before and after.
 */
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/cards/AttributeRow.h"
#include "features/enhance/AnimationScenes.h"
#include "features/enhance/ImprovementScreen.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/CurrencyCheck.h"
#include "features/navigation/HomeScenes.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "rules/CardPrices.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/ZNMultilineButtonView.h"
#include "ui/ZNProgressBarView.h"

namespace {

constexpr int helpId = 39;
constexpr double gap = 6;
constexpr double padding = 12;
constexpr double rowHeight = 30;
constexpr char potionIcon[] = "Potion/potionLogo.png";

// Fills a hero with potion, and evolves it once it is full: first the card, beside it what the next level brings, and
// beneath that the potion.
class HeroEvolveScene final : public ImprovementScreen {
    void create(const SceneParams&) override
    {
        const Rect panel = addNavigationBar({.title = Language["Evolve"], .helpId = helpId});
        // Centred on the origin with a gap on either side: a panel 480 wide gives a room from -234
        // to 234, and from -125 to 125 in height.
        room_ = Rect::around({}, {panel.width - 2 * gap, cardSize.height});
    }

    Visit readVisit(const SceneParams& params) const override
    {
        const auto visit = params.as<HeroEvolveParams>();
        return {visit.evolveCard, visit.previousScene};
    }

    void showCard(bool) override
    {
        setupTargetCardView();

        // As if the language began on the left; each part is mirrored as a whole.
        const double left = room_.left() + cardSize.width + gap;
        // In a room 468 wide, left is -234 + 178 + 6 = -50, so the row takes the bottom 30 from
        // there to 234, and the box above it is 214 high.
        const Rect row = Rect::spanning({left, room_.bottom() - rowHeight}, {room_.right(), room_.bottom()});
        // At the last level there is no next card and the box is left out, while the bar and the
        // buttons are still set up.
        if (const BaseCard* next = UserCard::getNextCardForbaseId(card().baseId))
            setupInformationSection(
                Language.mirrored(Rect::spanning({left, room_.top()}, {row.right(), row.top() - gap})), *next);

        const Rect bar{row.x, row.y, 0.44 * row.width, row.height};
        const Rect buttons =
            Language.mirrored(Rect::spanning({bar.right() + gap / 2, row.top()}, {row.right(), row.bottom()}));
        setupLevelProgressBar(Language.mirrored(bar));
        setupPotionButtons(buttons);
        setupEvolveButton(buttons);
    }

    void hide(Phase phase) override
    {
        // showCard adds its views again at the next showing, so the old ones have to go or they
        // would pile up. Waiting for Did keeps them in place until the screen has gone.
        if (phase == Phase::Did)
            content->removeChildren();
    }

    void setupTargetCardView()
    {
        auto options = bigCard(card().id);
        options.hideHeroItems = true;
        content->add<CardView>({Language.mirrorX(room_.left() + cardSize.width / 2), 0}, options);
    }

    int potion()
    {
        // Looked up afresh at each call, so that it follows a request that has added potion. A
        // hero without a row counts as having none.
        const Hero* hero = findRow(mainPlayer.heroSet, card().baseId);
        return hero ? hero->potion : 0;
    }

    int potionLimit() { return card().base().potion_limit; }
    bool isReady() { return potion() >= potionLimit(); }
    std::string potionText() { return concat(Language.amount(potion()), '/', Language.amount(potionLimit())); }

    // ---- What the next level brings.

    void setupInformationSection(const Rect& box, const BaseCard& next)
    {
        content->add<Shape>(box.centre(), {.size = box.grown(-1).size(),
                                           .radius = 10,
                                           .fill = Palette::lightBlueColor,
                                           .stroke = Theme::heroSceneBackgroundBoxColor,
                                           .strokeWidth = 2});
        // y is the middle of a line, measured from the top of the box. The lines below reach from
        // 12 to 56, 72 to 92, 98 to 146 and 156 to 204, which fits the box's 214. A change to one
        // of them has to keep clear of its neighbours.
        const auto line = [&box](double y, double height) {
            return Rect::around({box.centre().x, box.top() + y}, {box.width - 2 * padding, height});
        };
        addPowerLine(line(34, 44));

        addCaption(line(82, 20), "Heroes Attributes");
        const Rect attributes = line(122, 48);
        addPlate(attributes);
        content->add<AttributeRow>(attributes.centre(), {.values = AttributeRow::of(card().base()),
                                                         .gains = AttributeRow::between(card().base(), next),
                                                         .size = attributes.grown(-gap).size(),
                                                         .iconSize = 24,
                                                         .fontSize = 16});

        const Rect note = line(180, 48);
        content->add<Text>(note.centre(), {.text = Language["Hero Evolve Additional Desc"],
                                           .size = 12,
                                           .color = Palette::darkBlueColor,
                                           .width = note.width,
                                           .maxHeight = note.height});
    }

    // Shows the present power with the gain after it. The numbers are first laid out from left to
    // right in a group, since the group can be moved to its place only when their widths are
    // known.
    void addPowerLine(const Rect& line)
    {
        // A boost that runs raises the new power as it does the present one.
        UserCard evolved = card();
        // evolved is a copy, so the player's card keeps its power. The gain is the difference
        // between the two: 1000 now and 1250 then make 250.
        evolved.setPower(card().evolutionPowerWithCard());

        addPlate(line);
        const Rect inside = line.grown(-padding);
        addCaption(inside, "Power");
        // To the right in every language, so that the plus stands between the two.
        auto& sum = content->add<Group>(Language.trailingEdge(inside));
        const auto addNumber = [&](double x, std::string text, Color color, const char* id) {
            const auto& number = sum.add<Text>({x, 0}, {.text = std::move(text),
                                                        .size = 20,
                                                        .font = Font::Title,
                                                        .color = color,
                                                        .maxWidth = inside.width / 3,
                                                        .isLeftToRight = true,
                                                        .anchor = Anchor::left,
                                                        .id = id});
            return x + number.width();
        };
        const double middle = addNumber(0, Language.mediumAmount(card().power), Palette::darkBlueColor, "cardPower");
        const double end = addNumber(middle + 5, "+" + Language.mediumAmount(evolved.power - card().power),
                                     Theme::gainedAttributeColor, "cardPowerGain");
        // The group starts at the trailing edge. In a left-to-right language that is the right
        // end, so it moves back by its whole width: numbers 50 and 40 wide end at 95, with the
        // space of 5 between them. In a right-to-left language it is the left end, and the numbers
        // already run inwards.
        if (!Language.isLanguageRightToLeft())
            sum.x -= end;
    }

    void addPlate(const Rect& box) { content->add<Shape>(box.centre(), {.size = box.size(), .radius = 8}); }

    void addCaption(const Rect& line, const char* key)
    {
        content->add<Text>(Language.leadingEdge(line), {.text = Language[key] + ":",
                                                        .size = 15,
                                                        .font = Font::Title,
                                                        .color = Palette::darkBlueColor,
                                                        .anchor = Language.leadingAnchor()});
    }

    // ---- The potion.

    void setupLevelProgressBar(const Rect& box)
    {
        levelProgressBar_ = content->add<ZNProgressBarView>(box.centre(), {.size = box.size(),
                                                                           .initialValue = double(potion()),
                                                                           .maxValue = double(potionLimit()),
                                                                           .label = potionText(),
                                                                           .initialBarColor = Theme::potionBarColor,
                                                                           .id = "potionBar"});
    }

    void setupPotionButtons(const Rect& room)
    {
        const Size size{(room.width - gap / 2) / 2, room.height};
        // Half the distance between the two centres. A room 156 wide gives buttons of 76.5 and an
        // offset of 39.75, which leaves half a gap between them. Mirroring turns the sign, so the
        // add button comes first in either direction of reading.
        const Point offset{Language.mirrorX(room.width - size.width) / 2, 0};
        addPotionButton_ = content->add<ZNMultilineButtonView>(
            room.centre() - offset,
            {.button = {.size = size, .onRelease = [this] { didPressAddPotionButton(); }, .id = "addPotionButton"},
             .subText = Constants.Potion_Capacity,
             .subImage = potionIcon});
        fillOutPotionButton_ =
            content->add<ZNButtonView>(room.centre() + offset, {.size = size,
                                                                .label = Language["Fill Out"],
                                                                .labelOffset = {6, 0},
                                                                .textMargin = 10,
                                                                .onRelease = [this] { didPressFillOutPotionButton(); },
                                                                .id = "fillOutButton"});
        // Placed from the label's measured edge, so that the icon stands next to the words however
        // long the translation is.
        fillOutPotionButton_->add<Image>({fillOutPotionButton_->label->bounds().left() - 7, -1.5},
                                         {.name = potionIcon, .size = {0, 17}});
        addPotionButton_->isVisible = fillOutPotionButton_->isVisible = !isReady();
    }

    void setupEvolveButton(const Rect& room)
    {
        evolveButton_ = content->add<ZNButtonView>(room.centre(), {.size = room.size(),
                                                                   .label = Language["Evolve"],
                                                                   .fontSize = 14,
                                                                   .onRelease = [this] { didPressEvolveButton(); },
                                                                   .id = "evolveButton"});
        // Made even when the hero isn't full, and transparent until then, so that offerEvolution
        // has a button to fade in.
        evolveButton_->alpha = isReady() ? 1 : 0;
    }

    void didPressAddPotionButton()
    {
        if (mainPlayer.potionAmount >= Constants.Potion_Capacity)
            return addPotion(Constants.Potion_Capacity);
        const LaborParams lab{.selectedTab = LaborParams::labTab, .previousScene = path(), .evolveCard = card().id};
        ask("Potion", "Not Enough Potion", [lab] { scenes.gotoScene(lab); });
    }

    void didPressFillOutPotionButton()
    {
        // The price is for what is still missing: a hero with 320 of 500 pays for 180. The
        // question is asked only if the check of the player's money passes.
        const std::int64_t price = CardPrices::potionInNectar(Constants, potionLimit() - potion());
        if (checkPlayerCurrency(price, true))
            ask("Instant Filling Out",
                Language.localizedString("Instant Filling Out Message", {{"nectar", Language.amount(price)}}),
                [this] { addPotion({}); });
    }

    void ask(std::string title, std::string text, Action onYes)
    {
        // The guard ties the answer to this showing, so that a late Yes does nothing once the
        // screen has gone.
        showSimpleDialog(
            {.title = title, .text = text, .buttonText = "Yes", .action = shown.guard(onYes), .buttonText2 = "No"});
    }

    void addPotion(std::optional<int> amount)
    {
        // The callback holds the activity indicator, which therefore stays busy for as long as the
        // request keeps the callback.
        const auto show = [this, busy = activityIndicator.hold()] { addPotionSuccessCallback(); };
        card().addPotionToCard(amount, shown.guard(show), showFailureOrOfferReload("Potion"));
    }

    void addPotionSuccessCallback()
    {
        // Switched off at once when the hero is full: the bar still takes 900 to get there, and
        // another press meanwhile would ask for potion that isn't needed.
        addPotionButton_->setEnabled(!isReady());
        fillOutPotionButton_->setEnabled(!isReady());
        levelProgressBar_->label->setText(potionText());
        levelProgressBar_->setValue(potion(), Pace::Animated, 900, [this] {
            if (isReady())
                offerEvolution();
        });
    }

    // ---- Evolving.

    void offerEvolution()
    {
        stage.fadeAway(*addPotionButton_, {.time = 450, .scale = 0.1});
        stage.fadeAway(*fillOutPotionButton_, {.time = 450, .scale = 0.1});
        // Waits 460 because the other two take 450 to go, and all three share one place.
        stage.moveTo(*evolveButton_, {.time = 240, .delay = 460, .alpha = 1});
    }

    void didPressEvolveButton()
    {
        // The button is there, though transparent, before the hero is full, so the press has to
        // check for itself.
        if (!isReady())
            return showSimpleDialog("Evolve", "Not Enough Potion For Evolve");
        const auto busy = activityIndicator.hold(Language["Evolve"]);
        // Copies the card as it is before the request, because what card() returns can change with
        // it, and the animation needs both states.
        const auto animate = [busy, evolveCard = card()](const UserCard& generatedCard) {
            scenes.gotoScene(HeroEvolveAnimationParams{evolveCard, generatedCard});
        };
        card().evolveHeroCard(shown.guard(animate), showFailureOrOfferReload("Evolve"));
    }

    // What the card and all beside it take up.
    Rect room_;
    Ref<ZNProgressBarView> levelProgressBar_;
    Ref<ZNButtonView> addPotionButton_;
    Ref<ZNButtonView> fillOutPotionButton_;
    Ref<ZNButtonView> evolveButton_;
};

} // namespace

std::unique_ptr<Scene> makeHeroEvolveScene()
{
    return std::make_unique<HeroEvolveScene>();
}

// The active hero.
SceneParams sampleHeroEvolve()
{
    const Hero* hero = findRow(mainPlayer.heroSet, mainPlayer.activeHeroID);
    return HeroEvolveParams{.evolveCard = hero ? hero->cardId : 0};
}
