#pragma once

#include "features/rankings/RankingTable.h"
#include "ui/TabBar.h"

struct RankingSource;

enum class RankingMode { Players, Tribes, Rising, Local, League, TribesBySeeds };

// A page with one ranking, which it asks for at every `show`: the best three, the rest of the best, and those around
// the player or his tribe.
class RankingView : public TabContentView {
public:
    explicit RankingView(RankingMode mode);

    void show() override;

protected:
    // What stands above a ranking that has come.
    virtual void addIntroduction() {}
    // The picture at the end of a row.
    virtual std::string markOf(const RankedRow&, bool /*isNear*/) const { return {}; }
    // The ranking has come, or never will.
    virtual void didEndLoading() {}

    // The last request for it has found no connection.
    bool isOffline = false;
    Ref<RankingTable> table;

private:
    void showRanking(const Ranking& ranking);
    void addBlock(const std::string& heading, const std::vector<RankedRow>& rows, bool isNear);

    const RankingSource& source_;
};
