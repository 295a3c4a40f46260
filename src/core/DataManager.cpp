#include "core/DataManager.h"

#include "base/Files.h"
#include "platform/Platform.h"

bool DataModules::Module::accepts(const Json& document) const
{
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
    const bool storedHolds = stored["version"].integer() > entry.version && accepts(stored["data"]);
    version = storedHolds ? stored["version"].integer() : entry.version;
    data = storedHolds ? stored["data"] : readJsonFile(platform.folders.assets + entry.builtInFile());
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

void DataModules::setFormCheck(std::string_view name, FormCheck check)
{
    if (Module* found = find(name)) {
        found->formCheck = std::move(check);
        found->isLoaded = found->isLoaded && found->accepts(found->data);
    }
}
