#pragma once

#include "base/Fields.h"
#include "base/Signal.h"

struct PaymentPhoneParams {
    static constexpr char scenePath[] = "Scenes.PaymentGetPhoneNumberOverlay";

    // Gets the number, once the player has been told that the browser comes next.
    std::function<void(const std::string& number)> startWebPayment{};
    // In the field, in place of the last number that was accepted.
    std::optional<std::string> typed{};
};

struct CharkhoneAgreementParams {
    static constexpr char scenePath[] = "Scenes.CharkhoneAgreementOverlay";

    // The player only wants to buy, or wants the membership.
    Action confirmationCallback{};
    Action subscriptionCallback{};
};

struct VitrinPromotionParams {
    static constexpr char scenePath[] = "Scenes.VitrinPromotionOverlay";
};

// What the three Sibche overlays hand on to each other.
struct SibcheParams {
    // The product that is to be paid for. Without one, it is the smallest gold pack.
    std::string UID{};

    void fields(auto& f) { f("UID", UID); }
};

struct SibcheLoginParams : SibcheParams {
    static constexpr char scenePath[] = "Utils.SibcheLoginOverlay";
};

struct SibchePurchaseParams : SibcheParams {
    static constexpr char scenePath[] = "Utils.SibchePurchaseOverlay";
};

struct SibcheRegisterParams : SibcheParams {
    static constexpr char scenePath[] = "Utils.SibcheRegisterOverlay";
};
