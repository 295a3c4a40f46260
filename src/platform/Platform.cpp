/*
 * Works out the folders where the game finds its art and keeps its documents, and makes the
 * documents folder on the way.
 */
#include "platform/Platform.h"

#include "base/Files.h"
#include "base/Root.h"

#include <cstdlib>

Folders Folders::with(std::string documents, std::string temporary)
{
    if (!documents.ends_with('/'))
        documents += '/';
    makeFolder(documents);
    return {rootFolder() + "assets/", rootFolder() + "build/art/", std::move(documents), std::move(temporary)};
}

std::string Folders::usualDocuments()
{
    // A variable that is set but empty counts as unset.
    if (const char* dataHome = std::getenv("XDG_DATA_HOME"); dataHome && *dataHome)
        return std::string(dataHome) + "/grovanta/";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/grovanta/";
}
