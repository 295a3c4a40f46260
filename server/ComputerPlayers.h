#pragma once

#include "server/Account.h"

// The players whom the server plays. They are ordinary accounts, marked `isComputer`. What they do is their habits,
// which each feature adds with its routes:
//
//     void collectAllGold(Call& call, Seconds since)
//     {
//         for (const Account& player : computerPlayers(call))
//             actAs(call, player.id, withAccount(collectGold));
//     }
//
//     routes.habit("collect gold", hour, collectAllGold);
namespace standin {

// The range of their decks' powers: from four of the weakest cards to four of almost the strongest.
inline constexpr double weakestDeck = 60;
inline constexpr double strongestDeck = 5.6e9;

// A fruit or a hero that has that power, or as near to it as any can come. The account isn't saved.
OwnedCard& giveCardOfPower(Call& call, Random& random, Account& account, bool isHero, double power);
// A name that nobody has, such as "Turbo Fig" or «پهلوان انجیر».
std::string inventName(const Call& call, Random& random, bool isPersian);
// He also gets the face of the fruit that it names, if there is one. The account isn't saved.
void giveName(Account& account, std::string name);
// Somebody without a tribe whose four best fruits have about that power, with a level, a league and belongings to
// match. He has an id, and the caller saves him.
Account makeComputerPlayer(Call& call, Random& random, std::string name, double deckPower);

std::vector<Account> computerPlayers(const Call& call);
// Whoever trades gives his weakest cards away, so that nobody hoards them. He isn't saved.
void dropSpareCards(Account& account);

// Has a handler answer that player as if he had sent the body. A refusal takes back only what the handler has done.
// An account that was read before is out of date afterwards.
Answer actAs(Call& call, int playerId, const Routes::Handler& handler, Json body = Json::object());

} // namespace standin
