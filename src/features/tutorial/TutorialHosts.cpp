#include "features/tutorial/TutorialHosts.h"

#include "core/Dialogs.h"
#include "data/TutorialData.h"

void TutorialHosts::host(Scene& scene)
{
    scene.didShow.connect(scene.life, [this, &scene] { hostShown.emit(scene.path(), scene); });
}

void TutorialHosts::announceAfterOverlay(Scene& screen)
{
    waiting_.renew();
    afterOverlay(waiting_, screen.shown.guard([this, &screen] { hostShown.emit(screen.path(), screen); }));
}

void TutorialHosts::offer(DisplayObject& view, std::string key, Operation operation)
{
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
    const auto pending = std::make_shared<Action>(std::move(done));
    callIfSet(found->operation, step, [pending] { callIfSet(std::exchange(*pending, {})); });
    return true;
}
