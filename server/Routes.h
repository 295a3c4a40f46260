#pragma once

#include "base/BuildSettings.h"
#include "base/Random.h"
#include "base/Seconds.h"
#include "core/ErrorCode.h"
#include "platform/Transport.h"
#include "platform/practice/Content.h"
#include "server/Database.h"

#include <functional>
#include <map>
#include <string>

struct Tuning;

// All that a feature's file needs, but for its endpoints and the tuning. The file holds its handlers and one function,
// named in Features.cpp:
//
//     Answer redeemGift(Call& call)
//     {
//         const auto gift = call.database.findBy<Gift>("code", call.body["code"].text());
//         if (!gift)
//             return Refusal{ErrorCode::UnknownGift};
//         ...
//         return {{"added_gold", gift->gold}};
//     }
//
//     void addGifts(Routes& routes) { routes.post(API_RedeemGift, redeemGift); }
namespace standin {

class Hub;

// Who a new player is: one with the tutorial before him, or one who has had it and begins at the mine's level.
enum class Newcomers { Beginners, Graduates };

// One request, and what its handler works with. All that a handler does (records saved, records published, signing in)
// takes effect only if it answers without refusing, or with a refusal that `keepsChanges`.
struct Call {
    const BuildSettings& settings;
    // What the rules are played by. Clients get it as their constants.
    const Tuning& tuning;
    Database& database;
    Random& random;
    const Hub& hub;
    Seconds now = 0;
    // Of the server's time zone, in minutes east of UTC.
    int utcOffset = 0;
    Newcomers newcomers = Newcomers::Beginners;

    // Without the leading slash and the query.
    std::string path{};
    // What the envelope held; for a page, the fields of the query or the form. Always an object.
    Json body = Json::object();
    // By name.
    Json cookies{};
    // Whose session the cookie names; 0 for nobody's. Setting it signs that player in.
    int playerId = 0;
    // Of the restore key with which he has signed in.
    int keyId = 0;

    // Pushes a record to all who have subscribed to the channel.
    void publish(std::string channel, Json record) { published.emplace_back(std::move(channel), std::move(record)); }
    std::vector<std::pair<std::string, Json>> published{};
    // For the practice phone of the device that has asked.
    std::optional<TextMessage> textMessage{};
};

struct Refusal {
    int code = 0;
    // Fill the gaps in the code's text.
    Json::Array arguments{};
    // Sent in place of a code, for the few refusals that the client knows by their words.
    std::string text{};
    bool needsCaptcha = false;
    // What the handler has saved stays all the same: a wrong guess has to count.
    bool keepsChanges = false;
};

// The "data" of a success, or a refusal. `return {};` is a success with nothing to say.
struct Answer {
    Answer() = default;
    Answer(Json data) : data(std::move(data)) {}
    Answer(std::initializer_list<Json::Object::value_type> members) : data(members) {}
    Answer(Refusal refusal) : refusal(std::move(refusal)) {}

    // The reply as the client sees it once unscrambled: "status" with "data" or "error".
    Json toReply() const;
    bool keepsChanges() const { return !refusal || refusal->keepsChanges; }

    Json data = Json::object();
    std::optional<Refusal> refusal{};
    // Stands beside "data", unless it is null.
    Json metadata{};
};

// The answer to a request without the envelope.
struct Page {
    std::string body{};
    std::string contentType = "application/octet-stream";
    int status = 200;
    // "name=value", for the client to keep.
    std::string cookie{};

    static Page json(const Json& value) { return {value.dump(), "application/json"}; }
    // For the practice phone's browser and web pop-up.
    static Page web(const WebPage& page) { return json(Json::from(page)); }
    static Page notFound() { return {"Not found", "text/plain", 404}; }

    HttpReply toHttp() const;
};

// What the server answers. A later handler for the same path takes the place of an earlier one.
class Routes {
public:
    using Handler = std::function<Answer(Call&)>;
    using PageHandler = std::function<Page(Call&)>;
    using Job = std::function<void(Call&)>;
    using Habit = std::function<void(Call&, Seconds since)>;

    // A POST in the envelope. Whoever is not signed in is refused before the handler runs.
    void post(std::string_view path, Handler handler);
    // The same, open to anyone.
    void postForAnyone(std::string_view path, Handler handler);
    // A plain GET, open to anyone. A path that ends with a slash takes all that begins with it.
    void get(std::string_view path, PageHandler handler);
    // The same for a plain POST of a form.
    void postForm(std::string_view path, PageHandler handler);
    // Work that time brings about: auctions close, rounds end. Seconds may be skipped, and months, so go by
    // `call.now`, and do only once what has fallen due many times.
    void everySecond(Job job);
    // What the computer players do as time passes; ComputerPlayers.h has an example. It runs whenever the pause is
    // over, and makes up in one go for all the time since it last ran, be that months. The first time, `since` is now.
    // The database knows it by its name.
    void habit(std::string name, Seconds pause, Habit habit);

private:
    friend class Server;

    const PageHandler* findPage(const std::string& path) const;

    std::map<std::string, Handler> posts_;
    std::map<std::string, PageHandler> pages_;
    std::map<std::string, PageHandler> forms_;
    std::vector<Job> jobs_;
    std::vector<Job> habits_;
};

// Adds the routes of every feature.
void addFeatures(Routes& routes);

} // namespace standin
