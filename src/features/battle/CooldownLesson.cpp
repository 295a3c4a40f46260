#include "features/battle/CooldownLesson.h"

#include "core/Build.h"
#include "core/ClockEvents.h"
#include "core/Dialogs.h"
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

} // namespace

CooldownLesson::CooldownLesson(const Options& options) : picker_(options.picker), bar_(options.bar) {}

void CooldownLesson::begin(bool lendsGold)
{
    isOn_ = true;
    if (!lendsGold)
        return;
    bar_->fakeGold = mainPlayer.gold + lentGold;
    bar_->updateGold(Pace::AtOnce);
    bar_->showMoney();
}

void CooldownLesson::end()
{
    isOn_ = isBuying_ = false;
    waking_.renew();
    wakeUp();
    done_ = {};
    bar_->fakeGold.reset();
}

void CooldownLesson::adjustCard(CardView::Options& card)
{
    card.didPressCooloffButton = [this](CardView& view) { didPressCooloffButton(view); };
}

void CooldownLesson::dress(CardView& view)
{
    if (!rests_.contains(view.cardId()))
        putToRest(view);
}

void CooldownLesson::putToRest(CardView& view)
{
    const UserCard* card = mainPlayer.card(view.cardId());
    if (!card)
        return;
    MadeUpRest& rest = rests_.try_emplace(card->id, MadeUpRest{.trueLastUse = card->lastUsageDate}).first->second;
    view.showFakeCooldownGroup(true, bool(done_));
    view.animateCooldownLabel(!settings[Setting::newTutorial].boolean() && !done_);
    rest.since = card->lastUsageDate;
    // Some kinds never rest.
    if (!card->isUnavailable())
        view.showFakeCooldownGroup(false);
}

void CooldownLesson::wakeUp()
{
    for (const auto& [id, rest] : std::exchange(rests_, {})) {
        UserCard* card = mainPlayer.card(id);
        if (!card || card->lastUsageDate != rest.since)
            continue;
        card->setLastUsageDate(rest.trueLastUse);
        if (CardView* view = picker_->list->view(id)) {
            view->showFakeCooldownGroup(false);
            view->refresh();
        }
    }
}

void CooldownLesson::pointAtCooldown(const Action& done)
{
    done_ = done;
    // While the mentor spoke, the cards may have had their rest.
    for (const auto& [id, rest] : std::map(rests_))
        if (CardView* view = picker_->list->view(id); view && mainPlayer.card(id)->lastUsageDate == rest.since)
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
    if (isBuying_)
        return;
    const std::vector<int> asleep = sleepers();
    if (asleep.empty() || rests_.size() - asleep.size() >= cooldownsToLearn)
        return finish();
    const int next = CardUtils::sortCardKeysWithCooldown(CardUtils::sortCardKeysWithPower(asleep)).front();
    picker_->list->scrollTo(next);
    if (CardView* view = picker_->list->view(next))
        view->pointAtCooldownButton();
}

void CooldownLesson::didPressCooloffButton(CardView& view)
{
    const int id = view.cardId();
    const UserCard* card = mainPlayer.card(id);
    if (!card || std::exchange(isBuying_, true))
        return;
    view.animateCooldown();
    card->cooldownCard(life.guard([this, id, price = card->cooldownCost()] { didCooldownCallback(id, price); }),
                       life.guard([this, id](const Failure& failure) { failedCooldownCallback(id, failure); }));
}

// The coins fly to the card while it still lingers.
void CooldownLesson::didCooldownCallback(int cardId, std::int64_t price)
{
    isBuying_ = false;
    if (auto& gold = bar_->fakeGold) {
        CardView::setRemoveCooldownWithDelay(true);
        gold = std::max<std::int64_t>(*gold - price, 0);
        AudioManager.playEffect("Audio/GV-laughing.wav");
        showCoinsSpreadEffect("Effects/sendCoinsToCard.json");
    }
    if (CardView* view = picker_->list->view(cardId))
        view->stopAnimatingCooldown();
    if (done_)
        stage.after(waking_, bar_->fakeGold ? CardView::lingerTime : 0, [this] { pointAtNextCooldown(); });
}

// A refusal is for good: he can't pay for a card that truly rests. Then the others are simply woken.
void CooldownLesson::failedCooldownCallback(int cardId, const Failure& failure)
{
    isBuying_ = false;
    if (CardView* view = picker_->list->view(cardId))
        view->stopAnimatingCooldown();
    showFailure("Cooldown")(failure);
    if (done_)
        afterOverlay(waking_, [this, isRefused = failure.code.has_value()] {
            if (!isRefused)
                return pointAtNextCooldown();
            wakeUp();
            finish();
        });
}

// The bar returns to the player's own gold, and cards that come into sight from now on stay awake.
void CooldownLesson::finish()
{
    isOn_ = false;
    waking_.renew();
    spotlight.remove();
    bar_->fakeGold.reset();
    callIfSet(std::exchange(done_, {}));
}

void CooldownLesson::showCoinsSpreadEffect(const std::string& particles)
{
    if (Build::_isFillterSupport)
        ParticleDesigner::newEmitter(*this, {stage.width() - coinsMargin, TopBar::barHeight}, particles);
}
