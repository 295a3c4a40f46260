/*
 * Shows the tribe's gold and a row for each kind of building, with its present bonus and a button
 * that buys the next level. The constructors only lay things out; repaint fills in the figures
 * from the player's data, and runs again after a donation, an upgrade or a failed one. Each row
 * keeps a copy of the building it last painted. Pressing its button passes that copy to the view's
 * upgrade method, which sends the request.
 */
#include "features/tribe/TribeUpgradeView.h"

#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/navigation/TribeScenes.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/ZNMultilineButtonView.h"

namespace {

constexpr char tribeGoldIcon[] = "Tabbar/GV-tabbar-tribegold.png";

constexpr double margin = 5;
constexpr double gap = 4;
constexpr double goldHeight = 34;
// With four of them the corner of the chat button stays free.
constexpr double rowHeight = 46;
constexpr double buttonWidth = 116;
// Between a button and the edge of its row.
constexpr double inset = 6;

// What differs between the rows. The texts are keys, translated when a row is made or repainted.
struct Kind {
    BuildingType type;
    const char* picture;
    const char* description;
    // A text with the placeholder "bonus".
    const char* bonus;
    // Concerns only the figure on the upgrade button; the line with the current bonus has a text
    // of its own.
    bool isPercentage = true;
};

// The order here is the order on the screen. The rows keep references to these entries, so the
// table has to outlive them, as it does at namespace scope.
constexpr Kind kinds[] = {
    {BuildingType::offensive, "Buildings/GV-Attack.png", "Battle building description", "Attack bonus desc"},
    {BuildingType::defensive, "Buildings/GV-Defence.png", "Defense building description", "Defense bonus desc"},
    {BuildingType::cooldown, "Buildings/GV-cooldown.png", "Cooldown building description", "Cooldown bonus desc"},
    {BuildingType::mainhall, "Buildings/GV-tribe.png", "Tribe building description", "Mainhall bonus desc", false},
};

} // namespace

// One building. Its position is the middle of the row.
class TUItemView final : public BaseView {
public:
    // The name of the building type becomes the row's id, from which the ids of its label and
    // button are made.
    TUItemView(double width, const Kind& kind, std::function<void(const Building& shown)> onUpgrade)
        : BaseView(buildingTypeNames[std::size_t(kind.type)]), kind_(kind)
    {
        const Rect room = Rect::around({}, {width, rowHeight});
        add<Image>({}, {.name = "TribeUpgrade/GV-TU-listbg.png", .size = room.size()});
        add<Image>(Language.leadingEdge(room) + Point{Language.mirrorX(27), 0},
                   {.name = "TribeUpgrade/GV-TU-listellipse.png", .size = {42, 42}});
        add<Image>(Language.leadingEdge(room) + Point{Language.mirrorX(27), -1}, {.name = kind.picture})
            .shrinkToFit({42, 42});

        constexpr double textStart = 54;
        // Leaves an inset on both sides of the button. With a width of 400 the text gets 400 - 54
        // - 116 - 12 = 218 and ends at 272, and the button runs from 278 to 394.
        const double textWidth = width - textStart - buttonWidth - 2 * inset;
        const auto write = [&](double y, Text::Options options) -> Text& {
            options.maxWidth = textWidth;
            options.anchor = Language.leadingAnchor();
            return add<Text>(Language.leadingEdge(room) + Point{Language.mirrorX(textStart), y}, options);
        };
        write(-9, {.text = Language[kind.description], .size = 12, .color = Palette::darkBlueColor});
        bonusLabel_ =
            write(10, {.size = 12, .font = Font::Title, .color = Palette::darkGreenColor, .id = id + ".bonus"});
        // The handler reads shown_ when it is pressed, so it passes on the building of the latest
        // repaint and not the one from construction.
        upgradeButton_ = add<ZNMultilineButtonView>(Language.trailingEdge(room) -
                                                        Point{Language.mirrorX(buttonWidth / 2 + inset), 0},
                                                    {.button = {.imageName = "TribeUpgrade/GV-TU-upgrade.png",
                                                                .size = {buttonWidth, rowHeight - 2 * inset},
                                                                .label = Language["Upgrade to"],
                                                                .fontSize = 12,
                                                                .onRelease = [this, onUpgrade] { onUpgrade(shown_); },
                                                                .id = id + ".upgrade"},
                                                     .subImage = tribeGoldIcon});
    }

    void repaint()
    {
        // Without such a building the row keeps what it last showed.
        const Building* building = mainPlayer.building(kind_.type);
        if (!building)
            return;
        // Copied together with the figures below, so that what is bought matches what is on
        // display.
        shown_ = *building;
        bonusLabel_->setText(
            concat(Language["Current Bonus"], ": ",
                   Language.localizedString(kind_.bonus, {{"bonus", building->benefitFromLevelText()}})));
        // A building without a price still shows its current bonus but no button. Visibility is
        // set in both cases, so the button returns if a later repaint finds a price.
        const auto cost = building->upgradeCost();
        upgradeButton_->isVisible = cost.has_value();
        if (!cost)
            return;
        const std::string bonus = building->benefitFromNextLevel() ? toText(*building->benefitFromNextLevel()) : "";
        // A next benefit of 15 gives "Upgrade to 15%" in English, or "Upgrade to 15" for the main
        // hall.
        upgradeButton_->setLabel(
            concat(Language["Upgrade to"], " ", Language.adjustNumber(bonus), kind_.isPercentage ? Language["%"] : ""));
        upgradeButton_->subLabel->setText(Language.shortAmount(*cost));
    }

private:
    const Kind& kind_;
    // A mate may have upgraded it since. The player buys the level whose price he sees, or none.
    Building shown_{.buildingType = kind_.type};
    Ref<Text> bonusLabel_;
    Ref<ZNMultilineButtonView> upgradeButton_;
};

TribeUpgradeView::TribeUpgradeView()
{
    const double width = body.width - 2 * margin;
    double top = body.top() + margin;
    addGold({-width / 2, top, width, goldHeight});
    top += goldHeight + gap;
    // Each row is placed by its middle. Measured from the top of the body, the gold ends at 39,
    // the rows begin at 43, 93, 143 and 193, and the last one ends at 239.
    for (const Kind& kind : kinds) {
        rows_.emplace_back(
            add<TUItemView>({0, top + rowHeight / 2}, width, kind, [this](const Building& shown) { upgrade(shown); }));
        top += rowHeight + gap;
    }
}

void TribeUpgradeView::addGold(const Rect& room)
{
    const auto didPressDonate = [this] {
        // The overlay calls back later, so the repaint is bound to the life of this view.
        scenes.showOverlay(DonateParams{.onDonated = life.guard([this] { repaint(); })});
    };
    const Rect button = Rect::around(Language.trailingEdge(room) - Point{Language.mirrorX(buttonWidth / 2 + inset), 0},
                                     {buttonWidth, room.height});
    // The button and an inset on both sides take 116 + 12 = 128. In a room of 400 the figure gets
    // 272 and moves 64 towards the leading edge, so it ends 6 before the button. The same width
    // and inset as in the rows put all the buttons in one column.
    const double taken = buttonWidth + 2 * inset;
    tribeGold_ = add<FigureRow>(room.centre() - Point{Language.mirrorX(taken / 2), 0},
                                {.size = {room.width - taken, room.height},
                                 .caption = Language["Tribe Gold"] + ":",
                                 .icon = tribeGoldIcon,
                                 .id = "tribeGold"});
    add<ZNButtonView>(button.centre(), {.size = button.size(),
                                        .label = Language["Donate"],
                                        .fontSize = 14,
                                        .onRelease = didPressDonate,
                                        .id = "donate"});
}

void TribeUpgradeView::repaint() const
{
    // Without a tribe there is no gold to read, and the old figures stay.
    if (!mainPlayer.tribe)
        return;
    tribeGold_->setShortAmount(mainPlayer.tribe->gold);
    for (const auto& row : rows_)
        row->repaint();
}

void TribeUpgradeView::upgrade(const Building& building)
{
    // Repaints after success, so that the row offers the next level and the gold shows what is
    // left.
    const auto didUpgrade = [this, busy = activityIndicator.hold(Language["Upgrade"])] {
        showSimpleDialog("Upgrade", "Succes message for upgarde");
        repaint();
    };
    // Perhaps because a mate has spent the gold.
    const auto showWhatIsLeft = life.guard([this] { repaint(); });
    // The building is the row's own copy, which repaint overwrites, so neither callback refers to
    // it. After a failure the figures are refreshed before the message appears, and the message
    // does not depend on the view.
    building.upgrade(life.guard(didUpgrade), [showWhatIsLeft](const Failure& failure) {
        showWhatIsLeft();
        showFailureOrOfferReload("Upgrade")(failure);
    });
}
