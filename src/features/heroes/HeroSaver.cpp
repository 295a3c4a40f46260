/*
 * Sends the active hero and all heroes' items in one request, and remembers what has not been
 * accepted. A request without an answer puts its state back into `unsaved_`, while a refused one
 * goes to `refused_`. `saveChanges` runs when the scene changes or the game is suspended or left,
 * and sends again if there is a reason. Whatever is asked for during a request waits in `waiting_`
 * until that has ended.
 */
#include "features/heroes/HeroSaver.h"

#include "core/Dialogs.h"
#include "core/Network.h"
#include "features/heroes/HeroEndpoints.h"
#include "model/GameLoad.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

namespace {

// As the server sent it, but for a side that it has been given since.
Json recordOf(const WornItem& worn)
{
    Json record = worn.received.isNull() ? Json::from(worn) : worn.received;
    if (record.as<WornItem>().position != worn.position)
        record.set("position", worn.position);
    return record;
}

} // namespace

void setHeroesDetails(Action onSuccess, FailureCallback onFailure)
{
    Json heroes = Json::array();
    for (const auto& [baseId, hero] : mainPlayer.heroSet) {
        Json items = Json::array();
        for (const WornItem& worn : hero.items)
            items.push(recordOf(worn));
        heroes.push({{"hero_id", baseId}, {"items", items}});
    }
    // The new balances are stored first, so `onSuccess` can already show them.
    const auto take = [=](const Json& data) {
        data["gold"].into(mainPlayer.gold);
        data["nectar"].into(mainPlayer.nectar);
        callIfSet(onSuccess);
    };
    // The list travels as a text inside the body.
    network.request({.path = API_SetHeroItems,
                     .body = {{"hero_details", heroes.dump()}, {"default_hero_id", mainPlayer.activeHeroID}},
                     .onFailure = onFailure,
                     .onReply = take,
                     .isRepeatable = true});
}

HeroSaver::HeroSaver()
{
    scenes.willChange.connect(life_, [this](const std::string&) { saveChanges(); });
    stage.systemEvent.connect(life_, [this](const SystemEvent& event) {
        if (event.type == SystemEvent::Type::applicationSuspend || event.type == SystemEvent::Type::applicationExit)
            saveChanges();
    });
}

void HeroSaver::reconsider()
{
    // Notes the player's present state, not the refused one, so that what he has changed since
    // goes along.
    if (!std::exchange(refused_, {}).empty())
        noteChange();
}

void HeroSaver::save(Action onSuccess, FailureCallback onFailure)
{
    // The whole call waits, not its data: when its turn comes, it sends the state of that moment.
    if (isSending_)
        return waiting_.push_back([=, this] { save(onSuccess, onFailure); });
    isSending_ = true;
    // Cleared before sending, not on success. A change that is noted during the request fills it
    // again, and so isn't lost when the request succeeds.
    unsaved_.reset();
    refused_.clear();
    // `onSuccess` still counts as part of the request: if it calls `save`, that call is queued and
    // `endRequest` runs it.
    const auto succeed = [this, onSuccess] {
        callIfSet(onSuccess);
        endRequest();
    };
    // `sent` is copied just before the request is built from the same player, so it is exactly
    // what went out. If there is no answer it is kept for another try, but not in place of a newer
    // change.
    const auto fail = [this, onFailure, sent = Changes()](const Failure& failure) {
        if (!failure.isUnanswered)
            refused_ = sent.heroSet;
        else if (!unsaved_)
            unsaved_ = sent;
        callIfSet(onFailure, failure);
        endRequest();
    };
    setHeroesDetails(life_.guard(succeed), life_.guard(fail));
}

// A bad line is no news, for there will be another try.
void HeroSaver::saveChanges()
{
    // A load may be that of another account.
    if (!(unsaved_ || wasRefusedForLostHero()) || gameLoad.isLoading())
        return;
    if (isSending_)
        return waiting_.push_back([this] { saveChanges(); });
    // `save` reads the player and not the snapshot, so the changes have to be back in the player
    // first.
    if (unsaved_)
        repeatChanges(*unsaved_);
    // `refused_` is already filled when this runs. If a hero in it is gone, the next `saveChanges`
    // tries again by itself, and the player isn't bothered.
    save({}, [this](const Failure& failure) {
        if (!failure.isUnanswered && !wasRefusedForLostHero())
            showSimpleDialog("Heroes", failure.text);
    });
}

void HeroSaver::repeatChanges(const Changes& changes)
{
    // Without a load in between, the player still has the changes. Those of another account must
    // not reach this one.
    if (changes.playerId != mainPlayer.id || changes.loadedAt == mainPlayer.lastLoadAt)
        return;
    if (mainPlayer.heroSet.contains(changes.activeHeroID))
        mainPlayer.activeHeroID = changes.activeHeroID;
    // Every owned item is freed before any is handed out. Otherwise an item that the load gave to
    // one hero would still name him after the changes had taken it from him.
    for (auto& [itemId, item] : mainPlayer.heroItems)
        if (item.isOwned())
            item.equip(0);
    // Goes by the heroes that the load has brought: one that the changes don't know keeps his
    // loaded items, and one that is gone stays away.
    for (auto& [heroId, hero] : mainPlayer.heroSet) {
        if (const Hero* changed = findRow(changes.heroSet, heroId))
            hero.items = changed->items;
        for (const WornItem& worn : hero.items)
            if (ItemModel* item = findRow(mainPlayer.heroItems, worn.itemId))
                item->equip(heroId);
    }
}

// He has evolved, or was used up, before the request arrived. Without him it is worth another try.
bool HeroSaver::wasRefusedForLostHero() const
{
    return std::ranges::any_of(refused_, [](const auto& entry) { return !mainPlayer.heroSet.contains(entry.first); });
}

void HeroSaver::endRequest()
{
    isSending_ = false;
    // The queue is emptied before it is run, as its actions may fill it again: if the first of two
    // sends a request, the second finds `isSending_` set and queues up anew.
    for (const Action& action : std::exchange(waiting_, {}))
        action();
}
