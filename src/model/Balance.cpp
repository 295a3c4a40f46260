#include "model/Balance.h"

#include "core/Network.h"

bool Balance::readFrom(const Json& told)
{
    const auto amount = told.asInteger();
    const ReplyStamp& reply = network.currentReply();
    if (amount && !reply.isOlderThan(toldBy_)) {
        amount_ = *amount;
        // The hub pushes amounts too. They leave the replies in their order.
        if (reply.request != 0)
            toldBy_ = reply;
    }
    return amount.has_value();
}

Balance& Balance::operator+=(std::int64_t change)
{
    if (!network.currentReply().isOlderThan(toldBy_))
        amount_ += change;
    return *this;
}
