#pragma once

#include "base/BuildSettings.h"
#include "platform/Transport.h"

// The real network, with every server's certificate checked. The stand-in's hosts are sought at its address, past any
// proxy, and must show its certificate, which counts for no other host.
std::unique_ptr<Transport> makeSystemTransport(StandInSettings standIn);
