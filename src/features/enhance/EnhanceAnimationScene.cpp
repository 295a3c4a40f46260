/*
 * Replays an enhancement: the card starts with its old power and counts up to the new one while
 * sacrifices or drops of nectar hit it. With sacrifices the button to go on appears after the last
 * hit and its swell, with nectar at the first drop. An early tap stops whatever is moving and sets
 * the end state directly, so both ways lead to the final power and the button.
 */
#include "features/enhance/AnimationScenes.h"
#include "features/enhance/ImprovementStage.h"
#include "features/tutorial/TutorialHosts.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"

namespace {

constexpr double sacrificeHeight = 150;
// Beyond the screen's edge.
constexpr double waitingDistance = 50;
// From one sacrifice to the next.
constexpr int sacrificePeriod = 300;
// Longer than the 300 between two sacrifices, so the next one sets out 60 before the last has
// landed.
constexpr int slideTime = 360;
constexpr int nectarCountTime = 600;

// The sacrifices, or drops of nectar, fly into the card while its power counts up. A tap skips to the end.
class EnhanceAnimationScene final : public ImprovementStage {
    void create(const SceneParams&) override { tutorialHosts.host(*this); }

    void play(const SceneParams& params) override
    {
        const auto visit = params.as<EnhanceAnimationParams>();
        finalPower_ = visit.enhancedCard.power;
        sacrificeCardViews_ = props->add<Group>();
        enhanceGroup_ = props->add<Group>();
        enhancedCardView_ = addCard(*enhanceGroup_, visit.enhancedCard, "enhancedCard");
        // The card comes with its new power, so it is set back at once, without a count, to have
        // something to count up from.
        enhancedCardView_->power->setValue(visit.originalPower, Pace::AtOnce);
        if (visit.sacrifices.empty())
            animateNectarToCard();
        else
            animateSacrificeCards(visit.sacrifices);
    }

    void animateSacrificeCards(const std::vector<UserCard>& sacrifices)
    {
        const int count = int(sacrifices.size());
        for (int index = 0; index < count; ++index)
            slideIn(sacrifices[index], index, index == count - 1);
        scatterJunk({.time = 1200, .earliest = 80, .latest = count * 400 - 300});
        // Three sacrifices set out at 0, 300 and 600 and the last lands at 960, while the count
        // takes 900 and is done just before.
        countUp(count * sacrificePeriod);
    }

    // From the right and from the left by turns.
    void slideIn(const UserCard& sacrifice, int index, bool isLast)
    {
        const int side = index % 2 == 0 ? 1 : -1;
        auto& view = addCard(*sacrificeCardViews_, sacrifice, "sacrifice", sacrificeHeight);
        // Starts wholly off the stage. On a stage 480 wide a card of 100 starts at 240 + 50 + 50 =
        // 340, its near edge 50 beyond the border.
        view.x = side * (stage.width() / 2 + waitingDistance + view.width() / 2);
        view.rotation = side * 20;
        // The view removes itself first and is not touched after that.
        const auto arrive = [this, &view, isLast] {
            view.removeSelf();
            AudioManager.playEffect("Animations/splat.wav");
            enhancedCardView_->shakeCard(1, 4);
            if (isLast)
                swell([this] { showContinueButton(); });
        };
        stage.moveTo(
            view, {.time = slideTime, .delay = index * sacrificePeriod, .x = 0, .rotation = 0, .onComplete = arrive});
    }

    // The player may go on from the first drop.
    void animateNectarToCard()
    {
        flyIn(Theme::nectarIconImage, [this](int index) {
            enhancedCardView_->shakeCard(1, 4);
            // Further drops just shake the card; the count, the swell and the button must start
            // once.
            if (index > 0)
                return;
            countUp(nectarCountTime);
            swell();
            showContinueButton();
        });
    }

    void countUp(int time)
    {
        // Set before the value, as setting the value starts the count.
        enhancedCardView_->power->numberUpdateAnimationLength = time;
        enhancedCardView_->power->setValue(finalPower_);
    }

    void swell(Action then = {})
    {
        AudioManager.playEffect("Audio/GV-reveal.wav");
        celebrate(*enhancedCardView_);
        const auto settle = [this, then] {
            stage.moveTo(*enhanceGroup_, {.time = 900, .scale = 1, .easing = Easing::outElastic, .onComplete = then});
        };
        // Up to 1.2 in 90 and back in 900, and then the follow-up, 990 after the hit.
        stage.moveTo(*enhanceGroup_, {.time = 90, .scale = 1.2, .onComplete = settle});
    }

    void tapEarly() override { skipAnimations(); }

    void skipAnimations()
    {
        sacrificeCardViews_.remove();
        clearEffects();
        // Cancelled before the scale is reset, or a running swell would go on changing it.
        stage.cancel(*enhanceGroup_);
        enhanceGroup_->setScale(1);
        // A tap may come before the first drop has started the count. Finishing the animation
        // alone would then leave the old power standing.
        enhancedCardView_->power->setValue(finalPower_);
        enhancedCardView_->power->cancelAndFinishAnimation();
        shine();
        showContinueButton();
    }

    std::int64_t finalPower_ = 0;
    Ref<Group> sacrificeCardViews_;
    // It swells, while the card in it shakes.
    Ref<Group> enhanceGroup_;
    Ref<CardView> enhancedCardView_;
};

} // namespace

std::unique_ptr<Scene> makeEnhanceAnimationScene()
{
    return std::make_unique<EnhanceAnimationScene>();
}

SceneParams sampleEnhanceAnimation()
{
    return EnhanceAnimationParams{.enhancedCard = sampleCard(5),
                                  .originalPower = sampleCard(5).power / 2,
                                  .sacrifices = {sampleCard(1), sampleCard(2), sampleCard(3)}};
}
