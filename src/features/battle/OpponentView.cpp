/*
 * Draws an opponent in two views, his village and his portrait, from nothing but the Opponent
 * passed to show. Each call replaces what the last one drew, so a change in his data is not seen
 * until show is called again. Neither view keeps the pointer. bringIn moves the village that the
 * latest show has made, so show must have run before it.
 */
#include "features/battle/OpponentView.h"

#include "core/CachedImageView.h"
#include "core/Language.h"
#include "core/Leagues.h"
#include "core/Palette.h"
#include "core/Toolbox.h"
#include "model/Player.h"
#include "scene/Stage.h"
#include "ui/Exhibits.h"
#include "ui/Label.h"
#include "ui/Theme.h"

namespace {

constexpr int longestName = 16;
constexpr char circlePicture[] = "LiveBattle/white circle.png";
constexpr Size circleSize{86, 86};
constexpr double nameBoxY = 76;

// From 1 to 4. Each win of the day makes him less worth robbing.
int goldLevel(const Opponent& opponent)
{
    constexpr int goldPerLevel[] = {100, 500, 1000};
    // A count that is unset or 0 is taken as 1, which also avoids a division by zero. At level 10
    // the steps are 1000, 5000 and 10000; 12000 gold after two wins counts as 6000, passes two of
    // them and gives level 3.
    const double gold = double(opponent.gold) / std::max(opponent.attacksInToday.value_or(1), 1);
    return 1 +
           int(std::ranges::count_if(goldPerLevel, [gold](int step) { return gold >= 1.0 * step * mainPlayer.level; }));
}

Color colorOf(Opponent::Status status)
{
    switch (status) {
    case Opponent::Status::online: return Color::bytes(143, 248, 151);
    case Opponent::Status::busy: return Color::bytes(255, 147, 204);
    case Opponent::Status::shield: return Theme::playerShieldedStatusColor;
    default: return Palette::blueColor;
    }
}

} // namespace

OpponentPicture::OpponentPicture(Size size) : BaseView("opponentPicture"), size_(size)
{
    layers_ = add<Group>();
    // Hides the part of the village that lies beyond the edge while it slides in. The top strip is
    // outside this group, so it can be dimmed alone.
    layers_->clip = Rect::around({}, size);
    // Where building and gold stand.
    exhibits.add(
        add<Shape>({0, 0.15 * size.height}, {.size = {size.width, 0.7 * size.height}, .fill = Color::clear()}));
    topStrip = add<Group>({0, -size.height / 2 + 22});
}

void OpponentPicture::show(const Opponent* opponent)
{
    layers_->removeChildren();
    topStrip->removeChildren();
    addLayer(*layers_, concat("Weather/weather-", opponent ? opponent->weather : 1), "weather");
    // Made even for nobody, as bringIn needs it. The weather is not part of it and stays still
    // while building and gold slide.
    village_ = layers_->add<Group>();
    if (!opponent)
        return;
    addLayer(*village_, concat("Money/money-", goldLevel(*opponent)), "wealth");
    addLayer(*village_, concat("Building/building-", opponent->powerRating), "strength");

    addFigure(-1, "General/GV-star.png", opponent->level, "level");
    // The place in the league is shown if there is an icon for the league and a place above 0;
    // otherwise the general rank takes that corner.
    if (const auto league = Get_League_Rank_Icon_Image(opponent->leagueId); league && opponent->leagueRank > 0)
        addFigure(1, "League/" + *league, opponent->leagueRank, "rank");
    else
        addFigure(1, "BattleItems/rank.png", opponent->rank, "rank");
}

void OpponentPicture::bringIn(int side)
{
    // Starts a sixth of the width off, about 62 for a picture 373 wide, and unseen.
    village_->x = side * size_.width / 6;
    village_->alpha = 0;
    stage.moveTo(*village_, {.time = 180, .x = 0, .alpha = 1, .easing = Easing::outQuad});
}

void OpponentPicture::addLayer(Group& group, const std::string& name, const char* layerId)
{
    group.add<Image>({}, {.name = concat("BattleItems/OpponentImages/", name, ".png"), .size = size_, .id = layerId});
}

// The icon stands at that side, -1 or 1, on the end of a plate with the figure.
void OpponentPicture::addFigure(double side, const std::string& icon, int figure, const std::string& name)
{
    constexpr double iconRoom = 16;
    auto& group = topStrip->add<Group>({side * (size_.width / 2 - 23), 0});
    // Text and plate both run from the icon towards the middle of the picture, hence the anchor
    // that depends on the side.
    auto& text = group.add<Label>({-side * (iconRoom + 2), 0}, {.text = Language.amount(figure),
                                                                .size = 15,
                                                                .maxWidth = 70,
                                                                .anchor = side < 0 ? Anchor::left : Anchor::right,
                                                                .id = name});
    // The plate is made after the text because it needs its width, and is then sent behind it. A
    // text 30 wide gets a plate of 58: 18 up to the text and 10 after it.
    group
        .add<Shape>({}, {.size = {iconRoom + text.width() + 12, 21},
                         .radius = 10.5,
                         .fill = Theme::ink.withAlpha(0.6),
                         .anchor = text.anchor})
        .toBack();
    group.add<Image>({}, {.name = icon, .size = {0, 32}, .id = name + "Icon"});
}

OpponentPortrait::OpponentPortrait() : BaseView("opponentPortrait")
{
    add<Image>({}, {.name = circlePicture, .size = circleSize});
    avatar_ = add<Group>();
    // The mask is a little smaller than the circle behind it, 80.84 against 86, which leaves a rim
    // of about 2.6. It sits on the group, so it stays when the avatar is replaced.
    avatar_->setMask(circlePicture, {}, circleSize * 0.94);
    nameBox_ = add<Shape>({0, nameBoxY}, {.size = nameBoxSize, .radius = 10, .id = "nameBox"});
    const double textWidth = nameBoxSize.width - 12;
    name_ = add<Text>({}, {.size = 16, .color = Palette::darkBlueColor, .maxWidth = textWidth, .id = "name"});
    tribeName_ = add<Text>({0, nameBoxY + 12},
                           {.size = 12, .color = Palette::darkBlueColor, .maxWidth = textWidth, .id = "tribeName"});
}

void OpponentPortrait::show(const Opponent* opponent)
{
    const Opponent shown = opponent ? *opponent : Opponent{};
    nameBox_->fill = colorOf(shown.shownStatus());
    name_->setText(opponent ? Toolbox::utf8sub(shown.name, 1, longestName) : Language["Opponent Name"]);
    tribeName_->setText(Toolbox::utf8sub(shown.tribeName.value_or(""), 1, longestName));
    // With a tribe the name moves up to 67 to make room for the second line at 88; without one it
    // stays in the middle of the box at 76.
    name_->y = nameBoxY - (tribeName_->text().empty() ? 0 : 9);

    avatar_->removeChildren();
    if (opponent)
        avatar_->add<CachedImageView>({}, {.name = shown.avatar().image, .size = circleSize, .id = "avatar"});
}
