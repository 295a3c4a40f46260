/*
 * Shows headings, rows of players or tribes, and foreign content in one scrolling list. Adding a
 * row stores an entry with a function that draws it, and the list calls that function by index
 * when it renders the row. Entries and list rows must therefore stay in step, which append() and
 * clear() see to. A tap looks up the same entry and opens a menu if it holds a player.
 */
#include "features/rankings/RankingTable.h"

#include "core/CachedImageView.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "data/GameData.h"
#include "features/navigation/ProfileScenes.h"
#include "features/tribe/Invitation.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"

namespace {

constexpr double margin = 5;
constexpr double headingHeight = 28;
constexpr double largeHeight = 48;
constexpr double smallHeight = 30;
constexpr double rowGap = 2;
constexpr double markSide = 16;

// From the edge at which reading begins, and from the other one.
constexpr double placeStart = 10;
constexpr double smallNameStart = 46;
constexpr double largeNameStart = 60;
// The tribe's column is centred in the row, while level and value are measured from the end. The
// level covers 116 to 156 from there and the value 30 to 114, so a row needs a width of at least
// 424 to keep the tribe clear of the level.
constexpr double tribeWidth = 112;
constexpr double levelFromEnd = 136;
constexpr double valueFromEnd = 30;
constexpr double valueWidth = 84;

std::string valueText(std::int64_t value, bool isPlain)
{
    constexpr int largestInFull = 1'000'000;
    // A million is still written in full, and 1,000,001 is the first to be shortened. Plain values
    // are never shortened.
    return isPlain                 ? Language.adjustNumber(value)
           : value > largestInFull ? Language.shortAmount(value)
                                   : Language.amount(value);
}

} // namespace

RankingTable::RankingTable(TabContentView& page, const Rect& room, const Columns& columns)
    : page_(page), columns_(columns), width_(room.width - 2 * margin)
{
    // The list asks for a row by its index alone, so that index has to be valid in entries_
    // whenever it draws or reports a tap.
    list_ =
        add<TableView>(room.centre(), {.size = room.size(),
                                       .startMargin = margin,
                                       .endMargin = TabContentView::cornerRoom,
                                       .hasScrollBar = true,
                                       .onRowRender = [this](Group& row, int index) { entries_[index].render(row); },
                                       .onRowTap = [this](int index) { openMenu(index); },
                                       .id = "ranks"});
}

void RankingTable::clear()
{
    // Both go together, or the indices would no longer match. Scrolling back lets the next content
    // begin at its top.
    entries_.clear();
    list_->deleteAllRows();
    list_->scrollTo(0);
}

void RankingTable::addHeading(const std::string& text)
{
    // The entry has no player, so a tap on a heading does nothing.
    append(headingHeight, {[this, text](Group& row) { renderHeading(row, text); }});
}

void RankingTable::addRow(const RankedRow& row, Look look, const std::string& mark)
{
    // Copies the row, the look and the mark, because the list may draw long after the caller's
    // data is gone.
    Entry entry{[=, this](Group& group) { renderRow(group, row, look, mark); }};
    // Just other players get a menu. The player's own row and rows of tribes keep this empty, and
    // openMenu() stops there.
    if (columns_.of == Of::Players && !isOwn(row))
        entry.player = row;
    append(look == Look::Large ? largeHeight : smallHeight, std::move(entry));
}

void RankingTable::addOther(double height, std::function<void(Group&)> render)
{
    // The function is kept and runs when the list draws the row, so whatever it refers to has to
    // live that long. It must fit its content into the given height.
    append(height, {std::move(render)});
}

bool RankingTable::isOwn(const RankedRow& row) const
{
    if (columns_.of == Of::Players)
        return row.id == mainPlayer.id;
    // Membership is tested first, since the tribe is dereferenced after it.
    return mainPlayer.isInTribe() && row.id == mainPlayer.tribe->id;
}

void RankingTable::append(double height, Entry entry)
{
    // The entry comes first: if inserting the row makes the list draw it, its index must already
    // exist.
    entries_.push_back(std::move(entry));
    list_->insertRow(height);
}

void RankingTable::renderHeading(Group& row, const std::string& text) const
{
    // A little lower than the row itself, which leaves the gap of 2 to the next one.
    const Rect strip = Rect::around({}, {width_, headingHeight - rowGap});
    const auto write = [&](Point place, const std::string& words, double room, Point anchor) {
        row.add<Text>(place, {.text = words,
                              .size = 12,
                              .font = Font::Title,
                              .color = Palette::darkBlueColor,
                              .maxWidth = room,
                              .anchor = anchor});
    };
    const Point start = Language.leadingEdge(strip);
    const Point end = Language.trailingEdge(strip);
    row.add<Shape>({}, {.size = strip.size(), .radius = 6, .fill = Palette::blueColor});
    // The text ends where the tribe's column begins: at a width of 500 it gets 194 - 10 = 184.
    write(start + Point{Language.mirrorX(placeStart), 0}, text, (width_ - tribeWidth) / 2 - placeStart,
          Language.leadingAnchor());
    if (columns_.of == Of::Players)
        write({}, Language["Tribes"], tribeWidth, Anchor::centre);
    if (columns_.hasLevel)
        write(end - Point{Language.mirrorX(levelFromEnd), 0}, Language["Level"], 40, Anchor::centre);
    write(end - Point{Language.mirrorX(valueFromEnd), 0}, Language[columns_.value], valueWidth,
          Language.trailingAnchor());
}

void RankingTable::renderRow(Group& row, const RankedRow& record, Look look, const std::string& mark) const
{
    const bool isLarge = look == Look::Large;
    const bool hasTribe = columns_.of == Of::Players;
    // Has to use the same heights as addRow(), or the cells would overlap or leave holes.
    const Rect cell = Rect::around({}, {width_, (isLarge ? largeHeight : smallHeight) - rowGap});
    // Both measure inwards from their edge, so the columns change sides by themselves in a
    // mirrored language.
    const auto fromStart = [&](double x) { return Language.leadingEdge(cell) + Point{Language.mirrorX(x), 0}; };
    const auto fromEnd = [&](double x) { return Language.trailingEdge(cell) - Point{Language.mirrorX(x), 0}; };
    const auto write = [&](Point place, const std::string& text, double size, double room, Point anchor) {
        row.add<Text>(
            place, {.text = text, .size = size, .color = Palette::darkBlueColor, .maxWidth = room, .anchor = anchor});
    };

    row.add<Image>({},
                   {.name = isOwn(record) ? "cell_background-green.png" : "cell_background.png", .size = cell.size()});
    const double nameStart = isLarge ? largeNameStart : smallNameStart;
    if (isLarge) {
        // A large cell is 46 high, so the avatar is 40 wide and covers 10 to 50; the name starts
        // at 60. Large rows show no place number.
        const double side = cell.height - 6;
        row.add<CachedImageView>(fromStart(placeStart + side / 2),
                                 {.name = gameData.getAvatarByID(record.avatarId).image, .size = {side, side}});
    } else {
        write(fromStart(placeStart), Language.adjustNumber(concat(record.place, ".")), 11,
              smallNameStart - placeStart - 4, Language.leadingAnchor());
    }
    // The name runs up to the tribe's column, or to the value's if there is none. At a width of
    // 500 that is 194 or 386, and 4 are kept free in front of it.
    const double nameEnd = hasTribe ? (width_ - tribeWidth) / 2 : width_ - valueFromEnd - valueWidth;
    write(fromStart(nameStart), record.name, isLarge ? 14 : 12, nameEnd - nameStart - 4, Language.leadingAnchor());
    if (hasTribe)
        write({}, record.tribeName, 11, tribeWidth, Anchor::centre);
    if (columns_.hasLevel)
        write(fromEnd(levelFromEnd), Language.adjustNumber(record.level), 11, 40, Anchor::centre);
    write(fromEnd(valueFromEnd), valueText(record.value, columns_.showsPlainValue), 11, valueWidth,
          Language.trailingAnchor());
    // Lies in the 30 that the value leaves free at the end: 16 wide around 15, so from 7 to 23.
    if (!mark.empty())
        row.add<Image>(fromEnd(valueFromEnd / 2), {.name = mark, .size = {markSide, markSide}});
}

void RankingTable::openMenu(int index)
{
    const auto& player = entries_[index].player;
    // With a menu open, this tap only closes it.
    if (menu_ || !player)
        return;
    // The buttons copy id and name instead of pointing at the entry, which clear() may destroy
    // while the menu is open.
    std::vector<MoreView::Button> buttons{{Language["Profile"], [id = player->id, name = player->name] {
                                               scenes.showOverlay(ProfileParams{id, name});
                                           }}};
    // Past weeks name tribes without their ids.
    const auto isMate = [&player] {
        return player->tribeId == mainPlayer.tribe->id || player->tribeName == mainPlayer.tribe->name;
    };
    // The right to invite is tested first, because isMate() dereferences the player's tribe.
    if (mayInvitePlayers() && !isMate())
        buttons.push_back({Language["Invite"], [name = player->name] { invitePlayer(name); }});
    // Beside the tribe's name, on the side where the line ends.
    const Point middle = list_->row(index)->localToContent();
    const Rect place = Rect::around(middle - Point{Language.mirrorX(1), 0}, {tribeWidth, smallHeight});
    // Kept so that the next tap finds the menu open.
    menu_ = MoreView::open(page_, {.target = place, .list = *list_, .buttons = buttons});
}
