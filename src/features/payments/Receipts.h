#pragma once

#include "features/payments/Payment.h"
#include "scene/Timers.h"

#include <set>

// Takes receipts to the game server, gives the player what it grants, and then completes the purchase with its store.
// A receipt stays in the file until all that is done.
class Receipts {
public:
    explicit Receipts(PaymentFile& file);

    // Writes the paid payment down and sends it behind the busy indicator. If its player isn't loaded, it waits for
    // him.
    void sendReceipt(Payment payment);
    // After a load: sends those of its player that have had no answer, and goes on trying after ever longer pauses.
    // He is told how each of them ends.
    void resend();
    bool isSending() const { return !underWay_.empty(); }

private:
    struct Attempt;

    std::optional<Payment> due(const Payment& payment) const;
    void sendAll(bool followsLoad);
    void tryAgainLater();
    void send(const Attempt& attempt);
    void accept(const Attempt& attempt, const Json& data);
    void refuse(const Attempt& attempt, const Failure& failure);
    void tellOfSuccess(const Payment& payment, const Grants& grants);
    void tellOfFailure(const Payment& payment, const Failure& failure);
    void whenFree(const Life& owner, Action tell);
    void complete(const Payment& payment, Action next);
    void forget(const Payment& payment);

    PaymentFile& file_;
    Life life_;
    // For what the next load makes needless.
    Life sinceLoad_{life_};
    // The ids of those that are with the server or the store.
    std::set<int> underWay_;
    // Those that have got no answer because of a load. It may have come before the server has given the goods.
    std::set<int> lostWhileLoading_;
    // Those that have come in this run, until an answer to them is lost. If the server has delivered one of these
    // before, it is an old link that was followed again, and nothing has arrived.
    std::set<int> fresh_;
    Timer nextTry_;
    double pause_;
    // What follows each consumption. The store doesn't say which one it has answered, and it may miss one out, so any
    // answer ends them all.
    std::vector<Action> afterConsumption_;
};
