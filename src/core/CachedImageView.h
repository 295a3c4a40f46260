#pragma once

#include "scene/Image.h"

// A picture that the server may have added or replaced: card art, avatars, offers. While it is being downloaded a
// placeholder stands in for it; position, size and depth stay as they are when it comes.
class CachedImageView : public Image {
public:
    struct Options {
        std::string name{};
        Size size{};
        Point anchor = Anchor::centre;
        // After a download only, and not if this view has been removed by then.
        Action onLoaded{};
        std::string id{};
    };

    explicit CachedImageView(const Options& options);

    bool showsPlaceholder() const;
};
