#pragma once

#include "base/Json.h"
#include "base/Strings.h"
#include "core/ReplyStamp.h"

// How much the player has of something. The server decides it and tells it in many replies, and these can overtake each
// other: one that it wrote before the latest that is known here changes nothing.
class Balance {
public:
    Balance() = default;
    explicit Balance(std::int64_t amount) : amount_(amount) {}
    operator std::int64_t() const { return amount_; }
    // `bank ? bank->gold : 0` would be an int, and cut a fortune down.
    template <std::integral Narrow>
    requires(sizeof(Narrow) < sizeof(std::int64_t)) operator Narrow() const = delete;
    operator Json() const { return amount_; }

    // By this, `data["gold"].into(mainPlayer.gold)` obeys the rule.
    bool readFrom(const Json& told);

    Balance& operator=(std::int64_t amount)
    {
        amount_ = amount;
        return *this;
    }

    // For what costs or gives something but doesn't tell how much is left.
    Balance& operator+=(std::int64_t change);
    Balance& operator-=(std::int64_t change) { return *this += -change; }

private:
    std::int64_t amount_ = 0;
    ReplyStamp toldBy_;
};

inline std::string toText(const Balance& balance)
{
    return toText(std::int64_t(balance));
}
