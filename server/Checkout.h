#pragma once

#include "server/Products.h"

namespace standin {

// Where the three buttons of a payment page lead.
struct Exits {
    std::string paid;
    std::string cancelled;
    std::string failed;
};

// A web page that sells the product for toman.
Page paymentPage(const Product& product, const Exits& exits);

} // namespace standin
