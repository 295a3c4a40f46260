/*
 * Describes a row of the help table and names the topics that code refers to.
 */
#pragma once

#include "data/Table.h"

struct HelpTopic {
    static constexpr auto tableName = "FullHelpContent";

    int id = 0;
    std::string name{};
    std::string description{};

    void fields(auto& f)
    {
        f("id", id);
        f("name", name);
        f("description", description);
    }
};

// The topics that the code has to name.
namespace HelpTopicId {

// These must equal the ids in the table, because topics are found by them.
inline constexpr int Bank = 28;
inline constexpr int GoldenHour = 32;
inline constexpr int Boosts = 35;
inline constexpr int Lab = 37;
inline constexpr int School = 38;

} // namespace HelpTopicId
