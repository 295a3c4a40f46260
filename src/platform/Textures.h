#pragma once

#include "platform/DrawList.h"

#include <SDL_render.h>
#include <map>

// All that is drawn has its colours already multiplied by alpha, so that faded and filtered edges don't darken.
SDL_BlendMode premultipliedBlend();

// The pictures and texts on the graphics card. What hasn't been drawn for a while is dropped.
class Textures {
public:
    enum class Look { Plain, Grey, Coverage };

    struct Texture {
        std::unique_ptr<SDL_Texture, decltype(&SDL_DestroyTexture)> handle{nullptr, SDL_DestroyTexture};
        Size pixels{};
        bool isOpaque = false;
    };

    explicit Textures(SDL_Renderer* renderer);

    // Reads the pictures of the list that aren't here yet, side by side on all cores, and keeps all that the list
    // needs, though it may not be drawn again for long.
    void prepare(const DrawList& list);

    // `shownWidth` is in pixels. A picture that is shown much smaller than it is comes halved, or it would flicker.
    const Texture& of(const Picture& picture, Look look, double shownWidth);
    const Texture& of(const TextDraw& text, double scale);

    void endFrame();
    void clear();
    double megabytes() const;

private:
    struct PictureTextures {
        // In pixels. Only the file knows it.
        int width = 0;
        // As it was read, until the first texture is made of it.
        std::optional<Bitmap> unused{};
        int lastFrame = 0;
        // By their look, and how often they are halved.
        std::map<std::pair<Look, int>, Texture> versions{};
    };

    struct TextTexture : Texture {
        TextDraw text{};
        double scale = 0;
        int lastFrame = 0;
    };

    void read(const std::vector<const Picture*>& pictures);
    Texture upload(const Bitmap& bitmap) const;

    SDL_Renderer* renderer_;
    std::map<const Picture*, PictureTextures> pictures_;
    std::multimap<const TextLayout*, TextTexture> texts_;
    int frame_ = 0;
};
