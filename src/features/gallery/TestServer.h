#pragma once

#include "platform/Transport.h"

#include <string_view>

// Sample replies of a game server, for trying something without one. Nothing in the game asks for them.
namespace TestServer {

// By its name in assets/tables/SampleReplies.json, such as "getTestJson". Throws if there is none.
HttpReply reply(std::string_view name);

} // namespace TestServer
