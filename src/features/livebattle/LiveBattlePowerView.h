#pragma once

#include "scene/Image.h"
#include "ui/BaseView.h"
#include "ui/Label.h"

// The plate in the middle of the power bar: by how much the player's side leads, or red, by how much it lies behind.
class LiveBattlePowerView : public BaseView {
public:
    struct Options {
        Size size{45, 45};
        std::int64_t value = 0;
        std::string id = "powerPlate";
    };

    explicit LiveBattlePowerView(const Options& options);

    void setNumber(std::int64_t difference);

private:
    Ref<Image> plate_;
    Ref<Label> number_;
};
