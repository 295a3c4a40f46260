#include "core/CommonScenes.h"
#include "core/Endpoints.h"
#include "data/TutorialData.h"
#include "features/battle/BattleOutComeView2.h"
#include "features/cards/CardView.h"
#include "features/shop/PackScenes.h"
#include "features/tutorial/TutorialHosts.h"
#include "server/Account.h"
#include "tests/Launch.h"

// What the tutorial does on the outcome of a fight.

namespace {

// The tutorial sends the player from an outcome to his first hero.
class FirstHero : public testing::Test {
protected:
    static constexpr int heroesTime = 2200;

    void begin()
    {
        tutorialHosts.perform(*BattleOutComeView2::reopen({}), {.key = "performHeroPurchaseStep"}, [this] {
            EXPECT_FALSE(mainPlayer.heroSet.empty());
            ++completions;
        });
        game.advance(heroesTime);
    }

    std::string buttonOf(int index) const
    {
        std::vector<std::string> heroes;
        scenes.current()->forEachDescendant([&heroes](DisplayObject& object) {
            if (dynamic_cast<CardView*>(&object))
                heroes.push_back(object.id);
        });
        return heroes.at(index) + ".choose";
    }

    TestGame game{{.scene = HomeParams::scenePath, .player = TestGame::Who::Fresh}};
    int completions = 0;
};

TEST_F(FirstHero, IsBoughtOnceHoweverOftenThePlayerTapsAndLeavesHimNowhereWithoutAWayOut)
{
    begin();
    game.hold();
    game.tap(buttonOf(0));
    game.tap(buttonOf(0));
    game.tap(buttonOf(1));
    EXPECT_EQ(completions, 0);
    game.release();
    game.advance(300);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(game.account().heroes.size(), 1u);
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);

    begin();
    EXPECT_EQ(completions, 2);
    EXPECT_EQ(game.requests(API_BuyCardPack).size(), 2u);
}

TEST_F(FirstHero, ARefusalLetsHimChooseAgain)
{
    begin();
    game.answer(API_BuyCardPack, standin::Refusal{ErrorCode::HeroNotFound});
    game.tap(buttonOf(0));
    ASSERT_TRUE(showsAlert(game, "Error"));
    EXPECT_TRUE(game.shows("Reload"));
    closeAlert(game);
    EXPECT_EQ(completions, 0);
    game.tap(buttonOf(1));
    game.advance(300);
    EXPECT_EQ(completions, 1);
}

TEST_F(FirstHero, ALostReplyIsClearedUpByTheReload)
{
    begin();
    game.answer(API_BuyCardPack, standin::Fault::Lost);
    game.tap(buttonOf(0));
    ASSERT_TRUE(showsAlert(game, "Error"));
    game.tap("Reload");
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.heroSet.size(), 1u);
    begin();
    EXPECT_EQ(completions, 1);
}

TEST_F(FirstHero, WhoeverGetsNoOfferReloadsAndNothingElseCanBePressedMeanwhile)
{
    game.hold();
    game.answer(API_BuyCardPack, standin::Fault::Garbage);
    begin();
    EXPECT_FALSE(game.canReach("homeButton"));
    game.release();
    ASSERT_TRUE(showsAlert(game, "Select Hero"));
    game.tap("Reload");
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(completions, 0);
}

} // namespace
