#include "app/PushedMessages.h"

#include "base/Log.h"
#include "core/Language.h"
#include "features/battle/Opponents.h"
#include "features/chat/MessagePipe.h"
#include "features/tribe/TribeCalls.h"
#include "model/Player.h"
#include "model/Setting.h"
#include "ui/NotificationView.h"

namespace {

void announce(std::string text)
{
    notifications.post({.text = std::move(text)});
}

void kickFromTribe(const Json&)
{
    mainPlayer.changeTribe({}, TribePosition::None);
    announce(Language["You have been kicked form the tribe!"]);
}

void joinTribe(const Json& record)
{
    const auto position = record["tribe_permission"].as<std::optional<TribePosition>>();
    if (!position || record["tribe"]["id"].integer() <= 0)
        return;
    const auto tribe = Tribe::ownFromReply(record);
    mainPlayer.changeTribe(tribe, *position);
    announce(Language.localizedString("You have been approved to join tribe", {{"tribe", tribe.name}}));
}

void changeMateStatus(const Json& record)
{
    const int id = record["player_id"].integer();
    const auto status = record["status"].asInteger();
    if (id == 0 || id == mainPlayer.id || !status)
        return;
    if (*status == Player_Status_Online)
        notifications.post(
            {.text = Language.localizedString("Tribe Player is online", {{"name", record["player_name"].text()}}),
             .image = "General/online.png",
             .playerId = id});
    tribeEvents.changePlayerStatus.emit(id, int(*status));
}

void changeOpponentStatus(const Json& record)
{
    if (const auto status = record["status"].asInteger())
        opponents.changeStatus(record["player_id"].integer(), int(*status));
}

struct Kind {
    const char* name;
    void (*take)(const Json& record);
    // It is ignored until live battles are switched on for the player.
    bool isOfLiveBattles = false;
};

constexpr Kind kinds[] = {
    {"player_status", changeOpponentStatus, true},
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
    if (!kind->isOfLiveBattles || mainPlayer.settings[Setting::liveBattleIsOn].boolean())
        kind->take(record);
}

} // namespace

PushedMessages::PushedMessages()
{
    MessagePipe.pushed.connect(life_, take);
}
