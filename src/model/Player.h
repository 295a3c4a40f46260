#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "model/PlayerState.h"

// The one who plays. There is one object for the whole run: `playerLoader` refills it, and empties it first when
// another account comes.
class Player : public PlayerState {
public:
    Player();

    // Forgets the account.
    void reset();
    bool isLoaded() const { return id != 0; }

    // Null if the player doesn't have it.
    UserCard* card(int cardId) { return findRow(cards, cardId); }
    Building* building(BuildingType type);
    // The newcomers' chat room doesn't count.
    bool isInTribe() const { return tribe && tribe->id > 0; }

    // A card that he has got, as the server names it. It gains by his power boost, its kind counts as seen, and a hero
    // joins the others.
    const UserCard& addCard(UserCard card);
    // He has it no longer, and nothing that he has makes use of it.
    void removeCard(int cardId);
    int numberOfCards() const { return int(cards.size()); }
    // Ready, and not at work.
    int numberOfAvailableCards() const;
    bool isSeenCardWithId(int baseId) const;
    bool haveCardWithId(int baseId) const;
    // Marks the cards that a list of records names by "id" as used by a building. Gives the ids that the player owns.
    std::vector<int> markCardsAsUsed(const Json& records);
    // Lets the cards of such a list rest, each from its "last_used_at".
    void restCards(const Json& records);

    // A fight has brought him there. Boosts may cost more now. Above the level for which the newcomers' room lends its
    // fort, that closes, and its workers are free.
    void reachLevel(int newLevel);
    // From the level that unlocks them, a player has a mine and a bank even before a load has reported them.
    void updatePlayerGoldBuilding();
    void updatePlayerBankBuilding();
    // Ends the server's stop of gold collections once its time is past.
    void updateGoldCollection();

    // Of the golden hour; 0 outside it.
    Seconds bonusRemainingTime() const;
    // The "check" of the requests that the server guards by its counter.
    std::string check() const;

    // He enters a tribe, leaves it for another, or is without one. The cards that worked for the old tribe begin to
    // rest.
    void changeTribe(std::optional<Tribe> newTribe, TribePosition position);
    // After each such change. Whoever keeps something that hangs on the tribe listens; a load renews all of that
    // anyway.
    Signal<> tribeChanged;
};

inline Player& mainPlayer = globalPlace<Player>.object;
