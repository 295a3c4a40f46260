#pragma once

#include "base/Global.h"
#include "features/cards/CardFace.h"
#include "ui/ZNNumberLabelView.h"

class CardCooldownView;
class HeroView;
class Shape;
struct CardLayout;

// "liveBattle" is a medium card that never has the new art.
enum class CardSize { big, medium, small, liveBattle };

enum class CardTap {
    none,
    // Selects and deselects, unless the card's cooldown is showing.
    toggle,
    // Only reports the tap, as `cardSelected`.
    simple,
};

// One card, centred on its position. It is cheap: make one wherever it is needed, and let it go with its parent.
//
//     row.add<CardView>({}, {.cardId = id, .tap = CardTap::toggle, .hasCooldownView = true,
//                            .cardSelected = [this](CardView& view) { choose(view.cardId()); }});
//     add<CardView>(place, {.size = CardSize::big, .card = *Card.baseCardWithId(103), .cardHeight = 200});
//
// A hero's figure moves from the start, and costs nothing while it is out of sight.
class CardView : public BaseView {
public:
    using Handler = std::function<void(CardView&)>;

    struct Options {
        CardSize size = CardSize::medium;
        // One of the player's cards. Only such a card has a cooldown to show.
        int cardId = 0;
        // What is shown without one: a base card, another player's card, or one that the player no longer has.
        CardFace card{};

        // Big cards only. Without them it is as high as the screen allows. The new art has a width of its own.
        double cardHeight = 0;
        double cardWidth = 0;
        // Of power and cooldown, in place of the size that suits the card.
        double fontSize = 0;
        // The power alone beneath the picture, large. For big cards.
        bool createObjectForLiveBattle = false;
        // Never the new art, and a hero stands still.
        bool isObjectForCollection = false;
        // A big card hides a picture that the player has never seen, except in a battle. The new art lasts longer
        // there.
        bool battleAnimationCard = false;
        bool hideHeroItems = false;
        bool noStars = false;
        // "12K" in place of "12,345".
        bool shortPower = true;
        // Only the new art has one.
        bool showShadow = true;

        CardTap tap = CardTap::none;
        bool selected = false;
        // A small card shows that it is selected only with this.
        bool isSelective = false;
        // While the card rests it shows the time, the price and the cool-off button.
        bool hasCooldownView = false;

        Handler cardSelected{};
        Handler cardDeselected{};
        // Without it the view buys the cool-off itself, and sees to the gold in the bar and to a failure's dialog.
        Handler didPressCooloffButton{};
        // "card" and the card's id if empty.
        std::string id{};
    };

    explicit CardView(Options options);

    // Whether the player sees the art of the first levels.
    static bool showNewSeriesOfCards(bool forBattleAnimation = false);
    // From one medium card of a row to the next.
    static double mediumPitch();
    static bool cardIsHero(int baseId);
    // A strip of up to eight stars, for a level that is shown away from its card.
    static Image::Options getStarImage(int count, CardSize size);

    // The tutorial's switch, for all views. It goes off by itself when a cooldown view has lingered.
    static constexpr int lingerTime = 1500;
    static void setRemoveCooldownWithDelay(bool isOn);

    // ---- What it shows. `refresh` and `createCard` make these anew; a look that lacks one leaves it empty.

    Ref<Image> background;
    Ref<DisplayObject> imageRect;
    Ref<Text> name;
    Ref<ZNNumberLabelView> power;
    // With its plate, which in the old art is a part of the frame.
    Ref<Group> cooldown;

    int cardId() const { return options_.cardId; }
    const CardFace& card() const { return options_.card; }
    // The file of its picture; for a hero, of the still one.
    std::string cardImage() const;

    // Finds the player's card again and shows it as it is now: after an enhancement, say.
    void refresh();
    // Shows another card in its place, with its picture even if the player has never seen it.
    void createCard(const CardFace& card, bool noStars = false, bool shortPower = false);
    void setCooldownTimeVisibility(bool isVisible);

    Rect localBounds() const override { return Rect::around({}, box_); }
    bool covers(Point point) const override { return localBounds().contains(point); }

    // ---- Choosing. These don't tell the handlers.

    void setAction() { setTap(CardTap::toggle); }
    void setSimpleAction() { setTap(CardTap::simple); }
    // A new view is selectable.
    void setSelectable(bool isSelectable) { selectable_ = isSelectable; }
    bool selectable() const { return selectable_; }
    void didSelect() { setSelected(true); }
    void deselected() { setSelected(false); }
    void setSelected(bool isSelected);
    bool selected() const { return options_.selected; }

    // Greys it out. Back in colour it is still not selectable.
    void disable();
    void enable();
    bool isDisabled() const { return bool(disableBG_); }

    // ---- Resting.

    // It follows the clock unless it is static. When the card is ready it goes, and the card becomes selectable.
    void showCooldownView(bool isStatic = false);
    void hideCooldownView();
    bool isShowingCooldown() const;
    // The button spins while a cool-off is being bought.
    void animateCooldown();
    void stopAnimatingCooldown();
    // For the tutorial: begins the card's cooldown anew, on this device only.
    void showFakeCooldownGroup(bool show, bool isTicking = false);
    // Nothing else can be touched until the button has been pressed or the cooldown is over.
    void pointAtCooldownButton();

    // ---- Moving.

    // A blinking red ring.
    void animateCardPowerLabel(bool isOn);
    void animateCooldownLabel(bool isOn);
    // Jolts it `to - from - 1` times.
    void shakeCard(int from, int to);
    // Start and stop a hero's figure, as `HeroView` does. Other cards ignore them.
    void addEnterFrameListener();
    void removeEnterFrameListener(bool keepPose = false);

private:
    // CardViewLooks.cpp
    void chooseLook();
    void draw();
    void addPicture();
    void addTexts();
    void addRank();
    void addHeroAttributes();
    void updateShade();
    bool hasSelectionMark() const;
    void addSelectionMark();
    void addVeil();
    bool isSecret() const;
    // From the layout's points to the view's.
    Rect place(const Rect& onLayout) const;
    double unit() const;

    void setTap(CardTap tap);
    void handleTap();
    void click();
    void removeCooldownView();
    void pressCooloffButton();
    void buyCooloff();
    void animateCircleAroundLabel(const DisplayObject* label, Ref<DisplayObject>& ring, bool isOn);

    Options options_;
    const CardLayout* layout_ = nullptr;
    Size box_;
    bool selectable_ = true;
    bool showsCooldownTime_ = true;
    bool keepsSecrets_ = !options_.battleAnimationCard;
    bool isLingering_ = false;

    // From back to front.
    Ref<Group> face_;
    Ref<Group> selectedView_;
    Ref<CardCooldownView> cooldownGroup_;
    Ref<DisplayObject> disableBG_;

    Ref<HeroView> hero_;
    // Over the picture of a card that rests or is selected.
    Ref<Shape> shade_;
    Ref<DisplayObject> powerRing_;
    Ref<DisplayObject> cooldownRing_;
};

// What the tutorial has switched on for all card views.
struct CardViewSwitches {
    bool removesCooldownWithDelay = false;
};
