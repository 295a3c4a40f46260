/*
 * Makes up accounts that the server plays itself, and lets them act through the same handlers as
 * other players. The wanted deck power becomes a standing from 0 to 1 and then a level, and from
 * these follow wealth, history, league, cards and hero. Names are invented separately and handed
 * in, and the fruit in a name decides the avatar. The account is passed from step to step by
 * reference, and some steps read what earlier ones have set. Nothing here saves a new account or
 * one that has lost cards.
 */
#include "server/ComputerPlayers.h"

#include "base/Strings.h"
#include "core/Tuning.h"
#include "data/ProfileTables.h"
#include "rules/Buildings.h"
#include "rules/Quests.h"
#include "server/Catalogue.h"
#include "server/Leagues.h"
#include "server/Names.h"
#include "server/NewAccounts.h"
#include "server/Profiles.h"

namespace standin {

namespace {

constexpr int highestLevel = 150;
// So that even the weakest are worth a scout.
constexpr int leastGold = 2'000;

// A fruit takes the place of the star.
constexpr const char* latinTitles[] = {
    "Sir *",      "Lady *",     "Baron *",    "Duchess *", "General *", "Sergeant *", "Sheriff *",  "Professor *",
    "Granny *",   "Uncle *",    "Turbo *",    "Grumpy *",  "Sneaky *",  "Mighty *",   "Dizzy *",    "Rowdy *",
    "Iron *",     "Flying *",   "Disco *",    "Tiny *",    "Pickled *", "Overripe *", "Rolling *",  "* the Bold",
    "* the Ripe", "* the Sour", "* of Steel", "* Bandit",  "* Cannon",  "* Thunder",  "* Surprise", "* on Toast",
};
constexpr const char* persianTitles[] = {
    "پهلوان *", "سردار *",        "ناخدا *", "کدخدا *", "شازده *", "اوستا *", "میرزا *", "سلطان *",
    "خاله *",   "عمو *",          "ننه *",   "داش *",   "* خان",   "* بانو",  "* قلقلی", "* دلاور",
    "* زبل",    "* ترش\u200Cرو",  "* آتشین", "* پرنده", "* خندان", "* اخمو",  "* نترس",  "* فلفلی",
    "* آبدار",  "* بی\u200Cهسته", "* کال",   "* شکمو",  "* طلایی", "* تیزپا", "* وروجک", "* خواب\u200Cآلو",
};

// With the free avatars that show it.
struct Fruit {
    const char* latin;
    const char* persian;
    // Must not be empty, because giveName divides by its size.
    std::vector<int> avatars;
};

const std::vector<Fruit> fruits{
    {"Almond", "بادام", {1, 501}},   {"Apple", "سیب", {2, 502}},     {"Banana", "موز", {3}},
    {"Blackberry", "تمشک", {4}},     {"Carrot", "هویج", {5}},        {"Cherry", "گیلاس", {6}},
    {"Coconut", "نارگیل", {7, 101}}, {"Corn", "ذرت", {8, 102}},      {"Cucumber", "خیار", {9, 103}},
    {"Date", "خرما", {10, 104}},     {"Eggplant", "بادمجون", {105}}, {"Fig", "انجیر", {106}},
    {"Garlic", "سیر", {107, 201}},   {"Grape", "انگور", {108, 202}}, {"Hazelnut", "فندق", {109, 203}},
    {"Kiwi", "کیوی", {110, 204}},    {"Lemon", "لیمو", {205}},       {"Mango", "انبه", {301}},
    {"Mushroom", "قارچ", {302}},     {"Olive", "زیتون", {303}},      {"Pineapple", "آناناس", {401}},
    {"Pistachio", "پسته", {402}},
};

// A deck, some weaker cards to change with, and one for the mine.
void giveFruits(Call& call, Random& random, Account& account, double cardPower)
{
    // The factors average 1, so the deck comes out near the wanted sum: with 1,000 a card, each
    // aims at 850 to 1,150.
    for (int count = Account::deckSize; count > 0; --count)
        giveCardOfPower(call, random, account, false, cardPower * random.real(0.85, 1.15));
    // At most 0.8 of a card's share, below the deck's 0.85, so that spare cards don't raise the
    // power of the best ones.
    for (int count = random.between(2, 5); count > 0; --count)
        giveCardOfPower(call, random, account, false, cardPower * random.real(0.2, 0.8));
    // Reads the mine's level, so giveWealth must have run before. The returned reference leads to
    // the card in the account, which is how the workplace gets there.
    if (account.mine.level > 0)
        giveCardOfPower(call, random, account, false, cardPower / 2).workplace = BuildingType::gold;
}

// He wears some of what his level allows.
void giveHero(Call& call, Random& random, Account& account, double cardPower)
{
    const BaseCard& kind = giveCardOfPower(call, random, account, true, cardPower * random.real(0.3, 0.8)).base();
    if (account.level < call.tuning.UnlockLevel_HeroItems)
        return;
    std::map<HeroItemCategory, int> counts;
    for (const auto& [id, item] : heroItemTable()) {
        int& count = counts[item.category];
        // The hero's rarity is the bound here, not the account's level. Each category is counted
        // by itself and stops at its own limit.
        if (item.unlock_level > kind.rarity || count == Heroes::itemsPerCategory || !random.chance(0.3))
            continue;
        account.heroItems.push_back(id);
        // The first item of a category gets position 1, and further ones get -1. The hero must
        // already have his entry in `heroes`.
        account.heroes.at(kind.id).items.push_back({.itemId = id, .position = ++count == 1 ? 1 : -1});
    }
}

// `standing` is 0 for the weakest player and 1 for the strongest.
void giveWealth(Call& call, Random& random, Account& account, double standing)
{
    const Tuning& tuning = call.tuning;
    // Grows with the square of the level: level 10 gives 3,000 to 12,000 on top of the least.
    account.gold = leastGold + std::int64_t(random.real(30, 120) * account.level * account.level);
    account.nectar = random.between(0, 5 * account.level);
    if (account.level >= tuning.UnlockLevel_Potions)
        account.potion = random.between(0, 20);
    // Below this level the mine and the bank stay as openAccount has left them.
    if (account.level < tuning.UnlockLevel_Mine)
        return;
    // Never below 1, though a low standing rounds to 0: 0.04 of 10 levels is 0.4.
    const auto levelUpTo = [standing](int last) { return std::max(1, int(std::lround(standing * last))); };
    account.mine = {.level = levelUpTo(tuning.Mine_Building_Max_Upgrade_level), .since = call.now};
    account.bank.level = levelUpTo(tuning.Bank_Building_Max_Upgrade_level);
    // Some share of what the bank holds at its level, which therefore has to be set first.
    account.bank.balance =
        std::int64_t(random.real() * double(Buildings::capacity(tuning, BuildingType::bank, account.bank.level)));
}

void giveHistory(Call& call, Random& random, Account& account)
{
    constexpr int longestAbsence = 3 * day;
    // As lastLoadAt isn't 0, payDailyReward doesn't take his next load for the first.
    account.updatedAt = account.lastLoadAt = call.now - random.between(0, longestAbsence);
    account.totalQuests = account.level * random.between(2, 5);
    account.q = Quests::counterAt(account.totalQuests);
    account.wonBattles = int(random.real(0.2, 0.6) * account.level * account.level);
    // Drawn from the victories, so he has always won at least as often as he has lost.
    account.lostBattles = int(random.real(0.1, 0.9) * account.wonBattles);

    // The leagues share the levels out as the standings do, so that none is empty.
    const int firstLevel = call.tuning.UnlockLevel_League;
    if (account.level >= firstLevel) {
        // The 1 added to the highest level keeps this below 1, so the league's id never falls to
        // 0. The exponent lifts the middle: halfway up the levels gives 0.62, not 0.5.
        const double climbed = std::pow(double(account.level - firstLevel) / (highestLevel + 1 - firstLevel), 0.7);
        account.leagueId = lowestLeague - int(climbed * lowestLeague);
        account.weeklyScore = random.between(0, 60);
    }
}

void giveLooks(Random& random, Profile& profile)
{
    static const auto moods = builtInTable<Mood>();
    // First a set, then a number within it that starts at 1. Sets are equally likely, however many
    // free avatars each has.
    const int set = random.between(0, int(freeAvatars.size()) - 1);
    profile.avatarId = set * Avatar::perSet + random.between(1, freeAvatars[set]);
    // Draws a position and takes the key found there, so the moods' ids needn't follow one
    // another.
    profile.moodId = std::next(moods.begin(), random.between(0, int(moods.size()) - 1))->first;
}

} // namespace

OwnedCard& giveCardOfPower(Call& call, Random& random, Account& account, bool isHero, double power)
{
    // The power that a card of this kind would end up with. If a kind ranges from 100 to 500 and
    // 620 is asked for, it gives 500, a gap of 120.
    const auto powerOf = [power](const BaseCard& kind) {
        return std::clamp(std::int64_t(power), kind.power, kind.powerLimit);
    };
    std::vector<const BaseCard*> nearest;
    std::int64_t smallestGap = std::numeric_limits<std::int64_t>::max();
    for (const auto& [id, kind] : catalogue().baseCards) {
        const std::int64_t gap = std::abs(powerOf(kind) - std::int64_t(power));
        if (kind.isHero != isHero || gap > smallestGap)
            continue;
        // A strictly smaller gap discards the kinds found so far, and an equal one joins them.
        // Every kind whose range includes the power has a gap of 0, so the choice among them is
        // random.
        if (std::exchange(smallestGap, gap) > gap)
            nearest.clear();
        nearest.push_back(&kind);
    }
    // The catalogue must have at least one kind of the wanted sort, or there is nothing to pick
    // from.
    OwnedCard& card = account.giveCard(call, *random.pick(nearest));
    card.power = powerOf(card.base());
    return card;
}

std::string inventName(const Call& call, Random& random, bool isPersian)
{
    // Numbers come in only when the plain names are running out.
    constexpr int plainTries = 50;
    // Ends only with a free name. The 32 titles and 22 fruits make 704 plain names in each
    // language; from the 51st try on, the try's number is appended, as in "Turbo Fig50".
    for (int tries = 0;; ++tries) {
        const char* title = isPersian ? random.pick(persianTitles) : random.pick(latinTitles);
        const Fruit& fruit = random.pick(fruits);
        const std::string name =
            replaceAll(title, "*", isPersian ? fruit.persian : fruit.latin) + (tries < plainTries ? "" : toText(tries));
        if (isFreeName(call, name))
            return name;
    }
}

void giveName(Account& account, std::string name)
{
    account.name = std::move(name);
    // The first match in the table's order wins. Case counts, so "Pineapple" isn't taken for
    // "Apple".
    const auto namesake = std::ranges::find_if(fruits, [&account](const Fruit& fruit) {
        return account.name.find(fruit.latin) != account.name.npos ||
               account.name.find(fruit.persian) != account.name.npos;
    });
    // The id chooses among the fruit's avatars, so the same name always gives him the same one: id
    // 7 with two avatars gets the second. Without a namesake he keeps the avatar he had.
    if (namesake != fruits.end())
        account.profile.avatarId = namesake->avatars[account.id % namesake->avatars.size()];
}

Account makeComputerPlayer(Call& call, Random& random, std::string name, double deckPower)
{
    // Power multiplies while levels add up, and the first levels go by fastest.
    const double standing =
        std::clamp(std::log(deckPower / weakestDeck) / std::log(strongestDeck / weakestDeck), 0.0, 1.0);
    const int level = int(std::lround(std::lerp(call.tuning.UnlockLevel_Battle, highestLevel, standing * standing)));

    Account account = openAccount(call, level, random.real(0, 0.9));
    account.isComputer = true;
    // The order matters: giveName replaces the avatar that giveLooks has drawn, and giveWealth
    // sets the mine's level, which giveFruits reads.
    giveLooks(random, account.profile);
    giveName(account, std::move(name));
    giveWealth(call, random, account, standing);
    giveHistory(call, random, account);
    giveFruits(call, random, account, deckPower / Account::deckSize);
    giveHero(call, random, account, deckPower / Account::deckSize);
    return account;
}

std::vector<Account> computerPlayers(const Call& call)
{
    return call.database.where<Account>("is_computer", true);
}

void dropSpareCards(Account& account)
{
    constexpr std::size_t mostCards = 12;
    // Heroes and cards that aren't free are passed over, so more than this may remain. The search
    // starts afresh each round, since a removal leaves the old pointer useless.
    while (account.cards.size() > mostCards) {
        const OwnedCard* weakest = nullptr;
        for (const auto& [id, card] : account.cards)
            if (card.isFree() && !card.base().isHero && (!weakest || card.power < weakest->power))
                weakest = &card;
        if (!weakest)
            return;
        account.removeCard(weakest->id);
    }
}

Answer actAs(Call& call, int playerId, const Routes::Handler& handler, Json body)
{
    // A copy, so the other id and body don't reach the caller's own call, while both write to the
    // same database.
    Call his = call;
    his.playerId = playerId;
    his.body = std::move(body);
    Answer answer;
    // The copy began with what the caller had already published, so its list replaces the caller's
    // and loses nothing. After a refusal it is dropped along with the writes.
    if (call.database.attempt([&] { return (answer = handler(his)).keepsChanges(); }))
        call.published = std::move(his.published);
    return answer;
}

} // namespace standin
