/*
 * Runs the two lessons on the opponents' screen by steering a picker that it only refers to. For
 * the first battle it offers named actions to the tutorial; each waits until the picker has its
 * list, then does its part and lets `done` end the step. For live battles it gives the picker a
 * list of one made-up opponent, then explains his statuses or points at the attack button. Both
 * flags are set afresh before the screen shows, and an open wait is dropped when it hides.
 */
#include "features/battle/OpponentLessons.h"

#include "base/Log.h"
#include "core/Language.h"
#include "features/navigation/BattleScenes.h"
#include "features/navigation/HomeScenes.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialManager2.h"
#include "features/tutorial/TutorialOverlays.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"
#include "ui/Exhibits.h"
#include "ui/Label.h"
#include "ui/Screen.h"

namespace {

constexpr double dimmedAlpha = 0.5;

struct Page {
    const char* picture;
    const char* little;
    const char* much;
};
constexpr Page pages[] = {{"Tutorial/Battle1.png", "Poor", "Rich"}, {"Tutorial/Battle2.png", "Weak", "Strong"}};

constexpr Size pictureSize{480, 303};
constexpr Color darkness = Color::black(150 / 255.0);
constexpr int fadeTime = 250;

// Two pictures that explain what an opponent's village tells: first of his gold, then of his strength. They cover the
// screen until the player has turned both, or the lesson has been given up. Its position is the middle of the screen.
class PlayerComparison : public BaseView {
public:
    explicit PlayerComparison(Action onEnd) : BaseView("playerComparison"), onEnd_(std::move(onEnd))
    {
        auto& cover = add<Shape>({}, {.size = Stage::fullScreen, .fill = darkness});
        cover.blockTouches();
        cover.onTap = [this] { turn(); };
        // Only the sheet is flipped for a right-to-left language, with the picture and the button
        // on it. The words belong to the view itself, or their letters would be mirrored too.
        auto& sheet = add<Group>();
        sheet.xScale = Language.mirrorX(1);
        picture_ = sheet.add<Image>({}, {.name = pages[0].picture, .size = pictureSize});
        const auto addWord = [&](double side) -> Ref<Text> {
            // The word is centred in one quarter of the picture and its exhibit covers the quarter
            // beside it. For `side` -1 the word stands at (120, -75.75) and the exhibit, 240 by
            // 151.5, at (-120, -75.75).
            const Point centre{Language.mirrorX(pictureSize.width / 4), side * pictureSize.height / 4};
            exhibits.add(add<Shape>({-centre.x, centre.y}, {.size = pictureSize * 0.5, .fill = Color::clear()}));
            return add<Label>(centre, {.size = 30, .maxWidth = pictureSize.width / 2 - 40});
        };
        little_ = addWord(-1);
        much_ = addWord(1);
        sheet.add<ZNButtonView>({pictureSize.width / 2 - 24, pictureSize.height / 2 - 24},
                                {.imageName = "General/GV-nextButton.png",
                                 .size = {30, 30},
                                 .onRelease = [this] { turn(); },
                                 .id = "next"});
        turn();
        stage.moveFrom(*this, {.time = fadeTime, .alpha = 0});
        // If the tutorial comes to rest early, the pictures go without calling `onEnd_`, so the
        // step is not reported as done.
        TutorialManager2.whenAtRest(life, [this] { removeSelf(); });
    }

private:
    void turn()
    {
        // `page_` counts the pages already shown: 1 after the constructor, 2 after the first tap.
        // The second tap finds none left and ends the lesson.
        if (page_ == std::ssize(pages)) {
            removeSelf();
            return onEnd_();
        }
        const Page& page = pages[page_++];
        picture_->setPicture(page.picture);
        little_->setText(Language[page.little]);
        much_->setText(Language[page.much]);
    }

    int page_ = 0;
    Ref<Image> picture_;
    Ref<Text> little_;
    Ref<Text> much_;
    Action onEnd_;
};

// Who is shown in the lesson on live battles. He is made up, and fights on this device alone.
Opponent practiceOpponent(bool isStrong, Opponent::Status status)
{
    constexpr std::int64_t weakPower = 100;
    Opponent opponent;
    opponent.id = Opponent::practiceId;
    opponent.name = Language["TestOpponent"];
    opponent.level = mainPlayer.level;
    opponent.rank = mainPlayer.rank + 1;
    opponent.gold = 10'001;
    // With a player's power of 200 the strong one gets 200 + 100 = 300.
    opponent.power = isStrong ? mainPlayer.power + mainPlayer.power / 2 : weakPower;
    opponent.status = status;
    opponent.powerRating = isStrong ? 4 : 1;
    opponent.weather = 2;
    opponent.attacksInToday = 1;
    // Counts as scouted, so the picker shows his power in place of the scout button.
    opponent.isPowerVisit = true;
    return opponent;
}

} // namespace

OpponentLessons::OpponentLessons(Screen& screen, OpponentPicker& picker)
    : BaseView("opponentLessons"), screen_(screen), picker_(picker)
{
    offerActions();
    // A lesson broken off on an earlier visit may have left the scout button forced or the parts
    // dimmed, so both are set anew before each showing.
    screen.willShow.connect(life, [this](const SceneParams& params) {
        isTutorial_ = params.as<OpponentsParams>().isTutorial;
        isPractice_ = false;
        picker_.forceScout(false);
        setupForTutorialSequence(isTutorial_);
    });
    screen.didShow.connect(life, [this] {
        if (isTutorial_)
            TutorialManager2.whenAtRest(screen_.shown, [this] { setupForTutorialSequence(isTutorial_ = false); });
    });
    // A load may take him away from here before the list has come.
    screen.willHide.connect(life, [this] { waiting_.renew(); });
}

// The bar is away and all is dim until the picture has been explained.
void OpponentLessons::setupForTutorialSequence(bool isTaught)
{
    screen_.navBar->isVisible = !isTaught;
    setDimmed(isTaught);
}

// Takes the picture's top strip and not the whole picture, so that the village stays bright while
// all around it is dim.
void OpponentLessons::setDimmed(bool isDimmed)
{
    for (const Ref<Group>& part : {picker_.column, picker_.lowerInfoGroup, picker_.picture->topStrip})
        part->alpha = isDimmed ? dimmedAlpha : 1;
}

// ---- The lesson on the first battle.

void OpponentLessons::offerActions()
{
    // Wraps a lesson so that it starts only once an opponent is shown. Each lesson must see to it
    // that `done` gets called, or its step stays open.
    const auto offer = [this](const char* key, const TutorialHosts::Operation& lesson) {
        tutorialHosts.offer(*this, key, [this, lesson](const TutorialStep& step, const Action& done) {
            whenListed([lesson, step, done] { lesson(step, done); });
        });
    };
    offer("showImageDetails", [this](const TutorialStep& step, const Action& done) {
        picker_.showWeakest();
        // The mentor speaks first, for the pictures leave him no room.
        TutorialManager2.processInformativeTutorial(step, life.guard([this, done] {
            add<PlayerComparison>(stage.centre(), [this, done] {
                setDimmed(false);
                done();
            });
        }));
    });
    offer("sparklePowersBackGround", [this](const TutorialStep&, const Action& done) {
        for (const Ref<PowerBox>& box : {picker_.ownPower, picker_.opponentPower}) {
            const Rect area = box->bounds();
            EffectsManager.sparkle(*box, 1000, Rect::around({}, Size{area.width, area.height} * 0.5), 50);
        }
        done();
    });
    // An opponent already scouted has no scout button, and `pointAtScout` would then end at once;
    // forcing the button keeps that step possible.
    offer("makeVisibleScoutButton", [this](const TutorialStep&, const Action& done) {
        picker_.forceScout(true);
        done();
    });
    offer("pointAtScout", [this](const TutorialStep&, const Action& done) {
        // Without the button or the gold the player could not do what this step waits for, so it
        // ends straight away.
        if (!picker_.scoutButton->isVisible || mainPlayer.gold < picker_.scoutCost())
            return done();
        onScouted_ = done;
        spotlight.shineOn(*picker_.scoutButton);
    });
    offer("pointAtAttackButton",
          [this](const TutorialStep&, const Action& done) { spotlight.shineOn(*picker_.attackButton, done); });
}

void OpponentLessons::whenListed(Action lesson)
{
    // The wait hangs on `waiting_` and not on `life`, so it can be dropped while this view lives
    // on. With an empty list there is nobody to point at, and the whole sequence is passed over.
    stage.await(
        waiting_, [this] { return !picker_.isFetching; },
        [this, lesson = std::move(lesson)] {
            picker_.shownOpponent() ? lesson() : TutorialManager2.passOverSequence();
        });
}

Action OpponentLessons::beginScout()
{
    if (onScouted_)
        spotlight.remove();
    // The exchange empties the field, so a second scouting cannot end the same step again. The
    // caller must expect an empty action when no step was waiting.
    return std::exchange(onScouted_, {});
}

void OpponentLessons::endLesson(bool mayBeginAgain)
{
    // Comes first, or a step still waiting could start after its sequence has been reset or passed
    // over.
    waiting_.renew();
    if (TutorialManager2.activeTutorialId)
        mayBeginAgain ? TutorialManager2.resetTutorialState() : TutorialManager2.passOverSequence();
}

// ---- The lesson on live battles, in which one opponent plays all parts.

void OpponentLessons::startTutorialSequence(const std::string& state)
{
    isPractice_ = LiveBattleCourse::isPracticeBattle(state) || state == LiveBattleCourse::opponents;
    if (state == LiveBattleCourse::opponents)
        return explainStatus(0);
    if (!isPractice_)
        return;
    showPractice(state != LiveBattleCourse::weakEnemy, Opponent::Status::online);
    spotlight.shineOn(*picker_.attackButton, [] {});
}

void OpponentLessons::showPractice(bool isStrong, Opponent::Status status)
{
    // Marked as new, so that the index returns to 0, where the one opponent is. The cost is handed
    // back because takeList overwrites it.
    picker_.takeList(
        {.players = {practiceOpponent(isStrong, status)}, .scoutCost = picker_.scoutCost(), .isNew = true});
}

// Each step shows the next status, and the mentor's end calls the step after it: 0 is online, 1
// busy, 2 offline, and 3 leads on to the tickets and home.
void OpponentLessons::explainStatus(int step)
{
    using enum Opponent::Status;
    constexpr Opponent::Status statuses[] = {online, busy, offline};
    if (step == std::ssize(statuses)) {
        log1("Live Battle Tut State 3 Finished");
        TutorialManager::moveOnTo(LiveBattleCourse::tickets);
        return scenes.gotoScene(HomeParams{});
    }
    showPractice(true, statuses[step]);
    // Not on the opponent of whom he speaks.
    const auto side = Language.isLanguageRightToLeft() ? ZNDialogView::Side::right : ZNDialogView::Side::left;
    openLessonMentor({Language[concat("LiveBattleTutState3Step", step + 1)]}, side,
                     screen_.shown.guard([this, step] { explainStatus(step + 1); }));
}
