/*
 * Turns a ProfileInfo into the label and value rows of the profile page's two tables. The two
 * public functions keep nothing between calls, so a changed profile needs its rows built again.
 * The helpers above them render names, dates, league standings and ratios in the current language.
 * A detail the profile lacks becomes an empty value rather than a missing row, so each table keeps
 * its five rows in the same order.
 */
#include "features/profile/PublicFacts.h"

#include "core/DateConvert.h"
#include "core/Language.h"
#include "core/Leagues.h"
#include "core/Toolbox.h"
#include "features/profile/ProfileManager.h"

namespace {

std::string shortened(const std::string& name)
{
    // The limit counts characters, not bytes, so a Persian name is measured fairly. A name of
    // exactly 16 stays whole; one of 17 is cut and gets the dots.
    constexpr int longest = 16;
    return Toolbox::stringUTFLength(name) > longest ? Toolbox::utf8sub(name, 1, longest - 1) + "..." : name;
}

std::string dateOf(Seconds time)
{
    using enum DateConvert::Calendar;
    // A time of zero or less counts as unknown and gives an empty cell instead of a date near
    // 1970.
    return time > 0 ? DateConvert::convertTimeToDate(time, Language.lang == "fa" ? persian : gregorian) : "";
}

// In Persian it is written from the left as well, so that whoever reads from the right meets the league first.
std::string standingIn(std::optional<int> leagueId, int rank)
{
    // An id that matches no league ends here with an empty text, before any part of the standing
    // is put together.
    const auto league = leagueInfoWithId(leagueId.value_or(0));
    if (!league)
        return "";
    const std::string name = Language[league->League_Name];
    const std::string division = getLeagueNumber(*leagueId).value_or("");
    const std::string place = Language.adjustNumber(rank);
    return Language.isLanguageRightToLeft() ? concat(place, " , ", division, " - ", name)
                                            : concat(name, " - ", division, " , ", place);
}

// Rounded down to a tenth of a percent.
std::string shareOf(double ratio)
{
    // A ratio such as 0.29 is stored a hair below itself.
    return Toolbox::percentage(std::floor(std::clamp(ratio, 0.0, 1.0) * 1000 + 1e-9) / 10);
}

} // namespace

std::vector<FactTable::Row> PublicFacts::leftRows(const ProfileInfo& profile)
{
    return {{"Name", shortened(profile.name)},
            {"Last Used", dateOf(profile.lastLoadAt)},
            {.key = "League Rank", .value = standingIn(profile.leagueID, profile.leagueRank), .isLeftToRight = true},
            {"Tribe", shortened(profile.tribe.value_or(""))},
            {"No. Battle", profile.battleNum ? Language.adjustNumber(*profile.battleNum) : ""}};
}

std::vector<FactTable::Row> PublicFacts::rightRows(const ProfileInfo& profile, Action onMoodTap)
{
    // The mood is the one row here with an action; it is moved into the row, which then owns it.
    return {{"Mood", profile.mood ? profile.mood->text : "", std::move(onMoodTap)},
            {"Total Rank", profile.totalRank > 0 ? Language.adjustNumber(profile.totalRank) : ""},
            {.key = "PreLeague Rank",
             .value = profile.preLeagueRank > 0 ? standingIn(profile.preLeagueID, profile.preLeagueRank) : "",
             .isLeftToRight = true},
            {"Tribe Position", profile.tribePosition ? profile.tribePosition->position : ""},
            {.key = "Battle Won Ratio",
             .value = profile.wonRatio ? shareOf(*profile.wonRatio) : "",
             .isLeftToRight = true}};
}
