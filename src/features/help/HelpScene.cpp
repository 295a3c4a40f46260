#include "core/Build.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "data/GameData.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "scene/TableView.h"
#include "ui/Screen.h"

namespace {

constexpr Size rowSize{127, 39};
constexpr double listMargin = 4;
constexpr double pageMargin = 14;
constexpr double headingHeight = 42;
constexpr Color chosenTint = Color::hex(0xffe27a);

// Those that are offered, in the order of their names.
std::vector<int> listTopics()
{
    const auto& topics = gameData.fullHelpChunks();
    std::vector<int> ids;
    for (const auto& [id, topic] : topics)
        if (id != HelpTopicId::School || mainPlayer.coachTest)
            ids.push_back(id);
    std::ranges::stable_sort(ids, {}, [&topics](int id) -> const std::string& { return topics.at(id).name; });
    return ids;
}

// The list of all topics, and beside it the one that was last asked for.
class HelpScene final : public Screen {
    void create(const SceneParams&) override
    {
        const Rect body = addNavigationBar({.title = Language["Help"]});
        const Size column{rowSize.width + 2 * listMargin, body.height};
        addList({Language.mirrorX((column.width - body.width) / 2), 0}, column);
        addPage(Rect::around({Language.mirrorX(column.width / 2), 0},
                             {body.width - column.width - 2 * pageMargin, body.height}));
    }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase != Phase::Will)
            return;
        // The school may have opened to the player, or closed.
        if (listTopics() != topics_) {
            topics_ = listTopics();
            chosen_ = -1;
            create({});
        }
        gameData.updateGoldenTimeContent();
        const auto visit = params.as<HelpParams>();
        // A banner may ask for a topic while the help is open. That must not become its own way back.
        if (!params.isAbsent() && visit.previousScene != path())
            navBar->previousScene = wayBackTo(visit.previousScene);
        if (const auto found = std::ranges::find(topics_, visit.helpId); found != topics_.end()) {
            const int index = int(found - topics_.begin());
            choose(index);
            list_->scrollToRow(index - int(list_->height() / rowSize.height / 2));
        }
    }

    void addList(Point middle, Size size)
    {
        content->add<Shape>(middle, {.size = size, .radius = 6, .fill = Palette::lightBlueColor});
        list_ = content->add<TableView>(middle, {.size = size,
                                                 .rowLength = rowSize.height,
                                                 .rowCount = int(topics_.size()),
                                                 .startMargin = listMargin,
                                                 .endMargin = listMargin,
                                                 .onRowRender = [this](Group& row, int index) { fillRow(row, index); },
                                                 .onRowPress = [this](int index) { choose(index); },
                                                 .id = "help_tableview"});
    }

    void addPage(const Rect& room)
    {
        title_ = content->add<Text>({room.centre().x, room.top() + headingHeight / 2}, {.text = Language["Game Help"],
                                                                                        .size = 20,
                                                                                        .font = Font::Title,
                                                                                        .color = Palette::darkBlueColor,
                                                                                        .maxWidth = room.width,
                                                                                        .id = "helpTitle"});
        content->add<Line>({room.left(), room.top() + headingHeight},
                           {.by = {room.width, 0}, .color = Palette::blueColor});
        text_ = content->add<Text>(
            {room.centre().x, room.top() + headingHeight + pageMargin / 2},
            {.text = replaceAll(Language["Help page description"], "[SUPPORT_EMAIL]", Build::_supportEmail),
             .size = 14,
             .color = Palette::darkBlueColor,
             .width = room.width,
             .align = Language.languageAlignment(),
             .maxHeight = room.height - headingHeight - pageMargin,
             .anchor = Anchor::top,
             .id = "helpText"});
    }

    void fillRow(Group& row, int index) const
    {
        row.removeChildren();
        auto& cell = row.add<Image>({}, {.name = "General/GV-smallCellBG.png", .size = rowSize});
        if (index == chosen_)
            cell.tint = chosenTint;
        row.add<Text>({}, {.text = topicAt(index).name,
                           .size = 14,
                           .font = Font::Title,
                           .color = Palette::darkBlueColor,
                           .maxWidth = rowSize.width - 16});
    }

    void choose(int index)
    {
        title_->setText(topicAt(index).name);
        text_->setText(topicAt(index).description);
        // Not by reloading the list, which would take the row from under the finger.
        for (const int changed : {std::exchange(chosen_, index), index})
            if (Group* row = list_->row(changed))
                fillRow(*row, changed);
    }

    const HelpTopic& topicAt(int index) const { return gameData.fullHelpChunks().at(topics_[index]); }

    std::vector<int> topics_ = listTopics();
    // A place in the list.
    int chosen_ = -1;
    Ref<TableView> list_;
    Ref<Text> title_;
    Ref<Text> text_;
};

} // namespace

std::unique_ptr<Scene> makeHelpScene()
{
    return std::make_unique<HelpScene>();
}
