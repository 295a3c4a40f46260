// Whom a player may attack, and what it costs to see their power.
#include "core/Enumerations.h"
#include "core/Tuning.h"
#include "features/battle/BattleEndpoints.h"
#include "rules/Amounts.h"
#include "server/Attack.h"
#include "server/Battles.h"
#include "server/ComputerPlayers.h"
#include "server/LiveBattles.h"
#include "server/Presence.h"

namespace standin {

namespace {

constexpr int listLength = 8;
constexpr Seconds pauseBetweenLooks = 10;
// Defences that are a match, in shares of what the asker could send now. The weakest goes by the power that he is
// shown, or behind a strong hero everybody would look too strong for him.
constexpr double weakestMatch = 0.2;
constexpr double strongestMatch = 1.3;
// Where the hardest lists begin. No two are alike, so that only a scout knows who is too strong.
constexpr double hardestStart = 1;
// A beginner's lists are easy, and become as hard as all others with so many wins.
constexpr double winsUntilHard = 100;
// Up to this share of his power somebody is easy prey. Until a beginner has won once, all are.
constexpr double strongestPrey = 0.8;
// Hero, combos and tribe seldom make more than this of a player's fruits.
constexpr double largestSupport = 3;
// Below this power even the weakest hero would be most of a defence.
constexpr double weakestDefenceWithHero = 150;
constexpr double weakestFruit = weakestDeck / Account::deckSize;

struct Match {
    Account player;
    std::int64_t defence;
};

// A range of powers.
struct Band {
    double lowest;
    double highest;

    static Band around(const Lineup& lineup)
    {
        return {std::max(double(lineup.shownPower), 1.0) * weakestMatch,
                std::max(double(lineup.power()), 1.0) * strongestMatch};
    }

    bool holds(const Match& match) const { return double(match.defence) >= lowest && double(match.defence) < highest; }
    double middle() const { return (lowest + highest) / 2; }
    // Weaker than a whole deck of the weakest fruits is only whoever has fewer.
    int mostFruits() const { return std::clamp(int(std::ceil(highest / weakestFruit)) - 1, 1, Account::deckSize); }

    std::vector<Band> cutInto(int count) const
    {
        const double step = std::pow(highest / lowest, 1.0 / count);
        std::vector<Band> bands{{lowest, lowest * step}};
        while (std::ssize(bands) < count)
            bands.push_back({bands.back().highest, bands.back().highest * step});
        return bands;
    }
};

std::vector<Account> playersIn(const Call& call, const Band& band)
{
    return call.database.select<Account>("WHERE fruit_power BETWEEN ? AND ? ORDER BY id",
                                         wholeAmount(band.lowest / largestSupport), wholeAmount(band.highest));
}

std::vector<Match> matchesAmong(const Call& call, const Account& asker, const std::vector<Account>& players)
{
    std::vector<Match> matches;
    for (const Account& player : players)
        if (areRivals(call, asker, player) && !player.bestFruits().empty() && !isShielded(call, player.id))
            matches.push_back({player, defenceOf(call, player).power()});
    return matches;
}

// What a new player's hero will add can't be told beforehand, so those who miss the band are taken back. Beyond the
// powers that cards have, all do.
std::optional<Match> makeMatch(Call& call, const Band& band, int mostFruits)
{
    constexpr int mostTries = 8;
    double deckPower = band.middle();
    for (int tries = 0; tries < mostTries; ++tries) {
        Match match{};
        const bool fits = call.database.attempt([&] {
            const std::string name = inventName(call, call.random, call.random.chance(0.5));
            match.player = makeComputerPlayer(call, call.random, name, deckPower);
            if (band.lowest < weakestDefenceWithHero)
                match.player.removeCard(match.player.heroes.at(match.player.activeHeroId).cardId);
            while (std::ssize(match.player.bestFruits()) > mostFruits)
                match.player.removeCard(match.player.bestFruits().front()->id);
            call.database.save(match.player);
            match.defence = defenceOf(call, match.player).power();
            return band.holds(match);
        });
        if (fits)
            return match;
        deckPower *= band.middle() / double(match.defence);
    }
    return {};
}

// Takes one out of the candidates, or else makes one.
std::optional<Match> takeMatch(Call& call, const Band& band, std::vector<Match>& candidates, int mostFruits)
{
    const auto found = std::ranges::find_if(candidates, [&band](const Match& match) { return band.holds(match); });
    if (found == candidates.end())
        return makeMatch(call, band, mostFruits);
    Match match = std::move(*found);
    candidates.erase(found);
    return match;
}

// Easy prey for the deck that is left once that one has fought, for clients show one list for several fights.
Band preyOf(const Call& call, const Account& account, const Lineup& attack)
{
    Account left = rested(call, account);
    for (const int id : attack.cardIds)
        left.cards.erase(id);
    const std::int64_t next = bestAttack(call, left).shownPower;
    const double power = std::max(double(next > 0 ? next : attack.shownPower), 1.0);
    return {power * weakestMatch, power * strongestPrey};
}

// One for each place of a list. The first is filled in any case.
std::vector<Band> bandsFor(Call& call, const Account& asker, const Lineup& attack)
{
    const bool isBeginner = asker.wonBattles == 0 && asker.tutorialId != 0;
    const double latestStart = std::lerp(weakestMatch, hardestStart, std::min(asker.wonBattles / winsUntilHard, 1.0));
    const double power = std::max(double(attack.power()), 1.0);
    // One of the weakest fruits loses to any other.
    const Band others{power * call.random.real(weakestMatch, latestStart),
                      std::max(power * (isBeginner ? strongestPrey : strongestMatch), weakestFruit + 1)};
    std::vector<Band> bands = others.cutInto(listLength - 1);
    call.random.shuffle(bands);
    bands.insert(bands.begin(), preyOf(call, asker, attack));
    return bands;
}

// The opponents of the live battles that he has left. To attack one leads him back.
std::set<int> rivalsInBattle(const Call& call, const Account& asker)
{
    std::set<int> ids;
    for (const LiveBattleRecord& battle : duelsOf(call, asker.id))
        ids.insert(battle.rivalOf(asker.id).id);
    return ids;
}

// Everybody who is playing, and those.
std::vector<Account> playersToMeet(const Call& call, const Account& asker)
{
    std::vector<Account> players = peopleOnline(call);
    for (const int id : rivalsInBattle(call, asker))
        if (const auto rival = call.database.find<Account>(id); rival && !isOnline(call, id))
            players.push_back(*rival);
    return players;
}

std::vector<Match> chooseOpponents(Call& call, const Account& asker, const Lineup& attack)
{
    std::vector<Band> bands = bandsFor(call, asker, attack);
    const Band range{std::ranges::min(bands, {}, &Band::lowest).lowest,
                     std::ranges::max(bands, {}, &Band::highest).highest};
    std::vector<Match> list = matchesAmong(call, asker, playersToMeet(call, asker));
    std::vector<Match> candidates = matchesAmong(call, asker, playersIn(call, range));
    std::erase_if(candidates, [&list](const Match& match) {
        return std::ranges::any_of(list, [&match](const Match& taken) { return taken.player.id == match.player.id; });
    });
    call.random.shuffle(candidates);
    // The first that fits a place gets it, so that somebody is there to be fought live.
    const auto present = std::ranges::find_if(candidates, [&](const Match& match) {
        return range.holds(match) && statusForRivals(call, match.player) == Player_Status_Online;
    });
    if (present != candidates.end())
        std::iter_swap(candidates.begin(), present);

    const bool hasFullDecks = range.mostFruits() == Account::deckSize;
    // A place whose band has nobody goes to anybody in range.
    bands.insert(bands.end(), listLength, range);
    for (const Band& band : bands) {
        if (std::ssize(list) >= listLength)
            break;
        if (const auto match = takeMatch(call, band, candidates, hasFullDecks ? Account::deckSize : band.mostFruits()))
            list.push_back(*match);
    }
    return list;
}

Json describe(const Call& call, const Match& match, const Lineup& attack)
{
    const Account& player = match.player;
    Json entry{{"id", player.id},
               {"name", player.name},
               {"status", statusForRivals(call, player)},
               {"avatar_id", player.profile.avatarId},
               {"level", player.level},
               {"rank", player.rank(call)},
               {"league_id", player.leagueId},
               {"league_rank", player.leagueRank(call)},
               {"gold", player.gold},
               {"def_power", match.defence},
               {"power_ratio", double(match.defence) / double(std::max<std::int64_t>(attack.power(), 1))}};
    if (const auto tribe = player.tribe(call))
        entry.set("tribe_name", tribe->name);
    return entry;
}

Answer listOpponents(Call& call, Account& account)
{
    if (account.level < call.tuning.UnlockLevel_Battle)
        return Refusal{ErrorCode::LevelTooLow, {call.tuning.UnlockLevel_Battle}};

    const Lineup attack = readyAttack(call, account);
    BattleRecord record = BattleRecord::of(call, account.id);
    record.listed.clear();
    Json players = Json::array();
    std::vector<Match> list = chooseOpponents(call, account, attack);
    const auto leadsBack = [ids = rivalsInBattle(call, account)](const Match& match) {
        return ids.contains(match.player.id);
    };
    // Clients begin with the last who is online.
    std::ranges::stable_partition(list, std::not_fn(leadsBack));
    for (const Match& match : list) {
        record.listed.push_back(match.player.id);
        Json entry = describe(call, match, attack);
        if (leadsBack(match))
            entry.set("status", int(Player_Status_Online));
        players.push(std::move(entry));
    }
    call.database.save(record);
    return {{"players", players}, {"scout_cost", Fights::scoutCost(call.tuning, account.q)}};
}

// The client takes the same from the gold that it shows, without being told.
Answer scout(Call& call, Account& account)
{
    if (!account.payGold(Fights::scoutCost(call.tuning, account.q)))
        return Refusal{ErrorCode::NotEnoughGold};
    return {};
}

// Tells people of the computer players on their lists.
void comeAndGo(Call& call, Seconds since)
{
    std::set<int> listed;
    for (const Account& person : peopleOnline(call))
        for (const int id : BattleRecord::of(call, person.id).listed)
            listed.insert(id);
    for (const int id : listed)
        if (const auto rival = call.database.find<Account>(id);
            rival && rival->isComputer && isPlaying(*rival, call.now) != isPlaying(*rival, since))
            tellRivals(call, *rival);
}

} // namespace

int statusForRivals(const Call& call, const Account& account)
{
    // Also if he has left it, for his opponent finds the way back by this.
    if (isInLiveBattle(call, account.id))
        return Player_Status_Busy;
    if (isShielded(call, account.id))
        return shieldStatus;
    const bool canFight = account.isComputer || account.level >= call.tuning.UnlockLevel_LiveBattle;
    return canFight && statusForMates(call, account) == Player_Status_Online ? Player_Status_Online
                                                                             : Player_Status_Offline;
}

std::vector<Account> playersNear(const Call& call, const Lineup& lineup)
{
    return playersIn(call, Band::around(lineup));
}

std::vector<Account> rivalsOf(const Call& call, const Account& account)
{
    const Lineup attack = readyAttack(call, account);
    std::vector<Account> rivals;
    for (Match& match : matchesAmong(call, account, playersNear(call, attack)))
        if (Band::around(attack).holds(match))
            rivals.push_back(std::move(match.player));
    return rivals;
}

void addOpponents(Routes& routes)
{
    routes.post(API_FetchBattleOpponenet, withAccount(listOpponents));
    routes.post(API_Scout, withAccount(scout));
    routes.habit("rivals come and go", pauseBetweenLooks, comeAndGo);
}

} // namespace standin
