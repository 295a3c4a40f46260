/*
 * Checks how a player's profile is read and changed, against a server that runs inside the test. A
 * ProfileManager call either answers at once from mainPlayer or sends a request, and the reply
 * arrives only when the game's clock is advanced. The tests therefore call, advance, and then
 * compare three places: what the call gives, what mainPlayer holds and what the server's account
 * has kept.
 */
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "features/avatars/AvatarSets.h"
#include "features/profile/ProfileManager.h"
#include "model/Medals.h"
#include "model/Player.h"
#include "server/NewAccounts.h"
#include "tests/Launch.h"
#include "tests/Outcome.h"
#include "ui/ActivityIndicatorView.h"

#include <ranges>

using namespace ProfileManager;

namespace {

class Profiles : public testing::Test {
protected:
    // For a player other than the own one. The call itself returns nothing and the callback fills
    // the result later, while the activity indicator covers the wait. If the server refuses, the
    // callback never runs and the result stays empty.
    std::optional<ProfileInfo> fetch(int playerId)
    {
        std::optional<ProfileInfo> profile;
        EXPECT_FALSE(getPlayerInfo(playerId, [&](const ProfileInfo& info) { profile = info; }));
        EXPECT_TRUE(activityIndicator.isShowing());
        game.advance(100);
        EXPECT_FALSE(activityIndicator.isShowing());
        return profile;
    }

    TestGame game{"Scenes.Sample"};
};

} // namespace

TEST_F(Profiles, TheOwnOneNeedsNoServer)
{
    // Three won and one lost make 4 battles and a ratio of 3 / 4 = 0.75.
    mainPlayer.wonBattleNum = 3;
    mainPlayer.lostBattleNum = 1;
    const ProfileInfo own = getPlayerInfo(mainPlayer.id).value();
    EXPECT_EQ(own.battleNum, 4);
    EXPECT_EQ(own.wonRatio, 0.75);
    EXPECT_EQ(own.tribe, mainPlayer.tribe->name);
    EXPECT_EQ(own.avatar->id, mainPlayer.avatarId);

    // One missing count is enough to leave both the total and the ratio empty, though 3 wins are
    // still there. A league or tribe with id 0 counts as none, and a missing mood falls back to
    // mood 1.
    mainPlayer.lostBattleNum.reset();
    mainPlayer.leagueId = 0;
    mainPlayer.mood = nullptr;
    mainPlayer.tribe->id = 0;
    const ProfileInfo bare = getPlayerInfo().value();
    EXPECT_FALSE(bare.battleNum || bare.wonRatio || bare.leagueID || bare.tribe || bare.tribePosition);
    EXPECT_EQ(bare.mood->id, 1);
    EXPECT_TRUE(game.requests(API_PROFILE_GET_PLAYER_INFO).empty());
}

TEST_F(Profiles, AnothersComesWithoutHisSecretsAndLeavesTheOwnMedalsAlone)
{
    standin::Account other;
    game.server().perform([&](standin::Call& call) {
        other = standin::makeNewPlayer(call);
        // Mood 25 must not come through, so the fetched profile shows mood 1. Medal 99 is no known
        // kind and is dropped, which leaves one medal of the two.
        other.profile = {.moodId = 25, .medals = {{MedalId::Commander, 9}, {99, 1}}, .address = "1 Grove Lane"};
        call.database.save(other);
    });
    const ProfileInfo profile = fetch(other.id).value();
    EXPECT_EQ(profile.name, other.name);
    EXPECT_EQ(profile.wonRatio, 0);
    EXPECT_EQ(profile.mood->id, 1);
    EXPECT_EQ(profile.tribePosition->id, 0);
    ASSERT_EQ(profile.medals.size(), 1U);
    EXPECT_EQ(profile.medals[0].count, 9);
    // The own count is still 1, not 9: reading another's medals must not write into mainPlayer.
    EXPECT_EQ(mainPlayer.medals.at(0).count, 1);

    // Asks again without ProfileManager, because ProfileInfo could drop the address and so hide
    // that the server had sent it.
    Json reply;
    network.request({.path = API_PROFILE_GET_PLAYER_INFO,
                     .body = {{"player_id", other.id}},
                     .onReply = [&](const Json& data) { reply = data; }});
    game.advance(100);
    EXPECT_EQ(reply.dump().find("Grove Lane"), std::string::npos);

    EXPECT_FALSE(fetch(other.id + 1000));
    EXPECT_TRUE(showsAlert(game, "Profile getPlayerInfo ERROR :"));
}

TEST_F(Profiles, ChangesLastAndRefusalsChangeNothing)
{
    // Binds the id as the setter's first argument and leaves the two callbacks for succeeds() to
    // supply.
    const auto changes = [this](void (*set)(int, Action, FailureCallback), int id) {
        return succeeds(game, std::bind_front(set, id));
    };
    EXPECT_TRUE(changes(setAvatar, 10));
    EXPECT_TRUE(changes(setAvatar, 305));
    EXPECT_TRUE(changes(setMood, 20));
    for (const int locked : {11, 100, 306, 9001, -1})
        EXPECT_FALSE(changes(setAvatar, locked)) << locked;
    EXPECT_TRUE(showsAlert(game, "Profile setAvatar ERROR :"));
    EXPECT_FALSE(checkAvatar(gameData.getAvatarByID(11)));
    EXPECT_FALSE(changes(setMood, 21));
    EXPECT_FALSE(changes(setMedal, MedalId::Legend));

    // The first round looks at what the game holds, the second at what the server gives back after
    // a load. Avatar 305 replaced 10, and none of the refused ids may show up.
    for (const bool reloads : {false, true}) {
        if (reloads)
            game.load();
        EXPECT_EQ(getAvatar().id, 305);
        EXPECT_EQ(getMood()->id, 20);
        EXPECT_EQ(mainPlayer.medals.size(), 1U);
    }
}

TEST_F(Profiles, AnAvatarsReplyMayTakeThePackOffSale)
{
    game.answer(API_PROFILE_SET_PLAYER_INFO, Json{{"avatar_payment_available", false}});
    // The second reply lacks the key, which must not put the pack back on sale.
    game.answer(API_PROFILE_SET_PLAYER_INFO, Json::object());
    for (const int avatar : {1, 2}) {
        setAvatar(avatar);
        game.advance(100);
        EXPECT_FALSE(Constants.Can_Open_Avatar_Pack);
    }
}

TEST_F(Profiles, PrivateDetailsReachTheServerAndDoNotUnlinkTheAccount)
{
    game.changeAccount([](standin::Call&, standin::Account& account) { account.linkedEmail = "kiwi@grove.test"; });
    // The setters gather the details, and one request then carries both of them and nothing else.
    setRealName("کیوی");
    setBirthYear(1390);
    sendPrivateInfo();
    game.advance(100);
    EXPECT_EQ(game.requests(API_PROFILE_SET_PLAYER_INFO).back(), (Json{{"realname", "کیوی"}, {"birth_year", 1390}}));
    EXPECT_EQ(game.account().profile.realName, "کیوی");
    EXPECT_EQ(game.account().linkedEmail, "kiwi@grove.test");

    setAddress(std::string(5000, 'x'));
    sendPrivateInfo();
    EXPECT_TRUE(showsAlert(game, "Profile setInfo ERROR :"));
}

TEST_F(Profiles, WhatIsNotKnownIsFetchedOnce)
{
    mainPlayer.mood = nullptr;
    // The first calls find nothing and send a request each. The later ones answer from what came
    // back, so four calls make two requests.
    EXPECT_FALSE(getMood());
    EXPECT_FALSE(getLeagueInfo());
    game.advance(100);
    EXPECT_EQ(getMood()->id, game.account().profile.moodId);
    EXPECT_EQ(getLeagueInfo()->leagueID, game.account().leagueId);
    EXPECT_EQ(game.requests(API_PROFILE_GET_PLAYER_INFO).size(), 2U);
}

TEST_F(Profiles, TheChoiceOfAvatarsIsTheFreeAndTheOwned)
{
    // The entry at each place says how many avatars of that set are free, as a number or as digits
    // in a string. Here 1 to 3 and 101 to 105 are free, and "many" counts as none, so 201 is
    // locked.
    processAvatarsTable(Json::array({"3", 5, "many"}));
    for (const auto& [id, isFree] : {std::pair{3, true}, {4, false}, {105, true}, {106, false}, {201, false}})
        EXPECT_EQ(checkAvatar(gameData.getAvatarByID(id)), isFree) << id;

    addAvatar(150);
    EXPECT_EQ(getAvatarListByAvatarSet(2), (std::set{101, 102, 103, 104, 105, 150}));
}

TEST_F(Profiles, EveryFiftiethRizazoBeyondFiveHundredIsReported)
{
    // 50 and 500 aren't beyond 500, and 525 and 551 aren't multiples of 50. That leaves 550 and
    // 1000, which raise the count of one medal to 2 instead of adding two medals.
    for (const int count : {50, 500, 525, 550, 551, 1000})
        checkForRizazoMedal(count);
    game.advance(100);
    EXPECT_EQ(game.requests(API_PROFILE_SET_PLAYER_INFO), (std::vector<Json>{{{"rizazo", 550}}, {{"rizazo", 1000}}}));
    EXPECT_EQ(std::ranges::count(mainPlayer.medals, MedalId::RizazoSlayer, &Medal::id), 1);
    EXPECT_EQ(mainPlayer.medals.back().count, 2);
}
