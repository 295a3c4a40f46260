#pragma once

#include "scene/Group.h"

// The base of the game's own controls and views: a group that builds itself around its origin.
class BaseView : public Group {
public:
    explicit BaseView(std::string name = {});
    ~BaseView() override;

    // Whether a touch is near enough to count for this view: within one and a half times its size.
    bool whitinArea(const Touch& touch) const;
};
