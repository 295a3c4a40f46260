/*
 * Keeps references to the objects on show and measures how much of an area they cover; references
 * whose object has gone are skipped in the sum and swept out at the next `add`.
 */
#include "ui/Exhibits.h"

void Exhibits::add(DisplayObject& object)
{
    std::erase_if(objects_, [](const Ref<DisplayObject>& old) { return !old; });
    objects_.emplace_back(object);
}

void Exhibits::dropWithin(const DisplayObject& view)
{
    std::erase_if(objects_, [&view](const Ref<DisplayObject>& object) { return object && object->isWithin(view); });
}

double Exhibits::areaWithin(const Rect& area) const
{
    // Objects that overlap one another each count in full, so the sum can exceed the area itself.
    double sum = 0;
    for (const Ref<DisplayObject>& object : objects_)
        if (object && object->isShowing())
            sum += area.overlap(object->contentBounds()).area();
    return sum;
}
