// What the computer players do in live battles, and how they draw people into them.
#include "base/Strings.h"
#include "core/Tuning.h"
#include "server/Attack.h"
#include "server/Battles.h"
#include "server/Chat.h"
#include "server/LiveBattles.h"
#include "server/Phrasebook.h"
#include "server/Presence.h"

namespace standin {

using Ability = LiveFighter::Ability;
using Deed = LiveStep::Deed;
using LiveBattles::heroRound;

namespace {

// Some defenders never come, some main players call for help, and most heroes use each ability.
constexpr double absentDefenders = 0.2;
constexpr double callers = 0.3;
constexpr double usedAbilities = 0.7;
// That come to a person's help.
constexpr int mostMates = 2;
// Before the end, by which all is played.
constexpr Seconds lastMoment = 5;

// Each look may start one battle per person at most. A failed try isn't saved, so this is also the
// pause before the next try.
constexpr Seconds pauseBetweenLooks = 5;
// Somebody who has just come is left alone for a moment.
constexpr Seconds settlingTime = 90;
// Once one kind of invitation has succeeded, the other waits at least this long, so that the two
// never follow at once.
constexpr Seconds pauseBetweenInvitations = 150;
// After a success the same kind comes back only after a random time between these two.
constexpr int shortestPeace = 25 * minute;
constexpr int longestPeace = 50 * minute;

// When somebody is next attacked, and when a mate next wants his help. Its id is his.
struct LiveInvitations {
    static constexpr Sql table = "live_invitations";

    // Both times start at 0, which counts as already due, so somebody without a saved plan is
    // invited on the first look after he has settled.
    int id = 0;
    Seconds attackAt = 0;
    Seconds callAt = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("attack_at", attackAt);
        f("call_at", callAt);
    }
};

// ---- Plans.

// His best cards, spread over the time that is left. A person plays none that rests, even while he is away.
void planCards(Call& call, LiveBattleRecord& battle, const Account& account, Seconds from)
{
    // What is left between the first possible step and the last moment. Every step below is a
    // share of it.
    const auto time = double(battle.end(call.tuning) - lastMoment - from);
    // Progress 0 is the start and 1 the last moment: from 100, with 60 seconds left, 0.5 gives
    // 130.
    const auto plan = [&](double progress, Deed deed, int value) {
        battle.steps.push_back({from + Seconds(progress * time), account.id, deed, value});
    };
    std::vector<int> fruits = defenceOf(call, account.isComputer ? account : rested(call, account)).cardIds;
    const auto hero = std::ranges::find_if(fruits, [&account](int id) { return account.cards.at(id).base().isHero; });
    if (hero != fruits.end()) {
        // The hero comes at 0.6 at the latest and the abilities at 0.7 at the earliest, because
        // useAbilityOnce drops an ability whose hero isn't on the board yet.
        plan(call.random.real(0.1, 0.6), Deed::playCard, *hero);
        for (const auto type : {Ability::Type::power, Ability::Type::wisdom, Ability::Type::blessing})
            if (call.random.chance(usedAbilities))
                plan(call.random.real(0.7, 1), Deed::useAbility, int(type));
        // He is planned already, and would otherwise get a second step among the common cards.
        fruits.erase(hero);
    }
    // The order of the list would otherwise show in every battle.
    call.random.shuffle(fruits);
    // Each card has its own slice of the time and falls somewhere inside it, so they neither bunch
    // up nor come at even intervals. With 4 cards and 100 seconds, the first comes after 5 to 22
    // seconds and the second after 30 to 47.
    for (std::size_t place = 0; place < fruits.size(); ++place)
        plan((double(place) + call.random.real(0.2, 0.9)) / double(fruits.size()), Deed::playCard, fruits[place]);
}

void planMainPlayer(Call& call, LiveBattleRecord& battle, const Account& account)
{
    // A defender comes after 4 seconds at the latest, so he is there before his first card.
    planCards(call, battle, account, call.now + 5);
    if (account.tribeId != 0 && call.random.chance(callers))
        battle.steps.push_back({call.now + call.random.between(10, 25), account.id, Deed::callForHelp});
}

bool isFreeToFight(const Call& call, const Account& player)
{
    // The status leaves out computer players who are busy in another battle or away.
    return player.isComputer && statusForRivals(call, player) == Player_Status_Online;
}

std::vector<Account> freeMates(Call& call, int tribeId)
{
    std::vector<Account> mates;
    // Tribe 0 means no tribe. Looking it up would make mates of all who have none.
    if (tribeId != 0)
        mates = call.database.where<Account>("tribe_id", tribeId);
    std::erase_if(mates, [&call](const Account& mate) { return !isFreeToFight(call, mate); });
    call.random.shuffle(mates);
    return mates;
}

// ---- Words.

// Rather something that nobody else is about to say.
std::string wordsFor(Call& call, const LiveBattleRecord& battle, const Lines& lines, bool inPersian,
                     const std::string& listener)
{
    // There has to be at least one phrase, since the smallest of an empty list is undefined.
    std::vector<std::string> phrases = lines.in(inPersian);
    // Among equally rare phrases the first one wins, so the shuffle is what makes the choice
    // random.
    call.random.shuffle(phrases);
    // The name goes in before the counting, because the planned steps hold finished texts and a
    // phrase with its placeholder would match none of them.
    for (std::string& phrase : phrases)
        phrase = replaceAll(phrase, "$$name", listener);
    return std::ranges::min(phrases, {}, [&battle](const std::string& phrase) {
        return std::ranges::count(battle.steps, phrase, &LiveStep::text);
    });
}

std::string wordsAfter(Call& call, const LiveBattleRecord& battle, const Account& speaker, const Account& listener)
{
    // The listener's own lines in his tribe's chat decide the language. If they don't tell, the
    // speaker's name does.
    const bool inPersian =
        speaksPersian(linesIn(call, channelOfTribe(listener.tribeId)), listener.name).value_or(isPersian(speaker.name));
    // The winner is a team, not a fighter, so a helper rejoices with his main player. The result
    // must be in the record by now.
    const bool hasWon = battle.result["result"]["winner_id"].integer() == battle.teamOf(speaker.id);
    return wordsFor(call, battle, hasWon ? phrasebook().battleWon : phrasebook().battleLost, inPersian, listener.name);
}

// ---- Steps.

void playCard(Call& call, LiveBattleRecord& battle, LiveFighter& fighter, Account& account, int cardId)
{
    // Plans are made long before they are played. A card that has since gone, is no longer free or
    // lies on the board already is passed over.
    OwnedCard* card = account.card(cardId);
    if (!card || !card->isFree() || fighter.card(cardId))
        return;
    // A hero belongs to the hero round. Any other card starts at round 1 and moves up past the
    // rounds that are taken.
    int round = card->base().isHero ? heroRound : 1;
    while (round < heroRound && fighter.cardOfRound(round))
        ++round;
    if (fighter.cardOfRound(round))
        return;
    // Nobody's cards tire while he is away.
    if (fighter.isHere()) {
        // Set before playLiveCard, which describes the card as it stands at that moment.
        card->lastUsedAt = call.now;
        call.database.save(account);
    }
    playLiveCard(call, battle, fighter, account, *card, round);
}

void useAbilityOnce(Call& call, LiveBattleRecord& battle, LiveFighter& fighter, Account& account, Ability::Type type)
{
    // useAbility reads the hero without asking, so he must be on the board and still owned.
    // Abilities planned for an absent defender end here, too.
    const auto* hero = fighter.cardOfRound(heroRound);
    if (!hero || !account.card(hero->id()) || fighter.ability(type) || !fighter.isHere())
        return;
    useAbility(call, battle, fighter, account, type);
    call.database.save(account);
}

void joinAsHelper(Call& call, LiveBattleRecord& battle, const Account& helper, int teamId)
{
    // Room is checked on arrival, not when he was sent: others may have joined in the seconds
    // between.
    if (battle.fighter(helper.id) || !battle.hasRoomFor(teamId))
        return;
    joinLiveBattle(call, battle, helper, teamId);
    planCards(call, battle, helper, call.now + 1);
}

void take(Call& call, LiveBattleRecord& battle, const LiveStep& step)
{
    auto account = call.database.find<Account>(step.playerId);
    // They talk when it is over, and do all else before.
    if (!account || battle.isOver() != (step.deed >= Deed::speak))
        return;
    // Handled before the look for a fighter, because a helper isn't one yet. The value is the
    // caller's id, which is also his team's.
    if (step.deed == Deed::help)
        return joinAsHelper(call, battle, *account, step.value);
    LiveFighter* fighter = battle.fighter(step.playerId);
    if (!fighter)
        return;
    switch (step.deed) {
    case Deed::come: fighter->state = LiveFighter::State::here; break;
    case Deed::playCard: playCard(call, battle, *fighter, *account, step.value); break;
    case Deed::useAbility: useAbilityOnce(call, battle, *fighter, *account, Ability::Type(step.value)); break;
    // There may be two calls in one plan, one from planMainPlayer and one from askPersonForHelp.
    // Only the first counts.
    case Deed::callForHelp:
        if (!fighter->hasCalledForHelp)
            callForHelp(call, battle, *fighter);
        break;
    case Deed::speak: sayInBattle(call, *account, channelOfBattle(battle.id), step.text); break;
    case Deed::leave: leaveBattleChat(call, *account, channelOfBattle(battle.id)); break;
    case Deed::help: break;
    }
}

// ---- Invitations.

std::optional<Account> findRival(Call& call, const Account& player)
{
    std::vector<Account> rivals = rivalsOf(call, player);
    std::erase_if(rivals, [&call](const Account& rival) { return !isFreeToFight(call, rival); });
    return rivals.empty() ? std::nullopt : std::optional(call.random.pick(rivals));
}

// Unless he is shielded, or doesn't want to be seen.
bool attackPerson(Call& call, const Account& person)
{
    if (statusForRivals(call, person) != Player_Status_Online)
        return false;
    const auto attacker = findRival(call, person);
    if (attacker)
        beginLiveBattle(call, *attacker, person);
    return attacker.has_value();
}

// A mate attacks somebody, and needs help at once. The enemy is a match for the stronger of the two.
bool askPersonForHelp(Call& call, const Account& person)
{
    // Measured once, and compared with each mate until one of them finds an enemy.
    const std::int64_t power = readyAttack(call, person).power();
    for (const Account& mate : freeMates(call, person.tribeId)) {
        if (const auto enemy = findRival(call, readyAttack(call, mate).power() > power ? mate : person)) {
            LiveBattleRecord battle = beginLiveBattle(call, mate, *enemy);
            // The battle is saved already, and this is a copy of it, so the new step needs another
            // save.
            battle.steps.push_back({call.now + 3, mate.id, Deed::callForHelp});
            call.database.save(battle);
            return true;
        }
    }
    return false;
}

// Soon after somebody has come, and later only now and then.
void invite(Call& call, Seconds)
{
    for (const Account& person : peopleOnline(call)) {
        // Those who already fight, or are awaited in a battle, get no second invitation.
        if (call.now < person.lastLoadAt + settlingTime || person.level < call.tuning.UnlockLevel_LiveBattle ||
            isInLiveBattle(call, person.id))
            continue;
        auto plan = call.database.find<LiveInvitations>(person.id).value_or(LiveInvitations{.id = person.id});
        const Seconds peace = call.random.between(shortestPeace, longestPeace);
        // An attack goes first when both are due. At 1000 with a peace of 1800, the next attack is
        // due at 2800, and the next call for help not before 1150.
        if (plan.attackAt <= call.now && attackPerson(call, person)) {
            plan.attackAt = call.now + peace;
            plan.callAt = std::max(plan.callAt, call.now + pauseBetweenInvitations);
        } else if (plan.callAt <= call.now && askPersonForHelp(call, person)) {
            plan.callAt = call.now + peace;
            plan.attackAt = std::max(plan.attackAt, call.now + pauseBetweenInvitations);
        } else {
            // Nothing was due or nobody was found. The plan stays as it was, and the next look
            // tries again.
            continue;
        }
        call.database.save(plan);
    }
}

} // namespace

void planEntrance(Call& call, LiveBattleRecord& battle, const Account& attacker, const Account& defender)
{
    if (attacker.isComputer)
        planMainPlayer(call, battle, attacker);
    // An absent defender gets no steps at all. When the time to choose is over, giveUpWaiting has
    // his cards played for him.
    if (defender.isComputer && !call.random.chance(absentDefenders)) {
        battle.steps.push_back({call.now + call.random.between(1, 4), defender.id, Deed::come});
        planMainPlayer(call, battle, defender);
    }
}

void planDefence(Call& call, LiveBattleRecord& battle, const Account& defender)
{
    // The first moment at which he can no longer come in himself, with the same 3 seconds of grace
    // that isLateToChoose gives.
    planCards(call, battle, defender, battle.clockStart() + call.tuning.LIVE_BATTLE_CHOOSE_TIMEOUT + 3);
}

void sendMates(Call& call, LiveBattleRecord& battle, const LiveFighter& caller)
{
    std::vector<Account> mates = freeMates(call, caller.tribeId);
    int count = call.random.between(1, mostMates);
    // Against a person who fights alone, more than a little help would decide the battle.
    if (call.database.find<Account>(caller.id).value_or(Account()).isComputer) {
        // Weakest first, so the one who is sent is the weakest of those who are free.
        std::ranges::sort(mates, {}, [&call](const Account& mate) { return defenceOf(call, mate).power(); });
        count = 1;
    }
    for (const Account& mate : mates | std::views::take(count))
        battle.steps.push_back({call.now + call.random.between(3, 15), mate.id, Deed::help, caller.id});
}

void planFarewells(Call& call, LiveBattleRecord& battle)
{
    // Only those still in the battle count. Without a person among them nobody would read the
    // words.
    std::vector<Account> people;
    std::vector<Account> speakers;
    for (const LiveFighter& fighter : battle.fighters)
        if (const auto account = call.database.find<Account>(fighter.id); account && fighter.isHere())
            (account->isComputer ? speakers : people).push_back(*account);
    if (people.empty())
        return;
    for (const Account& speaker : speakers) {
        const Seconds at = call.now + call.random.between(6, 15);
        // Chosen and planned one speaker at a time, so that wordsFor sees what the earlier ones
        // are going to say.
        const std::string words = wordsAfter(call, battle, speaker, call.random.pick(people));
        battle.steps.push_back({.at = at, .playerId = speaker.id, .deed = Deed::speak, .text = words});
        battle.steps.push_back({at + call.random.between(15, 40), speaker.id, Deed::leave});
    }
}

void answerInBattle(Call& call, const std::string& channel, const std::string& sender, const std::string& text)
{
    for (LiveBattleRecord& battle : call.database.all<LiveBattleRecord>()) {
        // Only planFarewells plans a departure, so nobody answers before then. Whoever stands
        // first in the plan gives the answer.
        const auto leaving = std::ranges::find(battle.steps, Deed::leave, &LiveStep::deed);
        if (channelOfBattle(battle.id) != channel || leaving == battle.steps.end())
            continue;
        const Seconds at = call.now + call.random.between(3, 7);
        // He must not go before he has answered. With the answer at 105 and 20 seconds more, a
        // departure at 110 moves to 125, and one at 130 stays.
        leaving->at = std::max(leaving->at, at + call.random.between(15, 40));
        const std::string words = wordsFor(call, battle, phrasebook().answersTo(text).said, isPersian(text), sender);
        battle.steps.push_back({.at = at, .playerId = leaving->playerId, .deed = Deed::speak, .text = words});
        call.database.save(battle);
    }
}

bool takeSteps(Call& call, LiveBattleRecord& battle)
{
    // Steps of the same second keep the order in which they were planned, so a hero still comes
    // before his abilities when time is short.
    std::ranges::stable_sort(battle.steps, {}, &LiveStep::at);
    const auto later = std::ranges::upper_bound(battle.steps, call.now, {}, &LiveStep::at);
    // Copied and taken out first, because a step may plan others: a call for help adds the mates
    // it sends. Those wait for a later turn.
    const std::vector<LiveStep> due(battle.steps.begin(), later);
    battle.steps.erase(battle.steps.begin(), later);
    for (const LiveStep& step : due)
        take(call, battle, step);
    // Tells the caller that the record has changed and needs saving, even if the steps came to
    // nothing.
    return !due.empty();
}

void addLiveBattleRivals(Routes& routes)
{
    routes.habit("invite to live battles", pauseBetweenLooks, invite);
}

} // namespace standin
