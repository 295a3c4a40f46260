#pragma once

#include "server/Account.h"

namespace standin {

// One line of no more letters than that, with nothing unseen in it or around it.
bool isFitLine(const std::string& text, int mostLetters);
// Whether a player may have this name at all.
bool isFitName(const Tuning& tuning, const std::string& name);
// By somebody else than this player, in whatever case.
bool isNameTaken(const Call& call, const std::string& name, int playerId);
// It is fit, and nobody has it.
bool isFreeName(const Call& call, const std::string& name);

} // namespace standin
