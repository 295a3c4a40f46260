#pragma once

#include "features/cards/HeroAnimation.h"
#include "ui/BaseView.h"

enum class HeroState { none, locked, ticked };

// A hero: a still picture, or a moving figure with the items that the player's hero of that kind wears.
//
//     add<HeroView>(place, {.id = baseId, .size = {75, 75}, .rigCharacter = true}).addListenerToHero();
//
// A figure whose files have to be downloaded appears when they come. Until its skeleton has, the picture stands in.
class HeroView : public BaseView {
public:
    struct Options {
        // Of the hero's base card.
        int id = 0;
        Size size{256, 256};
        // The moving figure, in place of the picture.
        bool rigCharacter = false;
        bool isShowingBackground = false;
        bool shouldHideHeroItems = false;
        HeroState heroState = HeroState::none;
    };

    explicit HeroView(const Options& options);

    int baseId() const { return options_.id; }
    // Whether the figure is there. Nothing in the game calls it.
    bool jsonIsAvailableNow() const { return bool(heroCharacter_); }

    // Starts the figure, which can't be seen before.
    void addListenerToHero();
    // Stops it and takes its items and hands away; with `reset` it keeps them and stands at ease.
    void removeHero(bool reset = false);
    // For whoever has put an item on the hero or taken one off, in `mainPlayer.heroSet`. An item without a side gets
    // one there.
    void setAndRunAnimationOfHeroItems();

    void setHeroState(HeroState state);

    Rect localBounds() const override { return Rect::around({}, options_.size); }
    bool covers(Point point) const override { return localBounds().contains(point); }

private:
    void addBody(const std::string& folder, const std::string& file);
    // Null while its file is awaited.
    HeroAnimation* addPart(const std::string& name, int side, const std::string& id);
    HeroAnimation& addFigure(Group& group, HeroAnimation::Options options) const;

    Options options_;
    bool isStarted_ = false;
    Ref<Group> body_;
    Ref<HeroAnimation> heroCharacter_;
    // Items and hands.
    Ref<Group> parts_;
    Life awaitingParts_{life};
    Ref<Group> stateMark_;
};
