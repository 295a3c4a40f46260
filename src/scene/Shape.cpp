/*
 * Simple figures that hand the painter a box and a description of their look; circles and lines
 * are only `Shape`s with fitting options.
 */
#include "scene/Shape.h"

#include "scene/Painter.h"
#include "scene/Stage.h"

Shape::Shape(const Options& options)
    : Box(options.size, options.anchor, options.id), radius(options.radius), fill(options.fill), stroke(options.stroke),
      strokeWidth(options.strokeWidth)
{}

void Shape::paint(Painter& painter) const
{
    if (fill.a > 0 || strokeWidth > 0)
        painter.add(localBounds(), ShapeDraw{radius, fill, stroke, strokeWidth});
}

bool Shape::covers(Point point) const
{
    // A stroke alone takes no touches: without a fill, `isHitTestable` must be set.
    return (fill.a > 0 || isHitTestable) && Box::covers(point);
}

Circle::Circle(const Options& options)
    : Shape({.size = Size{2, 2} * options.radius,
             .radius = INFINITY, // round at any size
             .fill = options.fill,
             .stroke = options.stroke,
             .strokeWidth = options.strokeWidth,
             .id = options.id})
{}

Line::Line(const Options& options)
    : Shape({.size = {options.by.length(), options.width}, .fill = options.color, .anchor = Anchor::left})
{
    // The box is anchored at its left end, so it turns about the first point. A way of {3, 4}
    // gives a length of 5 and about 53 degrees.
    rotation = std::atan2(options.by.y, options.by.x) / toRadians(1);
}

Sunbeam::Sunbeam(const Options& options)
    : Box(Size{2, 2} * options.radius, Anchor::centre, {}), color(options.color), speed_(options.speed)
{
    ignoresTouches = true;
}

void Sunbeam::paint(Painter& painter) const
{
    // The box lies around the origin so that the matrix turns it about its own centre. At 12
    // degrees a second, a beat of 5000 gives 60.
    painter.add(Rect::around({}, size()), SunbeamDraw{color},
                Matrix::placing(localBounds().centre(), stage.beat() / 1000 * speed_));
}

RadialGradient::RadialGradient(const Options& options) : Box(options.size, Anchor::centre, {}), look_(options) {}

void RadialGradient::paint(Painter& painter) const
{
    painter.add(localBounds(), RadialGradientDraw{look_.inner, look_.outer, look_.innerRadius});
}
