/*
 * Lets a player without a tribe look for one, ask to be let in, or create his own. The list view
 * draws from one vector, which either the server's recommendations or the answer to a search
 * replaces as a whole. A request to join marks the tribe's id, and the redrawn row then has no
 * button. The screen around it checks membership on every visit and on each tribe change, and goes
 * home once the player belongs to a tribe.
 */
#include "core/Dialogs.h"
#include "core/KeyboardAvoider.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "core/Toolbox.h"
#include "features/tribe/CreateTribeView.h"
#include "features/tribe/TribeCalls.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/TableView.h"
#include "scene/TextField.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Screen.h"

namespace {

constexpr double stripHeight = 44;
constexpr double rowHeight = 62;
constexpr Size buttonSize{88, 30};
constexpr double margin = 8;

// Tribes that the player could join: those that the server recommends, or those that he has searched for.
class TribesView final : public TabContentView {
public:
    TribesView()
    {
        const Rect strip{body.left() + margin, body.top(), body.width - 2 * margin, stripHeight};
        addSearchField(strip);
        add<ZNButtonView>(Language.trailingEdge(strip) - Point{Language.mirrorX(buttonSize.width / 2), 0},
                          {.imageName = "BattleItems/next.png",
                           .size = buttonSize,
                           .label = Language["Recommended"],
                           .onRelease = [this] { showTribes(recommended_); },
                           .id = "recommended"});
        const Rect rest{body.left(), strip.bottom(), body.width, body.height - stripHeight};
        // The list takes what the search strip leaves: it begins at the strip's bottom and is 44
        // shorter than the body.
        list_ = add<TableView>(rest.centre(), {.size = rest.size(),
                                               .rowLength = rowHeight,
                                               .endMargin = margin,
                                               .onRowRender = [this](Group& row, int index) { render(row, index); },
                                               .id = "tribes"});
    }

private:
    void show() override
    {
        // The callback owns the hold on the indicator, so the hold lasts as long as the callback
        // does and not just until show returns. Fresh recommendations also forget the requests
        // made so far, which brings the join buttons back.
        const auto take = [this, busy = activityIndicator.hold(Language["Fetching Recommended"])](const auto& tribes) {
            recommended_ = tribes;
            asked_.clear();
            showTribes(recommended_);
        };
        getRecommendedTribes(shown.guard(take), shown.guard(showFailure("Recommended Tribes")));
    }

    void addSearchField(const Rect& strip)
    {
        constexpr Size iconSize{36, 30};
        const auto at = [&](double x) { return Language.leadingEdge(strip) + Point{Language.mirrorX(x), 0}; };
        add<Image>(at(iconSize.width / 2), {.name = "Auction/GV-Auction-Side1.png", .size = iconSize});
        // What is left between icon and button, with a margin on either side. For a strip of 400
        // it is 400 - 36 - 88 - 16 = 260: the field runs from 44 to 304 and the button begins at
        // 312.
        const double width = strip.width - iconSize.width - buttonSize.width - 2 * margin;
        searchField_ = add<TextField>(at(iconSize.width + margin + width / 2),
                                      {.size = {width, 30}, .onSubmit = [this] { search(); }, .id = "search"});
    }

    void search()
    {
        KeyboardAvoider.dismiss();
        // An empty query sends nothing and leaves the present rows; only the keyboard goes.
        if (searchField_->text().empty())
            return;
        // A search replaces the rows but not recommended_, so the button beside the field can
        // bring those back without asking the server again. An empty answer clears the list before
        // the dialog says so.
        const auto take = [this, busy = activityIndicator.hold(Language["Finding Tribes"])](const auto& tribes) {
            showTribes(tribes);
            if (tribes.empty())
                showSimpleDialog("Tribe Search", "Tribe not found");
        };
        searchForTribeWithQuery(searchField_->text(), shown.guard(take), shown.guard(showFailure("Tribe Search")));
    }

    void join(int tribeId)
    {
        // Redraws the rows where they are; showTribes would scroll back to the top.
        const auto markAsAsked = [this, tribeId] {
            asked_.insert(tribeId);
            list_->reloadData();
        };
        // Only the marking needs the view, so only that part is bound to its life. The rest
        // captures no view and can still tell the player the outcome. The row is marked for both
        // outcomes, a request as well as an immediate admission. In the latter case
        // mainPlayer.tribe must be set before this runs, since its name goes into the text.
        const auto tell = [then = life.guard(markAsAsked),
                           busy = activityIndicator.hold(Language["Join Request"])](bool joined) {
            then();
            if (joined)
                showSimpleDialog("Join", Language.localizedString("You have joined the tribe",
                                                                  {{"tribename", mainPlayer.tribe->name}}));
            else
                showSimpleDialog("Join Request", "Join request sent success");
        };
        sendJoinRequestToTribeWithId(tribeId, tell, showFailureOrOfferReload("Join Request"));
    }

    // Takes its own copy, so moving it into results_ leaves recommended_ intact when that is
    // passed.
    void showTribes(std::vector<Tribe> tribes)
    {
        // Has to come before the row count is set, because render looks up its tribe in results_
        // by index.
        results_ = std::move(tribes);
        list_->setRowCount(int(results_.size()));
        list_->scrollTo(0);
    }

    void render(Group& row, int index)
    {
        const Tribe& tribe = results_[index];
        const double width = body.width - 2 * margin;
        const Point start = Language.leadingEdge(Rect::around({}, {width, rowHeight}));
        const auto at = [&](double x, double y = 0) { return start + Point{Language.mirrorX(x), y}; };
        constexpr double rankWidth = 34;
        constexpr double nameStart = rankWidth + margin;
        const double descriptionWidth = 0.4 * width;
        // The columns add up to the full width. For 400 the description gets 160 and the name 400
        // - 42 - 160 - 88 - 24 = 86: name from 42 to 128, description from 136 to 296, button from
        // 304 to 392, then a margin.
        const double nameWidth = width - nameStart - descriptionWidth - buttonSize.width - 3 * margin;

        row.add<Image>({}, {.name = "cell_background.png", .size = {width, rowHeight - 4}});
        row.add<Text>(at(margin), {.text = Language.adjustNumber(tribe.rank) + ".",
                                   .size = 15,
                                   .font = Font::Title,
                                   .color = Palette::darkBlueColor,
                                   .maxWidth = rankWidth - margin,
                                   .anchor = Language.leadingAnchor()});
        row.add<Text>(at(nameStart, -11), {.text = Toolbox::utf8sub(tribe.name, 1, 30),
                                           .size = 14,
                                           .color = Palette::darkBlueColor,
                                           .maxWidth = nameWidth,
                                           .anchor = Language.leadingAnchor()});
        row.add<Text>(at(nameStart, 11), {.text = Language.localizedString("Members", {{"num", tribe.memberCount}}),
                                          .size = 11,
                                          .color = Palette::greenColor,
                                          .maxWidth = nameWidth,
                                          .anchor = Language.leadingAnchor()});
        // Placed by its middle, unlike the texts above, which start at their leading edge; hence
        // the half width.
        row.add<Text>(at(nameStart + nameWidth + margin + descriptionWidth / 2),
                      {.text = Toolbox::shortened(tribe.description, 100),
                       .size = 10,
                       .color = Palette::darkBlueColor,
                       .width = descriptionWidth,
                       .align = Align::Start,
                       .maxHeight = rowHeight - 10});
        // A closed tribe, or one already asked, ends its row without a button, so a second request
        // cannot start from here.
        if (tribe.status == Tribe_Status_Closed || asked_.contains(tribe.id))
            return;
        // The handler copies the id, for the tribe it came from is gone as soon as results_ is
        // replaced.
        row.add<ZNButtonView>(at(width - margin - buttonSize.width / 2),
                              {.size = buttonSize,
                               .label = Language[tribe.status == Tribe_Status_Open ? "Join" : "Send Request"],
                               .onRelease = [this, id = tribe.id] { join(id); },
                               .id = concat("join", tribe.id)});
    }

    // Kept apart from the rows on show, so that a search does not lose them.
    std::vector<Tribe> recommended_;
    std::vector<Tribe> results_;
    // The ids of those that have had the player's request since the recommended ones came.
    std::set<int> asked_;
    Ref<TextField> searchField_;
    Ref<TableView> list_;
};

// For a player without a tribe.
class TribeFinderScene final : public Screen {
    // The tab bar has to exist before tabs are added to it.
    void create(const SceneParams&) override
    {
        addTabBar();
        bar->addTab<TribesView>({Language["Tribe Search"]});
        bar->addTab<CreateTribeView>({Language["Create Tribe"]}, CreateTribeView::Mode::create);
    }

    void show(Phase phase, const SceneParams&) override
    {
        if (phase != Phase::Will)
            return;
        // He may have been admitted while he was away in his inbox.
        if (mainPlayer.isInTribe())
            return scenes.gotoScene(HomeParams{});
        // Each visit starts on the same tab, whichever one he left.
        bar->selectButtonWithId(1);
        // Or he is admitted now. Whatever tells him so is read first.
        const auto goHome = [] {
            // Membership is looked up when this runs, not when the signal comes: a change of tribe
            // need not be an admission, and the wait for an overlay lies in between.
            if (mainPlayer.isInTribe())
                scenes.gotoScene(HomeParams{});
        };
        mainPlayer.tribeChanged.connect(shown, [this, goHome] { afterOverlay(shown, goHome); });
    }
};

} // namespace

// The only way in from outside, as both classes are local to this file.
std::unique_ptr<Scene> makeTribeFinderScene()
{
    return std::make_unique<TribeFinderScene>();
}
