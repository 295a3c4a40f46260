/*
 * Lets the player pick an avatar from a list of sets and a grid with the avatars of the set in
 * view. A tap on a set changes setId_, refills the grid and redraws the list; a tap on a tile
 * changes the choice that the picker holds. The choice is an avatar's id and not a tile, because
 * tiles are thrown away with every refill. When the picker accepts the choice, it is sent to the
 * server through ProfileManager.
 */
#include "base/Log.h"
#include "core/CachedImageView.h"
#include "core/Language.h"
#include "features/avatars/AvatarSets.h"
#include "features/avatars/AvatarView.h"
#include "features/profile/PickerOverlay.h"
#include "features/profile/ProfileManager.h"

namespace {

// It cuts through a row of each list, which shows that there are more.
constexpr double areaHeight = 168;
// At 50 a row, the list's height of 168 shows three sets and 18 of the fourth. The grid's third
// row of tiles runs from 130 to 180 and is cut as well. A change to these sizes should keep some
// row cut.
constexpr Size setRowSize{72, 50};
constexpr Size setPictureSize{54, 40.5};

constexpr int columns = 3;
constexpr double tileSide = 50;
constexpr double tileGap = 10;
constexpr double tilePitch = tileSide + tileGap;
// One gap more than there are columns, so that the outer tiles keep their distance from the frame
// too: 3 * 60 + 10 = 190.
constexpr double gridWidth = columns * tilePitch + tileGap;

// The sets of avatars, and beside them those of one set that the player may use. The choice outlasts a change of set.
class SelectAvatarOverlayClass final : public PickerOverlay {
    void create(const SceneParams& params) override
    {
        // Read first, because the button's text and the closing action below come from it.
        params_ = params.as<SelectAvatarParams>();
        addPicker({.title = "Avatar",
                   .missingChoice = "You need to select an avatar.",
                   .width = 302,
                   .hidesBeside = false,
                   .buttonText = params_.buttonText,
                   .onClosed = params_.onFailed},
                  [this](Form& form) {
                      Group& row = form.addRow(areaHeight);
                      // The grid and the list go to opposite ends of the row, and mirroring swaps
                      // them together.
                      addGrid(row, {Language.mirrorX((form.rowWidth() - gridWidth) / 2), 0});
                      addSetList(row, {Language.mirrorX((setRowSize.width - form.rowWidth()) / 2), 0});
                  });
    }

    void addGrid(Group& row, Point place)
    {
        row.add<Shape>(place, {.size = {gridWidth, areaHeight},
                               .radius = 8,
                               .fill = Theme::overlayContentBG,
                               .stroke = Theme::overlayStrokeContentBG,
                               .strokeWidth = 2});
        // It is 4 lower than the frame behind it, so that scrolled tiles stay off the frame's
        // stroke.
        grid_ = row.add<ScrollView>(
            place, {.size = {gridWidth, areaHeight - 4}, .endMargin = tileGap, .hasScrollBar = true, .id = "grid"});
        // It writes into grid_, so the scroll view has to exist by now.
        fillGrid();
    }

    void addSetList(Group& row, Point place)
    {
        // The table asks for its rows by index, so the sets are copied into a vector, in the order
        // of the list. That must be complete before rowCount is taken from it.
        for (const auto& [setId, set] : getAvatarSetsList())
            sets_.push_back(set);
        setList_ =
            row.add<TableView>(place, {.size = {setRowSize.width, areaHeight},
                                       .rowLength = setRowSize.height,
                                       .rowCount = int(sets_.size()),
                                       .onRowRender = [this](Group& cell, int index) { addSet(cell, sets_[index]); },
                                       .onRowTap = [this](int index) { showSet(sets_[index].id); },
                                       .id = "sets"});
        setList_->fadeAtEnds();
    }

    void addSet(Group& cell, const AvatarSet& set) const
    {
        cell.id = concat("set", set.id);
        // The picture is chosen when the row is rendered, so a new setId_ shows only after the
        // list has been reloaded.
        cell.add<Image>({}, {.name = set.id == setId_ ? "Profile/GV-TU-listbg1.png" : "TribeUpgrade/GV-TU-listbg.png",
                             .size = {setRowSize.width, setRowSize.height - 2}});
        cell.add<CachedImageView>({}, {.name = set.smallImage, .size = setPictureSize});
    }

    void showSet(int setId)
    {
        // This has to be set before the refill and the reload, since both read it. The scroll goes
        // back to the top so that a shorter set doesn't open at the old position.
        setId_ = setId;
        grid_->scrollTo(0);
        fillGrid();
        setList_->reloadData();
    }

    void fillGrid()
    {
        const AvatarView::Delegate delegate{.avatarSelected = [this](AvatarView& tile) { avatarSelected(tile); },
                                            .avatarDeselected = [this](AvatarView&) { avatarDeselected(); }};
        grid_->content.removeChildren();
        for (int index = 0; const int avatarId : getAvatarListByAvatarSet(setId_)) {
            // With three columns, the remainder less 1 gives -1, 0 or 1 pitches from the middle.
            // Index 4 lands in the middle column at x = 95, one row down at y = 10 + 25 + 60 = 95.
            const Point place{gridWidth / 2 + Language.mirrorX((index % columns - 1) * tilePitch),
                              tileGap + tileSide / 2 + index / columns * tilePitch};
            auto& tile = grid_->content.add<AvatarView>(
                place, {.avatarId = avatarId, .size = {tileSide, tileSide}, .delegate = delegate});
            // On return to the set that holds the chosen avatar, its new tile is marked again and
            // becomes chosenTile_.
            if (choice == avatarId)
                avatarSelected(tile);
            ++index;
        }
    }

    void avatarSelected(AvatarView& tile)
    {
        // The old tile is unmarked before the new one is marked, so that one tile at most looks
        // chosen. After a change of set there may be a choice without a tile in view.
        if (chosenTile_)
            chosenTile_->deselected();
        tile.didSelect();
        chosenTile_ = tile;
        choice = tile.avatar.id;
    }

    void avatarDeselected()
    {
        chosenTile_ = {};
        // Both are cleared together; a choice left behind would mark the tile again at the next
        // refill.
        choice.reset();
    }

    void accept(int avatarId) override
    {
        warningLog("avatar Selected id :", avatarId);
        send(ProfileManager::setAvatar, avatarId, params_);
    }

    SelectAvatarParams params_;
    std::vector<AvatarSet> sets_;
    // The set that is open before any row has been tapped.
    int setId_ = 1;
    Ref<TableView> setList_;
    Ref<ScrollView> grid_;
    Ref<AvatarView> chosenTile_;
};

} // namespace

std::unique_ptr<Scene> makeSelectAvatarOverlay()
{
    return std::make_unique<SelectAvatarOverlayClass>();
}
