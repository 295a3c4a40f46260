/*
 * Takes a lesson that the settings still hold from screen to screen. The functions for the screens
 * compare the stored state or lesson name with the one they serve, and have no effect if it
 * differs. Some only point and move the state on, as from the mine to the bank; others open a box
 * whose button reports the end to `TutorialManager`. Until then the state stays as it is, so a
 * player who leaves early meets the same step again. `recalculateTutorials` stands apart: it works
 * on the finished flags, not on the running lesson.
 */
#include "features/tutorial/RetiredLessons.h"

#include "core/Constants.h"
#include "core/FileNames.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/navigation/HomeScenes.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialOverlays.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"
#include "ui/TabBar.h"

namespace {

// These words are stored in the settings as lesson names or states, so changing one would leave a
// lesson that a device holds unrecognised.
constexpr char start[] = "start";
constexpr char showcaseCards[] = "showcaseCards";
constexpr char quest[] = "quest";
constexpr char mine[] = "mine";
constexpr char showcaseMine[] = "showcaseMine";
constexpr char showcaseBank[] = "showcaseBank";
constexpr char shop[] = "shop";
constexpr char showBoosts[] = "showBoosts";
constexpr char auction[] = "auction";

// Three boxes tell what the game is about. Then the home screen points at the cards.
void introduce(std::vector<std::string> textKeys)
{
    // Each press of the button calls this again with one key fewer. With three keys, the fourth
    // call comes here. A player who is at home already gets the check directly instead of being
    // sent there.
    if (textKeys.empty()) {
        if (scenes.currentPath() == HomeParams::scenePath)
            return TutorialManager::checkForTutorial("Home");
        return scenes.gotoScene(HomeParams{});
    }
    const std::string text = Language[textKeys.front()];
    // The text has to be read first, for after this the front is the next key. The button's action
    // then takes its own copy of the shortened list.
    textKeys.erase(textKeys.begin());
    VerticalOverlayView::open({.title = Language["Grovanta"],
                               .text = text,
                               .backdrop = {.bgAlpha = 0.2},
                               .imageName = Path_MentorImage,
                               .button1Text = Language["Continue"],
                               .button1Action = [textKeys] { introduce(textKeys); }});
}

// Neither caller changes the state before the button of its box is pressed, so whoever leaves
// during the sparkles gets them again at the next visit.
void sparkle(TabContentView& page, const Rect& area, int count, Action next)
{
    constexpr int sparkleTime = 2000;
    EffectsManager.removePoint();
    EffectsManager.sparkle(page, sparkleTime, area, count);
    stage.after(page.shown, sparkleTime, std::move(next));
}

} // namespace

// Looks the state up in a table. "pointAtShop" points at the shop at once, while "showcaseTribe"
// first reveals "tribe" and "military" and points at the cards 1500 later. A state without a row
// does nothing.
void RetiredLessons::visitHome(const std::string& state, Group& village, const Life& visit,
                               const std::function<void(const char*)>& point)
{
    constexpr int revealTime = 1500;
    // Built once and kept, which is possible because its views and pointers refer to literals and
    // constants that last as long as the program.
    static const struct {
        const char* target;
        std::vector<std::string_view> states;
        std::vector<const char*> revealed{};
    } showcases[] = {
        {"cards", {"pointAtCards", showcaseEnhance, showcaseCards, "showcaseCollection", "showcaseAuctionSell"}},
        {"cards", {"showcaseTribe"}, {"tribe", "military"}},
        {"quest", {"showcaseQuest", "showcaseQuest2"}},
        {"battle", {"showcaseBattle"}, {"battle"}},
        {"shop", {"pointAtShop", "showcaseAuction", showBoosts}},
        {"tribe", {"pointAtTribe", "showcaseTribeFinder"}, {"tribe"}},
        {"mine", {"pointAtGold", showcaseMine}, {"mine"}},
        {"rank", {"pointAtRanks"}},
        {"military", {"pointAtMilitary"}},
    };
    // The loop doesn't stop at a match, so a state listed in two rows would point twice. Keep each
    // in one row.
    for (const auto& [target, states, revealed] : showcases) {
        if (std::ranges::count(states, state) == 0)
            continue;
        // The result is dereferenced, so every name in `revealed` must belong to a view inside the
        // village.
        for (const char* building : revealed)
            EffectsManager.revealObjectInView(*village.descendant(building), village);
        if (revealed.empty())
            point(target);
        else
            stage.after(visit, revealTime, std::bind_front(point, target));
    }
}

void RetiredLessons::startNewPlayerTutorial()
{
    // The state is stored before the first box opens, because the check at the end of `introduce`
    // reads it. Whoever leaves the game between the boxes is shown the cards at home without the
    // remaining texts.
    TutorialManager::startTutorialWithInitialState(start, showcaseCards);
    scenes.hideOverlay();
    introduce({"Tutorial intro text", "Game aim", "Game mechanics"});
}

void RetiredLessons::restartStartingTutorial()
{
    for (const char* name : {start, quest})
        settings.setSettingForKey(TutorialManager::finishedKey(name), false);
    startNewPlayerTutorial();
}

void RetiredLessons::visitCards()
{
    // The next check at home finds this state and finishes whichever lesson is running.
    if (TutorialManager::state() == showcaseCards)
        TutorialManager::moveOnTo(goBackHome);
}

bool RetiredLessons::isOnQuests()
{
    // Reads two settings of its own, not the running lesson that `TutorialManager` keeps.
    return settings["tutorial1Initiated"].boolean() && settings["tutorial1State"].text() == quest;
}

void RetiredLessons::visitMine(const std::string& state, TabBar& bar)
{
    // In `showcaseMine` with another tab open, this points at the mine's tab and leaves the state
    // alone, so it must be called again once that tab is selected. In `showcaseBank` it stores the
    // same state again and points at the bank's.
    if (state != showcaseMine && state != showcaseBank)
        return;
    // Whoever sees the mine can go on to the bank, which ends the lesson.
    if (state == showcaseMine && bar.selectedTab() != LaborParams::mineTab)
        return bar.pointAtTab(LaborParams::mineTab);
    TutorialManager::moveOnTo(showcaseBank);
    bar.pointAtTab(LaborParams::bankTab);
}

void RetiredLessons::visitBank(TabContentView& page)
{
    if (TutorialManager::state() != showcaseBank)
        return;
    sparkle(page, page.body, 50, [] {
        VerticalOverlayView::open({.title = Language["Gold"],
                                   .text = Language["Finished mine tutorial text"],
                                   .position = VerticalOverlayView::Position::left,
                                   .imageName = Path_MentorImage,
                                   .button1Text = Language["Done"],
                                   .button1Action = [] { TutorialManager::finishedTutorial(mine); }});
    });
}

std::optional<size_t> RetiredLessons::packToBuy()
{
    // The index counts from 0, so "buyGoodPack" gives 1, the second pack.
    const std::string state = TutorialManager::state();
    if (state == "buySimplePack" || state == "gotoShopForSimplePack")
        return 0;
    if (state == "buyGoodPack" || state == "gotoShopForGoodPack")
        return 1;
    return {};
}

void RetiredLessons::didBuyPack()
{
    // Asks for the lesson's name, not its state, so a purchase ends it however far it has come.
    if (TutorialManager::isRunning(shop))
        TutorialManager::finishedTutorial(shop);
}

void RetiredLessons::visitBoosts(TabContentView& page)
{
    if (TutorialManager::state() != showBoosts)
        return;
    sparkle(page, Rect::around({}, {400, 400}), 200, [] {
        // The text gets the same time twice, once formatted and once divided by 60: a total of
        // 1800 would give a count of 30.
        HorizontalOverlayView::open({.message = Language.localizedString(
                                         "BoostsTut", {{"time", Toolbox::getLength(Constants.XP_BOOST_TOTAL_TIME)},
                                                       {"count", Constants.XP_BOOST_TOTAL_TIME / 60}}),
                                     .position = HorizontalOverlayView::Position::top,
                                     .backdrop = {.bgAlpha = 0},
                                     .buttonText = Language["OK"],
                                     .buttonAction = [] { TutorialManager::finishedTutorial(boosts); }});
    });
}

void RetiredLessons::visitAuction()
{
    if (!TutorialManager::isRunning(auction))
        return;
    // Takes away the pointer first, so that it doesn't stay beside the box.
    EffectsManager.removePoint();
    HorizontalOverlayView::open({.message = Language["Finished auction tutorial text"],
                                 .imageName = "Tutorial/Dandelion-head.png",
                                 .buttonText = Language["Done"],
                                 .buttonAction = [] { TutorialManager::finishedTutorial(auction); }});
}

void RetiredLessons::recalculateTutorials()
{
    // The comparisons below are strict: at level 9 "shopMultiplier" is still to come, at level 10
    // it counts as finished.
    constexpr int shopMultiplierLevel = 9;
    const int level = mainPlayer.level;
    const std::pair<const char*, bool> lessons[] = {{start, true},
                                                    {quest, true},
                                                    {"enhance", level > Constants.UnlockLevel_Enhance},
                                                    {mine, level > Constants.UnlockLevel_Mine},
                                                    {shop, false},
                                                    {auction, level > Constants.UnlockLevel_Auction},
                                                    {"battle", level > Constants.UnlockLevel_Battle},
                                                    {"tribeAv", level > Constants.UnlockLevel_Tribe},
                                                    {"tribe", mainPlayer.tribe.has_value()},
                                                    {"shopMultiplier", level > shopMultiplierLevel},
                                                    {"league", level > Constants.UnlockLevel_League}};
    // Writes false as well as true, so flags of the previous account don't survive. `mainPlayer`
    // must therefore hold the new account already.
    for (const auto& [name, isOutgrown] : lessons)
        settings.setSettingForKey(TutorialManager::finishedKey(name), isOutgrown);
}
