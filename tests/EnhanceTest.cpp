#include "Improving.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "features/cards/CardView.h"
#include "features/navigation/CardScenes.h"
#include "model/AchievementManager.h"
#include "model/Settings.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Screen.h"

namespace {

using standin::Account;
using standin::Call;
using Ids = std::vector<int>;

constexpr char animation[] = "Scenes.EnhanceAnimationScene";

struct Enhancing : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};
    const int monster = ownedCard("CherryE", 1).id;
    const int almond = ownedCard("Almond", 1).id;
    const int grape = ownedCard("Grape", 1).id;
    const int spareHero = ownedCard("Xebelus", 5).id;

    void open(int cardId) { game.open(EnhanceParams::scenePath, EnhanceParams{.enhanceCard = cardId}); }
    Ids listed() const { return game.get<CardsTabelView>("cardsTable").sortedCardKeys(); }
    bool canEnhance() const { return game.get<ZNButtonView>("enhanceButton").isEnabled(); }
    std::vector<std::string> figures() const
    {
        return {game.text("cardsUsed"), game.text("powerIncrease"), game.text("cost")};
    }

    // Presses the button, and gives the words of the alert that comes of it. Empty if a request went out instead.
    std::string objectionTo(const char* button)
    {
        // While answers are held back, an alert can't stem from the server, so it is the scene's
        // own. Requests still go out and are recorded. The hold lasts until release(), which is
        // left to the caller.
        game.hold();
        game.tap(button);
        game.advance(300);
        return game.shows("alertText") ? game.text("alertText") : "";
    }

    void cancel()
    {
        game.tap("Other Button");
        game.advance(600);
        game.release();
    }

    static std::string question(const char* kind)
    {
        // The kind is itself a key: its translation is put into the translated question.
        return Language.localizedString("You are about to sacrifice veteran card. Are you sure?",
                                        {{"TypeOfCard", Language[kind]}});
    }
};

} // namespace

TEST_F(Enhancing, ListsTheSpareCardsWeakestFirst)
{
    open(monster);
    const Ids ids = listed();
    for (const auto& [id, card] : mainPlayer.cards) {
        const bool isSpare = id != monster && !card.cardUsedForBuilding && card.baseId != mainPlayer.activeHeroID;
        // The flag compares as 1 or 0, so a card that is listed twice fails as well.
        EXPECT_EQ(std::ranges::count(ids, id), isSpare) << card.base().name;
    }
    // Equal powers are ordered by id: two cards of power 5 with ids 9 and 12 must come in that
    // order.
    EXPECT_TRUE(std::ranges::is_sorted(ids, {}, [](int id) { return std::pair(mainPlayer.card(id)->power, id); }));

    const auto starsOf = [this](int cardId) {
        int stars = 0;
        game.get<Group>(sacrificeRow(game, cardId)).forEachDescendant([&](auto& part) { stars += part.id == "star"; });
        return stars;
    };
    EXPECT_EQ(starsOf(ownedCard("Watermelon", 7).id), 7);
    EXPECT_EQ(starsOf(spareHero), 0);
}

TEST_F(Enhancing, MarksOutlastScrollingAndScrollingMarksNothing)
{
    open(monster);
    EXPECT_FALSE(canEnhance());
    tapSacrifice(game, almond);
    EXPECT_TRUE(canEnhance());

    // The drag must not count as a tap on a row. It carries the almond's row out of view, so no
    // mark is shown while the count stays at 1.
    game.drag({80, 280}, {80, 60});
    game.advance(2000);
    EXPECT_FALSE(game.shows("selectedView"));
    EXPECT_EQ(game.text("cardsUsed"), "1");

    // Called for its effect of bringing the row back into view.
    sacrificeRow(game, almond);
    EXPECT_TRUE(game.shows("selectedView"));
    tapSacrifice(game, almond);
    EXPECT_FALSE(game.shows("selectedView"));
    EXPECT_FALSE(canEnhance());
    EXPECT_EQ(figures(), (std::vector<std::string>{"0", "0", "0"}));
}

TEST_F(Enhancing, ATableThatIsNotSelectableOnlyReportsTaps)
{
    Ids pressed;
    stage.sceneLayer
        .add<CardsTabelView>(stage.centre(), {.height = 200,
                                              .selectable = false,
                                              .didSelectedRow = [](int) { ADD_FAILURE(); },
                                              .didPressRowWithCardId = [&](int id) { pressed.push_back(id); }})
        .reloadTabelWithNewContent({grape, almond});
    // The grape was passed first but is the stronger, so sorting puts it second, in row1.
    game.tap("list.row1");
    EXPECT_EQ(pressed, Ids{grape});
    EXPECT_FALSE(game.shows("selectedView"));
}

TEST_F(Enhancing, TheLimitMayBeReachedButNotPassedWhateverTheBoost)
{
    const int target = ownedCard("Apple", 4).id;
    game.changeAccount([&](Call& call, Account& account) {
        account.powerBoost = Boost{.id = 23, .creationTime = call.now};
        // Leaves room for exactly the grape: with a limit of 1000 and a gain of 40 the card gets
        // 960, and 960 + 40 is still allowed. The gain is worked out before the load, so without
        // the boost.
        account.card(target)->power =
            kindOf("Apple", 4).powerLimit - mainPlayer.card(target)->enhancementPowerWithCards({grape});
    });
    game.load();
    open(target);

    // The grape alone reaches the limit; the almond on top passes it and blocks the button until
    // it is unmarked.
    tapSacrifice(game, grape);
    tapSacrifice(game, almond);
    EXPECT_TRUE(game.shows("maxPowerReached"));
    EXPECT_FALSE(canEnhance());

    tapSacrifice(game, almond);
    EXPECT_FALSE(game.shows("maxPowerReached"));
    game.tap("enhanceButton");
    ASSERT_TRUE(comesTo(game, animation));
    EXPECT_EQ(game.account().card(target)->power, kindOf("Apple", 4).powerLimit);
}

TEST_F(Enhancing, AsksBeforeAValuableCardIsGivenUp)
{
    // Pairs lie on both sides of a threshold: a Dragon is asked about as a crystal at 7 but not at
    // 6, a monster at 5 but not at 4. Below it the question falls back to the hero that is marked
    // too.
    const std::pair<int, const char*> cases[] = {
        {kindOf("Dragon", 7).id, "Sacrificed Crystal"},  {414, "Sacrificed Crystal"}, {kindOf("Dragon", 6).id, "Hero"},
        {kindOf("OrangeE", 5).id, "Sacrificed Monster"}, {344, "Sacrificed Monster"}, {kindOf("CherryE", 4).id, "Hero"},
    };
    game.changeAccount([](Call&, Account& account) { account.gold = 100'000'000'000; });
    const int target = giveCard(game, kindOf("Dragon", 8).id);
    for (const auto& [baseId, kind] : cases) {
        // The extra cancels the kind's own power: for 300 it is -299, which leaves a card of power
        // 1.
        const int id = giveCard(game, baseId, 1 - Card.baseCardWithId(baseId)->power);
        open(target);
        // A hero is named only if nothing else is.
        tapSacrifice(game, spareHero);
        tapSacrifice(game, id);
        ASSERT_EQ(objectionTo("enhanceButton"), question(kind)) << baseId;
        cancel();
    }
    EXPECT_TRUE(game.requests(API_EnhanceCard).empty());
}

TEST_F(Enhancing, AfterAFailureItAsksFromThePresentChoiceAndHasFreedNoItems)
{
    const int heroKind = mainPlayer.card(spareHero)->baseId;
    ASSERT_EQ(mainPlayer.heroItems.at(1).assignedHeroID, heroKind);
    open(monster);
    tapSacrifice(game, spareHero);
    tapSacrifice(game, almond);
    game.answer(API_EnhanceCard, standin::Refusal{ErrorCode::Inconsistency});
    ASSERT_EQ(objectionTo("enhanceButton"), question("Hero"));
    // The answers are let go before the question is confirmed, so that the refusal arrives and
    // brings the next alert.
    game.release();
    closeAlert(game);
    ASSERT_TRUE(showsAlert(game, "Card Enhance"));
    closeAlert(game);
    EXPECT_EQ(mainPlayer.heroItems.at(1).assignedHeroID, heroKind);

    ASSERT_EQ(objectionTo("enhanceButton"), question("Hero"));
    cancel();
    tapSacrifice(game, spareHero);
    EXPECT_EQ(objectionTo("enhanceButton"), "");
    EXPECT_EQ(game.requests(API_EnhanceCard).back()["sacrifices"].text(), concat('[', almond, ']'));
}

TEST_F(Enhancing, ALostAnswerOffersTheReload)
{
    open(monster);
    tapSacrifice(game, almond);
    game.answer(API_EnhanceCard, standin::Fault::Lost);
    game.tap("enhanceButton");
    ASSERT_TRUE(showsAlert(game, "Card Enhance"));
    EXPECT_FALSE(activityIndicator.isShowing());
    game.tap("Reload");
    ASSERT_TRUE(comesHome(game));
    // The request was carried out although its answer was lost, so after the reload the almond is
    // gone.
    EXPECT_FALSE(mainPlayer.card(almond));
}

TEST_F(Enhancing, ADeckOfFruitsMustRemainButAHeroMayGo)
{
    // Of four fruits, giving up the almond would leave three, too few for a deck; the hero doesn't
    // count as one.
    keepFruits(game, 4);
    open(ownedCard("Xakhmi", 8).id);
    tapSacrifice(game, almond);
    EXPECT_EQ(objectionTo("enhanceButton"),
              Language["You've selected too many cards and you won't be able to go to battles and quests!"]);
    closeAlert(game);

    tapSacrifice(game, almond);
    tapSacrifice(game, spareHero);
    EXPECT_EQ(objectionTo("enhanceButton"), question("Hero"));
}

TEST_F(Enhancing, NothingIsSentWithoutTheMoney)
{
    mainPlayer.gold = mainPlayer.nectar = 1;
    open(monster);
    // A marked hero brings a question elsewhere; here the shortage of money is told first.
    tapSacrifice(game, spareHero);
    for (const auto& [button, offer] : {std::pair{"enhanceButton", "Get Gold"}, {"nectarButton", "Get Nectar"}}) {
        objectionTo(button);
        EXPECT_TRUE(game.shows(Language[offer]));
        closeAlert(game);
    }
    EXPECT_TRUE(game.requests(API_EnhanceCard).empty() && game.requests(API_EnhanceCardWithNectar).empty());
}

TEST_F(Enhancing, NectarIsForMonstersAndHeroesThatAreStrongEnough)
{
    for (const auto& [cardId, isOffered] :
         {std::pair{monster, true}, {grape, false}, {spareHero, true}, {ownedCard("Dragon", 1).id, false}}) {
        open(cardId);
        EXPECT_EQ(game.shows("nectarButton"), isOffered) << cardId;
    }
    Constants.Card_EnhanceWithNectarModifier = 0.99;
    open(monster);
    EXPECT_FALSE(game.shows("nectarButton"));
}

TEST_F(Enhancing, NectarRaisesTheCardToItsLimitWhileThePlayerWaits)
{
    // A copy, since the card in mainPlayer changes when the answer comes.
    const UserCard before = *mainPlayer.card(spareHero);
    const std::int64_t left = mainPlayer.nectar - before.getEnhancementCostWithNectar();
    const std::int64_t counted = AchievementManager.getAchievementsProgress("numberOfEnhancedCards");
    open(spareHero);
    tapSacrifice(game, almond);
    EXPECT_NE(objectionTo("nectarButton").find(Language.amount(mainPlayer.nectar - left)), std::string::npos);
    closeAlert(game);
    EXPECT_TRUE(activityIndicator.isShowing());

    game.release();
    ASSERT_TRUE(comesTo(game, animation));
    EXPECT_FALSE(activityIndicator.isShowing() || game.shows("sacrifice"));
    // The animation starts from the old power, while mainPlayer already holds the new one.
    EXPECT_EQ(game.get<CardView>("enhancedCard").power->value(), before.power);
    EXPECT_EQ(mainPlayer.card(spareHero)->power, before.base().powerLimit);
    EXPECT_EQ(mainPlayer.nectar, left);
    EXPECT_EQ(AchievementManager.getAchievementsProgress("numberOfEnhancedCards"), counted + 1);
}

TEST_F(Enhancing, HelpAndChatLeaveAllAsItWasButANewVisitDoesNot)
{
    game.open(EnhanceParams::scenePath, EnhanceParams{.enhanceCard = monster, .previousScene = HomeParams::scenePath});
    tapSacrifice(game, spareHero);
    const auto before = figures();
    for (const char* button : {"help", "chatButton"}) {
        game.tap(button);
        game.advance(600);
        ASSERT_NE(scenes.currentPath(), EnhanceParams::scenePath);
        game.tap("back");
        ASSERT_TRUE(comesTo(game, EnhanceParams::scenePath));
        EXPECT_EQ(figures(), before);
        EXPECT_TRUE(game.shows("selectedView") && game.shows("nectarButton") && canEnhance());
    }
    // The detours must not replace the previous scene given on opening: back leads home, and not
    // to the cards, where the visit without one ends below.
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);

    open(monster);
    EXPECT_EQ(game.text("cardsUsed"), "0");
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), CardsParams::scenePath);
}

TEST_F(Enhancing, AChoiceIsDroppedIfTheCardsHaveChangedMeanwhile)
{
    open(monster);
    tapSacrifice(game, almond);
    game.tap("help");
    mainPlayer.cards.erase(almond);
    // Opened without parameters, as on a return, the scene would take up its old choice; the
    // missing almond makes it drop that.
    game.open(EnhanceParams::scenePath);
    EXPECT_EQ(listed().front(), grape);
    EXPECT_FALSE(canEnhance() || game.shows("selectedView"));
}

TEST_F(Enhancing, TheTutorialPointsTheWayAndLeavesNoWayOut)
{
    game.open(EnhanceParams::scenePath, EnhanceParams{.enhanceCard = monster, .isTutorial = true});
    game.pressBack();
    ASSERT_EQ(scenes.currentPath(), EnhanceParams::scenePath);
    EXPECT_FALSE(game.shows("back") || game.shows("help") || game.shows("chatButton"));

    const auto pointsAt = [this](const char* name) {
        game.advance(50);
        return game.shows("pointer") && game.get(name).contentBounds().contains(game.get("pointer").localToContent());
    };
    Screen::current()->startTutorialSequence("showcaseEnhance");
    EXPECT_TRUE(pointsAt("list.row0"));
    // The grape is not in the row pointed at, as the almond sorts before it; marking it moves the
    // tutorial on all the same.
    tapSacrifice(game, grape);
    EXPECT_TRUE(pointsAt("enhanceButton"));
    game.tap("enhanceButton");
    EXPECT_FALSE(game.shows("pointer"));
    EXPECT_EQ(settings[Setting::activeTutorialState].text(), "goBackHome");
}
