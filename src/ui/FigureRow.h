#pragma once

#include "core/Palette.h"
#include "scene/Text.h"
#include "ui/BaseView.h"

// One line of a list of figures, centred on its position: a caption on the side where the language begins, and a value
// on the other.
class FigureRow : public BaseView {
public:
    struct Options {
        Size size{};
        std::string caption{};
        // Before the caption.
        std::string icon{};
        Color fill = Palette::lightBlueColor;
        // Of the value.
        std::string id{};
    };

    explicit FigureRow(const Options& options);

    // Stands the visible ones on one another, the last on `bottom`. Gives the lower edge that a further one would have.
    static double stack(const std::vector<Ref<FigureRow>>& rows, double bottom, double gap);

    Ref<Text> caption;
    Ref<Text> value;

    // In full, with thousands separators.
    void setAmount(std::int64_t amount);
    // "12K".
    void setShortAmount(std::int64_t amount);

private:
    double rowHeight_;
};
