#pragma once

#include "core/Identity.h"
#include "core/Tuning.h"

// Lays the "data" of the server's constants over the tuning, and gives the record that carries them to the next start.
// A value of the wrong type is passed over.
Json applyServerConstants(Tuning& tuning, const Json& data);

// Lays such a record over the tuning, unless it is of an older version. Says whether it has.
bool applyStoredConstants(Tuning& tuning, const Json& stored);

// Takes the hub's host and port, the retry count and the links from the server's constants or from their record, and
// gives those that it has taken. A link must be an https one.
Json::Object applyAddresses(Identity& identity, const Json& values);

// The four tables of rows under their names.
Json tuningTables(const Tuning& tuning);
