#pragma once

#include "scene/DisplayObject.h"

#include <optional>

struct Picture;
struct SpriteSheet;

// A picture. Buttons and panels that the art marks as stretchable keep the shape of their corners at any size.
class Image : public Box {
public:
    struct Options {
        std::string name{};
        // The picture's own size if empty. With only one side given, the other keeps the proportion.
        Size size{};
        Point anchor = Anchor::centre;
        Color tint = Color::white();
        // Nine-slice with corners of this size, in place of what the art says; 0 stretches the picture evenly.
        std::optional<double> corner{};
        std::string id{};
    };

    explicit Image(const Options& options);
    // One frame of a sheet, at its own size.
    Image(const SpriteSheet& sheet, int frame);

    // Multiplied with the picture's colours.
    Color tint = Color::white();
    // From -1 (black) to 1.
    double brightness = 0;
    // The radial wipe: the share that is shown, clockwise from twelve o'clock.
    double wipe = 1;
    // Grey, and then tinted.
    bool isMonotone = false;
    // Adds its light to what lies below.
    bool glows = false;

    // Another picture in the same place and size.
    void setPicture(const std::string& name);
    const std::string& pictureName() const { return name_; }

    void paint(Painter& painter) const override;

protected:
    // `frame` is in points of the picture.
    void paintFrame(Painter& painter, const Rect& box, const Rect& frame) const;

private:
    std::string name_;
    const Picture* picture_;
    std::optional<Rect> frame_;
    std::optional<double> corner_;
};
