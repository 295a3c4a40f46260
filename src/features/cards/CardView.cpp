// What a card view does. How it is drawn is in CardViewLooks.cpp.
#include "features/cards/CardView.h"

#include "base/Strings.h"
#include "core/ClockEvents.h"
#include "core/ServerTime.h"
#include "features/cards/CardCooldownView.h"
#include "features/cards/CardLayout.h"
#include "features/cards/HeroView.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Exhibits.h"
#include "ui/Spotlight.h"

namespace {

constexpr int ringPeriod = 3000;
constexpr double ringMargin = 3;
constexpr int joltTime = 120;

CardViewSwitches& switches = globalPlace<CardViewSwitches>.object;

} // namespace

CardView::CardView(Options options)
    : BaseView(options.id.empty() ? concat("card", options.cardId) : options.id), options_(std::move(options))
{
    if (const UserCard* owned = mainPlayer.card(cardId()))
        options_.card = *owned;
    chooseLook();
    face_ = add<Group>();
    selectedView_ = add<Group>();
    draw();
    setTap(options_.tap);
    setSelected(options_.selected);
    if (options_.hasCooldownView)
        showCooldownView();
}

void CardView::setRemoveCooldownWithDelay(bool isOn)
{
    switches.removesCooldownWithDelay = isOn;
}

void CardView::refresh()
{
    if (const UserCard* owned = mainPlayer.card(cardId()))
        options_.card = *owned;
    draw();
    if (options_.hasCooldownView && !isShowingCooldown())
        showCooldownView();
    click();
}

void CardView::createCard(const CardFace& card, bool noStars, bool shortPower)
{
    options_.cardId = 0;
    options_.card = card;
    options_.noStars = noStars;
    options_.shortPower = shortPower;
    keepsSecrets_ = false;
    refresh();
}

void CardView::setCooldownTimeVisibility(bool isVisible)
{
    showsCooldownTime_ = isVisible;
    if (cooldown)
        cooldown->isVisible = isVisible;
}

// ---- Choosing.

void CardView::setTap(CardTap tap)
{
    options_.tap = tap;
    onTap = tap == CardTap::none ? Action() : [this] { handleTap(); };
}

void CardView::handleTap()
{
    const bool toggles = options_.tap == CardTap::toggle;
    if (!selectable_ || isDisabled() || (toggles && isShowingCooldown()))
        return;
    AudioManager.playEffect(Theme::buttonTouchSoundName);
    if (toggles)
        setSelected(!selected());
    callIfSet(toggles && !selected() ? options_.cardDeselected : options_.cardSelected, *this);
}

void CardView::setSelected(bool isSelected)
{
    options_.selected = isSelected;
    selectedView_->removeChildren();
    if (hasSelectionMark())
        addSelectionMark();
    updateShade();
}

void CardView::disable()
{
    if (isDisabled())
        return;
    deselected();
    selectable_ = false;
    addVeil();
}

void CardView::enable()
{
    if (!isDisabled())
        return;
    deselected();
    disableBG_.remove();
}

// ---- Resting.

bool CardView::isShowingCooldown() const
{
    return bool(cooldownGroup_);
}

void CardView::showCooldownView(bool isStatic)
{
    const UserCard* owned = mainPlayer.card(cardId());
    if (!owned || !owned->isUnavailable() || options_.size == CardSize::small)
        return click();

    removeCooldownView();
    const Rect box = place(layout_->picture);
    const bool isUnified = mainPlayer.unifiedGoldIcon && options_.size != CardSize::liveBattle;
    cooldownGroup_ =
        add<CardCooldownView>(box.centre(), {.side = box.width,
                                             .goldIcon = isUnified ? Theme::goldIconImage : "CardView/GV-Cost.png",
                                             .onRelease = [this] { pressCooloffButton(); }});
    updateShade();
    click();
    if (!isStatic)
        clickEvent.connect(cooldownGroup_->life, [this] { click(); });
}

void CardView::click()
{
    if (!isShowingCooldown() || isLingering_)
        return;
    const UserCard* owned = mainPlayer.card(cardId());
    if (!owned || !owned->isUnavailable()) {
        hideCooldownView();
        selectable_ = !isLingering_ && !isDisabled();
        return;
    }
    cooldownGroup_->show(owned->cooldownRemaining(), owned->cooldownCost());
}

void CardView::hideCooldownView()
{
    if (!isShowingCooldown() || !switches.removesCooldownWithDelay)
        return removeCooldownView();
    if (std::exchange(isLingering_, true))
        return;

    selectable_ = false;
    cooldownGroup_->setBusy(true);
    stage.after(stage.life, lingerTime, [] { setRemoveCooldownWithDelay(false); });
    stage.after(cooldownGroup_->life, lingerTime, [this] {
        removeCooldownView();
        selectable_ = !isDisabled();
    });
}

void CardView::removeCooldownView()
{
    cooldownGroup_.remove();
    isLingering_ = false;
    updateShade();
}

void CardView::animateCooldown()
{
    if (isShowingCooldown())
        cooldownGroup_->spin();
}

void CardView::stopAnimatingCooldown()
{
    click();
    // A lingering view spins on.
    if (isShowingCooldown() && !isLingering_)
        cooldownGroup_->setBusy(false);
}

void CardView::pressCooloffButton()
{
    if (options_.didPressCooloffButton)
        callIfSet(options_.didPressCooloffButton, *this);
    else
        buyCooloff();
}

void CardView::buyCooloff()
{
    UserCard* owned = mainPlayer.card(cardId());
    if (!owned)
        return click();
    animateCooldown();
    // In a list the view may have scrolled away by the time of the answer.
    const auto stop = life.guard([this] { stopAnimatingCooldown(); });
    owned->cooldownCard(stop, [stop](const Failure& failure) {
        stop();
        showFailureOrOfferReload("Cooldown")(failure);
    });
}

void CardView::showFakeCooldownGroup(bool show, bool isTicking)
{
    selectable_ = !show;
    if (!show)
        return removeCooldownView();
    if (UserCard* owned = mainPlayer.card(cardId()))
        owned->setLastUsageDate(serverNow());
    showCooldownView(!isTicking);
}

void CardView::pointAtCooldownButton()
{
    if (isShowingCooldown())
        spotlight.shineOn(*cooldownGroup_->cooldownViewButton, [] {});
}

// ---- Moving.

void CardView::animateCardPowerLabel(bool isOn)
{
    animateCircleAroundLabel(power.get(), powerRing_, isOn);
}

void CardView::animateCooldownLabel(bool isOn)
{
    animateCircleAroundLabel(cooldown.get(), cooldownRing_, isOn);
}

void CardView::animateCircleAroundLabel(const DisplayObject* label, Ref<DisplayObject>& ring, bool isOn)
{
    ring.remove();
    if (!isOn || !label)
        return;
    const Rect box = label->bounds();
    ring = add<Circle>(box.centre(), {.radius = std::max(box.width, box.height) / 2 + ringMargin,
                                      .fill = Color::clear(),
                                      .stroke = Theme::colorsSet::regularRedColor,
                                      .strokeWidth = 2,
                                      .id = "ring"});
    exhibits.add(*ring);
    stage.blink(*ring, ringPeriod);
}

// Each step moves it on from where it is, so shakes that overlap still end where the card belongs.
void CardView::shakeCard(int from, int to)
{
    if (from + 1 >= to)
        return;
    const Point reach{dice.between(-5, 5), dice.between(-7, 2)};
    const auto step = [this, reach, done = 0.0](double share) mutable {
        const double out = 1 - std::abs(2 * share - 1);
        setPosition(position() + reach * (out - std::exchange(done, out)));
    };
    stage.moveTo(*this, {.time = joltTime, .onStep = step, .onComplete = [=, this] { shakeCard(from + 1, to); }});
}

void CardView::addEnterFrameListener()
{
    if (hero_)
        hero_->addListenerToHero();
}

void CardView::removeEnterFrameListener(bool keepPose)
{
    if (hero_)
        hero_->removeHero(keepPose);
}
