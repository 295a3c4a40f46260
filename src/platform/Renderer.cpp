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
    return std::clamp(std::exp2(std::ceil(std::log2(zoom / 1.2))), 0.5, 4.0);
}

} // namespace

void Renderer::draw(const DrawList& list, const Matrix& toPixels)
{
    textures_.prepare(list);
    toPixels_ = toPixels;
    drawIntoLayer(0);
    SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
    SDL_RenderClear(renderer_);
    for (const DrawItem& item : list) {
        clipTo(item.clip);
        mesh_.begin(toPixels_ * item.matrix, item.alpha);
        std::visit([&](const auto& content) { draw(item, content); }, item.content);
    }
    textures_.endFrame();
}

void Renderer::copyPlainly(const DrawList& list, const Matrix& toPixels)
{
    toPixels_ = toPixels;
    drawIntoLayer(0);
    SDL_RenderClear(renderer_);
    for (const DrawItem& item : list) {
        const auto* text = std::get_if<TextDraw>(&item.content);
        const auto* picture = std::get_if<PictureDraw>(&item.content);
        if (!text && !picture)
            continue;
        const auto& texture = text ? textures_.of(*text, toPixels.a) : textureOf(item, *picture);
        const Rect box = toPixels * item.matrix * item.box;
        const SDL_FRect target{float(box.x), float(box.y), float(box.width), float(box.height)};
        SDL_RenderCopyF(renderer_, texture.handle.get(), nullptr, &target);
    }
}

void Renderer::dropTextures()
{
    textures_.clear();
    layers_.clear();
}

void Renderer::draw(const DrawItem& item, const PictureDraw& picture)
{
    SDL_Texture* texture = textureOf(item, picture).handle.get();
    const auto paint = [&](Color color, SDL_BlendMode blend) {
        mesh_.begin(toPixels_ * item.matrix, item.alpha);
        if (picture.wipe < 1)
            mesh_.addWipe(item.box, picture.source, picture.wipe, color);
        else if (picture.corner > 0)
            mesh_.addNineSlice(item.box, picture.source, picture.corner, picture.picture->size, color);
        else
            mesh_.addPicture(item.box, picture.source, color);
        drawMesh(texture, blend);
    };
    if (!texture)
        return;
    paint(picture.tint * Color::grey(std::min(1.0, 1 + picture.brightness)),
          picture.glows ? glowBlend() : premultipliedBlend());
    if (picture.brightness > 0)
        paint(picture.tint.faded(picture.brightness * 2), glowBlend());
}

void Renderer::draw(const DrawItem& item, const TextDraw& text)
{
    const double zoom = renderedZoom(std::max(item.matrix.xScale(), item.matrix.yScale()));
    const double scale = toPixels_.a * zoom;
    const auto& texture = textures_.of(text, scale);
    if (!texture.handle)
        return;

    const Rect ink = text.layout->inkBox(text.paint);
    Matrix matrix = toPixels_ * item.matrix * Matrix::placing({item.box.x + ink.x, item.box.y + ink.y});
    // On whole pixels a text is sharpest.
    if (item.matrix.a == zoom && item.matrix.d == zoom) {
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

void Renderer::draw(const DrawItem& item, const MaskBegin&)
{
    drawIntoLayer(maskDepth_ + 1);
    clipTo(item.clip);
    SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_NONE);
    SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 0);
    SDL_RenderFillRect(renderer_, nullptr);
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

    const int depth = maskDepth_;
    drawIntoLayer(depth - 1);
    clipTo(item.clip);
    const auto& layer = layers_[depth - 1];
    mesh_.begin({}, 1);
    mesh_.addPicture({0, 0, layer.pixels.width, layer.pixels.height}, wholePicture, Color::white());
    drawMesh(layer.handle.get(), premultipliedBlend());
}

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

void Renderer::clipTo(const Rect& clip)
{
    if (clip_ == clip)
        return;
    clip_ = clip;
    const Rect area = toPixels_ * clip;
    const int left = int(std::lround(area.x));
    const int top = int(std::lround(area.y));
    // To SDL an empty rectangle means no clipping.
    const SDL_Rect pixels{left, top, std::max(1, int(std::lround(area.right())) - left),
                          std::max(1, int(std::lround(area.bottom())) - top)};
    SDL_RenderSetClipRect(renderer_, &pixels);
}

// Depth 0 is the window itself.
void Renderer::drawIntoLayer(int depth)
{
    maskDepth_ = depth;
    SDL_Texture* target = nullptr;
    if (depth > 0) {
        int width = 0;
        int height = 0;
        SDL_GetRendererOutputSize(renderer_, &width, &height);
        layers_.resize(std::max(layers_.size(), size_t(depth)));
        auto& layer = layers_[depth - 1];
        if (layer.pixels != Size{width, height}) {
            layer.pixels = {width, height};
            layer.handle.reset(
                SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, width, height));
        }
        target = layer.handle.get();
    }
    SDL_SetRenderTarget(renderer_, target);
    SDL_RenderSetClipRect(renderer_, nullptr);
    clip_.reset();
}
