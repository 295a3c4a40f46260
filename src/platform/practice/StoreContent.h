#pragma once

#include "platform/practice/Content.h"

// What the stand-in server tells the practice phone's store.
namespace StoreContent {

// With "product" and "store" it gives an `Order`.
inline constexpr char orderPath[] = "practicestore/order";
// With "products", parted by commas, it gives the price texts of those that are on sale, by their ids.
inline constexpr char pricesPath[] = "practicestore/prices";

// A page in a pop-up asks to be closed by a link that begins so.
inline constexpr char closeAddress[] = "popup:close";

inline const Bilingual notice{"Practice store: no real money is taken", "فروشگاه تمرینی: پول واقعی گرفته نمی\u200Cشود"};
inline const Bilingual pay{"Pay", "پرداخت"};
inline const Bilingual cancel{"Cancel", "لغو"};
inline const Bilingual fail{"Fail", "ناموفق"};

struct Order {
    Bilingual title{};
    // The price and the notice.
    Bilingual text{};
    // The game gets it only if the player pays.
    std::string receipt{};

    void fields(auto& f)
    {
        f("title", title);
        f("text", text);
        f("receipt", receipt);
    }
};

} // namespace StoreContent
