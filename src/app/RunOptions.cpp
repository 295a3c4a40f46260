#include "app/RunOptions.h"

#include "app/Launcher.h"
#include "app/Scenes.h"
#include "base/Files.h"
#include "core/CommonScenes.h"
#include "core/FileNames.h"
#include "core/Language.h"
#include "core/Stores.h"
#include "model/Settings.h"
#include "platform/Folders.h"
#include "scene/Stage.h"

#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

namespace {

constexpr const char* commonOptions = R"(  --lang fa|en        the language, from now on
  --size 1136x640     the window, in pixels
  --fullscreen        F11 switches to full screen and back
  --documents FOLDER  where this device keeps its files; another folder is another device
)";

constexpr const char* standInOptions =
    R"(  --rich              the sample player, on a device of his own; with --documents, the second sample player
  --store TYPE        appstore, bazar, google, iraqapps, myket, parsian, samsung, sibche, test, zarinpal or zarn
  --scene NAME        opens one of these after the load:
)";

bool isScene(const std::string& path)
{
    return std::ranges::count(sceneTable(), path, &SceneRow::path) > 0;
}

std::string listScenes()
{
    std::string lines;
    for (const SceneRow& row : sceneTable())
        lines += concat(std::string(24, ' '), split(row.path, '.').back(), '\n');
    return lines;
}

// A device that already has a player keeps it: its restore key may be written down nowhere else.
void offerRestoreKey(const std::string& key)
{
    // The file is read first, or a key that is stored only there would seem to be missing and be
    // replaced.
    settings.loadSettings();
    if (settings.restoreKey().empty())
        settings.keepRestoreKey(key);
}

// Whatever greets the player on his way home comes first.
void openOnceAtHome(const SceneRow& row)
{
    // The handler itself holds this Life, so the connection lasts until end() is called, just
    // before the scene opens. Later frames can't open it again.
    const auto waiting = std::make_shared<Life>(stage.life);
    stage.enterFrame.connect(*waiting, [waiting, row] {
        if (launcher.isAtWork() || scenes.currentPath() != HomeParams::scenePath || scenes.overlay())
            return;
        waiting->end();
        openScene(row, row.sampleParams());
    });
}

} // namespace

std::optional<RunOptions> RunOptions::read(std::span<const std::string> words, const BuildSettings& build)
{
    RunOptions options;
    bool isRich = false;
    for (auto word = words.begin(); word != words.end(); ++word) {
        const std::string& option = *word;
        if (option == "--fullscreen")
            options.window.isFullScreen = true;
        else if (option == "--rich" && hasStandIn(build))
            isRich = true;
        else if (++word == words.end())
            return {};
        else if (option == "--lang")
            options.language = *word;
        else if (option == "--documents")
            options.documents = *word;
        else if (option == "--size")
            options.window.size = Size::parse(*word);
        else if (option == "--store" && hasStandIn(build) && Stores::named(*word).type != StoreType::none)
            options.storeType = *word;
        else if (option == "--scene" && hasStandIn(build) && isScene(scenePathOf(*word)))
            options.scenePath = scenePathOf(*word);
        else
            return {};
    }
    // Decided after the loop, since --documents may come later than --rich. It also has to come
    // before the usual folder is filled in below, or the documents would never be empty here.
    if (isRich)
        options.sampleKey = build.key(options.documents.empty() ? "samplePlayer" : "secondSamplePlayer");
    if (options.documents.empty())
        options.documents = Folders::usualDocuments() + (isRich ? "sample-player/" : "");
    return options;
}

std::string RunOptions::describe(const BuildSettings& build)
{
    return concat(commonOptions, hasStandIn(build) ? standInOptions + listScenes() : "");
}

void RunOptions::applyToGame() const
{
    if (!language.empty())
        Language.setLanguagePrefrence(language);
    if (!sampleKey.empty())
        offerRestoreKey(sampleKey);
    if (const SceneRow* row = scenes.row(scenePath))
        openOnceAtHome(*row);
}

bool hasStandIn(const BuildSettings& build)
{
    return !build.standIn.domain.empty();
}

std::string complaintAbout(const std::string& documents)
{
    namespace fs = std::filesystem;
    // The uppermost folder that can't be entered, for those in it may be just as barred.
    std::error_code ignored;
    fs::path barred = fs::absolute(documents, ignored).lexically_normal();
    // Sudo may have made some folders on the way, but hardly all.
    bool isBelowOwnFolder = false;
    // Climbs from the folder itself towards the root, so a later hit replaces an earlier one. In
    // /home/a/b with a barred, b fails first and then a takes its place. The root has no relative
    // path and ends the loop.
    for (fs::path folder = barred; folder.has_relative_path(); folder = folder.parent_path()) {
        if (access(folder.c_str(), X_OK) != 0)
            barred = folder;
        struct stat found {};
        isBelowOwnFolder |= stat(folder.c_str(), &found) == 0 && found.st_uid == geteuid();
    }
    const std::string advice = concat("\nIf the game has run with sudo, this makes your files yours again:\n",
                                      "sudo chown -R $USER \"", barred.string(), '"');
    // A missing file is no reason to stop, as a new device has none. Only one that is there and
    // can't be read is.
    for (const char* name : {Path_SettingsFile, Path_PaymentsFile})
        if (const std::string path = fs::path(documents) / name; !isMissing(path) && !readFile(path))
            return concat("Can't read ", path,
                          ". It may hold your player or a payment, so the game doesn't start without it.",
                          isBelowOwnFolder ? advice : "");
    return "";
}

void chooseStore(const std::string& storeType, BuildSettings& build, Device& device)
{
    if (!storeType.empty())
        build.storeType = storeType;
    if (!Stores::named(storeType).sellsToIPhones)
        return;
    // From here on the device passes for an iPhone or stays an iPad. Both names start with "iP",
    // which makes the loader's request send an os_type of 1.
    device.platformName = "iPhone OS";
    device.platformVersion = "17";
    device.androidApiLevel.reset();
    if (device.model != "iPad")
        device.model = "iPhone";
}
