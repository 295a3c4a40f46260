/*
 * Turns pictures and texts into textures and keeps them between frames. `prepare` reads what a
 * draw list needs and marks it as used, `of` makes a texture when it is first asked for, and
 * `endFrame` counts the frame and lets go of what has idled. Age is the distance between `frame_`
 * and an entry's `lastFrame`. A reference from `of` holds until `endFrame` or `clear` erases its
 * entry, since map nodes don't move.
 */
#include "platform/Textures.h"

#include "base/Log.h"

#include <atomic>
#include <malloc.h>
#include <thread>

namespace {

constexpr int idleFrames = 120;
constexpr double megabytesKept = 48;
constexpr int smallestLevel = 4;

// A pink chequerboard that nobody takes for art.
Bitmap standIn()
{
    constexpr int side = 32;
    Bitmap bitmap{side, side};
    // Squares of 8 pixels: index 40 is column 8 of row 1, so 1 + 0 is odd and it takes the first
    // colour.
    for (int index = 0; index < side * side; ++index)
        bitmap.pixels.push_back((index % side / 8 + index / side / 8) % 2 ? 0xFFFF40C0 : 0xFF502040);
    return bitmap;
}

Bitmap pixelsOf(const Picture& picture)
{
    auto bitmap = Bitmap::load(picture.path);
    // An empty path gets the chequerboard too, but no line in the log.
    if (!bitmap && !picture.path.empty())
        log("Unreadable picture", picture.path);
    return bitmap ? std::move(*bitmap) : standIn();
}

Bitmap prepared(Bitmap bitmap, Textures::Look look, int halvings)
{
    // Halving comes first, so that the look is worked out on fewer pixels.
    for (int step = 0; step < halvings; ++step)
        bitmap = bitmap.halved();
    if (look != Textures::Look::Plain)
        bitmap = look == Textures::Look::Grey ? bitmap.greyed() : bitmap.asCoverage();
    return bitmap;
}

} // namespace

Textures::Textures(SDL_Renderer* renderer) : renderer_(renderer)
{
    // Large pictures come and go. In the heap they would leave holes, and each thread that reads some has a heap. But
    // what every frame takes and gives back stays in it, for new memory is slow.
    mallopt(M_MMAP_THRESHOLD, 256 << 10);
    mallopt(M_ARENA_MAX, 1);
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
}

SDL_BlendMode premultipliedBlend()
{
    // The source counts in full because its alpha is already in it: white at half alpha is stored
    // as 0.5, and over 0.4 it gives 0.5 + 0.4 * 0.5 = 0.7.
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                      SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

void Textures::prepare(const DrawList& list)
{
    // A set, so that a picture drawn twice in the list is read once.
    std::set<const Picture*> unknown;
    for (const DrawItem& item : list) {
        const auto* drawn = std::get_if<PictureDraw>(&item.content);
        const auto* mask = std::get_if<MaskEnd>(&item.content);
        const Picture* picture = drawn ? drawn->picture : mask ? mask->picture : nullptr;
        if (const auto known = pictures_.find(picture); known != pictures_.end())
            known->second.lastFrame = frame_;
        else if (picture)
            unknown.insert(picture);
        // Marks the text's textures at all scales. Missing ones are made later, by `of`.
        if (const auto* text = std::get_if<TextDraw>(&item.content))
            for (auto [entry, last] = texts_.equal_range(text->layout.get()); entry != last; ++entry)
                entry->second.lastFrame = frame_;
    }
    read({unknown.begin(), unknown.end()});
}

void Textures::read(const std::vector<const Picture*>& pictures)
{
    std::vector<Bitmap> bitmaps(pictures.size());
    std::atomic<size_t> next = 0;
    const auto readNext = [&] {
        // Taking a number from `next` is atomic, so no two threads get the same slot and the
        // bitmaps need no lock.
        for (size_t index = next++; index < pictures.size(); index = next++)
            bitmaps[index] = pixelsOf(*pictures[index]);
    };
    {
        // This thread reads as well: 6 pictures on 4 cores start 3 helpers. The end of the block
        // joins them, and only then may the bitmaps be used.
        std::vector<std::jthread> helpers;
        for (size_t count = std::min<size_t>(pictures.size(), std::thread::hardware_concurrency()); count > 1; --count)
            helpers.emplace_back(readNext);
        readNext();
    }
    for (size_t index = 0; index < pictures.size(); ++index)
        pictures_[pictures[index]] = {bitmaps[index].width, std::move(bitmaps[index]), frame_};
}

const Textures::Texture& Textures::of(const Picture& picture, Look look, double shownWidth)
{
    if (!pictures_.contains(&picture))
        read({&picture});
    PictureTextures& textures = pictures_[&picture];
    textures.lastFrame = frame_;

    // Halves while the result is still at least 95% of the shown width. A picture 1000 wide shown
    // at 240 passes with 500 and 250 but not with 125, so the level is 2.
    int level = 0;
    while (level < smallestLevel && textures.width / double(2 << level) >= shownWidth * 0.95)
        ++level;

    const auto [entry, isNew] = textures.versions.try_emplace({look, level});
    if (isNew) {
        // The first version uses up the bitmap that `read` left; a later one, of another look or
        // level, reads the file again.
        Bitmap whole = textures.unused ? std::move(*textures.unused) : pixelsOf(picture);
        // Moving from an optional doesn't empty it. Without this the next version would be made of
        // the moved-from bitmap.
        textures.unused.reset();
        entry->second = upload(prepared(std::move(whole), look, level));
    }
    return entry->second;
}

const Textures::Texture& Textures::of(const TextDraw& text, double scale)
{
    // A layout may have several textures, told apart by scale and by the rest of the `TextDraw`.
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
    // It sees `frame_` after the count below: at frame 300, what was last drawn before frame 180
    // is idle.
    const auto isIdle = [this](const auto& entry) { return entry.second.lastFrame < frame_ - idleFrames; };
    if (++frame_ % idleFrames == 0)
        std::erase_if(texts_, isIdle);
    if (megabytes() <= megabytesKept)
        return;
    // One a frame, for it takes its time to give back memory.
    const auto oldest =
        std::ranges::min_element(pictures_, {}, [](const auto& entry) { return entry.second.lastFrame; });
    // If even the oldest picture is in recent use, the limit is exceeded rather than a picture
    // dropped that would soon be read again.
    if (oldest != pictures_.end() && isIdle(*oldest))
        pictures_.erase(oldest);
}

void Textures::clear()
{
    pictures_.clear();
    texts_.clear();
}

double Textures::megabytes() const
{
    double pixels = 0;
    for (const auto& [picture, textures] : pictures_)
        for (const auto& [version, texture] : textures.versions)
            pixels += texture.pixels.width * texture.pixels.height;
    for (const auto& [key, texture] : texts_)
        pixels += texture.pixels.width * texture.pixels.height;
    // Four bytes a pixel, so 1024 by 1024 pixels are 4 MB. Bitmaps still waiting in `unused`
    // aren't counted.
    return pixels * 4 / (1 << 20);
}

Textures::Texture Textures::upload(const Bitmap& bitmap) const
{
    const auto isSolid = [](std::uint32_t pixel) { return pixel >> 24 == 255; };
    Texture texture{.pixels = {bitmap.width, bitmap.height}, .isOpaque = std::ranges::all_of(bitmap.pixels, isSolid)};
    texture.handle.reset(
        SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, bitmap.width, bitmap.height));
    if (!texture.handle) {
        // The texture goes back with its size but a null handle. `of` keeps it like any other, so
        // it isn't tried again each frame.
        log("Could not make a texture:", SDL_GetError());
        return texture;
    }
    SDL_UpdateTexture(texture.handle.get(), nullptr, bitmap.pixels.data(), bitmap.width * 4);
    SDL_SetTextureScaleMode(texture.handle.get(), SDL_ScaleModeLinear);
    return texture;
}
