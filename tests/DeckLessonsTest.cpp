/*
 * Plays the deck scene's lessons as a player would, by pressing whatever the finger points at. The
 * fixture prepares the account on the server, opens the deck with a lesson's name, and then
 * performs tutorial steps one at a time, each ending through a shared flag. During a lesson the
 * scene shows lent gold and cards that only seem to rest, so the tests keep comparing the screen
 * and the global player with the server's account. They also give lessons up, cut the connection,
 * or leave no card to send, and check that the player is never stuck.
 */
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "features/battle/DeckPicker.h"
#include "features/battle/FightScenes.h"
#include "features/tutorial/TutorialManager2.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"

namespace {

struct DeckLessons : testing::Test {
    TestGame game{{.player = TestGame::Who::Fresh}};
    // Set by the step that `teach` started and read by `follow`. One flag serves them all, so a
    // step must end before the next is taught.
    bool isDone = false;

    // At level 1, with a hero and a thousand gold, and in this group.
    void begin(const Json& group = {{"retouched_tutorial", true}, {"hero_tutorial_at_first", true}})
    {
        // This changes the account on the server, and it sets the gold rather than adding to it,
        // so a repeated call starts from a thousand again.
        game.changeAccount([](standin::Call& call, standin::Account& account) {
            account.giveCard(call, kindOf("Xakhmi", 1));
            account.gold = 1000;
        });
        game.setLevel(1);
        game.setSwitches(group);
    }

    void open(const std::string& lesson)
    {
        game.open(ChooseDeckParams::scenePath, ChooseDeckParams{.mode = OperationType::quest, .tutorial = lesson});
        game.advance(500);
    }

    void teach(const std::string& key)
    {
        // Cleared before the step starts, since a step may report its end at once.
        isDone = false;
        EXPECT_TRUE(tutorialHosts.perform(*scenes.current(), {.key = key}, [this] { isDone = true; })) << key;
    }

    // Presses whatever the finger points at, until the step is done.
    bool follow()
    {
        // The flag is asked first, so a finger still in sight after the end isn't pressed again. A
        // step that shows no finger is simply waited for. The result is false if the step doesn't
        // end in the time allowed.
        return game.advanceUntil([this] {
            if (!isDone && game.shows("pointer"))
                game.tapAt(game.get("pointer").localToContent());
            return isDone;
        });
    }

    DeckPicker& picker() const { return game.get<DeckPicker>("cardPicker"); }

    // A new list of ids without the heroes, sorted by power. It is a copy, so callers may remove
    // cards while they go through it.
    static std::vector<int> fighters()
    {
        std::vector<int> ids = CardUtils::sortCardsWithPower(mainPlayer.cards);
        std::erase_if(ids, [](int id) { return mainPlayer.card(id)->isPlayersHero(); });
        return ids;
    }
    static int heroCard()
    {
        // Gives the first hero found, or 0 for none.
        for (const auto& [id, card] : mainPlayer.cards)
            if (card.isPlayersHero())
                return id;
        return 0;
    }
    // Counts fighters only, so a hero who rests after a fight doesn't disturb the comparisons.
    static int restingCards()
    {
        return int(std::ranges::count_if(fighters(), [](int id) { return mainPlayer.card(id)->isUnavailable(); }));
    }
};

// A hero rests for hours after each fight.
TEST_F(DeckLessons, WhoFollowsTheFingerFightsAllThreeQuestsInEachGroup)
{
    // The switches that are on, and the one quest that the hero must be sent to with them.
    const struct {
        std::vector<std::string> group;
        std::string heroFightsIn;
    } cases[] = {{{"retouched_tutorial", "better_quest_tutorial", "hero_tutorial_at_first"}, "third quest"},
                 {{"hero_tutorial_at_first"}, "third quest"},
                 {{"hero_tutorial_at_first_and_selected"}, "first quest"},
                 {{"retouched_tutorial", "hero_tutorial_at_first_and_selected_and_animated"}, "first quest"},
                 {{"better_quest_tutorial", "hero_tutorial_at_second_quest"}, "third quest"}};
    // The steps in the order they are taught. Each begins from the state that the one before left,
    // such as a card already chosen.
    const std::pair<std::string, std::vector<std::string>> lessons[] = {
        {"first quest",
         {"animateCardPower", "showOpponentPower", "pointAtFirstCard", "cardSelectCallback", "hideIt",
          "showAttackButton"}},
        {"second quest", {"pointAtCooldown", "cardSelectCallback", "pointAtAttackButton"}},
        {"third quest", {"pointAtHeroCard", "cardSelectCallback", "pointAtAttackButton"}}};
    for (const auto& [group, heroFightsIn] : cases) {
        // Names the switches of all the groups and turns off those that aren't in this one. In the
        // second round `better_quest_tutorial` is thus sent as false instead of staying on from
        // the first.
        Json switches;
        for (const auto& other : cases)
            for (const std::string& name : other.group)
                switches.set(name, std::ranges::count(group, name) > 0);
        SCOPED_TRACE(switches.dump());
        // More than a day, so the hero sent in the round before is ready again.
        game.skip(100'000);
        begin(switches);
        for (const auto& [lesson, keys] : lessons) {
            SCOPED_TRACE(lesson);
            if (lesson == "third quest")
                game.setLevel(2);
            // Read before the scene opens, because gold lent by the lesson must not end up in the
            // player's own.
            const std::int64_t gold = mainPlayer.gold;
            open(lesson);
            // At first there is no way out of the lesson and no way to attack; the steps have to
            // bring the button.
            EXPECT_FALSE(game.shows("back") || game.shows("comboButton") || game.shows("attack"));
            for (const std::string& key : keys) {
                teach(key);
                EXPECT_TRUE(follow()) << key;
            }
            EXPECT_EQ(mainPlayer.gold, gold);
            ASSERT_TRUE(game.advanceUntil([] { return scenes.currentPath() == BattleAnimationParams::scenePath; }));
            // An empty value means that the request named no hero, which is as much expected as
            // the right id in the right quest.
            const Json hero = game.requests(API_Quest).back()["hero_id"];
            EXPECT_EQ(hero, lesson == heroFightsIn ? Json(heroCard()) : Json());
        }
    }
}

// Each time the lesson ends with cards to send, with the gold that the server knows of, and with nobody put to sleep.
TEST_F(DeckLessons, WakingCardsEndsWellWhateverTheServerSays)
{
    // What the server holds: its gold, whether the cards rest there too, and whether the request
    // to wake one fails. In the first case the rest exists only in the lesson.
    const struct {
        const char* what;
        std::int64_t gold;
        bool allTrulyRest;
        bool isCutOff;
    } cases[] = {{"made up", 0, false, false},
                 {"paid", 1000, true, false},
                 {"too dear", 0, true, false},
                 {"a bad line", 1000, false, true}};
    for (const auto& [what, gold, allTrulyRest, isCutOff] : cases) {
        SCOPED_TRACE(what);
        begin();
        game.changeAccount([&](standin::Call& call, standin::Account& account) {
            account.gold = gold;
            // A card used just now rests; one last used at 0 has long been ready.
            for (auto& [id, card] : account.cards)
                card.lastUsedAt = allTrulyRest ? call.now : 0;
        });
        // The account was changed on the server only, and the game learns of it here.
        game.load();
        open("second quest");
        // Set after the scene has opened, so that only the waking fails and not the way into the
        // lesson.
        if (isCutOff)
            game.answer(API_CooloffCard, standin::Fault::NoConnection);
        teach("pointAtCooldown");
        game.advanceUntil([&] {
            // A dialog comes before the finger, since it lies above the scene and the step can't
            // go on until it is closed.
            if (game.shows("Done Button") && game.canReach("Done Button"))
                game.tap("Done Button");
            else if (!isDone && game.shows("pointer"))
                game.tapAt(game.get("pointer").localToContent());
            return isDone;
        });
        EXPECT_TRUE(isDone);
        EXPECT_EQ(mainPlayer.gold, game.account().gold);
        // Gold goes down only where the server had a resting card to wake and the player could
        // pay. With no gold the left side is 0 < 0, which is false.
        EXPECT_EQ(mainPlayer.gold < gold, allTrulyRest && gold > 0);

        // Leaving the deck must end the pretended rest. What still rests afterwards is what rests
        // on the server.
        scenes.gotoScene("Scenes.Cards");
        EXPECT_EQ(restingCards() > 0, allTrulyRest);
    }
}

TEST_F(DeckLessons, NoCardFallsAsleepOnceTwoHaveBeenWoken)
{
    begin();
    // So many that some cards have no place on screen until the list is scrolled.
    constexpr int moreThanAreInSight = 12;
    game.changeAccount([](standin::Call& call, standin::Account& account) {
        for (int count = 0; count < moreThanAreInSight; ++count)
            account.giveCard(call, kindOf("Apple", 1));
    });
    game.load();
    open("second quest");
    teach("pointAtCooldown");
    EXPECT_TRUE(follow());
    const int resting = restingCards();
    // Brings each card into sight in turn. A card that appears late must not be put to sleep to
    // make up for those already woken.
    for (const int id : fighters())
        scrollToCard(*picker().list, id);
    EXPECT_EQ(restingCards(), resting);
}

TEST_F(DeckLessons, ACoolOffTakesItsPriceFromTheLentGoldOnly)
{
    begin();
    open("second quest");
    // Raises the real gold to 1,700 during the lesson. The display must stay at the lent 1,016,
    // which shows that the two are kept apart.
    mainPlayer.gold += 700;
    game.advance(50);
    EXPECT_EQ(game.text("currency"), "1,016");
    teach("pointAtCooldown");
    ASSERT_TRUE(game.advanceUntil([this] { return game.shows("pointer"); }));
    // Which card the finger will pick isn't known yet, so the price of each resting card is noted
    // before the press. Afterwards those still resting are struck out, and the one left is the
    // card that was woken.
    std::map<int, std::int64_t> prices;
    for (const int id : fighters())
        if (mainPlayer.card(id)->isUnavailable())
            prices[id] = mainPlayer.card(id)->cooldownCost();
    game.tapAt(game.get("pointer").localToContent());
    game.advance(1000);
    std::erase_if(prices, [](const auto& price) { return mainPlayer.card(price.first)->isUnavailable(); });
    // Stops the test here if not exactly one card woke, since the lines below use the first entry.
    ASSERT_EQ(prices.size(), 1);
    EXPECT_EQ(game.text("currency"), Language.amount(1016 - prices.begin()->second));
    EXPECT_EQ(mainPlayer.gold, 1700);

    // The button spins on while the coins fly.
    const SelectableCard& woken = *picker().list->view(prices.begin()->first);
    EXPECT_TRUE(woken.cooldownGroup);
    game.advance(1000);
    EXPECT_FALSE(woken.cooldownGroup);
}

TEST_F(DeckLessons, ThePlayerIsNeverHeldWithoutACardToSend)
{
    begin();
    // Leaves `count` fighters and the hero, hence the one added to `count`. The rest applies to
    // the hero too, so with `areResting` there is nobody left to send.
    const auto keepCards = [&](std::size_t count, bool areResting) {
        game.changeAccount([&](standin::Call& call, standin::Account& account) {
            for (const int id : fighters())
                if (account.cards.size() > count + 1)
                    account.removeCard(id);
            for (auto& [id, card] : account.cards)
                card.lastUsedAt = areResting ? call.now : 0;
        });
        game.load();
    };
    keepCards(1, false);
    for (const char* lesson : {"first quest", "third quest"}) {
        open(lesson);
        teach("cardSelectCallback");
        // The step must wait for a choice first; then a single card has to satisfy it.
        EXPECT_FALSE(isDone);
        EXPECT_TRUE(follow()) << "one card is enough for whoever has no more";
    }

    keepCards(1, true);
    for (const char* lesson : {"first quest", "third quest", "battle"}) {
        open(lesson);
        // With no card ready the lesson must not take hold: the ways out and the attack button are
        // there at once.
        EXPECT_TRUE(game.canReach("back") && game.canReach("attack")) << lesson;
    }
}

TEST_F(DeckLessons, AVisitWithoutALessonAndALessonGivenUpLeaveNothingBehind)
{
    begin();
    // The real 1,000 on display shows that the lent gold is gone, and no resting cards that the
    // pretended sleep is over too.
    const auto isOrdinary = [this] {
        return game.canReach("back") && game.canReach("attack") && game.shows("pickerTitle") &&
               !game.shows("pointer") && restingCards() == 0 && game.shows("1,000") && !scenes.current()->holdsPlayer();
    };
    for (const char* lesson : {"first quest", "second quest", "third quest", "battle"}) {
        SCOPED_TRACE(lesson);
        open(lesson);
        EXPECT_TRUE(scenes.current()->holdsPlayer());
        // `lesson` is a bare character pointer, so one side is made a string to compare the text
        // and not the addresses.
        teach(lesson == std::string("second quest") ? "pointAtCooldown" : "pointAtFirstCard");
        // The first way to give up: the lesson is broken off while its scene stays open. The
        // second, below, leaves the scene in the middle and returns without a lesson.
        TutorialManager2.resetTutorialState();
        game.advance(500);
        EXPECT_TRUE(isOrdinary());

        open(lesson);
        scenes.gotoScene("Scenes.Cards");
        game.open(ChooseDeckParams::scenePath);
        game.advance(500);
        EXPECT_TRUE(isOrdinary());
    }
}

TEST_F(DeckLessons, AHeroWhoIsNotReadyYetSaysWhenAndInterruptsNoMentor)
{
    begin();
    open("first quest");
    // Taps the hero's card and tells whether his dialog comes within a second.
    const auto heroAnswers = [this] {
        game.tap(scrollToCard(*picker().list, heroCard())->id);
        return game.advanceUntil([this] { return game.shows("Hero Dialog"); }, 1000);
    };
    // While no step is asking for a card the hero stays silent; during the step that does, the
    // same tap is answered.
    EXPECT_FALSE(heroAnswers());
    teach("cardSelectCallback");
    EXPECT_TRUE(heroAnswers());
    teach("hideIt");
    EXPECT_TRUE(game.advanceUntil([this] { return !game.shows("Hero Dialog"); }, 2000));
    // The taps must not have put him into the deck.
    EXPECT_EQ(picker().hero(), 0);
}

TEST_F(DeckLessons, TheBoardNeverCallsAWeakerDeckTheStrongerOne)
{
    begin({{"better_quest_tutorial", true}});
    // One language reads from left to right, the other from right to left, so the two powers may
    // change sides.
    for (const char* language : {"en", "fa"})
        for (const bool isStronger : {true, false}) {
            Language.setLanguagePrefrence(language);
            open("first quest");
            // A quest of power 1 is weaker than the deck and one of 100,000 stronger, whatever
            // card gets chosen.
            picker().setQuest({.realPower = isStronger ? 1 : 100'000}, false);
            for (const char* key : {"pointAtFirstCard", "showAttackButton"}) {
                teach(key);
                EXPECT_TRUE(follow());
            }
            game.advance(1000);
            // The side is read from the screen instead of being assumed from the language.
            const bool oursIsLeft = game.get("ourPower").contentBounds().x < game.get("theirPower").contentBounds().x;
            // The sign opens towards the stronger side. If ours is the stronger and stands left,
            // both values are true and `>` is right; if ours is the weaker and stands right, both
            // are false and it is `>` again. The mixed cases need `<`.
            EXPECT_EQ(game.text("sign"), isStronger == oursIsLeft ? ">" : "<");
            // The deck must be gone before the clock is moved and the account loaded for the next
            // round, which again needs rested cards.
            game.advanceUntil([] { return scenes.currentPath() != ChooseDeckParams::scenePath; });
            game.skip(100'000);
            game.load();
        }
}

} // namespace
