/*
 * Tests of the robot check, from the first crowded request to the answer, with client and server
 * both running in TestGame. The fixture sends gold collections at a chosen pace, counts successes
 * in collected and keeps the latest failure code in refusal. When they come too fast, the next
 * request is held and an overlay asks for the text of a picture; the right text lets the request
 * go. The tests read that text from the server's database. The last two go round the overlay to
 * see what the server enforces by itself.
 */
#include "server/Captcha.h"
#include "core/BackKey.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Network.h"
#include "core/Toolbox.h"
#include "features/account/AccountCalls.h"
#include "features/account/AccountEndpoints.h"
#include "features/home/HomeCalls.h"
#include "model/Player.h"
#include "server/ErrorCodes.h"
#include "tests/Launch.h"
#include "ui/ActivityIndicatorView.h"

using standin::RobotCheck;

namespace {

constexpr char overlay[] = "Scenes.CaptchaOverlay";

class Captcha : public testing::Test {
protected:
    void collect(int times, double pause = 100)
    {
        for (; times > 0; --times) {
            // The success callback keeps a copy of the hold, so the indicator goes on showing
            // after the loop for as long as a request waits.
            const auto busy = activityIndicator.hold();
            collectGold([this, busy](std::int64_t) { ++collected; },
                        [this](const Failure& failure) { refusal = failure.code; });
            game.advance(pause);
        }
    }

    // The last collection is held back.
    void provoke()
    {
        collect(RobotCheck::mostCalls + 2);
        game.advance(400);
        // The mostCalls + 1 collections that went through leave the count, so a later 1 means the
        // held one.
        collected = 0;
    }

    // Has to be read afresh for a new picture, as the earlier text no longer counts. Without a
    // check on record, value() throws.
    std::string rightAnswer() { return game.server().database().find<RobotCheck>(mainPlayer.id).value().answer; }

    void answer(const std::string& text)
    {
        game.tap("answer");
        game.type(text);
        game.tap("continue");
    }

    TestGame game{"Scenes.Sample"};
    int collected = 0;
    std::optional<int> refusal;
};

} // namespace

TEST_F(Captcha, IsNotAskedAtAPersonsPace)
{
    collect(RobotCheck::mostCalls + 5, 2100);
    EXPECT_EQ(collected, RobotCheck::mostCalls + 5);
}

TEST_F(Captcha, TheRightAnswerLetsTheHeldRequestGo)
{
    int backPresses = 0;
    BackKey::_backAction = [&] { ++backPresses; };
    provoke();
    EXPECT_TRUE(game.shows("challenge"));
    // The first only leaves the field.
    game.pressBack();
    // This press meets the overlay, which stays. The count of 1 at the end shows that neither
    // press reached _backAction.
    game.pressBack();
    ASSERT_EQ(scenes.overlayPath(), overlay);

    answer(Toolbox::convertEnglishNumberToPersian(rightAnswer()));
    game.advanceUntil([] { return !scenes.overlay(); });
    EXPECT_TRUE(activityIndicator.isShowing());
    game.advance(500);
    EXPECT_EQ(collected, 1);
    EXPECT_FALSE(activityIndicator.isShowing());
    game.pressBack();
    EXPECT_EQ(backPresses, 1);
}

TEST_F(Captcha, AWrongOrEmptyAnswerBringsANewPicture)
{
    provoke();
    for (const char* attempt : {"banana", ""}) {
        const auto pictureCount = game.requests(API_Captcha).size();
        answer(attempt);
        ASSERT_TRUE(showsAlert(game, "Captcha"));
        closeAlert(game);
        game.advance(400);
        ASSERT_EQ(scenes.overlayPath(), overlay);
        EXPECT_EQ(game.requests(API_Captcha).size(), pictureCount + 1);
    }
    // Both attempts bring an alert and a new picture, but the empty one is not sent, so there is
    // one request for the two.
    EXPECT_EQ(game.requests(API_SubmitCaptcha).size(), 1U);
    answer(rightAnswer());
    game.advance(500);
    EXPECT_EQ(collected, 1);
}

TEST_F(Captcha, IsAskedForWhatWasRefusedAfterTheDemandWasForgotten)
{
    // The last success brings the demand.
    collect(RobotCheck::mostCalls + 1);
    game.advance(400);
    ASSERT_EQ(std::exchange(collected, 0), RobotCheck::mostCalls + 1);
    // The client forgets the demand with the load, but the server does not. Both calls below go
    // out, are refused there and are repeated after the answer, without a failure reaching the
    // callbacks.
    game.load();
    ASSERT_FALSE(network.needsCaptcha());

    collect(2, 0);
    game.advance(400);
    ASSERT_EQ(scenes.overlayPath(), overlay);
    answer(rightAnswer());
    game.advance(500);
    EXPECT_EQ(collected, 2);
    EXPECT_EQ(refusal, std::nullopt);
    EXPECT_FALSE(scenes.overlay());
}

TEST_F(Captcha, WhatIsNoPictureIsNotShown)
{
    game.answer(API_Captcha, standin::Fault::Garbage);
    provoke();
    EXPECT_FALSE(game.shows("challenge"));
    // The server has a text on record all the same, so the answer counts with no picture in sight.
    answer(rightAnswer());
    game.advance(500);
    EXPECT_EQ(collected, 1);
}

TEST_F(Captcha, TheServerInsistsWhateverTheClientDoes)
{
    provoke();
    game.skip(3600);
    // Sends the held request without an answer. Even after an hour the server refuses it.
    network.resumeRequests();
    game.advance(200);
    EXPECT_EQ(collected, 0);
    EXPECT_EQ(refusal, 123);
    EXPECT_TRUE(network.needsCaptcha());
}

TEST_F(Captcha, APictureTakesOneAnswerAndGuessingSoonHasToWait)
{
    const auto refusalOf = [this](const std::string& guess) {
        std::optional<int> code;
        submitCaptchaResult(guess, {}, [&code](const Failure& failure) { code = failure.code; });
        game.advance(100);
        return code;
    };
    provoke();
    const std::string spent = rightAnswer();
    EXPECT_EQ(refusalOf("banana"), ErrorCode::CaptchaInvalid);
    // "banana" has used up the picture, so its right text fails as well. These guesses bring the
    // total to mostGuesses, after which even the right text of a fresh picture is refused until 60
    // seconds have passed.
    for (int guess = 1; guess < RobotCheck::mostGuesses; ++guess)
        EXPECT_EQ(refusalOf(spent), ErrorCode::CaptchaInvalid);

    network.webRequest({.url = Constants.API_Path + API_Captcha});
    game.advance(100);
    EXPECT_EQ(refusalOf(rightAnswer()), ErrorCode::TooOften);
    EXPECT_TRUE(network.needsCaptcha());
    game.skip(60);
    EXPECT_EQ(refusalOf(rightAnswer()), std::nullopt);
}
