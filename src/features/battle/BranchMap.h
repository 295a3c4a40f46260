#pragma once

#include "features/battle/QuestNode.h"
#include "rules/Quests.h"

class CircleTimer;

// One world of the quest map, with its stations. They all begin as they were before the player came: one of the four
// operations brings them up to date.
class BranchMap : public BaseView {
public:
    struct Options {
        Quests::MapPosition position{};
        // A tap on the current station, and on the button that leads to the overview.
        Action onQuest{};
        Action onBack{};
    };

    explicit BranchMap(const Options& options);

    // All but the landscape.
    Group& nodesView() const { return *nodesView_; }
    QuestNode& current() const { return node(position_.subWorld); }

    void showAtOnce();
    // The passed stations get their stars one after the other, from this one on; then the current one opens.
    void finishedNodesAnimation(int station = 1);
    // After a boss has been beaten: only the last passed station is played.
    void openNextStation();
    // After the boss has won: the pie turns back.
    void decreaseProgress();

private:
    QuestNode& node(int station) const { return *nodes_.at(station - 1); }

    void addVillain();
    void finishUpTo(int station);
    void increaseProgress(Pace pace);
    CircleTimer& addPie();

    Quests::MapPosition position_;
    Ref<Group> nodesView_;
    std::vector<Ref<QuestNode>> nodes_;
};
