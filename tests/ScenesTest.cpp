#include "app/Scenes.h"
#include "base/Root.h"
#include "core/Language.h"
#include "features/cards/CardView.h"
#include "features/livebattle/TicketBox.h"
#include "features/navigation/HomeScenes.h"
#include "platform/DrawList.h"
#include "platform/Phone.h"
#include "platform/practice/PracticePhone.h"
#include "scene/Pictures.h"
#include "scene/Text.h"
#include "tests/Closing.h"

#include <filesystem>
#include <gtest/gtest.h>

// The sweep: every row of the scene table is opened, tapped all over, and closed in the middle of whatever it is doing.
// What a tap reveals, such as a tab's page or a dialog, is tapped all over too.

namespace {

struct Visit {
    std::string path;
    std::string language;
    bool hasParams;
};

std::vector<Visit> allVisits()
{
    std::vector<Visit> visits;
    for (const SceneRow& row : sceneTable()) {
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

bool listens(const DisplayObject& object)
{
    return object.onTouch || object.onTap;
}

// Whether a finger on its middle would meet it before anything else that listens.
bool isInReach(const DisplayObject& object)
{
    const Point place = object.contentBounds().centre();
    if (!Rect{0, 0, stage.width(), stage.height()}.contains(place))
        return false;
    return TestGame::takerAt(place) == &object;
}

// Something to tap, by a name that still holds when its screen has been built anew.
struct Target {
    std::string name;
    DisplayObject* object;
};

void collectTargets(const Group& group, const std::string& groupName, std::vector<Target>& targets)
{
    std::map<std::string, int> namesakes;
    for (int index = 0; index < group.childCount(); ++index) {
        DisplayObject& child = group.child(index);
        const auto* inner = dynamic_cast<const Group*>(&child);
        if (!inner && !listens(child))
            continue;
        std::string name = concat(groupName, '/', child.id.empty() ? typeid(child).name() : child.id);
        name += concat('#', namesakes[name]++);
        if (!child.isVisible)
            continue;
        if (listens(child))
            targets.push_back({name, &child});
        if (inner)
            collectTargets(*inner, name, targets);
    }
}

std::vector<Target> showingTargets()
{
    std::vector<Target> targets;
    collectTargets(stage.root, "", targets);
    return targets;
}

class Sweep : public testing::TestWithParam<Visit> {
protected:
    // The names of the targets to tap, one after the other, on the freshly opened screen.
    using Route = std::vector<std::string>;

    Sweep()
    {
        scenes.addRow({elsewhere, SceneRow::Kind::Screen, [] { return std::make_unique<Scene>(); }});
    }

    void open()
    {
        const SceneRow& row = *scenes.row(GetParam().path);
        game.open(row.path, GetParam().hasParams ? row.sampleParams() : SceneParams{});
        // The ticket bar hangs above all screens. On one of them it is tried, too.
        if (row.path == HomeParams::scenePath)
            for (const auto type : {BattleTicket::Type::attack, BattleTicket::Type::help})
                TicketBox::addLiveBattleTutorialTickets(type);
        play(1400);
    }

    bool isOpen() const { return scenes.currentPath() == GetParam().path || scenes.overlayPath() == GetParam().path; }

    void close()
    {
        scenes.gotoScene(elsewhere);
        scenes.removeScene(GetParam().path);
    }

    void play(double milliseconds)
    {
        game.advance(milliseconds);
        // The phone's sheets are no part of a screen, and would keep all further taps from it.
        if (phone.practice->screen.holdsInput())
            game.pressBack();
        DrawList list;
        stage.paint(list);
        noteUnreadableTexts();
    }

    // What is in reach now, and has not been before.
    std::vector<std::string> newTargets()
    {
        std::vector<std::string> names;
        for (const Target& target : showingTargets())
            if (!seen_.contains(target.name) && isInReach(*target.object))
                names.push_back(*seen_.insert(target.name).first);
        return names;
    }

    bool tapIfInReach(const std::string& name)
    {
        const auto targets = showingTargets();
        const auto target = std::ranges::find(targets, name, &Target::name);
        if (target == targets.end() || !isInReach(*target->object))
            return false;
        game.tapAt(target->object->contentBounds().centre());
        return true;
    }

    // Taps the route's last target. If earlier taps have put that out of reach, it goes there from the beginning.
    void follow(const Route& route)
    {
        if (tapIfInReach(route.back()))
            return;
        close();
        // Mentors, banners and the like would stay above the new screen.
        stage.topLayer.removeChildren();
        open();
        for (const std::string& name : std::span(route).first(route.size() - 1)) {
            tapIfInReach(name);
            play(settleTime);
        }
        tapIfInReach(route.back());
    }

    static constexpr double settleTime = 400;

    std::set<std::string> unreadableTexts;
    // On the narrowest device, where texts have least room.
    TestGame game{{.player = TestGame::Who::Rich, .language = GetParam().language, .device = {.screen = {960, 640}}}};

private:
    void noteUnreadableTexts()
    {
        constexpr double smallestReadable = 7;
        // The picture books show on purpose what becomes of a text that is too long.
        if (scenes.currentPath().starts_with("Scenes.Gallery") || scenes.currentPath() == "Scenes.Sample")
            return;
        stage.root.forEachDescendant([&](const DisplayObject& object) {
            const auto* text = dynamic_cast<const Text*>(&object);
            if (text && (text->layout().isCut() || (text->hasShrunk() && text->fontSize() < smallestReadable)))
                unreadableTexts.insert(text->text());
        });
    }

    static constexpr char elsewhere[] = "Scenes.Elsewhere";

    std::set<std::string> seen_;
};

} // namespace

TEST_P(Sweep, SurvivesBeingTappedAndClosed)
{
    open();

    std::vector<Route> routes;
    for (const std::string& name : newTargets()) {
        if (!isOpen())
            open();
        routes.push_back({name});
        follow(routes.back());
        play(settleTime);
        // Where the tap has led away, there is a sweep of its own.
        if (!isOpen())
            continue;
        for (const std::string& revealed : newTargets()) {
            routes.push_back({name, revealed});
            follow(routes.back());
            play(settleTime);
        }
    }

    // Once more, and away at once, while the server's answers and the screen's timers are pending.
    for (const Route& route : routes) {
        follow(route);
        close();
        play(150);
    }
    play(5000);

    EXPECT_EQ(unreadableTexts, std::set<std::string>{});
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
            game.open(path, scenes.row(path)->sampleParams());
        game.open(LaborParams::scenePath, LaborParams{.selectedTab = LaborParams::labTab});
        game.advance(400);
        EXPECT_EQ(game.shows("potion bar"), level == 15);
        EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
        EXPECT_EQ(pictures.missingNames(), std::set<std::string>{});
    }
}

TEST(Scenes, OnAnyOfThemTheGameIsClosedQuietly)
{
    const auto world = std::make_shared<TestWorld>();
    for (const SceneRow& row : sceneTable()) {
        SCOPED_TRACE(row.path);
        std::optional<TestGame> game(std::in_place, TestGame::Options{.player = TestGame::Who::Rich, .world = world});
        game->open(row.path, row.sampleParams());
        game->advance(1400);
        closeQuietly(*game, [&game] { game.reset(); });
    }
}

TEST(Scenes, TheTableIsInAlphabeticalOrderWithoutTwins)
{
    const auto table = sceneTable();
    const auto wrong = std::ranges::adjacent_find(table, std::greater_equal(), &SceneRow::path);
    EXPECT_TRUE(wrong == table.end()) << wrong->path;
}

TEST(Scenes, EveryPathThatTheCodeOrATableNamesHasARow)
{
    const auto table = sceneTable();
    std::set<std::string> named;
    for (const char* folder : {"src", "assets/tables"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(rootFolder() + folder)) {
            for (const std::string& quoted : split(file.is_regular_file() ? readFile(file.path()).value() : "", '"')) {
                if ((!quoted.starts_with("Scenes.") && !quoted.starts_with("Utils.")) || quoted == "Scenes.")
                    continue;
                named.insert(quoted);
                EXPECT_EQ(std::ranges::count(table, quoted, &SceneRow::path), 1) << quoted << " in " << file.path();
            }
        }
    }
    EXPECT_EQ(named.size(), table.size());
}
