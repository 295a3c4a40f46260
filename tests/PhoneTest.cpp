#include "platform/Phone.h"
#include "core/Toolbox.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

TEST(Phone, APurchaseFailsAFrameLaterUnlessATestAnswers)
{
    const auto withoutStandIn = std::make_shared<TestWorld>();
    withoutStandIn->settings.standIn = {};
    TestGame game({.world = withoutStandIn});
    std::vector<std::string> errors;
    zarnNative.purchaseCallback.connect(stage.life, [&](const auto& result) { errors.push_back(result.error); });
    zarnNative.purchasePackageWithId("gold1", "7");
    EXPECT_TRUE(errors.empty());
    game.advance(50);
    EXPECT_EQ(errors, std::vector<std::string>{"Market Issue"});

    // While muted, the second purchase is still recorded among the calls but nothing answers it,
    // so the one error is still that of gold1.
    phone.answers.isMuted = true;
    zarnNative.purchasePackageWithId("gold2", "7");
    game.advance(50);
    EXPECT_EQ(errors.size(), 1U);
    EXPECT_EQ(zarnNative.calls().back().request["id"].text(), "gold2");
}

TEST(Phone, HandsOnlyWebAndMailAddressesToTheDesktop)
{
    TestGame game;
    for (const char* url : {"file:///etc/passwd", "--help", "myket://details", "https://grovanta.test/"})
        phone.openURL(url);
    phone.showPopup({.kind = Phone::Popup::share, .message = "Join me"});
    // The & and = of the message become %26 and %3D, so they stay part of the body and don't begin
    // a field of their own.
    phone.showPopup({.kind = Phone::Popup::mail, .subject = "Join me", .message = "a&bcc=b"});
    EXPECT_EQ(phone.openedURLs,
              (std::vector<std::string>{"https://grovanta.test/", "mailto:?subject=Join%20me&body=a%26bcc%3Db"}));
}

TEST(Phone, AWebPopupReportsItsFailureOnlyWhileItIsOpen)
{
    TestGame game;
    int errors = 0;
    const WebPopup::Options page{.url = "https://pay.test/",
                                 .shouldLoad = [](const std::string& url) { return url.starts_with("https:"); },
                                 .onError = [&](const std::string&) { ++errors; }};
    // Shown twice and closed once before a frame passes, yet one error may arrive: the one for the
    // page that is open.
    phone.webPopup.show(page);
    phone.webPopup.close();
    phone.webPopup.show(page);
    game.advance(50);
    EXPECT_EQ(errors, 1);

    // shouldLoad says no to this scheme. The popup closes, and that doesn't count as an error.
    phone.webPopup.navigate("app://receipt/1");
    EXPECT_FALSE(phone.webPopup.shown());
    EXPECT_EQ(errors, 1);
}

TEST(Phone, ARefusedPermissionLeadsBackToTheOverlayThatAsked)
{
    TestGame game("Scenes.Home");
    int granted = 0;
    const auto ask = [&] { return Toolbox::checkContactsPermission([&] { ++granted; }, "Scenes.CaptchaOverlay"); };
    EXPECT_TRUE(ask());
    game.advance(50);
    game.tap("Don't allow");
    game.advance(500);
    game.tap("OK");
    game.advance(500);
    EXPECT_EQ(scenes.overlayPath(), "Scenes.CaptchaOverlay");
    EXPECT_EQ(granted, 0);

    ask();
    game.advance(50);
    game.tap("Allow");
    // Once allowed, the permission is answered inside the call, without a frame or a tap: one
    // grant from the tap and one from here make 2.
    ask();
    EXPECT_EQ(granted, 2);

    platform.device.androidApiLevel.reset();
    EXPECT_FALSE(ask());
    EXPECT_EQ(granted, 2);
}

TEST(Phone, WithoutTheStandInNobodyIsAskedAndNothingIsDrawn)
{
    const auto world = std::make_shared<TestWorld>();
    world->settings.standIn = {};
    TestGame game({.world = world});
    std::vector<std::string> answers;
    const auto note = [&](const std::string& answer) { answers.push_back(answer); };
    zarnNative.initGoogle(note);
    zarnNative.signInGoogle();
    zarnNative.signOutGoogle(note);
    phone.requestAppPermission({}, [&](bool isGranted) { note(toText(isGranted)); });
    phone.openURL("https://www.grovanta.test/");
    game.advance(200);
    EXPECT_EQ(answers, (std::vector<std::string>{R"({"status":0})", R"({"status":0})", "false"}));

    DrawList list;
    // An empty list shows that none of these requests put up a dialog.
    game.game().paint(list);
    EXPECT_TRUE(list.empty());
}

} // namespace
