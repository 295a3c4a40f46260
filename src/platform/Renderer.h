#pragma once

#include "platform/Frame.h"
#include "platform/Mesh.h"
#include "platform/Textures.h"

// Draws a draw list with SDL. Only the window sees this class.
class Renderer {
public:
    explicit Renderer(SDL_Renderer* renderer) : renderer_(renderer), textures_(renderer) {}

    // Brings the window up to date, and says whether there was anything to do: only what has changed is drawn again.
    // `toPixels` takes content coordinates into the window.
    bool draw(const DrawList& list, const Matrix& toPixels);
    // The next frame is drawn whole, for what the window shows may have been lost.
    void forgetFrame();
    // The pictures and texts of the list as bare copies: what drawing would cost without this layer.
    void copyPlainly(const DrawList& list, const Matrix& toPixels);

    // After the graphics card has lost them.
    void dropTextures();
    double textureMegabytes() const { return textures_.megabytes(); }

private:
    Frame frameOf(const DrawList& list);
    // What lies below this part of an item can't be seen.
    Rect solidArea(const DrawItem& item);
    void drawPatch(const Frame& frame, const Rect& patch);
    void draw(const DrawItem& item, const PictureDraw& picture);
    void draw(const DrawItem& item, const TextDraw& text);
    void draw(const DrawItem& item, const ShapeDraw& shape);
    void draw(const DrawItem& item, const SunbeamDraw& sunbeam);
    void draw(const DrawItem& item, const RadialGradientDraw& gradient);
    void draw(const DrawItem& item, const MaskBegin&);
    void draw(const DrawItem& item, const MaskEnd& mask);

    const Textures::Texture& textureOf(const DrawItem& item, const PictureDraw& picture);
    void setSmooth(SDL_Texture* texture, bool isSmooth);
    void drawMesh(SDL_Texture* texture, SDL_BlendMode blend);
    void clip();
    void clear(Uint8 alpha);
    void drawIntoWindow();
    void drawIntoLayer(int depth);
    Size windowSize() const;

    SDL_Renderer* renderer_;
    Textures textures_;
    Mesh mesh_;
    Matrix toPixels_;
    std::optional<Frame> shown_;
    // Of the window: all that is being drawn now stays within it.
    Rect area_;
    // The lowest keeps the window's picture, if that is so calm that it pays. There is one more for each depth of masks
    // inside masks.
    std::vector<Textures::Texture> layers_;
    bool isKept_ = false;
    int depth_ = 0;
};
