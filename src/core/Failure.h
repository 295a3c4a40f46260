#pragma once

#include <functional>
#include <optional>
#include <string>

// Why something that the player asked for did not happen.
struct Failure {
    // What the player has to be told of in another way.
    enum class Cause { other, unreadableReply, noStoreApplication };

    // A text key, or what the server said; `Language.textOrKey(text)` is fit to show in both cases.
    std::string text{};
    // The server's error code, where it gave one.
    std::optional<int> code{};
    // Nothing came back that could be read as a reply.
    bool isUnanswered = false;
    // It is unanswered because it didn't go out, so the server has done nothing.
    bool hasNeverLeft = false;
    Cause cause = Cause::other;

    // The server may have done it all the same.
    bool mayHaveBeenDone() const { return isUnanswered && !hasNeverLeft; }
};

// A reply that reports success, but lacks what its reader needs.
inline Failure incompleteReply()
{
    return {"Response did not contain required fields"};
}

using FailureCallback = std::function<void(const Failure&)>;
