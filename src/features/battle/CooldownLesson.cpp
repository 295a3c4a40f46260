/*
 * Gives cards a rest that never took place and has the player wake them one by one. After `begin`,
 * `dress` puts cards to rest as they come into sight, and `pointAtCooldown` leads from one to the
 * next, driven by purchases and by rests that run out, until enough are awake and `finish` runs
 * the waiting action. `rests_` keeps each card's true last use, from which `wakeUp` restores it.
 * `done_` is set only while the player is being led.
 */
#include "features/battle/CooldownLesson.h"

#include "core/Build.h"
#include "core/ClockEvents.h"
#include "core/Dialogs.h"
#include "core/ServerTime.h"
#include "features/cards/CardCooldownView.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/NavigationBar.h"
#include "ui/ParticleDesigner.h"
#include "ui/Spotlight.h"

namespace {

constexpr std::size_t cooldownsToLearn = 2;
constexpr int lentGold = 16;
constexpr double coinsMargin = 60;
// The coins fly to the card while its button still spins.
constexpr int lingerTime = 1500;

} // namespace

CooldownLesson::CooldownLesson(const Options& options) : picker_(options.picker), bar_(options.bar) {}

void CooldownLesson::begin(bool lendsGold)
{
    isOn_ = true;
    if (!lendsGold)
        return;
    // The bar shows the lent gold on top of the player's own; his real gold isn't touched.
    bar_->fakeGold = mainPlayer.gold + lentGold;
    bar_->updateGold(Pace::AtOnce);
    bar_->showMoney();
}

void CooldownLesson::end()
{
    isOn_ = isBuying_ = false;
    // Steps that still wait are dropped before the cards wake, so that none of them reacts to it
    // and points at another card.
    waking_.renew();
    wakeUp();
    done_ = {};
    bar_->fakeGold.reset();
}

void CooldownLesson::dress(SelectableCard& view, bool isHero)
{
    view.didPressCooloffButton = [this](int cardId) { didPressCooloffButton(cardId); };
    // A card is put to rest here only once. Otherwise one that the player has woken would fall
    // asleep again when it scrolls back into sight.
    if (!isHero && !rests_.contains(view.cardId()))
        putToRest(view);
}

void CooldownLesson::putToRest(SelectableCard& view)
{
    UserCard* card = mainPlayer.card(view.cardId());
    if (!card)
        return;
    // When a card is put to rest again, `try_emplace` keeps the first entry. By then the card's
    // date is the made-up one, and taking it as the true one would lose the real date.
    MadeUpRest& rest = rests_.try_emplace(card->id, MadeUpRest{.trueLastUse = card->lastUsageDate}).first->second;
    rest.since = serverNow();
    card->setLastUsageDate(rest.since);
    view.showCooldownView();
    if (view.cooldownGroup && !done_)
        view.cooldownGroup->linger();
    view.animateCooldownLabel(!settings[Setting::newTutorial].boolean() && !done_);
}

CardCooldownView* CooldownLesson::cooldownOf(int cardId) const
{
    const SelectableCard* view = picker_->list->view(cardId);
    return view ? view->cooldownGroup.get() : nullptr;
}

void CooldownLesson::wakeUp()
{
    // The map is emptied before the first card changes, so a second call finds nothing to undo.
    for (const auto& [id, rest] : std::exchange(rests_, {})) {
        UserCard* card = mainPlayer.card(id);
        // If the date is no longer the made-up one, something else has set it since, and the old
        // date must not overwrite it.
        if (!card || card->lastUsageDate != rest.since)
            continue;
        card->setLastUsageDate(rest.trueLastUse);
        if (SelectableCard* view = picker_->list->view(id))
            view->showCooldownView();
    }
}

void CooldownLesson::pointAtCooldown(const Action& done)
{
    // Set before the cards are put to rest again, because `putToRest` shows them differently once
    // the player is being led.
    done_ = done;
    // While the mentor spoke, the cards may have had their rest.
    for (const auto& [id, rest] : std::map(rests_))
        if (SelectableCard* view = picker_->list->view(id); view && mainPlayer.card(id)->lastUsageDate == rest.since)
            putToRest(*view);
    // A rest may also end by itself.
    cooldownEvent.connect(waking_, [this] { pointAtNextCooldown(); });
    pointAtNextCooldown();
}

std::vector<int> CooldownLesson::sleepers() const
{
    std::vector<int> ids;
    for (const auto& [id, rest] : rests_)
        if (const UserCard* card = mainPlayer.card(id); card && card->isUnavailable())
            ids.push_back(id);
    return ids;
}

void CooldownLesson::pointAtNextCooldown()
{
    // The clock may call while a purchase is under way. The purchase's own callback goes on from
    // there.
    if (isBuying_)
        return;
    const std::vector<int> asleep = sleepers();
    // With five cards put to rest and three still asleep, two are awake and the lesson ends. With
    // a single card it ends when nobody is asleep.
    if (asleep.empty() || rests_.size() - asleep.size() >= cooldownsToLearn)
        return finish();
    const int next = CardUtils::sortCardKeysWithCooldown(CardUtils::sortCardKeysWithPower(asleep)).front();
    // A view exists only while its card is in sight, so the list scrolls before the button is
    // looked up.
    picker_->list->scrollTo(next);
    if (const CardCooldownView* cooldown = cooldownOf(next))
        spotlight.shineOn(*cooldown->cooldownViewButton, [] {});
}

void CooldownLesson::didPressCooloffButton(int cardId)
{
    const UserCard* card = mainPlayer.card(cardId);
    // A missing card leaves the flag alone, since the check stops there. A press during another
    // purchase finds the flag set and does nothing.
    if (!card || std::exchange(isBuying_, true))
        return;
    cooldownOf(cardId)->animateCooldown();
    // The price is taken now, while the card still rests, for the callback needs to know what the
    // waking has cost.
    card->cooldownCard(life.guard([=, this, price = card->cooldownCost()] { didCooldownCallback(cardId, price); }),
                       life.guard([=, this](const Failure& failure) { failedCooldownCallback(cardId, failure); }));
}

void CooldownLesson::didCooldownCallback(int cardId, std::int64_t price)
{
    isBuying_ = false;
    const int delay = bar_->fakeGold ? lingerTime : 0;
    if (auto& gold = bar_->fakeGold) {
        // The price comes off the gold on show: 20 less 8 leaves 12, and a higher price leaves 0.
        gold = std::max<std::int64_t>(*gold - price, 0);
        AudioManager.playEffect("Audio/GV-laughing.wav");
        showCoinsSpreadEffect("Effects/sendCoinsToCard.json");
    }
    if (CardCooldownView* cooldown = cooldownOf(cardId)) {
        cooldown->animateCooldown();
        cooldown->linger();
        // Tied to the view's life, since the card may scroll out of sight before the delay is
        // over.
        stage.after(cooldown->life, delay, [cooldown] { cooldown->stopAnimatingCooldown(); });
    }
    // If the player wakes a card before he is led, there is no next step yet; `pointAtCooldown`
    // counts that card later.
    if (done_)
        stage.after(waking_, delay, [this] { pointAtNextCooldown(); });
}

// A refusal is for good: he can't pay for a card that truly rests. Then the others are simply woken.
void CooldownLesson::failedCooldownCallback(int cardId, const Failure& failure)
{
    isBuying_ = false;
    if (CardCooldownView* cooldown = cooldownOf(cardId))
        cooldown->stopAnimatingCooldown();
    showFailure("Cooldown")(failure);
    // The next step waits until the message has been closed. A failure without a code leads back
    // to the cards for another try.
    if (done_)
        afterOverlay(waking_, [this, isRefused = failure.code.has_value()] {
            if (!isRefused)
                return pointAtNextCooldown();
            wakeUp();
            finish();
        });
}

// Cards that come into sight from now on stay awake. What is left of the lent gold goes with the visit, unseen.
void CooldownLesson::finish()
{
    isOn_ = false;
    // Cuts the tie to the clock, so that a rest which ends later no longer moves the spotlight.
    waking_.renew();
    spotlight.remove();
    // Emptied before it runs, so that `done_` is already free for whatever the action sets off.
    callIfSet(std::exchange(done_, {}));
}

void CooldownLesson::showCoinsSpreadEffect(const std::string& particles)
{
    if (Build::_isFillterSupport)
        ParticleDesigner::newEmitter(*this, {stage.width() - coinsMargin, TopBar::barHeight}, particles);
}
