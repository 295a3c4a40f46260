/*
 * Puts the game's frames and controls on show: one screen with pages of samples, one with a
 * navigation bar and one with tabs. They first settle from their parameters how money is
 * displayed. addSums fills a page with a list of sums, and is given the bar that a tap on one of
 * them changes.
 */
#include "features/gallery/Gallery.h"

#include "core/Language.h"
#include "features/gallery/GalleryScenes.h"
#include "features/rankings/RankingView.h"
#include "scene/Shape.h"
#include "scene/TableView.h"
#include "ui/Screen.h"
#include "ui/Wallet.h"

namespace {

void chooseMoneyDisplay(std::optional<bool> rollingGold)
{
    // Without a choice the wallet keeps what it has. Otherwise the function it gets answers with
    // the fixed choice, and stays there after the screen has gone, as nothing here sets it back.
    if (rollingGold)
        wallet.rollingGold = [rollingGold] { return *rollingGold; };
}

class GalleryScreen final : public Screen {
    void create(const SceneParams& params) override
    {
        chooseMoneyDisplay(params.as<GalleryParams>().rollingGold);
        addTabBar({.showsPlayerGold = true});
        Gallery::addFramePages(*bar);
        Gallery::addControlPages(*bar);
    }

    void show(Phase phase, const SceneParams& params) override
    {
        // The pages come from create, so they are there to be selected by now.
        if (phase == Phase::Did)
            bar->selectButtonWithId(params.as<GalleryParams>().selectedTab);
    }
};

// A tap on a row shows that sum in the bar.
void addSums(Group& page, const Rect& body, TopBar& bar)
{
    // Grows about elevenfold from row to row: 7, 77, 847 and so on up to 136410197 at index 7.
    // Index 8 starts again at 7, so the last four of the twelve rows repeat the first four.
    const auto sum = [](int index) { return 7 * std::int64_t(std::pow(11, index % 8)); };
    // The table keeps this beyond the end of addSums, so it copies body and sum instead of
    // referring to them.
    const auto render = [=](Group& row, int index) {
        row.add<Shape>({}, {.size = {body.width - 10, 36}, .radius = 8, .fill = Theme::overlayContentBG});
        row.add<Image>({Language.mirrorX(body.left() + 26), 0}, {.name = Theme::goldIconImage, .size = {26, 26}});
        row.add<Text>({}, {.text = Language.adjustNumber(sum(index)), .size = 15, .color = Palette::darkBlueColor});
    };
    // The tap handler refers to bar, which has to outlive the table.
    page.add<TableView>({}, {.size = body.size(),
                             .rowCount = 12,
                             .startMargin = 3,
                             .endMargin = 3,
                             .onRowRender = render,
                             .onRowTap = [sum, &bar](int index) { bar.fakeGold = sum(index); }});
}

// The two frames as the game's screens have them, each around a list. The last tabs have what no screen shows: who
// rises fastest, and the views of tasks.
class GalleryList final : public Screen {
    void create(const SceneParams& params) override
    {
        chooseMoneyDisplay(params.as<GalleryListParams>().rollingGold);
        const Rect body =
            addNavigationBar({.title = Language["Gold"], .helpId = 19, .previousScene = GalleryParams::scenePath});
        addSums(*content, body, *navBar);
        addChatButton();
    }
};

class GalleryTabs final : public Screen {
    void create(const SceneParams& params) override
    {
        chooseMoneyDisplay(params.as<GalleryTabsParams>().rollingGold);
        const Rect body = addTabBar({.previousScene = GalleryParams::scenePath, .showsPlayerGold = true});
        for (const char* key : {"Shop", "Card Packs", "Auction House"})
            addSums(bar->addTab({Language[key]}), body, *bar);
        bar->addTab<RankingView>({Language["Rankings"]}, RankingMode::Rising);
        Gallery::addTasksPage(*bar);
    }
};

} // namespace

std::string Gallery::say(const char* english, const char* persian)
{
    // The direction of writing decides, not the language itself, so any right-to-left language
    // gets the Persian text.
    return Language.isLanguageRightToLeft() ? persian : english;
}

std::unique_ptr<Scene> makeGallery()
{
    return std::make_unique<GalleryScreen>();
}

std::unique_ptr<Scene> makeGalleryList()
{
    return std::make_unique<GalleryList>();
}

std::unique_ptr<Scene> makeGalleryTabs()
{
    return std::make_unique<GalleryTabs>();
}
