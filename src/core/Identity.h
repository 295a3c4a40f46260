#pragma once

#include "base/BuildSettings.h"
#include "core/Build.h"

#include <string>

// Who this build is and whom it talks to. What a store type or a server type lacks is empty. The server may change the
// hub, the retry count and the five links (`applyAddresses`), and nothing else.
struct Identity {
    Identity(const BuildSettings& settings, const BuildConfiguration& build);

    // The store's number on the game server, as digits.
    std::string StoreID;
    // What product identifiers begin with.
    std::string App_UID;
    // The art folder as the server's file store names it: "Assets-SD/". Names in the code stand without it.
    std::string Path_Assets;

    // The game server's bare host name, and "https://host:port/".
    std::string API_Host;
    std::string API_Path;
    std::string API_Path_Secure;
    int API_RetryCount = 3;
    // The hub.
    std::string API_Chat_Host;
    int Chat_Port = 0;

    std::string Path_AppLinkInStore;
    std::string Social_SharingURL;
    std::string App_Website;
    std::string APP_FacebookPage = "https://social.grovanta.test/facebook";
    std::string APP_InstagramPage = "https://social.grovanta.test/instagram";

    std::string Crisp_Website_Id;
    std::string GameAnalytics_iOS_SecretKey;
    std::string Sibche_APIKey;
    std::string Sibche_APIPassword;
    std::string Sibche_BaseURL;
    std::string Sibche_BaseURLForPurchase;
    std::string TAPSELL_PLACEMENT_REWARDED;
    std::string ADIVERY_APP_ID;
    std::string ADIVERY_PLACEMENT_REWARDED;
    std::string UNITYADS_GAME_ID_ANDROID;
    std::string UNITYADS_GAME_ID_IOS;
    std::string ADMOB_APP_ID;
    std::string ADMOB_PLACEMENT_ID;
    std::string ADMOB_INTERSTITIAL_PLACEMENT_ID;
    std::string ADMOB_REWARDEDINTERSTITIAL_PLACEMENT_ID;

    // For a player whom the server sends to the Sibche store: from now on that is the game's store.
    void useSibcheStore();
    // For the next one, whom it may leave in the build's own.
    void leaveSibcheStore();

    // Where the store's own application can be installed from.
    const std::string& marketURL() const { return marketURL_; }

private:
    void setStore(const BuildConfiguration& build);
    void setServers(const ServerAddresses& addresses);
    void setServices(const BuildSettings& settings);

    std::string marketURL_;
};
