#pragma once

#include <string>
#include <string_view>

// For the programmer's errors. A debug build stops the handler and shows the message; a release build logs it and goes
// on, so the caller must cope: `if (!checkAssert(...)) return;`. `tag` names the module.
bool checkAssert(bool condition, std::string_view message, std::string_view tag);

// The same for what must be there: a pointer, an optional, a Ref.
template <class Value>
bool checkValidityAssert(const Value& value, std::string_view message, std::string_view tag)
{
    return bool(value) || checkAssert(false, std::string("Nil value: ").append(message), tag);
}
