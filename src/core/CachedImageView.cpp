#include "core/CachedImageView.h"

#include "core/FileNames.h"
#include "core/ResourceManager.h"
#include "scene/Pictures.h"

CachedImageView::CachedImageView(const Options& options)
    : Image({.name = ResourceManager.hasPicture(options.name) ? options.name : Path_MissingImage,
             .size = options.size,
             .anchor = options.anchor,
             .id = options.id})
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
