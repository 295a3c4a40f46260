/*
 * Shows the heroes of a pack in columns and sends the player's one choice to the server. A
 * column's button runs `choose`, and the answer arrives in `didBuy` or `failedToBuy`.
 * `heroTutorialCallback_` separates the two uses: with it, a purchase goes on with the lesson, and
 * the close button appears only if there is no hero to choose; without it, the player ends up in
 * the shop or on his first hero's page. For the tutorial, `performHeroPurchaseStep` fetches the
 * offer before this view is made.
 */
#include "features/shop/HeroOffer.h"

#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/cards/AttributeRow.h"
#include "features/cards/CardView.h"
#include "features/navigation/CardScenes.h"
#include "features/payments/Purchase.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Card.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/ShopParams.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr double cardHeight = 170;
// The other heights in a column follow from this and `cardHeight`. Around the middle of the screen
// the title is at -20 - 85 - 14 = -119, the attributes at -20 + 85 + 19 = 84 and the button at -20
// + 85 + 54 = 119.
constexpr double cardY = -20;
constexpr double gap = 20;
constexpr int landTime = 1600;
// The card blinks, and then its button comes.
constexpr int blinkDelay = 1400;
constexpr int blinkTime = 420;

void backToShop()
{
    scenes.gotoScene(ShopParams::scenePath);
}

// The server may offer heroes that are newer than the game.
std::vector<int> knownHeroes(std::vector<int> heroes)
{
    // `addHero` dereferences the card it looks up, so ids must pass through here first.
    std::erase_if(heroes, [](int baseId) { return !Card.baseCardWithId(baseId); });
    return heroes;
}

std::string titleOf(const BaseCard& hero)
{
    // The order follows the numbers of `heroType`. A type above 2 gets the last title instead of
    // reading past the end.
    constexpr const char* keys[] = {"Power Title", "Wisdom Title", "Blessing Title"};
    return Language[keys[std::clamp(int(hero.heroType), 0, 2)]];
}

} // namespace

HeroOffer::HeroOffer(const ShopAnimationParams& params)
    : BaseView("heroOffer"), pack_{.id = params.shopItem.id, .isSilent = bool(params.heroTutorialCallback)},
      heroTutorialCallback_(params.heroTutorialCallback)
{
    const std::vector<int> heroes = knownHeroes(params.items);
    for (int index = 0; index < std::ssize(heroes); ++index)
        addHero(index, int(heroes.size()), heroes[index]);
    AudioManager.playEffect("Audio/GV-hero.wav");

    // The first hero isn't to be missed.
    if (heroes.empty() || (!heroTutorialCallback_ && !mainPlayer.heroSet.empty()))
        add<ZNButtonView>(
            Point{24, 24} - stage.centre(),
            {.imageName = "Navbar/GV-navbar-close.png", .size = {40, 40}, .onRelease = backToShop, .id = "close"});
}

void HeroOffer::performHeroPurchaseStep(Action done)
{
    if (!mainPlayer.heroSet.empty())
        return done();
    // There is no busy indicator, but the player mustn't wander off either.
    EffectsManager.disableTouch();
    // Points to nothing and exists for its deleter, which a `shared_ptr` runs even for null. Both
    // callbacks hold a copy, so touch comes back when the last of them is dropped, whichever way
    // the request ends.
    const std::shared_ptr<const void> blocked(nullptr, [](const void*) { EffectsManager.enableTouch(); });
    // Both callbacks are guarded by this visit, so that a late answer doesn't pull the player out
    // of another screen.
    const Life& visit = scenes.current()->shown;
    const auto showOffer = [done, blocked](const ShopItem&, const ShopItem::Contents& contents) {
        if (knownHeroes(contents.heroes).empty())
            return done();
        scenes.gotoScene(ShopAnimationParams{.type = ShopAnimationParams::Type::heroes,
                                             .items = contents.heroes,
                                             .shopItem = {.id = ShopItemId::HeroPack},
                                             .heroTutorialCallback = done});
    };
    // Captures `blocked` without using it, to keep touch off until the answer is there.
    const auto fail = [blocked](const Failure& failure) { offerReload("Select Hero", failure.text); };
    ShopItem{
        ShopItemId::HeroPack, {.successToBuyItem = visit.guard(showOffer), .failedToBuyItem = visit.guard(fail)}, true}
        .action();
}

void HeroOffer::addHero(int index, int count, int baseId)
{
    const BaseCard& hero = *Card.baseCardWithId(baseId);
    auto& column = add<Group>();
    auto& card = column.add<CardView>(
        {0, cardY}, {.size = CardSize::big, .card = hero, .cardHeight = cardHeight, .id = concat("hero", baseId)});
    // Neighbours stand a card and a gap apart, or two gaps for a pair, but no further than an
    // equal share of the stage. With cards 120 wide on a stage of 480, two heroes get min(160,
    // 235) = 160, and four get min(140, 117.5) = 117.5, so that their cards overlap a little.
    const double pitch = std::min(card.width() + (count == 2 ? 2 : 1) * gap, (stage.width() - gap / 2) / count);
    // Centres the row on 0: three columns with a pitch of 140 stand at -140, 0 and 140.
    column.x = (index - (count - 1) / 2.0) * pitch;

    const auto landed = [&column, &card] {
        EffectsManager.sparkle(column, 400, card.bounds(), 6, Effects::Spark::light);
    };
    // The second hero drops in from above, the others rise from below.
    stage.moveFrom(card, {.time = landTime,
                          .y = index == 1 ? -stage.height() : stage.height(),
                          .easing = Easing::outElastic,
                          .onComplete = landed});
    // Starts 200 ms before the landing time is over. It can run beside the move because it changes
    // `alpha` and not `y`.
    stage.moveTo(card, {.time = blinkTime, .delay = blinkDelay, .alpha = 0.6, .goesBack = true});

    auto& facts = column.add<Group>();
    facts.add<Label>({0, cardY - cardHeight / 2 - 14}, {.text = titleOf(hero), .size = 16, .maxWidth = card.width()});
    if (mainPlayer.level >= Constants.UnlockLevel_Hero)
        facts.add<AttributeRow>({0, cardY + cardHeight / 2 + 19}, {.values = AttributeRow::of(hero),
                                                                   .layout = AttributeRow::Layout::powerInMiddle,
                                                                   .size = {card.width() - 6, 24},
                                                                   .iconSize = 17,
                                                                   .color = Color::white()});
    stage.moveFrom(facts, {.time = 400, .delay = landTime / 2, .alpha = 0});

    auto& button =
        column.add<ZNButtonView>({0, cardY + cardHeight / 2 + 54}, {.label = Language["choose"],
                                                                    .fontSize = 14,
                                                                    .onRelease = [this, baseId] { choose(baseId); },
                                                                    .id = card.id + ".choose"});
    // The button begins to appear at 1400 + 420 = 1820 ms, when the card has landed.
    stage.moveFrom(button, {.time = 200, .delay = blinkDelay + blinkTime, .alpha = 0});
}

void HeroOffer::choose(int baseId)
{
    // Sets the flag and learns in one step whether it was set, so a second tap, on this hero or
    // another, is dropped. `failedToBuy` clears it; after a purchase it stays set.
    if (std::exchange(isBuying_, true))
        return;
    pack_.delegate = {.successToBuyItem = life.guard([this] { didBuy(); }),
                      .failedToBuyItem = life.guard([this](const Failure& failure) { failedToBuy(failure); })};
    pack_.buyHero(baseId);
}

void HeroOffer::didBuy()
{
    AudioManager.playEffect("Audio/GV-win.wav");
    if (heroTutorialCallback_)
        return goOnWithLesson();
    // Must be read before the next line sets it, or no purchase would ever count as news.
    const bool isNews = !settings[Setting::sawHeroTutorialOfShopScene].boolean();
    settings.saveSetting(Setting::sawHeroTutorialOfShopScene, true);
    // The very first hero is shown on his own page.
    if (isNews && mainPlayer.heroSet.size() == 1)
        scenes.gotoScene(HeroParams{});
    else
        backToShop();
}

void HeroOffer::goOnWithLesson()
{
    // Empties the member before the call, so that the lesson can't be continued twice from here.
    std::exchange(heroTutorialCallback_, {})();
    // Whatever comes next may wait for another screen, and there is no way out of this one.
    if (isShowing() && !TutorialManager2.activeTutorialId)
        scenes.gotoScene(HomeParams{});
}

void HeroOffer::failedToBuy(const Failure& failure)
{
    // In the lesson the offer stays on the screen, and its buttons would be dead without this.
    isBuying_ = false;
    if (!heroTutorialCallback_) {
        showPurchaseFailure("Error")(failure);
        // Waits for the failure's dialog, which the change of scene would otherwise cut short.
        return afterOverlay(life, backToShop);
    }
    // The lesson has no shop to go back to. There the player chooses again, or finds out by a reload what has changed.
    offerReloadOr("Error", [](const Failure& refusal) {
        showSimpleDialog({.title = "Error", .text = refusal.text, .buttonText2 = "Reload", .action2 = gameLoad.reload});
    })(failure);
}
