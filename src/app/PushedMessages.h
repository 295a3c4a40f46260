#pragma once

#include "base/Life.h"

// Hears what the server pushes through the hub, chat aside, and hands it to the features that it concerns. A record
// that lacks what it should tell changes nothing.
class PushedMessages {
public:
    PushedMessages();

private:
    Life life_;
};
