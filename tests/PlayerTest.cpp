/*
 * The tests put the global settings, game clock and player into a known state and check what
 * reaches the settings file, the event listeners or the screen. Each test first builds a TestGame
 * and then works on those globals. The settings tests damage, block or cut short the file and
 * compare its content afterwards. The clock and player tests move time on by hand, so that ticks,
 * cooldowns and overlays come at known moments.
 */
#include "model/Player.h"
#include "core/ClockEvents.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/battle/Rating.h"
#include "features/navigation/CurrencyCheck.h"
#include "model/GameClock.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "tests/FileSizeLimit.h"
#include "tests/TestGame.h"
#include "ui/Wallet.h"

#include <gtest/gtest.h>

namespace {

std::string settingsPath()
{
    return platform.folders.documents + Path_SettingsFile;
}

// A card that rests for 15 seconds.
void giveRestingCard(int id, Seconds since)
{
    // With 15 seconds of rest, since = 12 leaves 3 seconds and since = 10 leaves 5.
    mainPlayer.cards[id] = {.id = id, .baseId = 100};
    mainPlayer.card(id)->setLastUsageDate(serverNow() - since);
}

} // namespace

TEST(Settings, BeginEmptyAndKeepWhatIsSavedWhoeverWroteIt)
{
    TestGame game;
    settings.loadSettings();
    EXPECT_TRUE(settings.isFirstOppening);
    EXPECT_EQ(readFile(settingsPath()), "");

    // One text breaks off in the middle, the other is valid JSON but no object. Both must load as
    // empty settings, so that saving writes a plain empty object.
    for (const char* broken : {"{\"rated\": tr", "[1]"}) {
        writeFile(settingsPath(), broken);
        settings.loadSettings();
        settings.saveSettings();
        EXPECT_EQ(readFile(settingsPath()), "{}");
    }

    writeFile(settingsPath(), R"({"forgotten": 1, "rated": true})");
    settings.loadSettings();
    // Saving an empty value takes the key out of the file, while the key that the game doesn't
    // know stays.
    settings.saveSetting(Setting::rated, {});
    // This changes the value in memory, where the wallet sees it, but not in the file, so the next
    // load drops it again.
    settings.setSettingForKey(Setting::bgMusicEnabled, false);
    EXPECT_FALSE(wallet.bgMusicEnabled());
    settings.loadSettings();
    settings.saveSettings();
    EXPECT_EQ(readJsonFile(settingsPath()), (Json{{"forgotten", 1}}));
}

TEST(Settings, SavingBeforeReadingWipesNothing)
{
    TestGame game;
    writeFile(settingsPath(), R"({"restoreKey":"abc"})");
    // Nothing has been loaded since the file was written. Saving now must keep the key that is
    // there, and the next save must add to it.
    settings.saveSettings();
    settings.saveSetting(Setting::rated, true);
    EXPECT_EQ(readJsonFile(settingsPath()), (Json{{"restoreKey", "abc"}, {"rated", true}}));
}

TEST(Settings, OutlastAFileThatCannotBeReadAnyMore)
{
    TestGame game;
    settings.saveSetting(Setting::restoreKey, "abc");
    settings.saveSetting(Setting::rated, true);
    settings.isFirstOppening = false;
    // Even root can't read a folder.
    removeFile(settingsPath());
    makeFolder(settingsPath());
    // The failed read must leave the values in memory as they are.
    settings.loadSettings();
    EXPECT_EQ(settings.restoreKey(), "abc");
    EXPECT_FALSE(settings.isFirstOppening);

    // A new object has no values in memory to fall back on, so the key must come from disk
    // although the settings file is gone.
    Settings later;
    later.loadSettings();
    EXPECT_EQ(later.restoreKey(), "abc") << "from the copy";
}

TEST(Settings, AWriteThatStopsHalfWayLosesNeitherTheOldSettingsNorTheNewKey)
{
    TestGame game;
    settings.saveSetting(Setting::restoreKey, "old");
    const auto before = readFile(settingsPath());

    {
        // The limit is the old file's exact size, so the longer key can't be written in full and
        // the old file must stay whole.
        const FileSizeLimit limit(before->size());
        settings.saveSetting(Setting::restoreKey, "a new and longer one");
        settings.loadSettings();
    }
    EXPECT_EQ(readFile(settingsPath()), before);

    // With the limit gone, loading alone must bring the new key into the file. No save comes in
    // between.
    settings.loadSettings();
    EXPECT_EQ(readJsonFile(settingsPath())["restoreKey"], "a new and longer one");
}

TEST(GameClock, TicksOnceASecondAndSaysOnceThatCardsAreReady)
{
    TestGame game;
    serverClock.timeDelta = -5000;
    giveRestingCard(1, 12);
    giveRestingCard(2, 12);
    giveRestingCard(3, 10);
    // Cards 1 and 2 have 3 seconds left and card 3 has 5, and the longest rest counts.
    EXPECT_EQ(UserCard::calculateMaximumCooldownTime(), 5);

    std::string heard;
    clickEvent.connect(stage.life, [&] { heard += toText(mainPlayer.numberOfAvailableCards()); });
    cooldownEvent.connect(stage.life, [&] { heard += '!'; });
    minClickEvent.connect(stage.life, [&] { heard += 'm'; });
    gameClock.startCooldownTimer();
    // The second start must not add a second timer, or each second would be heard twice.
    gameClock.startCooldownTimer();
    game.advance(6000);
    // Six ticks give six digits. In the third second two cards become ready together, which makes
    // one "!" before that tick's 2. Card 3 follows in the fifth second.
    EXPECT_EQ(heard, "00!22!33");
    EXPECT_EQ(UserCard::calculateMaximumCooldownTime(), std::nullopt);

    heard.clear();
    // These 54 seconds complete the first minute, and the minute event comes after its sixtieth
    // tick.
    game.advance(54'000);
    EXPECT_EQ(heard, std::string(54, '3') + 'm');
}

TEST(GameClock, CatchesUpInTheFirstFrameAfterAResume)
{
    TestGame game;
    giveRestingCard(1, 0);
    gameClock.startCooldownTimer();
    game.advance(1100);
    game.send(SystemEvent{SystemEvent::Type::applicationSuspend});
    game.skip(60);
    game.send(SystemEvent{SystemEvent::Type::applicationResume});
    // No time is advanced after the resume, so the resume itself must bring the card up to date.
    EXPECT_FALSE(mainPlayer.card(1)->isUnavailable());
}

TEST(Player, GetsAMineAndABankAtTheirLevelAndKeepsThoseHeHas)
{
    TestGame game;
    for (const int level : {4, 5}) {
        mainPlayer.level = level;
        mainPlayer.updatePlayerGoldBuilding();
        mainPlayer.updatePlayerBankBuilding();
        // The mine comes at level 5 and not at 4. The bank must exist by then too, as its gold is
        // set next.
        EXPECT_EQ(mainPlayer.building(BuildingType::gold) != nullptr, level == 5);
    }
    mainPlayer.bankBuilding->gold = 70;
    // A second update must not put a new bank in place of the one that holds 70 gold.
    mainPlayer.updatePlayerBankBuilding();
    EXPECT_EQ(mainPlayer.bankBuilding->gold, 70);

    // Asking for each name and description also makes the language note the keys it lacks, which
    // the last check reads.
    for (std::size_t type = 0; type < buildingTypeNames.size(); ++type)
        EXPECT_NE(Building{BuildingType(type)}.name(), Building{BuildingType(type)}.description());
    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
}

TEST(Player, WhoCannotPayIsToldWhatIsMissingAndOfferedTheShop)
{
    TestGame game("Scenes.Home");
    EXPECT_TRUE(checkPlayerCurrency(wallet.gold()));
    EXPECT_FALSE(scenes.overlay());

    // Asking for 1,500 more than he has fixes the missing amount, whatever he starts with.
    EXPECT_FALSE(checkPlayerCurrency(mainPlayer.nectar + 1500, true));
    game.advance(500);
    EXPECT_EQ(game.text("alertText"), "You need 1,500 more nectar.");
    game.tap("Get Nectar");
    EXPECT_EQ(scenes.currentPath(), "Scenes.Shop");
}

TEST(Player, IsAskedForARatingLessOftenAfterLaterAndNeverAfterNow)
{
    TestGame game("Scenes.Home");
    const auto ask = [&] {
        showRateOverlay("Scenes.Shop");
        game.advance(500);
    };
    // The link is shared by the whole program, so it is kept here and put back before the next
    // question.
    const std::string page = std::exchange(Constants.Path_AppLinkInStore, {});
    ask();
    EXPECT_FALSE(scenes.overlay()) << "where nobody could give one";
    Constants.Path_AppLinkInStore = page;

    ask();
    // The setting is stored as false as soon as the question is shown, before he answers.
    EXPECT_EQ(readJsonFile(settingsPath())["rated"], false);
    game.tap("Later");
    EXPECT_EQ(std::pair(scenes.currentPath(), Constants.RATING_WINNER_DIVISOR),
              std::pair(std::string("Scenes.Shop"), 20));

    ask();
    game.tap("Rate Now");
    EXPECT_EQ(phone.openedURLs, std::vector{Constants.Path_AppLinkInStore});
    game.tap("Close");
    ask();
    EXPECT_FALSE(scenes.overlay());
    EXPECT_EQ(readJsonFile(settingsPath())["rated"], true);
}
