#pragma once

#include "platform/TextLayout.h"
#include "scene/DisplayObject.h"

// A line or a box of text. Its size follows the text at once.
class Text : public DisplayObject {
public:
    struct Options {
        std::string text{};
        double size = 12;
        Font font = Font::Text;
        Color color = Color::white();
        // A line around the letters, for texts that stand on pictures.
        Color outline = Color::clear();
        // With a width, lines are broken and aligned within it.
        double width = 0;
        Align align = Align::Centre;
        // The letters shrink until the text fits; what still doesn't fit is cut off with an ellipsis. With
        // `maxWidth` alone there is room for one line.
        double maxWidth = 0;
        double maxHeight = 0;
        // For signed numbers and the like, which have no letters but read from the left in every language.
        bool isLeftToRight = false;
        Point anchor = Anchor::centre;
        std::string id{};
    };

    explicit Text(Options options);

    Color color;
    Color outline;
    Point anchor;

    const std::string& text() const { return options_.text; }
    void setText(std::string text);
    void setFontSize(double size);
    // After shrinking.
    double fontSize() const { return fontSize_; }
    bool hasShrunk() const { return fontSize_ < options_.size; }
    const TextLayout& layout() const { return *layout_; }

    Rect localBounds() const override;
    void paint(Painter& painter) const override;

private:
    void layOut();

    Options options_;
    double fontSize_ = 0;
    std::shared_ptr<const TextLayout> layout_;
};
