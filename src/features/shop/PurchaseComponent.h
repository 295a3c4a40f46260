#pragma once

#include "core/Build.h"

// Purchases for real money.
class PurchaseComponent {
public:
    // Through which they are made: the build's store, unless the server sends the player to the web gateway.
    std::string storeType = Build::_storeType;
    // A payment is under way outside the game, which therefore must not reload when the player comes back.
    bool isPaying = false;
    // The last link through which the game was opened: a web payment returns by one. Whoever takes it clears it.
    std::string latestURL;
};

inline PurchaseComponent& SKComponent = globalPlace<PurchaseComponent>.object;
inline bool& notLoading = globalPlace<PurchaseComponent>.object.isPaying;
inline std::string& _LatestURLForSKComponent = globalPlace<PurchaseComponent>.object.latestURL;
