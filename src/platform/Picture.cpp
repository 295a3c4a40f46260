#include "platform/Picture.h"

#include "base/Files.h"

#include <SDL_image.h>
#include <memory>

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

std::uint32_t brightnessOf(std::uint32_t pixel)
{
    return ((pixel >> 16 & 255) * 77 + (pixel >> 8 & 255) * 150 + (pixel & 255) * 29) >> 8;
}

// The high byte comes first. What lies beyond the end counts as nothing.
std::size_t numberAt(std::string_view bytes, std::size_t start, std::size_t length)
{
    std::size_t number = 0;
    for (const unsigned char byte : bytes.substr(std::min(start, bytes.size()), length))
        number = number << 8 | byte;
    return number;
}

std::optional<std::size_t> longerSideOfPng(std::string_view bytes)
{
    constexpr std::size_t headerMark = 0x49484452;
    if (numberAt(bytes, 12, 4) != headerMark)
        return {};
    return std::max(numberAt(bytes, 16, 4), numberAt(bytes, 20, 4));
}

// Each segment has a mark and a length. The size stands in the one that begins the frame.
std::optional<std::size_t> longerSideOfJpeg(std::string_view bytes)
{
    for (std::size_t at = 2; numberAt(bytes, at, 1) == 0xFF; at += 2 + numberAt(bytes, at + 2, 2)) {
        const std::size_t mark = numberAt(bytes, at + 1, 1);
        if (mark >= 0xC0 && mark <= 0xC2)
            return std::max(numberAt(bytes, at + 5, 2), numberAt(bytes, at + 7, 2));
        // Only tables, notes and comments may come before it.
        if (mark != 0xC4 && mark != 0xDB && mark != 0xDD && mark != 0xFE && (mark & 0xF0) != 0xE0)
            break;
    }
    return {};
}

// Here the low byte comes first. A picture that is stored from the top down has a negative height.
std::size_t longerSideOfBmp(std::string_view bytes)
{
    const auto sideAt = [bytes](std::size_t start) {
        std::uint32_t side = 0;
        for (std::size_t at = start + 4; at > start; --at)
            side = side << 8 | numberAt(bytes, at - 1, 1);
        return std::min(side, -side);
    };
    return std::max(sideAt(18), sideAt(22));
}

// Nothing for any other format.
std::optional<std::size_t> longerSide(std::string_view bytes)
{
    if (bytes.starts_with("\x89PNG"))
        return longerSideOfPng(bytes);
    if (bytes.starts_with("\xFF\xD8"))
        return longerSideOfJpeg(bytes);
    return bytes.starts_with("BM") ? std::optional(longerSideOfBmp(bytes)) : std::nullopt;
}

// Asked before anything is unpacked, for a file of a few kilobytes can stand for gigabytes of pixels.
bool hasBearableSize(std::string_view bytes)
{
    constexpr std::size_t longestSide = 4096;
    const auto side = longerSide(bytes);
    return side && *side <= longestSide;
}

// Shares the bitmap's pixels.
Surface surfaceOver(const Bitmap& bitmap, SDL_PixelFormatEnum format)
{
    return {SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(bitmap.pixels.data()), bitmap.width,
                                               bitmap.height, 32, bitmap.width * 4, format),
            SDL_FreeSurface};
}

std::optional<Bitmap> unpack(std::string_view contents)
{
    const Surface file(IMG_Load_RW(SDL_RWFromConstMem(contents.data(), int(contents.size())), true), SDL_FreeSurface);
    if (!file)
        return {};
    Bitmap bitmap{file->w, file->h, std::vector<std::uint32_t>(size_t(file->w) * file->h)};
    const Surface surface = surfaceOver(bitmap, SDL_PIXELFORMAT_ARGB8888);
    SDL_SetSurfaceBlendMode(file.get(), SDL_BLENDMODE_NONE);
    if (!surface || SDL_BlitSurface(file.get(), nullptr, surface.get(), nullptr) != 0)
        return {};
    SDL_PremultiplyAlpha(bitmap.width, bitmap.height, SDL_PIXELFORMAT_ARGB8888, bitmap.pixels.data(), bitmap.width * 4,
                         SDL_PIXELFORMAT_ARGB8888, bitmap.pixels.data(), bitmap.width * 4);
    return bitmap;
}

} // namespace

std::optional<Bitmap> Bitmap::decode(std::string_view contents)
{
    return hasBearableSize(contents) ? unpack(contents) : std::nullopt;
}

std::optional<Bitmap> Bitmap::load(const std::string& path)
{
    const auto contents = readFile(path);
    return contents ? decode(*contents) : std::nullopt;
}

bool Bitmap::savePng(const std::string& path) const
{
    const Surface surface = surfaceOver(*this, SDL_PIXELFORMAT_RGB888);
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
