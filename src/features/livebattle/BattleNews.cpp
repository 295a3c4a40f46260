/*
 * Turns the server's records into changes of the battles and tickets that battleManager holds. The
 * functions for single records check the ids and texts they need before they look up a battle,
 * then hand the news to LiveBattle, whose join, play and use tell news from repeats. Cards take
 * the same path through takeCard, whether they come singly or with the whole battle so far.
 * Listeners hear of a new participant, a card or a new ability through battleManager.changed,
 * while takeBattleSoFar emits nothing itself.
 */
#include "features/livebattle/BattleNews.h"

#include "core/ServerTime.h"
#include "features/livebattle/LiveBattleManager.h"
#include "model/Player.h"

using LiveBattles::heroRound;

namespace {

// A record may be told again to a player whose line was down.
Seconds timeOf(const Json& record)
{
    // A time ahead of the present is brought back to it: at 1000, a record from 1005 counts as
    // 1000, and one from 940 keeps its 940.
    return std::min(record["created_at"].int64(serverNow()), serverNow());
}

void takeCard(LiveBattle& battle, const Json& record, const std::string& ownerName, int teamId, int round)
{
    const auto card = UserCard::fromRecord(record);
    if (!card || card->id <= 0 || card->userId <= 0)
        return;
    // The owner joins first, so a card may arrive before any news of who played it.
    battle.join({card->userId, ownerName, teamId});
    // A hero gets the hero's round whatever the record says, and other rounds are forced into the
    // range that has places: 0 becomes 1, and 9 becomes the last. If the player's own device has
    // already put the card down, this merely confirms it.
    battle.play({.card = *card,
                 .playerId = card->userId,
                 .teamId = teamId,
                 .round = card->base().isHero ? heroRound : std::clamp(round, 1, LiveBattles::roundCount),
                 .isConfirmed = true});
    // The battle holds a card built from the record, so the date of use has to be carried over to
    // the player's own collection as well.
    if (card->userId == mainPlayer.id && mainPlayer.card(card->id))
        mainPlayer.card(card->id)->setLastUsageDate(card->lastUsageDate);
}

// The side is the prefix of the fields: "attacker" reads attacker_id, attacker_names_set and
// attacker_cards_set. The names go first, and since join keeps the first entry for an id, they win
// over the names given with the cards.
void takeSide(LiveBattle& battle, const Json& reply, const std::string& side)
{
    const int teamId = reply[side + "_id"].integer();
    for (const auto& [id, name] : reply[side + "_names_set"].as<std::map<int, std::string>>())
        battle.join({id, name, teamId});
    for (const Json& card : reply[side + "_cards_set"].items())
        takeCard(battle, card, card["player_name"].text(), teamId, card["round"].integer(1));
}

} // namespace

void takeBattleRequest(const Json& record)
{
    const int id = record["battle_id"].integer();
    const int attackerId = record["attacker_id"].integer();
    if (id > 0 && attackerId > 0 && record["attacker_name"].isText())
        battleManager.addTicket({.ticketType = BattleTicket::Type::attack,
                                 .battleId = id,
                                 .callerId = attackerId,
                                 .callerName = record["attacker_name"].text(),
                                 .callerTribe = record["tribe_name"].text(),
                                 .mainEnemyId = attackerId,
                                 .mainEnemyName = record["attacker_name"].text(),
                                 .recivedTime = timeOf(record)});
}

void takeBattleHelp(const Json& record)
{
    const int ownerId = record["help_owner_id"].integer();
    const int defenderId = record["defender_id"].integer();
    const int attackerId = record["attacker_id"].integer();
    // The caller must be one of the two main players, because which of them is the enemy is worked
    // out from his id below.
    const bool isComplete = record["id"].integer() > 0 && defenderId > 0 && attackerId > 0 &&
                            (ownerId == defenderId || ownerId == attackerId) && record["defender_name"].isText() &&
                            record["attacker_name"].isText();
    if (!isComplete)
        return;
    LiveBattle& battle = battleManager.battleWithId(record["id"].integer());
    // Asked before the call is handed on, since afterwards a first call could look like a repeat.
    const bool isNews = !battle.hasCalledForHelp(ownerId);
    battleManager.takeCallForHelp(battle, ownerId, timeOf(record));

    // The player's own call and those of other tribes still go to the manager above, but only a
    // mate's first call makes a ticket.
    const bool isMate = mainPlayer.isInTribe() && mainPlayer.tribe->id == record["help_owner_tribe_id"].integer() &&
                        ownerId != mainPlayer.id;
    if (!isNews || !isMate)
        return;
    // If the defender calls, the caller's name is read from defender_name and the enemy from
    // attacker_id and attacker_name; if the attacker calls, it is the other way round.
    const std::string owner = ownerId == defenderId ? "defender" : "attacker";
    const std::string enemy = ownerId == defenderId ? "attacker" : "defender";
    battleManager.addTicket({.ticketType = BattleTicket::Type::help,
                             .battleId = battle.id,
                             .callerId = ownerId,
                             .callerName = record[owner + "_name"].text(),
                             .mainEnemyId = record[enemy + "_id"].integer(),
                             .mainEnemyName = record[enemy + "_name"].text(),
                             .recivedTime = timeOf(record)});
}

void takeBattleJoin(const Json& record)
{
    const int id = record["id"].integer();
    const LiveBattle::Participant participant{record["player_id"].integer(), record["player_name"].text(),
                                              record["owner_team_id"].integer()};
    // The join stands last in the condition, so an incomplete record doesn't reach the battle, and
    // a repeated one sends no signal.
    if (id > 0 && participant.id > 0 && participant.teamId > 0 && record["player_name"].isText() &&
        battleManager.battleWithId(id).join(participant))
        battleManager.changed.emit(id);
}

void takeBattleCard(const Json& record)
{
    const int id = record["id"].integer();
    const int teamId = record["owner_team_id"].integer();
    if (id <= 0 || teamId <= 0 || !record["round"].asInteger() || !record["card_owner_name"].isText())
        return;
    takeCard(battleManager.battleWithId(id), record["card"], record["card_owner_name"].text(), teamId,
             record["round"].integer());
    battleManager.changed.emit(id);
}

void takeHeroAbility(const Json& record)
{
    using enum LiveBattle::AbilityType;
    constexpr std::pair<LiveBattle::AbilityType, const char*> benefits[] = {
        {Power, "power_benefit"}, {Wisdom, "cooldown_benefit"}, {Blessing, "blessing_multiplier"}};
    const Json& info = record["hero_benefits_info"];
    const auto* kind = std::ranges::find(benefits, LiveBattle::AbilityType(record["ability_type"].integer()),
                                         &std::pair<LiveBattle::AbilityType, const char*>::first);
    LiveBattle::Ability ability{.ownerId = record["hero_owner_id"].integer(),
                                .teamId = record["owner_team_id"].integer()};
    const int id = record["id"].integer();
    // The test for the end must come first, since kind may be read only if the type is in the
    // table. A type that isn't listed there is dropped.
    if (kind == std::end(benefits) || !info[kind->second].asNumber() || id <= 0 || ability.ownerId <= 0 ||
        ability.teamId <= 0)
        return;
    ability.type = kind->first;
    ability.benefit = info[kind->second].number();
    if (ability.type == Power)
        for (const Json& card : info["cards"].items())
            ability.raisedCards[card["id"].integer()] = card["power"].int64();
    // A repeat ends here, so restCards isn't run a second time for the same ability.
    if (!battleManager.battleWithId(id).use(ability))
        return;
    if (ability.type == Wisdom && ability.ownerId == mainPlayer.id)
        mainPlayer.restCards(info["cards"]);
    battleManager.changed.emit(id);
}

void takeBattleSoFar(const Json& reply)
{
    // Whatever is already known from single records stays as it is, and the reply fills in the
    // rest.
    LiveBattle& battle = battleManager.battleWithId(reply["id"].integer());
    takeSide(battle, reply, "attacker");
    takeSide(battle, reply, "defender");
}
