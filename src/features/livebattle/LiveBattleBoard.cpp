// The board of a live battle. Its views draw what `battleManager` knows of the battle, at every change and once a
// second, and whatever the player does changes the battle first.
#include "base/Log.h"
#include "core/BackKey.h"
#include "core/Build.h"
#include "core/ClockEvents.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/livebattle/BattleCardSlots.h"
#include "features/livebattle/BattleHand.h"
#include "features/livebattle/BoardLayout.h"
#include "features/livebattle/BoardLook.h"
#include "features/livebattle/EnemyHeroView.h"
#include "features/livebattle/LiveBattleColumn.h"
#include "features/livebattle/LiveBattleHelpPanel.h"
#include "features/livebattle/LiveBattleLesson.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/livebattle/LiveBattlePowerIndicatorView.h"
#include "features/livebattle/LiveBattlePowerView.h"
#include "features/livebattle/PlayerHeroView.h"
#include "features/livebattle/PowerBalance.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager.h"
#include "model/Card.h"
#include "model/CardUtils.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/AudioManager.h"
#include "ui/Screen.h"
#include "ui/ZNButtonView.h"

using LiveBattles::heroRound;

namespace {

// After the last round's end.
constexpr Seconds patience = 3;
// Counted, like `patience`, from the battle's end or the player's later return. Once it has
// passed, `awaitResult` gives the battle up.
constexpr Seconds longestWait = 30;

// The power bar leaves a gap 12 narrower than this, 64 - 12 = 52, so that the plate laps over the
// inner ends of both halves.
constexpr Size plateSize{64, 36};

// `canPlay` needs this when no later round is left for a fruit: a hero can still be played then,
// provided the player has one.
bool ownsHero()
{
    return std::ranges::any_of(mainPlayer.cards, [](const auto& entry) { return entry.second.isPlayersHero(); });
}

// One visit to the board.
class Board final : public Group {
public:
    // The views are built once and filled by `update`. `addBottomBar` sets `hand_` before the
    // player's slots and hero are made, and their `originOf` reads it at the time it is called, to
    // learn where a card lies in the hand.
    explicit Board(const LiveBattle& battle)
    {
        addArena();
        addPowers(battle);
        ownColumn_ = addColumn(true);
        enemyColumn_ = addColumn(false);
        enemySlots_ =
            add<BattleCardSlots>(BoardLayout::row(false).centre(),
                                 {.size = BoardLayout::row(false).size(), .heroWidth = BoardLayout::heroWidth(false)});
        enemyHero_ = add<EnemyHeroView>(BoardLayout::hero(false).centre(), {.size = BoardLayout::hero(false).size()});
        addBottomBar(battle);
        ownSlots_ = add<BattleCardSlots>(BoardLayout::row(true).centre(),
                                         {.size = BoardLayout::row(true).size(),
                                          .isOwn = true,
                                          .heroWidth = BoardLayout::heroWidth(true),
                                          .originOf = [this](int cardId) { return hand_->placeOf(cardId); }});
        ownHero_ = add<PlayerHeroView>(BoardLayout::hero(true).centre(),
                                       {.size = BoardLayout::hero(true).size(),
                                        .originOf = [this](int cardId) { return hand_->placeOf(cardId); }});
        // Tied to the board's life, since it writes to a member. The noted time restarts the wait
        // in `awaitResult`, so that a player who comes back long after the battle's end isn't sent
        // away at once.
        stage.systemEvent.connect(life, [this](const SystemEvent& event) {
            if (event.type == SystemEvent::Type::applicationResume)
                returnedAt_ = serverNow();
        });
        if (Build::isDebug())
            add<ZNButtonView>({20, 20}, {.imageName = "BattleItems/close.png",
                                         .size = {30, 30},
                                         .onRelease = [] { scenes.gotoScene(HomeParams{}); },
                                         .id = "leaveBoard"});
    }

    // The hand is brought up to date before the powers, because `showPowers` reads the selected
    // card from it. `awaitResult` comes last, for it may give up the very battle that the lines
    // before it draw.
    void update(const LiveBattle& battle)
    {
        hand_->update(battle);
        ownSlots_->update(battle);
        enemySlots_->update(battle);
        ownHero_->update(battle);
        enemyHero_->update(battle);
        ownColumn_->update(battle);
        enemyColumn_->update(battle);
        helpPanel_->update(battle);
        showPowers(battle);
        chooseButton_->setGreyed(!canPlay(battle));
        awaitResult(battle);
    }

    void refresh()
    {
        // Asked anew at each call rather than kept, as the battle may be gone when a signal or a
        // tap leads here. The board then stays as it was last drawn.
        const LiveBattle* battle = battleManager.current();
        if (!battle)
            return;
        // Ahead of the drawing, because `canPlay` asks the lesson during `update` whether it is
        // the player's turn.
        if (lesson_)
            lesson_->keepTime();
        update(*battle);
        // It may lead the player away.
        if (lesson_)
            lesson_->goOn();
    }

    void teach(const std::string& state)
    {
        // The lesson works on the board's own views by reference, so they must exist already,
        // which the constructor ensures. From now on `canPlay` heeds the lesson and `awaitResult`
        // stands aside.
        lesson_ = add<LiveBattleLesson>({}, state,
                                        LiveBattleLesson::Props{.hand = *hand_,
                                                                .ownSlots = *ownSlots_,
                                                                .enemySlots = *enemySlots_,
                                                                .hero = *ownHero_,
                                                                .helpPanel = *helpPanel_,
                                                                .friends = *ownColumn_,
                                                                .powers = *powers_,
                                                                .chooseButton = *chooseButton_});
    }

    // Without a lesson it does nothing. The screen calls it when it begins to hide, while the
    // views that the lesson refers to are still there.
    void endLesson()
    {
        if (lesson_)
            lesson_->end();
    }

private:
    void addArena()
    {
        // The picture is centred on the arena, so its height follows from that centre: at y = 200
        // it is 2 * 200 + 2 = 402 high and reaches from -1 to 401.
        const Rect arena = BoardLayout::arena();
        add<Image>(stage.centre(), {.name = "GV-bg.png", .size = Stage::fullScreen});
        // Its middle line lies beneath the power bar, and it ends where the panels below begin. A point more at the top
        // may be in sight.
        add<Image>(arena.centre(),
                   {.name = "BattleItems/Arena.png", .size = {Stage::fullScreen.width, 2 * arena.centre().y + 2}});
    }

    void addPowers(const LiveBattle& battle)
    {
        // A battle may carry empty names. The bar then shows the general word for that side in the
        // player's language.
        const auto nameOr = [](const std::string& name, const char* key) {
            return name.empty() ? Language[key] : name;
        };
        // Bar and plate share a group, so that a lesson can be handed both as one. Both sit at its
        // centre, the plate added after the bar.
        powers_ = add<Group>(BoardLayout::arena().centre());
        bar_ = powers_->add<LiveBattlePowerIndicatorView>(
            {}, {.size = {BoardLayout::arena().width, BoardLayout::powerBarHeight},
                 .gap = plateSize.width - 12,
                 .greenSideName = nameOr(battle.mainEnemyName, "Opponent"),
                 .redSideName = nameOr(battle.mainFriendName, "Own")});
        plate_ = powers_->add<LiveBattlePowerView>({}, {.size = plateSize});
    }

    LiveBattleColumn& addColumn(bool isOwn)
    {
        const Rect place = BoardLayout::column(isOwn);
        return add<LiveBattleColumn>(place.centre(), {.size = place.size(), .isOwn = isOwn});
    }

    void addPanel(const Rect& place) { add<Shape>(place.centre(), BoardLook::panel(place.size())); }

    void addBottomBar(const LiveBattle& battle)
    {
        const Rect hand = BoardLayout::hand();
        const Rect panel = BoardLayout::choosePanel();
        helpPanel_ =
            add<LiveBattleHelpPanel>(BoardLayout::helpPanel().centre(), {.size = BoardLayout::helpPanel().size()});
        // Both panels are added before the hand and the button, which belong on top of them.
        addPanel(hand);
        addPanel(panel);
        hand_ = add<BattleHand>(
            hand.centre(),
            {.size = hand.grown(-2).size(), .isPractice = battle.isPractice(), .onSelect = [this] { refresh(); }});
        // Three quarters of what is left of the width after 10 points: a panel 90 wide gets a
        // button of 0.75 * 80 = 60.
        const double side = 0.75 * (panel.width - 10);
        chooseButton_ = add<ZNButtonView>(panel.centre(), {.imageName = "LiveBattle/ChooseB.png",
                                                           .size = {side, side},
                                                           .onRelease = [this] { playSelected(); },
                                                           .id = "chooseButton"});
    }

    // A card for this round or a later one, or the hero.
    bool canPlay(const LiveBattle& battle) const
    {
        // Read once, so that the current and the next round are judged at the same instant, even
        // on the border between two rounds.
        const Seconds now = serverNow();
        if (lesson_ && !lesson_->isPlayersTurn())
            return false;
        // Without a current round nothing can be played. During the last one there is no next
        // round, so the button stays lit only for a player who owns a hero and hasn't played one
        // in this battle.
        return battle.round(now) && (battle.nextRound(now) || (!battle.hasHero(battle.playerId) && ownsHero()));
    }

    void playSelected()
    {
        // 0 means that no card is selected.
        const int cardId = hand_->selected();
        const LiveBattle* battle = battleManager.current();
        if (cardId == 0 || !battle)
            return;
        // The round is found at the moment of the press, not at the last redraw, and may be
        // missing. Then there is no slot to move the card to, but it is still sent, as a hero
        // needs no next round.
        const auto round = battle->nextRound(serverNow());
        // The slot's place is converted, since slots and hand have different origins. This comes
        // before the sending, because the slots ask the hand through `originOf` where a card is.
        if (const UserCard* card = mainPlayer.card(cardId); card && !card->isPlayersHero() && round)
            hand_->bringTo(cardId, ownSlots_->slot(*round).localToContent().x);
        battleManager.sendSelectedCardToBattle(cardId);
        // If no place is left for it, it is only put back.
        hand_->deselect();
    }

    // Compares both sides and passes the result to plate and bar. It runs at least as often as the
    // board is redrawn, so it acts only when the powers, the selection or the number of moves have
    // changed.
    void showPowers(const LiveBattle& battle)
    {
        // The player's hero and the cards of his helpers don't count as fruits he has placed. They
        // go into `otherMoves` below.
        const auto isOwnFruit = [&battle](const LiveBattle::PlayedCard& played) {
            return played.playerId == battle.playerId && played.round != heroRound;
        };
        PowerBalance::Totals totals{.own = battle.powerOfSide(true),
                                    .enemy = battle.powerOfSide(false),
                                    .placedCards = int(std::ranges::count_if(battle.cards(), isOwnFruit))};
        // A selected card counts as if it were played already, as long as it could be. With 500
        // against 620 and a card of 200 selected, the plate shows 700 - 620 = 80 instead of -120.
        if (const UserCard* card = mainPlayer.card(hand_->selected()); card && canPlay(battle)) {
            totals.own += card->power;
            totals.selectedCard = card->id;
        }
        // Whatever happened on the board apart from the player's own fruits: with six cards, two
        // of them his fruits, and one ability used, 6 - 2 + 1 = 5.
        const size_t otherMoves = battle.cards().size() - totals.placedCards + battle.abilities().size();
        const bool isFirst = !std::exchange(hasShownPowers_, true);
        // `balance_` keeps its own state from one update to the next, so it isn't fed the same
        // position again every second.
        if (totals == totals_ && otherMoves == otherMoves_)
            return;
        // Stored before `hasOtherMove` is set, so that this passing mark takes no part in the next
        // comparison.
        totals_ = totals;
        totals.hasOtherMove = std::exchange(otherMoves_, otherMoves) != otherMoves;
        plate_->setNumber(totals.own - totals.enemy);
        // The plate gets the plain difference, the bar what `balance_` makes of it. The first time
        // the bar takes its place without animation.
        bar_->setNumber(balance_.update(totals), Pace(!isFirst));
    }

    void awaitResult(const LiveBattle& battle)
    {
        // A lesson runs at its own pace, so the board neither shows the wait nor gives up.
        if (lesson_)
            return;
        // Negative while the battle runs, which also keeps `busy_` empty. With an end at 1000 and
        // a return at 1010, the indicator appears at 1013 and the board gives up at 1040, or at
        // 1043 if the battle is finished.
        const Seconds waited = serverNow() - std::max(battle.end(), returnedAt_);
        if (waited < patience)
            busy_.reset();
        else if (!busy_)
            busy_ = activityIndicator.hold(Language["Wait For Server To Finish Battle"]);
        // A result that has come leads on by itself in a moment, unless it came before the player did.
        if (waited >= longestWait + (battle.isFinished ? patience : 0))
            battleManager.giveUp();
    }

    Ref<Group> powers_;
    Ref<LiveBattlePowerIndicatorView> bar_;
    Ref<LiveBattlePowerView> plate_;
    Ref<BattleCardSlots> enemySlots_;
    Ref<BattleCardSlots> ownSlots_;
    Ref<PlayerHeroView> ownHero_;
    Ref<EnemyHeroView> enemyHero_;
    Ref<LiveBattleColumn> ownColumn_;
    Ref<LiveBattleColumn> enemyColumn_;
    Ref<LiveBattleHelpPanel> helpPanel_;
    Ref<BattleHand> hand_;
    Ref<ZNButtonView> chooseButton_;
    // Empty until `teach` is called, so each use has to test it first.
    Ref<LiveBattleLesson> lesson_;

    PowerBalance balance_;
    // What plate and bar showed last, with the selected card counted in. `showPowers` compares
    // against it.
    PowerBalance::Totals totals_;
    size_t otherMoves_ = 0;
    bool hasShownPowers_ = false;
    // The indicator stays as long as this is held. Resetting it, or the end of the board, lets go.
    ActivityIndicatorView::Hold busy_;
    // The game was put away until then, and the server couldn't be heard.
    Seconds returnedAt_ = 0;
};

// Shows the board of the manager's current battle. The board is built before the screen appears
// and removed after it has gone, while tutorials start once it is fully shown and end as soon as
// it begins to go.
class LiveBattleScene final : public Screen {
    bool holdsPlayer() const override { return true; }

    // As a host the screen can be given the sequences that `checkForTutorial` starts, which arrive
    // in `startTutorialSequence`.
    void create(const SceneParams&) override { tutorialHosts.host(*this); }

    void show(Phase phase, const SceneParams&) override
    {
        // Has to precede `current()`, so that a battle prepared for a lesson is the one the board
        // is built for.
        if (phase == Phase::Will)
            LiveBattleLesson::prepareBattle();
        const LiveBattle* battle = battleManager.current();
        if (phase == Phase::Will) {
            BackKey::_backAction = {};
            platform.desktop->setKeepAwake(true);
            // Leaving has to wait until the screen has appeared: the second phase finds no battle
            // either, logs it and goes home.
            if (!battle)
                return;
            board_ = add<Board>({}, *battle);
            // Filled before it is first seen. The views take this first update as the starting
            // position and don't animate it.
            board_->update(*battle);
            AudioManager.playEffect("Audio/GV-battle-begin.wav");
            // Both connections are bound to the board's life rather than the screen's, because the
            // lambdas use `board_` and the screen outlasts it.
            battleManager.changed.connect(board_->life, [this](int) { board_->refresh(); });
            clickEvent.connect(board_->life, [this] { board_->refresh(); });
        } else if (!battle) {
            errorLog("There is no live battle to show.");
            scenes.gotoScene(HomeParams{});
        } else {
            TutorialManager::checkForTutorial("LiveBattle");
        }
    }

    // A real battle may come between two lessons.
    void startTutorialSequence(const std::string& state) override
    {
        // A lesson plays its own moves, so it needs a practice battle as well as a state that
        // belongs to one.
        if (board_ && battleManager.current()->isPractice() && LiveBattleCourse::isPracticeBattle(state))
            board_->teach(state);
    }

    void hide(Phase phase) override
    {
        if (phase == Phase::Will) {
            platform.desktop->setKeepAwake(false);
            if (board_)
                board_->endLesson();
            return;
        }
        // The board goes first, and its connections with it, so that forgetting the battle can't
        // make it redraw. A real battle is left with the manager.
        board_.remove();
        if (const LiveBattle* battle = battleManager.current(); battle && battle->isPractice())
            battleManager.forget(battle->id);
    }

    Ref<Board> board_;
};

} // namespace

// Apart from `sampleLiveBattle`, this is the one way into the file, as the rest lies in an unnamed
// namespace.
std::unique_ptr<Scene> makeLiveBattle()
{
    return std::make_unique<LiveBattleScene>();
}

// In full swing: the third round, with a hero and a helper on either side. Nobody but this device knows of it.
SceneParams sampleLiveBattle()
{
    constexpr int mateId = -2;
    constexpr int helperId = -3;
    constexpr Seconds elapsed = 40;
    // The start is put 40 seconds into the past, so that the board opens in the middle of the
    // battle.
    LiveBattle& battle = battleManager.beginPractice("Kiwi77", serverNow() - elapsed);
    const int enemyId = battle.mainEnemyId;
    battle.helpCost = 1200;
    // The last value names the leader of the side that is joined. The enemy leads his own, the
    // mate joins the player's and the helper the enemy's.
    battle.join({enemyId, battle.mainEnemyName, enemyId});
    battle.join({mateId, "سارا", mainPlayer.id});
    battle.join({helperId, "Plumbum", enemyId});

    // The measure for all made-up cards below, taken from one of the player's own. It stays 0 if
    // he has no fruit free to play, and so do their powers.
    std::int64_t power = 0;
    for (const int cardId : CardUtils::sortCardKeysWithHeroesFirst(CardUtils::freeCards(mainPlayer.cards))) {
        const UserCard& card = *mainPlayer.card(cardId);
        if (card.isPlayersHero() || card.isUnavailable())
            continue;
        power = card.power;
        battle.play({card, mainPlayer.id, mainPlayer.id, 1, true});
        break;
    }
    // Finds a fruit by its place within its category, counted from 0, so 3 is the fourth. The
    // count drops only on fruits of that category. If the one it hits has no base card at its
    // lowest level, no later one matches and the result is 0.
    const auto kind = [](FruitCategory series, int number) {
        for (const auto& [fruitId, row] : Card.allFruits())
            if (row.category == series && number-- == 0)
                if (const BaseCard* card = Card.baseCardFromFruitAndLevel(fruitId, row.minLevel))
                    return card->id;
        return 0;
    };
    using enum FruitCategory;
    // Multiplied before dividing, as 7 / 10 alone would be 0 in whole numbers. With a power of
    // 1000 the enemies have 700 + 900 + 100 + 100 = 1800 in cards against 2000 for the player and
    // his mate.
    battle.playMadeUp(enemyId, enemyId, 1, kind(Regular, 3), power * 7 / 10);
    battle.playMadeUp(enemyId, enemyId, 2, kind(Monster, 1), power * 9 / 10);
    battle.playMadeUp(enemyId, enemyId, heroRound, kind(Hero, 2), power / 10);
    battle.playMadeUp(mateId, mainPlayer.id, 2, kind(Regular, 5), power);
    battle.playMadeUp(helperId, enemyId, 1, kind(Regular, 1), power / 10);
    return LiveBattleParams{};
}
