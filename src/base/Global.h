#pragma once

#include <memory>
#include <utility>

// What looks global (`stage`, `network`, `mainPlayer`) is a reference to a place that `Game` fills and empties:
//
//     inline Stage& stage = globalPlace<Stage>.object;   // beside the class
//     Global<Stage> stage_;                              // in Game, which decides the order
//
// So nothing is constructed before main, and every test gets fresh objects under the same names.

template <class T>
union GlobalPlace {
    constexpr GlobalPlace() : nothing{} {}
    ~GlobalPlace() {}

    char nothing;
    T object;
};

template <class T>
inline constinit GlobalPlace<T> globalPlace;

// Keeps the one object of its type alive for as long as it lives itself.
template <class T>
class Global {
public:
    template <class... Arguments>
    explicit Global(Arguments&&... arguments)
    {
        std::construct_at(&globalPlace<T>.object, std::forward<Arguments>(arguments)...);
    }
    ~Global() { std::destroy_at(&globalPlace<T>.object); }

    Global(const Global&) = delete;
    Global& operator=(const Global&) = delete;
};
