#pragma once

#include "core/Tuning.h"

// Lays the "data" of the server's constants over the tuning, and gives the record that carries them to the next start.
// A value of the wrong type is passed over.
Json applyServerConstants(Tuning& tuning, const Json& data);

// Lays such a record over the tuning, unless it is of an older version.
void applyStoredConstants(Tuning& tuning, const Json& stored);

// The four tables of rows under their names.
Json tuningTables(const Tuning& tuning);
