/*
 * Draws the result of one participant: his cards on the leading side, and next to them his name,
 * four signed figures in two columns and a strip with what his hero's abilities brought.
 * Everything is built once in the constructors and not updated later. Places are reckoned from
 * left to right and pass through `Language.mirrorX` when used, so that languages written from
 * right to left get the mirrored layout.
 */
#include "features/livebattle/LiveBattleFinishInfoView.h"

#include "core/Language.h"
#include "core/Palette.h"
#include "core/Toolbox.h"
#include "features/cards/CardPackView.h"
#include "scene/Shape.h"
#include "ui/ZNNumberLabelView.h"

namespace {

constexpr double margin = 4;
constexpr double packWidth = 70;
constexpr double cardHeight = 64;
constexpr double benefitsHeight = 20;
constexpr Color lossColor = Color::hex(0xd8473a);

// What the abilities of his hero were worth.
class LiveBattleHeroBenefitOutcomeView final : public BaseView {
public:
    // Three entries of equal width, each an icon with its value. Power and blessing are shortened
    // amounts, while wisdom is a number of seconds and shown as a time.
    LiveBattleHeroBenefitOutcomeView(Size size, const LiveBattleOutcomeParams::HeroBenefits& benefits)
        : BaseView("heroBenefits")
    {
        add<Shape>({}, {.size = size, .radius = size.height / 2, .fill = Theme::ink.withAlpha(0.1)});
        // The first part names the picture and is also the id of the text, so changing it affects
        // both.
        const std::pair<const char*, std::string> entries[] = {
            {"power", Language.shortAmount(benefits.power)},
            {"wisdom", Toolbox::getTimeStringFromNumberOfSeconds(benefits.wisdom)},
            {"blessing", Language.shortAmount(benefits.blessing)}};
        // At a width of 150 each entry has 50, of which 50 - 18 - 7 = 25 are left for the text.
        const double pitch = size.width / std::size(entries);
        constexpr Size iconSize{18, 18};
        // `x` runs from left to right in any language and is mirrored only where it is used.
        // Mirroring it here would make the steps go the wrong way.
        for (double x = 1 - size.width / 2; const auto& [name, value] : entries) {
            add<Image>({Language.mirrorX(x + iconSize.width / 2), 0},
                       {.name = concat("Heroes/", name, "Icon-Small.png"), .size = iconSize});
            // The value itself keeps its left-to-right order even where the layout is mirrored.
            add<Text>({Language.mirrorX(x + iconSize.width + 3), 0}, {.text = value,
                                                                      .size = 11,
                                                                      .font = Font::Title,
                                                                      .color = Theme::ink,
                                                                      .maxWidth = pitch - iconSize.width - 7,
                                                                      .isLeftToRight = true,
                                                                      .anchor = Language.leadingAnchor(),
                                                                      .id = name});
            x += pitch;
        }
    }
};

} // namespace

LiveBattleFinishInfoView::LiveBattleFinishInfoView(double width,
                                                   const LiveBattleOutcomeParams::Participant& participant, bool hasWon)
    : BaseView("participant")
{
    // The frame alone tells winner from loser. Its height is the fixed one of the class, on which
    // all vertical places below rest.
    add<Shape>({}, {.size = {width, height},
                    .radius = 8,
                    .fill = Palette::paperColor,
                    .stroke = hasWon ? Palette::greenColor : lossColor,
                    .strokeWidth = 3});
    const std::vector<CardFace> cards(participant.cards.begin(), participant.cards.end());
    const double top = -height / 2 + margin;
    // For a width of 300 the centre is at -111, so the pack reaches from -146 to -76, one margin
    // from the edge.
    add<CardPackView>({Language.mirrorX((packWidth - width) / 2 + margin), 0},
                      {.cards = cards, .cardHeight = cardHeight});

    // Three margins: before the pack, after it and at the far edge. At a width of 300 that leaves
    // 218, from -72 to 146.
    const double room = width - packWidth - 3 * margin;
    const double start = packWidth + 2 * margin - width / 2;
    add<Text>({Language.mirrorX(start), top + 9}, {.text = participant.name,
                                                   .size = 14,
                                                   .font = Font::Title,
                                                   .color = Theme::ink,
                                                   .maxWidth = room,
                                                   .anchor = Language.leadingAnchor(),
                                                   .id = "name"});
    const double column = room / 2;
    // Power and gold are shortened, score and experience written out in full.
    addFigure({start, top + 30}, column, "LiveBattle/battle.png", participant.power, true);
    addFigure({start + column, top + 30}, column, "LiveBattle/score.png", participant.score, false);
    addFigure({start, top + 52}, column, "BattleItems/GV-Outcome-gold.png", participant.goldGain, true);
    addFigure({start + column, top + 52}, column, "BattleItems/GV-Outcome-XP.png", participant.xpGain, false);
    add<LiveBattleHeroBenefitOutcomeView>(
        {Language.mirrorX(start + room / 2), height / 2 - margin - benefitsHeight / 2}, Size{room, benefitsHeight},
        participant.heroBenefits);
}

// Expects a place that isn't mirrored yet, since it does this itself. A caller who mirrored it too
// would undo the effect.
void LiveBattleFinishInfoView::addFigure(Point place, double room, const char* picture, std::int64_t value,
                                         bool isShort)
{
    constexpr Size iconSize{20, 20};
    // The sign is shown for gains as well. In a column of 109 the number has 109 - 20 - 8 = 81
    // beside its icon and shrinks or is cut to that by `maxWidth`.
    add<ZNNumberLabelView>({Language.mirrorX(place.x), place.y}, {.value = value,
                                                                  .fontSize = 14,
                                                                  .labelColor = Theme::ink,
                                                                  .showSign = true,
                                                                  .isShort = isShort,
                                                                  .maxWidth = room - iconSize.width - 8,
                                                                  .image = picture,
                                                                  .imageSize = iconSize,
                                                                  .mode = Align::Start,
                                                                  .anchor = Language.leadingAnchor()});
}
