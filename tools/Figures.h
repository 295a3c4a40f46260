#pragma once

#include <algorithm>
#include <cstdio>
#include <string>
#include <vector>

// Shared by the programs that measure: they print one figure a line.

inline double median(std::vector<double> values)
{
    std::ranges::sort(values);
    return values[values.size() / 2];
}

inline void print(const std::string& name, double value)
{
    std::printf("%s %.2f\n", name.c_str(), value);
    std::fflush(stdout);
}
