#include "core/CommonScenes.h"
#include "data/GameData.h"
#include "features/battle/BattleOutComeView2.h"
#include "features/tutorial/TutorialHosts.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

#include <set>

namespace {

// By the names that the script has for them.
std::map<std::string, std::set<std::string>> keysInScript()
{
    std::map<std::string, std::set<std::string>> keys;
    for (const TutorialStep& step : gameData.tutorialData().steps) {
        if (!step.scene.empty() && (step.type == "action" || (step.type == "informative" && !step.key.empty())))
            keys[step.scene].insert(step.key);
        if (step.innerType == "action")
            keys[step.scene].insert(step.innerKey);
    }
    return keys;
}

std::set<std::string> keysOnOffer(TestGame& game, const std::string& scene)
{
    const DisplayObject* host = nullptr;
    if (scene.starts_with("Views.")) {
        game.open(HomeParams::scenePath);
        host = BattleOutComeView2::reopen({}).get();
    } else {
        game.open(scene, scenes.row(scene)->sampleParams());
        host = scenes.overlay() ? scenes.overlay() : scenes.current();
    }
    const auto keys = tutorialHosts.keysOf(*host);
    std::set<std::string> offered{keys.begin(), keys.end()};
    // For scripts that a server may send.
    for (const char* key :
         {"setupForTutorial", "cleanUpTutorialChanges", "clearUpAfterTutorial", "pointAtHeroPack", "showButtonTitles",
          "hideButtonTitles", "enableAllButtons", "setHUDVisibility", "cleanUpAfterTutorial"})
        offered.erase(key);
    return offered;
}

} // namespace

TEST(TutorialScript, ScreensOfferWhatTheStepsNameAndNothingElse)
{
    TestGame game({.player = TestGame::Who::Rich});
    for (const auto& [scene, keys] : keysInScript())
        EXPECT_EQ(keysOnOffer(game, scene), keys) << scene;
}

// An action waits for its own screen: on any other it would be over at once.
TEST(TutorialScript, EveryActionNamesItsScreenAndOnlyWhatCanWaitTooLongIsDropped)
{
    TestGame game;
    for (const TutorialStep& step : gameData.tutorialData().steps) {
        SCOPED_TRACE(step.id);
        EXPECT_TRUE(step.type != "action" || !step.scene.empty());
        // The way to one more quest, a visit to the mine, and seven fights that are counted.
        const bool endsWithItsLevel = step.id == 1550 || (step.id >= 1810 && step.id < 1900);
        EXPECT_TRUE(step.id <= 540 || step.type == "end" || (step.level && step.essential != endsWithItsLevel));
    }
    EXPECT_EQ(gameData.tutorialData().steps.back().type, "end");
}
