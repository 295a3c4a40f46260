#pragma once

#include "platform/DrawList.h"

#include <SDL_render.h>
#include <map>
#include <tuple>

// All that is drawn has its colours already multiplied by alpha, so that faded and filtered edges don't darken.
SDL_BlendMode premultipliedBlend();

// The pictures and texts on the graphics card. What hasn't been drawn for a while is dropped.
class Textures {
public:
    enum class Look { Plain, Grey, Coverage };

    struct Texture {
        std::unique_ptr<SDL_Texture, decltype(&SDL_DestroyTexture)> handle{nullptr, SDL_DestroyTexture};
        Size pixels{};
        int lastFrame = 0;
    };

    explicit Textures(SDL_Renderer* renderer) : renderer_(renderer) {}

    // `shownWidth` is in pixels. A picture that is shown much smaller than it is comes halved, or it would flicker.
    const Texture& of(const Picture& picture, Look look, double shownWidth);
    const Texture& of(const TextDraw& text, double scale);

    void endFrame();
    void clear();
    double megabytes() const;

private:
    struct TextTexture : Texture {
        TextDraw text{};
        double scale = 0;
    };

    Texture upload(const Bitmap& bitmap) const;

    SDL_Renderer* renderer_;
    std::map<const Picture*, double> pixelWidths_;
    std::map<std::tuple<const Picture*, Look, int>, Texture> pictures_;
    std::multimap<const TextLayout*, TextTexture> texts_;
    int frame_ = 0;
};
