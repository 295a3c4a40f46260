/*
 * Forces the title font, and fills in the ink outline where the given one is fully transparent.
 */
#include "ui/Label.h"

#include "ui/Theme.h"

namespace {

Text::Options outlined(Text::Options options)
{
    options.font = Font::Title;
    if (options.outline.a == 0)
        options.outline = Theme::ink;
    return options;
}

} // namespace

Label::Label(Options options) : Text(outlined(std::move(options))) {}
