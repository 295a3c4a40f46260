// A server whose numbers are absurd. The fields of all its replies are dealt into groups; each run gives one group an
// extreme value and plays the game, and the sanitizers watch. One absurd field can hide another, so now and then deal
// them into more groups:
//
//     GROVANTA_GROUPS=40 build/sanitize/grovanta-tests --gtest_filter='*Extremes*'
#include "app/Scenes.h"
#include "base/Bounds.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "features/adverts/AdController.h"
#include "features/auction/AuctionEndpoints.h"
#include "features/auction/AuctionItem.h"
#include "features/battle/FightScenes.h"
#include "features/heroes/HeroSaver.h"
#include "features/home/HomeCalls.h"
#include "features/navigation/HomeScenes.h"
#include "features/navigation/ProfileScenes.h"
#include "features/navigation/RankingScenes.h"
#include "features/navigation/TribeScenes.h"
#include "features/rankings/MyketGameHub.h"
#include "features/rankings/Rank.h"
#include "features/rewards/RewardCalls.h"
#include "features/shop/ShopItem.h"
#include "features/tribe/TribeCalls.h"
#include "model/AchievementManager.h"
#include "platform/DrawList.h"
#include "server/Auction.h"
#include "server/Battles.h"
#include "tests/Fighting.h"
#include "tests/ScriptedPlayer.h"
#include "ui/ShopParams.h"

namespace {

// One value to put into the replies, with the word that stands for it in the test's name.
struct Extreme {
    const char* name;
    // A double, because 1e300 fits no integer type and the client has to cope with exactly that.
    double value;
};

// An int beyond its bounds is mostly passed over, so the bounds themselves go furthest.
constexpr Extreme extremes[] = {{"lowest", -1e300},
                                {"highest", 1e300},
                                {"lowestInt", Bounds::smallestInt},
                                {"highestInt", Bounds::largestInt},
                                {"zero", 0}};

// One run of the test: the numbers whose field falls into this group take the extreme value, and
// the rest stay as the server sent them. Groups count from 0 to groupCount - 1.
struct Absurdity {
    Extreme extreme;
    int group;
    int groupCount;
};

std::vector<Absurdity> absurdities()
{
    // getenv gives null for an unset variable, so an empty text is passed on in its place.
    const int groupCount = Json(std::getenv("GROVANTA_GROUPS") ? std::getenv("GROVANTA_GROUPS") : "").integer(4);
    std::vector<Absurdity> all;
    // Each extreme meets each group once: with 4 groups the five extremes make 20 runs, with 40
    // groups 200.
    for (const Extreme& extreme : extremes)
        for (int group = 0; group < groupCount; ++group)
            all.push_back({extreme, group, groupCount});
    return all;
}

// GoogleTest finds this by the argument's namespace, and PrintToStringParamName turns its output
// into the test's name, such as lowest_0. A test's name must be unique and may hold only letters,
// digits and underscores, which is why the group is there and the value is not.
void PrintTo(const Absurdity& absurdity, std::ostream* out)
{
    *out << absurdity.extreme.name << '_' << absurdity.group;
}

// What the client reads and the stand-in server never sends, by path.
constexpr char furtherFields[] = R"({
    "player/load": {
        "bonus_remaining_time": 900, "league_remaining_time": 900, "new_messages": 2, "prev_league_id": 3,
        "xpboost_id": 21, "xpboost_created_at": NOW, "pwboost_id": 24, "pwboost_created_at": NOW,
        "is_mine_building_limited": true, "better_mine_building_status": true,
        "gold_collection_allowed_at": NOW, "gold_collection_extraction": 40,
        "bundles": [{"id": 1, "show_on_home": true, "end_date": LATER, "gold_amount": 40, "discount_ratio": 0.5}],
        "progress_bundle": {"start_time": NOW, "finish_time": LATER, "step": 1, "data": [{"gold_amount": 40}]},
        "sale_info": [[NOW, LATER, 30]], "daily_reward": {"day_index": 3, "base_gold": 100, "next_reward_at": LATER}},
    "cards/collectgold": {"gold_collection_allowed_at": LATER, "gold_collection_extraction": 100},
    "battle/quest": {
        "score_added": 5, "league_bonus": 5, "weekly_score": 5, "league_id": 3, "league_rank": 5, "tribe_rank": 5,
        "won_battle_num": 10, "lost_battle_num": 5, "potion_price": 5, "nectar_price": 5, "def_bonus_power": 5}})";

class Extremes : public testing::TestWithParam<Absurdity> {
protected:
    // Tampering is switched on last, so the level and the account are settled before any reply is
    // spoiled.
    Extremes()
    {
        game.setLevel(Constants.UnlockLevel_Potions);
        // A copy, which doesn't follow later changes in the server's database. Where the present
        // state counts, as for the counter in fightWith, the database is asked again.
        account = game.account();
        game.server().tuning().isNeedToUpdateCards = true;
        // NOW and LATER are no JSON, so the text can be parsed only after both are replaced. They
        // are in capitals because field names are not, and so no name is hit by accident.
        const std::string timed = replaceAll(furtherFields, "NOW", toText(TestWorld::beginning));
        const Json further = Json::parse(replaceAll(timed, "LATER", toText(TestWorld::beginning + 3600))).value();
        // The further fields are merged in first and the whole is spoiled afterwards, so they get
        // their turn at being absurd too. The lambda keeps its own copy of them, since it outlives
        // the constructor.
        game.transport().tamper = [further](const std::string& path, Json& data) {
            for (const auto& [name, value] : further[path].members())
                data.set(name, value);
            data = madeAbsurd(data, path);
        };
    }

    // Every other record of a list stays sound, or a spoiled id would leave nothing to play with.
    static Json madeAbsurd(const Json& value, const std::string& field)
    {
        const auto& [extreme, group, groupCount] = GetParam();
        // With an absurd clock the load is refused.
        if (value.isNumber() && !field.ends_with("/now"))
            return int(std::hash<std::string>()(field) % groupCount) == group ? extreme.value : value;
        Json result = value.isArray() ? Json::array() : value.isObject() ? Json::object() : value;
        // Only objects are spared, those at positions 1, 3 and so on. Plain numbers and nested
        // lists keep the path of their list, so the three numbers in sale_info share a group and
        // are spoiled together.
        for (const Json& item : value.items())
            result.push(item.isObject() && result.size() % 2 == 1 ? item : madeAbsurd(item, field));
        // A name that is itself a number is an id and adds nothing to the path. Records kept by id
        // thus share their fields' groups, whatever ids they have; unlike those in a list, none of
        // them is spared.
        for (const auto& [name, member] : value.members())
            result.set(name, madeAbsurd(member, Json(name).asInteger() ? field : concat(field, '/', name)));
        return result;
    }

    // Painting into a list that is thrown away takes the numbers through the drawing code as well,
    // which advancing the clock alone need not do.
    void play(double milliseconds = 200)
    {
        game.advance(milliseconds);
        DrawList list;
        stage.paint(list);
    }

    // Opens a screen afresh, without what earlier steps left in the top layer, and taps the named
    // buttons in turn.
    void visit(const std::string& path, SceneParams params = {}, const std::vector<const char*>& taps = {})
    {
        stage.topLayer.removeChildren();
        game.open(path, std::move(params));
        play();
        for (const char* name : taps) {
            // An absurd number may keep a button from being shown, and that is no failure here.
            // The tap is passed over, but time still goes on.
            if (game.shows(name))
                game.tap(name);
            play(400);
        }
    }

    void visitEveryScreen()
    {
        for (const SceneRow& row : sceneTable())
            if (!std::string_view(row.path).starts_with("Scenes.Gallery"))
                visit(row.path, row.sampleParams());
        // The table opens each screen once with its sample parameters. What lies behind a tab or a
        // button needs these further visits.
        visit(MessagesParams::scenePath, {}, {"tab2", "tab3"});
        visit(RankingsParams::scenePath, {}, {"tab2", "tab3"});
        visit(LeagueParams::scenePath, {}, {"tab2", "tab3"});
        visit(DonateParams::scenePath, {}, {"giveGold"});
        visit(ProfileParams::scenePath, ProfileParams{standin::ScriptedPlayer(game.server()).load()["id"].integer()});
    }

    void workInTheVillage()
    {
        game.skip(3600);
        visit(HomeParams::scenePath, {}, {"goldBubble"});
        visit(LaborParams::scenePath, LaborParams{.selectedTab = LaborParams::mineTab}, {"upgrade"});
        visit(LaborParams::scenePath, LaborParams{.selectedTab = LaborParams::bankTab}, {"Deposit"});
        visit(LaborParams::scenePath, LaborParams{.selectedTab = LaborParams::labTab}, {"Increase potion by one"});
    }

    void goShopping()
    {
        visit(ShopParams::scenePath, ShopParams{ShopParams::cardPacksTab}, {"item1.buy"});
        play(3500);
        visit(ShopParams::scenePath, {}, {"tab4", "item18.buy"});
        // These two are bought through the item's own action, without a button to find first.
        for (const int id : {ShopItemId::HeroPack, ShopItemId::AvatarPack})
            ShopItem{id}.action();
        play();
        visit(HomeParams::scenePath, {}, {"ladder", "step1.buy", "step2.buy"});
        // This has to come before the bundles are cleared below.
        visit(ShopParams::scenePath, ShopParams{}, {"bundle6.buy"});
        // Their cards would keep the gold out of sight.
        mainPlayer.bundles.clear();
        visit(ShopParams::scenePath, ShopParams{ShopParams::currencyTab}, {"item10.buy", "Pay"});
    }

    // With a rival who reads no reply.
    void trade()
    {
        standin::ScriptedPlayer rival(game.server());
        rival.load();
        // Level and gold are raised directly in the rival's account, so that neither the unlock
        // level nor the price stops his lots and bids.
        rival.changeAccount([](standin::Call& call, standin::Account& person) {
            person.level = call.tuning.UnlockLevel_Auction;
            person.gold = 1'000'000;
        });
        for (const auto& [id, card] : rival.account().cards)
            rival.post(API_AuctionCreate, {{"card_id", id}});
        // The ids come from the true account, as those the client holds may be spoiled. A card
        // that the client has lost by this gives null and is skipped.
        for (const auto& [id, card] : account.cards)
            if (const UserCard* owned = card.isFree() ? mainPlayer.card(id) : nullptr)
                owned->auctionCard({}, {});
        play();
        // The lots of both sides are in the database, so the rival bids on his own as well as on
        // the player's.
        for (const standin::Lot& lot : game.server().database().all<standin::Lot>())
            rival.post(API_AuctionBid, {{"auction_id", lot.id}});

        visit(ShopParams::scenePath, ShopParams{ShopParams::auctionTab},
              {"Fruit", "accept", "Price", "accept", "modes.row1", "modes.row2"});
        // Every action is tried on every lot, fitting or not, since a refusal is as good a reply
        // as any. It captures nothing, so it can be called after this method has returned.
        const auto tryAll = [](const auto& lots) {
            for (const auto& [id, lot] : lots)
                for (const auto call : {&AuctionItem::bid, &AuctionItem::follow, &AuctionItem::sellNow})
                    (lot.*call)({}, {});
        };
        AuctionItem::searchAuctions({}, tryAll, {});
        AuctionItem::loadMyAuctionItems(tryAll, {});
        play(500);
    }

    // A quest, or with an opponent a battle.
    void fightWith(const Opponent* opponent)
    {
        // Cards are chosen by the true account but must still be known to the client. The limit of
        // 4 holds for ordinary cards only: a hero met first leaves room for three more, one met
        // after four cards makes a deck of five. If activeHeroID is absurd, the deck has no hero.
        std::vector<int> deck;
        for (const auto& [id, card] : account.cards)
            if (card.isFree() && mainPlayer.card(id) &&
                (card.base().isHero ? card.baseId == mainPlayer.activeHeroID : deck.size() < 4))
                deck.push_back(id);
        // The server takes no fight with an absurd counter.
        mainPlayer.q = game.server().database().find<standin::Account>(account.id)->q;
        // A fight that fails gives nothing, and then there is no battle or outcome to show.
        if (const auto result = fight(game, opponent ? battleWith(deck, *opponent) : questWith(deck))) {
            visit(BattleAnimationParams::scenePath, BattleAnimationParams{.operation = result}, {"arena"});
            play(1500);
            visit(OutcomeParams::scenePath, OutcomeParams{*result});
            play(3000);
        }
    }

    void fightABattle()
    {
        visit(OpponentsParams::scenePath, {}, {"Scout", "Next Button"});
        game.skip(3600);
        Opponent opponent;
        // The visit above must come first, because it is what makes the server list opponents. The
        // id is read from the server's record, as the client's may be absurd; without a record or
        // a listed opponent, value() or at() throws and the test fails.
        opponent.id = game.server().database().find<standin::BattleRecord>(account.id).value().listed.at(0);
        fightWith(&opponent);
    }

    // Those that no screen makes yet.
    void makeTheOtherCalls()
    {
        withdrawFromBank(1, {}, {});
        redeemRewardCode("smoothie", {}, {});
        turnTheWheel({}, {});
        claimFBReward({}, {});
        ItemModel::buyHeroItem(3, {}, {});
        setHeroesDetails({}, {});
        Adverts::claimRewardForAd({}, {});
        Rank.fetchLocalRankings({}, {});
        Rank.risingRankings({}, {});
        MyketGameHub.refreshRankAndScore();
        AchievementManager.earn(2001);
        // The new tribe is asked for only once leaving the old one has succeeded.
        leaveTribe([] { createTribe("Kiwis", "Up late", Tribe_Status_Open, {}, {}); }, {});
        if (const Building* building = mainPlayer.building(BuildingType::offensive))
            building->upgrade({}, {});
        for (const auto& [id, card] : mainPlayer.cards) {
            // The results are dropped: these are called for the arithmetic inside them, which the
            // sanitizers watch.
            card.getEnhancementCostWithNectar();
            card.auctionPriceForCard();
            card.evolutionCostWithCard({id, id});
            card.evolutionPowerWithCard(&card);
            // Each card gets the one call that suits its state, and the replies are played out
            // together after the loop.
            if (card.isUnavailable())
                card.cooldownCard({}, {});
            else if (card.isPlayersHero())
                card.addPotionToCard(1, {}, {});
            else
                card.enhanceWithNectar({}, {});
        }
        play();
    }

    TestGame game{{.player = TestGame::Who::Rich}};
    // As it truly is.
    standin::Account account;
};

} // namespace

// There is hardly anything to compare: the test passes if the steps come to an end without a
// report from the sanitizers. The screens are visited twice, first with the state as loaded and
// again after all the purchases, fights and trades have changed it.
TEST_P(Extremes, NothingOverflowsOrHangs)
{
    // load returns the failure, so false means success. This is the load whose reply passes
    // through the tampering set up in the constructor.
    ASSERT_FALSE(game.load({.restoreKey = mainPlayer.restoreKey}));
    visitEveryScreen();
    workInTheVillage();
    goShopping();
    fightWith(nullptr);
    fightABattle();
    makeTheOtherCalls();
    trade();
    visitEveryScreen();
}

// The list is made before the first test runs, so GROVANTA_GROUPS has to be set when the program
// starts.
INSTANTIATE_TEST_SUITE_P(Replies, Extremes, testing::ValuesIn(absurdities()), testing::PrintToStringParamName());
