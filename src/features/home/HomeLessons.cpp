/*
 * Carries out tutorial steps on the home screen. The constructor registers handlers by step name
 * with tutorialHosts; a handler that receives a done action calls it at once or passes it on until
 * a press, a touch or a pause ends the step. Village::lesson, Village::onSignExplained and
 * isPointing_ hold what a step still waits for, and cleanUpAfterTutorial reads the last two to
 * decide what must outlast a visit. dropAll empties both before it tidies up, so that nothing is
 * kept. startTutorialSequence works apart from the steps: it takes a state and mostly just puts
 * the light on the matching button.
 */
#include "features/home/HomeLessons.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "data/TutorialData.h"
#include "features/battle/BattleOutComeView2.h"
#include "features/navigation/HomeScreen.h"
#include "features/tutorial/RetiredLessons.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "rules/Buildings.h"
#include "scene/Image.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"
#include "ui/Exhibits.h"
#include "ui/ShopParams.h"

namespace {

constexpr int destructionTime = 1000;
constexpr double ringGap = 12;
constexpr int ringPeriod = 1000;

} // namespace

HomeLessons::HomeLessons(HomeScreen& home, Village& village, Group& hud) : home_(home), village_(village), hud_(hud)
{
    offerPointings();
    offerHighlights();
    offerBattleBuildingTrick();
    tutorialHosts.offer(*this, "setHomeButtonsEnable", [this](const TutorialStep& step, const Action& done) {
        step.enable ? enableAllButtons() : disableAllButtons();
        done();
    });
    // The HUD stays hidden after this step is over. It comes back when pointAt has a target inside
    // it, when the evolve picture closes, or in cleanUpAfterTutorial.
    tutorialHosts.offer(*this, "hideHUDForTutorial", [this](const TutorialStep& step, const Action& done) {
        village_.lesson = Village::lessonNamed(step.sequenceName);
        if (village_.lesson == Village::Lesson::firstPack)
            village_.walks.cancelAllSequences();
        hud_.isVisible = false;
        done();
    });
    tutorialHosts.offer(*this, "showEvolveImage",
                        [this](const TutorialStep&, Action done) { showEvolveImage(std::move(done)); });
    tutorialHosts.offer(*this, "removeHighlight", [] { spotlight.remove(); });
    tutorialHosts.offer(*this, "hideBattleOutCome", BattleOutComeView2::dismiss);
    tutorialHosts.offer(*this, "loadInitialTribe", [this] { home_.updateUI(); });
    // The script stays at it until the lesson is over, and comes here again if the game was closed meanwhile.
    tutorialHosts.offer(*this, "setupForLiveBattleTutorial", [] { TutorialManager::checkForTutorial("Home"); });
    // It shows the new boost packs only when it is built anew.
    tutorialHosts.offer(*this, "removeShopSceneForReloadingBoostPacks",
                        [] { scenes.removeScene(ShopParams::scenePath); });
    // For scripts that a server may send.
    tutorialHosts.offer(*this, "showButtonTitles", [this] { village_.showButtonTitles(true); });
    tutorialHosts.offer(*this, "hideButtonTitles", [this] { village_.showButtonTitles(false); });
    tutorialHosts.offer(*this, "enableAllButtons", [this] { enableAllButtons(); });
    tutorialHosts.offer(*this, "setHUDVisibility", [this] { hud_.isVisible = false; });
    tutorialHosts.offer(*this, "cleanUpAfterTutorial", [this] { cleanUpAfterTutorial(); });
    // A dropped lesson needs dropAll rather than cleanUpAfterTutorial, which would keep a waiting
    // pointing alive.
    tutorialHosts.lessonDropped.connect(life, [this] { dropAll(); });
}

void HomeLessons::offerPointings()
{
    using enum Village::Lesson;
    // The table is local, so each handler below captures its own copy of a row. The names in it
    // are literals and outlive the function.
    const struct {
        const char* key;
        const char* building;
        Village::Lesson lesson;
    } pointings[] = {{"pointAtChatBuilding", "mail", none},
                     {"pointAtShop", "shop", none},
                     {"pointAtQuest", "quest", quest},
                     {"pointAtCards", "cards", cards},
                     {"pointAtBattle", "battle", battle}};
    for (const auto& each : pointings)
        tutorialHosts.offer(*this, each.key, [this, each](const TutorialStep&, Action done) {
            pointAt(each.building, each.lesson, std::move(done));
        });
    // The flag is read when the step runs, not when it is offered, so a change during the visit
    // still counts. Without it the step ends at once and no light appears.
    tutorialHosts.offer(*this, "pointAtLeague", [this](const TutorialStep&, Action done) {
        if (!mainPlayer.betterLeagueTutorial)
            return done();
        pointAt("league", none, std::move(done));
    });
}

void HomeLessons::offerHighlights()
{
    const std::pair<const char*, const char*> highlights[] = {{"highlightMine", "mine"},
                                                              {"highlightShop", "shop"},
                                                              {"highlightMilitary", "military"},
                                                              {"highlightTribeFinder", "tribe"}};
    for (const auto& [key, building] : highlights)
        tutorialHosts.offer(*this, key, [this, building](const TutorialStep& step, Action done) {
            // Whoever comes late finds a building site in its place.
            if (building == std::string_view("military") && !Buildings::lendsFort(Constants, mainPlayer.level))
                return done();
            highlight(building, step, std::move(done));
        });
}

// The villain turns the battle building into a building site again, and the player looks at what is left.
void HomeLessons::offerBattleBuildingTrick()
{
    // Wraps an operation so that it runs only while forceToClickOnBattleButton is set. Otherwise
    // the step is over at once and the village stays as it is, which lets the script go on for
    // players who are spared the trick.
    const auto offer = [this](const char* key, std::function<void(Action done)> operation) {
        tutorialHosts.offer(*this, key, [operation](const TutorialStep&, Action done) {
            mainPlayer.forceToClickOnBattleButton ? operation(std::move(done)) : done();
        });
    };
    offer("showCompletedBattleBuilding", [this](const Action& done) {
        village_.showBattleBuilding(true);
        done();
    });
    offer("destroyBattleBuilding", [this](Action done) {
        // The building is looked up before the next line turns it into a site, and it must exist,
        // because the result is used without a test.
        EffectsManager.revealObjectInView(*find("battle"), village_);
        village_.showBattleBuilding(false);
        stage.after(life, destructionTime, std::move(done));
    });
    offer("pointAtBattleUnderConstruction", [this](Action done) {
        // Repeated here so that the building site is there even if this step runs without the one
        // that destroyed the building.
        village_.showBattleBuilding(false);
        // Whoever has that level already needn't hear of it.
        if (mainPlayer.level >= Constants.UnlockLevel_Battle)
            return done();
        // Somebody walking by would take the touch.
        village_.walks.cancelAllSequences();
        // The step ends when onSignExplained is called, not when the sign is pressed; therefore
        // pointAt gets an empty action. As long as this action is set, cleanUpAfterTutorial leaves
        // the building site standing.
        village_.onSignExplained = std::move(done);
        pointAt("battleSign", Village::Lesson::none, [] {});
    });
}

// Puts the light on the place that belongs to a state. A former light is removed first, and the
// press itself has no further effect here, as the action given to the spotlight is empty. States
// unknown to this chain go to RetiredLessons together with visit_, which cleanUpAfterTutorial
// renews.
void HomeLessons::startTutorialSequence(const std::string& state)
{
    spotlight.remove();
    const auto point = [this](const char* name) {
        spotlight.shineOn(
            *this, [this, name] { return find(name); }, [] {});
    };
    if (state == LiveBattleCourse::tickets)
        teachTickets();
    else if (LiveBattleCourse::isPracticeBattle(state) || state == LiveBattleCourse::opponents)
        point("battle");
    else if (state == ProfileCourse::ownPage)
        point("levelButton");
    else
        RetiredLessons::visitHome(state, village_, visit_, point);
}

// Undoes what a visit has changed but keeps what a waiting step needs. While isPointing_ is set,
// the village's lesson stays, since the press that is still to come will clear it. Neither the
// rings nor the evolve picture are removed here; dropAll does that.
void HomeLessons::cleanUpAfterTutorial()
{
    visit_.renew();
    ticketLesson_.stop();
    enableAllButtons();
    hud_.isVisible = true;
    // A press leads to the next screen before its step is over, and only the sign's keeps the building site.
    if (!village_.onSignExplained)
        village_.showBattleBuilding({});
    if (!isPointing_)
        village_.lesson = Village::Lesson::none;
}

// isPointing_ and onSignExplained must be cleared before the cleanup, which would otherwise take
// them for a waiting step and keep the lesson and the building site. The done action of the sign
// is discarded, not called, since its lesson is gone.
void HomeLessons::dropAll()
{
    removeChildren();
    isPointing_ = false;
    village_.onSignExplained = {};
    cleanUpAfterTutorial();
}

// Searches from the parent, because the buildings and the HUD lie outside this group. pointAt
// takes null to mean that there is nothing to point at, whereas highlight relies on a result.
DisplayObject* HomeLessons::find(std::string_view name) const
{
    return parent()->descendant(name);
}

// The HUD must be shown before the test of isShowing, or a target inside a hidden HUD would be
// passed over. If there is nothing to press, the whole sequence is passed over and done is not
// called. With Lesson::none the village keeps its present lesson until the press.
void HomeLessons::pointAt(const char* name, Village::Lesson lesson, Action done)
{
    enableAllButtons();
    const DisplayObject* target = find(name);
    if (target && target->isWithin(hud_))
        hud_.isVisible = true;
    // The player has no league, or his level is too low for the building.
    if (!target || !target->isShowing())
        return TutorialManager2.passOverSequence();

    if (lesson != Village::Lesson::none)
        village_.lesson = lesson;
    isPointing_ = true;
    // The spotlight gets a way to look the target up, not a pointer, because a redraw may replace
    // the object meanwhile.
    spotlight.shineOn(
        *this, [this, name] { return find(name); },
        [this, done = std::move(done)] {
            // Both are reset before done, since done may lead straight to the next pointing, which
            // sets them anew.
            isPointing_ = false;
            village_.lesson = Village::Lesson::none;
            done();
        });
}

// Draws a blinking ring around a building until the step's information has been dealt with. The
// radius is half the building's width plus ringGap: a width of 100 gives 50 + 12 = 62.
void HomeLessons::highlight(const char* name, const TutorialStep& step, Action done)
{
    const Rect building = find(name)->contentBounds();
    auto& ring = add<Circle>(building.centre(), {.radius = building.width / 2 + ringGap,
                                                 .fill = Color::clear(),
                                                 .stroke = Color(1, 0, 0),
                                                 .strokeWidth = 3,
                                                 .id = "ring"});
    // Without this the ring would take touches meant for the building beneath it.
    ring.ignoresTouches = true;
    exhibits.add(ring);
    stage.blink(ring, ringPeriod, {}, 0.3);
    // The action holds the ring by Ref, as dropAll may have removed the ring by the time it runs.
    TutorialManager2.processInformativeTutorial(step, [ring = Ref(ring), done = std::move(done)] {
        ring.remove();
        done();
    });
}

void HomeLessons::showEvolveImage(Action done)
{
    hud_.isVisible = false;
    auto& cover = add<Group>(stage.centre());
    cover.id = "evolveLesson";
    auto& dark = cover.add<Shape>({}, {.size = Stage::fullScreen, .fill = Color::black(0.5)});
    auto& picture = cover.add<Image>({}, {.name = "Tutorial/GV-Evolve.png", .size = {346, 280}});
    picture.xScale = Language.mirrorX(1);
    // A touch on the picture thus reaches the dark sheet behind it, so that a tap anywhere closes
    // the lesson.
    picture.ignoresTouches = true;
    const auto finish = [this, &cover, done = std::move(done)] {
        cover.removeSelf();
        hud_.isVisible = true;
        done();
    };
    // The step ends after the fade, not at the touch: finish removes the cover, brings the HUD
    // back and then calls done. Returning true marks every phase of the touch as handled.
    dark.onTouch = [&cover, finish](const Touch& touch) {
        if (touch.phase == TouchPhase::Ended)
            stage.moveTo(cover, {.time = 300, .alpha = 0, .onComplete = finish});
        return true;
    };
}

void HomeLessons::disableAllButtons()
{
    // One sheet is enough, and a second would replace the reference by which enableAllButtons
    // removes the first.
    if (touchDisabler_)
        return;
    touchDisabler_ = add<Shape>(stage.centre(), {.size = Stage::fullScreen, .fill = Color::clear()});
    touchDisabler_->blockTouches();
    // At the back of this group the sheet still covers the screen below, but leaves whatever the
    // lessons add here within reach.
    touchDisabler_->toBack();
}

void HomeLessons::teachTickets()
{
    disableAllButtons();
    ticketLesson_.start([this] {
        enableAllButtons();
        // The course must be marked as finished before the check, which could otherwise come upon
        // it again.
        TutorialManager::finishedTutorial(LiveBattleCourse::name);
        TutorialManager::checkForTutorial("Home");
    });
}
