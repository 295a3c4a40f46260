/*
 * Lays out the common page of a building: picture and level on a plot, and beside it a column with
 * description, figures and a foot for workers, bar or buttons. A derived page adds the optional
 * parts in its constructor; an upgrade or workers never added are skipped later. Updates go
 * through `repaint`, which asks for a lock notice and only without one calls `refresh`, where the
 * page can pass its building to `showBuilding`. A successful upgrade ends in a repaint too.
 */
#include "features/home/BuildingPage.h"

#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/cards/CardSlots.h"
#include "features/home/AssignCardScene.h"
#include "features/navigation/CurrencyCheck.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "rules/Amounts.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Exhibits.h"
#include "ui/Screen.h"
#include "ui/ZNMultilineButtonView.h"
#include "ui/ZNProgressBarView.h"

namespace {

constexpr Size plotSize{150, 250};
constexpr double margin = 6;
constexpr double pictureWidth = 124;
// From the middle of the plot down to the building's foot. An upgrade needs room beneath it.
constexpr double siteY = 62;
constexpr double siteYWithUpgrade = 27;

constexpr double figureHeight = 27;
constexpr double figureGap = 4;
constexpr double footHeight = 108;
constexpr double descriptionHeight = 46;

} // namespace

BuildingPage::BuildingPage(const std::string& picture, const std::string& description)
{
    const double plotX = Language.mirrorX(body.left() + margin + plotSize.width / 2);
    content.add<Image>({plotX, 0}, {.name = "Buildings/GV-plot.png", .size = plotSize});
    site_ = content.add<Group>({plotX, siteY});
    // The caption and the site must exist before `setPicture`, which uses both.
    pictureCaption_ = content.add<Label>({plotX, 18 - plotSize.height / 2},
                                         {.size = 14, .maxWidth = plotSize.width - 16, .id = "pictureCaption"});
    setPicture(picture);

    const double beside = plotSize.width + margin + 2;
    // Takes the width that the plot leaves. For a body 400 wide around 0, the plot spans -194 to
    // -44, and the column is 230 wide around 79, so it runs from -36 to 194.
    column_ = Rect::around({Language.mirrorX(beside / 2), 0}, {body.width - 2 * margin - beside, plotSize.height});
    description_ = content.add<Text>(column_.centre(), {.text = description,
                                                        .size = 13,
                                                        .color = Palette::darkBlueColor,
                                                        .width = column_.width - 8,
                                                        .align = Language.languageAlignment(),
                                                        .maxHeight = descriptionHeight,
                                                        .id = "description"});
}

void BuildingPage::repaint(Pace pace)
{
    // The old notice goes in any case, so notices don't pile up and an unlocked page is rid of it.
    notice_.remove();
    const auto notice = lockNotice();
    content.isVisible = !notice;
    if (notice)
        return showNotice(*notice);
    // Reached only without a notice, so a page whose `lockNotice` tests for its building may use
    // it in `refresh` unchecked.
    refresh(pace);
    arrangeFigures();
}

void BuildingPage::showNotice(const std::string& text)
{
    notice_ = add<Group>();
    notice_->add<Circle>({0, -38}, {.radius = 78, .fill = Palette::lightBlueColor});
    // The constructor has already set a picture, so there is one to show here even if `refresh`
    // never ran.
    notice_->add<Image>({0, -46}, {.name = picture_->pictureName(), .size = {0, 116}}).isMonotone = true;
    notice_->add<Image>({0, 16}, {.name = "General/GV-lock.png"});
    notice_->add<Text>({0, 54}, {.text = text,
                                 .size = 15,
                                 .color = Palette::darkBlueColor,
                                 .width = 300,
                                 .maxHeight = 64,
                                 .anchor = Anchor::top,
                                 .id = "lockNotice"});
}

FigureRow& BuildingPage::addFigure(const std::string& caption, const std::string& icon, const std::string& id)
{
    auto& row = content.add<FigureRow>(
        column_.centre(), {.size = {column_.width, figureHeight}, .caption = caption, .icon = icon, .id = id});
    // This list is what places the rows later: until `arrangeFigures` runs, they lie on top of one
    // another at the column's centre.
    figures_.emplace_back(row);
    return row;
}

// The figures stand on the foot, and the description in the middle of what they leave.
void BuildingPage::arrangeFigures()
{
    const double bottom = FigureRow::stack(figures_, column_.bottom() - footHeight, figureGap);
    description_->y = (column_.top() + bottom) / 2;
}

void BuildingPage::addUpgrade(BuildingType type)
{
    site_->y = siteYWithUpgrade;
    nextLevel_ = site_->add<Label>({0, 36}, {.size = 11, .maxWidth = plotSize.width - 14, .id = "nextLevel"});
    upgradeButton_ = site_->add<ZNMultilineButtonView>({0, 69}, {.button = {.imageName = "BattleItems/next.png",
                                                                            .size = {108, 42},
                                                                            .label = Language["Upgrade"],
                                                                            .onRelease = [=, this] { upgrade(type); },
                                                                            .id = "upgrade"}});
}

void BuildingPage::addWorkers(BuildingType type)
{
    const double x = column_.centre().x;
    content.add<Text>({x, column_.bottom() - footHeight + 15}, {.text = Language["Building Cards"],
                                                                .size = 13,
                                                                .font = Font::Title,
                                                                .color = Palette::darkGreenColor,
                                                                .maxWidth = column_.width});
    // The path is read at the tap, not when the page is built, and goes along as the scene to
    // return to.
    const auto didPressCards = [type] { scenes.gotoScene(AssignCardParams{type, scenes.currentPath()}); };
    workers_ = content.add<CardSlots>({x, column_.bottom() - CardSlots::slotSize.height / 2},
                                      {.isReversed = Language.isLanguageRightToLeft(),
                                       .onCardTap = [=](int) { didPressCards(); },
                                       .onFreeSlotTap = didPressCards});
    exhibits.add(*workers_);
}

ZNProgressBarView& BuildingPage::addBar(double maxValue, Color color, const std::string& id)
{
    // The bar covers 12 to 36 below the foot's upper edge, where `addWorkers` puts its heading, so
    // there is room for only one of the two.
    return content.add<ZNProgressBarView>(
        {column_.centre().x, column_.bottom() - footHeight + 24},
        {.size = {column_.width, 24}, .maxValue = maxValue, .initialBarColor = color, .id = id});
}

Point BuildingPage::buttonPlace(int index) const
{
    const double distance = actionButtonSize.width + 12;
    // Indexes 0 and 1 give -0.5 and 0.5 of the distance, a pair around the column's middle with a
    // gap of 12 between the buttons.
    return {column_.centre().x + Language.mirrorX((index - 0.5) * distance), column_.bottom() - 34};
}

void BuildingPage::setPicture(const std::string& name, const std::string& caption)
{
    picture_.remove();
    picture_ =
        site_->add<Image>({}, {.name = name, .size = {pictureWidth, 0}, .anchor = Anchor::bottom, .id = "building"});
    // A picture set after the other parts would cover the ribbon, the level text and the upgrade
    // button, so it has to go beneath them.
    picture_->toBack();
    pictureCaption_->setText(caption);
}

void BuildingPage::showBuilding(const Building& building)
{
    // Built anew each time, so that a second call doesn't put one ribbon over another.
    ribbon_.remove();
    ribbon_ = site_->add<Group>({0, 11});
    ribbon_->add<Image>({}, {.name = "Buildings/GV-ribbon.png"});
    ribbon_->add<Label>({0, -2}, {.text = concat(Language["Level"], ": ", Language.adjustNumber(building.shownLevel())),
                                  .size = 13,
                                  .maxWidth = 90,
                                  .id = "level"});
    if (upgradeButton_)
        showUpgrade(building);
    if (workers_)
        workers_->show(building.assignedCards, building.avilableAssignCard());
}

void BuildingPage::showUpgrade(const Building& building)
{
    const auto cost = building.upgradeCost();
    upgradeButton_->isVisible = cost.has_value();
    // With no button beneath it, the building stands at 62 instead of 27. This is set on each
    // call, so it also changes when an upgrade was the last one.
    site_->y = cost ? siteYWithUpgrade : siteY;
    if (!cost)
        return nextLevel_->setText(Language["Max Rarity"]);

    upgradeButton_->subLabel->setText(Language.amount(*cost));
    // Without a figure for the next level the text is emptied, so that the former one doesn't
    // stay.
    const auto capacity = building.benefitFromNextLevel();
    nextLevel_->setText(
        capacity ? Language.localizedString("Next capacity", {{"amount", Language.amount(wholeAmount(*capacity))}})
                 : "");
}

void BuildingPage::upgrade(BuildingType type)
{
    const Building* building = mainPlayer.building(type);
    // The order matters: the building may be missing, and the cost is unwrapped only once
    // `canUpgrade` has agreed.
    if (!building || !building->canUpgrade() || !checkPlayerCurrency(*building->upgradeCost()))
        return;
    // The callback owns `busy`, so the indicator can stay while the upgrade is under way. It uses
    // `this` and may be called late, hence the guard where it is handed over.
    const auto didUpgrade = [this, busy = activityIndicator.hold(Language["Upgrade"])] {
        if (Screen* screen = Screen::current())
            screen->updateGold();
        showSimpleDialog("Upgrade", "Succes message for upgarde");
        repaint(Pace::Animated);
    };
    building->upgrade(life.guard(didUpgrade), showFailureOrOfferReload("Upgrade"));
}
