#pragma once

#include "ui/BaseView.h"

// The seal that a combo puts onto a card, with its gain in percent. The server may bring combos that we have no seal
// for: nothing shows then.
class ComboSeal final : public BaseView {
public:
    ComboSeal(int benefit, double side);
};
