#pragma once

#include "features/payments/Payment.h"

#include <deque>
#include <set>

// Takes receipts to the game server, gives the player what it grants, and then completes the purchase with its store.
// A receipt stays in the file until all that is done.
class Receipts {
public:
    explicit Receipts(PaymentFile& file);

    // Writes the paid payment down and sends it behind the busy indicator. If its player isn't loaded, it waits for
    // him.
    void sendReceipt(Payment payment);
    // Sends those of the loaded player that have had no answer. The player hears only of a refusal.
    void resend();
    bool isSending() const { return !underWay_.empty(); }

private:
    struct Attempt;

    bool canSend(const Payment& payment) const;
    void send(const Attempt& attempt);
    void accept(const Attempt& attempt, const Json& data);
    void refuse(const Attempt& attempt, const Failure& failure);
    void passOn(const Payment& refused);
    void tellOfFailure(const Payment& payment, const Failure& failure);
    void complete(const Payment& payment, Action next);
    void forget(const Payment& payment);

    PaymentFile& file_;
    Life life_;
    // Of the dialog that waits for its turn.
    Life telling_{life_};
    // The ids of those that are with the server or the store.
    std::set<int> underWay_;
    // What follows each consumption. The store answers in the order in which it was asked.
    std::deque<Action> afterConsumption_;
};
