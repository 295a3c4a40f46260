/*
 * Checks the label that counts from one number to the next, with its variant beside an icon, and
 * the display that swaps between gold and nectar. A test starts a change by a call or a tap, moves
 * the game's clock to a chosen moment and reads what is on the stage, so the times in it follow
 * the length of the animations. Both fixtures start from known amounts: 100 for the label, and 100
 * gold with 5 nectar for the display.
 */
#include "core/Language.h"
#include "tests/TestGame.h"
#include "ui/ZNCurrencyHUDView.h"

#include <gtest/gtest.h>

namespace {

class NumberLabel : public testing::Test {
protected:
    static constexpr Color red{1, 0, 0};

    ZNNumberLabelView& make(ZNNumberLabelView::Options options)
    {
        return stage.sceneLayer.add<ZNNumberLabelView>({}, std::move(options));
    }

    const std::string& shown() const { return number.label->text(); }

    // Must come before number, whose initialiser already puts a label on the stage.
    TestGame game;
    ZNNumberLabelView& number = make({.value = 100, .labelAnimationColor = red});
};

class CurrencyHUD : public testing::Test {
protected:
    using enum ZNCurrencyHUDView::Currency;

    std::string amount() const { return game.text("currency.amount"); }
    // The large icon is the one in front.
    Image& largeIcon() const { return dynamic_cast<Image&>(game.get<Group>("currency.icons").child(1)); }
    Image& smallIcon() const { return dynamic_cast<Image&>(game.get<Group>("currency.icons").child(0)); }

    // At rest the front icon has its full size and the other 0.6 of it, 12.5 further left. In the
    // middle of a swap these don't hold.
    void expectAtRest(const std::string& largePicture) const
    {
        EXPECT_EQ(largeIcon().pictureName(), largePicture);
        EXPECT_EQ(largeIcon().xScale, 1);
        EXPECT_EQ(smallIcon().xScale, 0.6);
        EXPECT_EQ(largeIcon().x - smallIcon().x, 12.5);
    }

    TestGame game;
    ZNCurrencyHUDView& hud = stage.topLayer.add<ZNCurrencyHUDView>({400, 20}, {.goldValue = 100, .nectarValue = 5});
};

} // namespace

TEST_F(NumberLabel, WritesTheShortFormWithItsSignInTheDigitsOfTheLanguage)
{
    const struct {
        const char* language;
        std::int64_t value;
        bool showSign;
        const char* text;
    } cases[] = {{"en", 1500, false, "1,500"}, {"en", 25'000, true, "+25K"},         {"en", 0, true, "0"},
                 {"en", -7, true, "-7"},       {"en", 32'000'000'000, false, "32B"}, {"fa", 25'000, true, "+۲۵K"}};
    // Only gains get a sign from showSign: 0 stays bare, and -7 has its own. 1,500 is written out
    // while 25,000 becomes 25K, and in Persian the digits change but the K stays.
    for (const auto& [language, value, showSign, text] : cases) {
        Language.setLanguagePrefrence(language);
        EXPECT_EQ(make({.value = value, .showSign = showSign}).label->text(), text);
    }
}

TEST_F(NumberLabel, SwellsCountsAndShrinksBack)
{
    // The label already stands at 100, so there is nothing to count.
    number.setValue(100);
    EXPECT_FALSE(number.isAnimating());

    number.setValue(200);
    // 700 ms is about the middle of the count, hence some 150 on the way from 100 to 200. value()
    // still gives the old number and turns to 200 only at the end, 1430 ms in.
    game.advance(700);
    EXPECT_NEAR(std::stoi(shown()), 150, 2);
    EXPECT_EQ(number.value(), 100);
    EXPECT_EQ(number.label->xScale, 1.3);
    EXPECT_EQ(number.label->color, red);

    game.advance(730);
    EXPECT_FALSE(number.isAnimating());
    EXPECT_EQ(shown(), "200");
    EXPECT_EQ(number.value(), 200);
    EXPECT_EQ(number.label->xScale, 1);
    EXPECT_EQ(number.label->color, Color::black());
}

TEST_F(NumberLabel, OfTheValuesThatArriveDuringAChangeOnlyTheLatestIsCountedTo)
{
    // 200 starts at once. The others arrive while it runs, and each takes the place of the one
    // that waits, so 9000 and 1 must never show.
    for (const int value : {200, 9000, 1, 300}) {
        number.setValue(value);
        game.advance(100);
    }
    // The condition is never met on purpose: it lets the full 5000 ms pass and checks the text on
    // the way. With three digits on both sides, comparing the strings is comparing the numbers.
    game.advanceUntil(
        [&] {
            EXPECT_TRUE(shown().size() == 3 && shown() <= "300") << shown();
            return false;
        },
        5000);
    EXPECT_EQ(number.value(), 300);
}

TEST_F(NumberLabel, AValueThatWaitedNeverReplacesANewerOne)
{
    number.setValue(200);
    game.advance(1300);
    number.setValue(300);
    // 1500 ms after the start the change to 200 is over and the 300 that waited has its turn. The
    // 400 set at once must stop that count for good.
    game.advance(200);
    number.setValue(400, Pace::AtOnce);
    game.advance(4000);
    EXPECT_EQ(shown(), "400");

    // Finishing has nothing left to finish. It must not jump to the 300 that was broken off.
    number.cancelAndFinishAnimation();
    EXPECT_EQ(shown(), "400");
}

TEST_F(NumberLabel, SkippingShowsTheTargetAtRestAndDropsWhatWaits)
{
    number.setValue(200);
    game.advance(500);
    number.setValue(300);
    number.cancelAndFinishAnimation();
    EXPECT_EQ(number.label->xScale, 1);
    EXPECT_EQ(number.label->color, Color::black());
    game.advance(4000);
    // The target is that of the running change. The 300 was still waiting and is dropped, which
    // the long wait above confirms.
    EXPECT_EQ(shown(), "200");
}

TEST_F(NumberLabel, TakesAnyText)
{
    // Text that is a number is written like one, with its comma. Other text stands as it is and
    // counts as 0.
    number.setText("1500");
    EXPECT_EQ(shown(), "1,500");
    EXPECT_EQ(number.value(), 1500);

    number.setText("-");
    EXPECT_EQ(shown(), "-");
    EXPECT_EQ(number.value(), 0);
    // The value is 0 already, yet the dash has to give way, so an equal value must still be
    // written.
    number.setValue(0, Pace::AtOnce);
    EXPECT_EQ(shown(), "0");
}

TEST_F(NumberLabel, KeepsItsGapToTheIconAndItsAnchorHoweverLongItGets)
{
    const struct {
        const char* language;
        Align mode;
        bool isIconLeft;
    } cases[] = {{"en", Align::Left, true},   {"fa", Align::Left, true}, {"en", Align::Right, false},
                 {"fa", Align::Start, false}, {"fa", Align::End, true},  {"en", Align::Start, true}};
    // Left and Right mean the same in both languages, while Start and End follow the direction of
    // writing: Start puts the icon on the left in English and on the right in Persian.
    for (const auto& [language, mode, isIconLeft] : cases) {
        Language.setLanguagePrefrence(language);
        auto& gold = stage.sceneLayer.add<ZNGoldLabelView>(
            {50, 50}, {.mode = mode, .gap = 6, .additionalText = "+12", .anchor = Anchor::right});
        // Makes the number longer after the label was laid out, and 1500 ms lets the count finish.
        // The right edge must still be at 50, where the anchor holds it.
        gold.setValue(9999);
        game.advance(1500);
        const Rect icon = gold.icon->bounds();
        const Rect digits = gold.label->bounds();
        EXPECT_NEAR(isIconLeft ? digits.left() - icon.right() : icon.left() - digits.right(), 6, 1e-6);
        EXPECT_NEAR(gold.bounds().right(), 50, 1e-6);
    }
}

TEST_F(CurrencyHUD, ATapSwapsTheIconsAndIsIgnoredWhileTheNewOneComesForward)
{
    expectAtRest(Theme::goldIconImage);
    game.tap("currency.icons");
    EXPECT_EQ(amount(), "5");
    game.advance(100);
    // 100 ms into the swap a tap is ignored. At 250 ms the next one counts, although the icons are
    // not yet at rest.
    game.tap("currency.icons");
    EXPECT_EQ(amount(), "5");

    game.advance(150);
    game.tap("currency.icons");
    EXPECT_EQ(amount(), "100");
    game.advance(500);
    expectAtRest(Theme::goldIconImage);
}

TEST_F(CurrencyHUD, WithGoldAloneNothingSwitches)
{
    // Takes the fixture's display away, so that the names below find the new one.
    hud.removeSelf();
    auto& plain = stage.topLayer.add<ZNCurrencyHUDView>({400, 20}, {.goldValue = 100});
    game.tap("currency.icons");
    plain.setCurrency(nectar, 9);
    game.advance(1000);
    EXPECT_EQ(amount(), "100");
    EXPECT_EQ(plain.currentCurrency(), gold);
}

TEST_F(CurrencyHUD, ANewValueBringsItsCurrencyForwardEvenInTheMiddleOfASwap)
{
    game.tap("currency.icons");
    game.advance(100);
    EXPECT_FALSE(hud.setCurrency(gold, 120));
    // The old gold amount is back at once, although nectar was on its way forward. The count to
    // 120 comes after.
    EXPECT_EQ(amount(), "100");
    game.advance(2000);
    EXPECT_EQ(amount(), "120");
    expectAtRest(Theme::goldIconImage);

    EXPECT_TRUE(hud.setCurrency(nectar, 5));
    EXPECT_EQ(amount(), "5");
    // Nectar stood at 5 before, so it comes forward with no difference to show.
    EXPECT_FALSE(game.shows("difference"));
    expectAtRest(Theme::nectarIconImage);
}

TEST_F(CurrencyHUD, GainsRiseAndLossesSinkEachMeasuredFromTheValueBefore)
{
    hud.setCurrency(gold, 25'100);
    game.advance(500);
    // Held by reference over both changes, so the second one must reuse this text object.
    const auto& difference = game.get<Text>("difference");
    EXPECT_EQ(difference.text(), "+25K");
    EXPECT_EQ(difference.color, Palette::brightGreen);
    EXPECT_LT(difference.y, 0);

    // Comes while the first difference may still be moving. It is taken from 25,100, the last
    // value set, which makes -10, not from what the label happens to show.
    hud.setCurrency(gold, 25'090);
    game.advance(500);
    EXPECT_EQ(difference.text(), "-10");
    EXPECT_EQ(difference.color, Palette::sharpRedColor);
    EXPECT_GT(difference.y, 0);

    game.advance(1200);
    EXPECT_FALSE(game.shows("difference"));
    EXPECT_EQ(hud.currencyLabel->value(), 25'090);
}

TEST_F(CurrencyHUD, SwitchingWhileGoldCountsNeverShowsGoldBesideTheNectarIcon)
{
    hud.setCurrency(gold, 900);
    game.advance(300);
    game.tap("currency.icons");
    // Expects that for 3000 ms neither the amount nor a difference of gold turns up. The count
    // goes on unseen, and the swap back finds 900 there.
    EXPECT_FALSE(game.advanceUntil([&] { return amount() != "5" || game.shows("difference"); }, 3000));
    game.tap("currency.icons");
    EXPECT_EQ(amount(), "900");
}

TEST_F(CurrencyHUD, ATapOnTheAmountOpensTheShopOnce)
{
    int changes = 0;
    scenes.willChange.connect(hud.life, [&](const std::string&) { ++changes; });
    game.tap("currency.amount");
    // The second tap falls while the shop is opening and must not change the scene again.
    game.tap("currency.amount");
    EXPECT_EQ(scenes.currentPath(), "Scenes.Shop");
    EXPECT_EQ(changes, 1);
}
