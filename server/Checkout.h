#pragma once

#include "server/Products.h"

namespace standin {

// Where the three buttons of a payment page lead.
struct Exits {
    std::string paid;
    std::string cancelled;
    std::string failed;
};

// A web page that sells the product at that store's price.
Page paymentPage(const Product& product, const std::string& storeId, const Exits& exits);

} // namespace standin
