// What stands around the cards of a live battle, in one that never was. The buttons bring its news:
//
//     tools/shot GalleryBattle board.png --params '{"helpers": 3}' --tap Ability
#include "core/Constants.h"
#include "core/ServerTime.h"
#include "features/gallery/Gallery.h"
#include "features/gallery/GalleryScenes.h"
#include "features/livebattle/BoardLayout.h"
#include "features/livebattle/EnemyHeroView.h"
#include "features/livebattle/LiveBattleColumn.h"
#include "features/livebattle/LiveBattleHelpPanel.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/livebattle/PlayerHeroView.h"
#include "model/Player.h"
#include "scene/Scene.h"

using Gallery::say;

namespace {

// A battle that no server knows of.
constexpr int battleId = -2;
// Serves both as the enemy's player id and as its team's id, just as mainPlayer.id does for the
// own side. Helpers count down from -10, so no helper ever gets this id.
constexpr int enemyId = -1;

// Every button changes the one battle that battleManager keeps under battleId, then update() hands
// that battle to all the views. The views are therefore never told what changed, and a new action
// only has to alter the battle.
class GalleryBattle final : public Scene {
    void create(const SceneParams& params) override
    {
        add<Image>(stage.centre(), {.name = "GV-bg.png", .size = Stage::fullScreen});
        for (const bool isOwn : {true, false})
            columns_.emplace_back(add<LiveBattleColumn>(BoardLayout::column(isOwn).centre(),
                                                        {.size = BoardLayout::column(isOwn).size(), .isOwn = isOwn}));
        help_ = add<LiveBattleHelpPanel>(BoardLayout::helpPanel().centre(), {.size = BoardLayout::helpPanel().size()});
        enemyHero_ = add<EnemyHeroView>(BoardLayout::hero(false).centre(), {.size = BoardLayout::hero(false).size()});
        hero_ = add<PlayerHeroView>(BoardLayout::hero(true).centre(), {.size = BoardLayout::hero(true).size()});

        addAction("Helper", "یاور", [this] { addHelpers(); });
        addAction("Card", "کارت", [this] { playCards(++round_); });
        addAction("Hero", "قهرمان", [this] { playCards(LiveBattles::heroRound); });
        addAction("Ability", "توانایی", [this] { useAbilities(); });
        addAction("Call", "صدا زدن", [this] {
            battle().callForHelp(Constants, mainPlayer.id, serverNow());
            battle().callForHelp(Constants, enemyId, serverNow());
        });

        // The battle lives in battleManager and not in the scene, so whatever an earlier opening
        // left under this id has to go before the fields are set.
        battleManager.forget(battleId);
        battle().ownerTeamId = mainPlayer.id;
        battle().mainEnemyId = enemyId;
        battle().helpCost = 1200;
        battleManager.begin(battle(), serverNow());
        // Each call brings one helper to both sides, so {"helpers": 3} starts with six.
        for (int helper = 0; helper < params.as<GalleryBattleParams>().helpers; ++helper)
            addHelpers();
        // addHelpers() touches only the battle. Without this call the views would stay unfilled
        // until the first tick or button.
        update();
    }

    void show(Phase phase, const SceneParams&) override
    {
        // Refreshes at a steady beat once the scene is shown, so that what depends on the time
        // moves on without a button.
        if (phase == Phase::Did)
            stage.every(shown, 1000, [this] { update(); });
    }

    // Another account takes it away.
    static LiveBattle& battle() { return battleManager.battleWithId(battleId); }

    // Its id is its English label.
    void addAction(const char* english, const char* persian, Action action)
    {
        const Rect room = BoardLayout::hand();
        // Three buttons to a row, filled in the order of the addAction() calls. The fifth, with
        // actions_ at 4, gets column 1 and row 1: the middle of the hand's width, 62 below its
        // top.
        const Point place{room.left() + (0.5 + actions_ % 3) * room.width / 3, room.top() + 22 + 40.0 * (actions_ / 3)};
        ++actions_;
        add<ZNButtonView>(place, {.size = {90, 28},
                                  .label = say(english, persian),
                                  .onRelease =
                                      [this, action] {
                                          action();
                                          update();
                                      },
                                  .id = english});
    }

    void update()
    {
        for (const auto& column : columns_)
            column->update(battle());
        help_->update(battle());
        enemyHero_->update(battle());
        hero_->update(battle());
    }

    void addHelpers()
    {
        static constexpr const char* names[] = {
            "سارا", "Plumbum", "شاهزاده باغ‌های انار", "Lord Pomegranate XIV", "Io", "علی"};
        // Braces evaluate from left to right, so the id still uses the old joined_ and the name
        // then advances it. The first call joins -10 and -11; the seventh helper gets -16 and the
        // first name again.
        for (const int teamId : {mainPlayer.id, enemyId})
            battle().join({-10 - joined_, names[joined_++ % std::size(names)], teamId});
    }

    void play(int playerId, int teamId, int round, std::int64_t power)
    {
        // Counting down before use gives the cards the ids -1, -2 and so on, so no two plays share
        // one.
        battle().play({.card = {.id = --lastCard_, .baseId = heroKind(), .userId = playerId, .power = power},
                       .playerId = playerId,
                       .teamId = teamId,
                       .round = round,
                       .isConfirmed = true});
    }

    void playCards(int round)
    {
        // The two leaders play in the hero round only; helpers play in every round.
        if (round == LiveBattles::heroRound)
            for (const int playerId : {mainPlayer.id, enemyId})
                play(playerId, playerId, round, 700);
        // Ids are negative, hence the minus: helper -10 plays 12,500 and helper -11 plays 13,750.
        for (const bool isOwn : {true, false})
            for (const LiveBattle::Participant& helper : battle().helpers(isOwn))
                play(helper.id, helper.teamId, round, 1250 * -helper.id);
    }

    void useAbilities()
    {
        using enum LiveBattle::AbilityType;
        for (const bool isOwn : {true, false})
            for (const LiveBattle::Participant& helper : battle().helpers(isOwn))
                battle().use({helper.id, helper.teamId, isOwn ? Power : Blessing, 300});
        battle().use({mainPlayer.id, mainPlayer.id, Wisdom, 60});
        battle().use({enemyId, enemyId, Power, 12'500});
    }

    // The first hero of the player's set, or 0 when the set is empty and has no first entry to
    // read.
    static int heroKind() { return mainPlayer.heroSet.empty() ? 0 : mainPlayer.heroSet.begin()->first; }

    // Counts the helpers of both sides together.
    int joined_ = 0;
    int round_ = 0;
    int lastCard_ = 0;
    int actions_ = 0;
    std::vector<Ref<LiveBattleColumn>> columns_;
    Ref<LiveBattleHelpPanel> help_;
    Ref<EnemyHeroView> enemyHero_;
    Ref<PlayerHeroView> hero_;
};

} // namespace

std::unique_ptr<Scene> makeGalleryBattle()
{
    return std::make_unique<GalleryBattle>();
}
