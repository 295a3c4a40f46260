#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "features/battle/FightScenes.h"
#include "features/livebattle/LiveBattleManager.h"
#include "model/Player.h"
#include "model/Setting.h"
#include "tests/TestGame.h"
#include "ui/Spotlight.h"
#include "ui/ZNDialogView.h"

#include <gtest/gtest.h>

namespace {

// He knows nothing, and presses whatever is lit.
class LiveBattleLesson : public testing::Test {
protected:
    LiveBattleLesson() {}

    void enter(const char* state)
    {
        mainPlayer.setSettingForKey(Setting::isShowingTutorial, true);
        mainPlayer.setSettingForKey(Setting::activeTutorial, "liveBattle");
        mainPlayer.setSettingForKey(Setting::activeTutorialState, state);
        game.open(LiveBattleParams::scenePath);
        game.advance(500);
    }

    void pressOn()
    {
        if (game.shows("balloon"))
            game.tapAt({5, 5});
        else if (spotlight.isShowing())
            game.tapAt(game.get("darkness").position());
        game.advance(300);
    }

    static std::string state() { return mainPlayer.settings[Setting::activeTutorialState].text(); }

    // Until the lesson leads back to the opponents.
    void follow()
    {
        for (int presses = 0; presses < 300 && scenes.currentPath() == LiveBattleParams::scenePath; ++presses)
            pressOn();
        EXPECT_EQ(scenes.currentPath(), OpponentsParams::scenePath);
    }

    TestGame game{{.player = TestGame::Who::Rich}};
};

} // namespace

TEST_F(LiveBattleLesson, ThreeBattlesLeadOnByWhatIsLit)
{
    const std::int64_t gold = mainPlayer.gold;
    for (const auto& [lesson, next] :
         {std::pair("liveBattleState1", "liveBattleState2"), std::pair("liveBattleState2", "liveBattleHero"),
          std::pair("liveBattleHero", "liveBattleState3")}) {
        enter(lesson);
        follow();
        EXPECT_EQ(state(), next);
        EXPECT_EQ(battleManager.find(-1), nullptr);
    }
    EXPECT_EQ(mainPlayer.gold, gold);
}
