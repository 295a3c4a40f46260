#pragma once

#include "scene/Transitions.h"
#include "ui/ZNNumberLabelView.h"

// The green pill of the top bars that shows the player's gold or nectar. A tap on its icons switches between the two,
// a tap on the amount opens the shop.
class ZNCurrencyHUDView : public BaseView {
public:
    enum class Currency { gold, nectar };

    struct Options {
        std::int64_t goldValue = 0;
        // Without it there is gold alone.
        std::optional<std::int64_t> nectarValue{};
        std::string mainCurrencyImageFile = Theme::goldIconImage;
        std::string secondCurrencyImageFile = Theme::nectarIconImage;
        Size iconSize{25, 24};
        std::string id = "currency";
    };

    explicit ZNCurrencyHUDView(const Options& options);

    Ref<ZNNumberLabelView> currencyLabel;

    // The pill's. The small icon and a floating difference don't count.
    Rect localBounds() const override { return pill_; }

    Currency currentCurrency() const { return currentCurrency_; }
    std::int64_t amount(Currency currency) const { return (currency == Currency::gold ? gold_ : nectar_).value; }
    void changeCurrencyTo(Currency currency, Pace pace = Pace::Animated);
    // Switches to that currency, whether or not its value is new. Says whether it was the value already.
    bool setCurrency(Currency currency, std::int64_t value, Pace pace = Pace::Animated);

private:
    struct Purse {
        std::int64_t value = 0;
        Ref<Image> icon{};
    };

    Purse& purse(Currency currency) { return currency == Currency::gold ? gold_ : nectar_; }
    Currency otherCurrency() const { return currentCurrency_ == Currency::gold ? Currency::nectar : Currency::gold; }
    void placeCurrencies(Image& incoming, Image& outgoing);
    void animateCurrencies(Image& incoming, Image& outgoing);
    void openShop() const;

    Rect pill_;
    double largeIconX_;
    double smallIconX_;
    Purse gold_;
    Purse nectar_;
    Currency currentCurrency_ = Currency::gold;
    Ref<DifferenceLabel> difference_;
    Transition incomingMove_;
    Life swap_{life};
};
