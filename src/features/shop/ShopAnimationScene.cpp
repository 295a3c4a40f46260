/*
 * Plays the opening of a pack and hands over what it held, as cards, avatars or heroes by
 * visit_.type. For cards and avatars addPack() animates the closed pack, and its onBurst callback
 * adds the contents through deal(), one slot for each id in visit_.items. Heroes skip the pack and
 * go straight to HeroOffer. The steps are chained by completion callbacks and by delays, so the
 * time constants depend on one another. goOn() picks the scene that follows, and hide() reports
 * back to whoever opened this one.
 */
#include "core/Build.h"
#include "core/CommonScenes.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/avatars/AvatarView.h"
#include "features/cards/BlackStage.h"
#include "features/cards/CardView.h"
#include "features/profile/ProfileManager.h"
#include "features/shop/HeroOffer.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/Card.h"
#include "model/Player.h"
#include "rules/Amounts.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Exhibits.h"
#include "ui/ParticleDesigner.h"
#include "ui/ShopParams.h"
#include "ui/ZNButtonView.h"

namespace {

using Type = ShopAnimationParams::Type;

// The pack drops in and trembles while it is paid for. It sinks to the lower edge and bursts; what it holds rises, and
// slides into a row. Times are in milliseconds.
constexpr int dropTime = 600;
// Ten coins leave 70 apart and fly for 420, so the last one lands by about 1000 + 700 + 420 =
// 2120, before the pack bursts at 2500.
constexpr int countDelay = 1000;
// The pack begins to sink after this wait and bursts one stepTime later, at 2500 for cards and at
// 1600 for avatars.
constexpr int cardsWait = 2000;
constexpr int avatarsWait = 1100;
constexpr int stepTime = 500;
// From the burst until the labels begin to show.
constexpr int labelDelay = 700;
constexpr int overlayFadeTime = 300;

constexpr Size packSize{260, 260};
constexpr double closedPackScale = 0.72;
constexpr double cardHeight = 200;
// The largest side. dealAvatar() makes the tiles smaller when many have to share the row.
constexpr double avatarSide = 120;
constexpr double rowMargin = 10;
constexpr double rowY = -14;
// Avatars come in the plainest pack.
constexpr int avatarPackId = 1;
constexpr Color lightColor = Color::hex(0xffc83c);
constexpr Color luckyColor = Color::hex(0xc05cff);

// Shows what a pack has brought: its cards, its avatars to choose from, or its heroes to buy one of.
class ShopAnimationScene final : public BlackStage {
    void create(const SceneParams&) override { tutorialHosts.host(*this); }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase != Phase::Did)
            return;
        // A pack opens only once.
        if (params.isAbsent())
            return scenes.gotoScene(ShopParams::scenePath);
        visit_ = params.as<ShopAnimationParams>();
        switch (visit_.type) {
        case Type::cards: return openCardPack();
        case Type::avatar: return openAvatarPack();
        case Type::heroes: shine(); props->add<HeroOffer>({}, visit_);
        }
    }

    void hide(Phase phase) override
    {
        // The callback is taken out of visit_ before it is called, so it runs at most once for a
        // visit, even if it leads to another hide().
        if (phase == Phase::Did)
            callIfSet(std::exchange(visit_.callbackFunction, {}));
    }

    void goOn() override
    {
        // The first match wins, so the order matters: a tutorial's pack leads home with its cards
        // whatever else it is, and only what matches nothing returns to the shop. For the ladder
        // this scene lies as an overlay, which is taken away to show what is beneath.
        if (visit_.isTutorial)
            scenes.gotoScene(HomeParams{.receivedCards = visit_.items});
        else if (visit_.isLadder)
            scenes.hideOverlay({overlayFadeTime});
        else if (visit_.isBundle)
            scenes.gotoScene(HomeParams{});
        else if (visit_.shopItem.id == ShopItemId::TwentyCardPack)
            scenes.gotoScene(ReceivedParams{.items = visit_.items, .shopItem = visit_.shopItem});
        else
            scenes.gotoScene(ShopParams::scenePath);
    }

    // ---- The pack.

    static double bottom() { return stage.height() / 2; }

    // Shows the closed pack for the given wait and calls onBurst at wait + stepTime, when it has
    // reached the lower edge. The origin is the middle of the stage, so bottom() is half the
    // height.
    void addPack(const std::string& picture, int wait, Action onBurst)
    {
        auto& pack = props->add<Group>();
        pack_ = pack;
        pack.id = "pack";
        pack.setScale(closedPackScale);
        auto& halo =
            pack.add<RadialGradient>({}, {.size = packSize * 2, .inner = lightColor, .outer = lightColor.withAlpha(0)});
        auto& image = pack.add<Image>({}, {.name = picture, .size = packSize});

        AudioManager.playEffect("Audio/GV-fall.wav");
        // moveFrom() takes the given values as the start and ends at the object's own, so the pack
        // falls from above to the middle.
        stage.moveFrom(pack, {.time = dropTime, .y = -stage.height(), .easing = Easing::outBounce});
        // The swing widens up to 7 degrees, and the square within the sine makes it quicker: 56
        // radians are about nine swings, of which only two fall in the first half.
        const auto tremble = [&image, &halo](double share) {
            image.rotation = 7 * share * std::sin(56 * share * share);
            image.brightness = 0.2 * share * share;
            halo.alpha = 0.25 + 0.6 * share;
        };
        // Gives the halo its starting alpha of 0.25 before the first step. The same call ends the
        // trembling, because at a share of 1 the picture would be left tilted by 7 * sin(56),
        // about -3.7.
        tremble(0);
        // The picture trembles within the group, so its rotation doesn't mix with the fall and the
        // sinking of the pack. It goes on until the burst.
        stage.moveTo(image, {.time = wait + stepTime, .onStep = tremble, .onComplete = [tremble] { tremble(0); }});
        // The middle of the pack ends 20 below the edge, so of its 260 only the upper 110 still
        // show.
        stage.moveTo(pack, {.time = stepTime,
                            .delay = wait,
                            .y = bottom() + 20,
                            .scale = 1,
                            .easing = Easing::inBack,
                            .onComplete = [this, onBurst] {
                                burst();
                                onBurst();
                            }});
    }

    // The empty pack then drops out of sight.
    void burst()
    {
        AudioManager.playEffect("Audio/GV-reveal.wav");
        flash({.growTime = 90, .fadeTime = 420});
        shine(isLucky() ? luckyColor : lightColor);
        throwConfetti({0, bottom() - 90});
        // It springs back from wide and flat to its scale of 1.
        stage.moveFrom(*pack_, {.time = stepTime, .xScale = 1.25, .yScale = 0.8, .easing = Easing::outElastic});
        // The delay is the time that deal() gives the items to rise, so the pack stays until they
        // are out of it.
        stage.fadeAway(*pack_, {.time = stepTime, .delay = stepTime, .y = stage.height(), .easing = Easing::inQuad});
    }

    // Behind all else, so that it hides no card.
    void throwConfetti(Point from) const
    {
        if (Build::_isFillterSupport)
            ParticleDesigner::newEmitter(*props, from, "Effects/confetti.json").toBack();
    }

    // Three items on a stage 480 wide get (480 - 20) / 3, about 153 each. It is asked only while
    // an item is dealt, so the divisor is at least 1.
    double slotWidth() const { return (stage.width() - 2 * rowMargin) / double(visit_.items.size()); }

    // Out of the pack, and to the middle of its slot.
    void deal(DisplayObject& item, int index, Action onSlide = {})
    {
        // Gives -1, 0 and 1 for three items, and -0.5 and 0.5 for two, which keeps the row
        // centred.
        const double fromMiddle = index - (double(visit_.items.size()) - 1) / 2;
        // As in a hand of cards.
        const double fan = fromMiddle / double(visit_.items.size());
        item.setPosition({0, bottom()});
        item.setScale(0.5);
        // The item was added after the pack and would cover it. With the pack in front it seems to
        // rise from inside, and slide brings it forward again.
        pack_->toFront();
        const auto slide = [&item, x = fromMiddle * slotWidth(), onSlide] {
            item.toFront();
            stage.moveTo(item,
                         {.time = stepTime, .x = x, .y = rowY, .scale = 1, .rotation = 0, .easing = Easing::outBack});
            callIfSet(onSlide);
        };
        // With three items the outer ones rise to 37 left and right of the middle, tilted by 13
        // degrees. Only then does slide level them and spread them over their slots.
        stage.moveTo(item, {.time = stepTime,
                            .x = 110 * fan,
                            .y = -45,
                            .scale = 0.85,
                            .rotation = 40 * fan,
                            .easing = Easing::outCubic,
                            .onComplete = slide});
    }

    static void fadeIn(DisplayObject& object)
    {
        // The delay counts from the call, so call it at the burst, as the onBurst callbacks do.
        stage.moveFrom(object, {.time = stepTime, .delay = labelDelay, .alpha = 0});
    }

    // ---- Cards.

    void openCardPack()
    {
        // Only a pack from the shop gets the gold counter and the button to buy again. In the
        // tutorial it has the counter but not the button.
        const bool isFromShop = !visit_.isBundle && !visit_.isLadder;
        addPack(visit_.shopItem.row().image, cardsWait, [this, isFromShop] {
            for (int index = 0; index < std::ssize(visit_.items); ++index)
                dealCard(index);
            // Rising and sliding take one stepTime each, so the cards lie open in their row by
            // now.
            stage.after(shown, 2 * stepTime, [this] { celebrate(); });
            stage.after(shown, labelDelay, [this] { showContinueLabel(stepTime); });
            // At 1200 after the burst, when the label has faded in. The cards have finished
            // turning at 1000, so a hasty tap can't skip them.
            stage.after(shown, labelDelay + stepTime, [this] { allowContinue(); });
            if (isFromShop && !visit_.isTutorial)
                addBuyAgain();
        });
        // Outside the callback, because the gold is counted while the pack is still closed.
        if (isFromShop)
            addGoldCounter();
    }

    // It counts down by the price, and its coins fly to the pack. Gold that comes meanwhile, such as an achievement's
    // for this very pack, isn't counted in.
    void addGoldCounter()
    {
        // The price has already been taken from the player's gold, so it is added back for the
        // start: with 900 left after a pack for 100, the counter falls from 1000 to 900.
        const std::int64_t remainingGold = mainPlayer.gold;
        auto& counter =
            props->add<ZNGoldLabelView>(Point{stage.width() / 2 - 16, 26 - bottom()},
                                        {.value = remainingGold + wholeAmount(visit_.shopItem.row().priceNumber),
                                         .fontSize = 18,
                                         .labelColor = Color::white(),
                                         .imageSize = {30, 30},
                                         .mode = Align::Right,
                                         .anchor = Anchor::right,
                                         .id = "goldCounter"});
        stage.moveFrom(*counter.icon, {.time = 700, .scale = 0.5, .alpha = 0, .easing = Easing::outBounce});
        stage.moveFrom(*counter.label, {.time = 400, .delay = 500, .alpha = 0});
        // The counter can be held by reference, for it begins to fade only at 2000 + 500 + 800 =
        // 3300.
        stage.after(shown, countDelay, [this, &counter, remainingGold] {
            counter.setValue(remainingGold);
            EffectsManager.sparkle(*props, 600, counter.bounds(), 10);
            AudioManager.playEffect(Theme::goldCollectSoundEffectName);
            const Point from{counter.bounds().left() - 20, counter.y + 6};
            stage.every(
                shown, 70, [this, from] { throwCoin(from); }, 10);
        });
        stage.fadeAway(counter, {.time = 300, .delay = cardsWait + stepTime + 800, .easing = Easing::outSine});
    }

    void throwCoin(Point from)
    {
        auto& coin = props->add<Image>(from, {.name = Theme::goldIconImage, .size = {0, 24}});
        // At the very back, so that the coins vanish behind the pack.
        props->insert(coin, 0);
        // Across and down are separate moves, since each has its own easing. Both take 420, so the
        // coin has arrived when the second one removes it.
        stage.moveTo(coin, {.time = 420, .x = 0});
        stage.moveTo(coin, {.time = 420, .y = dice.real(-40, 30), .easing = Easing::inBack, .onComplete = [&coin] {
                                coin.removeSelf();
                            }});
    }

    // It comes out face down, and turns over on its way to the row.
    void dealCard(int index)
    {
        // deal() moves and tilts the holder while the turn changes the widths of the card and its
        // back inside it, so neither disturbs the other.
        auto& holder = props->add<Group>();
        auto& card =
            holder.add<CardView>({}, {.size = CardSize::big, .cardId = visit_.items[index], .cardHeight = cardHeight});
        auto& back = holder.add<Image>({}, {.name = "Shop/Card Back.png", .size = card.size()});
        card.isVisible = false;
        exhibits.add(card);
        // The width follows the cosine from 1 down to 0 and up again. The faces change at half the
        // time, when the card is seen edge on. At a share of 0.25 the back is 0.71 wide, and at
        // 0.75 the front is.
        const auto turn = [&card, &back](double share) {
            card.xScale = back.xScale = std::abs(std::cos(share * std::numbers::pi));
            card.isVisible = share >= 0.5;
            back.isVisible = !card.isVisible;
        };
        // Fewer sparks for each card the more there are: one card gets 13, three get 5 each, and
        // twenty get 1 each, as 12 / 20 is 0 in whole numbers.
        const auto glitter = [this, &holder, &card] {
            EffectsManager.sparkle(holder, 900, card.bounds(), 1 + 12 / int(visit_.items.size()),
                                   Effects::Spark::light);
        };
        deal(holder, index, [&card, index, turn, glitter] {
            // The cards all slide at once, so the first one makes the sound for the whole row.
            if (index == 0)
                AudioManager.playEffect("Audio/GV-cardPlay.wav");
            stage.moveTo(card, {.time = stepTime, .easing = Easing::inOutSine, .onStep = turn, .onComplete = glitter});
        });
    }

    // With anything but a plain fruit.
    bool isLucky() const
    {
        // The type is tested first, because an avatar pack's items are ids of avatars and would be
        // looked up as cards. A card that the player doesn't have counts as plain.
        return visit_.type == Type::cards && std::ranges::any_of(visit_.items, [](int cardId) {
                   const UserCard* card = mainPlayer.card(cardId);
                   return card && Card.catalogue().categoryOf(card->base()) != FruitCategory::Regular;
               });
    }

    void celebrate() const
    {
        AudioManager.playEffect(isLucky() ? "Audio/GV-win.wav" : "Audio/GV-rank-up.wav");
        // These three come on top of the confetti thrown at the burst, spread over the width: at
        // -192, 0 and 192 on a stage 480 wide.
        if (isLucky())
            for (const double side : {-0.4, 0.0, 0.4})
                throwConfetti({side * stage.width(), bottom() - 40});
    }

    // The button keeps a copy of the item together with its delegate, so another purchase answers
    // to the same callbacks as the first.
    void addBuyAgain()
    {
        fadeIn(props->add<ZNButtonView>({62 - stage.width() / 2, bottom() - 26},
                                        {.label = Language["Buy Again"],
                                         .fontSize = 13,
                                         .onRelease = [item = visit_.shopItem] { item.buyAgain(); }}));
    }

    // ---- Avatars.

    void openAvatarPack()
    {
        // Neither the continue label nor allowContinue() is used here, since choosing an avatar is
        // what leads back to the shop.
        addPack(shopRow(avatarPackId).image, avatarsWait, [this] {
            for (int index = 0; index < std::ssize(visit_.items); ++index)
                dealAvatar(index);
            fadeIn(props->add<Label>({0, bottom() - 78}, {.text = Language.localizedString(
                                                              "choose you avatar", {{"number", visit_.items.size()}}),
                                                          .size = 16,
                                                          .maxWidth = stage.width() - 2 * rowMargin}));
            fadeIn(props->add<ZNButtonView>({0, bottom() - 36}, {.label = Language["choose"],
                                                                 .fontSize = 14,
                                                                 .onRelease = [this] { chooseAvatar(); },
                                                                 .id = "choose"}));
        });
    }

    void dealAvatar(int index)
    {
        // The old tile is deselected before the new one is noted. The other way round, its
        // avatarDeselected callback could clear the new choice.
        const auto select = [this](AvatarView& tile) {
            if (selectedTile_)
                selectedTile_->deselected();
            selectedTile_ = tile;
        };
        // The 4 leaves a gap between neighbours. On a stage 480 wide three avatars get the full
        // 120, while ten get 46 - 4 = 42. Below 20 they shrink no further.
        const double side = std::clamp(slotWidth() - 4, 20.0, avatarSide);
        auto& tile = props->add<AvatarView>(
            {}, {.avatarId = visit_.items[index],
                 .size = {side, side},
                 .delegate = {
                     {.avatarSelected = select, .avatarDeselected = [this](AvatarView&) { selectedTile_ = {}; }}}});
        tile.hideLockView();
        deal(tile, index);
    }

    void chooseAvatar()
    {
        if (!selectedTile_)
            return showSimpleDialog({.title = "Error", .text = "You Must Select an avatar", .buttonText = "ok"});
        // The profile tells of the failure first.
        const auto fail = [this] {
            // Waits for the profile's own message to close, so that the two don't lie on top of
            // each other.
            afterOverlay(shown, [] {
                showSimpleDialog({.title = "Error", .text = "Could not set Avatar", .buttonText = "ok"});
            });
        };
        // The scene changes only on success. After a failure the tile stays selected, and the
        // player can try again.
        ProfileManager::setAvatar(selectedTile_->avatar.id, shown.guard([] { scenes.gotoScene(ShopParams{}); }),
                                  shown.guard(fail));
    }

    ShopAnimationParams visit_;
    // Set by addPack(), and needed by burst() and deal(), which therefore run only from its
    // completion on.
    Ref<Group> pack_;
    // Empty while nothing is selected, which chooseAvatar() answers with a dialog.
    Ref<AvatarView> selectedTile_;
};

} // namespace

std::unique_ptr<Scene> makeShopAnimationScene()
{
    return std::make_unique<ShopAnimationScene>();
}

// Gives a visit for showing the scene without a purchase. It holds the first two of the player's
// cards that aren't heroes, or fewer if he has fewer.
SceneParams sampleShopAnimation()
{
    ShopAnimationParams sample{.shopItem = {.id = 3}};
    for (const auto& [id, card] : mainPlayer.cards)
        if (!card.base().isHero && sample.items.size() < 2)
            sample.items.push_back(id);
    return sample;
}
