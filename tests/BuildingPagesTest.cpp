/*
 * Drives the pages of the mine, the bank, the lab and the military buildings by taps, and compares
 * what the screen shows with what mainPlayer and the server's account hold. Each test starts from
 * a fresh sample player. A change to the account reaches the client only through a load, while a
 * direct write to mainPlayer leaves the server as it was. A failure has to be set with game.answer
 * before the tap that sends the request.
 */
#include "OwnedCards.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/cards/CardList.h"
#include "features/home/HomeEndpoints.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/HomeScenes.h"
#include "scene/TextField.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/ZNButtonView.h"

#include <gtest/gtest.h>

namespace {

using standin::Account;
using standin::Call;
using standin::Fault;
using standin::Refusal;

constexpr char labor[] = "Scenes.DepartmentofLabor";
constexpr char assignment[] = "Scenes.AssignCardScene";
constexpr char withdrawal[] = "Scenes.WithdrawOverlay";

// The sample player: 750,000 gold, mine and bank at level 3, 32,000 in the bank, 18 potions.
struct BuildingPages : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};

    // The load belongs to the change: the account is edited on the server's side, and the client
    // goes on with its old figures until it loads again.
    void change(const std::function<void(Account&)>& work)
    {
        game.changeAccount([&](Call&, Account& account) { work(account); });
        game.load();
    }

    void openTab(int tab) { game.open(labor, LaborParams{.selectedTab = tab}); }

    // Waits for the server and for what pops in and out.
    void press(std::string_view name)
    {
        game.tap(name);
        // Whether the wait ran out is not looked at here; an indicator that is still up is caught
        // by the check below.
        game.advanceUntil([this] { return game.isIdle() && !activityIndicator.isShowing(); });
        game.advance(500);
        EXPECT_FALSE(activityIndicator.isShowing());
    }

    // Reads the alert and closes it.
    std::string dismissAlert()
    {
        // The text has to be read first, since the button takes the alert away.
        const std::string text = game.text("alertText");
        press("Done Button");
        return text;
    }

    // Scrolls the list of the choice to it.
    SelectableCard& listed(int cardId)
    {
        if (SelectableCard* view = scrollToCard(game.get<CardList>("cardList"), cardId))
            return *view;
        // An exception rather than a null lets a test state that a card is not on offer, as the
        // first test does with the Garlic.
        throw std::logic_error("the card is not listed");
    }

    void pick(int cardId) { game.tap(listed(cardId).id); }
    int cardIn(int slot) const { return game.get<CardView>(concat("slot", slot, ".card")).cardId(); }
    bool isEnabled(std::string_view button) const { return game.get<ZNButtonView>(button).isEnabled(); }

    void typeAmount(const std::string& amount)
    {
        game.tap("amount");
        // The field comes filled with the whole balance, so it is emptied before anything is
        // typed.
        game.get<TextField>("amount").setText("");
        game.type(amount);
        game.advance(300);
    }
};

} // namespace

// The mine starts with Carrot and Corn. Pineapple takes the place of Corn, and the same assignment
// brings in the gold that the mine held.
TEST_F(BuildingPages, CardsArePutToWorkInTheMineAndWhatItHeldIsCollected)
{
    const int pineapple = ownedCard("Pineapple", 6).id;
    const int carrot = ownedCard("Carrot", 5).id;
    const int corn = ownedCard("Corn", 4).id;
    game.open(labor);
    const std::string rateBefore = game.text("goldRate");
    press("slot4");
    ASSERT_EQ(scenes.currentPath(), labor) << "the fourth slot is locked";

    press("slot3");
    ASSERT_EQ(scenes.currentPath(), assignment);
    EXPECT_TRUE(listed(corn).selected());
    EXPECT_THROW(listed(ownedCard("Garlic", 4).id), std::logic_error) << "it works elsewhere";
    ASSERT_EQ(cardIn(2), corn);
    // Corn is in slot 2. Tapping that slot and then Pineapple swaps the two, so the power shown is
    // that of Pineapple and Carrot.
    game.tap("slot2");
    pick(pineapple);
    EXPECT_EQ(game.text("selectedPower"),
              Language.amount(mainPlayer.card(pineapple)->power + mainPlayer.card(carrot)->power));
    const std::string promised = game.text("cardBenefit");
    press("accept");

    ASSERT_EQ(scenes.currentPath(), labor);
    // Compared as sets, because the workers may come back in another order than they were chosen
    // in.
    EXPECT_EQ(std::set({cardIn(1), cardIn(2)}), std::set({pineapple, carrot}));
    EXPECT_EQ(game.text("goldRate"), promised);
    EXPECT_NE(promised, rateBefore);
    EXPECT_EQ(game.account().workersIn(BuildingType::gold).size(), 2);
    // A card taken off its work is not free at once.
    EXPECT_TRUE(mainPlayer.card(corn)->isUnavailable());
    // More than the starting 750,000 means that the mine was emptied; equality with the account
    // means that the client holds the server's figure and not a guess of its own.
    EXPECT_GT(mainPlayer.gold, 750'000);
    EXPECT_EQ(mainPlayer.gold, game.account().gold);
}

TEST_F(BuildingPages, TheChoiceOfWorkersKeepsItsBuildingAndItsWayBackAcrossTheShop)
{
    game.open("Scenes.Military");
    press("slot1");
    const int worker = cardIn(1);
    game.open("Scenes.Shop");
    game.advance(100);
    // Opened this time without parameters, so the workers shown and the scene to go back to must
    // be what the choice kept from before the shop.
    game.open(assignment);
    EXPECT_EQ(cardIn(1), worker);
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), "Scenes.Military");
}

TEST_F(BuildingPages, TheBackKeyWaitsForTheAnswerSoThatNoScreenShowsOldGold)
{
    openTab(LaborParams::bankTab);
    // With the answers held the deposit stays under way, and the back key must do nothing. Once
    // the answer is in, the same key leads home.
    game.hold();
    game.tap("Deposit");
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), labor);
    game.release();
    game.advance(500);
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
}

TEST_F(BuildingPages, AnAssignmentThatIsAnsweredDuringAReloadLeavesTheGoldInTheMine)
{
    game.open(labor);
    press("slot1");
    game.tap("slot2");
    // Holding the answer and releasing it right before the load makes it arrive while the reload
    // is under way. Whatever the client does with it, its gold must end up equal to the account's.
    game.hold();
    game.tap("accept");
    game.release();
    game.load();
    EXPECT_EQ(mainPlayer.gold, game.account().gold);
}

TEST_F(BuildingPages, AFailedAssignmentKeepsTheChoiceOnScreenAndTheBuildingAsItWas)
{
    game.open(labor);
    press("slot3");
    // A copy, to show after each failure that the client's building has not taken over the new
    // choice.
    const std::vector<int> workers = mainPlayer.goldBuilding->assignedCards;
    const int lemon = ownedCard("Lemon", 2).id;
    pick(lemon);

    // The server's refusal and a missing connection must end alike. The second round presses
    // accept without picking again, which works only because the Lemon is still in slot 3.
    for (const standin::Substitute& failure :
         std::vector<standin::Substitute>{Refusal{ErrorCode::CardResting}, Fault::NoConnection}) {
        game.answer(API_AssignCards, failure);
        press("accept");
        EXPECT_NE(dismissAlert(), "");
        EXPECT_EQ(cardIn(3), lemon);
        EXPECT_EQ(mainPlayer.goldBuilding->assignedCards, workers);
    }
    // The collection follows a successful assignment only, so two failures must not have sent any.
    EXPECT_TRUE(game.requests(API_CollectGold).empty());
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), labor);
}

TEST_F(BuildingPages, TheCollectionAfterAnAssignmentNeverHoldsThePlayerUp)
{
    game.open(labor);
    serverClock.timeDelta = 5000;
    press("slot1");
    // The collection takes 3,000 ms to answer, yet after 1,000 ms the page is back and the time of
    // the last collection is already set, so neither waits for the reply.
    game.transport().delay(API_CollectGold, 3000);
    game.tap("accept");
    game.advance(1000);
    EXPECT_EQ(scenes.currentPath(), labor);
    EXPECT_NEAR(*mainPlayer.lastGoldCollectAt, serverNow(), 2);
    // Lets the delayed collection come to its end before the next assignment starts.
    game.advance(3000);

    press("slot1");
    // A reply that asks for a captcha must bring up its overlay and not pass for a finished
    // assignment.
    game.answer(API_AssignCards, Json{{"needs_captcha", true}});
    press("accept");
    EXPECT_EQ(scenes.overlayPath(), "Scenes.CaptchaOverlay");
}

// Whether the server has collected it or not.
TEST_F(BuildingPages, GoldWhoseCollectionFailsAfterAnAssignmentIsOfferedAtHome)
{
    for (const Fault fault : {Fault::NoConnection, Fault::Lost}) {
        // Eight hours give the mine something to hold again in each round.
        game.skip(8 * hour);
        game.open(labor);
        press("slot1");
        game.answer(API_CollectGold, fault);
        press("accept");
        // Noted after the failed collection, so that the gain measured below comes from the bubble
        // alone.
        const std::int64_t gold = mainPlayer.gold;
        game.open(HomeParams::scenePath);
        // The bubble may take a while to come within reach, so the test waits up to 30 seconds for
        // it instead of a fixed time.
        ASSERT_TRUE(game.advanceUntil([&] { return game.canReach("goldBubble"); }, 30'000));
        press("goldBubble");
        EXPECT_GT(mainPlayer.gold, gold + 1000);
        EXPECT_EQ(mainPlayer.gold, game.account().gold);
        // Once tapped, the bubble must not come back: the same gold is offered once.
        game.advance(3000);
        EXPECT_FALSE(game.shows("goldBubble"));
    }
}

TEST_F(BuildingPages, AMineThatHadNoWorkersOffersNoGoldWhenItsCollectionFails)
{
    // Only the client's copy loses its workers. To the client the mine then has had nobody at work
    // in those twenty hours, so it has nothing to offer at home.
    mainPlayer.goldBuilding->assignedCards.clear();
    game.skip(20 * hour);
    game.open(labor);
    press("slot1");
    game.answer(API_CollectGold, Fault::NoConnection);
    press("accept");
    game.open(HomeParams::scenePath);
    game.advance(10'000);
    EXPECT_FALSE(game.shows("goldBubble"));
}

TEST_F(BuildingPages, AMilitaryBuildingIsStaffedAndItsPageComesBack)
{
    game.open("Scenes.Military");
    EXPECT_EQ(game.text("level"), "Level: 3");
    press("tab2");
    EXPECT_EQ(game.text("level"), "Level: 2");
    press("slot1");
    pick(ownedCard("Watermelon", 7).id);
    press("accept");

    ASSERT_EQ(scenes.currentPath(), "Scenes.Military");
    std::int64_t benefit = 0;
    // Nothing is changed here. The server's own calculation needs a Call, and this is the way to
    // get one; the page must show the same benefit.
    game.changeAccount(
        [&](Call& call, Account& account) { benefit = account.benefitOfWorkers(call, BuildingType::offensive); });
    EXPECT_EQ(game.account().workersIn(BuildingType::offensive).size(), 2);
    EXPECT_EQ(game.text("cardBenefit"), Language.amount(benefit));
    EXPECT_TRUE(game.text("power").ends_with(" + " + Language.amount(benefit)));
}

TEST_F(BuildingPages, WhatThePlayerHasNotGotShowsOnlyANotice)
{
    game.open("Scenes.Military");
    press("slot1");
    // The tribe goes while the choice is already open, so accept has to look for it again: no
    // request is sent and the page shows the notice.
    mainPlayer.tribe.reset();
    press("accept");
    EXPECT_TRUE(game.requests(API_AssignCards).empty());
    EXPECT_EQ(game.text("lockNotice"), Language["Military Is Not Available"]);
    EXPECT_FALSE(game.shows("slot1"));

    // The newcomers' chat room is tribe enough.
    mainPlayer.tribe = Tribe{.id = -1};
    press("tab2");
    EXPECT_FALSE(game.shows("lockNotice"));
    EXPECT_TRUE(game.shows("slot1"));
    // He is put out while he looks at it.
    mainPlayer.changeTribe({}, TribePosition::None);
    EXPECT_TRUE(game.shows("lockNotice"));

    mainPlayer.goldBuilding.reset();
    mainPlayer.bankBuilding.reset();
    // Tabs 1 to 3 are mine, bank and lab. The first two are locked because their buildings were
    // removed above, the lab because the sample player is below level 15.
    for (const auto& [tab, level] : {std::pair{1, "level 5"}, {2, "level 5"}, {3, "level 15"}}) {
        openTab(tab);
        EXPECT_NE(game.text("lockNotice").find(level), std::string::npos);
        EXPECT_FALSE(game.shows("description"));
    }
}

TEST_F(BuildingPages, AnUpgradeWhoseReplyIsLostBuysOneLevelWhichTheReloadShows)
{
    game.open(labor);
    game.answer(API_UpgradeBuilding, Fault::Lost);
    press("upgrade");
    ASSERT_TRUE(showsAlert(game, "Upgrade"));
    closeAlert(game);
    ASSERT_TRUE(comesHome(game));
    // The upgrade was carried out although its reply was lost. One level from 3 to 4 costs 80,000,
    // which leaves 670,000 of 750,000; a repeated purchase would show in both figures.
    EXPECT_EQ(std::tuple(mainPlayer.goldBuilding->level, mainPlayer.gold), std::tuple(4, std::int64_t(670'000)));
}

TEST_F(BuildingPages, MineAndBankAreUpgradedForThePriceShownUpToTheirLastLevel)
{
    game.open(labor);
    EXPECT_EQ(game.text("upgrade.price"), "80,000");
    EXPECT_EQ(game.text("nextLevel"), "Next level holds 60,000");
    press("upgrade");
    EXPECT_EQ(dismissAlert(), Language["Succes message for upgarde"]);
    EXPECT_EQ(game.text("level"), "Level: 4");
    EXPECT_EQ(game.text("storage"), "60,000");
    EXPECT_EQ(game.text("upgrade.price"), "300,000");
    EXPECT_EQ(mainPlayer.gold, 670'000);

    // The bank's next level costs 1,000,000, so this purse is one gold short. The mine is put past
    // its last level, where no upgrade may be offered.
    change([](Account& account) {
        account.gold = 999'999;
        account.bank.level = 6;
        account.mine.level = Constants.Mine_Building_Max_Upgrade_level + 1;
    });
    press("tab1");
    EXPECT_FALSE(game.shows("upgrade"));
    press("tab2");
    press("upgrade");
    EXPECT_EQ(dismissAlert(), "You need 1 more gold.");
    // Still the one request from the mine: the client turns the bank's upgrade down by itself when
    // the gold does not suffice.
    EXPECT_EQ(game.requests(API_UpgradeBuilding).size(), 1);

    // Now the purse holds exactly the price. The upgrade empties it, which is why nothing can be
    // deposited afterwards.
    change([](Account& account) { ++account.gold; });
    press("upgrade");
    dismissAlert();
    EXPECT_EQ(game.text("capacity"), "12,000,000");
    EXPECT_FALSE(game.shows("upgrade"));
    EXPECT_FALSE(isEnabled("Deposit")) << "the purse is empty";
}

TEST_F(BuildingPages, TheMinesCountdownFollowsTheServersClockAndEndsEvenOutOfSight)
{
    game.open(labor);
    EXPECT_FALSE(game.shows("extraction"));

    serverClock.timeDelta = -5000;
    mainPlayer.canShowMineExtractionDetails = true;
    mainPlayer.goldCollectionExtraction = 80;
    // The fields were written straight into mainPlayer, so the tab is pressed again to have the
    // page drawn from them.
    press("tab1");
    EXPECT_EQ(game.text("extraction"), "80%");

    mainPlayer.goldCollectionAllowed = false;
    press("tab1");
    EXPECT_FALSE(game.shows("extraction")) << "the server has named no time";

    // 3,725 seconds are 1 hour, 2 minutes and 5 seconds. After the skip of 3,600 about two minutes
    // remain, and only the start of the text is compared because the last digit depends on the
    // moment of drawing.
    mainPlayer.goldCollectionAllowedAt = serverNow() + 3725;
    openTab(LaborParams::mineTab);
    EXPECT_EQ(game.text("extraction"), "01 : 02 : 05");
    game.skip(3600);
    game.advance(1100);
    EXPECT_TRUE(game.text("extraction").starts_with("00 : 02 : 0"));

    game.pressBack();
    // Longer than what is left of the countdown, and with the page closed: the collection must be
    // allowed again without the page to see to it.
    game.skip(130);
    game.advance(1100);
    EXPECT_TRUE(mainPlayer.goldCollectionAllowed);
    game.open(labor);
    EXPECT_EQ(game.text("extraction"), "0%");
}

TEST_F(BuildingPages, GoldGoesIntoTheBankAndComesOutAgain)
{
    openTab(LaborParams::bankTab);
    // Only what fits goes in: 43,000 bring the balance from 32,000 to 75,000. The bank is then
    // full, so the button goes off although the purse is not empty.
    press("Deposit");
    EXPECT_EQ(game.text("balance"), "75,000");
    EXPECT_FALSE(isEnabled("Deposit"));
    const std::int64_t purse = mainPlayer.gold;
    EXPECT_EQ(purse, game.account().gold);

    press("Withdrawal");
    // Persian digits with a plain 0 among them must be read as one number, 50,000, which leaves
    // 25,000 of the 75,000. The return key sends it just as the button would.
    typeAmount("۵۰0۰۰");
    game.press({"return"});
    game.advance(200);
    EXPECT_EQ(scenes.overlayPath(), "");
    EXPECT_EQ(game.text("balance"), "25,000");
    EXPECT_TRUE(isEnabled("Deposit"));

    // The field begins with all that there is.
    press("Withdrawal");
    press("withdrawButton");
    EXPECT_EQ(game.text("balance"), "0");
    EXPECT_FALSE(isEnabled("Withdrawal"));
    // The two withdrawals, 50,000 and 25,000, arrive in full.
    EXPECT_EQ(mainPlayer.gold, purse + 75'000);
}

TEST_F(BuildingPages, GoldThatMovedWithoutAnAnswerIsShownByTheReload)
{
    openTab(LaborParams::bankTab);
    // The server carries the deposit out but its answer never arrives, so the client can learn the
    // new balance only by loading again.
    game.answer(API_DepositToBank, Fault::Lost);
    press("Deposit");
    ASSERT_TRUE(reloadsFrom(game, "Deposit"));
    openTab(LaborParams::bankTab);
    EXPECT_EQ(game.text("balance"), "75,000");

    press("Withdrawal");
    game.answer(API_WithdrawFromBank, Fault::Lost);
    // The amount is left as the field offers it, the whole 75,000, hence a balance of 0 after the
    // reload.
    press("withdrawButton");
    ASSERT_TRUE(reloadsFrom(game, "Withdrawal"));
    openTab(LaborParams::bankTab);
    EXPECT_EQ(game.text("balance"), "0");
}

TEST_F(BuildingPages, TheBanksPictureShowsHowFullItIsByThirds)
{
    // The bank holds 75,000, so a third is 25,000. An empty bank has picture 1 to itself, a single
    // coin already gives 2, and each full third moves on by one up to 4, where a balance above the
    // capacity stays too.
    for (const auto& [balance, state] :
         {std::pair{0, 1}, {1, 2}, {24'999, 2}, {25'000, 3}, {49'999, 3}, {50'000, 4}, {90'000, 4}}) {
        mainPlayer.bankBuilding->gold = balance;
        openTab(LaborParams::bankTab);
        EXPECT_EQ(game.get<Image>("building").pictureName(), concat("Bank/Bank Account", state, ".png")) << balance;
    }
}

TEST_F(BuildingPages, AnAmountThatCannotBeWithdrawnIsAskedForAgain)
{
    openTab(LaborParams::bankTab);
    press("Withdrawal");
    // The last amount is 2 to the power of 64 plus 1. Cut down to 64 bits it would become 1 and
    // pass as a valid withdrawal, so it must be recognised as too large instead.
    for (const auto& [typed, complaint] : {std::pair{"", "Withdraw Empty Text Field Error"},
                                           {"all", "Withdraw Empty Text Field Error"},
                                           {"000", "Withdraw Minimum Amount Error"},
                                           {"32001", "Withdraw More Than Balance Error"},
                                           {"18446744073709551617", "Withdraw More Than Balance Error"}}) {
        typeAmount(typed);
        // Read back from the field rather than taken from the table, since what the field holds
        // may differ from what was typed.
        const std::string asTyped = game.get<TextField>("amount").text();
        press("withdrawButton");
        EXPECT_EQ(dismissAlert(), Language[complaint]) << typed;
        EXPECT_EQ(game.get<TextField>("amount").text(), asTyped);
    }
    EXPECT_TRUE(game.requests(API_WithdrawFromBank).empty());

    // Leading zeros do not count: 0100 is 100, and 32,000 becomes 31,900.
    typeAmount("0100");
    press("withdrawButton");
    EXPECT_EQ(game.text("balance"), "31,900");
}

TEST_F(BuildingPages, AFortuneIsOfferedWhole)
{
    // 3,000,000,000 is more than a 32-bit int can hold. The assertion stops the build if a balance
    // could slip into an int unnoticed.
    static_assert(!std::is_convertible_v<Balance, int>);
    mainPlayer.bankBuilding->gold = 3'000'000'000;
    openTab(LaborParams::bankTab);
    press("Withdrawal");
    EXPECT_EQ(game.get<TextField>("amount").text(), "3000000000");
}

TEST_F(BuildingPages, TheBackKeyRestsOnlyWhileTheAmountIsAskedFor)
{
    openTab(LaborParams::bankTab);
    press("Withdrawal");
    // The overlay must stay: the back key neither closes it nor leaves the page below. After the
    // close button it works again.
    game.pressBack();
    EXPECT_EQ(scenes.overlayPath(), withdrawal);
    press("close");
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
}

TEST_F(BuildingPages, PotionIsBoughtSinglyOrAfterAskingUpToTheBrim)
{
    game.setLevel(Constants.UnlockLevel_Potions);
    // Exactly the price of one potion, so the purchase takes the stock from 18 to 19 and leaves
    // nothing.
    change([](Account& account) { account.gold = 200; });
    openTab(LaborParams::labTab);
    press("Increase potion by one");
    EXPECT_EQ(game.text("potion bar"), "19/50");
    EXPECT_EQ(mainPlayer.gold, 0);

    press("Fill out potion");
    // 31 potions are missing to 50, at 200 each 6,200 gold. With an empty purse the alert's other
    // button leads to the shop.
    EXPECT_EQ(game.text("alertText"), "You need 6,200 more gold.");
    press("Other Button");
    EXPECT_EQ(scenes.currentPath(), "Scenes.Shop");

    change([](Account& account) { account.gold = 6'200; });
    game.open(labor);
    game.advance(1500);
    EXPECT_EQ(game.text("Fill out potion.price"), "31");
    press("Fill out potion");
    press("Other Button");
    // The one request is that of the single potion: the other button has declined the filling, and
    // nothing was sent for it.
    EXPECT_EQ(game.requests(API_PLAYER_FILL_POTION).size(), 1);
    press("Fill out potion");
    EXPECT_EQ(dismissAlert(), "Fill your lab with potion for 6,200 gold?");
    EXPECT_EQ(game.text("potionStock"), "50");
    // At 50 of 50 there is nothing left to buy, so both buttons go.
    EXPECT_FALSE(game.shows("Increase potion by one") || game.shows("Fill out potion"));
    EXPECT_EQ(game.account().gold, 0);
}

TEST_F(BuildingPages, ARefusalOrASpoiledReplyIsToldAndChangesNothing)
{
    struct Errand {
        int tab;
        std::vector<const char*> buttons;
        std::string_view path;
        const char* title;
        const char* figure;
        // True where a reply with nothing but the two gold figures counts as spoiled. The
        // withdrawal is spared that case.
        bool needsFigures = true;
    };
    const Errand errands[] = {
        {1, {"upgrade"}, API_UpgradeBuilding, "Upgrade", "level"},
        {2, {"Deposit"}, API_DepositToBank, "Deposit", "balance"},
        {2, {"Withdrawal", "withdrawButton"}, API_WithdrawFromBank, "Withdrawal", "balance", false},
        {3, {"Increase potion by one"}, API_PLAYER_FILL_POTION, "Fill Out Potion", "potionStock"},
    };
    game.setLevel(Constants.UnlockLevel_Potions);
    // Four failures for each errand and a fifth for the three that need figures make 19 rounds,
    // each of which must leave things as the next one expects them.
    for (const Errand& errand : errands) {
        std::vector<standin::Substitute> failures{Refusal{ErrorCode::NotEnoughGold},
                                                  standin::WholeReply{Json{{"status", false}}}, Fault::NoConnection,
                                                  Fault::Garbage};
        if (errand.needsFigures)
            failures.emplace_back(Json{{"player_gold", 1}, {"gold", 1}});
        for (const auto& failure : failures) {
            SCOPED_TRACE(concat(errand.path, " ", failure.index()));
            openTab(errand.tab);
            const std::string before = game.text(errand.figure);
            game.answer(errand.path, failure);
            for (const char* button : errand.buttons)
                press(button);
            EXPECT_EQ(game.text("title"), Language[errand.title]);
            EXPECT_NE(game.text("alertText"), "");
            // The overlay is taken down directly, whatever its buttons are, and the tab is opened
            // anew so that the figure is drawn again before it is compared.
            scenes.hideOverlay();
            openTab(errand.tab);
            EXPECT_EQ(game.text(errand.figure), before);
            // This also shows that the gold of 1 named in the spoiled reply was not taken over.
            EXPECT_EQ(mainPlayer.gold, 750'000);
        }
    }
}

TEST_F(BuildingPages, TheWayBackLeadsToTheOpenerWithItsCard)
{
    // Static because a member function of a local class cannot use the ordinary local variables of
    // the function around it.
    static EvolveParams received;
    struct Opener : Scene {
        void show(Phase, const SceneParams& params) override { received = params.as<EvolveParams>(); }
    };
    scenes.addRow({"Scenes.Opener", SceneRow::Kind::Screen,
                   []() -> std::unique_ptr<Scene> { return std::make_unique<Opener>(); }});

    game.open(labor,
              LaborParams{.selectedTab = LaborParams::labTab, .previousScene = "Scenes.Opener", .evolveCard = 7});
    // The card number went in with the parameters of the page and must come back to the opener
    // unchanged.
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), "Scenes.Opener");
    EXPECT_EQ(received.evolveCard, 7);

    // Without parameters the lab stays selected, and it is locked for this player, but the former
    // opener is forgotten: the back key leads home.
    game.open(labor);
    EXPECT_TRUE(game.shows("lockNotice")) << "the lab is still the open tab";
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
}
