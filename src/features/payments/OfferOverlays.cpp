/*
 * Builds three form overlays: two offers, which share the layout of addOffer, and an agreement in
 * two pages. The membership offer starts a purchase whose callbacks may arrive after the overlay
 * is gone, so they check its life before they touch it. The storefront offer opens a web page and
 * closes. The agreement hands the player's decision to the callbacks that came with its scene
 * parameters.
 */
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/payments/PaymentScenes.h"
#include "features/payments/PurchaseComponent.h"
#include "features/payments/Subscription.h"
#include "scene/Image.h"
#include "scene/ScrollView.h"
#include "scene/Text.h"
#include "ui/FormOverlay.h"

// The offers of the special membership and of the Sibche storefront, and the membership's agreement.
namespace {

constexpr char membershipTitle[] = "Vas Subscription";
constexpr char storefrontPage[] = "https://get.grovanta.test/vitrin?at=grovanta";

// A picture beside the words of an offer, and what the overlay adds below them.
class OfferOverlay : public FormOverlay {
protected:
    // Title and words are keys for Language, while the picture is a plain file name. The form is
    // returned so that the overlay can add its own rows and buttons below.
    Form& addOffer(const char* title, const char* picture, const char* words)
    {
        constexpr Size pictureRoom{96, 72};
        constexpr double gap = 12;
        Form& form = addBox({.title = Language[title], .width = 340});
        Group& row = form.addRow(pictureRoom.height);
        const Rect room = Rect::around({}, {form.rowWidth(), pictureRoom.height});
        // The picture's centre lies 48 inside the leading edge, on the right in a right-to-left
        // language. The words start from the opposite edge, so the two change sides together.
        row.add<Image>(Language.leadingEdge(room) + Point{Language.mirrorX(pictureRoom.width / 2), 0},
                       {.name = picture})
            .shrinkToFit(pictureRoom);
        // The words get what the picture and the gap leave: in a row 300 wide that is 300 - 96 -
        // 12 = 192.
        row.add<Text>(Language.trailingEdge(room), {.text = Language[words],
                                                    .size = 13,
                                                    .color = Palette::darkBlueColor,
                                                    .width = room.width - pictureRoom.width - gap,
                                                    .align = Language.languageAlignment(),
                                                    .maxHeight = room.height,
                                                    .anchor = Language.trailingAnchor()});
        return form;
    }
};

class VasSubscriptionOverlayClass final : public OfferOverlay {
    void create(const SceneParams&) override
    {
        addOffer("جعبه شانس", Language.lang == "fa" ? "Splash/Grovanta-F.png" : "General/GrovantaLogo.png",
                 "با عضویت ویژه، میتونی هر روز جعبه شانس رو باز کنی و جایزه ببری.")
            .addButton({.label = Language["عضویت ویژه"], .onRelease = [this] { subscribe(); }, .id = "subscribe"});
    }

    void subscribe()
    {
        // Captures nothing of the overlay, so it can run after that has been closed.
        const Action congratulate = [] { showSimpleDialog(membershipTitle, "Vas Subscribed Successfully"); };
        const auto end = [congratulate, closeOverlay = closer(), watch = life.watch()] {
            // If the overlay is still there it is just closed; the dialog from here is for when it
            // has already gone.
            watch.isAlive() ? closeOverlay() : congratulate();
        };
        // `this` may be used only while the watch says that the overlay is alive. Otherwise the
        // failure goes to a dialog that doesn't need it.
        const auto fail = [this, watch = life.watch()](const Failure& failure) {
            watch.isAlive() ? failedToBuyItem(failure) : showPurchaseFailure(membershipTitle)(failure);
        };
        // std::bind drops whatever arguments the purchase passes along, so congratulate can stand
        // in for a callback that takes some.
        SKComponent.buy(
            membership(),
            {.didPurchaseItemWithId = std::bind(congratulate), .subscriptionCallback = end, .failedToBuyItem = fail});
    }

    // A subscription that was left or refused may be tried again.
    void failedToBuyItem(const Failure& failure)
    {
        // An answered failure with a code is told on the form, which stays open, provided that
        // subscriptions are still sold. Other failures with a text get a dialog. One without a
        // text closes the overlay if subscriptions are no longer sold, and else changes nothing.
        if (failure.code && !failure.isUnanswered && SKComponent.sellsSubscriptions())
            complain(membershipTitle, failure.text);
        else if (!failure.text.empty())
            showPurchaseFailure(membershipTitle)(failure);
        else if (!SKComponent.sellsSubscriptions())
            close();
    }
};

class VitrinPromotionOverlayClass final : public OfferOverlay {
    void create(const SceneParams&) override
    {
        Form& form =
            addOffer("نصب ویترین سیبچه", "General/vitrin.png", "برای خرید ریالی، باید ویترین سیبچه را نصب کنید.");
        addDescription(form);
        const auto install = [this] {
            phone.openURL(storefrontPage);
            close();
        };
        form.addButton({.label = Language["نصب"], .onRelease = install, .id = "install"});
    }

    static void addDescription(Form& form)
    {
        // Used on both sides and at the end of the scrolled text, so that it keeps off the frame.
        constexpr double margin = 8;
        const Size size{form.rowWidth(), 92};
        Group& row = form.addRow(size.height);
        row.add<Shape>({}, {.size = size, .radius = 6, .stroke = Theme::overlayStrokeContentBG, .strokeWidth = 1.5});
        // Smaller than the frame by 4 each way, so the scrolled text doesn't run over the stroke.
        auto& scroller = row.add<ScrollView>(
            {}, {.size = {size.width - 4, size.height - 4}, .endMargin = margin, .hasScrollBar = true, .id = "about"});
        // No height is set, so a long text goes on below the visible part and is scrolled. In a
        // row 300 wide it is 276 wide and runs from 8 to 284, which leaves 12 of the scroller's
        // 296 free at the right.
        scroller.content.add<Text>({margin, margin / 2}, {.text = Language["Vitrin Description"],
                                                          .size = 11,
                                                          .color = Palette::darkBlueColor,
                                                          .width = size.width - 3 * margin,
                                                          .align = Language.languageAlignment(),
                                                          .anchor = Anchor::topLeft});
        scroller.fadeAtEnds();
    }
};

// Two pages, and no way out but by a decision on the second.
class CharkhoneAgreementOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        const auto callbacks = params.as<CharkhoneAgreementParams>();
        // Without a close button the player has to go through the second page, where both buttons
        // close the overlay.
        form_ = addBox({.title = Language["Charkhone Agreement Overlay Title"], .width = 320, .isClosable = false});
        text_ = form_->addText(Language["Charkhone Agreement Desc1"], "agreement");
        next_ =
            form_->addButton({.label = Language["Charkhone Next Button Label"], .onRelease = [this] { turnPage(); }});
        // The decisions are made along with the first page and hidden, so turning the page merely
        // switches what is visible.
        decisions_ = form_->addButtons({decision("Charkhone Agreement Button Label", callbacks.confirmationCallback),
                                        decision("Charkhone Subs Button Label", callbacks.subscriptionCallback)});
        for (const auto& button : decisions_)
            button->isVisible = false;
    }

    Form::Button decision(const char* label, const Action& callback)
    {
        // The callback is captured by value, because the parameters read in create are gone by the
        // time of the press. If it isn't set, the button just closes the overlay.
        return {Language[label], [this, callback] {
                    close();
                    callIfSet(callback);
                }};
    }

    // Goes one way only: the button that leads here is hidden, and nothing brings the first text
    // back.
    void turnPage()
    {
        text_->setText(Language["Charkhone Agreement Desc2"]);
        next_->isVisible = false;
        for (const auto& button : decisions_)
            button->isVisible = true;
        // Has to come last, since the new text and the changed set of visible buttons both alter
        // what the form must fit.
        form_->layOut();
    }

    // Set in create and used again by turnPage, which can't run earlier because its button is made
    // there too.
    Ref<Form> form_;
    Ref<Text> text_;
    Ref<ZNButtonView> next_;
    std::vector<Ref<ZNButtonView>> decisions_;
};

} // namespace

std::unique_ptr<Scene> makeVasSubscriptionOverlay()
{
    return std::make_unique<VasSubscriptionOverlayClass>();
}

std::unique_ptr<Scene> makeVitrinPromotionOverlay()
{
    return std::make_unique<VitrinPromotionOverlayClass>();
}

std::unique_ptr<Scene> makeCharkhoneAgreementOverlay()
{
    return std::make_unique<CharkhoneAgreementOverlayClass>();
}
