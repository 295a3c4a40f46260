#include "features/battle/OpponentLessons.h"

#include "core/Language.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Exhibits.h"
#include "ui/Label.h"
#include "ui/ZNButtonView.h"

namespace {

struct Page {
    const char* picture;
    const char* little;
    const char* much;
};
constexpr Page pages[] = {{"Tutorial/Battle1.png", "Poor", "Rich"}, {"Tutorial/Battle2.png", "Weak", "Strong"}};

constexpr Size pictureSize{480, 303};
constexpr Color darkness = Color::black(150 / 255.0);
constexpr int fadeTime = 250;

} // namespace

PlayerComparison::PlayerComparison(Action onEnd) : BaseView("playerComparison"), onEnd_(std::move(onEnd))
{
    auto& cover = add<Shape>({}, {.size = Stage::fullScreen, .fill = darkness});
    cover.blockTouches();
    cover.onTap = [this] { turn(); };
    auto& sheet = add<Group>();
    sheet.xScale = Language.mirrorX(1);
    picture_ = sheet.add<Image>({}, {.name = pages[0].picture, .size = pictureSize});
    const auto addWord = [&](double side) -> Ref<Text> {
        const Point centre{Language.mirrorX(pictureSize.width / 4), side * pictureSize.height / 4};
        exhibits.add(add<Shape>({-centre.x, centre.y}, {.size = pictureSize * 0.5, .fill = Color::clear()}));
        return add<Label>(centre, {.size = 30, .maxWidth = pictureSize.width / 2 - 40});
    };
    little_ = addWord(-1);
    much_ = addWord(1);
    sheet.add<ZNButtonView>(
        {pictureSize.width / 2 - 24, pictureSize.height / 2 - 24},
        {.imageName = "General/GV-nextButton.png", .size = {30, 30}, .onRelease = [this] { turn(); }, .id = "next"});
    turn();
    stage.moveFrom(*this, {.time = fadeTime, .alpha = 0});
    TutorialManager2.whenAtRest(life, [this] { removeSelf(); });
}

void PlayerComparison::turn()
{
    if (page_ == std::ssize(pages)) {
        removeSelf();
        return onEnd_();
    }
    const Page& page = pages[page_++];
    picture_->setPicture(page.picture);
    little_->setText(Language[page.little]);
    much_->setText(Language[page.much]);
}

Opponent practiceOpponent(bool isStrong, Opponent::Status status)
{
    constexpr std::int64_t weakPower = 100;
    Opponent opponent;
    opponent.id = Opponent::practiceId;
    opponent.name = Language["TestOpponent"];
    opponent.level = mainPlayer.level;
    opponent.rank = mainPlayer.rank + 1;
    opponent.gold = 10'001;
    opponent.power = isStrong ? mainPlayer.power + mainPlayer.power / 2 : weakPower;
    opponent.status = status;
    opponent.powerRating = isStrong ? 4 : 1;
    opponent.weather = 2;
    opponent.attacksInToday = 1;
    opponent.isPowerVisit = true;
    return opponent;
}
