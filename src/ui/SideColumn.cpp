/*
 * Lays a pale rounded board over the given size, which stops touches, and a stripe along its
 * leading edge.
 */
#include "ui/SideColumn.h"

#include "core/Language.h"
#include "core/Palette.h"
#include "scene/Shape.h"

SideColumn::SideColumn(Size size)
{
    add<Shape>({}, {.size = size, .radius = 6, .fill = Palette::lightBlueColor}).blockTouches();
    add<Shape>({Language.mirrorX(-size.width / 2), 0},
               {.size = {3, size.height}, .fill = Palette::blueColor, .anchor = Language.leadingAnchor()});
}
