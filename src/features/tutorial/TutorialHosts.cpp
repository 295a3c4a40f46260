/*
 * Keeps the announced hosts and the offered actions in two lists, and brings them together when a
 * step runs: an offer counts for a host if its view lies within it. A view that has gone leaves an
 * empty reference, which searches skip and the next announcement or offer clears away.
 */
#include "features/tutorial/TutorialHosts.h"

#include "core/Dialogs.h"
#include "data/TutorialData.h"

void TutorialHosts::host(Scene& scene)
{
    scene.didShow.connect(scene.life, [this, &scene] { announce(scene.path(), scene); });
}

void TutorialHosts::announce(const std::string& name, DisplayObject& view)
{
    // Removing the view's old entry moves it to the end, and `inSight` relies on that order.
    std::erase_if(hosts_, [&](const Host& old) { return !old.view || old.view.get() == &view; });
    hosts_.push_back({name, view});
    hostShown.emit(name, view);
}

void TutorialHosts::announceAfterOverlay(Scene& screen)
{
    // Breaks off an earlier wait, so one closing overlay doesn't announce twice.
    waiting_.renew();
    afterOverlay(waiting_, screen.shown.guard([this, &screen] { announce(screen.path(), screen); }));
}

TutorialHosts::Host TutorialHosts::inSight() const
{
    const auto isShowing = [](const Host& host) { return host.view && host.view->isShowing(); };
    const auto found = std::ranges::find_if(hosts_.rbegin(), hosts_.rend(), isShowing);
    return found != hosts_.rend() ? *found : Host{};
}

void TutorialHosts::offer(DisplayObject& view, std::string key, Operation operation)
{
    // The same key from another view stays, and `perform` takes the earliest that fits.
    std::erase_if(offers_, [&](const Offer& old) { return !old.view || (old.view.get() == &view && old.key == key); });
    offers_.push_back({view, std::move(key), std::move(operation)});
}

void TutorialHosts::offer(DisplayObject& view, std::string key, Action effect)
{
    offer(view, std::move(key), [effect = std::move(effect)](const TutorialStep&, const Action& done) {
        effect();
        done();
    });
}

bool TutorialHosts::perform(const DisplayObject& host, const TutorialStep& step, Action done)
{
    const auto found = std::ranges::find_if(
        offers_, [&](const Offer& offer) { return offer.key == step.key && offer.view && offer.view->isWithin(host); });
    if (found == offers_.end())
        return false;
    // Emptied before it is called, so a second call finds nothing, even one made from within the
    // first.
    const auto pending = std::make_shared<Action>(std::move(done));
    // Runs a copy, for the operation may itself make offers and so change the list.
    callIfSet(Operation(found->operation), step, [pending] { callIfSet(std::exchange(*pending, {})); });
    return true;
}

std::vector<std::string> TutorialHosts::keysOf(const DisplayObject& host) const
{
    std::vector<std::string> keys;
    for (const Offer& offer : offers_)
        if (offer.view && offer.view->isWithin(host))
            keys.push_back(offer.key);
    return keys;
}
