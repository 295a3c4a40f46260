// What the server pushes while a live battle goes on, and again to those whose line was down.
#include "base/Strings.h"
#include "server/LiveBattles.h"
#include "server/Presence.h"

namespace standin {

namespace {

// Serves the first push and the recall alike, so both look the same. The time is the battle's
// start, while a call for help carries the start of its clock. Without a tribe the name is left
// out.
Json describeRequest(const Call& call, const LiveBattleRecord& battle)
{
    const LiveFighter& attacker = battle.attacker();
    Json record{{"push_message_type", "battle_request"},
                {"battle_id", battle.id},
                {"attacker_id", attacker.id},
                {"attacker_name", attacker.name},
                {"created_at", battle.startedAt}};
    if (const auto tribe = call.database.find<TribeRecord>(attacker.tribeId))
        record.set("tribe_name", tribe->name);
    return record;
}

Json describeCall(const LiveBattleRecord& battle, const LiveFighter& caller)
{
    return {{"push_message_type", "battle_help"},  {"id", battle.id},
            {"help_owner_id", caller.id},          {"help_owner_tribe_id", caller.tribeId},
            {"attacker_id", battle.attacker().id}, {"attacker_name", battle.attacker().name},
            {"defender_id", battle.defender().id}, {"defender_name", battle.defender().name},
            {"created_at", battle.clockStart()}};
}

// A team goes by the id of its main player, so the last field tells which side the helper is on.
Json describeHelper(const LiveBattleRecord& battle, const LiveFighter& helper)
{
    return {{"push_message_type", "battle_join"},
            {"id", battle.id},
            {"player_id", helper.id},
            {"player_name", helper.name},
            {"owner_team_id", helper.teamId}};
}

// The card goes out as it was recorded when played, so later changes to it in the account don't
// show.
Json describeCard(const LiveBattleRecord& battle, const LiveFighter& fighter, const LiveFighter::Card& card)
{
    return {{"push_message_type", "battle_update"},
            {"id", battle.id},
            {"card", card.record},
            {"card_owner_name", fighter.name},
            {"owner_team_id", fighter.teamId},
            {"round", card.round}};
}

Json describeAbility(const LiveBattleRecord& battle, const LiveFighter& fighter, const LiveFighter::Ability& ability)
{
    return {{"push_message_type", "battle_hero_ability"},
            {"id", battle.id},
            {"hero_owner_id", fighter.id},
            {"owner_team_id", fighter.teamId},
            {"ability_type", Json::from(ability.type)},
            {"hero_benefits_info", ability.benefits}};
}

// Each gets his medals, and his own figures as they are now: he may have spent something since.
Json describeResult(const Call& call, const LiveBattleRecord& battle, const LiveFighter& reader)
{
    // Works on a copy, since the stored result is shared by all fighters and must not take up one
    // reader's medals.
    Json record = battle.result;
    if (!reader.medals.empty())
        record.set("medals", Json::from(reader.medals));
    if (const auto account = call.database.find<Account>(reader.id)) {
        Json entries = record["players_info"];
        Json entry = entries[toText(reader.id)];
        // The fresh figures replace those of the same name, and what the battle brought stays. If
        // he had 500 gold after winning 100 and has spent 200 since, he reads 300 gold and still
        // 100 added.
        const Json standing = describeStanding(call, *account);
        for (const auto& [name, value] : standing.members())
            entry.set(name, value);
        record.set("players_info", entries.set(toText(reader.id), entry));
    }
    return record;
}

// Also a defender who hasn't come yet.
void tellAll(Call& call, const LiveBattleRecord& battle, const Json& record)
{
    for (const LiveFighter& fighter : battle.fighters)
        call.publish(channelOf(fighter.id), record);
}

// Builds the messages a fighter may have missed. For a battle that is over that is the result at
// most. For a running one everything so far is told again, fighter by fighter and not in the order
// of time, with a helper's joining ahead of his cards.
std::vector<Json> recall(const Call& call, const LiveBattleRecord& battle, const LiveFighter& reader)
{
    std::vector<Json> records;
    if (battle.isOver()) {
        // A load tells what has come of it, but not that it has ended.
        const auto account = call.database.find<Account>(reader.id);
        // Somebody who knows the result still gets it while his last load is older than the end.
        // With an end at 1000, a load at 900 brings it again, and one at 1000 or later doesn't.
        if (account && (!reader.knowsResult || account->lastLoadAt < battle.end(call.tuning)))
            records.push_back(describeResult(call, battle, reader));
        return records;
    }
    // Whoever has already answered the request isn't asked again.
    if (reader.state == LiveFighter::State::awaited)
        records.push_back(describeRequest(call, battle));
    for (const LiveFighter& fighter : battle.fighters) {
        if (!fighter.isMain())
            records.push_back(describeHelper(battle, fighter));
        if (fighter.hasCalledForHelp)
            records.push_back(describeCall(battle, fighter));
        for (const LiveFighter::Card& card : fighter.cards)
            records.push_back(describeCard(battle, fighter, card));
        for (const LiveFighter::Ability& ability : fighter.abilities)
            records.push_back(describeAbility(battle, fighter, ability));
    }
    return records;
}

} // namespace

// Battle 12 has the channel "livebattle12".
std::string channelOfBattle(int battleId)
{
    return concat("livebattle", battleId);
}

void tellOfRequest(Call& call, const LiveBattleRecord& battle)
{
    call.publish(channelOf(battle.defender().id), describeRequest(call, battle));
}

// His tribe's channel reaches him too.
void tellOfCall(Call& call, const LiveBattleRecord& battle, const LiveFighter& caller)
{
    // Fighters of the caller's tribe are left out of the loop, or they would get the call twice.
    // If he is of tribe 3, a fighter of tribe 7 is told on his own channel.
    const Json record = describeCall(battle, caller);
    call.publish(channelOfTribe(caller.tribeId), record);
    for (const LiveFighter& fighter : battle.fighters)
        if (fighter.tribeId != caller.tribeId)
            call.publish(channelOf(fighter.id), record);
}

void tellOfHelper(Call& call, const LiveBattleRecord& battle, const LiveFighter& helper)
{
    // The joining is told to both sides. After that the helper alone gets the abilities used so
    // far, his rivals' included.
    tellAll(call, battle, describeHelper(battle, helper));
    // The reply to him has names and cards, but no abilities.
    for (const LiveFighter& fighter : battle.fighters)
        for (const LiveFighter::Ability& ability : fighter.abilities)
            call.publish(channelOf(helper.id), describeAbility(battle, fighter, ability));
}

void tellOfCard(Call& call, const LiveBattleRecord& battle, const LiveFighter& fighter, const LiveFighter::Card& card)
{
    // Both sides get this, and so does the one who played the card.
    tellAll(call, battle, describeCard(battle, fighter, card));
}

void tellOfAbility(Call& call, const LiveBattleRecord& battle, const LiveFighter& fighter,
                   const LiveFighter::Ability& ability)
{
    tellAll(call, battle, describeAbility(battle, fighter, ability));
}

// Needs the battle's result and the medals in place. It changes the fighters, so the caller has to
// save the battle afterwards. A person who is offline now stays marked as not knowing, and
// `recallLiveBattles` makes up for it. Computer players and missing accounts count as told, as
// nobody would ask for them.
void tellResult(Call& call, LiveBattleRecord& battle)
{
    for (LiveFighter& fighter : battle.fighters) {
        call.publish(channelOf(fighter.id), describeResult(call, battle, fighter));
        const auto account = call.database.find<Account>(fighter.id);
        fighter.knowsResult = !account || account->isComputer || isOnline(call, fighter.id);
    }
}

// Looks through all stored battles for fighters with this channel, so somebody with several
// battles gets the messages of each. A channel that belongs to no fighter brings an empty list.
std::vector<Json> recallLiveBattles(Call& call, const std::string& channel)
{
    std::vector<Json> records;
    for (LiveBattleRecord& battle : call.database.all<LiveBattleRecord>())
        for (LiveFighter& fighter : battle.fighters) {
            if (channelOf(fighter.id) != channel)
                continue;
            // The messages have to be built before the mark is set, as `recall` reads it and could
            // otherwise leave out the result.
            std::ranges::move(recall(call, battle, fighter), std::back_inserter(records));
            // `std::exchange` sets the mark and returns the old one, so a battle is saved the
            // first time and not at each later recall. A running battle isn't marked, since its
            // result is still to come.
            if (battle.isOver() && !std::exchange(fighter.knowsResult, true))
                call.database.save(battle);
        }
    return records;
}

} // namespace standin
