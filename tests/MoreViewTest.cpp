/*
 * Tries out the small menu that a list row opens, on a page of its own with a table of twenty
 * rows. ListScreen puts that page on the first of two tabs, and the fixture opens the screen in a
 * TestGame and keeps the page. The tests open the menu by a tap or through open(), let the game's
 * clock run, and then look for "moreView" or at what the page has noted in chosen.
 */
#include "ui/MoreView.h"
#include "scene/TableView.h"
#include "tests/TestGame.h"
#include "ui/Screen.h"

#include <gtest/gtest.h>

namespace {

// A tap on a row opens its menu, unless one is open. A press of its button opens it in any case.
class ListPage final : public TabContentView {
public:
    ListPage()
    {
        const auto render = [this](Group& row, int index) {
            row.add<ZNButtonView>(
                {200, 0},
                {.size = {40, 20}, .onRelease = [this, index] { open(index, 180); }, .id = concat("button", index)});
        };
        const auto toggle = [this](int index) {
            // With a menu up, a tap on a row must end with none. Without this check the tap that
            // closes one menu would open the next.
            if (!menu)
                open(index, 0);
        };
        list = add<TableView>(
            {}, {.size = body.size(), .rowCount = 20, .onRowRender = render, .onRowTap = toggle, .id = "list"});
    }

    void open(int index, double x)
    {
        // The target has no size: it is a point x to the side of the row's origin. Info alone
        // writes to chosen, so the other buttons can close the menu without a trace.
        menu = MoreView::open(*this, {.target = Rect::around(list->row(index)->localToContent({x, 0}), {}),
                                      .list = *list,
                                      .buttons = {{"Info", [this, index] { chosen = index; }}, {"A"}, {"B"}, {"C"}}});
    }

    Ref<TableView> list;
    Ref<MoreView> menu;
    int chosen = -1;
};

struct ListScreen final : Screen {
    void create(const SceneParams&) override
    {
        addTabBar();
        page = bar->addTab<ListPage>({"List"});
        bar->addTab({"Other"});
    }
    Ref<ListPage> page;
};

class MoreViews : public testing::Test {
protected:
    MoreViews()
    {
        scenes.addRow({"Scenes.List", SceneRow::Kind::Screen,
                       []() -> std::unique_ptr<Scene> { return std::make_unique<ListScreen>(); }});
        game.open("Scenes.List");
        page = scenes.find<ListScreen>()->page;
    }

    bool isOpen()
    {
        // Lets 300 ms pass first, so that a menu on its way in or out has settled. Each call
        // therefore moves the clock.
        game.advance(300);
        return game.shows("moreView");
    }

    Point rowCentre(int index) const { return page->list->row(index)->localToContent(); }

    TestGame game;
    Ref<ListPage> page;
};

} // namespace

TEST_F(MoreViews, ItStaysWithinThePanelWhereverItsRowIs)
{
    const Rect panel = Rect::around(TopBar::contentCentre(), TopBar::contentArea().size());
    for (const int row : {0, 3, 5})
        for (const double x : {-200.0, 0.0, 200.0}) {
            page->open(row, x);
            game.advance(300);
            const Rect box = page->menu->contentBounds();
            // A box equals its overlap with the panel just when it lies wholly inside it.
            EXPECT_EQ(box, box.overlap(panel)) << row << ", " << x;
            page->menu.remove();
        }
}

TEST_F(MoreViews, ItClosesWithWhateverThePlayerDoesNext)
{
    const std::pair<const char*, Action> ways[] = {
        {"a tap on another row", [this] { game.tapAt(rowCentre(4)); }},
        {"a tap on the row itself", [this] { game.tapAt(rowCentre(1)); }},
        {"a drag",
         [this] {
             game.drag(rowCentre(4), rowCentre(4) - Point{0, 60});
         }},
        {"the wheel",
         [this] {
             game.send(Wheel{rowCentre(4), 1});
         }},
        {"the back key", [this] { game.pressBack(); }},
        {"one of its buttons", [this] { game.tap("A"); }},
        {"a reload", [] { screenEvents.removeMoreView.emit(); }},
        {"another tab",
         [this] {
             game.tap("tab2");
             game.tap("tab1");
         }},
    };
    for (const auto& [way, close] : ways) {
        // The drag and the wheel may have moved the list, and row 1 has to be back in its place
        // for the tap.
        page->list->scrollTo(0);
        game.tapAt(rowCentre(1));
        ASSERT_TRUE(isOpen()) << way;
        close();
        EXPECT_FALSE(isOpen()) << way;
        // The back key in particular must close the menu and leave the screen where it is.
        EXPECT_EQ(scenes.currentPath(), "Scenes.List") << way;
    }
    EXPECT_EQ(page->chosen, -1);
}

TEST_F(MoreViews, AnotherRowsButtonOpensItsOwnMenuAtOnce)
{
    game.tap("button1");
    ASSERT_TRUE(isOpen());
    // Pressed while the menu of row 1 is still up. The 5 below shows that Info belongs to the
    // newer menu.
    game.tap("button5");
    ASSERT_TRUE(isOpen());
    game.tap("Info");
    EXPECT_EQ(page->chosen, 5);
    EXPECT_FALSE(isOpen());
}
