#pragma once

#include "features/battle/Opponents.h"
#include "scene/Image.h"
#include "scene/Shape.h"
#include "scene/Text.h"
#include "ui/BaseView.h"

// What can be seen of an opponent without scouting.

// His village: the weather, a heap that tells his gold and a building that tells his strength. Level and rank stand in
// its corners.
class OpponentPicture : public BaseView {
public:
    static constexpr Size fullSize{373, 240};

    explicit OpponentPicture(Size size);

    Ref<Group> topStrip;

    // Null shows empty land.
    void show(const Opponent* opponent);
    // Building and gold slide in from that side, -1 or 1.
    void bringIn(int side);

private:
    void addLayer(Group& group, const std::string& name, const char* layerId);
    void addFigure(double side, const std::string& icon, int figure, const std::string& name);

    Size size_;
    Ref<Group> layers_;
    Ref<Group> village_;
};

// His avatar, above a box with his name and his tribe's in the colour of his status.
class OpponentPortrait : public BaseView {
public:
    static constexpr Size nameBoxSize{160, 50};

    // Its origin is the middle of the avatar.
    OpponentPortrait();

    // Null shows nobody.
    void show(const Opponent* opponent);

private:
    Ref<Group> avatar_;
    Ref<Shape> nameBox_;
    Ref<Text> name_;
    Ref<Text> tribeName_;
};
