#pragma once

#include "server/Account.h"

// The makers save the account that they give.
namespace standin {

// What every temporary name holds. The client asks for a real one as long as it sees it.
inline constexpr char temporaryNameMark[] = "NEWBIE";

// Somebody who has played for a while and has some of everything, for looking at all the screens. Each is the chief of
// a tribe of his own, so that two windows can fight each other.
struct SamplePlayer {
    // Of his restore key in the build settings.
    const char* keyName;
    const char* name;
    int avatarId;
    const char* tribe;
    const char* motto;
};

inline constexpr SamplePlayer samplePlayers[] = {
    {"samplePlayer", "Captain Kiwi", 110, "Fruit Salad", "Better together!"},
    {"secondSamplePlayer", "Major Mango", 301, "Jam Session", "We stick together."},
};

// Somebody with nothing but a level, of which `progress` is the part that is done.
Account openAccount(Call& call, int level, double progress);
// Somebody who begins now, under a temporary name.
Account makeNewPlayer(Call& call);
// The sample player's tribe. A computer player leads it until he comes.
TribeRecord provideTribe(Call& call, const SamplePlayer& sample);
Account makeSamplePlayer(Call& call, const SamplePlayer& sample);

// Puts the player at the start of that level, without what is still locked there.
void setLevel(Call& call, Account& account, int level);

} // namespace standin
