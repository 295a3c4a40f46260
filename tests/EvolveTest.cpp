/*
 * Tests two ways of raising a card to the next level. Evolving joins two equal cards, picked in a
 * list of twins, for gold; HeroEvolving fills a hero with potion, in loads or at once for nectar,
 * until the evolve button takes the place of the potion buttons. Tests open the scene, tap, and
 * read the slots, bar and buttons along with the recorded requests. The hero's open() also writes
 * potion amounts to the server's account and loads them, so changes made to mainPlayer directly
 * must come after it.
 */
#include "Improving.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "features/cards/SelectableCard.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/HomeScenes.h"
#include "model/AchievementManager.h"
#include "server/ErrorCodes.h"
#include "ui/ZNButtonView.h"

namespace {

using standin::Account;
using standin::Call;
using Ids = std::vector<int>;

struct Evolving : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};
    const int weak = ownedCard("Lemon", 2).id;
    const int strong = ownedCard("Lemon", 2, 1).id;

    void open() { game.open(EvolveParams::scenePath, EvolveParams{.evolveCard = weak}); }
    bool canEvolve() const { return game.get<ZNButtonView>("evolveButton").isEnabled(); }

    Ids inSlots() const
    {
        Ids ids;
        for (const char* slot : {"slot1.card", "slot2.card"})
            if (game.shows(slot))
                ids.push_back(game.get<CardView>(slot).cardId());
        return ids;
    }

    bool isTicked(int index, int cardId)
    {
        // The row has to be scrolled into view before its card can be looked up, so index must be
        // that card's row.
        game.get<TableView>("twins").scrollToRow(index);
        return game.get<SelectableCard>(concat("card", cardId)).selected();
    }

    void evolveBoth()
    {
        open();
        // With just two Lemons in the list, rows 0 and 1 are weak and strong.
        tapTwin(game, 0);
        tapTwin(game, 1);
        game.tap("evolveButton");
    }
};

struct HeroEvolving : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};
    // A copy, so that it outlives the reload in open().
    const UserCard hero = ownedCard("Zadovavo", 3);
    const int limit = hero.base().potion_limit;

    void open(int lacking, int stock = 0)
    {
        game.changeAccount([&](Call&, Account& account) {
            // With a limit of 500 and 60 lacking, the hero starts at 440.
            account.heroes.at(hero.baseId).potion = limit - lacking;
            account.potion = stock;
        });
        game.load();
        game.open(HeroEvolveParams::scenePath,
                  HeroEvolveParams{.evolveCard = hero.id, .previousScene = HomeParams::scenePath});
    }

    bool offersPotion() const { return game.canReach("addPotionButton") && game.canReach("fillOutButton"); }
    bool offersEvolution() const { return game.canReach("evolveButton"); }
};

} // namespace

TEST_F(Evolving, AThirdPickDropsTheWeakerAndEitherPlaceUnpicks)
{
    const int middle = giveCard(game, kindOf("Lemon", 2).id, 10);
    open();
    // Row 2 is middle and row 1 strong, yet strong lands in slot1: the stronger of the pair comes
    // first, not the one picked first.
    tapTwin(game, 2);
    EXPECT_FALSE(canEvolve());
    EXPECT_EQ(game.text("newPower") + game.text("cost"), "00");
    tapTwin(game, 1);
    EXPECT_EQ(inSlots(), (Ids{strong, middle}));
    EXPECT_TRUE(canEvolve());

    // The new one stays, although it is the weakest of all.
    tapTwin(game, 0);
    EXPECT_EQ(inSlots(), (Ids{strong, weak}));
    EXPECT_FALSE(isTicked(2, middle));

    // A tap on a filled slot takes back the pick, as a second tap on the row does below.
    game.tap("slot1.card");
    EXPECT_EQ(inSlots(), Ids{weak});
    EXPECT_FALSE(isTicked(1, strong) || canEvolve());
    tapTwin(game, 0);
    EXPECT_EQ(inSlots(), Ids{});
}

TEST_F(Evolving, TheChoiceOutlastsTheHelpAndARefusal)
{
    game.answer(API_EvolveCard, standin::Refusal{ErrorCode::Inconsistency});
    evolveBoth();
    ASSERT_TRUE(showsAlert(game, "Evolve"));
    closeAlert(game);
    readHelp(game);
    ASSERT_EQ(scenes.currentPath(), EvolveParams::scenePath);
    EXPECT_EQ(inSlots(), (Ids{strong, weak}));
    EXPECT_TRUE(isTicked(0, weak) && canEvolve());

    open();
    EXPECT_EQ(inSlots(), Ids{});
}

TEST_F(Evolving, NeedsTheGoldAndThreeOtherCards)
{
    const std::int64_t price = mainPlayer.card(weak)->evolutionCostWithCard({weak, strong});
    const auto evolveWith = [&](int others, std::int64_t gold) {
        // Leaves the pair and the first few others free and sets the rest to work. The pair is
        // tested first, so it uses up none of the count: with 2, the third other card is the first
        // to be marked.
        for (auto& [id, card] : mainPlayer.cards)
            card.cardUsedForBuilding = id != weak && id != strong && others-- <= 0;
        mainPlayer.gold = gold;
        evolveBoth();
        // Counts all requests so far; the last call can expect 1 because the first two sent none.
        return game.requests(API_EvolveCard).size();
    };
    EXPECT_EQ(evolveWith(2, price), 0);
    EXPECT_TRUE(showsAlert(game, "Evolve"));
    EXPECT_EQ(evolveWith(3, price - 1), 0);
    EXPECT_TRUE(showsAlert(game, "Shop"));
    EXPECT_EQ(evolveWith(3, price), 1);
}

TEST_F(Evolving, CountsAndEntersTheCollectionOnceEvenIfThePlayerHasLeft)
{
    const std::int64_t counted = AchievementManager.getAchievementsProgress("numberOfEvolvedCards");
    // Two more Lemons make four, enough for two evolutions: each round of the loop uses up a pair.
    giveCard(game, kindOf("Lemon", 2).id);
    const int spare = giveCard(game, kindOf("Lemon", 2).id);
    for (const int cardId : {weak, spare}) {
        game.open(EvolveParams::scenePath, EvolveParams{.evolveCard = cardId});
        tapTwin(game, 0);
        tapTwin(game, 1);
        game.tap("evolveButton");
        // The player leaves before the answer has been dealt with. It must still update the
        // counter and the collection, but not pull him into the animation.
        game.open(HomeParams::scenePath);
        game.advance(500);
        EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
        EXPECT_EQ(std::ranges::count(mainPlayer.collection, kindOf("Lemon", 3).id), 1);
    }
    EXPECT_EQ(AchievementManager.getAchievementsProgress("numberOfEvolvedCards"), counted + 2);
}

TEST_F(HeroEvolving, ShowsWhatTheNextLevelBringsEvenUnderABoost)
{
    game.changeAccount([](Call& call, Account& account) { account.powerBoost = Boost{23, call.now}; });
    open(0);
    const BaseCard& next = kindOf("Zadovavo", 4);
    EXPECT_EQ(game.text("wisdomGain"), concat('+', next.wisdomAttribute - hero.base().wisdomAttribute));
    const std::string gain = game.text("cardPowerGain");
    const std::int64_t before = mainPlayer.card(hero.id)->power;
    EXPECT_EQ(game.text("cardPower"), Language.amount(before));

    EXPECT_FALSE(offersPotion());
    game.tap("evolveButton");
    ASSERT_TRUE(comesTo(game, "Scenes.HeroEvolveAnimationScene"));
    // Both powers here include the boost, so the gain promised beforehand must as well.
    EXPECT_EQ(gain, "+" + Language.amount(ownedCard("Zadovavo", 4).power - before));
}

TEST_F(HeroEvolving, TheLastLoadTurnsThePotionButtonsIntoEvolve)
{
    open(60, 100);
    game.tap("addPotionButton");
    game.advance(2000);
    EXPECT_EQ(game.text("potionBar"), concat(limit - 10, '/', limit));
    EXPECT_TRUE(offersPotion());
    EXPECT_FALSE(offersEvolution());

    // A server may pour in more than there is room for.
    game.answer(API_Card_AddPotion, Json{{"hero_potion", limit + 40}, {"player_potion", 0}});
    // One load is 50, so the answer set above is limit - 10 + 50, which is 40 over. Until the bar
    // has filled up, the further presses below must neither send a request nor open an alert.
    game.tap("addPotionButton");
    game.advance(300);
    game.tap("addPotionButton");
    game.tap("fillOutButton");
    EXPECT_FALSE(scenes.overlay() || offersEvolution());
    game.advance(1400);
    EXPECT_TRUE(offersEvolution());
    EXPECT_FALSE(game.shows("addPotionButton") || game.shows("fillOutButton"));

    const auto sent = game.requests(API_Card_AddPotion);
    ASSERT_EQ(sent.size(), 2);
    EXPECT_EQ(sent.back()["potion"].integer(), Constants.Potion_Capacity);
}

TEST_F(HeroEvolving, AShortStockLeadsToTheLabAndBackEvenAfterItsHelp)
{
    game.setLevel(15);
    // One short of a load, so the button brings the offer of the lab instead of a request.
    open(100, Constants.Potion_Capacity - 1);
    game.tap("addPotionButton");
    ASSERT_TRUE(showsAlert(game, "Potion"));
    game.tap("Yes");
    game.advance(400);
    ASSERT_TRUE(game.shows("potion bar"));
    readHelp(game);
    ASSERT_TRUE(game.shows("potion bar"));

    game.pressBack();
    ASSERT_EQ(scenes.currentPath(), HeroEvolveParams::scenePath);
    EXPECT_TRUE(game.shows(concat("card", hero.id)) && offersPotion());
    EXPECT_TRUE(game.requests(API_Card_AddPotion).empty());
    // After the detour by the lab, back leads to the cards, although open() had named home.
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), CardsParams::scenePath);
}

TEST_F(HeroEvolving, TheCardAndTheWayBackOutlastTheHelp)
{
    open(100);
    readHelp(game);
    EXPECT_TRUE(game.shows(concat("card", hero.id)) && offersPotion());
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
}

TEST_F(HeroEvolving, NectarFillsItAtTheNamedPriceOrLeavesAllAsItWas)
{
    open(250);
    // 18 is one below the price of 19 for the 250 lacking; the old amount is kept to be put back.
    const std::int64_t nectar = std::exchange(mainPlayer.nectar, 18);
    game.tap("fillOutButton");
    ASSERT_TRUE(showsAlert(game, "Shop"));
    closeAlert(game);

    mainPlayer.nectar = nectar;
    const auto fill = [this] {
        game.tap("fillOutButton");
        ASSERT_TRUE(showsAlert(game, "Instant Filling Out"));
        EXPECT_EQ(game.text("alertText"), Language.localizedString("Instant Filling Out Message", {{"nectar", 19}}));
        closeAlert(game);
    };
    game.answer(API_Card_AddPotion, standin::Refusal{ErrorCode::Inconsistency});
    fill();
    ASSERT_TRUE(showsAlert(game, "Potion"));
    closeAlert(game);
    EXPECT_EQ(game.text("potionBar"), concat(limit - 250, '/', limit));

    fill();
    EXPECT_TRUE(game.advanceUntil([this] { return offersEvolution(); }, 2000));
    // The price is taken once, for the second attempt; the refused one cost nothing.
    EXPECT_EQ(mainPlayer.nectar, nectar - 19);
}

// On the server the hero is full, and then another.
TEST_F(HeroEvolving, ALostAnswerOffersTheReload)
{
    open(250);
    game.answer(API_Card_AddPotion, standin::Fault::Lost);
    game.tap("fillOutButton");
    ASSERT_TRUE(showsAlert(game, "Instant Filling Out"));
    closeAlert(game);
    ASSERT_TRUE(reloadsFrom(game, "Potion"));

    game.open(HeroEvolveParams::scenePath, HeroEvolveParams{.evolveCard = hero.id});
    // The evolve button shows that the server had filled the hero although its answer was lost.
    ASSERT_TRUE(offersEvolution());
    game.answer(API_EvolveCard, standin::Fault::Lost);
    game.tap("evolveButton");
    ASSERT_TRUE(reloadsFrom(game, "Evolve"));
    EXPECT_TRUE(mainPlayer.heroSet.contains(kindOf("Zadovavo", 4).id));
}

TEST_F(HeroEvolving, TheServerRefusesALevelThatThePlayerOwns)
{
    const int elder = giveCard(game, kindOf("Zadovavo", 4).id);
    open(0);
    game.tap("evolveButton");
    ASSERT_TRUE(showsAlert(game, "Evolve"));
    EXPECT_EQ(game.text("alertText"), "You already have this hero at the next level.");

    // Read from the server: the refusal has neither used up the potion nor put a new card in the
    // elder's place.
    const Account account = game.account();
    EXPECT_EQ(account.heroes.at(hero.baseId).potion, limit);
    EXPECT_EQ(account.heroes.at(kindOf("Zadovavo", 4).id).cardId, elder);
}
