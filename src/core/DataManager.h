#pragma once

#include "base/Global.h"
#include "base/Json.h"
#include "base/Signal.h"
#include "core/Failure.h"
#include "core/ModuleList.h"

// The current content of every data module: built in, or stored by an earlier download if that is newer, or just
// downloaded. A module is read when it is first asked for.
class DataModules {
public:
    // Says whether a document has the form of its module.
    using FormCheck = std::function<bool(const Json& data)>;

    DataModules();

    // Null for an unknown name. A download replaces the content in place, so keep no reference into it.
    const Json& dataWithName(std::string_view name);
    // -1 for an unknown name.
    int moduleVersion(std::string_view name);

    // Downloads, one after the other, the modules of which `latestVersions` names a newer version. One that breaks
    // off or is no JSON ends the run; what has come by then stays. One of another form is passed over, since asking
    // again would bring the same. With nothing to fetch, `onSuccess` runs inside this call.
    void checkForUpdates(const Json& latestVersions, Action onSuccess, FailureCallback onFailure);

    // A download or a stored file that fails the check is refused.
    void setFormCheck(std::string_view name, FormCheck check);

    // A download has replaced the module of this name.
    Signal<const std::string&> moduleReplaced;

private:
    struct Module {
        DataModuleEntry entry;
        FormCheck formCheck{};
        bool isLoaded = false;
        int version = 0;
        // Null while the built-in content has not been read.
        Json data{};

        bool accepts(const Json& document) const;
        std::string storedPath() const;
        void load();
        void replace(Json document, int newVersion);
    };

    using Modules = std::vector<Module>;

    Module* find(std::string_view name);
    void updateFrom(Modules::iterator first, const Json& latestVersions, Action onSuccess, FailureCallback onFailure);

    Modules modules_;
};

inline DataModules& DataManager = globalPlace<DataModules>.object;
