/*
 * Filters the constants that a server sends or that an earlier start has stored, and writes what
 * passes into the tuning and the identity. applyServerConstants renames the server's keys, turns
 * its lists into table cells and leaves the rest to setByName, which checks each value against the
 * type that the tuning already has. The record it returns goes into applyStoredConstants at a
 * later start and takes the same checks again. Hosts, links and the retry count go through
 * applyAddresses alone, and setByName turns their names away.
 */
#include "core/TuningOverride.h"

#include "base/Log.h"
#include "base/Url.h"
#include "core/ServerKeys.h"
#include "core/Tuning.h"

#include <algorithm>
#include <cmath>

namespace {

// The game divides by these.
constexpr std::string_view divisors[] = {"DAILY_REWARD_MAX_DAY",
                                         "Hero_BenefitDecreaseModifier",
                                         "Maximum_Trainees_Per_Level",
                                         "Potion_Capacity",
                                         "Quest_BossStep",
                                         "Quest_CostPerPowerRatio",
                                         "Quest_PurgeStep",
                                         "RATING_WINNER_DIVISOR",
                                         "VeteranGoldPackDivider"};

bool isHostName(const Json& value)
{
    // The parameter is unsigned because `isalnum` is undefined for negative characters.
    const auto belongs = [](unsigned char c) { return std::isalnum(c) || c == '.' || c == '-'; };
    return value.isText() && !value.text().empty() && std::ranges::all_of(value.text(), belongs);
}

// A link is handed to the system, which would as gladly open a file or another program.
bool isSecureLink(const Json& value)
{
    // The prefix must be in small letters, and a blank or control character anywhere refuses the
    // link.
    const std::string link = value.text();
    return link.starts_with("https://") && isHostName(Url::parse(link).host) &&
           std::ranges::none_of(link, [](unsigned char c) { return c <= ' '; });
}

// Both ends are allowed. The bounds are template arguments so that each instance is a plain
// function that fits `Address::accepts`.
template <int Lowest, int Highest>
bool isBetween(const Json& value)
{
    return value.asNumber() && value.number() >= Lowest && value.number() <= Highest;
}

// What the server may set of the identity.
struct Address {
    std::string_view name;
    std::variant<std::string Identity::*, int Identity::*> member;
    bool (*accepts)(const Json& value);
};

// `fits` looks names up here too, so that a port or retry count isn't stored as an unknown tuning
// number.
constexpr Address addresses[] = {
    {"API_Chat_Host", &Identity::API_Chat_Host, isHostName},
    {"Chat_Port", &Identity::Chat_Port, isBetween<1, 65535>},
    // The player waits through every try.
    {"API_RetryCount", &Identity::API_RetryCount, isBetween<0, 10>},
    {"Path_AppLinkInStore", &Identity::Path_AppLinkInStore, isSecureLink},
    {"Social_SharingURL", &Identity::Social_SharingURL, isSecureLink},
    {"App_Website", &Identity::App_Website, isSecureLink},
    {"APP_FacebookPage", &Identity::APP_FacebookPage, isSecureLink},
    {"APP_InstagramPage", &Identity::APP_InstagramPage, isSecureLink},
};

// The one list of the tables, for merging, recording and tuningTables alike. `auto&` lets it take
// a const tuning as well.
void forEachTable(auto& tuning, const auto& visit)
{
    visit("Building_UpgradeCosts", tuning.Building_UpgradeCosts);
    visit("Building_MaxAssign", tuning.Building_MaxAssign);
    visit("Building_Benefits", tuning.Building_Benefits);
    visit("Golden_Times", tuning.Golden_Times);
}

// Rows and cells that `values` lacks stay as they are.
void mergeTables(Tuning& tuning, const Json& values)
{
    forEachTable(tuning, [&](const char* name, auto& table) {
        for (const auto& [row, cells] : values[name].as<std::map<int, Json>>())
            if (row >= 0 && cells.isObject())
                cells.into(table[row]);
    });
}

// `current` is null for a name that the tuning lacks. Hosts, paths and file names are among those, and a text under
// such a name is no tuning value.
bool fits(const std::string& name, const Json& value, const Json& current)
{
    // The four tables end here too, as `fields` omits them: being objects they are refused, and
    // only mergeTables handles them.
    if (current.isNull())
        return (value.isNumber() || value.isBoolean()) && std::ranges::count(addresses, name, &Address::name) == 0;
    if (current.isBoolean())
        return value.asBoolean().has_value();
    // For a divisor 0, 0.5 and -3 are all refused; other numbers have no bounds.
    if (current.isNumber())
        return value.asNumber() && (value.number() >= 1 || std::ranges::count(divisors, name) == 0);
    if (current.isText())
        return value.isText();
    return current.isArray() ? value.isArray() : value.isObject();
}

// Sets values by the names of their members, and gives those that it has taken.
Json setByName(Tuning& tuning, const Json& values)
{
    mergeTables(tuning, values);
    // Taken only to learn the names and types; the tuning's own values serve as the schema.
    const Json current = Json::from(tuning);
    Json taken = Json::object();
    for (const auto& [name, value] : values.members()) {
        if (!fits(name, value, current[name]))
            continue;
        taken.set(name, value);
        if (!current.has(name))
            tuning.otherValues[name] = value;
    }
    taken.into(tuning);
    return taken;
}

// The entries by their place, from 1. Most lists may also come as an object with the places as names.
std::map<int, Json> entriesOf(const Json& list, bool mustBeList)
{
    std::map<int, Json> entries;
    if (!mustBeList)
        list.into(entries);
    // Places start at 1, so an entry named 0 or below is dropped before it could become a negative
    // row.
    std::erase_if(entries, [](const auto& entry) { return entry.first < 1 || entry.second.isNull(); });
    // [5, null, 7] gives places 1 and 3, but only place 1 when it must be a list, where the first
    // null is the end.
    for (int index = 0; index < std::ssize(list.items()); ++index) {
        if (!list[index].isNull())
            entries[index + 1] = list[index];
        else if (mustBeList)
            break;
    }
    return entries;
}

// Rounded, or 0.07 would be shown as 7.000000000000001.
double percent(double fraction)
{
    return std::round(fraction * 1e8) / 1e6;
}

// Overwrites only the levels that the list names; others keep their values.
void applyBuildingList(Tuning& tuning, const BuildingList& list, const Json& values)
{
    // Factors start at level 1, so level 0 has no entry of its own and gets no benefit.
    if (list.kind == BuildingList::factors)
        tuning.Building_Benefits[0][list.type] = 0;
    for (const auto& [place, value] : entriesOf(values, list.kind == BuildingList::slots)) {
        if (!value.asNumber())
            continue;
        // Place 1 is level 1 for factors and level 0 for the other kinds.
        const int level = list.kind == BuildingList::factors ? place : place - 1;
        switch (list.kind) {
        case BuildingList::costs: tuning.Building_UpgradeCosts[level][list.type] = value.int64(); break;
        case BuildingList::slots: tuning.Building_MaxAssign[level][list.type] = value.integer(); break;
        case BuildingList::capacities: tuning.Building_Benefits[level][list.type] = value.number(); break;
        case BuildingList::fractions: tuning.Building_Benefits[level][list.type] = percent(value.number()); break;
        // A factor is what remains: 0.95 becomes 5 percent.
        case BuildingList::factors: tuning.Building_Benefits[level][list.type] = percent(1 - value.number()); break;
        }
    }
}

} // namespace

Json applyServerConstants(Tuning& tuning, const Json& data)
{
    Json values = data;
    for (const ServerKey& entry : serverKeys) {
        // The server's key has to go, or its number would end up in `otherValues`. The value is
        // read from the untouched `data`, so it survives even where key and name are the same.
        values.erase(entry.key);
        if (data.has(entry.key))
            values.set(entry.name, data[entry.key]);
    }

    for (const BuildingList& list : buildingLists) {
        values.erase(list.key);
        if (data.has(list.key))
            applyBuildingList(tuning, list, data[list.key]);
    }
    // Rows are replaced one by one: a single entry changes row 0 and leaves row 1 as it was.
    values.erase("BONUS_TIMES");
    for (const auto& [place, time] : entriesOf(data["BONUS_TIMES"], true))
        if (time.isObject())
            tuning.Golden_Times[place - 1] = {time["start_time"].text(), time["end_time"].text()};
    // Removed so that setByName doesn't see it; merged here, {"20": 4} changes item 20 alone.
    values.erase("BOOST_MULTIPLIERS");
    for (const auto& [item, multiplier] : data["BOOST_MULTIPLIERS"].as<std::map<int, double>>())
        tuning.BOOST_MULTIPLIERS[item] = multiplier;

    // Comes after the lists, so a table sent under its own name wins over them.
    Json kept = setByName(tuning, values);
    // Such values count for this run but are left out of the record.
    for (const ServerKey& entry : serverKeys)
        if (!entry.isKept && data.has(entry.key))
            kept.erase(entry.name);
    // setByName never returns the tables, so they are added whole, after all merging.
    forEachTable(tuning, [&](const char* name, const auto& table) { kept.set(name, Json::from(table)); });
    kept.set("BOOST_MULTIPLIERS", Json::from(tuning.BOOST_MULTIPLIERS));
    // Written even if the server sent none, since applyStoredConstants needs it.
    kept.set("version", tuning.version);
    return kept;
}

bool applyStoredConstants(Tuning& tuning, const Json& stored)
{
    // Compared before setByName, which may itself change `tuning.version`. A record of 137 is
    // dropped once the built-in version is 138.
    const bool isCurrent = stored["version"].integer() >= tuning.version;
    if (isCurrent)
        setByName(tuning, stored);
    else
        log2("no stored constants of this version, using defaults");
    return isCurrent;
}

// Refused values leave the identity as it is. The record of applyServerConstants lacks these
// names, so the caller has to keep the returned ones.
Json::Object applyAddresses(Identity& identity, const Json& values)
{
    Json::Object taken;
    for (const Address& address : addresses) {
        const Json& value = values[address.name];
        if (!address.accepts(value))
            continue;
        // The variant holds a pointer to a text or an int member, and `visit` picks the matching
        // conversion.
        std::visit([&](auto member) { value.into(identity.*member); }, address.member);
        taken.emplace(address.name, value);
    }
    return taken;
}

Json tuningTables(const Tuning& tuning)
{
    Json tables;
    forEachTable(tuning, [&](const char* name, const auto& table) { tables.set(name, Json::from(table)); });
    return tables;
}
