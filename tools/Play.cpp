#include "app/RunOptions.h"
#include "base/Files.h"
#include "core/FileNames.h"
#include "core/Tuning.h"
#include "model/Settings.h"
#include "server/Calendar.h"
#include "server/JoinServer.h"
#include "server/Load.h"
#include "server/NewAccounts.h"

#include <cstdio>
#include <stdexcept>

// What ./play runs once all is built. It sees that the stand-in server is running, makes the changes to its world that
// were asked for, and then turns into the game. So the game knows nothing of all this.
using namespace standin;

namespace {

constexpr const char* worldOptions = R"(  --level N           with --rich: puts that player at level N, from now on
  --skip-days N       moves the stand-in server's clock on, for good
)";

constexpr int highestLevel = 1000;
constexpr int mostDays = 3650;

struct Arguments {
    int level = 0;
    int days = 0;
    std::vector<std::string> forGame;
    std::string sampleKey;
    std::string documents;
};

// The game's words are checked here too, so that no days are skipped by a command that has to be typed again.
std::optional<Arguments> readArguments(const std::vector<std::string>& words, const BuildSettings& settings)
{
    Arguments arguments;
    for (auto word = words.begin(); word != words.end(); ++word) {
        const int number = word + 1 != words.end() && hasStandIn(settings) ? Json(word[1]).integer() : 0;
        if (*word == "--level" && number > 0 && number <= highestLevel)
            arguments.level = Json(*++word).integer();
        else if (*word == "--skip-days" && number > 0 && number <= mostDays)
            arguments.days = Json(*++word).integer();
        else
            arguments.forGame.push_back(*word);
    }
    const auto options = RunOptions::read(arguments.forGame, settings);
    if (!options || (arguments.level > 0 && options->sampleKey.empty()))
        return {};
    arguments.sampleKey = options->sampleKey;
    arguments.documents = options->documents;
    return arguments;
}

// A device that has another player keeps him, and the level would go to somebody who isn't in the window.
void checkPlaysSample(const Arguments& arguments)
{
    const Json settings = readJsonFile(arguments.documents + "/" + Path_SettingsFile);
    if (settings[Setting::restoreKey].text(arguments.sampleKey) != arguments.sampleKey)
        throw std::runtime_error("--level is for a sample player, but that folder has a player of its own.");
}

// Through the database, which the running server reads at every call.
void changeWorld(const Arguments& arguments, const BuildSettings& settings)
{
    const auto change = [&](Call& call) {
        if (arguments.level > 0) {
            Account account = accountOfRestoreKey(call, arguments.sampleKey).value();
            setLevel(call, account, arguments.level);
            // Members of a tribe see the school only as trainers.
            account.isCoach = arguments.level >= call.tuning.UnlockLevel_School;
            call.database.save(account);
        }
        skipDays(call.database, arguments.days);
    };
    if (!Server(optionsForThisMachine(settings)).perform(change))
        throw std::runtime_error("The stand-in's world could not be changed.");
}

} // namespace

int main(int argc, char** argv)
try {
    const BuildSettings settings = BuildSettings::load();
    const auto arguments = readArguments({argv + 1, argv + argc}, settings);
    if (!arguments) {
        std::fprintf(stderr, "usage: ./play [options]\n\n%s%s", RunOptions::describe(settings).c_str(),
                     hasStandIn(settings) ? worldOptions : "");
        return 2;
    }
    if (!hasStandIn(settings))
        turnInto("grovanta", arguments->forGame);

    if (const std::string complaint = complaintAbout(arguments->documents); !complaint.empty())
        throw std::runtime_error(complaint);
    if (arguments->level > 0)
        checkPlaysSample(*arguments);
    // The game holds it from here on, without knowing.
    FileLock windows = FileLock::ofWindows(settings.standIn);
    joinServer(settings.standIn, windows);
    if (arguments->level > 0 || arguments->days > 0)
        changeWorld(*arguments, settings);
    turnInto("grovanta", arguments->forGame);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
