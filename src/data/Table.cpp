/*
 * Loads the JSON behind the built-in tables and turns an object of texts into a lookup by key.
 */
#include "data/Table.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/Root.h"

Json builtInFile(std::string_view name)
{
    Json file = readJsonFile(concat(rootFolder(), "assets/tables/", name, ".json"));
    if (file.isNull())
        log("Can't read the built-in table", name);
    // A failed read is logged, yet its null value still goes back to the caller.
    return file;
}

std::optional<TableTexts> TableTexts::read(const Json& file)
{
    TableTexts texts;
    for (const auto& [key, text] : file.members()) {
        // One value that isn't text rejects the whole file, so nobody gets a half-filled set.
        if (!text.isText())
            return {};
        texts.byKey.emplace(key, text.text());
    }
    return texts.byKey.empty() ? std::nullopt : std::optional(std::move(texts));
}

std::string TableTexts::operator[](const std::string& key) const
{
    if (const auto found = byKey.find(key); found != byKey.end())
        return found->second;
    warningLog("Localised text not found for:", key);
    return key;
}
