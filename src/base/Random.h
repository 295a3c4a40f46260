#pragma once

#include <cstdint>
#include <iterator>
#include <utility>

// Chance for play, the same on every machine for the same seed. Not for secrets.
class Random {
public:
    explicit Random(std::uint64_t seed) : state_(seed) {}

    // Both ends included.
    int between(int lowest, int highest)
    {
        if (highest <= lowest)
            return lowest;
        return int(lowest + std::int64_t(next() % std::uint64_t(std::int64_t(highest) - lowest + 1)));
    }

    double real(double lowest = 0, double highest = 1)
    {
        return lowest + (highest - lowest) * (next() >> 11) * 0x1p-53;
    }

    bool chance(double probability) { return real() < probability; }

    // The list must not be empty.
    template <class List>
    auto& pick(List& list)
    {
        return list[between(0, int(std::ssize(list)) - 1)];
    }

    template <class List>
    void shuffle(List& list)
    {
        for (int last = int(std::ssize(list)) - 1; last > 0; --last)
            std::swap(list[last], list[between(0, last)]);
    }

private:
    // SplitMix64.
    std::uint64_t next()
    {
        std::uint64_t bits = state_ += 0x9E3779B97F4A7C15;
        bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
        bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
        return bits ^ bits >> 31;
    }

    std::uint64_t state_;
};
