#pragma once

#include "base/Global.h"
#include "base/Json.h"
#include "ui/ActivityIndicatorView.h"

// Links the player to a Google account, undoes that, and finds a player again by it. The phone does the signing in.
class GoogleLink {
public:
    // Whether a player who has lost his village can come back by Google. Apple's own store has no such way abroad.
    static bool canRestore();
    // Without `isRestore` it links, or on an Apple device unlinks a player who is linked. If it fails, the overlay of
    // that path opens after the dialog.
    void startConnection(bool isRestore, const std::string& overlayOnError);
    // The same for a button: an Android phone is first asked for leave to see its accounts.
    void askAndConnect(bool isRestore, const std::string& overlayOnError);

private:
    enum class Wish { link, unlink, restore };

    void takeInformation(Wish wish, const Json& information);
    void tellServer(bool isLinked);
    void fail(const std::string& reason);

    // Of the latest call.
    Life flow_;
    std::string overlayOnError_;
    ActivityIndicatorView::Hold busy_;
};

inline GoogleLink& GoogleConnection = globalPlace<GoogleLink>.object;
