/*
 * Keeps records as JSON text in SQLite, one table for each type, with generated columns for the
 * fields that queries may name. Every statement made from a text passes through run, which
 * prepares it once, binds its parameters and collects the rows. The first failure sets a flag that
 * turns later calls of run into nothing until transaction has rolled back and cleared it. Writers
 * in different processes queue through Turns before they begin.
 */
#include "server/Database.h"

#include "base/Log.h"
#include "base/Strings.h"

#include <cstring>
#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

namespace standin {

namespace {

// Milliseconds, for what happens outside the turns: another process opens or closes the database.
constexpr int longestWait = 30'000;

int bind(sqlite3_stmt* statement, int index, const Json& value)
{
    if (value.isNull())
        return sqlite3_bind_null(statement, index);
    // json_extract reads true as 1, so a boolean has to be bound as a number to match.
    if (value.isBoolean())
        return sqlite3_bind_int(statement, index, value.boolean());
    // Whole numbers go in as integers and others as doubles: 5 is bound as 5, and 2.5 as 2.5.
    if (value.isNumber() && double(value.int64()) == value.number())
        return sqlite3_bind_int64(statement, index, value.int64());
    if (value.isNumber())
        return sqlite3_bind_double(statement, index, value.number());
    const std::string text = value.isText() ? value.text() : value.dump();
    // SQLITE_TRANSIENT makes SQLite copy the text, which is gone before the statement runs.
    return sqlite3_bind_text(statement, index, text.data(), int(text.size()), SQLITE_TRANSIENT);
}

Json readRow(sqlite3_stmt* statement)
{
    Json row = Json::array();
    for (int column = 0; column < sqlite3_column_count(statement); ++column) {
        // Every column comes out as text, even a number, and the callers convert it. Only NULL
        // stays null.
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        row.push(text ? Json(text) : Json());
    }
    return row;
}

std::string quoted(Sql name)
{
    return concat('"', name.text, '"');
}

} // namespace

// A database in memory has no other process to wait for. Its descriptor of -1 makes each lock call
// fail without effect.
Turns::Turns(const std::string& path)
    : descriptor_(path == Database::inMemory
                      ? -1
                      : open((path + "-turns").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR))
{}

Turns::~Turns()
{
    if (descriptor_ >= 0)
        close(descriptor_);
}

// If A writes while B holds Next, A can't begin again until B has moved on to Writing.
void Turns::begin()
{
    set(Place::Next, F_WRLCK);
    set(Place::Writing, F_WRLCK);
    set(Place::Next, F_UNLCK);
}

void Turns::end()
{
    set(Place::Writing, F_UNLCK);
}

// Locks one byte, which needn't exist in the file. The lock belongs to the open file and not to
// the process, so two databases in one process also take turns.
void Turns::set(Place place, short lock)
{
    struct flock range {};
    range.l_type = lock;
    range.l_start = off_t(place);
    range.l_len = 1;
    fcntl(descriptor_, F_OFD_SETLKW, &range);
}

Database::Database(const std::string& path) : turns_(path)
{
    sqlite3_open(path.c_str(), &handle_);
    sqlite3_busy_timeout(handle_, longestWait);
    // A request then doesn't wait for the disk, and a crash still leaves the file sound.
    run("PRAGMA journal_mode = WAL");
    run("PRAGMA synchronous = NORMAL");
}

Database::~Database()
{
    // SQLite won't close while prepared statements remain, and the members would be destroyed only
    // after this body.
    statements_.clear();
    sqlite3_close(handle_);
}

bool Database::transaction(const std::function<bool()>& work)
{
    const auto providedBefore = providedTables_;
    hasFailed_ = false;
    turns_.begin();
    // Takes the write lock at once, so what `work` reads can't be changed by another writer before
    // it writes.
    run("BEGIN IMMEDIATE");
    const bool isWanted = !hasFailed_ && work();
    if (isWanted && !hasFailed_)
        run("COMMIT");
    // Still inside a transaction if the work was unwanted, a statement failed or the commit did.
    // This calls SQLite directly because run does nothing after a failure.
    if (!sqlite3_get_autocommit(handle_))
        sqlite3_exec(handle_, "ROLLBACK", nullptr, nullptr, nullptr);
    turns_.end();
    const bool isKept = isWanted && !hasFailed_;
    if (!isKept)
        providedTables_ = providedBefore;
    hasFailed_ = false;
    return isKept;
}

bool Database::attempt(const std::function<bool()>& work)
{
    const auto providedBefore = providedTables_;
    run("SAVEPOINT attempt");
    const bool isWanted = work();
    if (!isWanted) {
        run("ROLLBACK TO attempt");
        providedTables_ = providedBefore;
    }
    // Rolling back to a savepoint leaves it open, so it is released in both cases.
    run("RELEASE attempt");
    return isWanted;
}

std::string Database::matching(Sql field)
{
    // IS also matches null with null, which = never does.
    return concat("WHERE ", field.text, " IS ? ORDER BY id");
}

std::string Database::provideTable(Sql table, std::span<const Sql> indexes)
{
    const std::string name = quoted(table);
    // Only the first use since the set lost or never had the name reaches the database.
    if (providedTables_.insert(name).second) {
        run("CREATE TABLE IF NOT EXISTS " + name + " (id INTEGER PRIMARY KEY AUTOINCREMENT, data TEXT NOT NULL)");
        for (const Sql index : indexes)
            provideIndex(table, index);
    }
    return name;
}

// Each of its fields becomes a column that is read out of the record, and so is right for the rows that are there.
void Database::provideIndex(Sql table, Sql index)
{
    for (const std::string& column : split(index.text, ',')) {
        // The name alone, without what follows it: "name COLLATE NOCASE" gives "name", while the
        // new column keeps the whole text and so the collation.
        const std::string field = split(trimmed(column), ' ').front();
        // Generated columns are listed by table_xinfo but not by table_info.
        if (run("SELECT 1 FROM pragma_table_xinfo(?) WHERE name = ?", {table.text, field}).empty())
            run(concat("ALTER TABLE ", quoted(table), " ADD ", column, " AS (json_extract(data, '$.", field, "'))"));
    }
    run(concat("CREATE INDEX IF NOT EXISTS \"", table.text, " by ", index.text, "\" ON ", quoted(table), " (",
               index.text, ')'));
}

int Database::store(const std::string& table, int id, Json record)
{
    // The id has a column of its own.
    record.erase("id");
    // A null id lets SQLite assign the next one. With a known id the whole record is replaced.
    run("INSERT OR REPLACE INTO " + table + " (id, data) VALUES (?, ?)", {id ? Json(id) : Json(), record.dump()});
    return id ? id : int(sqlite3_last_insert_rowid(handle_));
}

void Database::erase(const std::string& table, int id)
{
    run("DELETE FROM " + table + " WHERE id = ?", {id});
}

Json Database::load(const std::string& table, const std::string& clauses, const Json::Array& parameters)
{
    Json records = Json::array();
    for (const Json& row : run(concat("SELECT id, data FROM ", table, ' ', clauses), parameters)) {
        Json record = Json::parse(row[1].text()).value_or(Json());
        record.set("id", row[0].integer());
        records.push(std::move(record));
    }
    return records;
}

int Database::countRows(const std::string& table, const std::string& clauses, const Json::Array& parameters)
{
    return Json(run(concat("SELECT count(*) FROM ", table, ' ', clauses), parameters))[0][0].integer();
}

Json Database::loadRanked(const std::string& table, const Ranking& ranking, int place, int count)
{
    // The scope's value comes first, as its question mark does. Place 11 with a count of 10 skips
    // 10 records.
    return load(table,
                concat("WHERE ", ranking.scope.text, " ORDER BY ", ranking.field.text, " DESC, id LIMIT ? OFFSET ?"),
                {ranking.value, count, place - 1});
}

// Each count reads nothing but an index.
int Database::countAhead(const std::string& table, const Ranking& ranking, int id, const Json& value)
{
    // The record itself is left out, since its saved value may be an old one. With value 50 and id
    // 7, others with 80, with 50 and id 3, and with 50 and id 8 put two ahead.
    const std::string field = concat("WHERE ", ranking.scope.text, " AND ", ranking.field.text);
    return countRows(table, field + " > ? AND id != ?", {ranking.value, value, id}) +
           countRows(table, field + " = ? AND id < ?", {ranking.value, value, id});
}

Json::Array Database::run(const std::string& sql, const Json::Array& parameters)
{
    // Some failures make SQLite end the transaction by itself; what was written after that would be there to stay.
    if (hasFailed_)
        return {};

    sqlite3_stmt* statement = prepared(sql);
    int result = statement ? SQLITE_OK : SQLITE_ERROR;
    for (int i = 0; result == SQLITE_OK && i < std::ssize(parameters); ++i)
        result = bind(statement, i + 1, parameters[i]);

    Json::Array rows;
    if (result == SQLITE_OK)
        while ((result = sqlite3_step(statement)) == SQLITE_ROW)
            rows.push_back(readRow(statement));
    // Also reached when preparing or binding went wrong. Rows read before a failure are still
    // returned.
    if (result != SQLITE_DONE) {
        const int reason = sqlite3_system_errno(handle_);
        log("Database:", sqlite3_errmsg(handle_), reason ? std::strerror(reason) : "", "in", sql);
        hasFailed_ = true;
    }
    // Makes the kept statement ready for its next run and ends its hold on the database. A null
    // one does no harm.
    sqlite3_reset(statement);
    return rows;
}

sqlite3_stmt* Database::prepared(const std::string& sql)
{
    const auto known = statements_.find(sql);
    if (known != statements_.end())
        return known->second.get();
    sqlite3_stmt* statement = nullptr;
    // Only statements that compile are kept, so a faulty text is tried again each time and gives
    // null.
    if (sqlite3_prepare_v3(handle_, sql.c_str(), -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) == SQLITE_OK)
        statements_.emplace(sql, decltype(statements_)::mapped_type(statement, sqlite3_finalize));
    return statement;
}

} // namespace standin
