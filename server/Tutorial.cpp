/*
 * Keeps each player's place in the tutorial and changes some rules of play for its lessons.
 * beginTutorial puts an account at the first step with a trainer and a set of switches. From then
 * on the client reports its steps through the one route here, and describeTutorial gives the
 * stored state back. The other functions decide from switches, levels and the step what a lesson
 * needs: a hero, a lost quest, more experience, nectar or a pair of cards.
 */
#include "server/Tutorial.h"

#include "core/Tuning.h"
#include "data/TutorialData.h"
#include "features/tutorial/TutorialEndpoints.h"
#include "rules/Amounts.h"
#include "server/Catalogue.h"
#include "server/Chat.h"
#include "server/ComputerPlayers.h"

namespace standin {

namespace {

constexpr int firstStep = 50;
// The lesson on evolution ends before it.
constexpr int stepAfterEvolution = 2100;
constexpr int evolutionLevel = 6;
constexpr char evolutionFruit[] = "Apple";

constexpr char heroAfterSecondQuest[] = "hero_tutorial_at_second_quest";
constexpr int hopelessQuest = 2;

// The game begins in Persian in the home country, summer and winter, and in English elsewhere.
bool beginsInPersian(const Call& call)
{
    // In minutes: 210 is UTC+3:30 and 270 is UTC+4:30. Only an exact match counts.
    constexpr int homeOffsets[] = {210, 270};
    return std::ranges::count(homeOffsets, call.utcOffset) > 0;
}

// A chief who has come far, and whose name the newcomer can read.
int findTrainer(Call& call)
{
    std::vector<int> trainers;
    for (const Account& player : computerPlayers(call))
        if (player.position == TribePosition::Chief && player.level >= call.tuning.UnlockLevel_School &&
            isPersian(player.name) == beginsInPersian(call))
            trainers.push_back(player.id);
    return trainers.empty() ? 0 : call.random.pick(trainers);
}

Json describeTrainer(const Call& call, int trainerId)
{
    const auto trainer = call.database.find<Account>(trainerId);
    if (!trainer)
        return {};
    return {{"name", trainer->name}, {"tribe_name", trainer->tribe(call).value_or(TribeRecord()).name}};
}

// The pointers lead into the account's own cards, so look them up again after giving any.
std::vector<const OwnedCard*> fruitsToEvolve(const Account& account)
{
    std::vector<const OwnedCard*> fruits;
    for (const auto& [id, card] : account.cards)
        if (card.isFree() && card.base().fruitKey() == evolutionFruit && catalogue().evolvesTo(card.base()))
            fruits.push_back(&card);
    return fruits;
}

// Nothing, or two.
std::vector<const OwnedCard*> findTwins(const Account& account)
{
    std::map<int, std::vector<const OwnedCard*>> byKind;
    for (const OwnedCard* card : fruitsToEvolve(account)) {
        // Two Apples are twins only if they share a baseId. The first kind to reach two ends the
        // search.
        auto& twins = byKind[card->baseId];
        twins.push_back(card);
        if (twins.size() == 2)
            return twins;
    }
    return {};
}

void giveTwins(Call& call, Account& account)
{
    // provideTwins comes here only when no two cards match, so one more copy of any fruit found
    // makes a pair. Without a fruit it takes two of the lowest kind.
    if (const auto fruits = fruitsToEvolve(account); !fruits.empty()) {
        account.giveCard(call, fruits.front()->base());
        return;
    }
    const BaseCard& lowest = kindOf(evolutionFruit, 1);
    account.giveCard(call, lowest);
    account.giveCard(call, lowest);
}

Answer setState(Call& call, Account& account)
{
    account.tutorialId = call.body["id"].integer();
    account.tutorialIndex = call.body["index"].integer();
    return {};
}

} // namespace

// The switches set here leave out more_xp, heroAfterSecondQuest and the two that end in "selected"
// and "animated". So by these alone a newcomer earns plain experience, isn't made to lose a quest,
// and waits for the hero's level.
void beginTutorial(Call& call, Account& account)
{
    account.tutorialId = firstStep;
    account.tutorialIndex = 1;
    account.trainerId = findTrainer(call);
    for (const char* name :
         {"retouched_tutorial", "hero_tutorial_at_first", "show_task_until_levelup", "better_quest_tutorial",
          "better_tutorial_steps", "better_league_tutorial", "better_enhance_tutorial", "better_tutorial_background"})
        account.switches.set(name, true);
}

bool isAtStartOfTutorial(const Account& account)
{
    return account.tutorialIndex == 1;
}

Json describeTutorial(const Call& call, const Account& account)
{
    // The last step does nothing: whoever stands there has had it all.
    static const std::vector<TutorialStep> steps = TutorialScript::read(builtInFile("TutorialData"))->steps;
    // Without a tutorial the id is 0, and the client is told the last step's id, with the number
    // of steps as the index.
    const bool isInTutorial = account.tutorialId > 0;
    Json data{{"tutorial_id", isInTutorial ? account.tutorialId : steps.back().id},
              {"tutorial_index", isInTutorial ? account.tutorialIndex : int(steps.size())},
              {"better_league_tutorial", true}};
    if (const Json trainer = describeTrainer(call, account.trainerId); !trainer.isNull())
        data.set("coach_info", trainer);
    for (const auto& [name, value] : account.switches.members())
        data.set(name, value);
    return data;
}

bool mayFightWithHero(const Call& call, const Account& account)
{
    const auto has = [&account](const char* name) { return account.switches[name].boolean(); };
    return account.level >= call.tuning.UnlockLevel_Hero || has(heroAfterSecondQuest) ||
           has("hero_tutorial_at_first_and_selected") || has("hero_tutorial_at_first_and_selected_and_animated");
}

bool mustLoseQuest(const Call& call, const Account& account)
{
    // All four must hold, so getting a hero or reaching his level ends it.
    return account.switches[heroAfterSecondQuest].boolean() && account.totalQuests == hopelessQuest &&
           account.level < call.tuning.UnlockLevel_Hero && account.heroes.empty();
}

std::int64_t experienceInGroup(const Account& account, std::int64_t experience)
{
    // 100 points become 130 with more_xp. For other accounts the amount stays untouched.
    constexpr double quickening = 1.3;
    return account.switches["more_xp"].boolean() ? wholeAmount(double(experience) * quickening) : experience;
}

std::int64_t nectarForLevelUp(const Call& call, int levelBefore, int levelNow)
{
    // Pays only for crossing the level. If that is 10, going from 9 to 10 or from 8 to 12 pays,
    // and from 10 to 11 doesn't.
    if (levelBefore >= call.tuning.UnlockLevel_HeroItems || levelNow < call.tuning.UnlockLevel_HeroItems)
        return 0;
    int cheapest = std::numeric_limits<int>::max();
    for (const auto& [id, item] : heroItemTable())
        if (item.category == HeroItemCategory::Minions)
            cheapest = std::min(cheapest, item.cost);
    return cheapest;
}

void provideTwins(Call& call, Account& account, Json& reply)
{
    if (account.tutorialId == 0 || account.tutorialId >= stepAfterEvolution || account.level < evolutionLevel)
        return;
    // claimOnce is asked only when there is no pair, so that the gift isn't used up on a player
    // who has his own.
    if (findTwins(account).empty() && account.claimOnce("twins to evolve"))
        giveTwins(call, account);
    // Searched anew, because the gift has changed the cards.
    Json twins = Json::array();
    for (const OwnedCard* card : findTwins(account))
        twins.push(account.describe(*card));
    if (twins.size() > 0)
        reply.set("tutorial_required_cards", twins);
}

void addTutorial(Routes& routes)
{
    routes.post(API_TutorialStateSet, withAccount(setState));
}

} // namespace standin
