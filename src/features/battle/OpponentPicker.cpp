/*
 * Lays out the opponent's picture, the two power boxes and the column with portrait, arrows and
 * attack button, and keeps them in step with one list and one index. Lists come in through
 * takeList, while later changes to a single opponent are found by his id. Both paths, like
 * leafing, end in adjustUIForSelectionChange, which brings the index into range and redraws. Code
 * that changes the list or the index must go through it too.
 */
#include "features/battle/OpponentPicker.h"

#include "core/Language.h"
#include "core/Palette.h"

namespace {

constexpr double gap = 7;
constexpr double boxHeight = 52;
constexpr double narrowestColumn = OpponentPortrait::nameBoxSize.width + 2 * gap;

} // namespace

PowerBox::PowerBox(Size size, const char* captionKey, std::string valueId)
{
    add<Shape>({}, {.size = size, .radius = 10, .fill = Palette::lightBlueColor});
    // Caption and value share a group of their own, so they can be hidden while the box stays and
    // carries the scout button.
    figure = add<Group>();
    figure->add<Text>(
        {0, -13},
        {.text = Language[captionKey] + ":", .size = 10, .color = Palette::darkBlueColor, .maxWidth = size.width - 10});
    value_ = figure->add<Text>({0, 8}, {.size = 21,
                                        .font = Font::Title,
                                        .color = Palette::darkBlueColor,
                                        .maxWidth = size.width - 40,
                                        .id = std::move(valueId)});
}

void PowerBox::setPower(std::int64_t power)
{
    value_->setText(Language.mediumAmount(power));
}

OpponentPicker::OpponentPicker(const Options& options) : BaseView("opponentPicker")
{
    // The picture is as large as the boxes beneath it and the column beside it allow.
    const Rect room = Rect::around({}, options.size).grown(-gap);
    constexpr Size full = OpponentPicture::fullSize;
    // The tighter side decides the scale. In a room of 554 by 306 the width allows 380 / 373 and
    // the height 247 / 240, so the width wins: the picture becomes 380 wide and leaves the column
    // 167, enough for the name box of 160.
    const Size size =
        full * std::min((room.width - narrowestColumn) / full.width, (room.height - boxHeight - gap) / full.height);
    const double height = size.height + gap + boxHeight;
    const Rect first = Language.mirrored({room.x, -height / 2, size.width, height});
    picture = add<OpponentPicture>({first.centre().x, first.y + size.height / 2}, size);
    addLowerBoxes({first.centre().x, first.bottom() - boxHeight / 2}, first.width, options.onScout);
    const double taken = size.width + gap;
    addColumn(Language.mirrored({room.x + taken, first.y, room.width - taken, height}), options.onAttack);
    // Starts with an empty list, which greys the buttons. It has to follow the two calls above,
    // since it touches the views they make.
    takeList({.scoutCost = Opponents::usualScoutCost});

    // The list here is a copy, so a status changed in `opponents` must be written into it as well.
    opponents.statusChanged.connect(life, [this](int playerId, Opponent::Status status) {
        change(playerId, [status](Opponent& opponent) { opponent.status = status; });
    });
}

void OpponentPicker::addLowerBoxes(Point centre, double width, const Action& onScout)
{
    const Size size{(width - gap) / 2, boxHeight};
    const Point apart{Language.mirrorX(size.width + gap) / 2, 0};
    lowerInfoGroup = add<Group>(centre);
    ownPower = lowerInfoGroup->add<PowerBox>(apart * -1, size, "Max Power", "maxPower");
    opponentPower = lowerInfoGroup->add<PowerBox>(apart, size, "Opponent Power", "opponentPower");
    scoutButton = opponentPower->add<ZNMultilineButtonView>(
        {},
        {.button = {.size = {size.width - 24, 42}, .label = Language["Scout"], .onRelease = onScout, .id = "Scout"}});
}

void OpponentPicker::addColumn(const Rect& room, const Action& onAttack)
{
    column = add<Group>(room.centre());
    // The middle of the space above the attack button, less 30. The height cancels out, which
    // leaves -56 in a column of any height.
    const double avatarY = -room.height / 2 + (room.height - boxHeight) / 2 - 30;
    portrait_ = column->add<OpponentPortrait>({0, avatarY});
    const auto addArrow = [&](int step, const char* name) {
        // The picture follows the side on which the arrow ends up and not its step: in a
        // right-to-left language the previous button stands on the right and points there, yet
        // still leafs by -1.
        const double x = Language.mirrorX(step * std::min(room.width / 2 - 19, 76.0));
        arrows_.emplace_back(column->add<ZNButtonView>(
            {x, avatarY}, {.imageName = x < 0 ? "BattleItems/Arrows/previous.png" : "BattleItems/Arrows/next.png",
                           .size = {38, 38},
                           .onRelease = [this, step] { leaf(step); },
                           .id = name}));
    };
    addArrow(-1, "Previous Button");
    addArrow(1, "Next Button");
    attackButton = column->add<ZNButtonView>({0, (room.height - boxHeight) / 2},
                                             {.imageName = "BattleItems/next.png",
                                              .size = {OpponentPortrait::nameBoxSize.width - 2 * gap, boxHeight - 4},
                                              .label = Language["attack"],
                                              .fontSize = 22,
                                              .onRelease = onAttack,
                                              .id = "Attack Button"});
}

void OpponentPicker::takeList(const Opponents::List& list)
{
    isFetching = false;
    // A list that is not new keeps the player's place in it.
    if (list.isNew)
        shownIndex_ = 0;
    shownList_ = list.players;
    Opponents::opponentArrayAttackInToday(shownList_);
    scoutCost_ = list.scoutCost;
    scoutButton->setSubText(scoutCost_);
    for (const Ref<ZNButtonView>& button : {arrows_[0], arrows_[1], attackButton, {*scoutButton}})
        button->setGreyed(shownList_.empty());
    adjustUIForSelectionChange(0);
}

void OpponentPicker::didScout(int playerId)
{
    // The force must be lifted first, or the redraw would go on hiding the power just paid for.
    isScoutForced_ = false;
    change(playerId, [](Opponent& opponent) { opponent.isPowerVisit = true; });
}

void OpponentPicker::forceScout(bool isForced)
{
    isScoutForced_ = isForced;
    adjustUIForSelectionChange(0);
}

void OpponentPicker::showWeakest()
{
    // The first of equals wins. An empty list gives 0, which is harmless because shownOpponent
    // checks for that.
    shownIndex_ = int(std::ranges::min_element(shownList_, {}, &Opponent::powerRating) - shownList_.begin());
    adjustUIForSelectionChange(0);
}

void OpponentPicker::change(int playerId, const std::function<void(Opponent&)>& edit)
{
    for (Opponent& opponent : shownList_)
        if (opponent.id == playerId)
            edit(opponent);
    adjustUIForSelectionChange(0);
}

void OpponentPicker::adjustUIForSelectionChange(int step)
{
    // Leafing wraps round at both ends. With five opponents, -1 from index 0 gives (0 - 1 + 5) % 5
    // = 4, and 1 from index 4 gives 10 % 5 = 0. Without adding `count` the remainder could be
    // negative.
    if (const int count = int(shownList_.size()))
        shownIndex_ = (shownIndex_ + step + count) % count;
    const Opponent* opponent = shownOpponent();
    picture->show(opponent);
    portrait_->show(opponent);

    const bool isScouted = opponent && opponent->isPowerVisit && !isScoutForced_;
    scoutButton->isVisible = !isScouted;
    opponentPower->figure->isVisible = isScouted;
    if (isScouted)
        opponentPower->setPower(opponent->power);
    if (step != 0)
        isScoutForced_ = false;
}

void OpponentPicker::leaf(int step)
{
    // The redraw comes first, since it makes the new village that bringIn then moves.
    adjustUIForSelectionChange(step);
    picture->bringIn(int(Language.mirrorX(step)));
}
