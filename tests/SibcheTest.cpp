/*
 * Takes a player through his account with the payment store, from registering and logging in to
 * paying, and checks the alerts on the way. The fixture fills fields by their ids, presses a
 * button and reads the alert that follows, and it can search the saved files for a text. A
 * recurring rule is that the email address may be saved but the password may not. The last test
 * leaves the fixture and talks to a separately running server.
 */
#include "features/payments/Sibche.h"
#include "core/Constants.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/payments/PaymentScenes.h"
#include "tests/Paying.h"
#include "tests/RealServer.h"

#include <filesystem>

namespace {

// The searches below look just for the part before the ampersand, so they would also find the
// password if the rest had been written in an escaped form.
constexpr char password[] = "s3cret&lime";

class SibcheAccount : public testing::Test {
protected:
    // Fields that are not named keep their text, so a test can correct the password alone.
    void fill(const std::map<std::string, std::string>& texts)
    {
        for (const auto& [field, text] : texts)
            game.get<TextField>(field).setText(text);
    }

    // What the alert says that the button brings.
    std::string answerTo(const char* button)
    {
        pressWhenThere(game, button);
        return readAlert(game);
    }

    bool anyFileHolds(const std::string& text) const
    {
        // Goes through the subfolders too, so a text is found in whichever saved file it lies.
        for (const auto& file : std::filesystem::recursive_directory_iterator(platform.folders.documents))
            if (file.is_regular_file() && readFile(file.path())->find(text) != std::string::npos)
                return true;
        return false;
    }

    TestGame game{{.scene = "Scenes.Home", .store = "sibche"}};
};

TEST_F(SibcheAccount, ThePlayerRegistersLogsInAndPays)
{
    const std::string nectar = shopProduct(31).productId;
    Sibche::checkUserLogin(nectar);
    pressWhenThere(game, "register");
    fill({{"name", "Kiwi"}, {"email", "kiwi@grove.test"}, {"password", password}, {"repeatedPassword", password}});
    // One reply that can't be read. The form must survive it, as the second press sends the same
    // texts without filling them in again.
    game.answer(API_SibcheRegister, standin::Page{"No JSON"});
    EXPECT_EQ(answerTo("register"), Language["Network Response returned false status"]);
    EXPECT_EQ(answerTo("register"), Language["ثبت نام انجام شد. تاییدیه به ایمیل شما ارسال شد"]);
    EXPECT_EQ(scenes.overlayPath(), "");

    Sibche::checkUserLogin(nectar);
    EXPECT_EQ(answerTo("forgot"), Language["یک ایمیل به شما ارسال شد"]);
    // The password was not typed on this screen. It is carried over from the registration, and
    // asking for the forgotten one must not clear it.
    EXPECT_EQ(game.get<TextField>("password").text(), password);
    fill({{"password", "wrong"}});
    EXPECT_EQ(answerTo("logIn"), "That email address and password don't go together.");
    fill({{"password", password}});
    pressWhenThere(game, "logIn");
    // Logging in leads straight on to the payment that was asked for, and a failed payment does
    // not undo the log-in.
    pressWhenThere(game, "Fail");
    EXPECT_EQ(game.text("alertText"), Language["خطا در خرید"]);
    closeAlert(game);

    // Now the store knows him.
    const std::int64_t before = mainPlayer.nectar;
    // Three rounds without a log-in form, of which just the last pays. That is why the nectar
    // grows by 50 and not by 150.
    for (const char* button : {"Cancel", "close", "Pay"}) {
        Sibche::checkUserLogin(nectar);
        ASSERT_TRUE(game.advanceUntil([&] { return game.canReach("Pay"); }));
        pressWhenThere(game, button);
        EXPECT_EQ(scenes.overlayPath(), "");
        EXPECT_FALSE(phone.webPopup.shown());
    }
    EXPECT_EQ(mainPlayer.nectar, before + 50);
    EXPECT_TRUE(nothingIsLeftWaiting());
    // Also proves that the search works, without which the check of the password would mean
    // nothing.
    EXPECT_TRUE(anyFileHolds("kiwi@grove.test"));
    EXPECT_FALSE(anyFileHolds("s3cret"));
}

TEST_F(SibcheAccount, TheRegistrationStopsAtTheFirstRuleThatIsBroken)
{
    // Each row keeps the rules before it and breaks the next, so the order of the rows is the
    // order of the checks. The last password has five letters but ten bytes in UTF-8, so its
    // length must be counted in letters to be refused.
    const char* cases[][5] = {{"", "", "", "", "نام کاربری را وارد نمایید"},
                              {"Kiwi", "", "", "", "پست الکترونیک را وارد نمایید"},
                              {"Kiwi", "k", "", "", "رمز عبور را وارد نمایید"},
                              {"Kiwi", "k", "a", "", "رمز عبور مجدد را وارد نمایید"},
                              {"Kiwi", "k", "a", "b", "رمز عبور مجدد را اشتباه وارد کرده اید"},
                              {"Kiwi", "k", "a", "a", "لطفان پست الکترونیک صحیح را وارد کنید"},
                              {"Kiwi", "k@wwwx.test", "a", "a", "لطفان پست الکترونیک صحیح را وارد کنید"},
                              {"Kiwi", "k@grove.www", "سیبچه", "سیبچه", "رمز عبور حداقل ۶ حرف است"}};
    game.open(SibcheRegisterParams::scenePath);
    for (const auto& [name, email, first, second, complaint] : cases) {
        fill({{"name", name}, {"email", email}, {"password", first}, {"repeatedPassword", second}});
        EXPECT_EQ(answerTo("register"), Language[complaint]);
        EXPECT_EQ(game.get<TextField>("email").text(), email);
        // Both passwords are emptied after a complaint, while the email address stays.
        EXPECT_EQ(game.get<TextField>("password").text() + game.get<TextField>("repeatedPassword").text(), "");
    }
    EXPECT_TRUE(game.requests(API_SibcheRegister).empty());
}

TEST_F(SibcheAccount, APasswordThatIsFoundInTheFileIsTakenOutOfIt)
{
    // Written before the screen opens, since opening it reads the password into the field and
    // saves the file without it.
    writeFile(platform.folders.documents + "userAcount.json", R"({"email": "kiwi@grove.test", "password": "s3cret"})");
    game.open(SibcheLoginParams::scenePath);
    EXPECT_EQ(game.get<TextField>("password").text(), "s3cret");
    EXPECT_FALSE(anyFileHolds("s3cret"));
}

TEST(SibcheHost, TheServerProgramPlaysItOverHttps)
{
    RealServer server;
    TestGame game({.store = "sibche", .realServer = server.settings()});
    std::string outcome;
    Sibche::registerUser(
        {"kiwi@grove.test", password}, "Kiwi", [&] { outcome = "registered"; },
        [&](const Failure& failure) { outcome = failure.text; });
    // Either callback ends the wait. If neither comes in time, the outcome stays empty and the
    // check fails; a refusal shows its own text there.
    game.advanceUntil([&] { return !outcome.empty(); }, 60'000);
    EXPECT_EQ(outcome, "registered");
}

} // namespace
