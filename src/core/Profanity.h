#pragma once

#include <span>
#include <string>
#include <string_view>

// Matched as they stand, one after the other. An entry that is also part of harmless words carries blanks.
extern const std::span<const std::string_view> _profanityList;

// A chat message with "***" in place of every entry of the list.
std::string cleanOfProfanity(std::string_view message);
