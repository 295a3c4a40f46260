/*
 * Draws the tribe building for a level and decides where a touch on it leads. Members go to their
 * tribe and others to the finder, while a locked building explains which level opens it.
 */
#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "features/home/BuildingView.h"
#include "features/navigation/TribeScenes.h"
#include "model/Player.h"
#include "scene/SceneManager.h"

TribeBuildingView::TribeBuildingView() : BuildingView("tribe", {100, 80}) {}

void TribeBuildingView::build(int level, std::optional<int>)
{
    // Higher levels keep the last picture: level 14 still shows number 10.
    constexpr int lastPicture = 10;
    const Image& picture = setPicture(level < 0 ? underConstructionPicture
                                                : concat("Home/Greenhouse", std::min(level, lastPicture), ".png"));
    touchArea = picture.bounds().grown(2.5);
}

void TribeBuildingView::release(int level)
{
    // Level 0 is not locked: it stands for a player who may join a tribe but has none.
    if (level != locked)
        return scenes.gotoScene(mainPlayer.isInTribe() ? TribeManagerParams::scenePath : TribeFinderParams::scenePath);
    explainLockedBuilding(Language.localizedString("Tribe building under construction description",
                                                   {{"level", Constants.UnlockLevel_Tribe}}),
                          "left", [] { Analytics::logEvent("Tribe under construction shown"); });
}
