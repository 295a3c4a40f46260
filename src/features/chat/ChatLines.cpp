/*
 * Draws a chat as rows of a table. Showing a log copies its lines and measures each with a passing
 * bubble to get the height of its row; rendering later builds the bubble that is seen, by the
 * row's index into that copy. Both steps must use the same greatest width and the same choice of
 * filling, or texts would not fit their rows. The rows are reloaded at a fixed interval, so that
 * the ages don't go stale.
 */
#include "features/chat/ChatLines.h"

#include "core/CachedImageView.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "core/Toolbox.h"
#include "data/GameData.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "scene/Text.h"
#include "ui/TabBar.h"
#include "ui/Theme.h"

namespace {

constexpr int ageRefreshTime = 60'000;
constexpr double rowGap = 7;
constexpr double margin = 4;
constexpr double avatarSize = 34;
// Between the avatar and the bubble. The tail stands there.
constexpr double avatarGap = 9;
// What a bubble leaves free on the other side.
constexpr double sideStep = 44;
constexpr double tailSize = 9;

struct Look {
    Color fill;
    Color stroke;
};

constexpr Look ownLook{Color::hex(0xe4f5c8), Color::hex(0xa9d36c)};
constexpr Look othersLook{Theme::overlayContentBG, Theme::overlayStrokeContentBG};

// Told by the sender's name alone, whether the line was said on this device or received.
bool isOwn(const ChatMessage& line)
{
    return line.sender == mainPlayer.name;
}

// A line with its sender and its age, as wide as it needs unless it fills its room. Its origin is its top left corner.
class ChatBubble final : public BaseView {
public:
    // The box is added first so that it lies beneath the texts, but gets its size last, when the
    // height of the text is known. The age is made before the sender, because its width decides
    // how much room the name has.
    ChatBubble(const ChatMessage& line, double widest, const Look& look, bool fills) : BaseView("bubble")
    {
        constexpr Size padding{10, 5};
        constexpr double headHeight = 13;
        constexpr double headGap = 14;
        const double room = widest - 2 * padding.width;
        // `std::clamp` needs a lower bound that isn't above the upper one, so in a room of less
        // than 70 the narrowest width shrinks with it. A bubble that fills has both bounds equal.
        const double narrowest = fills ? room : std::min(70.0, room);

        auto& box = add<Shape>(
            {}, {.radius = 8, .fill = look.fill, .stroke = look.stroke, .strokeWidth = 1, .anchor = Anchor::topLeft});
        auto& age = add<Text>({}, {.text = Toolbox::getAge(line.creationDate),
                                   .size = 8,
                                   .color = Palette::darkGreyColor,
                                   .anchor = Language.trailingAnchor(),
                                   .id = "age"});
        auto& sender = add<Text>({}, {.text = line.sender,
                                      .size = 9,
                                      .color = Palette::brightBlueColor,
                                      .maxWidth = room - age.width() - headGap,
                                      .anchor = Language.leadingAnchor(),
                                      .id = "sender"});
        // In the direction of its own letters, whatever the language of the game.
        Text::Options lettering{.text = line.text,
                                .color = Palette::darkBlueColor,
                                .align = Align::Start,
                                .anchor = Anchor::topLeft,
                                .id = "text"};
        const double head = sender.width() + headGap + age.width();
        // The text is measured before it gets a width. In a room of 200, a text 120.3 wide with a
        // head of 90 gives 122, a text of 500 gives 200 and has to wrap, and a text of 20 with a
        // head of 50 gives 70.
        const double width = std::clamp(std::ceil(std::max(Text(lettering).width(), head)) + 1, narrowest, room);
        lettering.width = width;
        const auto& text = add<Text>({padding.width, padding.height + headHeight}, lettering);

        const Rect heading{padding.width, padding.height, width, headHeight};
        sender.setPosition(Language.leadingEdge(heading));
        age.setPosition(Language.trailingEdge(heading));
        box.setSize({width + 2 * padding.width, text.bounds().bottom() + padding.height});
    }
};

} // namespace

// The base is made before the members, so it reads `options.size` before `options_` takes the
// options over by move.
ChatLines::ChatLines(Options options)
    : TableView({.size = options.size,
                 .startMargin = rowGap,
                 .endMargin = TabContentView::cornerRoom,
                 .onRowRender = [this](Group& row, int index) { render(row, index); },
                 .id = "chatLines"}),
      options_(std::move(options))
{
    stage.every(life, ageRefreshTime, [this] { reloadData(); });
}

void ChatLines::show(const ChatLog& chat)
{
    deleteAllRows();
    // Filled before the rows are inserted, because `render` finds a row's line by its index.
    lines_ = chat.lines();
    for (const ChatMessage& line : lines_)
        insertRow(std::max(ChatBubble(line, widestBubble(), othersLook, !options_.hasSides).height(),
                           options_.hasSides ? avatarSize : 0) +
                  rowGap);
    scrollTo(0);
}

double ChatLines::widestBubble() const
{
    // A list 300 wide leaves 300 - 8 - 87 = 205 with sides and 292 without.
    return width() - 2 * margin - (options_.hasSides ? avatarSize + avatarGap + sideStep : 0);
}

void ChatLines::render(Group& row, int index) const
{
    const ChatMessage& line = lines_[index];
    const bool isOnRight = options_.hasSides && isOwn(line);
    const Look& look = isOnRight ? ownLook : othersLook;
    const double top = row.touchArea->top();
    // Counted from the side on which the line stands.
    const auto placeAt = [&](double distance) { return (width() / 2 - margin - distance) * (isOnRight ? 1 : -1); };

    double start = 0;
    if (options_.hasSides) {
        // The player's own lines take the avatar of today, even those said under an earlier one. A
        // line that came without an avatar falls back to id 0.
        const int avatarId = isOnRight ? mainPlayer.avatarId : line.avatarId.value_or(0);
        row.add<CachedImageView>(
            {placeAt(avatarSize / 2), top + avatarSize / 2},
            {.name = gameData.getAvatarByID(avatarId).image, .size = {avatarSize, avatarSize}, .id = "avatar"});
        start = avatarSize + avatarGap;
        // A square turned on its corner and centred on the bubble's edge. The bubble is added
        // after it and covers the inner half, so that a triangle is left pointing at the avatar.
        row.add<Shape>({placeAt(start), top + avatarSize / 2},
                       {.size = {tailSize, tailSize}, .fill = look.fill, .stroke = look.stroke, .strokeWidth = 1})
            .rotation = 45;
    }
    auto& bubble = row.add<ChatBubble>({}, line, widestBubble(), look, !options_.hasSides);
    // The bubble's origin is its left edge, so on the right its own width counts too. In a list
    // 300 wide, with a start of 43, a bubble of 100 reaches from 3 to 103 on the right and from
    // -103 to -3 on the left.
    bubble.setPosition({placeAt(isOnRight ? start + bubble.width() : start), top});
    // The index stays right for as long as the row exists, because `show` deletes all rows before
    // it replaces the lines.
    if (options_.onLineTap)
        bubble.onTap = [this, index] { options_.onLineTap(lines_[index]); };
}
