/*
 * Wraps a named entry of the built-in sample table, turned back into text, in a reply of status
 * 200.
 */
#include "features/gallery/TestServer.h"

#include "base/Strings.h"
#include "data/Table.h"

#include <stdexcept>

HttpReply TestServer::reply(std::string_view name)
{
    const Json samples = builtInFile("SampleReplies");
    if (!samples.has(name))
        throw std::invalid_argument(concat("there is no sample reply ", name));
    return {.status = 200, .response = samples[name].dump()};
}
