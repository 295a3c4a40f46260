#include "platform/Folders.h"

#include "base/Files.h"
#include "base/Root.h"

#include <cstdlib>
#include <filesystem>
#include <pwd.h>
#include <unistd.h>

Folders Folders::with(std::string documents, std::string temporary)
{
    if (!documents.ends_with('/'))
        documents += '/';
    makeFolder(documents);
    // The stand-in's data lies there too. Earlier versions have left it open, and whoever can open a folder can hold up
    // all that is saved in it.
    std::error_code ignored;
    std::filesystem::permissions(usualDocuments(), std::filesystem::perms::owner_all, ignored);
    return {rootFolder() + "assets/", rootFolder() + "build/art/", std::move(documents), std::move(temporary)};
}

std::string Folders::usualDocuments()
{
    if (const char* dataHome = std::getenv("XDG_DATA_HOME"); dataHome && *dataHome)
        return std::string(dataHome) + "/grovanta/";
    const char* home = std::getenv("HOME");
    if (!home || !*home)
        if (const passwd* user = getpwuid(getuid()))
            home = user->pw_dir;
    return std::string(home ? home : ".") + "/.local/share/grovanta/";
}

std::string standInFolder(const StandInSettings& standIn)
{
    if (standIn.folder.empty())
        return Folders::usualDocuments() + "stand-in/";
    return standIn.folder.ends_with('/') ? standIn.folder : standIn.folder + '/';
}

std::string standInCertificate(const StandInSettings& standIn)
{
    return standInFolder(standIn) + "certificate.pem";
}
