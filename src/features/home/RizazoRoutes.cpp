#include "features/home/RizazoRoutes.h"

#include "features/home/HomeLayout.h"

namespace {

using enum RizazoRoute::Walk;
using enum RizazoRoute::Layer;

// The doorsteps. A walker there leaves the middle of the building free for a finger.
constexpr Point military = HomeLayout::military + Point{0, 17};
constexpr Point battle = HomeLayout::battle + Point{0, 11};
constexpr Point tribe = HomeLayout::tribe + Point{0, 11};
constexpr Point mine = HomeLayout::mine + Point{0, 14};
constexpr Point quest = HomeLayout::quest + Point{4, 12};
constexpr Point cards = HomeLayout::cards + Point{0, 9};
constexpr Point mail = HomeLayout::mail + Point{0, 18};

// Open ground, where a walker overlaps no building of any level and so changes its layer unseen.
constexpr Point leftOfQuest{100, 266};
constexpr Point rightOfQuest{196, 270};
constexpr Point belowSquare{282, 247};
constexpr Point leftOfShop{303, 264};
constexpr Point rightOfShop{396, 268};
constexpr Point aboveShop{392, 250};
constexpr Point belowTribe{394, 222};
constexpr Point byThePond{464, 244};

// clang-format off
const RizazoRoute routes[rizazoRouteCount] = {
    // 1, 2: along the lower road.
    {quest, {{right, 1800, {166, 318}, before, Easing::inQuad}, {right, 1000, {186, 326}}, {right, 2000, {216, 332}},
             {right, 1500, {238, 334}}, {back, 1500, cards, before, Easing::outQuad}}},
    {cards, {{left, 1500, {224, 333}, before, Easing::inQuad}, {left, 2000, {190, 327}}, {left, 2000, {162, 316}},
             {left, 1000, {150, 310}}, {back, 1500, quest, before, Easing::outQuad}}},
    // 3, 4: between the mailbox and the arena, behind the shop.
    {mail, {{left, 1000, {414, 296}, before, Easing::inQuad}, {left, 1300, rightOfShop},
            {left, 4000, {312, 263}, behind}, {left, 2000, belowSquare, behind},
            {left, 2000, battle, before, Easing::outQuad}}},
    {battle, {{front, 3000, belowSquare, before, Easing::inQuad}, {right, 2500, {312, 263}, behind},
              {right, 4000, rightOfShop, behind}, {right, 1500, {416, 299}},
              {back, 1500, mail, before, Easing::outQuad}}},
    // 5: a look at the garden.
    {battle, {{front, 1000, {260, 212}}, {left, 4000, {150, 213}}, {left, 2400, {84, 214}}, {back, 5000, {84, 214}},
              {right, 2400, {150, 213}}, {right, 4000, {260, 212}}, {back, 1500, battle}}},
    // 6: the guard of the square.
    {{344, 226}, {}, 20},
    // 7, 8: between the quest board and the tribe, behind the cards.
    {quest, {{right, 2400, rightOfQuest}, {right, 4000, leftOfShop, behind}, {right, 2000, {368, 212}},
             {back, 1000, tribe}}},
    {tribe, {{left, 1000, {366, 212}}, {left, 2000, leftOfShop}, {left, 4000, rightOfQuest, behind},
             {left, 2000, {154, 306}}, {back, 2000, quest}}},
    // 9: out of the wood and round the fort, to stay in the garden.
    {{202, 152}, {{front, 5000, {198, 182}, behind}, {left, 4000, {94, 188}, behind}}, 22},
    // 10, 11: from the fort to the arena and back, the long way round the quest board.
    {military, {{front, 1000, {152, 214}}, {left, 2000, {102, 222}}, {front, 2000, {100, 254}},
                {front, 2000, {98, 284}}, {front, 2000, {98, 284}}, {back, 1000, leftOfQuest, behind},
                {right, 4000, rightOfQuest, behind}, {right, 2000, {256, 220}}, {back, 2000, battle}}},
    {battle, {{front, 1000, {256, 218}}, {left, 2000, rightOfQuest}, {left, 4000, leftOfQuest, behind},
              {front, 1400, {98, 284}}, {front, 2000, {98, 284}}, {back, 2000, {100, 254}}, {back, 2000, {102, 222}},
              {right, 2000, {152, 214}}, {back, 1000, military}}},
    // 12, 13: between the tribe and the mine, behind the mailbox.
    {tribe, {{front, 3000, aboveShop}, {right, 2800, byThePond, behind}, {right, 1200, {478, 236}},
             {back, 2000, mine}}},
    {mine, {{front, 1000, {478, 236}}, {left, 1200, byThePond}, {left, 2800, aboveShop, behind}, {back, 3000, tribe}}},
    // 14, 15: between the cards and the mine, behind the shop.
    {cards, {{front, 2000, {242, 333}}, {right, 2000, {304, 333}}, {back, 3000, leftOfShop},
             {right, 3000, rightOfShop, behind}, {back, 3000, belowTribe, behind}, {right, 3000, {470, 230}},
             {back, 1000, mine}}},
    {mine, {{front, 1000, {470, 230}}, {left, 3000, belowTribe}, {front, 3000, rightOfShop, behind},
            {left, 3000, leftOfShop, behind}, {front, 3000, {304, 333}}, {left, 2000, {242, 333}},
            {back, 2000, cards}}},
};
// clang-format on

} // namespace

const RizazoRoute& rizazoRoute(int sequenceId)
{
    return routes[sequenceId - 1];
}
