/*
 * Shows the log as a scrolling list under a bar with buttons and the memory in use. logRows cuts
 * the log into rows that fit the stage, showLog stores them in rows_ and tells the table how many
 * there are, and the table calls fill for a row it renders. Log and memory are read when the scene
 * has appeared, and the log again after it is cleared.
 */
#include "base/Log.h"
#include "core/BackKey.h"
#include "platform/Memory.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "scene/TableView.h"
#include "ui/Screen.h"

#include <cstdio>

namespace {

constexpr double barHeight = 30;
constexpr double rowHeight = 12;
constexpr double fontSize = 9;

// Half an em is more than letters need on average.
int lettersInRow()
{
    // A stage 320 wide gives 320 / 4.5, cut down to 71 letters.
    return int(stage.width() / (fontSize / 2));
}

// Newest first. A line that is too long goes on in the next row.
std::vector<std::string> logRows()
{
    std::vector<std::string> rows;
    for (const std::string& line : split(readLog(), '\n')) {
        // Cut by letters rather than bytes, since a cut inside a UTF-8 sequence would spoil the
        // letter. With 71 to a row, 150 letters give rows of 71, 71 and 8, and an empty line gives
        // none.
        const std::u32string letters = utf8::decode(line);
        for (std::size_t start = 0; start < letters.size(); start += lettersInRow())
            rows.push_back(utf8::encode(letters.substr(start, lettersInRow())));
    }
    return rows;
}

// What a debug build has logged, and the memory that the game takes.
class DebugScene final : public Scene {
    void create(const SceneParams&) override
    {
        add<Shape>(stage.centre(), {.size = stage.contentSize()}).blockTouches();
        // Centred on the part below the bar: on a stage 480 high the middle is at 255 and the
        // height is 450, so the list reaches from 30 to 480.
        list_ = add<TableView>({stage.width() / 2, (stage.height() + barHeight) / 2},
                               {.size = {stage.width(), stage.height() - barHeight},
                                .rowLength = rowHeight,
                                .hasScrollBar = true,
                                .onRowRender = [this](Group& row, int index) { fill(row, rows_[index]); },
                                .id = "log"});
        addButton(0, "X", goBack);
        addButton(100, "Clear", [this] {
            clearLog();
            showLog();
        });
        memory_ = add<Text>({stage.width() / 4, barHeight / 2}, {.text = "0 KB",
                                                                 .size = 13,
                                                                 .color = Palette::blackColor,
                                                                 .maxWidth = stage.width() / 2 - 60,
                                                                 .id = "memory"});
        backKey.claim(*this, goBack);
    }

    void show(Phase phase, const SceneParams&) override
    {
        if (phase == Phase::Will)
            return;
        showLog();
        char text[64];
        std::snprintf(text, sizeof text, "memUsage = %.3f KB", residentKilobytes());
        memory_->setText(text);
    }

    static void goBack() { scenes.gotoScene(Screen::wayBackTo(scenes.previousPath())); }

    void addButton(double offset, const char* label, Action onRelease)
    {
        add<ZNButtonView>({stage.width() / 2 + offset, barHeight / 2},
                          {.size = {50, barHeight}, .label = label, .fontSize = 11, .onRelease = std::move(onRelease)});
    }

    void showLog()
    {
        // The rows have to be replaced before the count is set, because the renderer reads rows_
        // by index.
        rows_ = logRows();
        list_->setRowCount(int(rows_.size()));
    }

    static void fill(Group& row, const std::string& text)
    {
        // A row's origin is its middle, so this is 4 from the left edge, and the greatest width
        // leaves 4 on the right.
        row.add<Text>({4 - stage.width() / 2, 0}, {.text = text,
                                                   .size = fontSize,
                                                   .color = Palette::blackColor,
                                                   .maxWidth = stage.width() - 8,
                                                   .isLeftToRight = true,
                                                   .anchor = Anchor::left});
    }

    std::vector<std::string> rows_;
    Ref<TableView> list_;
    Ref<Text> memory_;
};

} // namespace

std::unique_ptr<Scene> makeDebugScene()
{
    return std::make_unique<DebugScene>();
}
