#pragma once

#include "platform/DrawList.h"
#include "platform/Mesh.h"
#include "platform/Textures.h"

// Draws a draw list with SDL. Only the window sees this class.
class Renderer {
public:
    explicit Renderer(SDL_Renderer* renderer) : renderer_(renderer), textures_(renderer) {}

    // `toPixels` takes content coordinates into the window.
    void draw(const DrawList& list, const Matrix& toPixels);
    // The pictures and texts of the list as bare copies: what drawing would cost without this layer.
    void copyPlainly(const DrawList& list, const Matrix& toPixels);

    // After the graphics card has lost them.
    void dropTextures();
    double textureMegabytes() const { return textures_.megabytes(); }

private:
    void draw(const DrawItem& item, const PictureDraw& picture);
    void draw(const DrawItem& item, const TextDraw& text);
    void draw(const DrawItem& item, const ShapeDraw& shape);
    void draw(const DrawItem& item, const SunbeamDraw& sunbeam);
    void draw(const DrawItem& item, const RadialGradientDraw& gradient);
    void draw(const DrawItem& item, const MaskBegin&);
    void draw(const DrawItem& item, const MaskEnd& mask);

    const Textures::Texture& textureOf(const DrawItem& item, const PictureDraw& picture);
    void drawMesh(SDL_Texture* texture, SDL_BlendMode blend);
    void clipTo(const Rect& clip);
    void drawIntoLayer(int depth);

    SDL_Renderer* renderer_;
    Textures textures_;
    Mesh mesh_;
    Matrix toPixels_;
    std::optional<Rect> clip_;
    // One window-sized layer for each depth of masks inside masks.
    std::vector<Textures::Texture> layers_;
    int maskDepth_ = 0;
};
