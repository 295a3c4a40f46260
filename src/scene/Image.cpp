/*
 * Draws a whole picture or one frame of a sheet into the image's box. The constructors settle the
 * size and the source, and `paint` hands them to `paintFrame`, which turns the frame into shares
 * of the picture and chooses the corners.
 */
#include "scene/Image.h"

#include "scene/Painter.h"
#include "scene/Pictures.h"

namespace {

// A side of 0 or less counts as not given: 50 by 0 for a picture of 200 by 100 becomes 50 by 25.
Size completed(Size wanted, Size own)
{
    if (wanted.width <= 0)
        return wanted.height <= 0 ? own : own * (wanted.height / own.height);
    return wanted.height <= 0 ? own * (wanted.width / own.width) : wanted;
}

} // namespace

Image::Image(const Options& options)
    : Box({}, options.anchor, options.id), tint(options.tint), name_(options.name), picture_(&pictures.find(name_)),
      corner_(options.corner)
{
    Box::setSize(completed(options.size, picture_->size));
}

Image::Image(const SpriteSheet& sheet, int frame)
    : Box(sheet.frame(frame).size(), Anchor::centre, {}), picture_(sheet.picture), frame_(sheet.frame(frame)),
      corner_(0)
{}

void Image::setPicture(const std::string& name)
{
    name_ = name;
    picture_ = &pictures.find(name);
    // The old frame was measured on the old picture; without it the new one is shown whole.
    frame_.reset();
}

void Image::paint(Painter& painter) const
{
    paintFrame(painter, localBounds(), frame_.value_or(Rect{0, 0, picture_->size.width, picture_->size.height}));
}

void Image::paintFrame(Painter& painter, const Rect& box, const Rect& frame) const
{
    if (wipe <= 0 || tint.a <= 0)
        return;
    const Size whole = picture_->size;
    const Rect source{frame.x / whole.width, frame.y / whole.height, frame.width / whole.width,
                      frame.height / whole.height};
    // At the picture's own size nothing is stretched, so no corners need keeping. Sheet frames
    // have corner 0 and stretch evenly.
    const double corner = box.size() == whole ? 0 : corner_.value_or(picture_->corner);
    painter.add(box, PictureDraw{picture_, source, tint, corner, brightness, wipe, isMonotone, glows});
}
