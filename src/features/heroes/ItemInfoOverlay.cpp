/*
 * Shows one hero item with its picture, description and bonuses, and below them a button or a
 * remark, depending on the item's state. A purchase goes from `askToBuy` through a dialog to
 * `buyItem`. That is a free function and works on copies, because the dialogs replace the overlay;
 * `reopener` then shows it again from the same parameters. The page learns of a purchase or a use
 * through the callbacks in those parameters. If the tutorial is waiting for the purchase, its
 * `finishLesson_` is handed along the same way.
 */
#include "features/heroes/ItemInfoOverlay.h"

#include "core/Checks.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "features/cards/AttributeRow.h"
#include "features/heroes/ItemView.h"
#include "features/navigation/CurrencyCheck.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Card.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/EffectsManager.h"
#include "ui/Panel.h"
#include "ui/ParentStandardBaseOverlayClass.h"
#include "ui/ShopParams.h"
#include "ui/ZNMultilineButtonView.h"

namespace {

constexpr Size panelSize{320, 200};
constexpr Size buttonSize{100, 30};
constexpr double bottomHeight = 38;
constexpr double pictureSide = 100;
constexpr double bonusHeight = 28;

// The dialogs of a purchase take the overlay's place. This brings it back, unless the player has been called away.
Action reopener(ItemInfoParams params)
{
    // The overlay that comes back must not start pointing at the button again.
    params.isLesson = false;
    // The path is noted when the action is made and compared when it runs, which may be after the
    // server's answer.
    return [params, screen = scenes.currentPath()] {
        if (scenes.currentPath() == screen)
            scenes.showOverlay(params);
    };
}

// `finishLesson` is the tutorial's, if its step has led here.
void buyItem(const ItemInfoParams& params, const Action& finishLesson)
{
    const Action reopen = reopener(params);
    const auto didBuy = [params, reopen, finishLesson, busy = activityIndicator.hold(Language["Buy Item"])] {
        settings.saveSetting(Setting::sawTutorialOfHeroScene, true);
        // The page is brought up to date before the overlay covers it again.
        callIfSet(params.didBuyItemCallback);
        reopen();
        // Comes last, because the tutorial's next step may need the overlay: "pointAtUseItem" is
        // offered by the one that has just been reopened.
        callIfSet(finishLesson);
    };
    const auto tell = [reopen, finishLesson](const Failure& failure) {
        // On a bad line the lesson only begins again.
        const auto goOn = [reopen, finishLesson, isRefused = !failure.isUnanswered] {
            // The overlay returns after any failure, now with the item still for sale. Only a
            // refusal also ends the tutorial's sequence, and only if that was waiting for the
            // purchase.
            reopen();
            if (finishLesson && isRefused)
                TutorialManager2.passOverSequence();
        };
        showSimpleDialog({.title = "Failed to buy", .text = failure.text, .action = goOn});
    };
    // If the answer is lost, the item may be his, and a second try would be refused.
    ItemModel::buyHeroItem(params.itemId, didBuy, offerReloadOr("Buy Item", tell));
}

// A hero item with its bonuses, and the one thing that the player can do with it. The page around it stays in reach.
class ItemInfoOverlayClass final : public ParentStandardBaseOverlayClass {
    void create(const SceneParams& params) override
    {
        ParentStandardBaseOverlayClass::create(params);
        mask->isVisible = false;
        params_ = params.as<ItemInfoParams>();
        const ItemModel* item = findRow(mainPlayer.heroItems, params_.itemId);
        // An unknown item closes the overlay before anything is built on it or offered to the
        // tutorial.
        if (!checkValidityAssert(item, "An item needs to be provided in the params field.", "ItemInfoOverlay"))
            return scenes.hideOverlay();

        const auto& panel = contentGroup->add<Panel>({}, {.size = panelSize, .title = item->name});
        Rect body = panel.body();
        contentGroup->add<ZNButtonView>(panel.corner(-1), {.imageName = "BattleItems/close.png",
                                                           .size = Panel::cornerButtonSize,
                                                           .onRelease = closer(),
                                                           .id = "close"});
        // Splits the panel: the lowest 38 go to the button or remark, which gets 34 of them, below
        // a gap of 4.
        body.height -= bottomHeight;
        addDetails(*item, body);
        addBottom(*item, Rect{body.left(), body.bottom() + 4, body.width, bottomHeight - 4});

        tutorialHosts.host(*this);
        tutorialHosts.offer(*this, "pointAtBuyItem",
                            [this](const TutorialStep&, Action done) { lightBuyButton(std::move(done)); });
        tutorialHosts.offer(*this, "pointAtUseItem", [this](const TutorialStep&, Action done) {
            // A worn item has no button, and one that wasn't bought can't be used. The step then
            // counts as done at once, so the tutorial doesn't wait for a tap that can't come.
            if (!isOwned() || !button_)
                return done();
            // What has been reached is kept before `done` lets the tutorial go on.
            spotlight.shineOn(*button_, [done = std::move(done)] {
                TutorialManager2.keepWhatIsDone();
                done();
            });
        });
        // After the tutorial's step, which has a finger of its own.
        didShow.connect(life, [this] {
            // `button_` is empty for a locked or worn item, and `pointAtBuyItem` uses it without
            // asking.
            if (params_.isLesson && button_ && !spotlight.isShowing())
                pointAtBuyItem();
        });
    }

    void addDetails(const ItemModel& item, const Rect& box)
    {
        contentGroup->add<Shape>(box.centre(), {.size = box.size(),
                                                .radius = 8,
                                                .fill = Theme::overlayContentBG,
                                                .stroke = Theme::overlayStrokeContentBG,
                                                .strokeWidth = 2});
        contentGroup->add<ItemView>({Language.mirrorX(box.left() + pictureSide / 2), box.centre().y},
                                    {.itemId = item.id, .side = pictureSide});

        const Rect room = box.grown(-8);
        const double width = box.width - pictureSide - 10;
        // Lines the texts up with the inner edge, 8 from the box's side. Their column is 110
        // narrower than the box, so it begins 102 from the other side, just clear of the picture's
        // 100.
        const double x = Language.mirrorX(room.right() - width / 2);
        // The text lies 14 above the middle and is at most 28 lower than the room, so it ends
        // where the row of bonuses begins.
        contentGroup->add<Text>({x, room.centre().y - bonusHeight / 2}, {.text = item.description,
                                                                         .size = Theme::overlayFontContentSize,
                                                                         .color = Palette::darkBlueColor,
                                                                         .width = width,
                                                                         .align = Language.languageAlignment(),
                                                                         .maxHeight = room.height - bonusHeight,
                                                                         .id = "description"});
        contentGroup->add<AttributeRow>(
            {x, room.bottom() - bonusHeight / 2},
            {.gains = HeroAttributes{double(item.powerAmount), double(item.wisdomAmount), double(item.blessingAmount)},
             .plus = "+ ",
             .size = {width, bonusHeight},
             .fontSize = 14,
             .gainColor = Palette::darkBlueColor});
    }

    void addBottom(const ItemModel& item, const Rect& room)
    {
        // Only the first three states are asked for. All others, such as an item just bought, get
        // the button for using it.
        const ItemState state = stateOf(item);
        if (state == ItemState::locked) {
            addLock(item, room);
        } else if (state == ItemState::worn) {
            // Being worn implies an assigned hero, so the id is read without a check. His base
            // card may still be unknown, and the remark then has an empty name.
            const BaseCard* hero = Card.baseCardWithId(*item.assignedHeroID);
            addRemark(Language.localizedString("This item equipped by", {{"name", hero ? hero->name : ""}}),
                      Palette::darkBlueColor, room);
        } else if (state == ItemState::forSale) {
            // Copies the price, so that the button doesn't depend on the item's row later.
            const auto ask = [this, cost = item.cost] { askToBuy(cost); };
            button_ = contentGroup->add<ZNMultilineButtonView>(
                room.centre(), {.button = {.size = buttonSize, .fontSize = 13, .onRelease = ask, .id = "buyItem"},
                                .subText = item.cost,
                                .subImage = Theme::nectarIconImage});
        } else {
            button_ = contentGroup->add<ZNButtonView>(
                room.centre(),
                {.size = buttonSize, .label = Language["Use Item"], .onRelease = [this] { use(); }, .id = "useItem"});
        }
    }

    void addLock(const ItemModel& item, const Rect& room)
    {
        constexpr double side = 14;
        const std::string text = Language.localizedString("You need at least one hero with level greater than or equal",
                                                          {{"level", item.unlock_level}});
        Text& remark = addRemark(text, Palette::sharpRedColor, room);
        // Makes room for the lock so that both are centred together. It needs 14 and a gap of 4,
        // so the text moves by half of that, 9. A text 100 wide then reaches from -41 to 59, the
        // lock from -59 to -45.
        remark.x += Language.mirrorX(side / 2 + 2);
        contentGroup->add<Image>(Language.leadingEdge(remark.bounds()) - Point{Language.mirrorX(side / 2 + 4), 0},
                                 {.name = "Quest/lock.png", .size = {side, side}});
    }

    Text& addRemark(const std::string& text, Color color, const Rect& room)
    {
        // The 24 that are kept free also cover the 18 that `addLock` needs for its picture and
        // gap.
        return contentGroup->add<Text>(room.centre(),
                                       {.text = text, .color = color, .maxWidth = room.width - 24, .id = "remark"});
    }

    // Looks the item up each time, as a purchase may have changed it since the overlay was built.
    bool isOwned() const
    {
        const ItemModel* item = findRow(mainPlayer.heroItems, params_.itemId);
        return item && item->isOwned();
    }

    void use()
    {
        callIfSet(params_.useItemCallback);
        hideWithAnimation();
    }

    void askToBuy(int cost)
    {
        if (!checkPlayerCurrency(cost, true))
            return;
        const Action reopen = reopener(params_);
        // The dialog takes the place of this overlay, so its actions hold copies and don't refer
        // to `this`. `finishLesson_` is moved into the purchase, and is empty if the tutorial
        // hasn't led here. Cancelling and going back both return to the overlay.
        showSimpleDialog(
            {.title = "Buy Item",
             .text = Language.localizedString("Are you sure want this item?", {{"nectarPrice", Language.amount(cost)}}),
             .action = [params = params_, finish = std::exchange(finishLesson_, {})] { buyItem(params, finish); },
             .buttonText2 = "Cancel",
             .action2 = reopen,
             .onBack = reopen,
             .isTutorial = disableSecondButton_});
    }

    void pointAtBuyItem()
    {
        EffectsManager.pointAtObjectInView(*button_, *contentGroup);
        prepareLesson();
    }

    void prepareLesson()
    {
        // Is passed on to the dialog of `askToBuy`, so that the lesson can't be left by its second
        // button.
        disableSecondButton_ = true;
        scenes.removeScene(ShopParams::scenePath);
    }

    // The tutorial's step. Without a purchase, now or in a lesson that was broken off, the rest makes no sense.
    void lightBuyButton(Action done)
    {
        // Asked before whether the item can be bought: one that the player owns already completes
        // the step, and must not end the sequence.
        if (isOwned())
            return done();
        if (!canBuyItem(params_.itemId))
            return TutorialManager2.passOverSequence();
        prepareLesson();
        // The step isn't over with the tap on the button. `done` is kept until the purchase has
        // succeeded.
        finishLesson_ = std::move(done);
        // Hence the spotlight's own action does nothing.
        spotlight.shineOn(*button_, [] {});
    }

    ItemInfoParams params_;
    // Set only if the item can be bought or used. For a locked or worn one there is just a remark.
    Ref<ZNButtonView> button_;
    bool disableSecondButton_ = false;
    Action finishLesson_;
};

} // namespace

std::unique_ptr<Scene> makeItemInfoOverlay()
{
    return std::make_unique<ItemInfoOverlayClass>();
}
