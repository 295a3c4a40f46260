#include "base/Files.h"
#include "base/Log.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Network.h"
#include "core/Toolbox.h"
#include "model/Player.h"
#include "scene/Pictures.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "scene/TextField.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Panel.h"
#include "ui/ParentStandardBaseOverlayClass.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr Size challengeSize{130, 39};

// The dialog takes the overlay's place. However it is closed, a new challenge follows.
void tryAgain(const std::string& reason)
{
    showDialogThen(scenes.current()->shown, {.title = "Captcha", .text = reason},
                   [] { scenes.showOverlay(CaptchaParams{}); });
}

// Asks the player to prove to be a person. The network holds back what has to wait for that, and opens this overlay;
// the only way out is the right answer.
class CaptchaOverlay final : public ParentStandardBaseOverlayClass {
    void create(const SceneParams& params) override
    {
        ParentStandardBaseOverlayClass::create(params);
        setBackAction({});
        contentGroup->add<Panel>({}, {.size = {320, 200}, .title = Language["Captcha"]});
        contentGroup->add<Text>({0, -36}, {.text = Language["Captcha input help"],
                                           .color = Theme::colorsSet::darkBlueColor,
                                           .width = 284,
                                           .maxHeight = 40});

        challenge_ = contentGroup->add<Group>({Language.mirrorX(-72), 15});
        challenge_->add<Shape>({}, {.size = {challengeSize.width + 4, challengeSize.height + 4},
                                    .radius = 4,
                                    .stroke = Theme::ink,
                                    .strokeWidth = 2});
        challenge_->add<Text>({}, {.text = Language["Loading Challenge ..."],
                                   .color = Theme::colorsSet::grayColor,
                                   .maxWidth = challengeSize.width});

        answer_ = contentGroup->add<TextField>(
            {Language.mirrorX(72), 15},
            {.size = challengeSize, .fontSize = 18, .maxLength = 16, .onSubmit = [this] { submit(); }, .id = "answer"});
        contentGroup->add<ZNButtonView>(
            {0, 68}, {.label = Language["Continue"], .onRelease = [this] { submit(); }, .id = "continue"});
        fetchChallenge();
    }

    void show(Phase phase, const SceneParams& params) override
    {
        ParentStandardBaseOverlayClass::show(phase, params);
        if (phase == Phase::Will)
            return;
        // Whoever made the request may be holding it.
        activityIndicator.hideAll();
        answer_->focus();
    }

    // Without its picture the overlay still takes an answer, and a wrong one brings a new picture.
    void fetchChallenge()
    {
        network.webRequest({.url = Constants.API_Path + API_Captcha,
                            .onFailure = [](const Failure& failure) { log("No captcha picture:", failure.text); },
                            .onReply = life.guard([this](const HttpReply& reply) { showChallenge(reply); })});
    }

    void showChallenge(const HttpReply& reply)
    {
        const std::string file = platform.folders.temporary + "captcha.jpg"; // not art
        pictures.forget(file);
        if (reply.status != 200 || !writeFile(file, reply.response) || !pictures.exists(file))
            return log("No captcha picture:", reply.status);
        auto& image = challenge_->add<Image>({}, {.name = file, .size = challengeSize, .id = "challenge"});
        stage.moveFrom(image, {.time = 300, .alpha = 0});
    }

    void submit()
    {
        const std::string answer = Toolbox::convertPersianNumberToEnglish(trimmed(answer_->text()));
        if (answer.empty())
            return tryAgain("Please answer the question before proceeding");

        stage.input.setKeyboardFocus(nullptr);
        const auto busy = activityIndicator.hold(Language["Checking..."]);
        const auto captchaSuccess = [close = life.guard([] { scenes.hideOverlay(); }), busy] {
            network.resumeRequests(busy);
            close();
        };
        const auto captchaFailure = [](const Failure& failure) { tryAgain(failure.text); };
        mainPlayer.submitCaptchaResult(answer, captchaSuccess, life.guard(captchaFailure));
    }

    Ref<Group> challenge_;
    Ref<TextField> answer_;
};

} // namespace

std::unique_ptr<Scene> makeCaptchaOverlay()
{
    return std::make_unique<CaptchaOverlay>();
}
