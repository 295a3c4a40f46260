#include "base/Strings.h"
#include "base/Url.h"
#include "core/Stores.h"
#include "core/Toolbox.h"
#include "features/rankings/RankingEndpoints.h"
#include "server/Leagues.h"

// The league that the Myket store runs: its pages, and what the game server knows of it.
namespace standin {

namespace {

constexpr char signUpPath[] = "myket/league/signup";
constexpr int mostPoints = 5;
constexpr int shownRanks = 5;

// The computer players' points have this distance, so that every win passes one of them.
constexpr int rivalCount = 40;
constexpr int distance = 3;

struct Entrant {
    static constexpr Sql table = "store_league";
    static constexpr Sql indexes[] = {"store_player_id"};

    int id = 0;
    std::string storePlayerId{};
    // The game's player who fights for him: the first to name him, and for good. Anybody could name him afterwards.
    int playerId = 0;
    std::int64_t points = 0;
    // The end of the week in which he has won them.
    Seconds week = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("store_player_id", storePlayerId);
        f("player_id", playerId);
        f("points", points);
        f("week", week);
    }
};

// With the points of this week.
std::optional<Entrant> findEntrant(const Call& call, const std::string& storePlayerId)
{
    auto entrant = call.database.findBy<Entrant>("store_player_id", storePlayerId);
    const Seconds week = endOfLeagueWeek(call);
    if (entrant && std::exchange(entrant->week, week) != week)
        entrant->points = 0;
    return entrant;
}

struct Place {
    std::string name;
    std::int64_t points;
};

// The best first. People are not among them, except whoever asks.
std::vector<Place> rivals(const Call& call)
{
    std::vector<Place> places;
    for (const Account& rival : call.database.select<Account>("WHERE is_computer = 1 ORDER BY id LIMIT ?", rivalCount))
        places.push_back({rival.name, (rivalCount - std::ssize(places)) * distance - 1});
    return places;
}

int rankOf(const Entrant& entrant, const std::vector<Place>& rivals)
{
    return 1 + int(std::ranges::count_if(rivals, [&](const Place& rival) { return rival.points > entrant.points; }));
}

// Of the request.
std::optional<Entrant> findNamed(Call& call)
{
    auto entrant = findEntrant(call, call.body["UserGameId"].text());
    if (entrant && entrant->playerId == 0) {
        entrant->playerId = call.playerId;
        call.database.save(*entrant);
    }
    return entrant;
}

Answer getUser(Call& call)
{
    const auto entrant = findNamed(call);
    if (!entrant)
        return Refusal{ErrorCode::PlayerNotFound};
    return {{"score", entrant->points}, {"rank", rankOf(*entrant, rivals(call))}};
}

// A lost fight costs points.
Answer postScore(Call& call)
{
    auto entrant = findNamed(call);
    const auto points = readAmount(call.body["Duration"]);
    if (!entrant || entrant->playerId != call.playerId || !points || *points > mostPoints)
        return {{"status", false}};
    entrant->points += call.body["Status"].text() == "Win" ? *points : -std::min(*points, entrant->points);
    call.database.save(*entrant);
    return {{"status", true}};
}

// ---- Its pages. They are told "grovanta/" and the player's id.

std::string visitor(const Call& call)
{
    const std::string player = call.body["player"].text();
    return player.substr(player.find('/') + 1);
}

Page registration(Call& call)
{
    return Page::web({.title = {"Grovanta in the Myket League", "گروانتا در لیگ مایکت"},
                      .text = {"Win battles and quests, and climb the store's own ranking. A new round begins every "
                               "Monday.",
                               "در نبردها و مأموریت\u200Cها برنده شو و در رتبه\u200Cبندی فروشگاه بالا برو. "
                               "هر دوشنبه دور تازه\u200Cای شروع می\u200Cشود."},
                      .links = {{{"Sign up", "ثبت نام"},
                                 concat('/', signUpPath, '?', encodeForm({{"player", call.body["player"].text()}}))}}});
}

Page signUp(Call& call)
{
    const std::string storePlayerId = visitor(call);
    if (storePlayerId.empty())
        return Page::notFound();
    if (!findEntrant(call, storePlayerId)) {
        Entrant entrant{.storePlayerId = storePlayerId};
        call.database.save(entrant);
    }
    return Page::web({.title = {"Grovanta in the Myket League", "گروانتا در لیگ مایکت"},
                      .text = {"You are in. Good luck!", "ثبت نام شدی. موفق باشی!"},
                      .links = {{{"Back to the game", "بازگشت به بازی"}, "grovanta://open"}}});
}

Page leaderboard(Call& call)
{
    std::vector<Place> places = rivals(call);
    const auto entrant = findEntrant(call, visitor(call));
    const int ownRank = entrant ? rankOf(*entrant, places) : 0;
    // The marks keep the order of a line, whatever the script of the names.
    Bilingual list{"\u200E", "\u200F"};
    const auto add = [&list](int rank, const Place& place, const Bilingual& name) {
        list.en += concat(rank, ". ", name.en, "\u200E: ", place.points, '\n');
        list.fa += Toolbox::convertEnglishNumberToPersian(concat(rank, ". ", name.fa, "\u200F: ", place.points, '\n'));
    };
    if (entrant)
        places.insert(places.begin() + ownRank - 1, {"", entrant->points});
    for (int rank = 1; const Place& place : places) {
        if (rank <= shownRanks || rank == ownRank)
            add(rank, place, rank == ownRank ? Bilingual{"You", "تو"} : Bilingual::both(place.name));
        ++rank;
    }
    return Page::web({.title = {"Grovanta in the Myket League", "گروانتا در لیگ مایکت"}, .text = list});
}

} // namespace

void addStoreLeague(Routes& routes)
{
    routes.post(API_MyketGetUser, getUser);
    routes.post(API_MyketPostScore, postScore);
    routes.get(Url::parse(StoreLeaguePages::registration).path, registration);
    routes.get(Url::parse(StoreLeaguePages::leaderboard).path, leaderboard);
    routes.get(signUpPath, signUp);
}

} // namespace standin
