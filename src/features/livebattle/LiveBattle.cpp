/*
 * Keeps one battle as lists of participants, cards and abilities beside the end times of its
 * rounds, and works out the rest on request. The clock is set by start, renewed by callForHelp and
 * shifted by postpone; round reads it together with lastRound_, and the other questions about time
 * build on round. Since join, play and use recognise what they already hold, and power is summed
 * up from the lists each time, a card may come before or after the ability that raises it.
 */
#include "features/livebattle/LiveBattle.h"

#include "core/Tuning.h"
#include "rules/Amounts.h"

using LiveBattles::heroRound;
using LiveBattles::roundCount;

void LiveBattle::start(const Tuning& tuning, Seconds at)
{
    // A call for help may have come before the start, and then the later time counts: a start at
    // 100 with a call at 110 runs the rounds from 110. The time for asking help is still counted
    // from the start itself.
    roundEnds_ = LiveBattles::roundEnds(tuning, std::max(at, lastCall_));
    helpEnd = at + tuning.LIVE_BATTLE_HELP_TIMEOUT;
}

bool LiveBattle::callForHelp(const Tuning& tuning, int ownerId, Seconds at)
{
    // A repeated call must leave the clock alone, or the rounds would begin anew each time it is
    // told.
    if (!callers_.insert(ownerId).second)
        return false;
    lastCall_ = at;
    // Another's call has been on its way for a moment.
    const auto renewed = LiveBattles::roundEnds(tuning, at + (ownerId == playerId ? 1 : 3));
    // In round 3 the entries from index 2 on are replaced, while the ends of rounds 1 and 2 stay.
    for (int index = round(at).value_or(roundCount) - 1; index < roundCount; ++index)
        roundEnds_[index] = renewed[index];
    return true;
}

void LiveBattle::postpone(Seconds by)
{
    for (Seconds& end : roundEnds_)
        end += by;
    helpEnd += by;
}

// A card ends its round at once, and what was left of it goes to the next one. Only the last round runs to its end.
std::optional<int> LiveBattle::round(Seconds now) const
{
    // With ends at 10, 20, 30 and 40 and round 1 already played at time 5, the search begins at 2
    // and finds 5 < 20, so round 2 runs and has 15 seconds left. The last round is left to the
    // line below, which holds even if its card has been played.
    for (int round = lastRound_ + 1; round < roundCount; ++round)
        if (now < roundEnds_[round - 1])
            return round;
    return now < end() ? std::optional(roundCount) : std::nullopt;
}

Seconds LiveBattle::secondsLeft(Seconds now) const
{
    const auto present = round(now);
    return present ? roundEnds_[*present - 1] - now : 0;
}

bool LiveBattle::isMissed(int round, Seconds now) const
{
    // Once the clock has run out, the hero's round stands in for the present one. It lies beyond
    // the last ordinary round, so each of those without a card counts as missed.
    return round < this->round(now).value_or(heroRound) && !cardOf(playerId, round);
}

bool LiveBattle::join(const Participant& participant)
{
    const bool isNew = std::ranges::count(participants_, participant.id, &Participant::id) == 0;
    if (isNew)
        participants_.push_back(participant);
    return isNew;
}

bool LiveBattle::play(const PlayedCard& card)
{
    const auto known =
        std::ranges::find_if(cards_, [&card](const PlayedCard& played) { return played.card.id == card.card.id; });
    if (known != cards_.end()) {
        // The server's word can confirm a card that the player has just put down, but a later
        // unconfirmed copy can't undo that.
        known->isConfirmed |= card.isConfirmed;
        return false;
    }
    // The hero's round lies above roundCount and must not count here, or playing him would use up
    // all the ordinary rounds.
    if (card.playerId == playerId && card.round <= roundCount)
        lastRound_ = std::max(lastRound_, card.round);
    cards_.push_back(card);
    return true;
}

void LiveBattle::playMadeUp(int playerId, int teamId, int round, int baseId, std::int64_t power)
{
    // No player's card has such an id.
    const int cardId = -1000 - int(cards_.size());
    play({.card = {.id = cardId, .baseId = baseId, .userId = playerId, .power = power},
          .playerId = playerId,
          .teamId = teamId,
          .round = round,
          .isConfirmed = true});
}

bool LiveBattle::use(const Ability& ability)
{
    const bool isNew = std::ranges::none_of(abilities_, [&ability](const Ability& known) {
        return known.ownerId == ability.ownerId && known.type == ability.type;
    });
    if (isNew)
        abilities_.push_back(ability);
    return isNew;
}

std::optional<int> LiveBattle::nextRound(Seconds now) const
{
    const auto present = round(now);
    // Both a finished clock and a played last round lead beyond roundCount, which gives nothing.
    const int next = std::max(present.value_or(heroRound), lastRound_ + 1);
    return next <= roundCount ? std::optional(next) : std::nullopt;
}

void LiveBattle::takeBack(int cardId)
{
    // lastRound_ stays as it is, so nextRound doesn't offer the round of the refused card again.
    std::erase_if(cards_, [this, cardId](const PlayedCard& played) {
        return played.playerId == playerId && played.card.id == cardId && !played.isConfirmed;
    });
}

std::vector<LiveBattle::Participant> LiveBattle::helpers(bool isOwn) const
{
    std::vector<Participant> helpers;
    std::ranges::copy_if(participants_, std::back_inserter(helpers), [this, isOwn](const Participant& participant) {
        return participant.id != playerId && participant.id != mainEnemyId && isOwnSide(participant.teamId) == isOwn;
    });
    return helpers;
}

std::vector<LiveBattle::PlayedCard> LiveBattle::cardsOf(int participantId) const
{
    std::vector<PlayedCard> cards;
    std::ranges::copy_if(cards_, std::back_inserter(cards),
                         [participantId](const PlayedCard& played) { return played.playerId == participantId; });
    return cards;
}

const LiveBattle::PlayedCard* LiveBattle::cardOf(int participantId, int round) const
{
    const auto found = std::ranges::find_if(cards_, [participantId, round](const PlayedCard& played) {
        return played.playerId == participantId && played.round == round;
    });
    // The pointer leads into cards_, whose elements may move or go when play or takeBack changes
    // it.
    return found == cards_.end() ? nullptr : &*found;
}

bool LiveBattle::hasHero(int participantId) const
{
    return cardOf(participantId, heroRound) != nullptr;
}

std::int64_t LiveBattle::powerOf(const PlayedCard& played) const
{
    std::int64_t power = played.card.power;
    for (const Ability& ability : abilities_)
        if (const auto raise = ability.raisedCards.find(played.card.id); raise != ability.raisedCards.end())
            power += raise->second;
    return power;
}

// An ability counts as the server has summed it up, also while some of its cards haven't come yet.
std::int64_t LiveBattle::powerOfParticipant(int participantId) const
{
    std::int64_t power = 0;
    for (const PlayedCard& played : cards_)
        if (played.playerId == participantId)
            power += played.card.power;
    // The benefit is the whole sum, so raisedCards must not be added to it. Cards of 100 and 200
    // with a power ability of 30 make 330, all credited to the owner of the ability.
    for (const Ability& ability : abilities_)
        if (ability.ownerId == participantId && ability.type == AbilityType::Power)
            power += wholeAmount(ability.benefit);
    return power;
}

std::int64_t LiveBattle::powerOfSide(bool isOwn) const
{
    // Keyed by participant, so that somebody with several cards is summed up once. Owners of
    // abilities are added because an ability may be known before any card of theirs.
    std::map<int, int> teams;
    for (const PlayedCard& played : cards_)
        teams[played.playerId] = played.teamId;
    for (const Ability& ability : abilities_)
        teams[ability.ownerId] = ability.teamId;
    std::int64_t power = 0;
    for (const auto& [participantId, teamId] : teams)
        if (isOwnSide(teamId) == isOwn)
            power += powerOfParticipant(participantId);
    return power;
}
