/*
 * Picks the root folder anew on each call, from the environment or else from the build.
 */
#include "base/Root.h"

#include <cstdlib>

std::string rootFolder()
{
    const char* chosen = std::getenv("GROVANTA_ROOT");
    return std::string(chosen ? chosen : GROVANTA_SOURCE_DIR) + '/';
}
