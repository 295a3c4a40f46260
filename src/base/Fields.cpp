/*
 * Looks up keys in the JSON being read and logs those whose values don't fit.
 */
#include "base/Fields.h"

#include "base/Log.h"

// Only for reading; when writing there is no source.
const Json* Fields::find(std::string_view key) const
{
    const auto found = source_->members().find(key);
    return found == source_->members().end() ? nullptr : &found->second;
}

void Fields::noteWrongType(std::string_view key)
{
    warningLog("wrong type in the field", key);
}
