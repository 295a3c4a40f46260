#pragma once

#include "ui/TabBar.h"

class TextField;
class ZNCarouselView;

// The page that founds a tribe, or changes the player's own.
class CreateTribeView final : public TabContentView {
public:
    enum class Mode { create, edit };

    explicit CreateTribeView(Mode mode);

private:
    void send();

    Mode mode_;
    Ref<TextField> nameField_;
    Ref<TextField> descriptionField_;
    Ref<ZNCarouselView> status_;
};
