#pragma once

#include "core/Build.h"

// Purchases for real money.
class PurchaseComponent {
public:
    // Through which they are made: the build's store, unless the server sends the player to the web gateway.
    std::string storeType = Build::_storeType;
};

inline PurchaseComponent& SKComponent = globalPlace<PurchaseComponent>.object;
