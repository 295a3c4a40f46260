/*
 * Shows a badge with gain and remaining time for each running boost, and ends boosts whose time is
 * up. Each `clickEvent` leads to a refresh, which compares the player's two boosts with their
 * badges: it adds, replaces or updates a badge, or lets it slide out and clears the boost in the
 * player's data. Experience is handled along with power before anything is placed, since the power
 * badge's slot depends on whether an experience badge is there.
 */
#include "features/home/BoostBadges.h"

#include "core/ClockEvents.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "core/Toolbox.h"
#include "data/GameData.h"
#include "features/home/HomeLayout.h"
#include "model/Player.h"
#include "scene/Image.h"
#include "scene/Shape.h"
#include "ui/Label.h"
#include "ui/Theme.h"

namespace {

constexpr Size badgeSize{104, 20};
constexpr int fadeTime = 300;
constexpr int slideTime = 600;

} // namespace

class BoostBadges::Badge final : public Group {
public:
    Badge(Boost::Kind kind, int shopItemId) : boostId(shopItemId)
    {
        const bool isPower = kind == Boost::Kind::Power;
        id = isPower ? "powerBoost" : "xpBoost";
        add<Shape>({}, {.size = badgeSize, .radius = badgeSize.height / 2, .fill = Theme::ink});
        add<Image>({}, {.name = isPower ? "Home/GV-home-golden-bar.png" : "Home/GV-home-bar.png",
                        .size = Rect::around({}, badgeSize).grown(-1).size(),
                        .corner = 0});
        items_ = add<Group>();
        time_ = items_->add<Label>({26, 0}, {.size = 10, .maxWidth = 44, .isLeftToRight = true, .id = id + ".time"});
        if (const BaseShopItem* item = findRow(gameData.baseShopItems(), shopItemId)) {
            items_->add<Image>({-41, 0}, {.name = item->image + "-small.png", .size = {0, 22}});
            items_->add<Label>({-13, 0}, {.text = Toolbox::percentage(item->multiplier),
                                          .size = 11,
                                          .maxWidth = 30,
                                          .isLeftToRight = true,
                                          .id = id + ".gain"});
        }
    }

    const int boostId;

    void showTime(Seconds left)
    {
        time_->setText(Language.adjustNumber(Toolbox::getRemainingTime(left, Toolbox::TimeStyle::small)));
    }

    void slideOut()
    {
        showTime(0);
        stage.moveTo(*items_, {.time = fadeTime, .alpha = 0});
        // The delay lets the contents fade first: the slide starts at 300 and ends at 900, and
        // only then does the badge remove itself.
        stage.moveBy(*this, {.time = slideTime, .delay = fadeTime, .x = -badgeSize.width, .onComplete = [this] {
                                 removeSelf();
                             }});
    }

private:
    Ref<Group> items_;
    Ref<Text> time_;
};

BoostBadges::BoostBadges()
{
    ignoresTouches = true;
    // They seem to slide under the level button.
    clip = Rect::around(HomeLayout::boostSlots[0], badgeSize)
               .joined(Rect::around(HomeLayout::boostSlots[1], badgeSize))
               .grown(2);
    clickEvent.connect(life, [this] { refresh(); });
}

void BoostBadges::refresh()
{
    // Read before `follow`, which may create the badge: a new one has to be put in its slot at
    // once, not slid there.
    const bool hadPowerBadge = bool(powerBadge_);
    follow(Boost::Kind::Experience, mainPlayer.xpBoost, xpBadge_);
    follow(Boost::Kind::Power, mainPlayer.powerBoost, powerBadge_);
    if (!powerBadge_)
        return;

    const Point slot = HomeLayout::boostSlots[xpBadge_ ? 1 : 0];
    // Beside an experience badge, power belongs in the second slot. Cancelling stops a move to the
    // first one that may still be running.
    if (xpBadge_ || !hadPowerBadge) {
        stage.cancel(*powerBadge_);
        powerBadge_->setPosition(slot);
    } else if (powerBadge_->position() != slot && !stage.isMoving(*powerBadge_)) {
        // The first slot has become free. The move waits while the leaving badge fades, and
        // `isMoving` keeps later refreshes from starting it over.
        stage.moveTo(*powerBadge_, {.time = slideTime, .delay = fadeTime, .y = slot.y});
    }
}

void BoostBadges::follow(Boost::Kind kind, std::optional<Boost>& boost, Ref<Badge>& badge)
{
    const Seconds left = boost ? secondsLeft(Boosts::endTime(Constants, kind, *boost)) : 0;
    if (left > 0) {
        if (!badge || badge->boostId != boost->id) {
            badge.remove();
            badge = add<Badge>(HomeLayout::boostSlots[0], kind, boost->id);
        }
        badge->showTime(left);
        return;
    }

    // The reference is emptied at once, so the slot counts as free while the badge is still
    // sliding out.
    if (badge)
        std::exchange(badge, {})->slideOut();
    // Clearing the boost makes this run once for each, also for one that ran out before it had a
    // badge. The power boost is already empty when the cards are gone through.
    if (std::exchange(boost, {}) && kind == Boost::Kind::Power)
        for (auto& [cardId, card] : mainPlayer.cards)
            card.applyPowerBoostToCard();
}
