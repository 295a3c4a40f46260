/*
 * Serves each module's content from the newest source and fetches newer versions one at a time. A
 * module is loaded on first use, which settles its version; the built-in document is read only
 * when content is asked for and no stored download holds. An update run walks the list by
 * iterator, each reply starting the search for the next outdated module. The list is filled in the
 * constructor and doesn't grow afterwards, so those iterators stay valid between replies.
 */
#include "core/DataManager.h"

#include "base/Files.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/Network.h"
#include "platform/Platform.h"

bool DataModules::Module::accepts(const Json& document) const
{
    // Only a literal false is a refusal; a document without a "status" goes on to the other tests.
    const bool isRefusal = document["status"] == Json(false);
    return document.size() > 0 && !isRefusal && (!formCheck || formCheck(document));
}

std::string DataModules::Module::storedPath() const
{
    return platform.folders.documents + entry.name + ".data";
}

void DataModules::Module::load()
{
    if (std::exchange(isLoaded, true))
        return;
    const Json stored = readJsonFile(storedPath());
    // The stored version must be strictly higher. With 5 built in, a stored 5 is ignored and a
    // stored 6 is taken if its data passes.
    const bool storedHolds = stored["version"].integer() > entry.version && accepts(stored["data"]);
    version = storedHolds ? stored["version"].integer() : entry.version;
    data = storedHolds ? stored["data"] : Json();
}

// If the file can't be written, the download serves this run and is fetched again in the next.
void DataModules::Module::replace(Json document, int newVersion)
{
    data = std::move(document);
    version = newVersion;
    writeFile(storedPath(),
              Json{{"name", entry.name}, {"api", entry.api}, {"version", version}, {"data", data}}.dump());
}

DataModules::DataModules()
{
    for (const DataModuleEntry& entry : ModuleList)
        modules_.push_back({entry});
}

DataModules::Module* DataModules::find(std::string_view name)
{
    const auto found = std::ranges::find_if(modules_, [name](const Module& each) { return each.entry.name == name; });
    return found == modules_.end() ? nullptr : &*found;
}

const Json& DataModules::dataWithName(std::string_view name)
{
    static const Json nothing;
    Module* found = find(name);
    if (!found)
        return nothing;
    found->load();
    // Null means that `load` found no usable download, so the built-in file is read now and kept
    // for later calls.
    if (found->data.isNull())
        found->data = readJsonFile(platform.folders.assets + found->entry.builtInFile());
    return found->data;
}

int DataModules::moduleVersion(std::string_view name)
{
    Module* found = find(name);
    if (!found)
        return -1;
    found->load();
    return found->version;
}

void DataModules::checkForUpdates(const Json& latestVersions, Action onSuccess, FailureCallback onFailure)
{
    if (latestVersions.isNull())
        errorLog("module versions not provided");
    updateFrom(modules_.begin(), latestVersions, std::move(onSuccess), std::move(onFailure));
}

void DataModules::updateFrom(Modules::iterator first, const Json& latestVersions, Action onSuccess,
                             FailureCallback onFailure)
{
    const auto outdated = std::find_if(first, modules_.end(), [&](const Module& each) {
        // `moduleVersion` loads the module first, so a version downloaded in an earlier run counts
        // in the comparison.
        return latestVersions[each.entry.name].integer() > moduleVersion(each.entry.name);
    });
    if (outdated == modules_.end())
        return callIfSet(onSuccess);

    const std::string name = outdated->entry.name;
    log3(name + " has an update, calling API");
    network.plainNetworkRequest({.url = Constants.API_Path + outdated->entry.api}, [=, this](const HttpReply& reply) {
        auto document = Json::parse(reply.response);
        if (reply.isError || !document) {
            errorLog("Network error! Failed to Update " + name);
            return callIfSet(onFailure, Failure{"Network error"});
        }
        if (reply.isOk() && outdated->accepts(*document)) {
            // Records the version that was announced, not one from the document, so the next check
            // compares like with like.
            outdated->replace(std::move(*document), latestVersions[name].integer());
            moduleReplaced.emit(name);
        } else {
            errorLog("The server sent something else in place of the module", name);
        }
        // Goes on after this module even if its document was refused, so one run can't request the
        // same module twice.
        updateFrom(outdated + 1, latestVersions, onSuccess, onFailure);
    });
}

void DataModules::setFormCheck(std::string_view name, FormCheck check)
{
    if (Module* found = find(name)) {
        found->formCheck = std::move(check);
        // Content loaded before the check was set must pass it too. If it fails, the next access
        // loads again, refuses the stored file by the same check and falls back to the built-in
        // one.
        found->isLoaded = found->isLoaded && found->accepts(found->data);
    }
}
