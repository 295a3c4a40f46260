/*
 * Sorts the records that MessagePipe.pushed brings by their "push_message_type" and applies them
 * to mainPlayer, to a feature or to the screens. The constructor's listener passes a record to
 * take, which finds its kind in the table, brings in the school test and the gold that may come
 * with any kind, and then calls the kind's handler. While playerLoader is loading, a record waits
 * for the end of the load, since both write to mainPlayer. A new kind needs a handler and a row in
 * the table.
 */
#include "app/PushedMessages.h"

#include "app/Launcher.h"
#include "app/PlayerLoader.h"
#include "app/PushedAuctions.h"
#include "base/Log.h"
#include "core/Build.h"
#include "core/CommonScenes.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "core/Toolbox.h"
#include "data/FullHelpContent.h"
#include "features/battle/Opponents.h"
#include "features/chat/MessagePipe.h"
#include "features/livebattle/BattleNews.h"
#include "features/livebattle/LiveBattleResult.h"
#include "features/navigation/HomeScreen.h"
#include "features/tribe/TribeCalls.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/NotificationView.h"

namespace {

void announce(std::string text)
{
    notifications.post({.text = std::move(text)});
}

// ---- The tribe.

void kickFromTribe(const Json&)
{
    // A kick that comes twice, or after he has left, is not announced again.
    if (!mainPlayer.isInTribe())
        return;
    mainPlayer.changeTribe({}, TribePosition::None);
    announce(Language["You have been kicked form the tribe!"]);
}

void joinTribe(const Json& record)
{
    // Empty if the record names no position. Then the one he has stays, and no new tribe is
    // joined.
    const auto position = record["tribe_permission"].as<std::optional<TribePosition>>();
    const int id = record["tribe"]["id"].integer();
    const bool isThere = mainPlayer.tribe && mainPlayer.tribe->id == id;
    // A mate has upgraded a building. The next second reckons the cards' rests by its new level.
    if (isThere)
        record["tribe"].into(*mainPlayer.tribe);
    // With his own tribe, or with none, it only tells of his new position there.
    if (position && (isThere || !record.has("tribe")) && mainPlayer.isInTribe())
        mainPlayer.positionInTribe = *position;
    // From here on he enters a tribe that he wasn't in, which takes a position, a positive id and
    // a name. His own tribe pushed again stops here, so he isn't welcomed twice.
    if (!position || id <= 0 || isThere || !record["tribe"]["name"].isText())
        return;
    const auto tribe = Tribe::ownFromReply(record);
    mainPlayer.changeTribe(tribe, *position);
    announce(Language.localizedString("You have been approved to join tribe", {{"tribe", tribe.name}}));
}

void changeMateStatus(const Json& record)
{
    const int id = record["player_id"].integer();
    const auto status = record["status"].as<std::optional<int>>();
    const std::string name = record["player_name"].text();
    if (id == 0 || id == mainPlayer.id || !status || name.empty())
        return;
    // Only coming online is shown to the player. Other changes go out through tribeEvents alone.
    if (*status == Player_Status_Online)
        notifications.post({.text = Language.localizedString("Tribe Player is online", {{"name", name}}),
                            .image = "General/online.png",
                            .playerId = id});
    tribeEvents.changePlayerStatus.emit(id, *status);
}

void countTrainee(const Json& record)
{
    const std::string name = record["trainee_name"].text();
    const auto time = record["time_length"].asInteger();
    if (name.empty() || !time)
        return;
    ++mainPlayer.numberOfTrainedPlayers;
    const std::string text =
        Language.localizedString("Trained Player Notification", {{"name", name}, {"time", Toolbox::getLength(*time)}});
    notifications.post(
        {.text = text, .image = "General/GV-rankup-arrow.png", .buttonLabel = Language["School"], .action = [] {
             scenes.gotoScene(MessagesParams{MessagesParams::schoolTab});
         }});
}

// ---- The game.

void changeOpponentStatus(const Json& record)
{
    if (const auto status = record["status"].as<std::optional<int>>())
        opponents.changeStatus(record["player_id"].integer(), *status);
}

void changeGoldenHour(const Json& record)
{
    const auto status = record["status"].asInteger();
    const Seconds length = record["time_length"].int64();
    // The record tells how long the bonus lasts, not when it ends, so the end is reckoned from the
    // server's time: a length of 3600 at server time 10000 gives 13600. A start without a positive
    // length changes nothing.
    if (status == 1 && length > 0) {
        mainPlayer.bonusEndTime = serverNow() + length;
        notifications.post(
            {.text = Language.localizedString("Start Bonus Time", {{"time", Toolbox::getLength(length)}}),
             .image = "General/Golden-Time.png",
             .buttonLabel = Language["Bonus Time"],
             .action = [] { openHelp({.helpId = HelpTopicId::GoldenHour}); }});
    } else if (status == 0) {
        mainPlayer.bonusEndTime.reset();
        announce(Language["End Bonus Time"]);
    } else {
        return;
    }
    if (auto* home = scenes.find<HomeScreen>())
        home->updateUI();
}

void showSystemMessage(const Json& record)
{
    if (const std::string text = record[Language.lang == "fa" ? "text_fa" : "text_en"].text(); !text.empty())
        announce(text);
}

void setDebugMode(const Json& record)
{
    // There are three cases: true, false and not told. The comparison with false below also sends
    // the empty value away, so a record without "enabled" leaves the log as it is.
    const auto isEnabled = record["enabled"].asBoolean();
    if (isEnabled == true)
        warningLog("server allowed client to send log data");
    if (isEnabled != false)
        return;
    warningLog("server prevented client to send log data");
    if (!Build::isDebug())
        Log::setDebugMode(false);
}

void endLeague(const Json&)
{
    launcher.reloadWhenAtRest();
}

struct Kind {
    const char* name;
    void (*take)(const Json& record);
    // It is ignored until live battles are switched on for the player.
    bool isOfLiveBattles = false;
};

// The search in take goes by name from the top and stops at the first match, so the order of the
// rows is free as long as no name comes twice.
constexpr Kind kinds[] = {
    {"auction_bid", takeAuctionBid},
    {"auction_sold", takeAuctionSale},
    {"battle_finished", takeBattleResult, true},
    {"battle_help", takeBattleHelp, true},
    {"battle_hero_ability", takeHeroAbility, true},
    {"battle_join", takeBattleJoin, true},
    {"battle_request", takeBattleRequest},
    {"battle_update", takeBattleCard, true},
    {"bonus_time", changeGoldenHour},
    {"debug_mode", setDebugMode},
    {"league_ended", endLeague},
    {"player_status", changeOpponentStatus, true},
    {"system_message", showSystemMessage},
    {"trainee_trained", countTrainee},
    {"tribe_join", joinTribe},
    {"tribe_kick", kickFromTribe},
    {"tribe_player_status", changeMateStatus},
};

void take(const Json& record)
{
    const std::string name = record["push_message_type"].text();
    const auto* kind = std::ranges::find(kinds, name, &Kind::name);
    if (kind == std::end(kinds))
        return log2("The server pushed something unknown:", name);
    // Whatever changes his tribe may also open the school to him, or close it.
    record["coach_test"].into(mainPlayer.coachTest);
    // Others have changed it: a friend whom he has invited, a trainee, or somebody who has robbed him.
    record["player_gold"].into(mainPlayer.gold);
    // With live battles switched off only the handler is passed over. The school test and the gold
    // above have been taken in even so.
    if (!kind->isOfLiveBattles || settings[Setting::liveBattleIsOn].boolean())
        kind->take(record);
}

} // namespace

PushedMessages::PushedMessages()
{
    MessagePipe.pushed.connect(life_, [this](const Json& record) {
        if (!playerLoader.isLoading())
            return take(record);
        // The load's reply may be older, and would undo this. It may be newer too, so its gold holds.
        const auto isLoaded = [] { return !playerLoader.isLoading(); };
        // The id is that of the player at the time of the push. A load may end with another one,
        // to whom the record doesn't belong.
        stage.await(life_, isLoaded, [record, id = mainPlayer.id] {
            if (mainPlayer.id != id)
                return;
            // The gold may change in take through "player_gold" as well as in an auction's
            // handler, so it is put back after the whole call. If the load brought 500 and the
            // waiting record says 450, it stays 500.
            const Balance gold = mainPlayer.gold;
            take(record);
            mainPlayer.gold = gold;
        });
    });
}
