#include "scene/Stage.h"

#include "scene/Painter.h"

void Stage::step(double elapsed)
{
    const bool wasOnBeat = isOnBeat();
    runTimers(elapsed);
    if (!wasOnBeat)
        beat_ = now();
    runTransitions(elapsed, isOnBeat());
    enterFrame.emit();
    shield([this] { input.dropLostFocus(); });
    for (const std::string& message : takeUnhandledErrors())
        unhandledError.emit(message);
    // Destructors may remove further objects.
    while (!retired_.empty()) {
        // Those of what has been moved into a removed group since, whose handlers must still find it whole.
        cancelOrphans();
        std::exchange(retired_, {});
    }
}

void Stage::await(const Life& owner, std::function<bool()> condition, Action action)
{
    const auto watch = std::make_shared<Timer>();
    *watch = every(owner, frameTime, [watch, condition = std::move(condition), action = std::move(action)] {
        if (!condition())
            return;
        watch->cancel();
        action();
    });
}

void Stage::paint(DrawList& list) const
{
    list.clear();
    // A screen of 16:9 is a little wider than the stage. What lies behind the pages reaches that far.
    Painter(list, Rect{0, 0, width(), height()}.grown(1)).paint(root);
}

void Stage::clear()
{
    life.end();
    dropTimers();
    dropTransitions();
    for (Group* layer : {&sceneLayer, &overlayLayer, &topLayer})
        layer->removeChildren();
    while (!retired_.empty())
        std::exchange(retired_, {});
}

void Stage::retire(std::unique_ptr<DisplayObject> object)
{
    object->endLives();
    retired_.push_back(std::move(object));
    cancelOrphans();
}
