/*
 * Keeps the game's constants current: what the last reply left on disk is laid over the built-in
 * values at construction, and each new reply is applied at once and then written to that same
 * file. The start-up chain passes success along as callbacks, from constants to language to cards,
 * and hands every step the same failure callback. The dumps turn the values back into JSON to list
 * them.
 */
#include "core/Constants.h"

#include "base/Files.h"
#include "base/Log.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Network.h"
#include "core/Toolbox.h"
#include "core/TuningOverride.h"
#include "platform/Platform.h"

namespace {

std::string storedPath()
{
    return platform.folders.documents + Path_ConstantsFile;
}

} // namespace

GameConstants::GameConstants() : Identity(platform.settings, globalPlace<BuildConfiguration>.object)
{
    log3("API Chat Host:", API_Chat_Host);
    // The file's addresses are applied only if `applyStoredConstants` has accepted its constants.
    if (const Json stored = readJsonFile(storedPath()); applyStoredConstants(*this, stored))
        applyAddresses(*this, stored);
}

void GameConstants::updateConstants(Action onSuccess, FailureCallback onFailure)
{
    log3("Updating constants");
    const auto fail = [onFailure](const Failure& failure) {
        log("Failed to fetch constants with error:" + failure.text);
        callIfSet(onFailure, failure);
    };
    const auto take = [=, this](const Json& data) {
        // An empty array passes like an object. Anything else fails here, before a value is
        // applied or the stored file is overwritten.
        if (!data.isObject() && data != Json::array())
            return fail({"Response did not contain data field"});
        Json record = applyServerConstants(*this, data);
        // The addresses join the constants in one record, because the constructor reads both from
        // the same file.
        for (const auto& [name, value] : applyAddresses(*this, data))
            record.set(name, value);
        writeFile(storedPath(), record.dump());
        callIfSet(onSuccess);
    };
    network.request({.path = API_Constants,
                     .body = {{"store_type", Build::store().name},
                              {"os_version", platform.device.platformVersion},
                              {"model", platform.device.model},
                              {"game_version", Toolbox::getAppVersion()},
                              {"constant_version", toText(version)}},
                     .onFailure = fail,
                     .onReply = take,
                     .isRepeatable = true});
}

void GameConstants::checkForUpdates(Action onSuccess, FailureCallback onFailure)
{
    // Looks at `updateCharacters` when this step runs, not when the chain starts, so it may still
    // be set in the meantime. Without it the chain ends in success.
    const Action updateCards = [=, this] {
        if (updateCharacters)
            updateCharacters(onSuccess, onFailure);
        else
            callIfSet(onSuccess);
    };
    updateConstants([=] { Language.updateLangeuages(updateCards, onFailure); }, onFailure);
}

std::string GameConstants::deviceSpecificFilePostfix() const
{
    // Height comes first: a content size 568 wide and 320 high gives "320x568".
    return deviceHeightSpecificFilePostfix() + "x" + deviceWidthSpecificFilePostfix();
}

std::string GameConstants::deviceWidthSpecificFilePostfix() const
{
    return toText(platform.device.contentSize().width);
}

std::string GameConstants::deviceHeightSpecificFilePostfix() const
{
    return toText(platform.device.contentSize().height);
}

void GameConstants::dumpConstants() const
{
    log1("         Constant version:", version);
    // Held in a local because the loop keeps a pointer to its members.
    const Json values = Json::from<Tuning>(*this);
    for (const Json::Object* group : {&values.members(), &otherValues})
        for (const auto& [name, value] : *group)
            log1(name + " :", value.dump());
    dumpTribeData();
}

void GameConstants::dumpTribeData() const
{
    log1("         Constant version:", version);
    const Json tables = tuningTables(*this);
    for (const auto& [name, rows] : tables.members()) {
        log1("     " + name + ":");
        for (const auto& [row, cells] : rows.as<std::map<int, Json>>())
            for (const auto& [member, value] : cells.members())
                log1(concat(row, ".", member, " :"), value.text());
    }
}
