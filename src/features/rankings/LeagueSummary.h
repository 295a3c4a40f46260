#pragma once

#include "ui/BaseView.h"

class Text;
struct LeagueInfo;

// The player's league with its prizes, the time until the round ends, and his rank and seeds.
class LeagueSummary final : public BaseView {
public:
    static constexpr double height = 96;

    explicit LeagueSummary(double width);

    // Blinking frames around the prizes and the seeds, until their group is removed.
    Ref<Group> highlight();

private:
    void addEmblem(const LeagueInfo& league, const Rect& room);
    void addPrizes(const Rect& room);
    void addStanding(const Rect& room);
    void showTime();

    // What can be highlighted.
    Rect prizes_;
    Rect seeds_;
    Ref<Text> time_;
};
