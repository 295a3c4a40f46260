#pragma once

#include "ui/BaseView.h"

// Presents the trainer whom a new player has been given.
class ZNLookUpView : public BaseView {
public:
    struct Options {
        std::string trainerName{};
        std::string trainerTribeName{};
        // The player has met him. The view stays.
        Action tutorialCallback{};
    };

    explicit ZNLookUpView(const Options& options);
};
