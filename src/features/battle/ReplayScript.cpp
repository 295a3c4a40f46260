/*
 * Plays a fight through on paper and notes it as timed beats. `rowOf` lines up each side, and
 * `write` hands both rows to a `Writer`, which applies combos, then heroes, then rounds until a
 * side has no card standing. Both teams keep a running list of powers, and `add` copies the
 * present one into the beat, so a gain or loss must be applied before its beat is added. Beats
 * name cards by their index in the row, so a row must keep its order once its beats are written.
 */
#include "features/battle/ReplayScript.h"

#include "core/Language.h"
#include "features/battle/QuestCardGenerator.h"

#include <set>

namespace {

using Beat = ReplayScript::Beat;
using Kind = Beat::Kind;
using Row = ReplayScript::Row;
using Side = ReplayScript::Side;

constexpr int spreadStart = 1500;
constexpr int comboStart = 3000;
constexpr int comboEnd = 6000;
constexpr int heroStart = 3000;
// Leaves the cards time to step back after the combos end at 6000.
constexpr int heroStartAfterCombos = 7010;

// The first round waits for what comes before it.
constexpr int firstRoundStart = 2800;
// Added to the start of the first round: 6800 with combos alone, 4900 with hero gains alone, 8900
// with both.
constexpr int combosTime = 4000;
constexpr int heroesTime = 2100;
constexpr int roundTime = 2500;

// Within a round the attackers strike one after the other, slowly enough to see who meets whom. Six of them fit.
constexpr int firstLunge = 60;
constexpr int lungeStep = 250;
// From a card's last loss to its fall, which can't wait for the next round.
constexpr int fallDelay = 800;
// The sixth attacker lunges at 60 + 5 * 250 = 1310 and recoils at 1910. Its fall would be due at
// 2710, but comes at 2450, before the next round's first lunge at 2560 and before an end at 2500.
constexpr int lastFall = roundTime - 50;

// One side, as the fight goes on.
struct Team {
    Side side;
    // Refers to the caller's row, as the next two do to the result; all must outlive the team.
    const Row& row;
    const std::vector<Fights::PlayedCombo>& combos;
    const std::optional<Fights::HeroBenefits>& hero;
    // What each card has left, by its place in `row`.
    std::vector<std::int64_t> powers{};

    int size() const { return int(row.size()); }
    bool hasHeroGains() const { return hero && !hero->affectedCardsInfo.empty(); }

    // In rising order of place. `doRound` and `availableCard` count on that to find the first card
    // that stands.
    std::vector<int> living() const
    {
        std::vector<int> places;
        for (int place = 0; place < size(); ++place)
            if (powers[place] > 0)
                places.push_back(place);
        return places;
    }

    // Of several entries for one card the last holds.
    std::optional<std::int64_t> raisedPower(int place, const std::vector<Fights::RaisedCard>& entries) const
    {
        std::optional<std::int64_t> power;
        for (const Fights::RaisedCard& entry : entries)
            if (entry.id == row[place].id)
                power = entry.power;
        return power;
    }
};

class Writer {
public:
    Writer(const Operation& result, const Row& attackers, const Row& defenders)
        : attackers_{Side::attacker, attackers, result.attackerComboCardData, result.attackerHeroData},
          defenders_{Side::defender, defenders, result.defenderComboCardData, result.defenderHeroData},
          isWon_(result.outcome)
    {
        // Gives each place its entry before the other steps index `powers`. A card without a power
        // gets 0 and takes no part in the rounds.
        for (Team* team : {&attackers_, &defenders_})
            for (const ReplayScript::Fighter& fighter : team->row)
                team->powers.push_back(fighter.face.power.value_or(0));
    }

    std::vector<Beat> write(bool singleAttacker)
    {
        beats_.push_back({spreadStart, Kind::spread});
        int time = firstRoundStart;
        const bool hasCombos = !attackers_.combos.empty() || !defenders_.combos.empty();
        if (hasCombos) {
            playCombos(attackers_);
            playCombos(defenders_);
            beats_.push_back({comboEnd, Kind::combosOver});
            time += combosTime;
        }
        playHeroes(hasCombos ? heroStartAfterCombos : heroStart);
        if (attackers_.hasHeroGains() || defenders_.hasHeroGains())
            time += heroesTime;

        // Comes to an end, because each exchange brings at least one of its two cards to 0. If a
        // row has nobody standing from the start, there is no round at all.
        for (; !attackers_.living().empty() && !defenders_.living().empty(); time += roundTime)
            doRound(time, singleAttacker);

        // Beats of neighbouring attackers interleave: the second lunge comes at 310, the first hit
        // at 360. Stable, so that beats of the same moment keep the order of writing, such as a
        // combo's call before its cards' rise.
        std::ranges::stable_sort(beats_, {}, &Beat::time);
        // Without a round the end can come early: at 2800, say, while a hero without gains would
        // rise at 3000. The end must stay the last beat.
        std::erase_if(beats_, [time](const Beat& beat) { return beat.time > time; });
        beats_.push_back({time, Kind::end});
        return beats_;
    }

private:
    // The reference holds only until the next beat is added, as the vector may move its contents;
    // set `target` or `benefit` at once.
    Beat& add(int time, Kind kind, const Team& team, int place)
    {
        return beats_.emplace_back(Beat{time, kind, team.side, place, team.powers[place]});
    }

    void playCombos(Team& team)
    {
        if (!team.combos.empty())
            beats_.push_back({comboStart, Kind::comboCall, team.side});
        for (int place = 0; place < team.size(); ++place) {
            std::optional<int> benefit;
            for (const Fights::PlayedCombo& combo : team.combos) {
                if (const auto power = team.raisedPower(place, combo.cards)) {
                    // The entry is a new total and not an addition. A card in several combos takes
                    // the power and benefit of the last that names it, and gets a single gain.
                    team.powers[place] = *power;
                    benefit = combo.benefit;
                }
            }
            if (!benefit)
                continue;
            add(comboStart, Kind::comboRise, team, place);
            add(comboStart + ReplayScript::riseTime, Kind::comboGain, team, place).benefit = *benefit;
        }
    }

    void playHeroes(int start)
    {
        const int risen = start + ReplayScript::riseTime;
        // One flash serves both sides.
        if (attackers_.hasHeroGains() || defenders_.hasHeroGains())
            beats_.push_back({risen, Kind::heroFlash});
        for (Team* team : {&attackers_, &defenders_}) {
            for (int place = 0; team->hero && place < team->size(); ++place) {
                const ReplayScript::Fighter& fighter = team->row[place];
                if (fighter.face.isHero)
                    add(start, Kind::heroRise, *team, place);
                if (const auto power = team->raisedPower(place, team->hero->affectedCardsInfo)) {
                    team->powers[place] = *power;
                    add(risen, Kind::heroGain, *team, place);
                }
                // Doesn't depend on a gain in power: a card that gains none can still get its
                // clock. The hero itself and the tribes' card get none.
                if (team->side == Side::attacker && team->hero->cooldownBenefit > 0 && !fighter.face.isHero &&
                    fighter.id != ReplayScript::attackBonusId)
                    add(risen, Kind::clock, *team, place);
            }
        }
    }

    void doRound(int start, bool singleAttacker)
    {
        // Taken once per round. It stays true throughout, since an exchange changes no attacker's
        // power but the striker's own.
        std::vector<int> strikers = attackers_.living();
        // `write` starts a round only while both sides have cards standing, so there is a first
        // one to keep.
        if (singleAttacker)
            strikers.resize(1);

        // Call it after the blow has been subtracted. A card gets one fall at most, since one at 0
        // neither strikes nor is struck again.
        const auto addLoss = [&](int time, Kind kind, const Team& team, int place) {
            add(time, kind, team, place);
            if (team.powers[place] == 0)
                add(std::min(time + fallDelay, start + lastFall), Kind::fall, team, place);
        };
        std::set<int> marked;
        int time = start + firstLunge;
        for (const int attacker : strikers) {
            const auto target = availableCard(marked);
            // The last defender fell in this round; the attackers left over stay where they are.
            if (!target)
                break;
            marked.insert(*target);
            add(time, Kind::lunge, attackers_, attacker).target = *target;
            subtractCardHPs(attacker, *target);
            addLoss(time + ReplayScript::lungeTime, Kind::hit, defenders_, *target);
            addLoss(time + 2 * ReplayScript::lungeTime, Kind::recoil, attackers_, attacker);
            time += lungeStep;
        }
    }

    // The first that hasn't been hit in this round, or else the first that still stands.
    std::optional<int> availableCard(const std::set<int>& marked) const
    {
        const std::vector<int> places = defenders_.living();
        if (places.empty())
            return {};
        const auto spared = std::ranges::find_if(places, [&](int place) { return !marked.contains(place); });
        return spared != places.end() ? *spared : places.front();
    }

    void subtractCardHPs(int attacker, int target)
    {
        std::int64_t& attack = attackers_.powers[attacker];
        std::int64_t& defence = defenders_.powers[target];
        // Both lose the weaker one's power: 500 against 320 leaves 180 and 0, and equal powers
        // leave nothing of either.
        const std::int64_t blow = std::min(attack, defence);
        attack -= blow;
        defence -= blow;

        // The server may have reasons that the cards don't show, such as luck. The winner's last card then fells
        // whom it meets, and holds on by a single point. Both rows gone is a win for the attacker.
        const bool attackersAreGone = attackers_.living().empty();
        const bool defendersAreGone = defenders_.living().empty();
        if (isWon_ && attackersAreGone && !defendersAreGone) {
            // Happens again at each further blow while other defenders stand, so this one point is
            // enough to fell them one by one.
            attack = 1;
            defence = 0;
        } else if (!isWon_ && defendersAreGone) {
            // If 500 strikes the last defender at 320, the 180 and 0 that remain become 0 and 1.
            // The next attacker meets that single point and falls in the same way, until none is
            // left.
            attack = 0;
            defence = 1;
        }
    }

    Team attackers_;
    Team defenders_;
    bool isWon_;
    std::vector<Beat> beats_;
};

CardFace tribeBonusCard(std::int64_t power)
{
    CardFace face;
    face.name = Language["Tribe Bonus"];
    face.image = "TribeHelp";
    face.power = power;
    return face;
}

} // namespace

ReplayScript::Row ReplayScript::rowOf(const Operation& result, Side side)
{
    const bool attacks = side == Side::attacker;
    Row row;
    if (!attacks && result.isQuest())
        for (const UserCard& card : QuestCardGenerator::generateCardSet(result.questPower))
            row.push_back({card.id, card});
    else
        for (const auto& [id, card] : attacks ? result.attackingCards : result.defendingCards)
            row.push_back({id, card});
    // From strong to weak, with equals in the order they came. Each card must have a power here,
    // as it is read without a check.
    std::ranges::stable_sort(row, std::greater(), [](const Fighter& fighter) { return *fighter.face.power; });

    // Joins after the sorting, so it stands last however strong it is. A bonus of 0 brings no
    // card.
    if (const std::int64_t bonus = attacks ? result.attackBonusPower : result.defenceBonusPower; bonus > 0)
        row.push_back({attacks ? attackBonusId : defenceBonusId, tribeBonusCard(bonus)});
    return row;
}

ReplayScript ReplayScript::write(const Operation& result, Row attackers, Row defenders, bool singleAttacker)
{
    // Must come before the moves below: the writer reads the rows by reference.
    auto beats = Writer(result, attackers, defenders).write(singleAttacker);
    return {std::move(attackers), std::move(defenders), std::move(beats)};
}
