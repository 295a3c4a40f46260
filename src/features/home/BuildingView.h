#pragma once

#include "scene/Image.h"
#include "ui/BaseView.h"

// A building of the village whose look follows its level. It turns grey under the finger, and leads to its screen or
// has the mentor say why it doesn't yet.
class BuildingView : public BaseView {
public:
    // How far below the view's origin the lower edge of its picture lies.
    static constexpr double baseLine = 38;

    // The level that is shown already changes nothing, so that what moves goes on undisturbed.
    void refresh(int level);

protected:
    BuildingView(std::string name, Size hitSize);

    // `shown` is the level whose parts are there.
    virtual void build(int level, std::optional<int> shown) = 0;
    virtual void release(int level) = 0;

    // Removes all parts, and with them all that moves them.
    void clear();
    // In place of the last one.
    Image& setPicture(const std::string& name, double bottom = baseLine);

    // For the parts on either side of the picture.
    Ref<Group> behind;
    Ref<Group> inFront;

private:
    bool handle(const Touch& touch);
    void setGrey(bool isGrey);

    std::optional<int> currentSetup_;
    Ref<Group> elements_;
    Ref<Image> picture_;
    Life restoring_{life};
};

// Level 0 is locked. Its parts are added as the level rises: torches, wagons, chimneys and the winding wheel.
class GoldBuildingView final : public BuildingView {
public:
    static constexpr int wheelLevel = 4;

    GoldBuildingView();

private:
    void build(int level, std::optional<int> shown) override;
    void release(int level) override;
};

// Level 0 is locked. It gains a flag, torches, a pit of spears and turning blades.
class MilitaryBuildingView final : public BuildingView {
public:
    MilitaryBuildingView();

private:
    void build(int level, std::optional<int> shown) override;
    void release(int level) override;
};

// The greenhouse, at the level of the tribe's main hall. Level 0 is for a player without a tribe.
class TribeBuildingView final : public BuildingView {
public:
    static constexpr int locked = -1;

    TribeBuildingView();

private:
    void build(int level, std::optional<int> shown) override;
    void release(int level) override;
};

inline constexpr char underConstructionPicture[] = "Home/GV-under-construction.png";

// The mentor says why a building is locked, and `next` runs when he has left.
void explainLockedBuilding(const std::string& text, const std::string& side, Action next);
