// A lone player's way through the tribes, by its buttons alone. He closes every notice with the back key.
#include "core/CommonScenes.h"
#include "core/Tuning.h"
#include "features/tribe/TribeCalls.h"
#include "features/tribe/TribeEndpoints.h"
#include "scene/TableView.h"
#include "scene/TextField.h"
#include "server/Account.h"
#include "tests/OwnedCards.h"
#include "tests/Questing.h"
#include "tests/ScriptedPlayer.h"

namespace {

class LonePlayer : public testing::Test {
protected:
    LonePlayer()
    {
        game.start();
        EXPECT_TRUE(comesHome(game));
        game.setLevel(6);
        game.changeAccount([](standin::Call&, standin::Account& account) { account.gold = 200'000; });
        game.load();
        game.open(HomeParams::scenePath);
    }

    void press(const std::vector<std::string>& names)
    {
        for (const std::string& name : names) {
            ::press(game, name);
            game.advance(400);
        }
    }

    void write(const std::string& field, const std::string& text)
    {
        press({field});
        game.get<TextField>(field).setText("");
        game.type(text);
    }

    // One by request, with room for him.
    standin::TribeRecord tribeThatAsks()
    {
        standin::TribeRecord found;
        game.server().perform([&](standin::Call& call) {
            for (const auto& tribe : call.database.select<standin::TribeRecord>("ORDER BY score"))
                if (tribe.status == Tribe_Status_Invite_Only && tribe.hasRoom(call.database, call.tuning))
                    found = tribe;
        });
        return found;
    }

    // Reads a notice that must come.
    void expectNotice(const char* text)
    {
        ASSERT_TRUE(game.advanceUntil([&] { return game.shows("alertText"); })) << text << '\n' << game.tree();
        EXPECT_EQ(game.text("alertText"), Language[text]);
        game.pressBack();
        game.advance(600);
    }

    // The button of that name in the row that shows this text.
    void pressInRow(const std::string& list, const std::string& text, const std::string& button)
    {
        for (int index = 0; index < game.get<TableView>(list).rowCount(); ++index) {
            Ref<DisplayObject> found;
            bool isRow = false;
            game.get<Group>(concat(list, ".row", index)).forEachDescendant([&](DisplayObject& object) {
                const auto* words = dynamic_cast<const Text*>(&object);
                isRow |= words && words->text().find(text) != std::string::npos;
                if (object.id == button)
                    found = object;
            });
            if (isRow && found) {
                game.tapAt(found->localToContent());
                return game.advance(400);
            }
        }
        FAIL() << "no " << button << " for " << text;
    }

    void choose(const std::string& member, const char* action)
    {
        pressInRow("members", member, Language["More"]);
        press({Language[action]});
    }

    TestGame game{{.player = TestGame::Who::None, .others = standin::Others::Active}};
};

} // namespace

TEST_F(LonePlayer, IsAdmittedToATribeLeavesItAndLeadsOneOfHisOwn)
{
    // He asks, and the chief lets him in while he plays on.
    const standin::TribeRecord wish = tribeThatAsks();
    press({"tribe"});
    write("search", wish.name);
    game.press({"return"});
    press({concat("join", wish.id)});
    expectNotice("Join request sent success");
    press({"back"});
    ASSERT_TRUE(game.advanceUntil([] { return mainPlayer.isInTribe(); }, 60'000));
    EXPECT_EQ(mainPlayer.positionInTribe, TribePosition::Member);

    const int worker = freeCardsByPower().front();
    press({"military", "tab2", "slot1"});
    game.tap(scrollToCard(game.get<CardList>("cardList"), worker)->id);
    press({"accept", "back"});
    EXPECT_TRUE(mainPlayer.card(worker)->cardUsedForBuilding);

    press({"tribe"});
    auto& members = game.get<TableView>("members");
    members.scrollToRow(members.rowCount());
    press({Language["leave button"], "Done Button"});
    expectNotice("Tribe leave success");
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    EXPECT_FALSE(mainPlayer.card(worker)->cardUsedForBuilding);
    EXPECT_TRUE(mainPlayer.card(worker)->isUnavailable());

    // He founds his own.
    press({"tribe", "tab2"});
    write("tribeName", "Night Kiwis");
    write("tribeDescription", "Up late");
    press({"tribeStatus.right", "send"});
    expectNotice("Tribe is created");
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);

    // One comes because he is invited, another because he has asked.
    standin::Account guest;
    game.server().perform([&](standin::Call& call) {
        for (const auto& other : call.database.where<standin::Account>("tribe_id", 0))
            if (other.isComputer && other.level >= call.tuning.Player_TribeJoinLevelLimit)
                guest = other;
    });
    press({"tribe", "tab4"});
    write("playerName", guest.name);
    press({Language["Invite"]});
    expectNotice("Invite success");

    standin::ScriptedPlayer applicant(game.server());
    applicant.load();
    applicant.changeAccount([](standin::Call& call, standin::Account& account) {
        account.name = "Applicant";
        account.level = call.tuning.UnlockLevel_Tribe;
    });
    applicant.post(API_JoinRequest, {{"tribe_id", mainPlayer.tribe->id}});
    press({"back", "mail", "tab2"});
    pressInRow("messages", "Applicant", "Accept");
    EXPECT_EQ(applicant.account().tribeId, mainPlayer.tribe->id);

    EXPECT_TRUE(game.advanceUntil(
        [&] {
            game.server().perform(
                [&](standin::Call& call) { guest = *call.database.find<standin::Account>(guest.id); });
            return guest.tribeId == mainPlayer.tribe->id;
        },
        60'000));
    press({"back", "tribe"});
    EXPECT_TRUE(game.shows(guest.name));
    const std::tuple<const char*, const char*, TribePosition> deeds[] = {
        {"promote button", "Promote success", TribePosition::Elder},
        {"demote button", "Demote success", TribePosition::Member},
        {"poke button", "Poke success", TribePosition::Member},
    };
    for (const auto& [button, notice, position] : deeds) {
        choose("Applicant", button);
        expectNotice(notice);
        EXPECT_EQ(applicant.account().position, position);
    }
    choose("Applicant", "kick button");
    press({"Done Button"});
    expectNotice("Kick success");
    EXPECT_EQ(applicant.account().tribeId, 0);
    EXPECT_FALSE(game.shows("Applicant"));

    press({"tab3"});
    write("tribeName", " Day Kiwis ");
    press({"send"});
    expectNotice("Tribe is edited");
    press({"tab1"});
    EXPECT_EQ(mainPlayer.tribe->name, "Day Kiwis");
    EXPECT_NE(game.text("heading").find("Day Kiwis"), std::string::npos);

    press({Language["Tribe Chief Message"]});
    write("title", "Tonight");
    write("body", "We fight at nine");
    press({"send"});
    expectNotice("Successful Tribe Chief Message");

    press({"tab2", "donate"});
    write("amount", "30000");
    press({"giveGold"});
    expectNotice("Donate was successfull");
    press({"mainhall.upgrade"});
    expectNotice("Succes message for upgarde");
    EXPECT_EQ(mainPlayer.tribe->buildings.mainhall.level, 2);
    EXPECT_EQ(mainPlayer.tribe->gold, 0);
    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
}
