/*
 * Fills the mine's page with its hourly rate, its storage and a last row that is either a
 * countdown or an extraction percentage. refresh() paints everything from the player's mine and
 * ends with click(), which clockwise runs on clickEvent as well and so keeps the last row current
 * between refreshes.
 */
#include "features/home/MineView.h"

#include "core/ClockEvents.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "model/Player.h"
#include "rules/Amounts.h"

namespace {

std::string pictureAtLevel(int level)
{
    // Levels below 2 share picture 1, levels 2 and 3 picture 2, and from 4 on it is picture 3.
    return concat("Buildings/GV-mine", level < 2 ? 1 : level < 4 ? 2 : 3, ".png");
}

std::string timeUntil(Seconds end)
{
    const auto time = Toolbox::remainTimeFromNow(end);
    return Language.adjustNumber(concat(time.hours, " : ", time.minutes, " : ", time.seconds));
}

} // namespace

// The player may have no mine yet, so the page starts with the first picture until refresh() knows
// the level. The last row gets its caption from click().
MineView::MineView()
    : BuildingPage(pictureAtLevel(1), Language["gold building description"]),
      goldRate_(addFigure(Language["Gold per Hour"], Theme::goldIconImage, "goldRate")),
      storage_(addFigure(Language["Storage Limit"], capacityIcon, "storage")),
      extraction_(addFigure({}, "General/Golden-Time.png", "extraction"))
{
    addUpgrade(BuildingType::gold);
    addWorkers(BuildingType::gold);
    clickEvent.connect(life, [this] { click(); });
}

std::optional<std::string> MineView::lockNotice() const
{
    if (mainPlayer.goldBuilding)
        return {};
    return Language.localizedString("Mine Is Not Available", {{"level", Constants.UnlockLevel_Mine}});
}

void MineView::refresh(Pace)
{
    // Needs a mine to exist, which is the case in which lockNotice() returns nothing.
    const Building& mine = *mainPlayer.goldBuilding;
    setPicture(pictureAtLevel(mine.level));
    showBuilding(mine);
    goldRate_.setAmount(mine.benefitFromAssignedCards());
    storage_.setAmount(wholeAmount(mine.benefitFromLevel()));
    click();
}

// Reads no building, only the player's collection state, so it can run on the clock even while
// there is no mine.
void MineView::click()
{
    mainPlayer.updateGoldCollection();
    const std::optional<Seconds> allowedAt = mainPlayer.goldCollectionAllowedAt;
    const bool isWaiting = !mainPlayer.goldCollectionAllowed;
    // While waiting, the row also needs a known end time. This is what allows allowedAt to be
    // dereferenced below.
    extraction_.isVisible = mainPlayer.canShowMineExtractionDetails && (!isWaiting || allowedAt);
    if (!extraction_.isVisible)
        return;
    extraction_.caption->setText(Language[isWaiting ? "Mine Timer Label" : "Gold Extraction Label"]);
    extraction_.value->setText(isWaiting
                                   ? timeUntil(*allowedAt)
                                   : Language.localizedString("Gold Extraction Percentage",
                                                              {{"percent", mainPlayer.goldCollectionExtraction}}));
    extraction_.value->color = isWaiting ? Palette::sharpRedColor : Palette::darkBlueColor;
}
