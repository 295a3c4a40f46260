/*
 * Draws the gold mine for its level and answers a tap on it. `build` works out which parts are
 * already there and adds the missing ones, so that wagons and chimneys in motion aren't started
 * over; a first build or a lower level begins from nothing. The parts then move by themselves,
 * through timers and chained moves on the stage. `release` goes to the scene of `LaborParams`, or
 * explains the lock at level 0.
 */
#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "features/home/BuildingView.h"
#include "features/home/Ornaments.h"
#include "features/navigation/HomeScenes.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

namespace {

constexpr char sheet[] = "Home/GV-Mine-sheet";
// The rails reach out beyond the rock.
constexpr double railsEnd = BuildingView::baseLine + 4;

// An empty wagon rolls into the mine, and a loaded one comes out.
class Wagons final : public Group {
public:
    Wagons()
        : loaded_(addSheetPart(*this, {}, sheet, "GV-wagon")), empty_(addSheetPart(*this, {}, sheet, "Empty Wagon"))
    {
        empty_.alpha = 0;
        bringLoaded(400);
        // One round takes 500 + 900 ms for the empty wagon, then 1000 + 900 + 500 ms for the
        // loaded one, 3800 ms in all. That must stay below the period, or the next `sendEmpty`
        // would hide a wagon still on its way.
        stage.every(life, 5000, [this] { sendEmpty(); });
    }

private:
    static constexpr double inside = 20;
    static constexpr double entrance = 27;
    static constexpr double outside = 35;

    void bringLoaded(int delay)
    {
        loaded_.y = inside;
        loaded_.setScale(0.5);
        loaded_.alpha = 0;
        const auto rollOut = [this] { stage.moveTo(loaded_, {.time = 500, .y = outside}); };
        stage.moveTo(loaded_,
                     {.time = 900, .delay = delay, .y = entrance, .scale = 1, .alpha = 1, .onComplete = rollOut});
    }

    void sendEmpty()
    {
        loaded_.alpha = 0;
        empty_.y = outside;
        empty_.setScale(1);
        empty_.alpha = 1;
        const auto rollIn = [this] {
            stage.moveTo(empty_, {.time = 900, .y = inside, .scale = 0.5, .alpha = 0, .onComplete = [this] {
                                      bringLoaded(1000);
                                  }});
        };
        stage.moveTo(empty_, {.time = 500, .y = entrance, .onComplete = rollIn});
    }

    Image& loaded_;
    Image& empty_;
};

// A brick stack whose cowl ducks and then throws out smoke. Its origin is the top of the stack.
class Chimney final : public Group {
public:
    struct Options {
        double scale = 1;
        int period = 0;
        bool puffsAtOnce = false;
        Smoke::Options smoke{};
    };

    explicit Chimney(const Options& options)
    {
        // Added before the body, so that the smoke lies behind the bricks. It is outside the
        // scaled group, so its offset has to follow the scale by hand: 0.75 puts it 15 above the
        // origin.
        smoke_ = add<Smoke>({0, -20 * options.scale}, options.smoke);
        auto& body = add<Group>();
        body.setScale(options.scale);
        cowl_ = addSheetPart(body, {0, 4}, sheet, "Chimney1");
        cowl_->anchor = Anchor::bottom;
        addSheetPart(body, {}, sheet, "Chimney2").anchor = Anchor::top;

        stage.every(life, options.period, [this] { puff(); });
        if (options.puffsAtOnce)
            puff();
    }

private:
    void puff()
    {
        const auto release = [this] {
            smoke_->puff();
            stage.moveTo(*cowl_, {.time = 400, .yScale = 1, .easing = Easing::outBack});
        };
        // The smoke waits until the cowl is down to 0.65 of its height, and the cowl springs back
        // as it comes out.
        stage.moveTo(*cowl_, {.time = 400, .yScale = 0.65, .onComplete = release});
    }

    Ref<Image> cowl_;
    Ref<Smoke> smoke_;
};

void addChimneys(Group& group)
{
    group.add<Chimney>({-27, -2}, {.scale = 0.75,
                                   .period = 3800,
                                   .puffsAtOnce = true,
                                   .smoke = {.spread = 12, .largestScale = 1.8, .rise = 95, .riseTime = 4000}});
    // The period differs from the other stack's, 3451 against 3800 ms, so the two don't keep
    // puffing in step.
    group.add<Chimney>({26, -3}, {.scale = 0.5, .period = 3451, .smoke = {.spread = 8, .largestScale = 1.2}});
}

} // namespace

GoldBuildingView::GoldBuildingView() : BuildingView("mine", {74, 88}) {}

void GoldBuildingView::build(int level, std::optional<int> shown)
{
    // The level whose parts can stay. From 2 to 4 it is 2, so only the parts of 3 and 4 arrive;
    // from 3 to 1 it is 0, and everything is cleared and built anew. An empty `shown` compares as
    // less than any level and gives 0 as well.
    const int kept = shown < level ? shown.value_or(0) : 0;
    if (kept == 0)
        clear();
    if (level == 0) {
        setPicture(underConstructionPicture);
        return;
    }

    const auto arrives = [&](int from) { return kept < from && from <= level; };
    if (arrives(1))
        for (const double side : {-1, 1})
            inFront->add<TorchModel>({side * 19, 15});
    if (arrives(2))
        inFront->add<Wagons>();
    if (arrives(3))
        addChimneys(*behind);
    if (arrives(wheelLevel))
        stage.moveTo(addSheetPart(*behind, {0, -42}, sheet, "Ring"), {.time = 5000, .rotation = 360, .iterations = 0});

    // The look changes at levels 1, 2 and 4; level 3 keeps the picture of level 2 and gains only
    // its chimneys.
    setPicture(level == 1           ? "Home/GV-home-mine.png"
               : level < wheelLevel ? "Home/GV-home-mine2.png"
                                    : "Home/GV-home-mine3.png",
               railsEnd);
}

void GoldBuildingView::release(int level)
{
    if (level > 0)
        return scenes.gotoScene(LaborParams{});
    explainLockedBuilding(Language.localizedString("Gold building under construction description",
                                                   {{"level", Constants.UnlockLevel_Mine}}),
                          "left", [] { Analytics::logEvent("Gold mine under construction shown"); });
}
