#pragma once

#include <string>
#include <string_view>

// In lower-case hexadecimal digits.
std::string md5Hex(std::string_view bytes);
std::string sha512Hex(std::string_view bytes);

// Lower-case letters and digits that nobody can guess: for sessions and restore keys.
std::string secureRandomText(int length);
