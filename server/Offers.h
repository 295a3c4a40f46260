#pragma once

#include "server/Products.h"

// The bundles and the ladder. Each player may take each offer once in a week of the shop.
namespace standin {

// One for each bundle and each paid step.
std::vector<Product> offerProducts();

// The load's "bundles" and "progress_bundle".
Json describeOffers(const Call& call, const Account& account);

} // namespace standin
