#pragma once

#include "base/Seconds.h"

// When the server wrote a reply, as far as can be told. Replies can overtake each other.
struct ReplyStamp {
    // Requests are numbered as they go out: the one that this answers, and the last one that was out when it came.
    int request = 0;
    int lastRequest = 0;
    // 0 if the server didn't say.
    Seconds date = 0;

    // Only an earlier date tells. A reply to what was asked after the other had come is newer all the same, for a clock
    // may be put back.
    bool isOlderThan(const ReplyStamp& other) const
    {
        return date != 0 && date < other.date && request <= other.lastRequest;
    }
};
