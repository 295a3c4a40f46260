#pragma once

#include "model/UserCard.h"

// The shop's special offers, as the player load brings them. All times are the server's.

// The product in the store that pays for an offer.
struct GoldPackInfo {
    int id = 0;
    std::string productUID{};
    // By `Constants.StoreID`.
    std::map<std::string, double> price{};

    void fields(auto& f)
    {
        f("id", id);
        f("product_uid", productUID);
        f("price", price);
    }
};

// The cards of an offer.
struct CardsInfo {
    enum class Type { Listed = 1, Pack };

    Type type{};
    int cardPackId = 0;
    UserCards cards{};

    void fields(auto& f)
    {
        f("type", type);
        f("card_pack_type", cardPackId);
        Json records;
        f("cards", records);
        if (f.isReading() && type == Type::Listed)
            cards = readUserCards(records);
    }
};

// What a bundle and a step of the ladder have in common.
struct Offer {
    int packageType = 0;
    std::optional<GoldPackInfo> goldPackInfo{};
    std::int64_t goldAmount = 0;
    std::int64_t nectarAmount = 0;
    // The shop item of a boost, or 0.
    int boostPackType = 0;
    std::optional<CardsInfo> cardsInfo{};
    // A fraction.
    double discountRatio = 0;

    void fields(auto& f)
    {
        f("package_type", packageType);
        f("gold_pack_info", goldPackInfo);
        f("gold_amount", goldAmount);
        f("nectar_amount", nectarAmount);
        f("boost_pack_type", boostPackType);
        f("card_info", cardsInfo);
        f("discount_ratio", discountRatio);
    }
};

struct Bundle : Offer {
    struct AvatarGift {
        int avatarSetId = 0;

        void fields(auto& f) { f("avatar_set_id", avatarSetId); }
    };

    int id = 0;
    std::string extraDescription{};
    bool potionGift = false;
    Seconds endTime = 0;
    int rewardsCount = 0;
    std::optional<AvatarGift> avatar{};
    // It may be the one that the home screen offers.
    bool showOnHome = false;

    void fields(auto& f)
    {
        Offer::fields(f);
        f("id", id);
        f("description", extraDescription);
        f("fill_potion", potionGift);
        f("end_date", endTime);
        f("rewards_count", rewardsCount);
        f("avatar", avatar);
        f("show_on_home", showOnHome);
    }
};

struct LadderStep : Offer {
    enum class PurchaseType { Free, Paid };

    PurchaseType purchaseType{};
    std::string description{};
    bool fillPotion = false;

    void fields(auto& f)
    {
        Offer::fields(f);
        f("purchase_type", purchaseType);
        f("description", description);
        f("fill_potion", fillPotion);
    }
};

// Offers that open one after the other.
struct Ladder {
    Seconds startTime = 0;
    Seconds finishTime = 0;
    int minLevel = 0;
    int maxLevel = 0;
    // How many have been taken.
    int step = 0;
    std::vector<LadderStep> data{};

    void fields(auto& f)
    {
        f("start_time", startTime);
        f("finish_time", finishTime);
        f("min_level", minLevel);
        f("max_level", maxLevel);
        f("step", step);
        f("data", data);
    }
};

struct Sale {
    Seconds startTime = 0;
    Seconds endTime = 0;
    // For the shop's badge.
    int percent = 0;

    // The server writes each sale as a list of these three numbers.
    static std::vector<Sale> readAll(const Json& rows)
    {
        std::vector<Sale> sales;
        for (const Json& row : rows.items())
            sales.push_back({row[0].int64(), row[1].int64(), row[2].integer()});
        return sales;
    }
};
