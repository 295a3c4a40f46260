/*
 * Talks to the store's hub on the phone and to our own server, and keeps what they say about the
 * player. init() starts a chain: the hub says whether it is supported, is asked for the player's
 * id, and with that id the server is asked for score and rank. The answers end up in the public
 * fields, and rankFetched tells of a new rank. Where the chain breaks, a dialog may offer an
 * update or the registration. postScore() reports fights and, once connected, asks for the rank
 * again.
 */
#include "features/rankings/MyketGameHub.h"

#include "base/Codecs.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Network.h"
#include "core/ServerTime.h"
#include "core/Stores.h"
#include "features/rankings/RankingEndpoints.h"
#include "platform/Phone.h"

namespace {

constexpr char title[] = "لیگ مایکت";

void offerUpdate()
{
    showSimpleDialog({.title = title,
                      .text = "برای شرکت در لیگ مایکت نیاز است که نسخه مایکت خود را به روز رسانی نمایید",
                      .action = [] { phone.openURL(Stores::of(StoreType::myket).link); },
                      .buttonText2 = "Cancel"});
}

void offerRegistration()
{
    // Shown when he cancels the registration.
    const auto insist = [] { showSimpleDialog(title, "برای شرکت در لیگ مایکت نیاز است که ثبت نام کنید"); };
    showSimpleDialog({.title = title,
                      .buttonText = "ثبت نام",
                      .action = [] { MyketGameHub.registerIntent(); },
                      .buttonText2 = "Cancel",
                      .action2 = insist,
                      .imageName = "Liveops/myket_banner_dakheli.jpg",
                      .bgWidth = 400,
                      .bgHeight = 280});
}

void openPage(const char* address, const std::string& playerId)
{
    // The part in front of the id already contains an encoded slash, so just the id is encoded
    // here. Encoding the whole would turn its %2F into %252F.
    phone.openURL(concat(address, "grovanta%2F", percentEncode(playerId)));
}

} // namespace

bool StoreLeague::isActive() const
{
    return Constants.StoreCompeition_Myket_Active && Build::store().joinsMyketLeague;
}

Seconds StoreLeague::getRemainingTimeInSeconds() const
{
    // Before the start the end is already ahead, and would be counted down to without this test.
    // With the start an hour away the result is 0; once begun and with 90 seconds to go, it is 90.
    if (secondsLeft(Constants.StoreCompeition_Myket_StartTimestamp) > 0)
        return 0;
    return std::max<Seconds>(secondsLeft(Constants.StoreCompeition_Myket_EndTimestamp), 0);
}

void StoreLeague::init(bool silent)
{
    if (!platform.device.isAndroid())
        return showSimpleDialog("Device Required", "This function is only available on a real android device");
    // Set before the hub is asked, since the answers decide by it whether to show a dialog.
    isSilent_ = silent;
    // init() may be called again. With the old connection still in place, each answer would be
    // handled twice.
    listening_.renew();
    zarnNative.myketGamehubCallback.connect(listening_,
                                            [this](const std::string& method, const std::string& parameter) {
                                                myketGameHubGeneralCallback(method, parameter);
                                            });
    // Sent after connecting, so that even an immediate answer is heard.
    zarnNative.myketGameHub({{"operation", "Init"}});
}

void StoreLeague::myketGameHubGeneralCallback(const std::string& method, const std::string& parameter)
{
    log("The store's hub answers", method);
    // Each good answer starts the next step. Names that aren't listed here are logged and
    // otherwise ignored.
    if (method == "devApiSupported") {
        zarnNative.myketGameHub({{"operation", "GetGameId"}});
    } else if (method == "gameIdSucceeded") {
        UserGameId = parameter;
        refreshRankAndScore();
    } else if (method == "devApiNotSupported" || method == "gameIdFailed") {
        // The id, rank and score keep their last values; this flag alone tells that they no longer
        // hold.
        isConnected = false;
        if (method == "devApiNotSupported" && !isSilent_)
            offerUpdate();
    }
}

void StoreLeague::refreshRankAndScore()
{
    // Needs UserGameId. A failure leaves isConnected as it was.
    getUserInfo([this] { isConnected = true; },
                [this](const Failure& failure) {
                    if (isSilent_)
                        return;
                    // Without a line he may well be registered.
                    failure.isUnanswered ? showFailure(title)(failure) : offerRegistration();
                });
}

void StoreLeague::getUserInfo(Action onSuccess, FailureCallback onFailure)
{
    // onSuccess runs before the signal, so listeners to rankFetched already find isConnected set.
    // The rank may be missing, unlike the score: then MyketRank keeps its value and no signal is
    // sent. onSuccess is called without a test and must not be empty.
    const auto take = [=, this](const Json& data) {
        data["score"].into(MyketScore);
        onSuccess();
        if (data["rank"].into(MyketRank))
            rankFetched.emit();
    };
    network.request({.path = API_MyketGetUser,
                     .body = {{"UserGameId", UserGameId}},
                     .onFailure = std::move(onFailure),
                     .onReply = take,
                     .required = {"score"},
                     .isRepeatable = true});
}

void StoreLeague::postScore(int score, const std::string& status)
{
    const auto take = [this](const Json& data) {
        if (!data["status"].boolean())
            return log("The store league did not take the score");
        // It may have changed his rank.
        if (isConnected)
            getUserInfo([] {}, {});
    };
    // The score travels as "Duration". No failure handler is given, and unlike the question for
    // his rank this report isn't marked as repeatable.
    network.request({.path = API_MyketPostScore,
                     .body = Json{{"UserGameId", UserGameId}, {"Duration", score}, {"Status", status}},
                     .onReply = take});
}

void StoreLeague::registerIntent() const
{
    openPage(StoreLeaguePages::registration, UserGameId);
}

void StoreLeague::showTournamentRanking() const
{
    openPage(StoreLeaguePages::leaderboard, UserGameId);
}
