/*
 * Pins down the small helpers for numbers, texts, versions, durations and dates, along with the
 * bounded queue, the word filter and the form lifter, mostly by tables of input and expected
 * result. The plain text and number helpers are called directly. Tests that touch the clock, the
 * language or the stage first build a TestGame, which must live as long as they use those. Many
 * rows sit right at a limit, so moving a limit by one breaks them.
 */
#include "core/Toolbox.h"
#include "core/DateConvert.h"
#include "core/KeyboardAvoider.h"
#include "core/Language.h"
#include "core/Profanity.h"
#include "core/Queue.h"
#include "core/ServerTime.h"
#include "scene/Image.h"
#include "tests/TestGame.h"

#include <chrono>
#include <gtest/gtest.h>

namespace {

using namespace Toolbox;

// Counts seconds since 1970, so January 2 of that year gives 86400. The parameter hides the chrono
// type of the same name, which is why that one is written out in full below.
Seconds midnightUtc(int year, unsigned month, unsigned day)
{
    using namespace std::chrono;
    return sys_seconds(sys_days(std::chrono::year(year) / month / day)).time_since_epoch().count();
}

Image& addBox(Group& parent, Point position, Size size)
{
    return parent.add<Image>(position, {.name = "General/missing.png", .size = size});
}

TEST(Toolbox, GroupsAndShortensNumbers)
{
    // Digits are grouped up to the decimal point and left alone after it; signs and letters in
    // front don't matter.
    for (const auto& [text, grouped] : std::map<std::string, std::string>{
             {"", ""}, {"none", "none"}, {"123", "123"}, {"-123456", "-123,456"}, {"x1234567.8901", "x1,234,567.8901"}})
        EXPECT_EQ(stringThousandCommaSeperated(text), grouped);
    // A unit is kept until its count would need five digits, and the rest is cut off, not rounded:
    // 9'999'999 is still "9,999K", while 12'345'678 turns into "12M". Negative numbers are cut
    // towards zero.
    for (const auto& [number, shortened] : std::map<double, std::string>{{9999.9, "9,999"},
                                                                         {10'000, "10K"},
                                                                         {9'999'999, "9,999K"},
                                                                         {12'345'678, "12M"},
                                                                         {1'234'567'890, "1,234M"},
                                                                         {12'345'678'901, "12B"},
                                                                         {-1234, "-1,234"},
                                                                         {-12'345, "-12K"}})
        EXPECT_EQ(shortenLongNumber(number), shortened);
    EXPECT_EQ(addKForLargeNumber("123,456"), "123,456");
    // Works on text that is already grouped and drops its last group.
    EXPECT_EQ(addKForLargeNumber("12,345,678"), "12,345 K");
    // Reading back takes Persian digits and the grouping comma: 1,234 times 1000. A unit without
    // digits yields nothing.
    EXPECT_EQ(convertShortenNumbers(convertEnglishNumberToPersian("1,234K")), 1'234'000);
    EXPECT_FALSE(convertShortenNumbers("K"));
}

TEST(Toolbox, CutsTextsBetweenCharacters)
{
    // Four letters of two bytes and an emoji of four make 12 bytes, but 5 characters.
    EXPECT_EQ(stringUTFLength("سلام🍎"), 5);
    // Positions start at 1 and the last argument is a count, which may reach past the end. A start
    // before 1 is taken as 1; a start past the end or a negative count gives an empty text.
    EXPECT_EQ(utf8sub("سلام🍎", 2, 3), "لام");
    EXPECT_EQ(utf8sub("سلام🍎", 5, 9), "🍎");
    EXPECT_EQ(utf8sub("abc", -4, 2), "ab");
    EXPECT_EQ(utf8sub("abc", 9, 2) + utf8sub("abc", 1, -1), "");
    EXPECT_EQ(splitString(" 06:44  21:00\n"), (std::vector<std::string>{"06:44", "21:00"}));
}

TEST(Toolbox, TellsWhichWayATypedTextRuns)
{
    struct Case {
        const char* text;
        bool byFirstCharacter;
        bool byFirstLetter;
    };
    // The two functions part ways when no letter comes first. Digits before a Persian word hide it
    // from the first but not from the second, and with an opening bracket before an English word
    // it is the first that says yes.
    for (const Case& each : {Case{"سیب red", true, true},
                             {"red سیب", false, false},
                             {"12 سیب", false, true},
                             {"(red)", true, false},
                             {"😊 red", false, false},
                             {"", false, false}}) {
        EXPECT_EQ(isFirstCharachterInPersian(each.text), each.byFirstCharacter) << each.text;
        EXPECT_EQ(isStringPersianInAndroid(each.text), each.byFirstLetter) << each.text;
    }
}

TEST(Toolbox, ComparesVersionsPartByPart)
{
    EXPECT_TRUE(checkVersionIsCorrect("1.2", "1.2.5"));
    EXPECT_TRUE(checkVersionIsCorrect("1.9.7", "1.10"));
    EXPECT_TRUE(checkVersionIsCorrect("1.2.0", "1.2"));
    EXPECT_FALSE(checkVersionIsCorrect("1.10", "1.9"));
    EXPECT_FALSE(checkVersionIsCorrect("1.2.0.1", "1.2"));
    EXPECT_FALSE(checkVersionIsCorrect("", "1.2"));
}

TEST(Toolbox, WritesDurations)
{
    TestGame game;
    const Seconds oneOfEach = 86400 + 3600 + 60 + 1;
    EXPECT_EQ(getRemainingTime(oneOfEach, TimeStyle::small), "01:01:01");
    EXPECT_EQ(getRemainingTime(-5, TimeStyle::small), "00:00");
    EXPECT_EQ(getRemainingTime(oneOfEach, TimeStyle::normal), "1 d 1h");
    // The rest is cut off, so one second short of an hour is 59 minutes.
    EXPECT_EQ(getRemainingTime(3599, TimeStyle::normal), "0 h 59m");
    EXPECT_TRUE(getRemainingTime(oneOfEach).starts_with("1 day 1 "));
    EXPECT_TRUE(getRemainingTime(2 * 86400).starts_with("2 days 0 "));
    // Unlike the styles above, getLength leaves out a part that is zero.
    EXPECT_EQ(getLength(18000) + ", " + getLength(5400) + ", " + getLength(2700),
              "5 hours, 1 hour 30 minutes, 45 minutes");
    // Seconds are used below two minutes. From an hour on they are dropped: 3725 is 1 hour, 2
    // minutes and 5 seconds.
    EXPECT_EQ(getTimeStringFromNumberOfSeconds(119), "119 s");
    EXPECT_EQ(getTimeStringFromNumberOfSeconds(120), "2 m");
    EXPECT_EQ(getTimeStringFromNumberOfSeconds(3725), "1 : 02");
}

TEST(Toolbox, CountsDownByTheServersClock)
{
    TestGame game;
    serverClock.setNow(5000);
    // The server's clock now stands at 5010. Hours aren't folded into days, so 100 of them stay
    // 100. A moment already past keeps its negative remaining, while the text for display stops at
    // "0".
    game.skip(10);
    const RemainingTime left = remainTimeFromNow(5010 + 100 * 3600 + 65);
    EXPECT_EQ(left.hours + ":" + left.minutes + ":" + left.seconds, "100:01:05");
    EXPECT_EQ(remainTimeFromNow(5000).remaining, -10);
    EXPECT_EQ(remainTimeFromNow(5000).seconds, "0");
}

TEST(Toolbox, FitsByTheTighterSideAndEnlargesOnlyIfAsked)
{
    TestGame game;
    Image& wide = addBox(stage.topLayer, {}, {100, 20});
    // The sides would allow factors of 4 and 3. The smaller one counts, and as it is above 1 it is
    // applied only when enlarging is asked for.
    fitImage(wide, {400, 60});
    EXPECT_EQ(wide.bounds().size(), Size(100, 20));
    fitImage(wide, {400, 60}, true);
    EXPECT_EQ(wide.bounds().size(), Size(300, 60));
    // Back to the natural size, so that the last case starts from 100 by 20: factors 0.5 and 3
    // give 50 by 10.
    wide.setScale(1);
    fitImage(wide, {50, 60});
    EXPECT_EQ(wide.bounds().size(), Size(50, 10));
}

TEST(Queue, AFullOneDropsTheOtherEnd)
{
    Queue<int> queue(3);
    // After 3 the queue holds 3, 2, 1. Pushing 4 in front drops the 1 at the back, and pushing 9
    // at the back drops the 4 in front.
    for (const int item : {1, 2, 3, 4})
        queue.pushfirst(item);
    queue.pushlast(9);
    EXPECT_EQ(queue.items(), (std::deque{3, 2, 9}));
    EXPECT_EQ(queue.poplast(), 9);
    EXPECT_EQ(queue.popfirst(), 3);
    EXPECT_EQ(queue.poplast(), 2);
    // Popping an empty queue yields nothing and does no harm; both ends are tried, as the first
    // gives false.
    EXPECT_FALSE(queue.poplast() || queue.popfirst());
    // This is the capacity, not the number of items, which is zero by now.
    EXPECT_EQ(queue.lenght(), 3);
}

TEST(DateConvert, KnowsThePersianCalendar)
{
    TestGame game;
    // The rows lie around the turns of months and years: the sixth month has 31 days, 1401 ends on
    // the 29th of its last month and the leap year 1403 on the 30th. After February 29, 2024 the
    // new year falls on March 20 instead of 21.
    for (const auto& [time, date] :
         std::map<Seconds, DateConvert::PersianDate>{{midnightUtc(2023, 1, 1), {1401, "دی", 11}},
                                                     {midnightUtc(2023, 3, 20), {1401, "اسفند", 29}},
                                                     {midnightUtc(2023, 3, 21), {1402, "فروردين", 1}},
                                                     {midnightUtc(2023, 9, 22), {1402, "شهريور", 31}},
                                                     {midnightUtc(2023, 9, 23), {1402, "مهر", 1}},
                                                     {midnightUtc(2024, 2, 29), {1402, "اسفند", 10}},
                                                     {midnightUtc(2024, 3, 20), {1403, "فروردين", 1}},
                                                     {midnightUtc(2024, 12, 31), {1403, "دی", 11}},
                                                     {midnightUtc(2025, 3, 20), {1403, "اسفند", 30}}})
        EXPECT_EQ(DateConvert::persianDate(time), date) << time;
}

TEST(DateConvert, WritesLocalTime)
{
    using enum DateConvert::Calendar;
    TestGame game({.language = "fa", .device = {.utcOffset = 210}});
    // 23:35 UTC on September 4. The offset of 210 minutes carries it to 03:05 on the 5th, so the
    // date has to be taken after the shift.
    const Seconds lateOnTheFourth = midnightUtc(2023, 9, 5) - 25 * 60;
    EXPECT_EQ(DateConvert::convertTimeToDate(lateOnTheFourth, gregorian), "03:05, September 05, 2023");
    EXPECT_EQ(DateConvert::convertTimeToDate(lateOnTheFourth, persian), "۰۳:۰۵, شهريور ۱۴, ۱۴۰۲");
    // Adding the offset to the largest time must not break the conversion; any text will do.
    EXPECT_NE(DateConvert::convertTimeToDate(INT64_MAX, persian), "");
}

TEST(Profanity, HidesBadWordsButNotThoseThatHoldThem)
{
    EXPECT_EQ(cleanOfProfanity("shit, motherfucker"), "***, ***");
    // A phrase of two words is hidden as one. In the next text the spaces around the word go with
    // it.
    EXPECT_EQ(cleanOfProfanity("ای بی شرف!"), "ای ***!");
    EXPECT_EQ(cleanOfProfanity("you dick you"), "you***you");
    for (const char* harmless : {"a dickens of a skirmish", "هر کس منطقه مسکونی داره", "اون تکون نخورد"})
        EXPECT_EQ(cleanOfProfanity(harmless), harmless);
}

TEST(KeyboardAvoider, LiftsAFormAsFarAsNeededAndAllowed)
{
    struct Case {
        double boxHeight;
        double anchorY;
        double liftedY;
    };
    TestGame game;
    // The keyboard's top is at 176.
    for (const Case& each : {Case{100, -20, 160}, {100, 30, 128}, {280, 120, 130}}) {
        Group& form = stage.topLayer.add<Group>({284, 160});
        KeyboardAvoider.track(form, each.boxHeight, addBox(form, {0, each.anchorY}, {80, 20}));
        KeyboardAvoider.lift();
        game.advance(150);
        EXPECT_DOUBLE_EQ(form.y, each.liftedY);

        // Tracked again while it is up, it still knows where it rests.
        KeyboardAvoider.track(form, each.boxHeight, form.child(0));
        KeyboardAvoider.dismiss();
        game.advance(150);
        EXPECT_EQ(form.y, 160);

        // A reset in the middle of the lift puts the form back, and what is left of the movement
        // must not carry it off again.
        KeyboardAvoider.lift();
        game.advance(50);
        KeyboardAvoider.reset(form);
        game.advance(150);
        EXPECT_EQ(form.y, 160);

        // Lifting once the form has been removed must do no harm.
        form.removeSelf();
        game.advance(50);
        KeyboardAvoider.lift();
    }
}

TEST(Toolbox, AnAgeIsToldInItsLargestWholeUnit)
{
    TestGame game;
    // Anything under two minutes is "Just now", as is a time still to come. After that the unit
    // changes at a full hour, day and 30 days, and the rest is cut off: a second less than two
    // hours is "1 hr ago".
    for (const auto& [age, text] : std::initializer_list<std::pair<Seconds, const char*>>{
             {-day, "Just now"},
             {2 * minute - 1, "Just now"},
             {2 * minute, "2 min ago"},
             {hour - 1, "59 min ago"},
             {2 * hour - 1, "1 hr ago"},
             {day - 1, "23 hr ago"},
             {day, "1 day ago"},
             {30 * day, "1 month ago"},
             {60 * day, "2 months ago"},
         })
        EXPECT_EQ(getAge(serverNow() - age), text);
}

} // namespace
