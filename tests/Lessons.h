#pragma once

#include "core/DataManager.h"
#include "core/Endpoints.h"
#include "features/tutorial/TutorialManager2.h"
#include "tests/TestGame.h"

// Gives the game this tutorial script in place of its own. The player stands at that step, whose id is its place.
inline void replaceScript(TestGame& game, const Json& steps, int from = 1)
{
    const Json mentors{{"Olive", {{"image", "Tutorial/GV-Olive.png"}, {"imageWidth", 110}, {"imageHeight", 128}}}};
    game.answer(API_TutorialExport, Json{{"images", mentors}, {"steps", steps}});
    DataManager.checkForUpdates({{"TutorialData", DataManager.moduleVersion("TutorialData") + 1}}, {}, {});
    game.advance(200);
    TutorialManager2.updateTutorialIndexAndId(from, from);
}

// The same for steps without ids. The player stands at the first.
inline void teach(TestGame& game, Json::Array steps)
{
    int id = 0;
    for (Json& step : steps)
        step.set("id", ++id);
    replaceScript(game, Json::array(std::move(steps)));
}
