#pragma once

#include "data/BaseAchievements.h"
#include "ui/ZNButtonView.h"

// Parts for a page of tasks and for a map of quests that no screen uses so far.

// A white box with a green outline, and its title in a strip at the top. Its origin is its top left corner.
class BoxWithTitleView : public BaseView {
public:
    struct Options {
        // Half the screen's if 0.
        double width = 0;
        double height = 80;
        // The key of the title.
        std::string name{};
        // The body's.
        Color color = Color::white();
        Font font = Theme::textStyle(2).font;
        // If 0, the longer the title, the smaller.
        double fontSize = 0;
        std::string id{};
    };

    explicit BoxWithTitleView(Options options);

protected:
    // What lies beneath the title.
    Rect body() const;

private:
    Size size_;
};

class TasksDescriptionView : public BoxWithTitleView {
public:
    TasksDescriptionView(double width, double height);

    void setDescription(std::string text) { description_->setText(std::move(text)); }

private:
    Ref<Text> description_;
};

class TasksRewardView : public BoxWithTitleView {
public:
    TasksRewardView(double width, double height);

    void setRewards(const Achievement::Rewards& rewards);

private:
    Ref<Text> goldLabelText_;
};

// The button of one task.
class TaskView : public ZNButtonView {
public:
    TaskView(const Achievement& task, std::function<void(const Achievement& task)> onSelect);
};

// A place on a map of quests.
class QuestNodeView : public BaseView {
public:
    QuestNodeView();

    // To a later node of the same group, which covers the line's end.
    void createLine(const QuestNodeView& other);
};
