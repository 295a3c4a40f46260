#pragma once

#include "scene/DisplayObject.h"

// A rectangle, with a radius a rounded one.
class Shape : public Box {
public:
    struct Options {
        Size size{};
        double radius = 0;
        Color fill = Color::white();
        Color stroke = Color::clear();
        double strokeWidth = 0;
        Point anchor = Anchor::centre;
        std::string id{};
    };

    explicit Shape(const Options& options);

    double radius;
    Color fill;
    Color stroke;
    double strokeWidth;

    void paint(Painter& painter) const override;
    bool covers(Point point) const override;
};

class Circle : public Shape {
public:
    struct Options {
        double radius = 0;
        Color fill = Color::white();
        Color stroke = Color::clear();
        double strokeWidth = 0;
        std::string id{};
    };

    explicit Circle(const Options& options);
};

// Its position is its first point.
class Line : public Shape {
public:
    struct Options {
        // The way from the first point to the second.
        Point by{};
        double width = 1;
        Color color = Color::white();
    };

    explicit Line(const Options& options);
};

// Rays of light from its centre. They turn slowly by themselves.
class Sunbeam : public Box {
public:
    struct Options {
        double radius = 100;
        Color color = Color::white();
        // Degrees a second.
        double speed = 12;
    };

    explicit Sunbeam(const Options& options);

    Color color;

    void paint(Painter& painter) const override;

private:
    double speed_;
};

// One colour in the middle that turns into another further out.
class RadialGradient : public Box {
public:
    struct Options {
        Size size{};
        Color inner = Color::white();
        Color outer = Color::white(0);
        // Where the change begins, in shares of the size.
        double innerRadius = 0;
    };

    explicit RadialGradient(const Options& options);

    void paint(Painter& painter) const override;

private:
    Options look_;
};
