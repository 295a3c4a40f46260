/*
 * Hooks every feature listed here into the server's routes. The macro declares each function
 * inside `addFeatures()`, which makes it a member of namespace `standin`, so it must be defined
 * there and not in an unnamed namespace. A misspelled name still compiles, and only the linker
 * complains.
 */
#include "server/Routes.h"

// Declares a feature's function and calls it, so that a feature needs no header and only one line here.
#define FEATURE(addRoutes)                                                                                             \
    void addRoutes(Routes&);                                                                                           \
    addRoutes(routes)

namespace standin {

// In alphabetical order: `FEATURE(addGifts);`
void addFeatures(Routes& routes)
{
    // Each line becomes a declaration and a call, two statements, so a bare `if` before it would
    // not cover the call.
    FEATURE(addAccountDetails);
    FEATURE(addAchievements);
    FEATURE(addAdmissions);
    FEATURE(addAuction);
    FEATURE(addBattles);
    FEATURE(addBuildings);
    FEATURE(addCaptcha);
    FEATURE(addCards);
    FEATURE(addCatalogue);
    FEATURE(addChat);
    FEATURE(addCheckout);
    FEATURE(addDailyGold);
    FEATURE(addGoldenHour);
    FEATURE(addHeroes);
    FEATURE(addInbox);
    FEATURE(addLeagues);
    FEATURE(addLedger);
    FEATURE(addLiveBattleRivals);
    FEATURE(addLiveBattles);
    FEATURE(addLoad);
    FEATURE(addMembership);
    FEATURE(addOpponents);
    FEATURE(addOffers);
    FEATURE(addPacks);
    FEATURE(addPresence);
    FEATURE(addProducts);
    FEATURE(addProfiles);
    FEATURE(addQuests);
    FEATURE(addRankings);
    FEATURE(addRewards);
    FEATURE(addSchool);
    FEATURE(addSibche);
    FEATURE(addSmallTalk);
    FEATURE(addStartUp);
    FEATURE(addStoreLeague);
    FEATURE(addTraders);
    FEATURE(addTribes);
    FEATURE(addTutorial);
    FEATURE(addWebPages);
}

} // namespace standin
