#pragma once

#include "base/Fields.h"

// Where the servers of one server type are found.
struct ServerAddresses {
    std::string apiHost{};
    int apiPort = 443;
    std::string hubHost{};
    int hubPort = 1337;

    void fields(auto& f)
    {
        f("apiHost", apiHost);
        f("apiPort", apiPort);
        f("hubHost", hubHost);
        f("hubPort", hubPort);
    }
};

// The hosts that the stand-in server plays. No name server knows them, and no authority vouches for them.
struct StandInSettings {
    // How their names end. Empty in a build for the real servers.
    std::string domain{};
    std::string address = "127.0.0.1";
    // Where the server keeps its database and its certificate. Empty for the usual place.
    std::string folder{};

    bool plays(const std::string& host) const { return !domain.empty() && host.ends_with("." + domain); }

    void fields(auto& f)
    {
        f("domain", domain);
        f("address", address);
        f("folder", folder);
    }
};

// What tells one build from another, from build-settings.json. The client and the stand-in server read the same file.
struct BuildSettings {
    std::string storeType{};
    std::string serverType{};
    std::string imageQuality{};
    std::string buildType{};
    // By server type.
    std::map<std::string, ServerAddresses> servers{};
    StandInSettings standIn{};
    // Keys shared with the servers, by their use. Never logged.
    std::map<std::string, std::string> keys{};
    // Identifiers of outside services, by name.
    std::map<std::string, std::string> services{};

    // Reads the file that the environment's GROVANTA_SETTINGS names, or else the one in the root folder.
    static BuildSettings load();

    // Empty if there is none of that name.
    std::string key(const std::string& use) const;
    std::string service(const std::string& name) const;

    void fields(auto& f)
    {
        f("storeType", storeType);
        f("serverType", serverType);
        f("imageQuality", imageQuality);
        f("buildType", buildType);
        f("servers", servers);
        f("standIn", standIn);
        f("keys", keys);
        f("services", services);
    }
};
