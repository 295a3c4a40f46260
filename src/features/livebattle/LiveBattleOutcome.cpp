/*
 * Shows how a live battle ended: two pages of participants under a tab bar, and the battle's chat
 * in the strip that the pages leave free. The parameters are kept in the screen, so coming back
 * without new ones shows the same result and merely enters the chat again. Each showing enters the
 * chat and each hiding leaves it. On the way out the home screen is told to play what the result
 * has earned.
 */
#include "core/Language.h"
#include "core/Palette.h"
#include "features/livebattle/LiveBattleMessageView.h"
#include "features/livebattle/LiveBattleNotificationBarView.h"
#include "features/livebattle/LiveBattleOutcomeView.h"
#include "features/navigation/HomeScreen.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Screen.h"

namespace {

// The result of a live battle, one tab for each side, beside the chat of all who took part.
class LiveBattleOutcome final : public Screen {
    void show(Phase phase, const SceneParams& params) override
    {
        if (phase != Phase::Will)
            return;
        // Whoever comes back from elsewhere finds the last one.
        if (!params.isAbsent() || !bar)
            build(params.as<LiveBattleOutcomeParams>());
        chat_->enter(shown);
        using State = LiveBattleNotificationBarView::State;
        const auto makeWay = [this](State state) { chat_->showMessageField(state == State::close); };
        liveBattleNotificationBarView.changeState.connect(shown, makeWay);
        // The signal tells of changes alone, so the state that the bar has now must be applied by
        // hand.
        makeWay(liveBattleNotificationBarView.state());
    }

    void hide(Phase phase) override
    {
        if (phase != Phase::Will)
            return;
        chat_->leave();
        auto* home = scenes.find<HomeScreen>();
        // The flag is cleared even if there is no home screen, so one result can't play its
        // animation twice when the player comes and goes.
        if (std::exchange(outcome_.showRankupAnimation, false) && home)
            home->animateRankUp();
        if (std::exchange(outcome_.showGoldAnimation, false) && home)
            home->updateGold();
    }

    void build(LiveBattleOutcomeParams outcome)
    {
        // Everything below reads the member, for the parameter has been moved from.
        outcome_ = std::move(outcome);
        using Side = LiveBattleOutcomeView::Side;
        // The pages work out their own width with the same function, and this keeps them and the
        // chat from overlapping.
        const Rect area = LiveBattleOutcomeView::chatArea(addTabBar());
        bar->addTab<LiveBattleOutcomeView>({Language["Own"]}, outcome_, Side::owner);
        bar->addTab<LiveBattleOutcomeView>({Language["Opponent"]}, outcome_, Side::opponent);
        content->add<Line>({Language.leadingEdge(area).x, area.top()},
                           {.by = {0, area.height}, .width = 3, .color = Palette::greenColor});
        // Two narrower and shifted by one, the chat keeps its far edge and starts 2 inside the
        // area, clear of the line, which takes 1.5 of its width there.
        chat_ = content->add<LiveBattleMessageView>(area.centre() + Point{Language.mirrorX(1), 0},
                                                    Size{area.width - 2, area.height}, outcome_.battleId);

        AudioManager.playEffect(outcome_.hasWon ? "Audio/GV-win.wav" : "Audio/GV-lose.wav");
        // The middle of the page and not of the screen: with a body of 480 and a chat of 197, the
        // page runs from -240 to 43 and its middle is -98.5. The 40 is the middle of the verdict's
        // banner, a margin of 6 and half of 68.
        if (outcome_.hasWon)
            EffectsManager.showFireworkEffect(
                content->localToContent({Language.mirrorX(-area.width / 2), area.top() + 40}));
    }

    LiveBattleOutcomeParams outcome_;
    Ref<LiveBattleMessageView> chat_;
};

} // namespace

std::unique_ptr<Scene> makeLiveBattleOutcome()
{
    return std::make_unique<LiveBattleOutcome>();
}

// A made-up result with the player's own cards in it. It covers names in both directions of
// writing, a participant without cards, a negative score and benefits that are partly zero.
SceneParams sampleLiveBattleOutcome()
{
    std::vector<UserCard> cards;
    for (const auto& [id, card] : mainPlayer.cards)
        if (cards.size() < 5)
            cards.push_back(card);
    // The smaller of the two numbers keeps the range inside the list when the player owns fewer
    // than three cards.
    const std::vector<UserCard> fewer(cards.begin(), cards.begin() + std::min<std::size_t>(cards.size(), 3));
    return LiveBattleOutcomeParams{
        .battleId = 7,
        .hasWon = true,
        .friends = {{.id = mainPlayer.id,
                     .name = mainPlayer.name,
                     .score = 12,
                     .power = 12'345,
                     .goldGain = 25'000,
                     .xpGain = 1'500,
                     .heroBenefits = {1'200, 600, 3'400},
                     .cards = cards},
                    {.id = 2, .name = "Strawberry Sam", .power = 8'100, .goldGain = 900, .xpGain = 150, .cards = fewer},
                    {.id = 3, .name = "آلبالو", .power = 640, .goldGain = 80, .xpGain = 15}},
        .enemies = {{.id = 4, .name = "Kiwi77", .score = -12, .power = 9'999, .xpGain = 30, .cards = cards},
                    {.id = 5, .name = "گیلاس ترش", .power = 1'000, .heroBenefits = {0, 3'900, 0}, .cards = fewer}},
        .enemiesTribe = "The Sour Orchard",
        .showRankupAnimation = true,
        .showGoldAnimation = true};
}
