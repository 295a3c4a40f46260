#pragma once

#include "server/Lineup.h"

namespace standin {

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
    void pay(Fights::Reward reward, Json& reply);

    Call& call_;
    Account& account_;
    Lineup lineup_;
};

} // namespace standin
