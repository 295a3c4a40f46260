/*
 * Turns pictures, shapes and effects into triangles and hands them to SDL in one call. A round
 * starts with begin, goes on with the add methods, which append to the same vertices and indices,
 * and ends with draw. Most outlines are rings of vertices that are filled or joined to one
 * another; a soft edge is a strip between a coloured ring and a clear one. Each vertex passes
 * through addVertex, which applies the matrix and alpha given to begin.
 */
#include "platform/Mesh.h"

#include <array>

namespace {

// The point at these shares of the rectangle's width and height.
Point within(const Rect& rect, Point share)
{
    return {rect.x + rect.width * share.x, rect.y + rect.height * share.y};
}

// Clockwise from twelve o'clock.
Point direction(double turns)
{
    // The cosine is negated because y grows downwards: 0 turns point to (0, -1) and a quarter turn
    // to (1, 0).
    return {std::sin(toRadians(turns * 360)), -std::cos(toRadians(turns * 360))};
}

// Where a ray from the middle of a square leaves it, in shares of the square.
Point edgeShare(double turns)
{
    // Dividing by the longer component brings it to exactly 0.5. An eighth of a turn so ends in
    // the top right corner, at (1, 0).
    const Point ray = direction(turns);
    return Point{0.5, 0.5} + ray * (0.5 / std::max(std::abs(ray.x), std::abs(ray.y)));
}

} // namespace

// Must come before anything is added, since matrix and alpha are worked into the vertices at once
// and not at the drawing.
void Mesh::begin(const Matrix& toPixels, double alpha)
{
    toPixels_ = toPixels;
    alpha_ = alpha;
    vertices_.clear();
    indices_.clear();
}

// Tilted edges are smoothed by a fringe one pixel wide that fades to nothing.
void Mesh::addPicture(const Rect& box, const Rect& source, Color color)
{
    // Both rings take the same corners of the source, so the fringe goes on with the picture's
    // edge while it fades.
    const auto ring = [&](const Rect& edge, Color shade) {
        const int first = int(vertices_.size());
        for (const Point share : {Point{0, 0}, Point{1, 0}, Point{1, 1}, Point{0, 1}})
            addVertex(within(edge, share), shade, within(source, share));
        return first;
    };
    const int inside = ring(box, color);
    fillRing(inside, 4);
    if (!isUpright())
        joinRings(inside, ring(box.grown(1 / pixelsPerPoint()), Color::clear()), 4);
}

void Mesh::addNineSlice(const Rect& box, const Rect& source, double corner, Size pictureSize, Color color)
{
    const auto cuts = [](double share) { return std::array{0.0, share, 1 - share, 1.0}; };
    // In a box too small for them the corners shrink, and stay round.
    const double shown = std::min({corner, box.width / 2, box.height / 2});
    // With a corner of 10, a box 100 wide is cut at 0.1 and 0.9, while a whole picture 40 wide is
    // cut at 0.25 and 0.75. The corners thus keep their size and only the middle stretches.
    const auto boxX = cuts(shown / box.width);
    const auto boxY = cuts(shown / box.height);
    const auto sourceX = cuts(corner / (pictureSize.width * source.width));
    const auto sourceY = cuts(corner / (pictureSize.height * source.height));

    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            const int vertex = addVertex(within(box, {boxX[column], boxY[row]}), color,
                                         within(source, {sourceX[column], sourceY[row]}));
            // Vertices lie in rows of four, so the one before is to the left, four back is above,
            // and five back is above and to the left.
            if (row > 0 && column > 0)
                addQuad(vertex - 5, vertex - 4, vertex, vertex - 1);
        }
    }
}

void Mesh::addWipe(const Rect& box, const Rect& source, double share, Color color)
{
    const auto addAt = [&](Point place) { return addVertex(within(box, place), color, within(source, place)); };
    const int centre = addAt({0.5, 0.5});
    addAt(edgeShare(0));
    // Steps of an eighth put a vertex on each corner of the box that the wipe passes; between them
    // the edge is straight. A share of 0.3 ends its triangles at 0.125, 0.25 and 0.3, and a share
    // of 0 makes none.
    for (double turns = 0; turns < share; turns += 0.125) {
        const int vertex = addAt(edgeShare(std::min(turns + 0.125, share)));
        addTriangle(centre, vertex - 1, vertex);
    }
}

// All its edges have such a fringe, but for upright ones without a round corner.
void Mesh::addShape(const Rect& box, const ShapeDraw& shape)
{
    const double scale = pixelsPerPoint();
    const double radius = std::min({shape.radius, box.width / 2, box.height / 2});
    const double fringe = radius == 0 && isUpright() ? 0 : 0.5 / scale;
    // Rounder corners get more steps: a radius of 16 pixels gives 6, and so 28 vertices in a ring.
    // A sharp corner needs one vertex.
    const int steps = radius == 0 ? 0 : std::clamp(int(std::sqrt(radius * scale) * 1.5), 3, 24);
    const int count = 4 * (steps + 1);
    const auto ring = [&](double margin, Color color) {
        // An inward margin stops at the middle of the shorter side, or the ring would turn inside
        // out.
        margin = std::max(margin, -std::min(box.width, box.height) / 2);
        return addRoundedRing(box.grown(margin), radius == 0 ? 0 : std::max(0.0, radius + margin), steps, color);
    };

    if (shape.fill.a > 0) {
        const int inside = ring(-fringe, shape.fill);
        fillRing(inside, count);
        if (fringe > 0)
            joinRings(inside, ring(fringe, Color::clear()), count);
    }
    if (shape.strokeWidth > 0 && shape.stroke.a > 0) {
        // The stroke lies half inside the edge and half outside. At least a fringe's width is kept
        // on either side, so that the four rings never cross: a width of 2 at one pixel per point
        // puts them at -1.5, -0.5, 0.5 and 1.5.
        const double half = std::max(shape.strokeWidth / 2, fringe);
        const int rings[] = {ring(-half - fringe, Color::clear()), ring(-half + fringe, shape.stroke),
                             ring(half - fringe, shape.stroke), ring(half + fringe, Color::clear())};
        for (int index = 0; index < 3; ++index)
            joinRings(rings[index], rings[index + 1], count);
    }
}

void Mesh::addSurroundings(const Rect& box, Color color)
{
    // The box itself stays unpainted; only the band around it is filled, as far out as its width
    // and height together.
    const int inner = addRoundedRing(box, 0, 0, color);
    joinRings(inner, addRoundedRing(box.grown(box.width + box.height), 0, 0, color), 4);
}

void Mesh::addSunbeam(const Rect& box, const SunbeamDraw& sunbeam)
{
    const auto at = [&](double turns, double reach) { return within(box, Point{0.5, 0.5} + direction(turns) * reach); };
    constexpr int rays = 14;
    // Of the soft edge, where a ray begins; it narrows as the ray fades.
    const double fringe = 3 / (pixelsPerPoint() * box.width);
    for (int ray = 0; ray < rays; ++ray) {
        const double middle = double(ray) / rays;
        // Wide and narrow rays alternate, and as their number is even they do so all the way
        // round. Half widths of 0.42 and 0.3 of the spacing leave gaps between neighbours.
        const double spread = (ray % 2 == 0 ? 0.42 : 0.3) / rays;
        const int centre = addVertex(box.centre(), sunbeam.color);
        const int ridge = addVertex(at(middle, 0.28), sunbeam.color.faded(0.7));
        const int tip = addVertex(at(middle, 0.5), Color::clear());
        for (const int side : {-1, 1}) {
            const double turns = middle + side * spread;
            const int edge = addVertex(at(turns, 0.5), Color::clear());
            addTriangle(centre, ridge, edge);
            addTriangle(ridge, tip, edge);
            // The soft side of the ray: its third corner stands three pixels from the centre, at a
            // right angle to the ray's edge.
            addTriangle(centre, edge, addVertex(at(turns + side * 0.25, fringe), Color::clear()));
        }
    }
}

void Mesh::addRadialGradient(const Rect& box, const RadialGradientDraw& gradient)
{
    // A multiple of eight, so that the last ring meets the corners of the box.
    constexpr int count = 64;
    constexpr double outerRadius = 0.5;
    const auto ring = [&](double radius) {
        const int first = int(vertices_.size());
        for (int step = 0; step < count; ++step) {
            const double turns = double(step) / count;
            // No vertex goes beyond the box. The last ring asks for a radius of 1, more than the
            // 0.71 to a corner, and so follows the box's edge.
            const double reach = std::min(radius, (edgeShare(turns) - Point{0.5, 0.5}).length());
            const double share = (reach - gradient.innerRadius) / (outerRadius - gradient.innerRadius);
            addVertex(within(box, Point{0.5, 0.5} + direction(turns) * reach),
                      gradient.inner.mixed(gradient.outer, std::clamp(share, 0.0, 1.0)));
        }
        return first;
    };
    const int inner = ring(gradient.innerRadius);
    const int outer = ring(outerRadius);
    fillRing(inner, count);
    joinRings(inner, outer, count);
    // The circle leaves the corners of the box open; they are filled only if the outer colour can
    // be seen.
    if (gradient.outer.a > 0)
        joinRings(outer, ring(1), count);
}

void Mesh::draw(SDL_Renderer* renderer, SDL_Texture* texture) const
{
    if (!indices_.empty())
        SDL_RenderGeometry(renderer, texture, vertices_.data(), int(vertices_.size()), indices_.data(),
                           int(indices_.size()));
}

int Mesh::addVertex(Point point, Color color, Point source)
{
    // Colours are stored already multiplied by alpha: full red at half alpha becomes 128, 0, 0,
    // 128. Texture places are kept between 0 and 1.
    const double alpha = std::clamp(color.a * alpha_, 0.0, 1.0);
    const auto premultiplied = [alpha](double part) { return Uint8(std::clamp(part, 0.0, 1.0) * alpha * 255 + 0.5); };
    const Point pixel = toPixels_ * point;
    vertices_.push_back({{float(pixel.x), float(pixel.y)},
                         {premultiplied(color.r), premultiplied(color.g), premultiplied(color.b), premultiplied(1)},
                         {float(std::clamp(source.x, 0.0, 1.0)), float(std::clamp(source.y, 0.0, 1.0))}});
    return int(vertices_.size()) - 1;
}

void Mesh::addTriangle(int a, int b, int c)
{
    indices_.insert(indices_.end(), {a, b, c});
}

void Mesh::addQuad(int a, int b, int c, int d)
{
    // The corners must be given in order around the quad, since it is split along the line from a
    // to c.
    indices_.insert(indices_.end(), {a, b, c, a, c, d});
}

int Mesh::addRoundedRing(const Rect& box, double radius, int stepsPerCorner, Color color)
{
    const int first = int(vertices_.size());
    const Rect centres = box.grown(-radius);
    constexpr Point corners[] = {{1, 0}, {1, 1}, {0, 1}, {0, 0}};
    for (int corner = 0; corner < 4; ++corner) {
        for (int step = 0; step <= stepsPerCorner; ++step) {
            // Each corner sweeps a quarter turn, beginning at the top right, where twelve o'clock
            // leads to three. The maximum avoids dividing by zero for sharp corners.
            const double turns = (corner + double(step) / std::max(stepsPerCorner, 1)) / 4;
            addVertex(within(centres, corners[corner]) + direction(turns) * radius, color);
        }
    }
    return first;
}

void Mesh::fillRing(int ring, int count)
{
    // A fan from the ring's first vertex, which fits only outlines without dents.
    for (int step = 2; step < count; ++step)
        addTriangle(ring, ring + step - 1, ring + step);
}

void Mesh::joinRings(int inner, int outer, int count)
{
    for (int step = 0; step < count; ++step) {
        // The last step wraps round to close the band. Both rings need the same count and the same
        // starting direction, or the band would twist.
        const int next = (step + 1) % count;
        addQuad(inner + step, outer + step, outer + next, inner + next);
    }
}
