#pragma once

#include "base/Fields.h"

// Rows by their id. A table is a plain value: the client and the stand-in server each hold their own.
template <class Row>
using Table = std::map<int, Row>;

// Null if the table has no row of that id.
template <class Rows>
auto* findRow(Rows& table, int id)
{
    const auto found = table.find(id);
    return found == table.end() ? nullptr : &found->second;
}

// The one reader of built-in, stored and downloaded tables. It takes a list of rows, or an object of rows by id.
// Nothing if there is no row, an id comes twice, or a row fails its `isSound()`: half a table is worse than an old one.
template <class Row>
std::optional<Table<Row>> readTable(const Json& file)
{
    Table<Row> table;
    const auto add = [&table](const Json& id, const Json& source) {
        Row row;
        if (!source.into(row) || !id.into(row.id))
            return false;
        if constexpr (requires { row.isSound(); })
            if (!row.isSound())
                return false;
        return table.try_emplace(row.id, row).second;
    };
    for (const Json& row : file.items())
        if (!add(row["id"], row))
            return {};
    for (const auto& [id, row] : file.members())
        if (!add(id, row))
            return {};
    return table.empty() ? std::nullopt : std::optional(std::move(table));
}

// The file of that name in assets/tables.
Json builtInFile(std::string_view name);

// The table as the game ships it, with text keys in place of texts.
template <class Row>
Table<Row> builtInTable()
{
    return readTable<Row>(builtInFile(Row::tableName)).value_or(Table<Row>{});
}

// The texts of a table in one language.
struct TableTexts {
    std::map<std::string, std::string> byKey{};

    // Nothing unless the file is an object of texts, and has one at least.
    static std::optional<TableTexts> read(const Json& file);

    // A key without a text is logged, and reads as itself.
    std::string operator[](const std::string& key) const;
};
