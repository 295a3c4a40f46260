#include "Scenes.h"
#include "cards/CardView.h"
#include "core/Language.h"
#include "home/DepartmentofLabor.h"
#include "platform/DrawList.h"
#include "scene/Pictures.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// The sweep: every row of the scene table is opened, tapped all over, and closed in the middle of whatever it is doing.

namespace {

struct Visit {
    std::string path;
    std::string language;
    bool hasParams;
};

std::vector<Visit> allVisits()
{
    std::vector<Visit> visits;
    std::set<SceneRow::Kind> closedKinds;
    for (const SceneRow& row : sceneTable()) {
        // All rows that aren't open yet show the same screen.
        if (!row.isOpen && !closedKinds.insert(row.kind).second)
            continue;
        visits.push_back({row.path, "en", true});
        visits.push_back({row.path, "fa", true});
        if (row.sample)
            visits.push_back({row.path, "en", false});
    }
    return visits;
}

void PrintTo(const Visit& visit, std::ostream* out)
{
    *out << visit.path.substr(visit.path.find('.') + 1) << '_' << visit.language << (visit.hasParams ? "" : "_bare");
}

std::vector<Point> placesToTap(const Scene& scene)
{
    std::vector<Point> places;
    const Rect screen{0, 0, stage.width(), stage.height()};
    scene.forEachDescendant([&](const DisplayObject& object) {
        if (!(object.onTouch || object.onTap) || !object.isShowing())
            return;
        if (const Point place = object.contentBounds().centre(); screen.contains(place))
            places.push_back(place);
    });
    return places;
}

class Sweep : public testing::TestWithParam<Visit> {
protected:
    void open()
    {
        const SceneRow& row = *scenes.row(GetParam().path);
        game.open(row.path, GetParam().hasParams && row.sample ? row.sample() : SceneParams{});
        play(400);
    }

    void play(double milliseconds)
    {
        game.advance(milliseconds);
        DrawList list;
        stage.paint(list);
    }

    Scene* front() const { return scenes.overlay() ? scenes.overlay() : scenes.current(); }

    TestGame game{{.player = TestGame::Who::Rich, .language = GetParam().language}};
};

} // namespace

TEST_P(Sweep, SurvivesBeingTappedAndClosed)
{
    const std::string& path = GetParam().path;
    open();
    play(1000);
    const std::vector<Point> places = placesToTap(*front());
    for (const Point place : places) {
        if (front()->path() != path)
            open();
        game.tapAt(place);
        play(250);
    }

    // Once more with the server silent, and away while its answers and the screen's timers are pending.
    for (const Point place : places) {
        game.hold();
        open();
        game.tapAt(place);
        scenes.gotoScene("Scenes.Sample");
        scenes.removeScene(path);
        game.release();
        play(150);
    }
    play(5000);

    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
    EXPECT_EQ(pictures.missingNames(), std::set<std::string>{});
    for (const std::string& sound : game.sounds())
        EXPECT_TRUE(fileExists(platform.folders.art + sound)) << sound;
}

INSTANTIATE_TEST_SUITE_P(Scenes, Sweep, testing::ValuesIn(allVisits()), testing::PrintToStringParamName());

// The sweep's player is too old for the first card art and the building sites, and too young for the potion lab.
TEST(Scenes, WhatOnlyOtherLevelsShowLacksNoTextOrPicture)
{
    for (const auto& [level, language] : {std::pair{1, "fa"}, {3, "en"}, {15, "fa"}, {15, "en"}}) {
        TestGame game({.player = TestGame::Who::Rich, .language = language});
        game.setLevel(level);
        ASSERT_EQ(CardView::showNewSeriesOfCards(), level <= 3);
        for (const char* path : {"Scenes.Home", "Scenes.Cards", "Scenes.CardOverlay", "Scenes.ChooseDeck"})
            game.open(path, scenes.row(path)->sample ? scenes.row(path)->sample() : SceneParams{});
        game.open(LaborParams::scenePath, LaborParams{.selectedTab = LaborParams::labTab});
        game.advance(400);
        EXPECT_EQ(game.shows("potion bar"), level == 15);
        EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
        EXPECT_EQ(pictures.missingNames(), std::set<std::string>{});
    }
}

TEST(Scenes, TheTableIsInAlphabeticalOrderWithoutTwins)
{
    const auto table = sceneTable();
    const auto wrong = std::ranges::adjacent_find(table, std::greater_equal(), &SceneRow::path);
    EXPECT_TRUE(wrong == table.end()) << wrong->path;
}
