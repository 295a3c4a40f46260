/*
 * Follows a rewarded advert from the chest on the home scene to the gold, and checks the networks
 * behind it. Chest plays the whole way on screen: a network shows its advert, the client claims
 * the reward, and the server's answer decides the alert. Networks mutes the phone's own answers
 * and emits the callbacks itself, so it can send events late, twice or in an odd order. Which
 * network is asked depends on shared state, namely the switches in Constants, the lists in
 * mainPlayer and the readiness kept in AdController.
 */
#include "features/adverts/AdController.h"
#include "features/adverts/AdvertEndpoints.h"
#include "features/payments/PurchaseComponent.h"
#include "platform/Phone.h"
#include "tests/Home.h"
#include "tests/Questing.h"
#include "tests/ScriptedPlayer.h"
#include "ui/ActivityIndicatorView.h"

namespace {

using Provider = Advertisement_Provider;

int callsOf(const std::string& function, const std::string& operation = "")
{
    // Counts from the start of the record, so the tests expect running totals and not the calls
    // since the last check.
    return int(std::ranges::count_if(zarnNative.calls(), [&](const NativeBridge::Call& call) {
        return call.function == function && call.request["operation"].text() == operation;
    }));
}

class Chest : public Home {
protected:
    void startAdvert()
    {
        press(game, "freeGold");
        game.advance(300);
        game.tap("Done Button");
        game.advance(500);
    }

    // Gives what the player is then told.
    std::string watchAdvert()
    {
        startAdvert();
        // Has to be an EXPECT, because GoogleTest's ASSERT macros return without a value and this
        // method gives back a string.
        EXPECT_TRUE(showsAlert(game, "Free Gold"));
        return readAlert(game);
    }

    int claims() const { return int(game.requests(API_CLAIM_AD_REWARD).size()); }
};

// The test answers for the networks.
class Networks : public testing::Test {
protected:
    Networks() { phone.answers.isMuted = true; }

    static void tapSellSays(const char* event, const char* param = "")
    {
        zarnNative.tapsellSetCallback.emit(event, Constants.TAPSELL_PLACEMENT_REWARDED, param);
    }

    TestGame game{{.player = TestGame::Who::Rich}};
    int readies = 0;
    int rewards = 0;
    const Action onReady = [this] { ++readies; };
    const Action onRewarded = [this] { ++rewards; };
};

} // namespace

TEST_F(Chest, EachNetworkPaysForAWholeAdvertAndNotForOneThatIsClosedEarly)
{
    // With no random list and a single entry in the waterfall, the choice can fall on no other
    // network.
    mainPlayer.advertisment_providers_random = {};
    for (const Provider provider : {Provider::TapSell, Provider::Chartboost, Provider::Adivery}) {
        SCOPED_TRACE(int(provider));
        mainPlayer.advertisment_providers_waterfall = {provider};
        // Read before both adverts, so gold wrongly given for the closed one would also show up in
        // the announced reward.
        const std::int64_t gold = mainPlayer.gold;
        const int claimsBefore = claims();

        comeHome();
        startAdvert();
        game.advance(4000);
        game.tap("Close");
        game.advance(3000);
        // Waits past the closing before it looks, so that a late claim would be caught too.
        EXPECT_EQ(claims(), claimsBefore);

        comeHome();
        const std::string text = watchAdvert();
        EXPECT_EQ(claims(), claimsBefore + 1);
        EXPECT_EQ(text, Language.localizedString("Free Gold Rewarded", {{"reward", mainPlayer.gold - gold}}));
        EXPECT_EQ(mainPlayer.gold, game.account().gold);
    }
    // Three whole adverts and three closed early make 3, so neither service hears of the closed
    // ones.
    EXPECT_EQ(phone.gameAnalytics.designSums["ad_reward"], 3);
    EXPECT_EQ(callsOf("tenjingSDK", "SendEvent"), 3);
}

TEST_F(Chest, PutOffItComesBackAtTheNextVisitAndWithoutAnAdvertItGoes)
{
    press(game, "freeGold");
    game.advance(300);
    game.tap("Other Button");
    game.advance(1000);
    EXPECT_FALSE(game.shows("freeGold"));
    comeHome();
    EXPECT_TRUE(game.shows("freeGold"));

    // Switched off while the chest is already on screen. The tap must then remove it, with no
    // advert opening on the phone.
    Constants.TapSell_Enabled = Constants.Chartboost_Enabled = Constants.Adivery_Enabled = false;
    startAdvert();
    EXPECT_FALSE(game.shows("freeGold") || game.shows("phoneText"));
}

TEST_F(Chest, EachClaimSpeaksForItself)
{
    // A list of one sale, given as its start, its end and its percentage.
    const Json sale = Json::array({Json::array({serverNow(), serverNow() + hour, 35})});
    game.answer(API_CLAIM_AD_REWARD, Json{{"added_gold", 7}, {"has_special_offer", true}, {"sale_info", sale}});
    EXPECT_EQ(watchAdvert(), Language.localizedString("Free Gold And Special Offer Rewarded", {{"reward", 7}}));
    EXPECT_TRUE(game.shows("35%"));

    // Without the offer in the reply the plain text must return, so nothing is kept from the claim
    // before.
    game.answer(API_CLAIM_AD_REWARD, Json{{"added_gold", 8}});
    EXPECT_EQ(watchAdvert(), Language.localizedString("Free Gold Rewarded", {{"reward", 8}}));
    // An accepted claim without any gold means that the day's adverts are used up.
    game.answer(API_CLAIM_AD_REWARD, Json::object());
    EXPECT_EQ(watchAdvert(), Language["Reached To Maximum Ads"]);
    game.answer(API_CLAIM_AD_REWARD, standin::Refusal{.text = "Not now"});
    EXPECT_EQ(watchAdvert(), "Not now");

    EXPECT_FALSE(activityIndicator.isShowing());
    // The sale from the first reply outlives the later ones, which don't mention any.
    EXPECT_EQ(std::tuple(mainPlayer.gold, mainPlayer.saleInfo.size()), std::tuple(game.account().gold, std::size_t(1)));
}

TEST_F(Chest, AClaimWhoseAnswerIsLostComesWithTheReload)
{
    const std::int64_t gold = mainPlayer.gold;
    game.answer(API_CLAIM_AD_REWARD, standin::Fault::Lost);
    startAdvert();
    ASSERT_TRUE(game.advanceUntil([this] { return game.shows("Reload"); }));
    game.tap("Reload");
    ASSERT_TRUE(comesHome(game));
    // The server had paid although its answer was lost, so the reload brings the gold without a
    // second claim.
    EXPECT_GT(mainPlayer.gold, gold);
}

TEST_F(Chest, AClaimThatFindsNoLineGoesOutAgainWithTheOKOfItsComplaint)
{
    const std::int64_t gold = mainPlayer.gold;
    game.answer(API_CLAIM_AD_REWARD, standin::Fault::NoConnection);
    // Reading this alert also presses its OK, which sends the claim again. The next alert, under
    // the same title, is then the one with the reward.
    EXPECT_EQ(watchAdvert(), Language["Network error occured and unable to retry"]);
    ASSERT_TRUE(showsAlert(game, "Free Gold"));
    EXPECT_GT(mainPlayer.gold, gold);
    EXPECT_EQ(readAlert(game), Language.localizedString("Free Gold Rewarded", {{"reward", mainPlayer.gold - gold}}));
}

TEST_F(Chest, TheFifthAdvertsSaleIsInThePriceListForAnHour)
{
    // Loads the price list anew each time and counts the entries whose sale has begun and not yet
    // ended. At the very second of the end a sale is over.
    const auto salesRunning = [this] {
        SKComponent.loadProductData({}, {});
        game.advance(200);
        return std::ranges::count_if(SKComponent.productList.value(), [](const PriceEntry& entry) {
            const std::optional<Sale>& sale = entry.sale;
            return sale && secondsLeft(sale->startTime) <= 0 && secondsLeft(sale->endTime) > 0;
        });
    };
    for (int advert = 1; advert <= 5; ++advert) {
        // Checked ahead of the claim, so the first four claims are seen to bring no sale, and the
        // check after the loop belongs to the fifth.
        EXPECT_EQ(salesRunning(), 0);
        Adverts::claimRewardForAd({}, {});
        game.advance(100);
    }
    EXPECT_GT(salesRunning(), 0);
    game.skip(hour);
    EXPECT_EQ(salesRunning(), 0);
}

TEST_F(Chest, TheWaterfallComesFirstAndNoReadyAdvertIsMissed)
{
    using enum Provider;
    const auto chosen = [] {
        std::set<std::optional<Provider>> all;
        // The choice may be random, so the set gathers what 200 draws bring out, including an
        // empty choice if there were one.
        for (int draw = 0; draw < 200; ++draw)
            all.insert(AdController.chooseProvider());
        return all;
    };
    using Choices = decltype(chosen());
    // The first two entries can't deliver and are passed over, so the choice is TapSell in every
    // draw.
    mainPlayer.advertisment_providers_waterfall = {Provider(9), UnityAds, TapSell};
    EXPECT_EQ(chosen(), Choices{TapSell});
    AdController.tapSell.adIsReady = false;
    // With nothing ready in the waterfall, the choice falls back on the other ready networks, and
    // both of them must turn up.
    EXPECT_EQ(chosen(), (Choices{Chartboost, Adivery}));
    AdController.chartboost.adIsReady = false;
    EXPECT_EQ(chosen(), Choices{Adivery});
}

TEST_F(Chest, ALoadTakesNetworksAwayAndGivesThemBack)
{
    // The chest is missing at level 2 and back at level 3, so a load has to work in both
    // directions.
    for (const int level : {2, 3}) {
        game.changeAccount([level](standin::Call&, standin::Account& account) { account.level = level; });
        game.load();
        comeHome();
        EXPECT_EQ(game.shows("freeGold"), level == 3);
    }
}

TEST(Adverts, AnAppleDeviceHasNone)
{
    TestGame game({.scene = HomeParams::scenePath, .store = "appstore"});
    // Even with both permissions given, AdMob must not start on this device while its own switch
    // is off.
    Constants.Admob_Enabled = mainPlayer.canShowAdmob = true;
    game.open(HomeParams::scenePath);
    game.advance(500);
    EXPECT_FALSE(game.shows("freeGold") || phone.admob.started);

    // Unless AdMob is switched on.
    Admob& admob = AdController.admob;
    int events = 0;
    admob.isSwitchedOff = false;
    admob.checkAdAvailability([&] { ++events; });
    game.advance(100);
    EXPECT_EQ(phone.admob.requested.at(0).adUnitId, Constants.ADMOB_PLACEMENT_ID);
    phone.admob.isLoaded = true;
    phone.admob.event.emit("loaded");
    admob.showAd([&] { events += 10; });
    phone.admob.event.emit("reward");
    // Being ready adds 1 and the reward adds 10, so 11 means that each callback ran exactly once.
    // A shown advert is used up and no longer ready.
    EXPECT_EQ(std::tuple(events, int(phone.admob.shown.size()), admob.adIsReady), std::tuple(11, 1, false));
}

TEST_F(Networks, TapSellAsksOnceRewardsOnceAndGetsOverAnAdvertThatFails)
{
    TapSell& tapSell = AdController.tapSell;
    const auto preparations = [] { return callsOf("tapsellConnector", "PrepareRewardedAd"); };
    AdController.checkAdAvailability(onReady);
    AdController.checkAdAvailability(onReady);
    // TapSell is not asked again while its first request is open, whereas Adivery is asked at each
    // check.
    EXPECT_EQ(std::pair(preparations(), callsOf("adiveryConnector", "PrepareRewardedAd")), std::pair(1, 2));

    tapSellSays("onRewardedVideoResponse", "r1");
    tapSell.showAd(onRewarded);
    // The show must name the response that was prepared, here r1.
    EXPECT_EQ(zarnNative.calls().back().request["preparedResponseId"].text(), "r1");
    tapSellSays("onShowError");
    EXPECT_FALSE(tapSell.adIsReady);
    tapSell.checkAdAvailability(onReady);
    tapSellSays("onRewardedVideoResponse", "r2");
    tapSell.showAd(onRewarded);
    // The reward arrives after the closing, and twice. It must still be paid, but once.
    for (const char* event : {"onOpened", "onClosed", "onRewarded", "onRewarded"})
        tapSellSays(event);
    // The two checks before r1 led to one call of onReady, and r2 brought the second.
    EXPECT_EQ(std::tuple(readies, rewards, preparations()), std::tuple(2, 1, 3));

    tapSellSays("onInitializeFailed");
    game.load();
    tapSell.checkAdAvailability(onReady);
    // After a failed initialization, neither a load nor another check prepares an advert.
    EXPECT_EQ(preparations(), 3);
}

TEST_F(Networks, UnityAdsHasNothingUntilItIsStarted)
{
    UnityAds& unityAds = AdController.unityAds;
    Constants.UnityAds_Enabled = mainPlayer.canShowUnityAds = true;
    unityAds.checkAdAvailability(onReady);
    // Comes before the start and must be ignored. The same code counts after it, and then calls
    // the onReady that was handed over up here.
    zarnNative.unityAdsCallback.emit(1);
    EXPECT_FALSE(unityAds.adIsReady);

    unityAds.start();
    for (const int code : {3, 1})
        zarnNative.unityAdsCallback.emit(code);
    unityAds.showAd(onRewarded);
    zarnNative.unityAdsCallback.emit(2);
    EXPECT_EQ(std::tuple(callsOf("unityAdsDo", "LoadAd"), readies, rewards), std::tuple(1, 1, 1));
}

TEST_F(Networks, AShowThatEndsWithACodePaysOnlyIfWatchedAndIsThenTheLast)
{
    Constants.UnityAds_Enabled = mainPlayer.canShowUnityAds = true;
    // Both networks get the same codes: -1 pays nothing and leaves them allowed, while 2 pays once
    // for each, making 2, and then bars both.
    for (const auto& [code, isWatched] : {std::pair{-1, false}, {2, true}}) {
        AdController.tapSell.tapSellShowEngineCallback(code, onRewarded);
        AdController.unityAds.showUnityAdCallback(code, onRewarded);
        EXPECT_EQ(std::tuple(rewards, AdController.tapSell.isAllowed(), AdController.unityAds.isAllowed()),
                  std::tuple(isWatched ? 2 : 0, !isWatched, !isWatched));
    }
}

TEST_F(Networks, TheServerPaysAReplayedClaimOnlyFiveTimesADay)
{
    standin::ScriptedPlayer player(game.server());
    player.load();
    EXPECT_FALSE(player.post(API_CLAIM_AD_REWARD, {{"check", "guess"}})["status"].boolean());

    // The check is worked out from mainPlayer, so it needs the scripted player's q to be accepted
    // as his.
    mainPlayer.q = player.account().q;
    // The skip runs between the rounds, so the second day begins with a fresh count: claims 1 to 5
    // pay again, the fifth brings the offer, and 6 and 7 give nothing.
    for (int day = 0; day < 2; ++day, game.skip(86'400)) {
        for (int claim = 1; claim <= 7; ++claim) {
            const Json data = player.post(API_CLAIM_AD_REWARD, {{"check", mainPlayer.check()}})["data"];
            EXPECT_EQ(data["added_gold"].int64() > 0, claim <= 5) << claim;
            EXPECT_EQ(data["has_special_offer"].boolean(), claim == 5) << claim;
        }
    }
}
