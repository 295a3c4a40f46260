#pragma once

#include "platform/DrawList.h"

#include <SDL_render.h>
#include <vector>

// Triangles for the renderer, which has no shaders: every shape, wipe and gradient is built from them.
class Mesh {
public:
    // Empties the mesh. `toPixels` takes all points given from now on into the window.
    void begin(const Matrix& toPixels, double alpha);

    void addPicture(const Rect& box, const Rect& source, Color color);
    void addNineSlice(const Rect& box, const Rect& source, double corner, Size pictureSize, Color color);
    void addWipe(const Rect& box, const Rect& source, double share, Color color);
    void addShape(const Rect& box, const ShapeDraw& shape);
    // All around the box, as far as it could reach if it were turned.
    void addSurroundings(const Rect& box, Color color);
    void addSunbeam(const Rect& box, const SunbeamDraw& sunbeam);
    void addRadialGradient(const Rect& box, const RadialGradientDraw& gradient);

    void draw(SDL_Renderer* renderer, SDL_Texture* texture) const;

private:
    double pixelsPerPoint() const { return std::sqrt(std::abs(toPixels_.determinant())); }
    bool isUpright() const { return toPixels_.b == 0 && toPixels_.c == 0; }

    int addVertex(Point point, Color color, Point source = {});
    void addTriangle(int a, int b, int c);
    void addQuad(int a, int b, int c, int d);
    // Rings are closed rows of `count` vertices, named by their first.
    int addRoundedRing(const Rect& box, double radius, int stepsPerCorner, Color color);
    void fillRing(int ring, int count);
    void joinRings(int inner, int outer, int count);

    Matrix toPixels_;
    double alpha_ = 1;
    std::vector<SDL_Vertex> vertices_;
    std::vector<int> indices_;
};
