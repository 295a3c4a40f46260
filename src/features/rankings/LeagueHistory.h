#pragma once

#include "features/rankings/RankingTable.h"
#include "ui/TabBar.h"

// The final results of past weeks in all leagues, one week at a time. Each visit begins with the last one.
class LeagueHistory final : public TabContentView {
public:
    LeagueHistory();

private:
    void show() override;
    Ref<ZNButtonView> addArrow(int step);
    void turnTo(int week);
    void showWeek();
    void addLeague(int leagueId, const std::vector<RankedRow>& players);

    // How many weeks ago, from 1.
    int weekNumber_ = 1;
    int maxRound_ = 0;
    // Those that this visit has seen.
    std::map<int, LeagueWeek> weeks_;

    Ref<Group> weekBar_;
    Ref<ZNButtonView> newer_;
    Ref<ZNButtonView> older_;
    Ref<Text> weekLable_;
    Ref<Text> emptyListLabel_;
    Ref<RankingTable> table_;
};
