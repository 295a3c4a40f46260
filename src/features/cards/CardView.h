#pragma once

#include "features/cards/CardFace.h"
#include "ui/ZNNumberLabelView.h"

class HeroView;
class Shape;
struct CardLayout;

enum class CardSize { big, medium, small };

// The picture of one card, centred on its position. It is cheap: make one wherever it is needed, and let it go with its
// parent.
//
//     row.add<CardView>({}, {.cardId = id});
//     add<CardView>(place, {.size = CardSize::big, .card = *Card.baseCardWithId(103), .cardHeight = 200});
//
// A hero's figure moves from the start, and costs nothing while it is out of sight. A card that the player can choose
// or cool off is a `SelectableCard`.
class CardView : public BaseView {
public:
    struct Options {
        CardSize size = CardSize::medium;
        // One of the player's cards.
        int cardId = 0;
        // What is shown without one: a base card, another player's card, or one that the player no longer has.
        CardFace card{};
        // Shows the picture of a fruit that he has never seen, too. Other big cards keep it secret.
        bool isRevealed = false;

        // Big cards only. Without them it is as high as the screen allows. The new art has a width of its own.
        double cardHeight = 0;
        double cardWidth = 0;
        // Of power and cooldown, in place of the size that suits the card.
        double fontSize = 0;
        // The power alone beneath the picture, large. For big cards.
        bool createObjectForLiveBattle = false;
        // Never the new art, and a hero stands still.
        bool isObjectForCollection = false;
        // In a battle's replay, where the new art lasts longer.
        bool battleAnimationCard = false;
        bool hideHeroItems = false;
        // "12K" in place of "12,345".
        bool shortPower = true;
        // "card" and the card's id if empty.
        std::string id{};
    };

    explicit CardView(Options options);

    // Whether the player sees the art of the first levels.
    static bool showNewSeriesOfCards(bool forBattleAnimation = false);
    // From one medium card of a row to the next.
    static double mediumPitch();
    // A strip of up to eight stars, for a level that is shown away from its card.
    static Image::Options getStarImage(int count, CardSize size);

    // A look that lacks one leaves it empty.
    Ref<Text> name;
    Ref<ZNNumberLabelView> power;
    // With its plate, which in the old art is a part of the frame.
    Ref<Group> cooldown;

    int cardId() const { return options_.cardId; }
    const CardFace& card() const { return options_.card; }
    // The file of its picture; for a hero, of the still one.
    std::string cardImage() const;

    void setCooldownTimeVisibility(bool isVisible);
    // Greys it out, until `enable`.
    virtual void disable();
    void enable() { disableBG_.remove(); }
    bool isDisabled() const { return bool(disableBG_); }

    // A blinking red ring.
    void animateCardPowerLabel(bool isOn);
    void animateCooldownLabel(bool isOn);
    // Jolts it `to - from - 1` times.
    void shakeCard(int from, int to);
    // Start and stop a hero's figure, as `HeroView` does. Other cards ignore them.
    void addEnterFrameListener();
    void removeEnterFrameListener(bool reset = false);

    Rect localBounds() const override { return Rect::around({}, box_); }
    bool covers(Point point) const override { return localBounds().contains(point); }

protected:
    // From the layout's points to the view's.
    Rect place(const Rect& onLayout) const;
    double unit() const;

    const CardLayout& layout;
    // Colours the picture, but not a frame that lies over it.
    Ref<Shape> shade;

private:
    Size chooseSize() const;
    void addPicture();
    void addTexts();
    void addRank();
    void addHeroAttributes();
    void animateCircleAroundLabel(const DisplayObject* label, Ref<DisplayObject>& ring, bool isOn);

    Options options_;
    Size box_;
    Ref<HeroView> hero_;
    Ref<DisplayObject> disableBG_;
    Ref<DisplayObject> powerRing_;
    Ref<DisplayObject> cooldownRing_;
};
