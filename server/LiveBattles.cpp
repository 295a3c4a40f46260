/*
 * Runs live battles from the first attack until their records are deleted. Requests find the
 * battle in the database, check the move and change the record, while a turn every second plays
 * the planned steps, gives up on defenders who don't answer, and settles what has run out of time.
 * People and computer players share the same functions for joining, calling, playing cards and
 * using abilities; those functions check nothing themselves, so their callers must. The attacker
 * is always the first fighter and the defender the second, and a team bears the id of its main
 * player. Records are read as copies, so a change lasts only once it is saved.
 */
#include "server/LiveBattles.h"

#include "base/Strings.h"
#include "core/Tuning.h"
#include "features/livebattle/LiveBattleEndpoints.h"
#include "server/Attack.h"
#include "server/Battles.h"
#include "server/Presence.h"

namespace standin {

using Ability = LiveFighter::Ability;
using LiveBattles::heroRound;

namespace {

// A client's clock, and a request on its way, may be so late.
constexpr Seconds grace = 3;
// For those whose line was down when it ended. After a longer absence the game loads.
constexpr Seconds memory = 600;
// For whoever has left in the middle and doesn't know yet how it has ended.
constexpr Seconds longMemory = 3 * day;

// Grows with the square of the level: level 10 pays 50 + 10 * 20 = 250.
std::int64_t helpCostFor(const Account& account)
{
    return 50 + 10 * (account.level * account.level / 5);
}

// The price of help is fixed here, so he pays what he was shown even if his level rises during the
// battle.
LiveFighter fighterOf(const Account& account, int teamId)
{
    return {.id = account.id,
            .name = account.name,
            .tribeId = account.tribeId,
            .teamId = teamId,
            .helpCost = helpCostFor(account)};
}

bool isLateToChoose(const Call& call, const LiveBattleRecord& battle)
{
    // Counted from the battle's clock. After this letIn admits nobody, and the next turn of
    // runLiveBattles marks the defender as away.
    return call.now > battle.clockStart() + call.tuning.LIVE_BATTLE_CHOOSE_TIMEOUT + grace;
}

// Lets him in if he is awaited. Says whether he is there.
bool letIn(const Call& call, const LiveBattleRecord& battle, LiveFighter& fighter)
{
    // One who is already here stays so, which lets a repeated answer succeed. One who is away
    // can't come back.
    if (fighter.state == LiveFighter::State::awaited && !isLateToChoose(call, battle))
        fighter.state = LiveFighter::State::here;
    return fighter.isHere();
}

int avatarOf(const Call& call, const LiveFighter& fighter)
{
    // An account that is gone gives the avatar of an empty profile.
    return call.database.find<Account>(fighter.id).value_or(Account()).profile.avatarId;
}

// ---- The attack, and the ways into the battle.

Json describeEntrance(const LiveBattleRecord& battle, const LiveFighter& fighter)
{
    return {{"battle_id", battle.id}, {"help_cost", fighter.helpCost}, {"created_at", battle.clockStart()}};
}

Answer attack(Call& call, Account& account)
{
    if (account.level < call.tuning.UnlockLevel_LiveBattle)
        return Refusal{ErrorCode::LevelTooLow, {call.tuning.UnlockLevel_LiveBattle}};
    // Running battles are looked through before any check of the opponent, because he is busy with
    // this very battle and would be refused.
    const int opponentId = call.body["opponent_id"].integer();
    // He hasn't heard that his attack has begun, or has left the battle and comes back.
    for (LiveBattleRecord& battle : duelsOf(call, account.id))
        if (battle.rivalOf(account.id).id == opponentId)
            return describeEntrance(battle, *battle.fighter(account.id));
    // Both have attacked, and the other was quicker.
    for (LiveBattleRecord& battle : call.database.all<LiveBattleRecord>())
        if (battle.attacker().id == opponentId && battle.defender().id == account.id && !battle.isOver() &&
            letIn(call, battle, battle.fighters[1])) {
            // letIn has changed the defender's state in this copy only.
            call.database.save(battle);
            return describeEntrance(battle, battle.defender());
        }
    // May be empty if there is no such account, so checkOpponent has to come before the status,
    // which needs one.
    const auto opponent = call.database.find<Account>(opponentId);
    if (const auto refusal = checkOpponent(call, account, opponent))
        return *refusal;
    switch (statusForRivals(call, *opponent)) {
    case Player_Status_Offline: return Refusal{.text = "opponent is no longer online!"};
    case Player_Status_Busy: return Refusal{.text = "Opponent is BUSY"};
    default: break;
    }
    const LiveBattleRecord battle = beginLiveBattle(call, account, *opponent);
    return describeEntrance(battle, battle.attacker());
}

// Nothing depends on it: a defender who doesn't answer is away.
Answer acknowledge(Call&)
{
    return {};
}

Answer choose(Call& call, Account&, LiveBattleRecord& battle, LiveFighter& fighter)
{
    // Only the defender is asked, and 1 is the only choice that is accepted. To stay away he
    // simply doesn't answer.
    if (fighter.id != battle.defender().id || call.body["choice"].integer() != 1)
        return Refusal{ErrorCode::Inconsistency};
    if (!letIn(call, battle, fighter))
        return Refusal{ErrorCode::TooLateInBattle};
    return {{"created_at", battle.clockStart()},
            {"help_cost", fighter.helpCost},
            {"opponent_avatar_id", avatarOf(call, battle.attacker())}};
}

void describeSide(const Call& call, const LiveBattleRecord& battle, const LiveFighter& leader, const std::string& side,
                  Json& reply)
{
    Json names = Json::object();
    Json cards = Json::array();
    for (const LiveFighter& fighter : battle.fighters) {
        // The leader's id is the id of his team, so this keeps him and his helpers.
        if (fighter.teamId != leader.id)
            continue;
        names.set(toText(fighter.id), fighter.name);
        // Name and round are added to a copy of each record, which leaves the stored one as it
        // was.
        for (const LiveFighter::Card& card : fighter.cards)
            cards.push(Json(card.record).set("player_name", fighter.name).set("round", card.round));
    }
    reply.set(side + "_id", leader.id).set(side + "_avatar_id", avatarOf(call, leader));
    reply.set(side + "_names_set", names).set(side + "_cards_set", cards);
}

// The main player of his tribe's side, if that side has called for help. Null if there is none.
const LiveFighter* findLeader(const LiveBattleRecord& battle, const Account& account)
{
    // Nobody without a tribe can call for help, so a player of tribe 0 finds no leader here.
    for (const LiveFighter& fighter : battle.fighters)
        if (fighter.hasCalledForHelp && fighter.tribeId == account.tribeId)
            return &fighter;
    return nullptr;
}

Answer join(Call& call, Account& account)
{
    auto battle = call.database.find<LiveBattleRecord>(call.body["battle_id"].integer());
    if (!battle || battle->isOver())
        return Refusal{ErrorCode::BattleOver};
    // Whoever takes part already skips the checks and gets the board again, so a repeated request
    // neither fails nor adds him twice.
    if (!battle->fighter(account.id)) {
        const LiveFighter* leader = findLeader(*battle, account);
        if (!leader)
            return Refusal{ErrorCode::NotTribeMate};
        if (account.level < call.tuning.UnlockLevel_LiveBattle)
            return Refusal{ErrorCode::LevelTooLow, {call.tuning.UnlockLevel_LiveBattle}};
        if (!battle->hasRoomFor(leader->id))
            return Refusal{ErrorCode::BattleFull};
        joinLiveBattle(call, *battle, account, leader->id);
        call.database.save(*battle);
    }
    // Built after joining, so the newcomer finds himself among the names.
    Json reply{{"id", battle->id}, {"created_at", battle->clockStart()}};
    describeSide(call, *battle, battle->attacker(), "attacker", reply);
    describeSide(call, *battle, battle->defender(), "defender", reply);
    return reply;
}

// ---- On the board. Whatever comes twice succeeds twice, and counts once.

// The client reads these words, and both numbers out of them.
Refusal refuseResting(int cardId, Seconds rest)
{
    return {.text = concat("card ", cardId, " is not ready until ", rest, " seconds is passed")};
}

// Cards may be played ahead, and arrive in any order.
Answer playCard(Call& call, Account& account, LiveBattleRecord& battle, LiveFighter& fighter)
{
    const int cardId = call.body["card"].integer();
    const int round = call.body["round"].integer();
    // Comes before the card is fetched, which takes for granted that he has it.
    if (const auto refusal = account.checkFree({cardId}))
        return *refusal;
    OwnedCard& card = account.cards.at(cardId);
    const auto* known = fighter.card(cardId);
    // The same card in the same round is a repeat and gets the time of the first play. The same
    // card in another round goes on to be refused.
    if (!known || known->round != round) {
        // Both sides of the comparison must agree: a hero only in the hero round, and nothing but
        // a hero there.
        if (round < 1 || round > heroRound || card.base().isHero != (round == heroRound))
            return Refusal{ErrorCode::Inconsistency};
        // A card is played once in a battle, and a round holds one card of each fighter.
        if (known || fighter.cardOfRound(round))
            return Refusal{ErrorCode::OncePerBattle};
        // Checked only for a new play. A repeated one would be refused for the rest that its own
        // first play began.
        if (const Seconds rest = restBeforeFight(call, account, card))
            return refuseResting(cardId, rest);
        // Set before playLiveCard describes the card, so that the others get it as it is now.
        card.lastUsedAt = call.now;
        playLiveCard(call, battle, fighter, account, card, round);
    }
    return {{"last_used_at", card.lastUsedAt}};
}

Answer askForHelp(Call& call, Account& account, LiveBattleRecord& battle, LiveFighter& fighter)
{
    // Comes before the payment, so a repeated request costs nothing.
    if (fighter.hasCalledForHelp)
        return {};
    // Helpers can't call for more helpers.
    if (!fighter.isMain())
        return Refusal{ErrorCode::BattleNotPossible};
    if (fighter.tribeId == 0)
        return Refusal{ErrorCode::NotInTribe};
    if (call.now > battle.clockStart() + call.tuning.LIVE_BATTLE_HELP_TIMEOUT + grace)
        return Refusal{ErrorCode::TooLateInBattle};
    // The last check, so that no refusal comes after the gold is gone.
    if (!account.payGold(fighter.helpCost))
        return Refusal{ErrorCode::NotEnoughGold};
    callForHelp(call, battle, fighter);
    return {};
}

Answer triggerAbility(Call& call, Account& account, LiveBattleRecord& battle, LiveFighter& fighter)
{
    const auto type = Ability::Type(call.body["ability_type"].integer());
    // The hero must lie on the board, be the one the client names, and still be owned. useAbility
    // relies on the first and the last.
    const auto* hero = fighter.cardOfRound(heroRound);
    if (!hero || hero->id() != call.body["hero_id"].integer() || !account.card(hero->id()))
        return Refusal{ErrorCode::HeroNotFound};
    // The number comes from the client and may be anything. The check needs power to stay the
    // first of the types and blessing the last.
    if (type < Ability::Type::power || type > Ability::Type::blessing)
        return Refusal{ErrorCode::Inconsistency};
    // A second use of the same type succeeds without adding its benefit again.
    if (!fighter.ability(type))
        useAbility(call, battle, fighter, account, type);
    return {};
}

using Move = Answer (*)(Call&, Account&, LiveBattleRecord&, LiveFighter&);

// For those who take part while it goes on. The battle is saved unless the move is refused.
Routes::Handler inBattle(Move move, bool isOnBoard = true)
{
    return withAccount([=](Call& call, Account& account) -> Answer {
        auto battle = call.database.find<LiveBattleRecord>(call.body["battle_id"].integer());
        // Null both when there is no such battle and when he doesn't take part in it.
        LiveFighter* fighter = battle ? battle->fighter(account.id) : nullptr;
        // A defender who is still awaited isn't on the board, so choose is the one move registered
        // without this condition.
        if (!fighter || (isOnBoard && !fighter->isHere()))
            return Refusal{ErrorCode::BattleNotPossible};
        if (battle->isOver())
            return Refusal{ErrorCode::BattleOver};
        // Moves make their refusals before they change anything, and a new one should keep to
        // that.
        Answer answer = move(call, account, *battle, *fighter);
        call.database.save(*battle);
        return answer;
    });
}

// ---- As time passes.

void giveUpWaiting(Call& call, LiveBattleRecord& battle)
{
    LiveFighter& defender = battle.fighters[1];
    // From now on letIn doesn't admit him, and his cards are played without tiring.
    defender.state = LiveFighter::State::away;
    // Holds for people and for computer players alike: the plan is made only now, when it is
    // certain that he won't come.
    if (const auto account = call.database.find<Account>(defender.id))
        planDefence(call, battle, *account);
}

void runLiveBattles(Call& call)
{
    for (LiveBattleRecord& battle : call.database.all<LiveBattleRecord>()) {
        // Comes first, so that a computer defender whose step is due gets in before the waiting is
        // given up.
        bool hasChanged = takeSteps(call, battle);
        // Once everybody knows the result the record goes after 600 seconds; otherwise it is kept
        // for three days.
        const bool isKnown = std::ranges::all_of(battle.fighters, &LiveFighter::knowsResult);
        // Steps that are left, such as farewells, hold the record back until they are taken.
        if (call.now > battle.end(call.tuning) + (isKnown ? memory : longMemory) && battle.isOver() &&
            battle.steps.empty()) {
            call.database.remove(battle);
            continue;
        }
        if (battle.defender().state == LiveFighter::State::awaited && isLateToChoose(call, battle)) {
            giveUpWaiting(call, battle);
            hasChanged = true;
        }
        // The steps go before the settling, because take drops cards once a battle is over.
        // giveUpWaiting may just have planned some whose time has passed already.
        if (!battle.isOver() && call.now >= battle.end(call.tuning)) {
            // After a pause of the server there may be some left.
            takeSteps(call, battle);
            settle(call, battle);
        } else if (hasChanged) {
            call.database.save(battle);
        }
    }
}

} // namespace

// Null if he hasn't played it. The pointer leads into his list of cards, so don't keep it while
// another is added.
const LiveFighter::Card* LiveFighter::card(int cardId) const
{
    const auto found = std::ranges::find(cards, cardId, &Card::id);
    return found == cards.end() ? nullptr : &*found;
}

const LiveFighter::Card* LiveFighter::cardOfRound(int round) const
{
    const auto found = std::ranges::find(cards, round, &Card::round);
    return found == cards.end() ? nullptr : &*found;
}

const LiveFighter::Ability* LiveFighter::ability(Ability::Type type) const
{
    const auto found = std::ranges::find(abilities, type, &Ability::type);
    return found == abilities.end() ? nullptr : &*found;
}

// Adds one named number over all the abilities he has used. The names are those that useAbility
// writes.
std::int64_t LiveFighter::benefit(std::string_view name) const
{
    std::int64_t sum = 0;
    for (const Ability& ability : abilities)
        sum += ability.benefits[name].int64();
    return sum;
}

// Cards of 100 and 50 and a power benefit of 30 make 180. The blessing has no part in it.
std::int64_t LiveFighter::power() const
{
    std::int64_t sum = benefit("power_benefit");
    for (const Card& card : cards)
        sum += card.power();
    return sum;
}

LiveFighter* LiveBattleRecord::fighter(int playerId)
{
    const auto found = std::ranges::find(fighters, playerId, &LiveFighter::id);
    return found == fighters.end() ? nullptr : &*found;
}

// Gives 0 for somebody who doesn't take part.
int LiveBattleRecord::teamOf(int playerId) const
{
    const auto found = std::ranges::find(fighters, playerId, &LiveFighter::id);
    return found == fighters.end() ? 0 : found->teamId;
}

std::int64_t LiveBattleRecord::powerOfTeam(int teamId) const
{
    std::int64_t sum = 0;
    for (const LiveFighter& fighter : fighters)
        if (fighter.teamId == teamId)
            sum += fighter.power();
    return sum;
}

bool LiveBattleRecord::hasRoomFor(int teamId) const
{
    // The count includes the main player, hence "at most" and not "less than". If two helpers were
    // allowed, a team of two would have room and a team of three none.
    return std::ranges::count(fighters, teamId, &LiveFighter::teamId) <= LiveBattles::mostHelpers;
}

// Running battles in which he is a main player and present. They are copies, so whoever changes
// one must save it.
std::vector<LiveBattleRecord> duelsOf(const Call& call, int playerId)
{
    std::vector<LiveBattleRecord> duels = call.database.all<LiveBattleRecord>();
    std::erase_if(duels, [playerId](LiveBattleRecord& battle) {
        const LiveFighter* fighter = battle.fighter(playerId);
        return !fighter || !fighter->isMain() || !fighter->isHere() || battle.isOver();
    });
    return duels;
}

// Wider than duelsOf: helpers count, and so does a defender who is still awaited. One who was
// given up as away is free for another battle.
bool isInLiveBattle(const Call& call, int playerId)
{
    return std::ranges::any_of(call.database.all<LiveBattleRecord>(), [playerId](LiveBattleRecord& battle) {
        const LiveFighter* fighter = battle.fighter(playerId);
        return fighter && fighter->state != LiveFighter::State::away && !battle.isOver();
    });
}

LiveBattleRecord beginLiveBattle(Call& call, const Account& attacker, const Account& defender)
{
    // The order matters, since the defender is reached as the second fighter elsewhere.
    LiveBattleRecord battle{.startedAt = call.now,
                            .fighters = {fighterOf(attacker, attacker.id), fighterOf(defender, defender.id)}};
    battle.fighters[1].state = LiveFighter::State::awaited;
    planEntrance(call, battle, attacker, defender);
    // Saved with its plan and before anybody hears of it, so that a quick answer finds it. The
    // copy returned must be saved again if it is changed.
    call.database.save(battle);
    tellOfRequest(call, battle);
    tellRivals(call, attacker.id, Player_Status_Busy);
    tellRivals(call, defender.id, Player_Status_Busy);
    return battle;
}

// Neither checks for room nor saves; both are left to the caller. The list of fighters grows here,
// so pointers to a fighter taken before may no longer hold.
void joinLiveBattle(Call& call, LiveBattleRecord& battle, const Account& helper, int teamId)
{
    tellOfHelper(call, battle, battle.fighters.emplace_back(fighterOf(helper, teamId)));
    tellRivals(call, helper.id, Player_Status_Busy);
}

// Takes no gold: askForHelp has done that for a person, and computer players call for free. The
// mates are only planned here and arrive seconds later.
void callForHelp(Call& call, LiveBattleRecord& battle, LiveFighter& caller)
{
    caller.hasCalledForHelp = true;
    battle.lastCallAt = call.now;
    tellOfCall(call, battle, caller);
    sendMates(call, battle, caller);
}

void playLiveCard(Call& call, LiveBattleRecord& battle, LiveFighter& fighter, const Account& account,
                  const OwnedCard& card, int round)
{
    // The power is fixed at the moment of playing, so later changes to the account don't alter the
    // battle.
    const Json record = account.describe(card).set("power", account.powerOf(call, card));
    tellOfCard(call, battle, fighter, fighter.cards.emplace_back(LiveFighter::Card{record, round}));
}

void useAbility(Call& call, LiveBattleRecord& battle, LiveFighter& fighter, Account& account, Ability::Type type)
{
    // Not checked here. Both callers make sure that the hero is on the board and still owned.
    const auto* heroCard = fighter.cardOfRound(heroRound);
    const HeroAttributes hero =
        heroAttributes(call, account, account.cards.at(heroCard->id())).value_or(HeroAttributes());
    Json cards = Json::array();
    std::int64_t sum = 0;
    Json benefits;
    // Only his own cards that are on the board by now gain something; those played later don't.
    // The hero himself is left out, and so are cards he no longer owns.
    for (LiveFighter::Card& played : fighter.cards) {
        OwnedCard* card = account.card(played.id());
        if (!card || played.isHero() || type == Ability::Type::blessing)
            continue;
        if (type == Ability::Type::power) {
            // Reckoned from the power recorded at play. Gains of 12 and 8 add 20 to his power,
            // while the records of the cards stay as they are.
            const std::int64_t gain = Fights::powerBenefit(call.tuning, hero, played.power());
            cards.push({{"id", card->id}, {"power", gain}});
            sum += gain;
        } else {
            // Changes the card in the account as well, so the account must be saved afterwards.
            // The record on the board then takes over the new time.
            sum += shortenRest(call, account, *card, hero);
            played.record.set("last_used_at", card->lastUsedAt);
            cards.push({{"id", card->id}, {"last_used_at", card->lastUsedAt}});
        }
    }
    switch (type) {
    case Ability::Type::power: benefits = {{"power_benefit", sum}, {"cards", cards}}; break;
    case Ability::Type::wisdom: benefits = {{"cooldown_benefit", sum}, {"cards", cards}}; break;
    // Touches no card. A share of 0.2 gives a multiplier of 1.2.
    case Ability::Type::blessing:
        benefits = {{"blessing_multiplier", 1 + Heroes::share(call.tuning, hero.blessingValue,
                                                              call.tuning.Hero_Benefit_BlessingMaxMultiplier)}};
        break;
    }
    // Added only when the benefits are complete, since from here on they count towards his power.
    tellOfAbility(call, battle, fighter, fighter.abilities.emplace_back(Ability{type, benefits}));
}

void addLiveBattles(Routes& routes)
{
    routes.post(API_Live_Battle, withAccount(attack));
    routes.post(API_LiveBattleAck, acknowledge);
    routes.post(API_LiveBattleChoose, inBattle(choose, false));
    routes.post(API_LiveBattleHelpJoin, withAccount(join));
    routes.post(API_Live_Battle_SetCard, inBattle(playCard));
    routes.post(API_Live_Battle_help_, inBattle(askForHelp));
    routes.post(API_LiveBattleTriggerAbility, inBattle(triggerAbility));
    // The planned steps depend on this turn, as do the end of the waiting, the settling and the
    // removal.
    routes.everySecond(runLiveBattles);
}

} // namespace standin
