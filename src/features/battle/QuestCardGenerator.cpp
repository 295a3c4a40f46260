#include "features/battle/QuestCardGenerator.h"

#include "model/Card.h"
#include "model/Player.h"

#include <array>

namespace {

constexpr int mostSkipped = 15;

// Stand-ins for a power that no kind of card has.
constexpr int weakestPower = 15;
constexpr int almond = 100;
constexpr int dragon = 386;

// The new card art has only a few fruits: grape and carrot, and for the weak ones orange and tomato.
constexpr std::array newArtCards{191, 128};
constexpr std::array weakNewArtCards{247, 296};

// The weakest first.
std::vector<const BaseCard*> kindsCovering(std::int64_t power)
{
    std::vector<const BaseCard*> kinds;
    for (const auto& [id, kind] : Card.baseCards())
        if (kind.power <= power && power <= kind.powerLimit)
            kinds.push_back(&kind);
    std::ranges::stable_sort(kinds, {}, &BaseCard::power);
    return kinds;
}

int chooseKind(std::int64_t power, int skipCount)
{
    const bool hasNewArt = mainPlayer.newCards && mainPlayer.showNewCards;
    const auto kinds = kindsCovering(power);
    // A skip count beyond the list ends at the strongest kind: of 3 kinds, 7 gives the third. With
    // the new art it plays no part.
    if (!kinds.empty())
        return hasNewArt ? dice.pick(newArtCards) : kinds[std::min<std::size_t>(skipCount, kinds.size() - 1)]->id;
    if (power >= weakestPower)
        return dragon;
    return hasNewArt ? dice.pick(weakNewArtCards) : almond;
}

} // namespace

std::vector<UserCard> QuestCardGenerator::generateCardSet(std::int64_t totalPower)
{
    std::array<std::int64_t, 4> parts{totalPower / 2, totalPower / 4, totalPower / 8};
    // The last part takes what the divisions drop. 100 gives 50, 25, 12 and 13, which is why they
    // are sorted before the ids are given.
    parts[3] = totalPower - parts[0] - parts[1] - parts[2];
    std::ranges::sort(parts, std::greater());

    std::vector<UserCard> cards;
    for (const std::int64_t part : parts) {
        cards.push_back(generateCard(part, dice.between(0, mostSkipped)));
        cards.back().id = int(cards.size());
    }
    return cards;
}

UserCard QuestCardGenerator::generateCard(std::int64_t power, int skipCount)
{
    return {.baseId = chooseKind(power, skipCount), .power = power};
}
