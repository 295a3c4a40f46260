/*
 * Lets the player look for an opponent, scout him and attack. The picker holds the opponents and
 * the cost of a scout, while the lessons decide whether practice replaces a real search. Once the
 * screen has appeared, begin() fetches a list if one is needed, and fetchOpponents() hands the
 * result to the picker. The buttons for scouting and attacking work on whichever opponent the
 * picker shows at that moment.
 */
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/battle/FightScenes.h"
#include "features/battle/OpponentLessons.h"
#include "features/navigation/CurrencyCheck.h"
#include "features/navigation/HomeScenes.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager.h"
#include "model/Card.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Screen.h"

namespace {

constexpr int helpId = 16;

void goHomeAfter(std::string text, const char* buttonText)
{
    showSimpleDialog({.title = "Fetch Opponents", .text = std::move(text), .buttonText = buttonText, .action = [] {
                          scenes.gotoScene(HomeParams{});
                      }});
}

// Where the player picks an opponent to attack.
class Battle final : public Screen {
    void create(const SceneParams&) override
    {
        const Rect body = addNavigationBar({.title = Language["Choose Opponent"], .helpId = helpId});
        potionButton_ = navBar->add<ZNButtonView>({70, TopBar::centreY}, {.imageName = "CardScene/GV-potion-botton.png",
                                                                          .size = {34, 34},
                                                                          .onRelease = openLab,
                                                                          .id = "potionButton"});
        picker_ = content->add<OpponentPicker>(
            {}, {.size = body.size(), .onScout = [this] { scout(); }, .onAttack = [this] { attack(); }});
        lessons_ = add<OpponentLessons>({}, *this, *picker_);
        addChatButton([this] { return !lessons_->isOn(); });
        tutorialHosts.host(*this);
    }

    void show(Phase phase, const SceneParams&) override
    {
        if (phase == Phase::Did)
            return begin();
        // Set at each showing and not in create(), as the player's level and cards may have
        // changed while he was on another screen.
        potionButton_->isVisible = mainPlayer.level >= Constants.UnlockLevel_Combos;
        picker_->ownPower->setPower(Card.maxAttackPowerOfPlayer(mainPlayer));
    }

    void begin()
    {
        // Comes before isPractice() is asked, so that a lesson it may start already counts.
        TutorialManager::checkForTutorial("Battle");
        const Opponent* opponent = picker_->shownOpponent();
        // Practice never fetches. Otherwise a first visit does, while a return keeps the opponent
        // on show, unless there is none or he is left over from practice.
        if (!lessons_->isPractice() && (!isReturn() || !opponent || opponent->isPractice()))
            fetchOpponents();
    }

    void startTutorialSequence(const std::string& state) override { lessons_->startTutorialSequence(state); }

    static void openLab()
    {
        scenes.gotoScene(LaborParams{.selectedTab = LaborParams::labTab, .previousScene = OpponentsParams::scenePath});
    }

    void fetchOpponents()
    {
        picker_->isFetching = true;
        const auto onList =
            [this, busy = activityIndicator.hold(Language["Fetching Opponents"])](const Opponents::List& list) {
                picker_->takeList(list);
                // The list reaches the picker as long as the screen exists, but the dialog needs
                // it to be showing. Otherwise a late answer would send the player home from
                // wherever he has gone.
                if (list.players.empty() && shown.isAlive()) {
                    lessons_->endLesson(false);
                    goHomeAfter("No opponents for battle", "OK");
                }
            };
        const auto onFailure = [this](const Failure& failure) {
            // A failure counts as an empty list. The cost is passed back in because a new list
            // would otherwise bring its default.
            picker_->takeList({.scoutCost = picker_->scoutCost()});
            if (shown.isAlive()) {
                lessons_->endLesson(failure.isUnanswered);
                goHomeAfter(failure.text, "Go Back");
            }
        };
        opponents.fetchBattleOpponent(life.guard(onList), life.guard(onFailure));
    }

    void scout()
    {
        const std::int64_t cost = picker_->scoutCost();
        // Checked before beginScout(), so a scout that the player can't pay for doesn't move the
        // lesson on.
        if (!checkPlayerCurrency(cost))
            return;
        // Fixed now, since the picker may show somebody else by the time the answer comes.
        const int playerId = picker_->shownOpponent()->id;
        const Action goOn = lessons_->beginScout();
        const auto didSuccessScout = [this, playerId, goOn, busy = activityIndicator.hold(Language["Scout"])] {
            picker_->didScout(playerId);
            callIfSet(goOn);
        };
        const auto failedToScout = [this, goOn](const Failure& failure) {
            showFailureOrOfferReload("Scout")(failure);
            // The lesson goes on after a failure too, but only when the overlay with the message
            // is gone.
            afterOverlay(shown, [goOn] { callIfSet(goOn); });
        };
        // The two guards differ: a scout that succeeded is recorded even if the screen is no
        // longer showing, while a failure is reported only if it is.
        opponents.scout(playerId, cost, life.guard(didSuccessScout), shown.guard(failedToScout));
    }

    void attack()
    {
        // Needs an opponent on show, as the pointer is followed without a test.
        const Opponent& opponent = *picker_->shownOpponent();
        // An offline opponent leads to the choice of a deck, with the lesson's name passed along
        // during a tutorial. For online and busy ones this screen only emits an event and leaves
        // the rest to its listeners. A shield ends in a message.
        switch (opponent.shownStatus()) {
        case Opponent::Status::offline:
            return scenes.gotoScene(ChooseDeckParams{.mode = OperationType::battle,
                                                     .opponent = opponent,
                                                     .previousScene = OpponentsParams::scenePath,
                                                     .tutorial = lessons_->isTutorial() ? DeckLesson::battle : ""});
        case Opponent::Status::online:
        // His battle may be the one that the player has left. Only the server knows.
        case Opponent::Status::busy: return opponents.attackedOnline.emit(opponent);
        case Opponent::Status::shield: return showSimpleDialog("Shield", "opponent is in shield");
        }
    }

    Ref<ZNButtonView> potionButton_;
    Ref<OpponentPicker> picker_;
    Ref<OpponentLessons> lessons_;
};

} // namespace

std::unique_ptr<Scene> makeBattle()
{
    return std::make_unique<Battle>();
}
