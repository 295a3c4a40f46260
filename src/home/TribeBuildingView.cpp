/*
 * Draws the tribe's building at its level and, on release, opens a tribe scene or explains when
 * the building unlocks.
 */
#include "core/Constants.h"
#include "core/Language.h"
#include "home/BuildingView.h"
#include "player/Player.h"
#include "scene/SceneManager.h"

TribeBuildingView::TribeBuildingView() : BuildingView("tribe", {100, 80}) {}

void TribeBuildingView::build(int level, std::optional<int>)
{
    constexpr int lastPicture = 10;
    // Levels above 10 keep the last picture, so level 12 shows Home/Greenhouse10.png, while a
    // negative level shows the construction picture.
    const Image& picture = setPicture(level < 0 ? underConstructionPicture
                                                : concat("Home/Greenhouse", std::min(level, lastPicture), ".png"));
    touchArea = picture.bounds().grown(2.5);
}

void TribeBuildingView::release(int level)
{
    // A player without a tribe is led to the finder instead.
    if (level != locked)
        return scenes.gotoScene(mainPlayer.isInTribe() ? "Scenes.TribeManager" : "Scenes.TribeFinderScene");
    explainLockedBuilding(Language.localizedString("Tribe building under construction description",
                                                   {{"level", Constants.UnlockLevel_Tribe}}),
                          "left", "Tribe under construction shown");
}
