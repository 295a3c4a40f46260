#pragma once

#include "server/Lineup.h"

// What every fight does to those who take part.
namespace standin {

// Seconds until that card may fight, or 0. A client's clock may be a little ahead of ours.
Seconds restBeforeFight(const Call& call, const Account& account, const OwnedCard& card);
// The player with only those of his cards that may fight at once.
Account rested(const Call& call, const Account& account);
// The best that he could send now. While all his fruits rest, the best that he has.
Lineup readyAttack(const Call& call, const Account& account);
// The hero's wisdom shortens a rest. Gives the seconds that this saves.
Seconds shortenRest(const Call& call, const Account& account, OwnedCard& card, const HeroAttributes& hero);

// What a fight has brought a player.
struct Gain {
    // With the hero's blessing, and what that has added.
    std::int64_t gold = 0;
    std::int64_t goldBenefit = 0;
    std::int64_t xp = 0;
    std::int64_t nectar = 0;
    int potion = 0;
    // For reaching a new level.
    std::optional<OwnedCard> gift{};
};

// Pays the reward to him, and his tribe's share to the tribe. The account isn't saved.
Gain pay(Call& call, Account& account, Fights::Reward reward, const HeroAttributes& hero = {});

// The attacker's side of a battle or a quest: the deck that a request names, and what the fight does to its owner.
class Attack {
public:
    Attack(Call& call, Account& account) : call_(call), account_(account) {}

    // Takes the deck from the request, if the player may send it.
    [[nodiscard]] std::optional<Refusal> muster();
    std::int64_t power() const { return lineup_.power(); }
    // Spends the potion, sends the cards to rest, pays the reward and any medal, and moves `q` on. Gives the reply's
    // data.
    Json settle(bool isWon, const Fights::Reward& reward);

private:
    std::optional<Refusal> checkCards(const std::vector<int>& ids) const;
    void rest(Json& reply);
    void takeReward(const Fights::Reward& reward, Json& reply);

    Call& call_;
    Account& account_;
    Lineup lineup_;
};

} // namespace standin
