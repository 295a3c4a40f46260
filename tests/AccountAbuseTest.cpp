/*
 * Plays scripted players, each a device of its own, against the server of one test world. The
 * tests send requests directly, then look at the status of the replies and at the stored accounts
 * to see what was granted. They cover invitations, linked addresses, unplayed accounts, birth
 * years and medals.
 */
#include "base/Codecs.h"
#include "core/Endpoints.h"
#include "data/ProfileTables.h"
#include "platform/Digest.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// What somebody who writes his own requests can't get out of the server.

using namespace standin;

namespace {

class AccountAbuse : public testing::Test {
protected:
    bool tell(ScriptedPlayer& player, const Json& body)
    {
        return player.post(API_PROFILE_SET_PLAYER_INFO, body)["status"].boolean();
    }

    // Gives the key that the device gets.
    std::string restoreByAddress(ScriptedPlayer& device, const std::string& address)
    {
        const Json body{{"email", xorEncrypt(address, sha512Hex(world.settings.key("email")))}};
        return device.post(API_LoadPath, body)["data"]["restore_key"].text();
    }

    bool opens(const std::string& key)
    {
        // Each try comes from a new player, so that the devices of the test keep the keys they
        // hold.
        return ScriptedPlayer(world.server).post(API_LoadPath, {{"restore_key", key}})["status"].boolean();
    }

    // The order of these three matters: the owner needs the server, and the key comes from the
    // owner's first load.
    TestWorld world;
    ScriptedPlayer owner{world.server};
    const std::string ownKey = owner.load()["restore_key"].text();
};

} // namespace

TEST_F(AccountAbuse, AnInviterIsPaidForTenFriendsAndEveryFriendOnce)
{
    const Account before = owner.account();
    for (int count = 0; count < 12; ++count) {
        ScriptedPlayer guest(world.server);
        const Json loaded = guest.load();
        // The guest has an account already, and hands in the ticket with a second load under his
        // own key.
        guest.post(API_LoadPath, {{"restore_key", loaded["restore_key"]}, {"invitation_ticket", before.inviteKey}});
        EXPECT_EQ(guest.account().gold, loaded["gold"].int64() + 1'000);
    }
    // Friends eleven and twelve got their 1,000 above, but the owner's pay stops at 50,000.
    EXPECT_EQ(owner.account().gold, before.gold + 10 * 5'000);
}

TEST_F(AccountAbuse, UndoingALinkShutsOutWhoCameByItButNotWhoAsks)
{
    // A link is undone either by clearing the address or by putting another in its place.
    for (const Json& nextAddress : {Json(), Json("other@grove.test")}) {
        ASSERT_TRUE(tell(owner, {{"google_id", "1"}, {"email", "pip@grove.test"}}));
        ScriptedPlayer tablet(world.server), stranger(world.server);
        const std::string tabletsKey = restoreByAddress(tablet, "pip@grove.test");
        const std::string strangersKey = restoreByAddress(stranger, "pip@grove.test");
        // Signing in again with the same address changes nothing.
        tell(owner, {{"google_id", "1"}, {"email", "Pip@grove.test"}});
        EXPECT_TRUE(opens(strangersKey) && tell(stranger, {{"mood_id", 2}}));

        // The tablet came by the address just as the stranger did. It keeps its access because it
        // is the one that asks, and the owner because his key didn't come from the address.
        ASSERT_TRUE(tell(tablet, {{"google_id", "1"}, {"email", nextAddress}}));
        EXPECT_FALSE(opens(strangersKey));
        EXPECT_FALSE(tell(stranger, {{"mood_id", 2}}));
        EXPECT_TRUE(opens(tabletsKey) && tell(tablet, {{"mood_id", 2}}));
        EXPECT_TRUE(opens(ownKey) && tell(owner, {{"mood_id", 2}}));
    }
}

TEST_F(AccountAbuse, ANewcomerWhomNobodyHasPlayedGoesToHisOwnDeviceAndToOneHolderAtATime)
{
    const auto arrive = [](ScriptedPlayer& player, const char* device, const char* name = nullptr) {
        Json body{{"udid", device}};
        return player.post(API_LoadPath, name ? body.set("name", name) : body)["data"];
    };
    ScriptedPlayer first(world.server), second(world.server), stranger(world.server);
    const Json lost = arrive(first, "phone");
    EXPECT_NE(arrive(stranger, "tablet")["id"], lost["id"]);
    // The same device gets the same account with a new key, and the key given out before stops
    // working.
    const Json found = arrive(second, "phone");
    EXPECT_EQ(found["id"], lost["id"]);
    EXPECT_FALSE(opens(lost["restore_key"].text()));
    EXPECT_FALSE(tell(first, {{"mood_id", 2}}));

    EXPECT_TRUE(opens(found["restore_key"].text()) && tell(second, {{"mood_id", 2}}));
    // Now that the second player has used the account, the device alone no longer opens it. The
    // refusal leaves the second player's access as it was.
    EXPECT_EQ(arrive(first, "phone")["code"], ErrorCode::NameOrRestoreKeyRequired);
    EXPECT_TRUE(tell(second, {{"mood_id", 3}}));

    // With a name the same device gets a fresh account, and repeating the request finds that one
    // in place of making another.
    const Json named = arrive(first, "phone", "Pip");
    EXPECT_NE(named["id"], lost["id"]);
    const Json again = arrive(first, "phone", "Pip");
    EXPECT_EQ(std::pair(again["id"], again["name"]), std::pair(named["id"], Json("Pip")));
}

TEST_F(AccountAbuse, ABirthYearIsOneOfEitherCalendar)
{
    for (const auto& [year, isTaken] :
         {std::pair{-5, false}, {85, false}, {1385, true}, {1700, false}, {2006, true}, {9999, false}})
        EXPECT_EQ(tell(owner, {{"birth_year", year}}), isTaken) << year;
    // The year taken last stays, as 9999 was refused after it.
    EXPECT_EQ(owner.account().profile.birthYear, 2006);
}

TEST_F(AccountAbuse, AReportOfSquashesEarnsOneMedalAtMost)
{
    // One more than the largest signed number of 32 bits.
    const Json boast{{"rizazo", std::int64_t(1) << 31}};
    tell(owner, boast);
    EXPECT_EQ(owner.account().profile.medals[MedalId::RizazoSlayer], 1);
    for (int count = 0; count < 120; ++count)
        tell(owner, boast);
    // There were 121 reports in all, at one medal each, so this is the upper limit.
    EXPECT_EQ(owner.account().profile.medals[MedalId::RizazoSlayer], 99);
}
