/*
 * Tests the ground the game stands on: lifetimes and signals, JSON and the records filled from it,
 * text decoding, files, the log and the size of the content. The tests don't build on each other.
 * Those that write files work in a temporary folder of their own, and those that change the log's
 * settings put them back or switch them off.
 */
#include "base/Bounds.h"
#include "base/Fields.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Signal.h"
#include "platform/Device.h"
#include "tests/FileSizeLimit.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <thread>

namespace {

enum class Rank { Member = 1, Chief = 3 };

struct Member {
    int id = 0;
    std::string name = "nobody";
    Rank rank = Rank::Member;
    std::optional<int> tribe{};
    std::vector<int> cards{};
    std::map<int, double> boosts{};

    // One list serves both directions: into() and as() read by it, Json::from() writes by it. A
    // field left out here would be lost on the way without a word.
    void fields(Fields& f)
    {
        f("id", id);
        f("name", name);
        f("rank", rank);
        f("tribe_id", tribe);
        f("cards", cards);
        f("boosts", boosts);
    }
    bool operator==(const Member&) const = default;
};

Json json(std::string_view text)
{
    return Json::parse(text).value();
}

} // namespace

TEST(Life, GuardFallsSilentWhenTheLifeOrItsOuterOneEnds)
{
    Life outer;
    Life inner{outer};
    int calls = 0;
    const auto first = inner.guard([&] { ++calls; });
    // Arguments that the guarded function doesn't take are dropped. This call makes 1, the one
    // after renew() is silent, the step of 10 makes 11, and the last comes after the outer life
    // has ended.
    first("ignored", 1);
    inner.renew();
    first();
    const auto second = inner.guard([&](int step) { calls += step; });
    second(10);
    outer.end();
    second(100);
    EXPECT_EQ(calls, 11);
}

TEST(Signal, ListenersMayLeaveJoinAndThrowWhileItIsEmitted)
{
    Signal<> signal;
    Life staying, leaving;
    std::string heard;
    // One emission meets everything at once: "b" is gone before its turn, "n" joined too late to
    // be heard, and the exception is set aside for takeUnhandledErrors() so that "c" still hears.
    signal.connect(staying, [&] {
        heard += 'a';
        leaving.end();
        signal.connect(staying, [&] { heard += 'n'; });
        throw std::runtime_error("broken");
    });
    signal.connect(leaving, [&] { heard += 'b'; });
    signal.connect(staying, [&] { heard += 'c'; });
    signal.emit();
    EXPECT_EQ(heard, "ac");
    EXPECT_EQ(takeUnhandledErrors(), std::vector<std::string>{"broken"});
}

TEST(Json, ReadsNumbersAndTextsEitherWayAndAbsenceAsFallback)
{
    const Json reply = json(R"({"gold": "1200", "name": 7, "big": 1e30, "flag": 1, "odd": "12x", "list": [1]})");
    EXPECT_EQ(reply["gold"].integer(), 1200);
    EXPECT_EQ(reply["name"].text(), "7");
    EXPECT_EQ(reply["big"].integer(), Bounds::largestInt);
    EXPECT_TRUE(reply["flag"].boolean());
    EXPECT_EQ(reply["odd"].integer(-1), -1);
    EXPECT_EQ(reply["list"][5]["deeper"].integer(-1), -1);
}

TEST(Json, NumbersAreReadWithinBoundsAndWrittenAsTheyCame)
{
    // Amounts are brought to the nearest bound, but an id out of range becomes empty, since a
    // changed id would mean somebody else. 2147483647 fits an int and is still no id. dump() gives
    // back the digits as they came, whatever the bounds did.
    constexpr std::int64_t most = Bounds::largestAmount;
    const struct {
        const char* text;
        std::int64_t amount;
        std::optional<int> id;
    } cases[] = {
        {"-9223372036854775808", -most, {}},
        {"9223372036854775807", most, {}},
        {R"("1e300")", most, {}},
        {"-1e+300", -most, {}},
        {"999999999999999", most - 1, {}},
        {"2147483647", 2'147'483'647, {}},
        {"1999999999", 1'999'999'999, 1'999'999'999},
        {"-3", -3, -3},
    };
    for (const auto& [text, amount, id] : cases) {
        EXPECT_EQ(json(text).as<std::int64_t>(), amount) << text;
        EXPECT_EQ(json(text).as<double>(), double(amount)) << text;
        EXPECT_EQ(json(text).as<std::optional<int>>(), id) << text;
        EXPECT_EQ(json(text).dump(), text);
    }
    // As doubles these two would be equal.
    EXPECT_NE(json("9223372036854775807"), json("9223372036854775806"));
}

TEST(Json, RefusesGarbageAndBottomlessNesting)
{
    // The last text is well-formed, so only a limit on depth can refuse it.
    for (const std::string& text : {std::string(), std::string("{\"a\":"), std::string("\xff\xfe"),
                                    std::string(100000, '[') + std::string(100000, ']')})
        EXPECT_FALSE(Json::parse(text));
}

TEST(Fields, AbsentAndWrongValuesLeaveTheFieldAndNullClearsAnOptional)
{
    Member member{.id = 5, .tribe = 9, .cards = {1}};
    // The id is too large and the name of the wrong kind, so both stay. "3" is read as a number,
    // null clears the tribe, and the list is replaced as a whole, without the "x": {1} becomes {2,
    // 4}.
    json(R"({"id": 99999999999, "name": {}, "rank": "3", "tribe_id": null, "cards": [2, "x", "4"]})").into(member);
    EXPECT_EQ(member, (Member{.id = 5, .rank = Rank::Chief, .cards = {2, 4}}));
}

TEST(Fields, ARecordSurvivesTheWayThroughText)
{
    // JSON keys are texts, so the 18 has to become a number again.
    const Member member{7, "کیوی", Rank::Chief, 2, {3, 4}, {{18, 1.5}}};
    EXPECT_EQ(json(Json::from(member).dump()).as<Member>(), member);
}

TEST(Strings, BrokenUtf8BecomesReplacementCharacters)
{
    EXPECT_EQ(utf8::encode(utf8::decode("aس€😀")), "aس€😀");
    EXPECT_EQ(utf8::decode("a\xD8"), U"a\uFFFD");
    // An encoded surrogate is no character: each of its three bytes is replaced, and the z after
    // it survives.
    EXPECT_EQ(utf8::decode("\xED\xA0\x80z"), U"\uFFFD\uFFFD\uFFFDz");
}

TEST(Files, AWriteThatStopsHalfWayLeavesTheOldFile)
{
    const TemporaryFolder folder;
    const std::string path = folder.path() + "deep/file.txt";
    ASSERT_TRUE(writeFile(path, "old"));

    bool isWritten = true;
    {
        // Ends with the block, so that the limit is lifted before the file is read again.
        const FileSizeLimit limit(1000);
        isWritten = writeFile(path, std::string(5000, 'x'));
    }

    EXPECT_FALSE(isWritten);
    EXPECT_EQ(readFile(path), "old");
}

TEST(Files, NobodyElseCanEnterOrReadWhatIsMade)
{
    const TemporaryFolder folder;
    const std::string inner = folder.path() + "deep/";
    ASSERT_TRUE(writeFile(inner + "file.txt", "secret"));
    for (const std::string& path : {inner, inner + "file.txt"})
        EXPECT_EQ(std::filesystem::status(path).permissions() & ~std::filesystem::perms::owner_all,
                  std::filesystem::perms::none)
            << path;
}

TEST(Files, WhatAKilledWriteLeavesGoesWithTheNextWrite)
{
    const TemporaryFolder folder;
    const auto dieWhileWriting = [&] {
        const FileSizeLimit limit(1000);
        // Going over the limit raises SIGXFSZ. Turned into SIGKILL, it leaves the write no chance
        // to tidy up. EXPECT_EXIT runs this in a child process, so the test itself lives on and
        // finds the leftovers.
        std::signal(SIGXFSZ, [](int) { std::raise(SIGKILL); });
        writeFile(folder.path() + "picture.png", std::string(5000, 'x'));
    };
    EXPECT_EXIT(dieWhileWriting(), testing::KilledBySignal(SIGKILL), "");

    ASSERT_TRUE(writeFile(folder.path() + "settings.txt", "new"));
    EXPECT_EQ(readFile(folder.path() + "settings.txt"), "new");
    EXPECT_EQ(std::ranges::distance(std::filesystem::directory_iterator(folder.path())), 1);
}

TEST(Files, TwoWhoWriteIntoOneFolderKeepOutOfEachOthersWay)
{
    const TemporaryFolder folder;
    // A write clears away what a killed one has left, so it must not mistake the other thread's
    // unfinished file for that.
    const auto keepWriting = [&](const std::string& name) {
        for (int i = 0; i < 30; ++i) {
            ASSERT_TRUE(writeFile(folder.path() + name, name));
            ASSERT_EQ(readFile(folder.path() + name), name);
        }
    };
    // Declared after the folder, so it is joined before the folder goes.
    const std::jthread other(keepWriting, "one");
    keepWriting("two");
}

TEST(Files, NamesFromOutsideCannotLeaveTheirFolder)
{
    EXPECT_TRUE(isSafeFileName("Shop/1. Gold Pack@2x.png"));
    for (const char* name : {"", "/etc/passwd", "../settings.txt", "a/../../b", "a\\b", "a/", "a\nb"})
        EXPECT_FALSE(isSafeFileName(name)) << name;
}

TEST(Log, OnlyDebugBuildsKeepLinesNewestFirst)
{
    clearLog();
    Log::setDebugMode(false);
    log3("unseen");
    EXPECT_EQ(readLog(), "");

    Log::setDebugMode(true);
    log2("first", 1.5, false);
    log3("second");
    Log::setDebugMode(false);
    const auto lines = split(readLog(), '\n');
    // Two lines, and the empty piece after the last line break.
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_TRUE(lines[0].ends_with("--> second"));
    EXPECT_TRUE(lines[1].ends_with("--> first 1.5 false"));
    EXPECT_NE(lines[1].find("[BaseTest.cpp]"), std::string::npos);
}

TEST(Log, WhatComesFromOutsideIsOneLineOfBearableLength)
{
    const bool printedBefore = std::exchange(Log::printsToConsole, true);
    testing::internal::CaptureStderr();
    // Holds a terminal command, a line break, a tab and a million characters. What is printed may
    // have a single line break, at its end.
    log("Somebody says", "\033[2J\nerror\tAll is lost" + std::string(1'000'000, '!'));
    const std::string printed = testing::internal::GetCapturedStderr();
    Log::printsToConsole = printedBefore;

    EXPECT_LT(printed.size(), 5000U);
    EXPECT_EQ(printed.find('\n'), printed.size() - 1);
    EXPECT_EQ(printed.find('\033'), printed.npos);
}

TEST(Device, ContentSizeFollowsModelAndScreen)
{
    // The width isn't simply scaled to the height of 320: 1800x1080 would give 533 but gets 512,
    // and 1920x1080 gets 568. The iPad4 has its own size even on a wide screen.
    const struct {
        const char* model;
        Size screen, content;
    } cases[] = {
        {"iPad4", {1136, 640}, {480, 360}}, {"iPhone", {1136, 640}, {568, 320}}, {"iPhone", {960, 640}, {480, 320}},
        {"any", {1920, 1080}, {568, 320}},  {"any", {1800, 1080}, {512, 320}},   {"any", {960, 640}, {480, 320}},
    };
    for (const auto& [model, screen, content] : cases)
        EXPECT_EQ((Device{.model = model, .screen = screen}.contentSize()), content) << model << screen.width;
}
