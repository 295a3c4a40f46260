/*
 * Shows buttons for offers that run for a time and handles the presses on the chance box and the
 * store's league. A press on the chance box leads to a question, then to turnTheWheel, and from
 * there to the prize overlay or a failure dialog; claiming the prize updates the home screen.
 * refresh rebuilds the buttons in others_, while the bundle's button is compared with the player's
 * data and replaced only if it no longer fits.
 */
#include "features/home/HomeOffers.h"

#include "core/ClockEvents.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/ErrorCode.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "core/Toolbox.h"
#include "features/home/HomeLayout.h"
#include "features/home/RankBadges.h"
#include "features/navigation/HomeScreen.h"
#include "features/navigation/ShopScenes.h"
#include "features/rankings/MyketGameHub.h"
#include "features/rewards/RewardCalls.h"
#include "features/rewards/WheelOfFortuneButton.h"
#include "features/rewards/WheelOfFortuneParams.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "rules/Rewards.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "ui/ActivityIndicatorView.h"

namespace {

// A pale disc behind its picture lifts it off the village.
void addHalo(ZNButtonView& button)
{
    button.add<Circle>({}, {.radius = 24, .fill = Color::white(0.7), .stroke = Theme::ink, .strokeWidth = 1.5})
        .toBack();
}

// Names gold and nectar on two lines, or just the one that is above zero. A prize without either,
// or a number that has no row, gives an empty text.
std::string prizeText(const WheelResult& result, int number)
{
    const auto* prize = findRow(result.prizes, number);
    if (!prize)
        return {};
    const std::string gold = Language.amount(prize->gold) + " " + Language["Gold coins"];
    const std::string nectar = Language.adjustNumber(prize->nectar) + " " + Language["Nectar"];
    if (prize->gold > 0)
        return prize->nectar > 0 ? gold + " \n " + nectar : gold;
    return prize->nectar > 0 ? nectar : "";
}

void revealPrize(const WheelResult& result)
{
    const int won = result.wonPrizeIndex.value_or(1);
    const auto claim = [] {
        // The screen is looked up at the moment of the claim, since it may be gone by then.
        if (auto* home = scenes.find<HomeScreen>())
            home->updateUI();
    };
    // The two other boxes show the prizes that were not won: 2 and 3 if 1 was won, 1 and 3 for 2,
    // and 2 and 1 for 3.
    scenes.showOverlay(WheelOfFortuneParams{.winnerBoxText = prizeText(result, won),
                                            .firstBoxText = prizeText(result, won == 2 ? 1 : 2),
                                            .secondBoxText = prizeText(result, won == 3 ? 1 : 3),
                                            .claimButtonCallback = claim});
}

void showChanceBoxFailure(const Failure& failure)
{
    // The player has fought in another window, and only a load brings what the server asks for.
    if (failure.code == ErrorCode::Inconsistency)
        return offerReload("Chance Box", failure.text);
    const auto offerSubscription = [] { scenes.showOverlay(VasSubscriptionParams{}); };
    // Just one failure, ChanceBoxNotReady, lets the button lead to the subscription. For the rest
    // the action is empty and the dialog merely informs.
    showSimpleDialog({.title = "Chance Box",
                      .text = failure.text,
                      .action = failure.code == ErrorCode::ChanceBoxNotReady ? Action(offerSubscription) : Action(),
                      .onBack = [] {}});
}

// It asks also before the countdown has ended: only the server knows whether he is a member.
void offerChanceBox()
{
    const std::string price = Language.amount(Rewards::chanceBoxPrice(Constants, mainPlayer.level));
    const auto turn = [] {
        const auto busy = activityIndicator.hold();
        // The result action doesn't use busy, but its copy keeps the activity indicator up for as
        // long as the call holds on to that action.
        turnTheWheel([busy](const WheelResult& result) { revealPrize(result); },
                     offerReloadOr("Chance Box", showChanceBoxFailure));
    };
    showSimpleDialog({.title = "Chance Box",
                      .text = Language.localizedString("Chance Box Alert", {{"gold", price}}),
                      .buttonText = "Yes",
                      .action = turn,
                      .buttonText2 = "No"});
}

void openStoreLeague()
{
    // Without a connection a press only starts one. The question about the ranking comes at a
    // press that finds it established.
    if (!MyketGameHub.isConnected)
        return MyketGameHub.init(false);
    // Asked for before the dialog opens; when the rank arrives, rankFetched repaints the badge.
    MyketGameHub.refreshRankAndScore();
    showSimpleDialog({.title = "لیگ مایکت",
                      .text = "تمایل دارید رتبه بندی لیگ مایکت نمایش داده شود؟",
                      .action = [] { MyketGameHub.showTournamentRanking(); },
                      .buttonText2 = "Cancel"});
}

// Shows the time that is left; once the player has a rank, that, with the time on a tag. It goes when the time is up.
class StoreCompetitionButton final : public RankBadge {
public:
    StoreCompetitionButton()
        : RankBadge(
              {.picture = "Home/GV-home-rank-myket@2x.png", .onRelease = openStoreLeague, .id = "storeCompetition"})
    {
        tag_ = add<Group>({0, -27});
        tag_->toBack();
        tag_->add<Image>({}, {.name = "Home/GV-home-sale-timer.png", .size = {48, 16}});
        time_ = tag_->add<Text>({}, {.size = 9, .maxWidth = 42, .id = "storeCompetition.time"});
        clickEvent.connect(life, [this] { refresh(); });
        MyketGameHub.rankFetched.connect(life, [this] { refresh(); });
        // Comes last, because refresh uses tag_ and time_, which must have been made by then.
        refresh();
    }

private:
    void refresh()
    {
        const Seconds left = MyketGameHub.getRemainingTimeInSeconds();
        // Nothing of the button may be used after removeSelf, hence the return before the texts
        // are set.
        if (left <= 0)
            return removeSelf();
        const std::string time = Toolbox::getRemainingTime(left, Toolbox::TimeStyle::normal);
        const bool hasRank = MyketGameHub.MyketRank > 0;
        // With rank 12 the badge reads 12 and the tag carries the time. With rank 0, which stands
        // for no rank, the badge itself shows the time and the tag is hidden.
        setFigure(hasRank ? toText(MyketGameHub.MyketRank) : time);
        tag_->isVisible = hasRank;
        time_->setText(Language.adjustNumber(time));
    }

    Ref<Group> tag_;
    Ref<Text> time_;
};

} // namespace

// Can be called at any time and as often as needed: others_ is emptied first, so no button appears
// twice. The bundle's button lies outside others_ and survives that.
void HomeOffers::refresh()
{
    others_.removeChildren();
    createBundleButton();
    createLadderButton();
    createWheelOfFortuenBotton();
    createStoreCompetitionButton();
}

void HomeOffers::createBundleButton()
{
    const Bundle* bundle =
        mainPlayer.activeBundleId ? findRow(mainPlayer.bundles, *mainPlayer.activeBundleId) : nullptr;
    // A bundle runs if its id is set, its row is found and its end lies ahead. If any of these
    // fails, the former button goes and no new one comes.
    const bool isRunning = bundle && secondsLeft(bundle->endTime) > 0;
    if (bundleButton_ && isRunning && bundleButton_->standsFor(*bundle))
        return;
    // The member is emptied before the button is told to go, so it never refers to one on its way
    // out.
    if (const auto former = std::exchange(bundleButton_, {}))
        former->removeBundleButton();
    if (!isRunning)
        return;
    bundleButton_ = add<BundleButton>(HomeLayout::bundle, *bundle);
    // Puts it behind others_, so that a neighbour that overlaps it stays in front.
    bundleButton_->toBack();
    addHalo(*bundleButton_);
}

void HomeOffers::createLadderButton()
{
    const auto& ladder = mainPlayer.ladder;
    if (ladder && secondsLeft(ladder->finishTime) > 0)
        addHalo(others_.add<LadderButton>(HomeLayout::ladder, *ladder));
}

void HomeOffers::createWheelOfFortuenBotton()
{
    // The flag alone decides, with no test of the time, since the button is also there while its
    // countdown runs.
    if (mainPlayer.mustShowChanceBox)
        addHalo(
            others_.add<WheelOfFortuneButton>(HomeLayout::chanceBox, mainPlayer.chanceBoxOpenningTime, offerChanceBox));
}

void HomeOffers::createStoreCompetitionButton()
{
    // The time is tested here too, because the button's refresh would otherwise call removeSelf
    // while it is still being constructed.
    if (mainPlayer.level >= Constants.UnlockLevel_StoreCompetitions && MyketGameHub.isActive() &&
        MyketGameHub.getRemainingTimeInSeconds() > 0)
        others_.add<StoreCompetitionButton>(HomeLayout::storeCompetition);
}
