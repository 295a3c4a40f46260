#include "server/StartUp.h"

#include "base/Files.h"
#include "base/Root.h"
#include "base/Strings.h"
#include "core/Endpoints.h"
#include "core/ModuleList.h"
#include "core/ServerKeys.h"
#include "core/Tuning.h"
#include "platform/Digest.h"
#include "server/Calendar.h"
#include "server/DailyGold.h"
#include "server/Inbox.h"

#include <filesystem>
#include <ranges>

// What a client asks for before it plays: constants, texts, data modules and pictures. All of it comes from the files
// that the client is built with.
namespace standin {

namespace {

// Every client reads all listed files at every load, so the list holds only the pictures that change with the offers.
constexpr const char* listedFolders[] = {"Bundle/", "Ladder/"};

std::string assetPath(const std::string& name)
{
    return rootFolder() + "assets/" + name;
}

std::string artPath(const std::string& name)
{
    return rootFolder() + "build/art/" + name;
}

std::optional<double> listEntry(const Tuning& tuning, const BuildingList& list, int level)
{
    if (list.kind == BuildingList::costs)
        return buildingGet(tuning.Building_UpgradeCosts, level)[list.type];
    if (list.kind == BuildingList::slots)
        return buildingGet(tuning.Building_MaxAssign, level)[list.type];
    const auto benefit = buildingGet(tuning.Building_Benefits, level)[list.type];
    if (!benefit || list.kind == BuildingList::capacities)
        return benefit;
    return list.kind == BuildingList::fractions ? *benefit / 100 : 1 - *benefit / 100;
}

Json buildingList(const Tuning& tuning, const BuildingList& list)
{
    Json entries = Json::array();
    for (int level = list.kind == BuildingList::factors ? 1 : 0; const auto entry = listEntry(tuning, list, level);
         ++level)
        entries.push(*entry);
    return entries;
}

// Clients ask for these in the middle of every load.
Answer constants(Call& call)
{
    noteLoadWasRead(call);
    noteCountWasRead(call);
    Json data = Json::from(tuningOfTheDay(call));
    data.set("version", toText(call.tuning.version));
    for (const ServerKey& entry : serverKeys) {
        data.set(entry.key, data[entry.name]);
        data.erase(entry.name);
    }
    for (const BuildingList& list : buildingLists)
        data.set(list.key, buildingList(call.tuning, list));
    Json times = Json::array();
    for (const auto& [row, time] : call.tuning.Golden_Times)
        times.push({{"start_time", time.startTime}, {"end_time", time.endTime}});
    return data.set("BONUS_TIMES", std::move(times));
}

// The built-in texts need no correction.
Answer languagePatch(Call&)
{
    return {};
}

Answer errorMessages(Call& call)
{
    const std::string language = call.body["lang_id"].text();
    if (language != "en-US" && language != "fa-IR")
        return Refusal{ErrorCode::Inconsistency};
    return readJsonFile(assetPath("texts/errors-" + language.substr(0, 2) + ".json"));
}

// Every device is to see the loading screen's new layout.
Answer chooseSplash(Call&)
{
    return {{"better_splash_screen", true}};
}

Page file(const std::string& path)
{
    const auto contents = readFile(path);
    if (!contents)
        return Page::notFound();
    Page page{*contents};
    if (path.ends_with(".json"))
        page.contentType = "application/json";
    return page;
}

Page imageConfig(Call&)
{
    Json files = Json::object();
    for (const std::string folder : listedFolders) {
        std::error_code ignored;
        for (const auto& entry : std::filesystem::directory_iterator(artPath(folder), ignored))
            if (const auto contents = readFile(entry.path()))
                files.set(folder + entry.path().filename().string(), md5Hex(*contents));
    }
    return Page::json(Answer{{"files", files}}.toReply());
}

// Clients ask with or without their name for the art folder in front.
Page poolFile(Call& call)
{
    std::string name = call.path.substr(std::string_view(API_ImageStorage).size());
    if (name.starts_with("Assets-SD/") || name.starts_with("Assets/"))
        name.erase(0, name.find('/') + 1);
    return isSafeFileName(name) ? file(artPath(name)) : Page::notFound();
}

} // namespace

Json modulesVersion()
{
    Json versions;
    for (const DataModuleEntry& entry : ModuleList)
        versions.set(entry.name, entry.version);
    return versions;
}

void addStartUp(Routes& routes)
{
    routes.postForAnyone(API_Constants, constants);
    routes.postForAnyone(API_LanguageUpdate, languagePatch);
    routes.postForAnyone(API_Get_Error_Messages, errorMessages);
    routes.postForAnyone(API_SET_SPLASH, chooseSplash);
    routes.get(API_ImageConfig, imageConfig);
    routes.get(API_ImageStorage, poolFile);
    // Backwards, so that of two modules that share a path the first is served.
    for (const DataModuleEntry& entry : ModuleList | std::views::reverse)
        routes.get(entry.api, [entry](Call&) { return file(assetPath(entry.builtInFile())); });
}

} // namespace standin
