#pragma once

#include "base/Fields.h"

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace standin {

// A piece of SQL, or a name in it. Only a literal can be one, so nothing that a client sends ever becomes SQL.
struct Sql {
    consteval Sql(const char* text) : text(text) {}

    const char* text;
};

// A record that is kept in a table of its own, by its field list. The table is made when it is first used, and a
// record may gain fields and indexes at any time:
//
//     struct Gift {
//         static constexpr Sql table = "gifts";
//         static constexpr Sql indexes[] = {"code"};
//         int id = 0;
//         std::string code{};
//
//         void fields(auto& f) { f("id", id); f("code", code); }
//     };
//
// A query can name only `id` and the fields of `indexes`, so that none has to read a whole table. An index may join
// fields ("league_id, weekly_score"), or ignore the case of Latin letters ("name COLLATE NOCASE").
template <class T>
concept Stored = Record<T> && std::same_as<decltype(T::id), int> && std::same_as<decltype(T::table), const Sql>;

// An order of a table's records: by that field, from the highest, and equal ones by id, so that no two share a place.
// A scope narrows it down by one value: {"weekly_score", "league_id = ?", 26}.
struct Ranking {
    Sql field;
    Sql scope = "?";
    Json value = true;
};

// The order in which processes write to a database that they share. SQLite has none: whoever finds it taken looks again
// after a while, and finds it taken for as long as another begins its next transaction right after the last.
class Turns {
public:
    explicit Turns(const std::string& path);
    ~Turns();
    Turns(const Turns&) = delete;
    Turns& operator=(const Turns&) = delete;

    void begin();
    void end();

private:
    // Each is a lock of its own. Whoever waits to write holds the next place, so who has just written comes after him.
    enum class Place { Writing, Next };

    void set(Place place, short lock);

    int descriptor_;
};

// What the server keeps. Nothing here throws: a statement that fails is logged and dooms the transaction around it.
class Database {
public:
    static constexpr const char* inMemory = ":memory:";

    explicit Database(const std::string& path);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    // A record whose id is 0 gets one that its table has never used.
    template <Stored T>
    void save(T& record)
    {
        record.id = store(tableOf<T>(), record.id, Json::from(record));
    }

    template <Stored T>
    void remove(const T& record)
    {
        erase(tableOf<T>(), record.id);
    }

    template <Stored T>
    std::optional<T> find(int id)
    {
        return first(select<T>("WHERE id = ?", id));
    }

    // The records whose field of that name has that value, by id.
    template <Stored T>
    std::vector<T> where(Sql field, const auto& value)
    {
        return load(tableOf<T>(), matching(field), {Json::from(value)}).template as<std::vector<T>>();
    }

    template <Stored T>
    std::optional<T> findBy(Sql field, const auto& value)
    {
        return first(where<T>(field, value));
    }

    template <Stored T>
    std::vector<T> all()
    {
        return select<T>("ORDER BY id");
    }

    // For anything else: `select<Account>("ORDER BY xp DESC LIMIT ?", 10)`.
    template <Stored T>
    std::vector<T> select(Sql clauses, const auto&... parameters)
    {
        return load(tableOf<T>(), clauses.text, {Json::from(parameters)...}).template as<std::vector<T>>();
    }

    template <Stored T>
    int count(Sql clauses = "", const auto&... parameters)
    {
        return countRows(tableOf<T>(), clauses.text, {Json::from(parameters)...});
    }

    // The records from that place on; the first place is 1.
    template <Stored T>
    std::vector<T> ranked(const Ranking& ranking, int place, int count)
    {
        return loadRanked(tableOf<T>(), ranking, place, count).template as<std::vector<T>>();
    }

    // The place that a record has with that value of the field, be that saved or not.
    template <Stored T>
    int placeIn(const Ranking& ranking, int id, const auto& value)
    {
        return 1 + countAhead(tableOf<T>(), ranking, id, Json::from(value));
    }

    // Keeps what `work` has written only if it returns true and no statement has failed. Says whether it was kept.
    bool transaction(const std::function<bool()>& work);
    // A part of a transaction, which is undone by itself if `work` returns false.
    bool attempt(const std::function<bool()>& work);

private:
    template <Stored T>
    std::string tableOf()
    {
        if constexpr (requires { T::indexes; })
            return provideTable(T::table, T::indexes);
        else
            return provideTable(T::table, {});
    }

    template <class T>
    static std::optional<T> first(std::vector<T> records)
    {
        return records.empty() ? std::nullopt : std::optional(std::move(records.front()));
    }

    static std::string matching(Sql field);
    // Gives its name as a statement needs it.
    std::string provideTable(Sql table, std::span<const Sql> indexes);
    void provideIndex(Sql table, Sql index);
    int store(const std::string& table, int id, Json record);
    void erase(const std::string& table, int id);
    Json load(const std::string& table, const std::string& clauses, const Json::Array& parameters);
    int countRows(const std::string& table, const std::string& clauses, const Json::Array& parameters);
    Json loadRanked(const std::string& table, const Ranking& ranking, int place, int count);
    int countAhead(const std::string& table, const Ranking& ranking, int id, const Json& value);
    // Each row is an array of its columns.
    Json::Array run(const std::string& sql, const Json::Array& parameters = {});
    // Null if it has a mistake.
    sqlite3_stmt* prepared(const std::string& sql);

    sqlite3* handle_ = nullptr;
    Turns turns_;
    // All that have been run, by their texts. There are few, and SQLite needs longer to read most than to run them.
    std::map<std::string, std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>> statements_;
    bool hasFailed_ = false;
    // What is undone takes its new tables and indexes along, and so they leave this set too.
    std::set<std::string> providedTables_;
};

} // namespace standin
