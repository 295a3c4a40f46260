#include "platform/Textures.h"

#include "base/Log.h"

namespace {

constexpr int framesBetweenSweeps = 120;
constexpr double megabytesKept = 160;
constexpr int smallestLevel = 4;

// A pink chequerboard that nobody takes for art.
Bitmap standIn()
{
    constexpr int side = 32;
    Bitmap bitmap{side, side};
    for (int index = 0; index < side * side; ++index)
        bitmap.pixels.push_back((index % side / 8 + index / side / 8) % 2 ? 0xFFFF40C0 : 0xFF502040);
    return bitmap;
}

Bitmap pixelsOf(const Picture& picture)
{
    auto bitmap = Bitmap::load(picture.path);
    if (!bitmap && !picture.path.empty())
        log("Unreadable picture", picture.path);
    return bitmap ? std::move(*bitmap) : standIn();
}

Bitmap prepared(Bitmap bitmap, Textures::Look look, int halvings)
{
    for (int step = 0; step < halvings; ++step)
        bitmap = bitmap.halved();
    if (look != Textures::Look::Plain)
        bitmap = look == Textures::Look::Grey ? bitmap.greyed() : bitmap.asCoverage();
    return bitmap;
}

} // namespace

SDL_BlendMode premultipliedBlend()
{
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                      SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

const Textures::Texture& Textures::of(const Picture& picture, Look look, double shownWidth)
{
    // Only the file knows its width. What is read to learn that serves for the first texture too.
    std::optional<Bitmap> decoded;
    const auto [width, isUnseen] = pixelWidths_.try_emplace(&picture);
    if (isUnseen)
        width->second = decoded.emplace(pixelsOf(picture)).width;

    int level = 0;
    while (level < smallestLevel && width->second / (2 << level) >= shownWidth * 0.95)
        ++level;

    const auto [entry, isNew] = pictures_.try_emplace({&picture, look, level});
    if (isNew)
        entry->second = upload(prepared(decoded ? std::move(*decoded) : pixelsOf(picture), look, level));
    entry->second.lastFrame = frame_;
    return entry->second;
}

const Textures::Texture& Textures::of(const TextDraw& text, double scale)
{
    const auto [first, last] = texts_.equal_range(text.layout.get());
    auto entry = std::find_if(first, last, [&](const auto& candidate) {
        return candidate.second.scale == scale && candidate.second.text == text;
    });
    if (entry == last)
        entry =
            texts_.emplace(text.layout.get(), TextTexture{upload(text.layout->render(text.paint, scale)), text, scale});
    entry->second.lastFrame = frame_;
    return entry->second;
}

void Textures::endFrame()
{
    if (++frame_ % framesBetweenSweeps != 0)
        return;
    const auto isIdle = [this](const auto& entry) { return entry.second.lastFrame < frame_ - framesBetweenSweeps; };
    std::erase_if(texts_, isIdle);
    if (megabytes() > megabytesKept)
        std::erase_if(pictures_, isIdle);
}

void Textures::clear()
{
    pixelWidths_.clear();
    pictures_.clear();
    texts_.clear();
}

double Textures::megabytes() const
{
    double pixels = 0;
    for (const auto& [key, texture] : pictures_)
        pixels += texture.pixels.width * texture.pixels.height;
    for (const auto& [key, texture] : texts_)
        pixels += texture.pixels.width * texture.pixels.height;
    return pixels * 4 / (1 << 20);
}

Textures::Texture Textures::upload(const Bitmap& bitmap) const
{
    Texture texture{.pixels = {bitmap.width, bitmap.height}};
    texture.handle.reset(
        SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, bitmap.width, bitmap.height));
    if (!texture.handle) {
        log("Could not make a texture:", SDL_GetError());
        return texture;
    }
    SDL_UpdateTexture(texture.handle.get(), nullptr, bitmap.pixels.data(), bitmap.width * 4);
    SDL_SetTextureScaleMode(texture.handle.get(), SDL_ScaleModeLinear);
    return texture;
}
