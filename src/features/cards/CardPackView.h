#pragma once

#include "features/cards/CardFace.h"
#include "ui/BaseView.h"

// A stack of cards in the look of a live battle, fanned around its position. The first lies on top.
class CardPackView : public BaseView {
public:
    struct Options {
        std::vector<CardFace> cards{};
        // A big card's usual height if 0.
        double cardHeight = 0;
        std::string id{};
    };

    explicit CardPackView(const Options& options);
};
