/*
 * Shows the help topics as a list, with the text of the chosen one beside it. `topics_` translates
 * a row's index into a topic's id, and the texts themselves are looked up in the game data
 * whenever they are needed. Before each showing the offered topics are gathered again, and the
 * page is rebuilt if they differ from those in `topics_`. Then the topic that the scene's
 * parameters ask for is chosen in the list.
 */
#include "core/Build.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "data/GameData.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "ui/Screen.h"
#include "ui/SideList.h"

namespace {

constexpr double pageMargin = 14;
constexpr double headingHeight = 42;

// Those that are offered, in the order of their names.
std::vector<int> listTopics()
{
    const auto& topics = gameData.fullHelpChunks();
    std::vector<int> ids;
    // The School topic depends on `coachTest`, so the result can differ from one call to the next.
    for (const auto& [id, topic] : topics)
        if (id != HelpTopicId::School || mainPlayer.coachTest)
            ids.push_back(id);
    // Topics with equal names keep the order of the table. So two calls on the same data give
    // equal vectors, and the comparison in `show` finds real changes only.
    std::ranges::stable_sort(ids, {}, [&topics](int id) -> const std::string& { return topics.at(id).name; });
    return ids;
}

// The list of all topics, and beside it the one that was last asked for.
class HelpScene final : public Screen {
    void create(const SceneParams&) override
    {
        const Rect body = addNavigationBar({.title = Language["Help"]});
        // A row's index is also the position in `topics_`, as the rows are made in that order. The
        // texts that this sets are created by `addPage`, so no topic may be chosen before that has
        // run.
        const auto showTopic = [this](int index) {
            title_->setText(topicAt(index).name);
            text_->setText(topicAt(index).description);
        };
        list_ = content->add<SideList>(
            {}, {.body = body, .onChoose = showTopic, .canBePressedAtOnce = true, .id = "help_tableview"});
        const Rect page = list_->rest();
        addPage(Rect::around(page.centre(), {page.width - 2 * pageMargin, page.height}));
        std::vector<SideList::Row> rows;
        for (int index = 0; index < std::ssize(topics_); ++index)
            rows.push_back({.name = topicAt(index).name});
        list_->showRows(std::move(rows));
    }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase != Phase::Will)
            return;
        // The school may have opened to the player, or closed.
        if (listTopics() != topics_) {
            // Must come before `create`, which makes one row for each entry of `topics_`.
            topics_ = listTopics();
            create({});
        }
        gameData.updateGoldenTimeContent();
        const auto visit = params.as<HelpParams>();
        // A banner may ask for a topic while the help is open. That must not become its own way back.
        if (!params.isAbsent() && visit.previousScene != path())
            navBar->previousScene = wayBackTo(visit.previousScene);
        // An id that isn't among the offered topics changes nothing: the page keeps the text it
        // has, which is the general one after a fresh `create`.
        if (const auto found = std::ranges::find(topics_, visit.helpId); found != topics_.end()) {
            const int index = int(found - topics_.begin());
            list_->choose(index);
            // Asks for the row three above the chosen one: row 10 scrolls to row 7, while the
            // first three rows pass -3 to -1.
            list_->table->scrollToRow(index - 3);
        }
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
        // Starts 7 below the heading's line and may be 56 less than the room's height. In a room
        // 300 high it begins at 49 and ends at 293 at the latest, which leaves 7 at the bottom
        // too.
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

    // The index isn't checked, so it has to be a row of the present `topics_`.
    const HelpTopic& topicAt(int index) const { return gameData.fullHelpChunks().at(topics_[index]); }

    std::vector<int> topics_ = listTopics();
    Ref<SideList> list_;
    Ref<Text> title_;
    Ref<Text> text_;
};

} // namespace

std::unique_ptr<Scene> makeHelpScene()
{
    return std::make_unique<HelpScene>();
}
