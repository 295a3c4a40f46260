#include "base/Files.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/Network.h"
#include "core/Toolbox.h"
#include "features/account/AccountCalls.h"
#include "features/account/AccountEndpoints.h"
#include "platform/Platform.h"
#include "scene/Pictures.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

namespace {

constexpr Size challengeSize{130, 39};

// Asks the player to prove to be a person. The network holds back what has to wait for that, and opens this overlay;
// the only way out is the right answer.
class CaptchaOverlay final : public FormOverlay {
    void create(const SceneParams&) override
    {
        Form& form = addBox({.title = Language["Captcha"], .width = 300, .isClosable = false});
        form.addText(Language["Captcha input help"]);
        const Size frame{challengeSize.width + 4, challengeSize.height + 4};
        challengeRow_ = form.addRow(frame.height);
        challengeRow_->add<Shape>({}, {.size = frame, .radius = 4, .stroke = Theme::ink, .strokeWidth = 2});
        challengeRow_->add<Text>(
            {},
            {.text = Language["Loading Challenge ..."], .color = Color::grey(0.5), .maxWidth = challengeSize.width});
        answer_ = form.addField({.maxLength = 16, .id = "answer"});
        form.addButton({.label = Language["Continue"], .onRelease = [this] { submit(); }, .id = "continue"});
    }

    // A picture takes one answer, so after a complaint there is a new one.
    void show(Phase phase, const SceneParams& params) override
    {
        FormOverlay::show(phase, params);
        if (phase == Phase::Will)
            return;
        // Whoever made the request may be holding it.
        activityIndicator.hideAll();
        challenge_.remove();
        fetchChallenge();
        answer_->setText({});
        answer_->focus();
    }

    // Without its picture the overlay still takes an answer, and a wrong one brings a new picture.
    void fetchChallenge()
    {
        network.webRequest({.url = Constants.API_Path + API_Captcha,
                            .onFailure = [](const Failure& failure) { log("No captcha picture:", failure.text); },
                            .onReply = shown.guard([this](const HttpReply& reply) { showChallenge(reply); })});
    }

    void showChallenge(const HttpReply& reply)
    {
        const std::string file = platform.folders.temporary + "captcha.jpg"; // not art
        pictures.forget(file);
        if (reply.status != 200 || !writeFile(file, reply.response) || !pictures.exists(file))
            return log("No captcha picture:", reply.status);
        challenge_ = challengeRow_->add<Image>({}, {.name = file, .size = challengeSize, .id = "challenge"});
        stage.moveFrom(*challenge_, {.time = 300, .alpha = 0});
    }

    void submit()
    {
        const std::string answer = Toolbox::convertPersianNumberToEnglish(trimmed(answer_->text()));
        if (answer.empty())
            return complain("Captcha", "Please answer the question before proceeding");

        const auto busy = activityIndicator.hold(Language["Checking..."]);
        const auto captchaSuccess = [leave = shown.guard([] { scenes.hideOverlay(); }), busy] {
            network.resumeRequests(busy);
            leave();
        };
        submitCaptchaResult(answer, captchaSuccess, complainOfFailure("Captcha"));
    }

    Ref<Group> challengeRow_;
    Ref<Image> challenge_;
    Ref<TextField> answer_;
};

} // namespace

std::unique_ptr<Scene> makeCaptchaOverlay()
{
    return std::make_unique<CaptchaOverlay>();
}
