/*
 * Lays out the stations of one world on its landscape and plays the player's progress over them.
 * The constructor places the nodes, takes the lock from those already entered and gives the quest
 * action to the current one. The public operations then finish the passed stations, silently or
 * one by one, and end in `increaseProgress`, which fills the current station's pie, unlocks it and
 * adds its plate. Stations count from 1, while `nodes_` counts from 0.
 */
#include "features/battle/BranchMap.h"

#include "core/Language.h"
#include "features/battle/QuestMapLayout.h"
#include "model/Player.h"
#include "scene/Stage.h"
#include "ui/CircleTimer.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr double bossNodeScale = 1.2;
constexpr Color bossColor = Color::bytes(220, 56, 48);
constexpr int nextStationDelay = 300;
constexpr int nextStationBounce = 360;
// By then the pie has turned back.
constexpr int lostBossTime = 1900;

// The farther the player has come, the quicker the stations go by.
int bounceTime(int station)
{
    // Station 1 takes 260 / (1 + ln 2), cut to 153 ms, and station 10 takes 76 ms.
    return int(260 / (1 + std::log(station + 1)));
}

double shareOf(int quests)
{
    // Without the cast whole numbers would be divided, and anything short of a full station would
    // give 0.
    return double(quests) / Quests::numberOfEeachSubWorldLevels;
}

} // namespace

BranchMap::BranchMap(const Options& options) : BaseView("branch"), position_(options.position)
{
    const Rect area = QuestMapLayout::area();
    add<Image>({}, {.name = QuestMapLayout::branchPicture(position_.world), .size = area.size()});
    nodesView_ = add<Group>();

    for (const Point place : QuestMapLayout::creadeNodesPositions(position_.world)) {
        const int station = int(nodes_.size()) + 1;
        nodes_.emplace_back(nodesView_->add<QuestNode>(
            place, {.scale = station == Quests::numberOfSubWorlds ? bossNodeScale : 1,
                    .hasTreasure = mainPlayer.improveQuestMap && Quests::isTreasureNode(position_.world, station),
                    .id = concat("station", station)}));
        // A station that has just been reached, with its first quest still ahead, keeps its lock
        // until `increaseProgress` opens it.
        if (station < position_.subWorld || (station == position_.subWorld && position_.subWorld_level > 1))
            node(station).hideLock();
    }
    if (mainPlayer.improveQuestMap && position_.world == 1)
        addVillain();
    // `current` looks into `nodes_`, so this has to wait until the loop has filled it.
    current().open(options.onQuest);

    nodesView_->add<ZNButtonView>(
        {area.x + 19, area.bottom() - 19},
        {.imageName = "General/GV-backBotton.png", .size = {30, 30}, .onRelease = options.onBack, .id = "toWorlds"});
}

// He waits at the end of the road.
void BranchMap::addVillain()
{
    const Point place = nodes_.back()->position() + Point{-14, -42};
    auto& villain =
        nodesView_->add<Image>(place, {.name = "Tutorial/GV-Duzuvedoro.png", .size = {40, 50}, .id = "villain"});
    stage.moveBy(villain, {.time = 3000, .y = -5, .easing = Easing::inOutSine, .iterations = 0, .goesBack = true});
}

void BranchMap::showAtOnce()
{
    finishUpTo(position_.subWorld - 1);
    increaseProgress(Pace::AtOnce);
}

void BranchMap::finishedNodesAnimation(int station)
{
    // Each station starts the next when its own animation is over. With station 4 as the current
    // one, 1, 2 and 3 bounce in turn, and then 4 opens.
    if (station >= position_.subWorld)
        return increaseProgress(Pace::Animated);
    node(station).finishProgress(bounceTime(station), [=, this] { finishedNodesAnimation(station + 1); });
}

void BranchMap::openNextStation()
{
    const int passed = position_.subWorld - 1;
    // On the first station of a world there is no passed one to play.
    if (passed < 1)
        return increaseProgress(Pace::Animated);
    // With station 5 as the current one, 1 to 3 are finished at once, 4 is played after the delay,
    // and then 5 opens.
    finishUpTo(passed - 1);
    stage.after(life, nextStationDelay, [=, this] {
        node(passed).finishProgress(nextStationBounce, [this] { increaseProgress(Pace::Animated); });
    });
}

void BranchMap::decreaseProgress()
{
    finishUpTo(position_.subWorld - 1);
    current().hideLock();
    // The pie begins with all quests but the boss filled, as it stood before the fight.
    addPie().resetPieTimer(shareOf(Quests::numberOfEeachSubWorldLevels - 1));
    stage.after(life, lostBossTime, [this] { increaseProgress(Pace::Animated); });
}

void BranchMap::finishUpTo(int station)
{
    for (int passed = 1; passed <= station; ++passed)
        node(passed).finishProgress();
}

void BranchMap::increaseProgress(Pace pace)
{
    // On the first quest nothing has been won here, so there is no pie. On the third, two quests
    // are filled.
    if (position_.subWorld_level > 1)
        addPie().startPieTimer(shareOf(position_.subWorld_level - 1), pace);

    const int count = Quests::numberOfEeachSubWorldLevels;
    const bool isBoss = position_.subWorld_level == count;
    const std::string text =
        isBoss ? Language["Quest Boss"]
               : Language.localizedString("Quest Progress", {{"quest", position_.subWorld_level}, {"count", count}});
    // The plate waits for the unlocking to call back, so it doesn't appear on a node that is still
    // closed.
    current().unlock(pace, isBoss ? "Quest/Boss.png" : QuestNode::fightEmblem,
                     [=, this] { current().addPlate(text, isBoss ? bossColor : QuestNode::openColor, pace); });
}

CircleTimer& BranchMap::addPie()
{
    return current().face().add<CircleTimer>({}, {.id = "pie"});
}
