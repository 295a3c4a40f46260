#include "ui/BaseView.h"

BaseView::BaseView(std::string name)
{
    id = std::move(name);
}

BaseView::~BaseView() = default;

bool BaseView::whitinArea(const Touch& touch) const
{
    // Measured in the parent, so that the area doesn't shrink with a pressed button.
    const Point away = (parent() ? parent()->contentToLocal(touch.position) : touch.position) - position();
    const Size reach = shownSize() * 0.75;
    return (std::abs(away.x) < reach.width && std::abs(away.y) < reach.height) ||
           covers(contentToLocal(touch.position));
}
