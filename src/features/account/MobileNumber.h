#pragma once

#include "core/Toolbox.h"

// The key of the text that says what is wrong with a typed number; null if nothing is. The server checks all else.
inline const char* mobileNumberFault(std::string_view number)
{
    constexpr int shortest = 10;
    constexpr int longest = 11;
    const int length = Toolbox::stringUTFLength(number);
    if (length < shortest)
        return "The phone number must be at least 10 digit";
    return length > longest ? "The phone number is too long. You can enter a number up to 11 digit" : nullptr;
}
