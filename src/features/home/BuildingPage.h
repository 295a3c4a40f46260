#pragma once

#include "core/BuildingTables.h"
#include "ui/FigureRow.h"
#include "ui/TabBar.h"

class CardSlots;
class ZNMultilineButtonView;
class ZNProgressBarView;
struct Building;

// What the pages of all buildings share. On the side where the language begins the building stands on its plot, with
// its level and its upgrade. Beside it come a description, some figures, and at the foot what the player can do there.
//
// A page adds what it has in its constructor, and fills it from the player in `refresh`.
class BuildingPage : public TabContentView {
public:
    void show() override { repaint(Pace::AtOnce); }

protected:
    static constexpr Size actionButtonSize{116, 42};
    static constexpr char capacityIcon[] = "Home/GV-GoldChest.png";

    BuildingPage(const std::string& picture, const std::string& description);

    void repaint(Pace pace);
    // While the player can't use the building, the words that the page shows in place of everything else.
    virtual std::optional<std::string> lockNotice() const = 0;
    virtual void refresh(Pace pace) = 0;

    FigureRow& addFigure(const std::string& caption, const std::string& icon, const std::string& id);
    // For the mine and the bank, which the player pays for alone.
    void addUpgrade(BuildingType type);
    // The foot has either the workers, whose slots lead to the choice of cards, or a bar above two buttons.
    void addWorkers(BuildingType type);
    ZNProgressBarView& addBar(double maxValue, Color color, const std::string& id);
    // The first, 0, stands where the language begins.
    Point buttonPlace(int index) const;

    void setPicture(const std::string& name, const std::string& caption = {});
    // Its level, and its upgrade and its workers if the page has them.
    void showBuilding(const Building& building);

    Group& content = add<Group>();

private:
    void showNotice(const std::string& text);
    void arrangeFigures();
    void showUpgrade(const Building& building);
    void upgrade(BuildingType type);

    // Beside the plot.
    Rect column_;
    // Its origin is the middle of the building's foot.
    Ref<Group> site_;
    Ref<Image> picture_;
    Ref<Text> pictureCaption_;
    Ref<Group> ribbon_;
    Ref<Text> nextLevel_;
    Ref<ZNMultilineButtonView> upgradeButton_;
    Ref<Text> description_;
    std::vector<Ref<FigureRow>> figures_;
    Ref<CardSlots> workers_;
    Ref<Group> notice_;
};
