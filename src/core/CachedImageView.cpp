#include "core/CachedImageView.h"

#include "core/FileNames.h"
#include "core/ResourceManager.h"
#include "scene/Pictures.h"

CachedImageView::CachedImageView(const Options& options)
    : Image({.name = ResourceManager.hasPicture(options.name) ? options.name : Path_MissingImage,
             .size = options.size,
             .anchor = options.anchor,
             .id = options.id}),
      placeholderSize_(options.placeholderSize)
{
    if (pictureName() == options.name)
        return;
    // Notes a name that the art lacks, so that a misspelt one doesn't hide behind the placeholder.
    pictures.find(options.name);
    ResourceManager.fetchPicture(options.name, life.guard([this, options] {
        setPicture(options.name);
        callIfSet(options.onLoaded);
    }));
}

bool CachedImageView::showsPlaceholder() const
{
    return pictureName() == Path_MissingImage;
}

void CachedImageView::paint(Painter& painter) const
{
    if (!showsPlaceholder() || placeholderSize_.isEmpty())
        return Image::paint(painter);
    const Size whole = pictures.find(Path_MissingImage).size;
    paintFrame(painter, Rect::around(localBounds().centre(), placeholderSize_), {0, 0, whole.width, whole.height});
}
