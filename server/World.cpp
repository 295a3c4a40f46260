/*
 * Fills a new database with computer players and their tribes, and then sees to the invite key and
 * the leagues. Players are made from the strongest to the weakest, a part of them is picked and
 * lightly mixed, and each tribe plan in turn takes the next few from that line. Whoever is left
 * over gets a name and stays alone. One random generator runs through all of it, so the order of
 * the steps is part of the result.
 */
#include "server/World.h"

#include "base/Strings.h"
#include "core/Tuning.h"
#include "server/ComputerPlayers.h"
#include "server/Leagues.h"
#include "server/Names.h"
#include "server/NewAccounts.h"

#include <span>

namespace standin {

namespace {

// With a fixed seed the same draws come each time. One draw more, or two in another order, changes
// everything that is made after it.
constexpr std::uint64_t seed = 1403;
constexpr int playerCount = 300;
constexpr char friendName[] = "Mother Melon";
constexpr char friendInviteKey[] = "melon";

// A plan with a sample leaves name and motto null and its levels at 0. That works because
// fillTribe then calls provideTribe, and foundTribe, which reads them, is left out.
struct TribePlan {
    const char* name;
    const char* motto;
    const char* chief;
    TribeStatus status;
    int members;
    // Room for five members with each level, and for five more.
    int mainhallLevel;
    // Whose tribe it is to be. He brings its name, its motto and its buildings.
    const SamplePlayer* sample = nullptr;
};

constexpr TribeStatus open = Tribe_Status_Open;
constexpr TribeStatus byRequest = Tribe_Status_Invite_Only;
constexpr TribeStatus closed = Tribe_Status_Closed;

// The strongest first. The Tight Bunch is full.
constexpr TribePlan tribePlans[] = {
    {"Top Bananas", "The pick of the bunch.", "His Ripeness", closed, 12, 9},
    {"یاقوت\u200Cهای یلدا", "صد دانه یاقوت، همه آماده جنگ!", "انارشاه", byRequest, 14, 8},
    {"Hard Core", "We never give up a pip.", "Core Blimey", byRequest, 11, 6},
    {"پهلوانان جالیز", "ما به شرط چاقو می\u200Cجنگیم.", "رستمِ جالیز", open, 13, 6},
    {"The Great Grapes", "Crush us, and we only get better.", "Raisin Cain", open, 10, 5},
    {"پسته\u200Cهای خندان", "می\u200Cخندیم و می\u200Cبریم.", "پسته\u200Cخان خندان", closed, 9, 4},
    {"Melon Felons", "Wanted in seven orchards.", "Don Honeydew", byRequest, 10, 4},
    {"لشکر لواشک", "ترش، سفت و شکست\u200Cناپذیر.", "سرلشکر آلو", open, 12, 4},
    {"Pits of Doom", "Soft outside, stone within.", "Count Nectarine", closed, 7, 3},
    {"عیاران نارنجستان", "بوی بهارنارنج که آمد، فرار کن!", "نارنج عیار", byRequest, 10, 3},
    {"Zest Friends", "When life gives you lemons, enlist them.", "Sublime Lime", open, 12, 3},
    {"کمپوت\u200Cهای آهنین", "درِ ما به این راحتی باز نمی\u200Cشود.", "گیلاس زره\u200Cپوش", closed, 8, 2},
    {"The Tight Bunch", "Squeeze in, if you can.", "Big Squeeze", open, 10, 1},
    {"شبیخون شاتوت", "لکه ما پاک نمی\u200Cشود.", "شاتوت شبگرد", open, 11, 3},
    {"Pear Pressure", "Everybody else has joined.", "Pear Admiral", byRequest, 9, 2},
    {"هفت\u200Cمیوه", "هر که ویتامین دارد، بفرماید!", "بی\u200Cبی سنجد", open, 10, 2},
    {.chief = "Marmalade Maud", .members = 8, .sample = &samplePlayers[1]},
    {.chief = "Cherry Picker", .members = 8, .sample = &samplePlayers[0]},
    {"دار و دسته ترشی", "هفت سال صبر کرده\u200Cایم.", "سیر هفت\u200Cساله", byRequest, 9, 2},
    {"Berry Brave", "Small, round and not afraid.", "Straw Boss", open, 10, 2},
    {"چغاله\u200Cهای نترس", "کالیم، ولی کم نمی\u200Cآوریم.", "چغاله\u200Cخان", open, 9, 2},
    {"The Windfalls", "We fell for it. So can you!", "Fig Deal", byRequest, 7, 1},
    {"نوبرانه", "تازه رسیده\u200Cای؟ خوش آمدی!", "گوجه\u200Cسبز نمکی", open, 8, 1},
    {"Fresh Sprouts", "Beginners welcome. Bring your own water.", friendName, open, 6, 1},
};

bool isPersian(const char* name)
{
    // Only the first character counts, and any beyond ASCII passes for Persian. The name must not
    // be empty.
    return utf8::decode(name).front() > 0x7F;
}

// The strongest first, and evenly spread, so that a deck of any power finds as many of its kind. Their names come with
// their tribes.
std::vector<Account> makePlayers(Call& call, Random& random)
{
    std::vector<Account> players;
    for (int place = playerCount - 1; place >= 0; --place) {
        // Each place is stronger than the one below it by the same factor, from weakestDeck at
        // place 0 to strongestDeck at place 299. If the strongest were 100 times the weakest, the
        // middle would be about 10 times. The 1.0 keeps the division from being one of whole
        // numbers.
        const double power = weakestDeck * std::pow(strongestDeck / weakestDeck, place / (playerCount - 1.0));
        players.push_back(makeComputerPlayer(call, random, "", power));
    }
    return players;
}

// Those who are to be in tribes, roughly by strength. At every level some stay alone.
std::vector<Account*> chooseMembers(const Call& call, Random& random, std::vector<Account>& players)
{
    // These point into players, which must not grow or shrink while they are in use.
    std::vector<Account*> members;
    for (Account& player : players)
        if (player.level >= call.tuning.UnlockLevel_Tribe)
            members.push_back(&player);

    // The plans add up to 233 places. makeWorld cuts exactly that many from the line, so at least
    // as many players must have the level for tribes.
    std::size_t places = 0;
    for (const TribePlan& plan : tribePlans)
        places += plan.members;
    while (members.size() > places)
        members.erase(members.begin() + random.between(0, int(members.size()) - 1));

    // Swaps each with somebody at most 25 places further up: the one at place 100 goes to a place
    // from 75 to 100. So nobody climbs more than 25 places, and tribes near each other in the
    // table overlap in strength.
    constexpr int reach = 25;
    for (int place = 0; place < std::ssize(members); ++place)
        std::swap(members[place], members[random.between(std::max(0, place - reach), place)]);
    return members;
}

// With buildings and a treasury that suit its members.
TribeRecord foundTribe(Call& call, Random& random, const TribePlan& plan, std::span<Account*> members)
{
    int levels = 0;
    for (const Account* member : members)
        levels += member->level;
    // Each call draws anew, so the buildings differ. Ten members of level 40 give 400 / 10 / 8 =
    // 5, and with the draw 5 to 7. Initializers in braces run in the order they are written, which
    // keeps the draws in order too.
    const auto buildingLevel = [&] { return levels / plan.members / 8 + random.between(0, 2); };
    TribeRecord tribe{.name = plan.name,
                      .description = plan.motto,
                      .status = plan.status,
                      .gold = std::int64_t(levels) * random.between(200, 2'000),
                      .score = levels * 10 + random.between(0, 9),
                      .donatesNumber = levels / 10,
                      .defenseLevel = 1 + buildingLevel(),
                      .offenseLevel = buildingLevel(),
                      .cooldownLevel = buildingLevel(),
                      .mainhallLevel = plan.mainhallLevel};
    // fillTribe needs the id for the members, and the tribe has none before it is saved.
    call.database.save(tribe);
    return tribe;
}

// The strongest leads, unless a person does, and the next is his elder.
void fillTribe(Call& call, Random& random, const TribePlan& plan, std::span<Account*> members)
{
    const TribeRecord tribe = plan.sample ? provideTribe(call, *plan.sample) : foundTribe(call, random, plan, members);
    // Undoes the mixing within the tribe: the strongest were made first and have the lowest ids.
    std::ranges::sort(members, {}, &Account::id);
    members[0]->position = chiefOf(call, tribe) ? TribePosition::Elder : TribePosition::Chief;
    members[1]->position = TribePosition::Elder;
    if (isFreeName(call, plan.chief))
        giveName(*members[0], plan.chief);

    constexpr double sameScriptShare = 0.8;
    for (Account* member : members) {
        member->tribeId = tribe.id;
        // Raises the rest to Member and leaves the chief and the elders as they are.
        member->position = std::max(member->position, TribePosition::Member);
        // Four times in five the name is in the chief's script. The comparison turns the draw
        // around for an English chief: if it succeeds, the result is false, and so not Persian.
        if (member->name.empty())
            giveName(*member, inventName(call, random, isPersian(plan.chief) == random.chance(sameScriptShare)));
        call.database.save(*member);
    }
}

void makeWorld(Call& call)
{
    Random random(seed);
    std::vector<Account> players = makePlayers(call, random);
    std::vector<Account*> members = chooseMembers(call, random, players);
    // Each plan takes its members from the front, so the first tribes in the table get the
    // strongest.
    std::span<Account*> waiting = members;
    for (const TribePlan& plan : tribePlans) {
        fillTribe(call, random, plan, waiting.first(plan.members));
        waiting = waiting.subspan(plan.members);
    }
    for (Account& player : players) {
        if (player.tribeId == 0) {
            giveName(player, inventName(call, random, random.chance(0.5)));
            call.database.save(player);
        }
    }
}

// Somebody who plays alone has no friend to ask for an invite code.
void provideFriend(Call& call)
{
    // Runs at each start, also with a database that was filled before. A person of the same name
    // is passed over.
    for (Account& account : call.database.select<Account>("WHERE name = ? AND is_computer = 1", friendName)) {
        account.inviteKey = friendInviteKey;
        call.database.save(account);
    }
}

} // namespace

void provideWorld(Call& call)
{
    // A single computer player is enough to keep the world from being made again.
    if (call.database.count<Account>("WHERE is_computer = 1") == 0)
        makeWorld(call);
    provideFriend(call);
    beginLeagues(call);
}

} // namespace standin
