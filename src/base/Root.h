#pragma once

#include <string>

// The folder that holds build-settings.json, assets/ and build/art/, with a slash at its end: the checkout that the
// program was built in, unless the environment's GROVANTA_ROOT names another.
std::string rootFolder();
