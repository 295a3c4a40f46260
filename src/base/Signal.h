#pragma once

#include "base/Life.h"
#include "base/Shield.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

using Action = std::function<void()>;

// Runs a callback that may be empty, and that may replace or clear itself while it runs.
template <class Result, class... Parameters, class... Arguments>
void callIfSet(std::function<Result(Parameters...)> callback, Arguments&&... arguments)
{
    if (callback)
        callback(std::forward<Arguments>(arguments)...);
}

// An event that many may listen to. A listener stays connected for as long as the life it names.
template <class... Arguments>
class Signal {
public:
    void connect(const Life& owner, std::function<void(Arguments...)> handler)
    {
        dropEnded();
        listeners_.push_back(std::make_shared<Listener>(Listener{owner.watch(), std::move(handler)}));
    }

    // Calls the listeners at once, in the order in which they came. One that joins meanwhile hears the next event.
    void emit(Arguments... arguments)
    {
        dropEnded();
        const auto listeners = listeners_;
        for (const auto& listener : listeners)
            if (listener->owner.isAlive())
                shield([&] { listener->handler(arguments...); });
    }

    int listenerCount() const
    {
        return int(std::ranges::count_if(listeners_, [](const auto& listener) { return listener->owner.isAlive(); }));
    }

private:
    struct Listener {
        Life::Watch owner;
        std::function<void(Arguments...)> handler;
    };

    void dropEnded()
    {
        std::erase_if(listeners_, [](const auto& listener) { return !listener->owner.isAlive(); });
    }

    std::vector<std::shared_ptr<Listener>> listeners_;
};
