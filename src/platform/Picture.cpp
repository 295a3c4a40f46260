#include "platform/Picture.h"

#include <SDL_image.h>
#include <memory>

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

std::uint32_t brightnessOf(std::uint32_t pixel)
{
    return ((pixel >> 16 & 255) * 77 + (pixel >> 8 & 255) * 150 + (pixel & 255) * 29) >> 8;
}

} // namespace

std::optional<Bitmap> Bitmap::load(const std::string& path)
{
    const Surface file(IMG_Load(path.c_str()), SDL_FreeSurface);
    const Surface surface(file ? SDL_ConvertSurfaceFormat(file.get(), SDL_PIXELFORMAT_ARGB8888, 0) : nullptr,
                          SDL_FreeSurface);
    if (!surface)
        return {};
    Bitmap bitmap{surface->w, surface->h, std::vector<std::uint32_t>(size_t(surface->w) * surface->h)};
    SDL_PremultiplyAlpha(bitmap.width, bitmap.height, SDL_PIXELFORMAT_ARGB8888, surface->pixels, surface->pitch,
                         SDL_PIXELFORMAT_ARGB8888, bitmap.pixels.data(), bitmap.width * 4);
    return bitmap;
}

bool Bitmap::savePng(const std::string& path) const
{
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(pixels.data()), width, height,
                                                             32, width * 4, SDL_PIXELFORMAT_RGB888),
                          SDL_FreeSurface);
    return surface && IMG_SavePNG(surface.get(), path.c_str()) == 0;
}

Bitmap Bitmap::halved() const
{
    Bitmap half{(width + 1) / 2, (height + 1) / 2};
    half.pixels.reserve(size_t(half.width) * half.height);
    for (int y = 0; y < height; y += 2) {
        for (int x = 0; x < width; x += 2) {
            const int nextX = std::min(x + 1, width - 1);
            const int nextY = std::min(y + 1, height - 1);
            // Every second channel at a time, so that each sum has room.
            constexpr std::uint32_t lanes = 0x00FF00FF;
            std::uint32_t low = 0;
            std::uint32_t high = 0;
            for (const std::uint32_t pixel : {at(x, y), at(nextX, y), at(x, nextY), at(nextX, nextY)}) {
                low += pixel & lanes;
                high += pixel >> 8 & lanes;
            }
            half.pixels.push_back((low >> 2 & lanes) | (high >> 2 & lanes) << 8);
        }
    }
    return half;
}

Bitmap Bitmap::greyed() const
{
    Bitmap grey = *this;
    for (std::uint32_t& pixel : grey.pixels)
        pixel = (pixel & 0xFF000000) | brightnessOf(pixel) * 0x010101;
    return grey;
}

Bitmap Bitmap::asCoverage() const
{
    Bitmap coverage = *this;
    for (std::uint32_t& pixel : coverage.pixels)
        pixel = brightnessOf(pixel) * 0x01010101;
    return coverage;
}
