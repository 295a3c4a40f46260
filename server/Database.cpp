#include "server/Database.h"

#include "base/Log.h"

#include <memory>
#include <sqlite3.h>

namespace standin {

namespace {

using Statement = std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)>;

int bind(sqlite3_stmt* statement, int index, const Json& value)
{
    if (value.isNull())
        return sqlite3_bind_null(statement, index);
    if (value.isBoolean())
        return sqlite3_bind_int(statement, index, value.boolean());
    if (value.isNumber() && double(value.int64()) == value.number())
        return sqlite3_bind_int64(statement, index, value.int64());
    if (value.isNumber())
        return sqlite3_bind_double(statement, index, value.number());
    const std::string text = value.isText() ? value.text() : value.dump();
    return sqlite3_bind_text(statement, index, text.data(), int(text.size()), SQLITE_TRANSIENT);
}

Json readRow(sqlite3_stmt* statement)
{
    Json row = Json::array();
    for (int column = 0; column < sqlite3_column_count(statement); ++column) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        row.push(text ? Json(text) : Json());
    }
    return row;
}

} // namespace

Database::Database(const std::string& path)
{
    sqlite3_open(path.c_str(), &handle_);
    // A request then doesn't wait for the disk, and a crash still leaves the file sound.
    run("PRAGMA journal_mode = WAL");
    run("PRAGMA synchronous = NORMAL");
}

Database::~Database()
{
    sqlite3_close(handle_);
}

bool Database::transaction(const std::function<bool()>& work)
{
    hasFailed_ = false;
    run("BEGIN IMMEDIATE");
    const bool isWanted = !hasFailed_ && work();
    if (isWanted && !hasFailed_)
        run("COMMIT");
    if (!sqlite3_get_autocommit(handle_))
        sqlite3_exec(handle_, "ROLLBACK", nullptr, nullptr, nullptr);
    const bool isKept = isWanted && !hasFailed_;
    hasFailed_ = false;
    return isKept;
}

int Database::store(Sql table, int id, Json record)
{
    // The id has a column of its own.
    record.erase("id");
    run("INSERT OR REPLACE INTO " + tableName(table) + " (id, data) VALUES (?, ?)", {id ? Json(id) : Json(), record});
    return id ? id : int(sqlite3_last_insert_rowid(handle_));
}

void Database::erase(Sql table, int id)
{
    run("DELETE FROM " + tableName(table) + " WHERE id = ?", {id});
}

Json Database::load(Sql table, Sql clauses, const Json::Array& parameters)
{
    Json records = Json::array();
    for (const Json& row : run(concat("SELECT id, data FROM ", tableName(table), ' ', clauses.text), parameters)) {
        Json record = Json::parse(row[1].text()).value_or(Json());
        record.set("id", row[0].integer());
        records.push(std::move(record));
    }
    return records;
}

int Database::countRows(Sql table, Sql clauses, const Json::Array& parameters)
{
    return Json(run(concat("SELECT count(*) FROM ", tableName(table), ' ', clauses.text), parameters))[0][0].integer();
}

// Makes sure that the table is there: each time, since a transaction that is undone takes its new tables along.
std::string Database::tableName(Sql table)
{
    const std::string name = concat('"', table.text, '"');
    run("CREATE TABLE IF NOT EXISTS " + name + " (id INTEGER PRIMARY KEY AUTOINCREMENT, data TEXT NOT NULL)");
    return name;
}

Json::Array Database::run(const std::string& sql, const Json::Array& parameters)
{
    // Some failures make SQLite end the transaction by itself; what was written after that would be there to stay.
    if (hasFailed_)
        return {};

    sqlite3_stmt* prepared = nullptr;
    int result = sqlite3_prepare_v2(handle_, sql.c_str(), -1, &prepared, nullptr);
    const Statement statement(prepared, sqlite3_finalize);
    for (int i = 0; result == SQLITE_OK && i < std::ssize(parameters); ++i)
        result = bind(prepared, i + 1, parameters[i]);

    Json::Array rows;
    if (result == SQLITE_OK)
        while ((result = sqlite3_step(prepared)) == SQLITE_ROW)
            rows.push_back(readRow(prepared));
    if (result != SQLITE_DONE) {
        log("Database:", sqlite3_errmsg(handle_), "in", sql);
        hasFailed_ = true;
    }
    return rows;
}

} // namespace standin
