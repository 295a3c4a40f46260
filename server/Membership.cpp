/*
 * Keeps membership as one row per player: the row's presence is the whole state, and cancelling
 * removes it. The chance box's time is worked out from that at each request.
 */
#include "server/Membership.h"

#include "features/payments/PaymentEndpoints.h"
#include "rules/Rewards.h"

namespace standin {

namespace {

struct Member {
    static constexpr Sql table = "members";
    static constexpr Sql indexes[] = {"player_id"};

    int id = 0;
    int playerId = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("player_id", playerId);
    }
};

Answer checkSubscription(Call& call)
{
    return {{"is_subscribed", isMember(call, call.playerId)}};
}

Answer cancelSubscription(Call& call)
{
    if (const auto member = call.database.findBy<Member>("player_id", call.playerId))
        call.database.remove(*member);
    return {};
}

} // namespace

bool isMember(const Call& call, int playerId)
{
    return call.database.findBy<Member>("player_id", playerId).has_value();
}

// Admitting a member again changes nothing. A second row would outlive cancelSubscription, which
// removes only one.
void admitMember(Call& call, int playerId)
{
    Member member{.playerId = playerId};
    if (!isMember(call, playerId))
        call.database.save(member);
}

Seconds nextChanceBox(const Call& call, const Account& account)
{
    // The stored time is the one for members, and others wait two more rests. Joining or
    // cancelling therefore shifts the opening at once, without a change to the account.
    return account.chanceBoxOpensAt + (isMember(call, account.id) ? 0 : 2 * Rewards::chanceBoxRest);
}

void addMembership(Routes& routes)
{
    routes.post(API_CheckSubscription, checkSubscription);
    routes.post(API_CancelSubscription, cancelSubscription);
}

} // namespace standin
