// The replay of a fight that the server has decided. What happens and when is in ReplayScript, a card's moves are in
// ReplayCard.
#include "base/Log.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "data/GameData.h"
#include "features/battle/BattleOutComeView2.h"
#include "features/battle/BossBattleAlert.h"
#include "features/battle/FightScenes.h"
#include "features/battle/ReplayCard.h"
#include "features/battle/ReplayScript.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/Card.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Exhibits.h"

namespace {

using Beat = ReplayScript::Beat;
using Cards = std::vector<Ref<ReplayCard>>;
using Side = ReplayScript::Side;

// Between the rows and the screen's edges, and between two cards: as far as there is room, and at least.
constexpr double margin = 8;
constexpr double widestGap = 16;
constexpr double narrowestGap = 3;

// While the cards lie in their piles, and between the rows.
constexpr double openingBannerScale = 0.55;
constexpr double bannerScale = 0.3;
// A flash leaves the arena in sight, which is easier on the eyes.
constexpr double flashStrength = 0.6;
constexpr Color bossLight = Color::hex(0xff8f86);
// hide() compares with ==, so the mark on new cards goes after a replay at exactly this level.
constexpr int lastLevelOfNewCards = 4;

// Attackers get the larger y. The distance from the centre is capped at 100 and shrinks on a low
// screen, so that half a card and the margin still fit: with a stage 320 high and a card 120 high,
// 160 - 8 - 60 = 92 is used.
double rowY(Side side)
{
    const double fromMiddle = std::min(stage.height() / 2 - margin - ReplayCard::cardSize.height / 2, 100.0);
    return stage.centre().y + (side == Side::attacker ? fromMiddle : -fromMiddle);
}

// Both rows run in the direction of reading, so that those who meet first face each other. One that is too long for
// the screen gets smaller cards, so that no power is covered.
void lineUp(const Cards& cards)
{
    const double count = double(cards.size());
    // Places count from the row's middle: four cards get -1.5, -0.5, 0.5 and 1.5. An empty row
    // never enters the loop, so nothing is divided by a count of zero.
    for (double place = -(count - 1) / 2; const auto& card : cards) {
        // The step from one card's middle to the next. Ten cards 60 wide on a stage 480 wide would
        // take 76 each but get (480 - 8) / 10 = 47.2, and are scaled to 47.2 / 63, about 0.75.
        // With the full 76 the quotient exceeds 1 and is capped at natural size.
        const double pitch = std::min(card->width() + widestGap, (stage.width() - margin) / count);
        stage.moveTo(*card, {.time = 450,
                             .x = stage.centre().x + Language.mirrorX(place++ * pitch),
                             .scale = std::min(1.0, pitch / (card->width() + narrowestGap)),
                             .easing = Easing::inSine});
    }
}

// The two rows, and all that goes on around them.
class Board final : public Group {
public:
    // Needs visit.operation to be set, which show() checks beforehand. The rows are filled in the
    // script's order, because a beat names its card by side and place.
    Board(const BattleAnimationParams& visit, const ReplayScript& script) : result_(*visit.operation)
    {
        // The board lies over the arena picture, and taps must get through to that picture's
        // onTap.
        ignoresTouches = true;
        flash_ = add<Shape>(stage.centre(), {.size = Stage::fullScreen, .id = "flash"});
        flash_->alpha = 0;
        // The whole arena is the cards' until one side has won.
        exhibits.add(*flash_);
        banner_ = add<BossBattleAlert>(stage.centre(),
                                       {.opponentName = result_.isQuest() ? visit.opponentName : result_.defender.name,
                                        .barSize = {400, 65},
                                        .fontSize = 32});
        createCards(script.defenders, Side::defender, visit.isTutorial);
        createCards(script.attackers, Side::attacker, visit.isTutorial);
    }

    void begin()
    {
        AudioManager.playEffect("Audio/GV-battle-begin.wav");
        banner_->animationEffect();
        stage.moveTo(*banner_, {.time = 300, .scale = openingBannerScale});
        bringCardsToScreen(Side::attacker);
        bringCardsToScreen(Side::defender);
    }

    void play(const Beat& beat)
    {
        using enum Beat::Kind;
        // Looked up only in the cases that call it, so a beat without a card, such as spread or
        // end, never touches the rows. The index is unchecked: place must lie within that side's
        // row.
        const auto card = [&]() -> ReplayCard& { return *row(beat.side)[beat.place]; };
        switch (beat.kind) {
        case spread: return scatterCardsToRows();
        case comboCall: return callCombos(beat.side);
        case comboRise: return card().riseForCombo();
        case comboGain: return card().gainByCombo(beat.power, beat.benefit);
        case combosOver: return bringBackComboCardsToRow();
        case heroRise: return card().riseAsHero();
        case heroFlash: return flashScreen(Palette::heroBattleAnimation, "Audio/GV-hero.wav");
        case heroGain: return card().gainByHero(beat.power);
        case clock: return card().showClock();
        case lunge: return card().lungeAt(*row(Side::defender)[beat.target]);
        case hit: return card().takeHit(beat.power);
        case recoil: return card().dropTo(beat.power);
        case fall: return card().fall();
        case end: return celebrate();
        }
    }

private:
    Cards& row(Side side) { return side == Side::attacker ? attackers_ : defenders_; }

    // A row begins as a pile in its corner, the first card on top.
    void createCards(const ReplayScript::Row& fighters, Side side, bool isCircled)
    {
        const bool attacks = side == Side::attacker;
        for (const ReplayScript::Fighter& fighter : fighters) {
            // The size before the card joins the row: 0, 1, 2 and so on, which serves both the id
            // and the index that beats use.
            const int place = int(row(side).size());
            auto& card = cards_.add<ReplayCard>({}, {.face = fighter.face,
                                                     .forward = attacks ? -1 : 1,
                                                     .isCircled = isCircled,
                                                     .id = concat(attacks ? "attacker" : "defender", place)});
            // Attackers are piled at the left edge, defenders at the right. With cards 60 wide the
            // first middle lies 16 + 30 = 46 from the edge and the next ones 51 and 56, so each
            // card sticks out a little behind the one before.
            const double fromEdge = 2 * margin + card.width() / 2 + 5 * place;
            card.setPosition({attacks ? fromEdge : stage.width() - fromEdge, rowY(side)});
            card.toBack();
            row(side).push_back(card);
        }
        // Lifts the cards above the flash and the banner, which the constructor's body added after
        // this group.
        cards_.toFront();
    }

    void bringCardsToScreen(Side side)
    {
        const double outside =
            side == Side::attacker ? stage.height() + ReplayCard::cardSize.height : -ReplayCard::cardSize.height;
        for (const auto& card : row(side))
            stage.moveFrom(*card, {.time = 750, .y = outside, .easing = Easing::outElastic});
    }

    void scatterCardsToRows()
    {
        AudioManager.playEffect("Audio/GV-cardPlay.wav");
        stage.moveTo(*banner_, {.time = 300, .scale = bannerScale, .easing = Easing::inBack});
        lineUp(attackers_);
        lineUp(defenders_);
    }

    // Their names take the banner's place for a moment.
    void callCombos(Side side)
    {
        const bool attacks = side == Side::attacker;
        const auto& combos = attacks ? result_.attackerComboCardData : result_.defenderComboCardData;
        const bool isAlone = (attacks ? result_.defenderComboCardData : result_.attackerComboCardData).empty();
        std::string names;
        for (const Fights::PlayedCombo& played : combos)
            if (const CardCombo* combo = findRow(gameData.cardComboData(), played.id))
                names += (names.empty() ? "" : " + ") + combo->name;

        // With combos on both sides the sound comes with the attackers' call alone, not twice.
        if (attacks || isAlone)
            AudioManager.playEffect("Audio/GV-reveal.wav");
        // A side that calls alone gets the middle and nearly the full width; otherwise each gets
        // its half. On a stage 480 wide that is 464 for the names, or 224 centred 120 to either
        // side.
        const double quarter = stage.width() / 4;
        const Point offset = isAlone ? Point{0, attacks ? -6 : 6} : Point{attacks ? -quarter : quarter, 0};
        auto& call = calls_.add<Label>(stage.centre() + offset, {.text = names,
                                                                 .size = 26,
                                                                 .color = Palette::orangeColor,
                                                                 .maxWidth = (isAlone ? 4 : 2) * quarter - 2 * margin,
                                                                 .id = "comboName"});
        calls_.toFront();
        stage.moveFrom(call, {.time = 700, .scale = 0.2, .easing = Easing::outElastic});
        stage.moveTo(*banner_, {.time = 150, .alpha = 0});
    }

    void bringBackComboCardsToRow()
    {
        for (const Side side : {Side::attacker, Side::defender})
            for (const auto& card : row(side))
                card->returnToRow();
        calls_.removeChildren();
        banner_->alpha = 1;
        flashScreen(Color::white(), "Audio/GV-battle.wav");
    }

    // Three times, each fading further than the last.
    void flashScreen(Color color, const char* sound)
    {
        AudioManager.playEffect(sound);
        flash_->fill = color.withAlpha(flashStrength);
        // Six steps follow one another by their delays, 0, 75 and so on up to 375, so the flash is
        // over after 450. The list must end at 0, or a veil would stay on the arena.
        constexpr int stepTime = 75;
        int step = 0;
        for (const double level : {1.0, 0.8, 1.0, 0.4, 1.0, 0.0})
            stage.moveTo(*flash_, {.time = stepTime, .delay = stepTime * step++, .alpha = level});
    }

    // Those who are left gather in the middle.
    void celebrate()
    {
        exhibits.dropWithin(*this);
        // A copy, so that dropping the fallen leaves the board's own rows whole. A true outcome
        // means that the attackers won.
        Cards winners = result_.outcome ? attackers_ : defenders_;
        std::erase_if(winners, [](const auto& card) { return card->isOut(); });
        lineUp(winners);
        for (int delay = 0; const auto& card : winners)
            card->cheer(delay += 70);
    }

    Operation result_;
    Ref<Shape> flash_;
    Ref<BossBattleAlert> banner_;
    Group& cards_ = add<Group>();
    Group& calls_ = add<Group>();
    Cards attackers_;
    Cards defenders_;
};

// Plays one replay per visit. create() builds what lasts; show() stores the visit, then makes a
// new Board and sets a timer for each beat of the script. These timers hang on the board's life,
// so removing the board is enough to stop the replay. A tap on the arena leads to the outcome and
// cuts a running replay short, except in a tutorial.
class BattleAnimationScene final : public Scene {
    // The outcome's own banners lead on.
    bool holdsPlayer() const override { return !hasShownOutcome_; }

    void create(const SceneParams&) override
    {
        tutorialHosts.host(*this);
        background_ =
            add<Image>(stage.centre(), {.name = "BattleItems/Arena.png", .size = Stage::fullScreen, .id = "arena"});
        background_->onTap = [this] { gotoBattleOutcome(); };
        // Between the banner's end and the arena's wall, or short of the screen's edge where that comes first.
        constexpr double from = 128;
        // On a stage 480 wide, 240 - 18 = 222 is below 248, so the label is 94 wide with its
        // middle 175 from the centre. From a width of 532 it stays at 120 and 188.
        const double to = std::min(248.0, stage.width() / 2 - 18);
        continueLabel_ =
            add<Label>(stage.centre() + Point{Language.mirrorX((from + to) / 2), 0},
                       {.text = Language["Tap to continue"], .size = 12, .maxWidth = to - from, .id = "continueLabel"});
    }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase == Phase::Will) {
            visit_ = params.as<BattleAnimationParams>();
            background_->tint = visit_.operation && visit_.operation->isBoss ? bossLight : Color::white();
            continueLabel_->isVisible = false;
            return;
        }
        if (!visit_.operation) {
            errorLog("Event params which includes an operation needs to be provided for BattleAnimationScene.");
            return scenes.gotoScene(HomeParams{});
        }

        const Operation& result = *visit_.operation;
        const auto script = ReplayScript::write(result, ReplayScript::rowOf(result, Side::attacker),
                                                ReplayScript::rowOf(result, Side::defender), visit_.isTutorial);
        // The same scene object can be shown again, so marks from an earlier visit must go.
        hasEnded_ = hasShownOutcome_ = false;
        board_ = add<Board>({}, visit_, script);
        board_->begin();
        // The beat is copied into the callback because the script is gone when show() returns.
        for (const Beat& beat : script.beats)
            stage.after(board_->life, beat.time, [this, beat] { board_->play(beat); });
        // The end is set for the last beat's time, so the script needs at least one beat, and its
        // latest one must come last.
        stage.after(board_->life, script.beats.back().time, [this] {
            BattleOutComeView2::playVerdict(*visit_.operation);
            end();
        });
    }

    void hide(Phase phase) override
    {
        if (phase == Phase::Will)
            return;
        board_.remove();
        if (mainPlayer.level == lastLevelOfNewCards)
            mainPlayer.showNewCards = false;
    }

    void end()
    {
        hasEnded_ = true;
        continueLabel_->isVisible = true;
        // The fade runs up to the alpha set here; without this line, one left low by an
        // interrupted fade would become the target.
        continueLabel_->alpha = 1;
        stage.moveFrom(*continueLabel_, {.time = 600, .alpha = 0});
    }

    void gotoBattleOutcome()
    {
        // A tutorial fight has to be watched to its end before a tap counts.
        if (!visit_.operation || (visit_.isTutorial && !hasEnded_))
            return;
        // All that is still to happen goes with the board.
        const bool hasVerdict = hasEnded_;
        // hasVerdict is read before end() sets hasEnded_. When the replay is cut short, the timer
        // that plays the verdict goes with the board, and open() must learn that the sound is
        // still due.
        if (!hasEnded_) {
            board_.remove();
            end();
        }
        // An outcome that closes without a change of screen can be called up again.
        const auto& outcome = std::exchange(hasShownOutcome_, true)
                                  ? BattleOutComeView2::reopen(*visit_.operation)
                                  : BattleOutComeView2::open(*visit_.operation, hasVerdict);
        // open() returns nothing when a quest map has ended. Otherwise the label waits until the
        // view is closed, and a further tap takes the reopen() branch, which repeats no
        // announcements.
        continueLabel_->isVisible = !outcome;
        if (outcome)
            outcome->closed.connect(shown, [this] { continueLabel_->isVisible = true; });
    }

    BattleAnimationParams visit_;
    bool hasEnded_ = false;
    bool hasShownOutcome_ = false;
    Ref<Image> background_;
    Ref<Label> continueLabel_;
    Ref<Board> board_;
};

} // namespace

std::unique_ptr<Scene> makeBattleAnimationScene()
{
    return std::make_unique<BattleAnimationScene>();
}

// A close win against a boss, with a combo, a hero and the tribe's help.
SceneParams sampleBattleAnimation()
{
    constexpr int fruitCount = 4;
    Operation result{.outcome = true, .goldGain = 1140, .xpGain = 54, .giftNectar = 2, .isBoss = true};
    Fights::Deck deck{.hero = {.powerValue = 10}, .potion = Constants.Potion_Capacity};
    // Takes the active hero and the first four fruits of rarity above 2. The counter rises for
    // such fruits alone; a fifth makes it 5 and is passed over.
    for (int fruits = 0; const auto& [id, card] : mainPlayer.cards) {
        if (card.base().isHero ? card.baseId == mainPlayer.activeHeroID
                               : card.base().rarity > 2 && ++fruits <= fruitCount) {
            result.attackingCards[id] = card;
            deck.cards.push_back({id, card.baseId, card.power, card.power});
        }
    }
    const auto strength = Fights::strength(Constants, Card.catalogue(), gameData.cardComboData(), deck);
    result.attackerComboCardData = strength.combos;
    result.attackerHeroData = strength.hero;
    result.attackerHeroData->cooldownBenefit = 95;
    result.attackBonusPower = 450;
    // Comes after the fields above, since attackPower() reads the result. 1000 * 9 / 10 gives 900,
    // whereas 9 / 10 taken first would be 0.
    result.questPower = result.attackPower() * 9 / 10;
    return BattleAnimationParams{.operation = result};
}
