#pragma once

#include "base/Geometry.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A picture file. Its pixels are loaded only when it is first drawn.
struct Picture {
    // Empty for a picture that is missing: the renderer draws a stand-in.
    std::string path{};
    // In points.
    Size size{};
    // If set, the picture may be stretched: its corners of this many points keep their size.
    double corner = 0;
};

// Pixels as 0xAARRGGBB, with the colours already multiplied by alpha.
struct Bitmap {
    int width = 0;
    int height = 0;
    std::vector<std::uint32_t> pixels{};

    // Nothing unless it is a whole PNG, JPEG or BMP picture of at most 4096 pixels each way.
    static std::optional<Bitmap> decode(std::string_view contents);
    // The same for a file, which may be missing.
    static std::optional<Bitmap> load(const std::string& path);
    bool savePng(const std::string& path) const;

    std::uint32_t at(int x, int y) const { return pixels[size_t(y) * width + x]; }

    Bitmap halved() const;
    Bitmap greyed() const;
    // As a mask: opaque where this one is white, clear where it is black.
    Bitmap asCoverage() const;
};
