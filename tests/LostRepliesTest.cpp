/*
 * Checks, for one call after another, that the game and the server agree again after the server
 * has acted but its reply was lost. Each row of a table names the path, the steps that lead up to
 * the request, and the button that sends it. The test takes a snapshot of the server, loses one
 * reply, and follows whatever way out the game offers. Both sides are written as JSON text with
 * the same keys, so a plain string comparison shows any difference.
 */
#include "core/Endpoints.h"
#include "features/battle/BattleEndpoints.h"
#include "features/battle/DeckPicker.h"
#include "features/battle/FightScenes.h"
#include "features/cards/CardOverlay.h"
#include "features/home/HomeEndpoints.h"
#include "features/navigation/BattleScenes.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/HomeScenes.h"
#include "features/navigation/TribeScenes.h"
#include "features/rewards/RewardEndpoints.h"
#include "features/shop/ShopEndpoints.h"
#include "features/tribe/TribeEndpoints.h"
#include "tests/Belongings.h"
#include "tests/Home.h"
#include "tests/Improving.h"
#include "tests/Shopping.h"
#include "ui/ActivityIndicatorView.h"

namespace {

// All that a call can change, as the game or the server has it.
std::string inTheGame()
{
    Json lastUses = Json::object();
    for (const auto& [id, card] : mainPlayer.cards)
        lastUses.set(toText(id), card.lastUsageDate);
    // The keys and their order must match those in onTheServer(), or the two texts would differ
    // even when the values agree. No tribe is written as 0, as the server has it.
    return belongings()
        .set("mine", mainPlayer.goldBuilding->level)
        .set("tribe", mainPlayer.isInTribe() ? mainPlayer.tribe->id : 0)
        .set("last uses", lastUses)
        .dump();
}

std::string onTheServer(TestGame& game)
{
    // A copy of the account as it is now, so each call gives a fresh snapshot.
    const standin::Account account = game.account();
    Json lastUses = Json::object();
    for (const auto& [id, card] : account.cards)
        lastUses.set(toText(id), card.lastUsedAt);
    return belongings(account)
        .set("mine", account.mine.level)
        .set("tribe", account.tribeId)
        .set("last uses", lastUses)
        .dump();
}

struct Errand {
    // GoogleTest finds this by the type of its argument and prints the path when a row fails,
    // instead of the raw bytes of the struct.
    friend void PrintTo(const Errand& errand, std::ostream* out) { *out << errand.path; }

    std::string_view path;
    // Up to the last button.
    std::function<void(TestGame&)> prepare;
    // Pressed once the loss is set up, and again if the game is out of step but offers no reload.
    std::string button;
};

std::function<void(TestGame&)> at(std::string scene, SceneParams params = {}, std::vector<std::string> buttons = {})
{
    // Captures by value, because the table keeps the function long after the arguments of at() are
    // gone.
    return [=](TestGame& game) {
        game.open(scene, params);
        for (const std::string& button : buttons)
            pressWhenThere(game, button);
    };
}

void sendOut(TestGame& game, std::string_view fruit)
{
    game.advance(1000);
    game.tap(scrollToCard(*game.get<DeckPicker>("cardPicker").list, ownedCard(fruit, 1).id)->id);
}

// The path must be the one that the button's request goes to, since the lost reply is queued under
// it. Rows don't depend on each other: each runs in its own TestGame.
const Errand errands[] = {
    {API_CollectGold, at(HomeParams::scenePath), "goldBubble"},
    {API_AssignCards, at(LaborParams::scenePath, {}, {"slot1", "slot1"}), "accept"},
    {API_UpgradeBuilding, at(LaborParams::scenePath, LaborParams{LaborParams::mineTab}), "upgrade"},
    {API_DepositToBank, at(LaborParams::scenePath, LaborParams{LaborParams::bankTab}), "Deposit"},
    {API_WithdrawFromBank, at(LaborParams::scenePath, LaborParams{LaborParams::bankTab}, {"Deposit", "Withdrawal"}),
     "withdrawButton"},
    {API_PLAYER_FILL_POTION,
     [](TestGame& game) {
         game.setLevel(Constants.UnlockLevel_Potions);
         game.open(LaborParams::scenePath, LaborParams{LaborParams::labTab});
     },
     "Increase potion by one"},
    {API_BuyCardPack, [](TestGame& game) { openShop(game, ShopParams::cardPacksTab); }, "item1.buy"},
    {API_Buy_Boost_Pack, [](TestGame& game) { openShop(game, 4); }, "item18.buy"},
    {API_Donate, at(DonateParams::scenePath), "giveGold"},
    {API_LeaveTribe,
     [](TestGame& game) {
         game.changeAccount([](standin::Call&, standin::Account& own) { own.position = TribePosition::Member; });
         // The account was changed on the server's side only, so the game has to load it before
         // the scene is opened.
         game.load();
         game.open(TribeManagerParams::scenePath);
         pressWhenThere(game, "Leave");
     },
     "Done Button"},
    {API_Scout, at(OpponentsParams::scenePath), "Scout"},
    {API_EnhanceCard,
     [](TestGame& game) {
         game.open(EnhanceParams::scenePath, EnhanceParams{.enhanceCard = ownedCard("CherryE", 1).id});
         tapSacrifice(game, ownedCard("Almond", 1).id);
     },
     "enhanceButton"},
    {API_EnhanceCardWithNectar,
     [](TestGame& game) {
         game.changeAccount([](standin::Call&, standin::Account& own) { own.nectar = 100'000; });
         // Without this the game would still go by the old amount of nectar, and the two sides
         // would differ before anything is lost.
         game.load();
         game.open(EnhanceParams::scenePath, EnhanceParams{.enhanceCard = ownedCard("CherryE", 1).id});
         pressWhenThere(game, "nectarButton");
     },
     "Done Button"},
    {API_EvolveCard,
     [](TestGame& game) {
         game.open(EvolveParams::scenePath, EvolveParams{.evolveCard = ownedCard("Lemon", 2).id});
         tapTwin(game, 0);
         tapTwin(game, 1);
     },
     "evolveButton"},
    {API_CooloffCard,
     [](TestGame& game) {
         game.open(ChooseDeckParams::scenePath, ChooseDeckParams{.mode = OperationType::quest});
         game.advance(1000);
         // Only brings the card into view. sendOut() would tap it as well, but here the button to
         // press is the cooldown's.
         scrollToCard(*game.get<DeckPicker>("cardPicker").list, ownedCard("Fig", 6).id);
     },
     "cooldownViewButton"},
    {API_Quest,
     [](TestGame& game) {
         game.open(ChooseDeckParams::scenePath, ChooseDeckParams{.mode = OperationType::quest});
         sendOut(game, "Almond");
     },
     "attack"},
    {API_Battle,
     [](TestGame& game) {
         game.open(OpponentsParams::scenePath);
         pressWhenThere(game, "Attack Button");
         sendOut(game, "Almond");
     },
     "attack"},
    {API_BuyHeroItem,
     [](TestGame& game) {
         game.open(HeroParams::scenePath);
         game.advance(450);
         game.tapAt(game.get("item3").localToContent({0, 15}));
         pressWhenThere(game, "buyItem");
     },
     "Done Button"},
    {API_TURN_THE_WHEEL, at(HomeParams::scenePath, {}, {"chanceBox"}), "Done Button"},
    {API_AuctionCreate,
     [](TestGame& game) {
         // No scene is opened first: the overlay lies on the home scene that the test starts with.
         scenes.showOverlay(CardOverlayParams{ownedCard("Lemon", 2)});
         game.advance(600);
         pressWhenThere(game, "sell");
     },
     "Done Button"},
    {API_CreateTribe,
     [](TestGame& game) {
         // The tribe goes from 0 to a new id, which is what shows up in the snapshot.
         game.changeAccount([](standin::Call&, standin::Account& own) { own.tribeId = 0; });
         game.load();
         game.open(TribeFinderParams::scenePath);
         pressWhenThere(game, "tab2");
         // type() names no field, so each one is tapped before its text is typed.
         game.tap("tribeName");
         game.type("Night Owls");
         game.tap("tribeDescription");
         game.type("Up late");
     },
     "send"},
};

} // namespace

// The server has done what it was asked. The player learns of that, and plays on with what he really has.
class LostReply : public testing::TestWithParam<Errand> {};

TEST_P(LostReply, EndsWithWhatTheServerKnows)
{
    const Errand& errand = GetParam();
    TestGame game({.scene = HomeParams::scenePath});
    errand.prepare(game);
    // Taken after the preparations, which may change the account themselves: the row for
    // withdrawing presses "Deposit" first.
    const std::string before = onTheServer(game);
    // Only one reply is lost. Whatever the game asks afterwards, such as a reload or a second try,
    // is answered normally.
    game.answer(errand.path, standin::Fault::Lost);
    pressWhenThere(game, errand.button);
    ASSERT_TRUE(game.advanceUntil([&] { return game.isIdle() && !activityIndicator.isShowing(); }, 60'000));
    // Had the button sent nothing, both sides would agree anyway, and the last check would prove
    // nothing.
    EXPECT_NE(onTheServer(game), before) << "nothing was asked";
    // If the game has already caught up, there is no dialog to confirm. Otherwise it must show
    // one.
    if (inTheGame() != onTheServer(game)) {
        // Looked up before the press, which may take the dialog and its text away.
        const bool offersReload = game.shows("Reload");
        pressWhenThere(game, "Done Button");
        if (offersReload) {
            ASSERT_TRUE(comesHome(game));
        } else {
            // The second try gets its answer, and that has to bring the game up to date.
            pressWhenThere(game, errand.button);
        }
    }
    EXPECT_EQ(inTheGame(), onTheServer(game));
}

INSTANTIATE_TEST_SUITE_P(Each, LostReply, testing::ValuesIn(errands), [](const auto& row) {
    std::string name(row.param.path);
    // GoogleTest allows no slashes or other punctuation in these names. What is left must still be
    // unique, so two paths may not differ in punctuation alone.
    std::erase_if(name, [](char c) { return !std::isalnum(c); });
    return name;
});
