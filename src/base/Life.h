#pragma once

#include <memory>
#include <type_traits>
#include <utility>

// The span of time that a timer, a listener or a callback belongs to. When the life ends, they all fall silent.
//
// Every display object has one, `life`, and every screen also `shown`. To stop or restart something earlier, give it a
// life of its own inside the owner's:
//
//     Life countdown_{life};
//     countdown_.renew();                      // ends what ran before
//     stage.every(countdown_, 1000, ...);
class Life {
    struct Span;

public:
    // Tells whether the span that was running when it was taken still runs. It may outlive the Life.
    class Watch {
    public:
        Watch() = default;
        bool isAlive() const;

    private:
        friend class Life;
        explicit Watch(std::shared_ptr<const Span> span) : span_(std::move(span)) {}

        std::shared_ptr<const Span> span_;
    };

    Life();
    // A life that also ends when `outer` does. `outer` must exist whenever this one is renewed.
    explicit Life(Life& outer);
    Life(const Life&) = delete;
    Life& operator=(const Life&) = delete;
    ~Life();

    bool isAlive() const;
    Watch watch() const;

    void end();
    // Ends everything that belongs to this life and begins a new span.
    void renew();

    // Wraps a callback so that it does nothing once this life has ended. A callback without parameters ignores
    // whatever it is called with.
    template <class Callback>
    auto guard(Callback callback) const
    {
        return [watch = watch(), callback = std::move(callback)](auto&&... arguments) {
            if (!watch.isAlive())
                return;
            if constexpr (std::is_invocable_v<const Callback&, decltype(arguments)...>)
                callback(std::forward<decltype(arguments)>(arguments)...);
            else
                callback();
        };
    }

private:
    const Life* outer_ = nullptr;
    std::shared_ptr<Span> span_;
};
