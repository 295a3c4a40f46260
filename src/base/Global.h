#pragma once

#include <memory>
#include <sanitizer/asan_interface.h>
#include <utility>

// What looks global (`stage`, `network`, `mainPlayer`) is a reference to a place that `Game` fills and empties:
//
//     inline Stage& stage = globalPlace<Stage>.object;   // beside the class
//     Global<Stage> stage_;                              // in Game, which decides the order
//
// So nothing is constructed before main, and every test gets fresh objects under the same names.
// Under the address sanitizer, using a place while it is empty stops the program.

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
        if (isClosed_)
            ASAN_UNPOISON_MEMORY_REGION(&globalPlace<T>, sizeof(T));
        std::construct_at(&globalPlace<T>.object, std::forward<Arguments>(arguments)...);
    }
    ~Global()
    {
        std::destroy_at(&globalPlace<T>.object);
        close();
    }

    Global(const Global&) = delete;
    Global& operator=(const Global&) = delete;

private:
    static bool close()
    {
        ASAN_POISON_MEMORY_REGION(&globalPlace<T>, sizeof(T));
        return true;
    }

    // The place is closed from before main on.
    static inline const bool isClosed_ = close();
};
