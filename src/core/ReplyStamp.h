#pragma once

#include "base/Seconds.h"

#include <utility>

// When the server wrote a reply, as far as can be told. Replies can overtake each other.
struct ReplyStamp {
    // Requests are numbered as they go out: the one that this answers, and the last one that was out when it came.
    int request = 0;
    int lastRequest = 0;
    // 0 if the server didn't say.
    Seconds date = 0;

    // A reply to what was asked after the other had come is newer, whatever the dates say. With the same date the
    // server counts as having answered in the order in which it was asked.
    bool isOlderThan(const ReplyStamp& other) const
    {
        return request != 0 && request <= other.lastRequest &&
               std::pair(date, request) < std::pair(other.date, other.request);
    }
};
