#include "core/Endpoints.h"
#include "features/battle/BattleEndpoints.h"
#include "features/battle/DeckPicker.h"
#include "features/battle/FightScenes.h"
#include "features/cards/CardOverlay.h"
#include "features/navigation/BattleScenes.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/HomeScenes.h"
#include "features/navigation/TribeScenes.h"
#include "features/shop/ShopEndpoints.h"
#include "features/tribe/TribeEndpoints.h"
#include "tests/Home.h"
#include "tests/Improving.h"
#include "tests/Shopping.h"
#include "ui/ActivityIndicatorView.h"

namespace {

// What the player has, as the game or the server knows it.
struct Belongings {
    friend void PrintTo(const Belongings& own, std::ostream* out)
    {
        *out << "gold " << own.gold << ", nectar " << own.nectar << ", potion " << own.potion << ", in the bank "
             << own.inBank << ", mine " << own.mineLevel << ", tribe " << own.tribeId << ", quests " << own.totalQuests
             << ", cards " << own.cards.size();
    }

    std::int64_t gold = 0;
    std::int64_t nectar = 0;
    std::int64_t potion = 0;
    std::int64_t inBank = 0;
    int mineLevel = 0;
    int tribeId = 0;
    int totalQuests = 0;
    // Power, last use, and whether it is free.
    std::map<int, std::tuple<std::int64_t, Seconds, bool>> cards{};

    bool operator==(const Belongings&) const = default;
};

Belongings inTheGame()
{
    Belongings own{.gold = mainPlayer.gold,
                   .nectar = mainPlayer.nectar,
                   .potion = mainPlayer.potionAmount,
                   .inBank = mainPlayer.bankBuilding->gold,
                   .mineLevel = mainPlayer.goldBuilding->level,
                   .tribeId = mainPlayer.isInTribe() ? mainPlayer.tribe->id : 0,
                   .totalQuests = mainPlayer.totalQuests};
    for (const auto& [id, card] : mainPlayer.cards)
        own.cards[id] = {card.unboostedPower(), card.lastUsageDate, !card.cardUsedForBuilding};
    return own;
}

Belongings onTheServer(TestGame& game)
{
    const standin::Account account = game.account();
    Belongings own{.gold = account.gold,
                   .nectar = account.nectar,
                   .potion = account.potion,
                   .inBank = account.bank.balance,
                   .mineLevel = account.mine.level,
                   .tribeId = account.tribeId,
                   .totalQuests = account.totalQuests};
    for (const auto& [id, card] : account.cards)
        own.cards[id] = {card.power, card.lastUsedAt, card.isFree()};
    return own;
}

// A tap of a player who waits until the button can be reached.
void press(TestGame& game, const std::string& name)
{
    ASSERT_TRUE(game.advanceUntil([&] { return game.canReach(name); }, 3000)) << name << '\n' << game.tree();
    game.tap(name);
    game.advance(700);
}

struct Errand {
    friend void PrintTo(const Errand& errand, std::ostream* out) { *out << errand.path; }

    std::string_view path;
    // Up to the last button.
    std::function<void(TestGame&)> prepare;
    std::string button;
};

std::function<void(TestGame&)> at(std::string scene, SceneParams params = {}, std::vector<std::string> buttons = {})
{
    return [=](TestGame& game) {
        game.open(scene, params);
        for (const std::string& button : buttons)
            press(game, button);
    };
}

void sendOut(TestGame& game, std::string_view fruit)
{
    game.advance(1000);
    game.tap(scrollToCard(*game.get<DeckPicker>("cardPicker").list, ownedCard(fruit, 1).id)->id);
}

const Errand errands[] = {
    {API_CollectGold, at(HomeParams::scenePath), "goldBubble"},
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
         game.load();
         game.open(TribeManagerParams::scenePath);
         press(game, "Leave");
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
         game.load();
         game.open(EnhanceParams::scenePath, EnhanceParams{.enhanceCard = ownedCard("CherryE", 1).id});
         press(game, "nectarButton");
     },
     "Done Button"},
    {API_EvolveCard,
     [](TestGame& game) {
         game.open(EvolveParams::scenePath, EvolveParams{.evolveCard = ownedCard("Lemon", 2).id});
         tapTwin(game, 0);
         tapTwin(game, 1);
     },
     "evolveButton"},
    {API_Quest,
     [](TestGame& game) {
         game.open(ChooseDeckParams::scenePath, ChooseDeckParams{.mode = OperationType::quest});
         sendOut(game, "Almond");
     },
     "attack"},
    {API_Battle,
     [](TestGame& game) {
         game.open(OpponentsParams::scenePath);
         press(game, "Attack Button");
         sendOut(game, "Almond");
     },
     "attack"},
    {API_BuyHeroItem,
     [](TestGame& game) {
         game.open(HeroParams::scenePath);
         game.advance(450);
         game.tapAt(game.get("item3").localToContent({0, 15}));
         press(game, "buyItem");
     },
     "Done Button"},
    {API_TURN_THE_WHEEL, at(HomeParams::scenePath, {}, {"chanceBox"}), "Done Button"},
    {API_AuctionCreate,
     [](TestGame& game) {
         scenes.showOverlay(CardOverlayParams{ownedCard("Lemon", 2)});
         game.advance(600);
         press(game, "sell");
     },
     "Done Button"},
    {API_CreateTribe,
     [](TestGame& game) {
         game.changeAccount([](standin::Call&, standin::Account& own) { own.tribeId = 0; });
         game.load();
         game.open(TribeFinderParams::scenePath);
         press(game, "tab2");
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
    const Belongings before = onTheServer(game);
    game.answer(errand.path, standin::Fault::Lost);
    press(game, errand.button);
    ASSERT_TRUE(game.advanceUntil([&] { return game.isIdle() && !activityIndicator.isShowing(); }, 60'000));
    EXPECT_NE(onTheServer(game), before) << "nothing was asked";
    if (inTheGame() != onTheServer(game)) {
        const bool offersReload = game.shows("Reload");
        press(game, "Done Button");
        if (offersReload)
            ASSERT_TRUE(comesHome(game));
        else
            press(game, errand.button);
    }
    EXPECT_EQ(inTheGame(), onTheServer(game));
}

INSTANTIATE_TEST_SUITE_P(Each, LostReply, testing::ValuesIn(errands), [](const auto& row) {
    std::string name(row.param.path);
    std::erase_if(name, [](char c) { return !std::isalnum(c); });
    return name;
});
