/*
 * Reads a size from text; a side that is no number becomes zero.
 */
#include "base/Geometry.h"

#include "base/Json.h"
#include "base/Strings.h"

Size Size::parse(std::string_view text)
{
    const auto sides = split(text, 'x');
    return sides.size() == 2 ? Size{Json(sides[0]).integer(), Json(sides[1]).integer()} : Size{};
}
