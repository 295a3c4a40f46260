/*
 * Paints a draw list through SDL, if possible only where it differs from the list shown before. A
 * frame records which pixels each item may touch and which it surely hides; comparing two frames
 * gives the patches, and a patch is painted item by item under a clip. While changes are small,
 * painting goes into layer 0, which is then copied to the window, and otherwise straight to the
 * window. A mask opens one more layer, and its end cuts that to shape and lays it over the one
 * below.
 */
#include "platform/Renderer.h"

namespace {

constexpr Rect wholePicture{0, 0, 1, 1};

SDL_BlendMode glowBlend()
{
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD,
                                      SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD);
}

// Keeps of what is there only as much as the source is opaque.
SDL_BlendMode maskBlend()
{
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                      SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

// Texts are rendered at a few sizes only, so that one that grows or pulses isn't rendered anew in every frame.
double renderedZoom(double zoom)
{
    // The size rises only once a text would be stretched by more than 1.2: a zoom of 1.2 still
    // gives 1, but 1.3 gives 2. The clamp leaves 0.5, 1, 2 and 4, and turns a zoom of 0, whose
    // logarithm is minus infinity, into 0.5.
    return std::clamp(std::exp2(std::ceil(std::log2(zoom / 1.2))), 0.5, 4.0);
}

// All that an item can paint, but for the fringe of a pixel's width that smooths its edges.
Rect inkOf(const DrawItem& item)
{
    if (const auto* text = std::get_if<TextDraw>(&item.content)) {
        const Rect ink = text->layout->inkBox(text->paint);
        return {item.box.x + ink.x, item.box.y + ink.y, ink.width, ink.height};
    }
    const auto* shape = std::get_if<ShapeDraw>(&item.content);
    return shape ? item.box.grown(shape->strokeWidth / 2) : item.box;
}

Rect wholePixelsAround(const Rect& area)
{
    return Rect::spanning({std::floor(area.left()), std::floor(area.top())},
                          {std::ceil(area.right()), std::ceil(area.bottom())});
}

// Rounds inward, so that only fully covered pixels count: 0.3 to 2.1 becomes 1 to 2, where
// rounding outward gives 0 to 3. What hides other items must not claim a pixel that it covers in
// part.
Rect wholePixelsWithin(const Rect& area)
{
    const Point low{std::ceil(area.left()), std::ceil(area.top())};
    return {low.x, low.y, std::floor(area.right()) - low.x, std::floor(area.bottom()) - low.y};
}

Rect nearestPixels(const Rect& area)
{
    return Rect::spanning({std::round(area.left()), std::round(area.top())},
                          {std::round(area.right()), std::round(area.bottom())});
}

bool isUpright(const Matrix& matrix)
{
    return matrix.a > 0 && matrix.b == 0 && matrix.c == 0 && matrix.d > 0;
}

} // namespace

bool Renderer::draw(const DrawList& list, const Matrix& toPixels)
{
    // Above this share of the window, keeping its picture costs more than it saves.
    constexpr double largestChange = 0.6;
    const Rect window{0, 0, windowSize().width, windowSize().height};
    // Patches are of use only if the old picture lies where the new one would. Forgetting it here
    // also lets an unchanged list through the next test, so that it is drawn at its new place.
    if (toPixels != toPixels_ || (isKept_ && layers_[0].pixels != window.size()))
        forgetFrame();
    if (shown_ && shown_->list == list)
        return false;

    toPixels_ = toPixels;
    textures_.prepare(list);
    Frame frame = frameOf(list);
    std::vector<Rect> patches = shown_ ? frame.changesSince(*shown_) : std::vector{window};
    double changed = 0;
    for (const Rect& patch : patches)
        changed += patch.area();
    // In a window of 1000 by 500 pixels, patches of less than 300,000 pixels in all turn keeping
    // on.
    const bool wasKept = std::exchange(isKept_, changed < largestChange * window.area());
    // A frame that has just begun to keep its picture finds nothing current in layer 0, and one
    // drawn straight into the window can't build on what is there. Both are drawn whole.
    if (!isKept_ || !wasKept)
        patches = {window};
    for (const Rect& patch : patches)
        drawPatch(frame, patch);
    if (isKept_) {
        SDL_Texture* picture = layers_[0].handle.get();
        drawIntoWindow();
        SDL_SetTextureBlendMode(picture, SDL_BLENDMODE_NONE);
        SDL_RenderCopy(renderer_, picture, nullptr, nullptr);
    }
    shown_ = std::move(frame);
    textures_.endFrame();
    return true;
}

void Renderer::forgetFrame()
{
    shown_.reset();
    isKept_ = false;
}

Frame Renderer::frameOf(const DrawList& list)
{
    Frame frame{.list = list};
    int masks = 0;
    for (const DrawItem& item : list) {
        const Rect clip = nearestPixels(toPixels_ * item.clip);
        // The extra pixel makes room for the smoothed edge. Each item adds one area and one solid
        // rectangle, in list order, so that one index fits all three.
        frame.areas.push_back(wholePixelsAround((toPixels_ * item.matrix * inkOf(item)).grown(1)).overlap(clip));
        masks += std::holds_alternative<MaskBegin>(item.content) - std::holds_alternative<MaskEnd>(item.content);
        // A mask may let through what lies below.
        frame.solid.push_back(masks > 0 ? Rect{} : solidArea(item).overlap(clip));
    }
    return frame;
}

// Too small an answer costs only time, but too large a one would leave out something visible. So
// fading, turning, glowing or an unfinished wipe each rule a picture out, and texts, gradients and
// masks give nothing.
Rect Renderer::solidArea(const DrawItem& item)
{
    if (item.alpha < 1 || !isUpright(item.matrix))
        return {};
    const auto* picture = std::get_if<PictureDraw>(&item.content);
    if (picture && picture->tint.a >= 1 && picture->wipe >= 1 && !picture->glows && textureOf(item, *picture).isOpaque)
        return wholePixelsWithin(toPixels_ * item.matrix * item.box);
    const auto* shape = std::get_if<ShapeDraw>(&item.content);
    if (!shape || shape->fill.a < 1)
        return {};
    // Between its round corners lies a rectangle, in from the sides by this share of the radius.
    constexpr double inset = 0.3;
    // A round corner needs about 0.293 of its radius, which is 1 less the root of a half, so 0.3
    // is just enough. With a radius of 10 the rectangle's corner lies 3 in from both sides, 9.9
    // from the centre of the curve. One pixel more comes off for the smoothed edge.
    const double radius = std::min({shape->radius, item.box.width / 2, item.box.height / 2});
    return wholePixelsWithin((toPixels_ * item.matrix * item.box.grown(-radius * inset)).grown(radius > 0 ? -1 : 0));
}

void Renderer::drawPatch(const Frame& frame, const Rect& patch)
{
    drawIntoLayer(0);
    const std::vector<Frame::Part> parts = frame.partsIn(patch);
    // Black goes down first unless the lowest item hides the whole patch. Without it, the old
    // picture would stay wherever nothing opaque is drawn.
    if (parts.empty() || frame.solid[parts.front().item].overlap(patch) != patch) {
        area_ = patch;
        clear(255);
    }
    for (const auto& [index, area] : parts) {
        const DrawItem& item = frame.list[index];
        area_ = area;
        clip();
        // Shapes and gradients just add to the mesh begun here. Those that need another matrix or
        // a second pass begin it again.
        mesh_.begin(toPixels_ * item.matrix, item.alpha);
        std::visit([&](const auto& content) { draw(item, content); }, item.content);
    }
}

void Renderer::copyPlainly(const DrawList& list, const Matrix& toPixels)
{
    toPixels_ = toPixels;
    forgetFrame();
    drawIntoWindow();
    SDL_RenderClear(renderer_);
    for (const DrawItem& item : list) {
        const auto* text = std::get_if<TextDraw>(&item.content);
        const auto* picture = std::get_if<PictureDraw>(&item.content);
        if (!text && !picture)
            continue;
        const auto& texture = text ? textures_.of(*text, toPixels.a) : textureOf(item, *picture);
        const Rect box = toPixels * item.matrix * item.box;
        setSmooth(texture.handle.get(), true);
        SDL_SetTextureBlendMode(texture.handle.get(), premultipliedBlend());
        const SDL_FRect target{float(box.x), float(box.y), float(box.width), float(box.height)};
        SDL_RenderCopyF(renderer_, texture.handle.get(), nullptr, &target);
    }
}

void Renderer::dropTextures()
{
    textures_.clear();
    layers_.clear();
    // This has to go along with clearing the layers: while isKept_ is set, the next draw reads
    // layers_[0], which is gone now.
    forgetFrame();
}

void Renderer::draw(const DrawItem& item, const PictureDraw& picture)
{
    const Textures::Texture& texture = textureOf(item, picture);
    if (!texture.handle)
        return;
    const Rect place = toPixels_ * item.matrix * item.box;
    const Size source{texture.pixels.width * picture.source.width, texture.pixels.height * picture.source.height};
    // Copying without smoothing needs one texture pixel for each window pixel: upright, on whole
    // pixels and of the very same size. A picture of 64 pixels placed at 10.5 is smoothed.
    setSmooth(texture.handle.get(), !isUpright(item.matrix) || place != nearestPixels(place) || place.size() != source);

    const auto paint = [&](Color color, SDL_BlendMode blend) {
        mesh_.begin(toPixels_ * item.matrix, item.alpha);
        if (picture.wipe < 1)
            mesh_.addWipe(item.box, picture.source, picture.wipe, color);
        else if (picture.corner > 0)
            mesh_.addNineSlice(item.box, picture.source, picture.corner, picture.picture->size, color);
        else
            mesh_.addPicture(item.box, picture.source, color);
        drawMesh(texture.handle.get(), blend);
    };
    const bool isSolid = texture.isOpaque && item.alpha * picture.tint.a >= 1;
    // Brightness below 0 darkens through a grey tint: -0.25 gives a grey of 0.75. Above 0 this
    // tint stays as it is, and a second pass adds the picture to itself, for 0.25 with the tint
    // faded by 0.5.
    paint(picture.tint * Color::grey(std::min(1.0, 1 + picture.brightness)), picture.glows ? glowBlend()
                                                                             : isSolid     ? SDL_BLENDMODE_NONE
                                                                                           : premultipliedBlend());
    if (picture.brightness > 0)
        paint(picture.tint.faded(picture.brightness * 2), glowBlend());
}

void Renderer::draw(const DrawItem& item, const TextDraw& text)
{
    // Every graphics card has room for so many pixels. A line of a thousand letters is longer, and a little less sharp.
    constexpr double longestTexture = 8000;
    const double zoom = renderedZoom(std::max(item.matrix.xScale(), item.matrix.yScale()));
    const Rect ink = text.layout->inkBox(text.paint);
    // At a zoom of 1 and 2 pixels a point, ink 5000 points wide would need 10,000 pixels, so the
    // scale drops from 2 to 1.6.
    const double scale = std::min(toPixels_.a * zoom, longestTexture / std::max(ink.width, ink.height));
    const auto& texture = textures_.of(text, scale);
    if (!texture.handle)
        return;

    // The texture holds only the ink, so its origin moves from the box's corner to that of the
    // ink.
    Matrix matrix = toPixels_ * item.matrix * Matrix::placing({item.box.x + ink.x, item.box.y + ink.y});
    // On whole pixels a text is sharpest.
    const bool isExact = item.matrix.a == zoom && item.matrix.d == zoom && scale == toPixels_.a * zoom;
    setSmooth(texture.handle.get(), !isExact);
    if (isExact) {
        matrix.tx = std::round(matrix.tx);
        matrix.ty = std::round(matrix.ty);
    }
    mesh_.begin(matrix, item.alpha);
    mesh_.addPicture({0, 0, texture.pixels.width / scale, texture.pixels.height / scale}, wholePicture, Color::white());
    drawMesh(texture.handle.get(), premultipliedBlend());
}

void Renderer::draw(const DrawItem& item, const ShapeDraw& shape)
{
    mesh_.addShape(item.box, shape);
    drawMesh(nullptr, premultipliedBlend());
}

void Renderer::draw(const DrawItem& item, const SunbeamDraw& sunbeam)
{
    mesh_.addSunbeam(item.box, sunbeam);
    drawMesh(nullptr, premultipliedBlend());
}

void Renderer::draw(const DrawItem& item, const RadialGradientDraw& gradient)
{
    mesh_.addRadialGradient(item.box, gradient);
    drawMesh(nullptr, premultipliedBlend());
}

void Renderer::draw(const DrawItem&, const MaskBegin&)
{
    // All that follows up to the matching end gathers in this layer, which starts out transparent.
    drawIntoLayer(depth_ + 1);
    clear(0);
}

void Renderer::draw(const DrawItem& item, const MaskEnd& mask)
{
    const double shownWidth = item.box.width * item.matrix.xScale() * toPixels_.a;
    mesh_.addPicture(item.box, wholePicture, Color::white());
    drawMesh(textures_.of(*mask.picture, Textures::Look::Coverage, shownWidth).handle.get(), maskBlend());
    // The clip is upright, so a turned mask leaves its corners uncovered.
    if (item.matrix.b != 0 || item.matrix.c != 0) {
        mesh_.begin(toPixels_ * item.matrix, 1);
        mesh_.addSurroundings(item.box, Color::clear());
        drawMesh(nullptr, maskBlend());
    }

    // The reference outlives the switch of layers, since going down to a lower depth leaves the
    // size of layers_ as it is.
    const Textures::Texture& layer = layers_[depth_];
    drawIntoLayer(depth_ - 1);
    clip();
    // Layers are measured in window pixels, so this one goes back exactly where it was drawn,
    // without toPixels_.
    mesh_.begin({}, 1);
    mesh_.addPicture({0, 0, layer.pixels.width, layer.pixels.height}, wholePicture, Color::white());
    drawMesh(layer.handle.get(), premultipliedBlend());
}

// The larger stretch of the two axes counts, so that neither lacks pixels. A whole picture of 100
// by 50 points in a box of 200 by 50 is stretched by 2; at 2 pixels a point and no further zoom, a
// width of 400 is asked for.
const Textures::Texture& Renderer::textureOf(const DrawItem& item, const PictureDraw& picture)
{
    const Size natural = picture.picture->size;
    // The corners of a nine-slice aren't shrunk with the box.
    const double stretch = picture.corner > 0 ? 1
                                              : std::max(item.box.width / (natural.width * picture.source.width),
                                                         item.box.height / (natural.height * picture.source.height));
    const double zoom = std::max(item.matrix.xScale(), item.matrix.yScale()) * toPixels_.a;
    return textures_.of(*picture.picture, picture.isMonotone ? Textures::Look::Grey : Textures::Look::Plain,
                        natural.width * stretch * zoom);
}

void Renderer::setSmooth(SDL_Texture* texture, bool isSmooth)
{
    const SDL_ScaleMode wanted = isSmooth ? SDL_ScaleModeLinear : SDL_ScaleModeNearest;
    // Starts as the wanted mode, so that a failed query changes nothing.
    SDL_ScaleMode current = wanted;
    SDL_GetTextureScaleMode(texture, &current);
    if (current == wanted)
        return;
    // What SDL still holds back would change too.
    SDL_RenderFlush(renderer_);
    SDL_SetTextureScaleMode(texture, wanted);
}

void Renderer::drawMesh(SDL_Texture* texture, SDL_BlendMode blend)
{
    const auto setBlend = [&](SDL_BlendMode mode) {
        return (texture ? SDL_SetTextureBlendMode(texture, mode) : SDL_SetRenderDrawBlendMode(renderer_, mode)) == 0;
    };
    // SDL's last-resort software renderer knows only the stock modes.
    if (!setBlend(blend))
        setBlend(blend == maskBlend()   ? SDL_BLENDMODE_MOD
                 : blend == glowBlend() ? SDL_BLENDMODE_ADD
                                        : SDL_BLENDMODE_BLEND);
    mesh_.draw(renderer_, texture);
}

void Renderer::clip()
{
    const SDL_Rect pixels{int(area_.x), int(area_.y), int(area_.width), int(area_.height)};
    SDL_RenderSetClipRect(renderer_, &pixels);
}

void Renderer::clear(Uint8 alpha)
{
    clip();
    // Without blending, the alpha is written too. With it, clearing to 0 would leave the old
    // pixels in a mask's layer.
    SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_NONE);
    SDL_SetRenderDrawColor(renderer_, 0, 0, 0, alpha);
    SDL_RenderFillRect(renderer_, nullptr);
}

void Renderer::drawIntoWindow()
{
    SDL_SetRenderTarget(renderer_, nullptr);
    // SDL would take the same clip as before to lie where it lay in a layer, though the window counts rows from below.
    SDL_RenderSetClipRect(renderer_, nullptr);
}

void Renderer::drawIntoLayer(int depth)
{
    depth_ = depth;
    // So isKept_ has to be settled before anything is drawn: depth 0 means the window itself while
    // no picture is kept.
    if (depth == 0 && !isKept_)
        return drawIntoWindow();
    layers_.resize(std::max(layers_.size(), size_t(depth + 1)));
    Textures::Texture& layer = layers_[depth];
    if (const Size size = windowSize(); layer.pixels != size) {
        layer.pixels = size;
        // A new texture holds nothing of use yet. A mask's start clears its layer before use, and
        // layer 0 is drawn whole after a change of size.
        layer.handle.reset(SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET,
                                             int(size.width), int(size.height)));
    }
    SDL_SetRenderTarget(renderer_, layer.handle.get());
}

Size Renderer::windowSize() const
{
    int width = 0;
    int height = 0;
    // Counts pixels, which on a dense screen are more than the window's points.
    SDL_GetRendererOutputSize(renderer_, &width, &height);
    return {width, height};
}
