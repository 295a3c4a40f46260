/*
 * Finds pictures by name, keeps them, and cuts sheets into frames. A name is sought among the
 * known pictures, then through `sourceResolver`, then among the density variants in the art
 * folder. The size comes from the list of art sizes or, failing that, from the bitmap and the
 * density in its file name. Failed searches are not remembered, so a file that turns up later is
 * found.
 */
#include "scene/Pictures.h"

#include "base/Files.h"
#include "base/Log.h"
#include "platform/Platform.h"

namespace {

const Picture& missingPicture()
{
    static const Picture picture{.size = {48, 48}};
    return picture;
}

// Name to [width, height] or [width, height, corner]. The art doesn't change while the program runs.
const Json& artSizes()
{
    // Read at the first call, so the art folder must be set by then.
    static const Json sizes = readJsonFile(platform.folders.art + "sizes.json");
    return sizes;
}

std::string withSuffix(std::string name, std::string_view suffix)
{
    // Without a dot `rfind` gives `npos`, and the minimum puts the suffix at the end.
    return name.insert(std::min(name.rfind('.'), name.size()), suffix);
}

std::optional<std::string> artFile(const std::string& name)
{
    for (const std::string& file : pictureFiles(name))
        if (fileExists(platform.folders.art + file))
            return platform.folders.art + file;
    return {};
}

double pixelsPerPoint(const std::string& path)
{
    return path.find("@4x.") != path.npos ? 4 : path.find("@2x.") != path.npos ? 2 : 1;
}

} // namespace

std::string pictureFileForScreen(const std::string& name)
{
    // Pixels per content unit: 1080 across a content width of 360 is 3, which is not above 3 and
    // so takes "@2x".
    const double density = platform.device.screen.width / platform.device.contentSize().width;
    const bool wantsFinest = density > 3 && platform.settings.imageQuality == "HD";
    return withSuffix(name, wantsFinest ? "@4x" : density > 1.5 ? "@2x" : "");
}

std::vector<std::string> pictureFiles(const std::string& name)
{
    if (!isSafeFileName(name))
        return {};
    // The plain file is not preferred even on a small screen: the window may grow.
    std::vector files{withSuffix(name, "@2x"), name, withSuffix(name, "@4x")};
    // Moves "@4x" to the front when this screen wants it, giving "@4x", "@2x", plain. Otherwise it
    // stays the last resort.
    if (files.back() == pictureFileForScreen(name))
        std::ranges::rotate(files, files.end() - 1);
    return files;
}

SpriteSheet SpriteSheet::grid(const std::string& pictureName, Size frameSize, int count)
{
    SpriteSheet sheet{&pictures.find(pictureName)};
    // At least one column, even for a frame wider than the picture, or the remainder below would
    // divide by zero.
    const int columns = std::max(1, int(sheet.picture->size.width / frameSize.width));
    for (int index = 0; index < count; ++index) {
        // With 4 columns, index 5 is column 1 of row 1.
        const Point corner{index % columns * frameSize.width, index / columns * frameSize.height};
        sheet.frames.push_back({.box = {corner.x, corner.y, frameSize.width, frameSize.height}});
    }
    return sheet;
}

Rect SpriteSheet::frame(int number) const
{
    if (frames.empty())
        return {0, 0, picture->size.width, picture->size.height};
    // Numbers 0 and 1 both give the first frame, and one past the end gives the last.
    return frames[std::clamp(number, 1, int(frames.size())) - 1].box;
}

int SpriteSheet::getFrameIndex(std::string_view name) const
{
    const auto found = std::ranges::find(frames, name, &Frame::name);
    return found == frames.end() ? 0 : int(found - frames.begin()) + 1;
}

std::vector<int> SpriteSheet::framesNamed(std::string_view stem) const
{
    // Sorted as numbers, so "run2" comes before "run10". Equal suffixes are both kept.
    std::multimap<int, int> bySuffix;
    for (int number = 1; const Frame& frame : frames) {
        if (frame.name.starts_with(stem))
            if (const auto suffix = Json(frame.name.substr(stem.size())).as<std::optional<int>>())
                bySuffix.emplace(*suffix, number);
        // Counts frames that don't match too, because the result holds positions in the whole
        // sheet.
        ++number;
    }
    std::vector<int> numbers;
    for (const auto& [suffix, number] : bySuffix)
        numbers.push_back(number);
    return numbers;
}

const Picture& Pictures::find(const std::string& name)
{
    if (const Picture* picture = locate(name))
        return *picture;
    if (missing_.insert(name).second)
        log("Missing picture", name);
    return missingPicture();
}

bool Pictures::exists(const std::string& name)
{
    return locate(name) != nullptr;
}

void Pictures::forget(const std::string& name)
{
    // The Picture itself stays in `all_`, so pointers to it hold. A new search makes another one,
    // with a mask of its own.
    byName_.erase(name);
}

const SpriteSheet& Pictures::sheet(const std::string& name)
{
    const auto [entry, isNew] = sheets_.try_emplace(name);
    SpriteSheet& sheet = entry->second;
    if (isNew) {
        sheet.picture = &find(name + ".png");
        const Json descriptor = readJsonFile(platform.folders.art + name + ".json");
        // Brings the descriptor's units to points: a width of 512 for a picture of 256 points
        // halves each frame's box.
        const double scale = sheet.picture->size.width / descriptor["width"].number(1);
        for (const Json& frame : descriptor["frames"].items()) {
            const auto length = [&](const char* key) { return frame[key].number() * scale; };
            sheet.frames.push_back(
                {frame["name"].text(), {length("x"), length("y"), length("width"), length("height")}});
        }
    }
    return sheet;
}

bool Pictures::isWhiteAt(const Picture& picture, Point share)
{
    // A failed load is stored as well and not tried again; such a mask lets everything through.
    if (!masks_.contains(&picture))
        masks_[&picture] = Bitmap::load(picture.path);
    const auto& bitmap = masks_[&picture];
    if (!bitmap)
        return true;
    // A share of 1 gives the last column or row, not the one after it.
    const auto pixel = bitmap->at(int(share.x * (bitmap->width - 1)), int(share.y * (bitmap->height - 1)));
    return (pixel & 255) >= 128;
}

const Picture* Pictures::locate(const std::string& name)
{
    if (const auto known = byName_.find(name); known != byName_.end())
        return known->second;

    std::optional<std::string> path = name;
    if (!name.starts_with('/')) {
        // Asked before the art folder, so a replacement wins over the file that came with the
        // game. Whole paths skip both.
        path = sourceResolver ? sourceResolver(name) : std::nullopt;
        if (!path)
            path = artFile(name);
    }
    if (!path)
        return nullptr;

    const Json& listed = artSizes()[name];
    Picture picture{*path, {listed[0].number(), listed[1].number()}, listed[2].number()};
    if (picture.size.isEmpty()) {
        const auto bitmap = Bitmap::load(*path);
        if (!bitmap)
            return nullptr;
        // 200 pixels from an "@2x" file are 100 points.
        picture.size = Size{bitmap->width, bitmap->height} * (1 / pixelsPerPoint(*path));
    }
    // Adding to the end of a deque leaves its elements in place, so earlier pointers stay good.
    return byName_[name] = &all_.emplace_back(std::move(picture));
}
