#pragma once

#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/ServerTime.h"
#include "features/navigation/HomeScreen.h"
#include "model/Player.h"
#include "scene/Image.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

inline HomeScreen& home()
{
    return *scenes.find<HomeScreen>();
}

// Every boost, offer and notice at once.
inline void startEverything()
{
    const Seconds now = serverNow();
    mainPlayer.xpBoost = Boost{21, now};
    mainPlayer.powerBoost = Boost{24, now};
    mainPlayer.bonusEndTime = now + hour;
    mainPlayer.activeBundleId = 1;
    mainPlayer.bundles[1].endTime = now + 2 * hour;
    mainPlayer.ladder = Ladder{.finishTime = now + 3 * hour};
    mainPlayer.saleInfo = {{now - 2 * hour, now - hour, 10}, {now, now + hour, 30}};
    mainPlayer.latestAppVersionForNotice = "99.1";
    Constants.StoreCompeition_Myket_EndTimestamp = now + 27 * hour;
    home().updateUI();
}

// The sample player at home.
class Home : public testing::Test {
protected:
    Home() { game.advance(100); }

    void comeHome(SceneParams params = {}) { game.open(HomeParams::scenePath, std::move(params)); }
    std::string pictureOf(const std::string& id) const { return game.get<Image>(id).pictureName(); }

    // Of the things of that name that are showing within another.
    int count(std::string_view name, std::string_view within = HomeParams::scenePath) const
    {
        int found = 0;
        game.get<Group>(within).forEachDescendant(
            [&](const DisplayObject& object) { found += object.id == name && object.isShowing(); });
        return found;
    }

    // As if the mine had been working for as long as this takes.
    static void letMineHold(std::int64_t gold)
    {
        const auto rate = double(mainPlayer.goldBuilding->benefitFromAssignedCards());
        mainPlayer.lastGoldCollectAt = serverNow() - Seconds(std::ceil(double(gold) * hour / rate));
        home().updateUI();
    }

    TestGame game{HomeParams::scenePath};
};
