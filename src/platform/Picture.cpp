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

// A progressive picture comes in scans, and each takes as long as the whole. Encoders make about ten.
bool hasTooManyScans(std::string_view jpeg)
{
    constexpr std::string_view mark = "\xFF\xDA";
    constexpr int mostScans = 64;
    int scans = 0;
    for (auto at = jpeg.find(mark); at != jpeg.npos; at = jpeg.find(mark, at + mark.size()))
        ++scans;
    return scans > mostScans;
}

// Drops the notes, for each can unpack to megabytes. The names of chunks that matter begin with a capital letter, but
// for the one that makes a colour transparent.
std::string withoutNotes(std::string_view png)
{
    constexpr std::size_t signature = 8;
    constexpr std::size_t aroundContents = 12;
    std::string picture(png.substr(0, signature));
    for (std::size_t at = signature; at < png.size(); at += aroundContents + numberAt(png, at, 4)) {
        const std::string_view chunk = png.substr(at, aroundContents + numberAt(png, at, 4));
        if (chunk.size() >= aroundContents && (chunk[4] <= 'Z' || chunk.substr(4, 4) == "tRNS"))
            picture += chunk;
    }
    return picture;
}

// Null unless it is a picture that takes little to unpack, for a file of a few kilobytes can stand for gigabytes. The
// library isn't left to find out the format: what begins like one may go on as another.
Surface read(std::string_view file)
{
    constexpr std::size_t longestSide = 4096;
    const auto isBearable = [](std::optional<std::size_t> side) { return side && *side <= longestSide; };
    const auto with = [](SDL_Surface* (*load)(SDL_RWops*), std::string_view bytes) {
        SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
        Surface surface(load(source), SDL_FreeSurface);
        SDL_RWclose(source);
        return surface;
    };
    if (file.starts_with("\x89PNG") && isBearable(longerSideOfPng(file)))
        return with(IMG_LoadPNG_RW, withoutNotes(file));
    if (file.starts_with("\xFF\xD8") && isBearable(longerSideOfJpeg(file)) && !hasTooManyScans(file))
        return with(IMG_LoadJPG_RW, file);
    if (file.starts_with("BM") && isBearable(longerSideOfBmp(file)))
        return with(IMG_LoadBMP_RW, file);
    return {nullptr, SDL_FreeSurface};
}

// Shares the bitmap's pixels.
Surface surfaceOver(const Bitmap& bitmap, SDL_PixelFormatEnum format)
{
    return {SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(bitmap.pixels.data()), bitmap.width,
                                               bitmap.height, 32, bitmap.width * 4, format),
            SDL_FreeSurface};
}

} // namespace

std::optional<Bitmap> Bitmap::decode(std::string_view contents)
{
    const Surface file = read(contents);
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
