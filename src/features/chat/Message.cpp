/*
 * Fetches the two lists that the server keeps and turns their records into messages in the
 * player's language. `fetchMessages` does the work for both: it checks the reply, passes each
 * record to the reader it was given, and hands the finished list over. `readMessage` serves the
 * inbox, where the kind decides the sentence and what can be answered; `readBroadcast` serves the
 * chief's news and takes its words as they are. The sentences are made once per fetch, so a later
 * change of language doesn't reach them.
 */
#include "features/chat/Message.h"

#include "base/Log.h"
#include "base/Url.h"
#include "core/Language.h"
#include "core/LeagueName.h"
#include "core/Network.h"
#include "core/Toolbox.h"
#include "features/chat/ChatEndpoints.h"
#include "model/Card.h"
#include "model/Player.h"

namespace {

// What each kind keeps in these fields is told with `InboxKind`.
struct Record {
    int id = 0;
    InboxKind kind = InboxKind::Plain;
    std::string text{};
    std::string textFa{};
    std::string name{};
    // These two stay as `Json` until the kind is known: a donation reads the second as a 64-bit
    // amount, other kinds read plain integers.
    Json first{};
    Json second{};
    Seconds createdAt = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("message_type", kind);
        f("text", text);
        f("text_fa", textFa);
        f("strmetadata", name);
        f("intmetadata1", first);
        f("intmetadata2", second);
        f("created_at", createdAt);
    }
};

// In the language of the game, or else in the other.
const std::string& ownLanguageText(const Record& record)
{
    // With "fa" and an empty `text_fa`, `text` is shown. The result refers into the record, so it
    // mustn't outlive it.
    const bool isPersian = Language.lang == "fa";
    const std::string& own = isPersian ? record.textFa : record.text;
    const std::string& other = isPersian ? record.text : record.textFa;
    return own.empty() ? other : own;
}

// The mark keeps the direction of a sentence that begins with a name in another script.
std::string sentence(std::string_view key, const std::vector<Placeholder>& arguments)
{
    return (Language.isLanguageRightToLeft() ? "\u200F" : "\u200E") + Language.localizedString(key, arguments);
}

// " (Rank: 1,200, Level: 31)", or nothing if the server doesn't tell.
std::string standing(const std::string& rank, const std::string& level)
{
    if (rank.empty())
        return "";
    std::string text = concat(Language["Rank"], ": ", Toolbox::stringThousandCommaSeperated(rank));
    if (!level.empty())
        text += concat(", ", Language["Level"], ": ", level);
    return Language.adjustNumber(concat(" (", text, ")"));
}

std::string namesOfCards(const std::vector<int>& ids)
{
    // A card that the game doesn't know is logged and passed over, and the comma depends on what
    // is already there: of three cards with the middle one unknown, "A, C" remains.
    std::string names;
    for (const int id : ids) {
        if (const BaseCard* card = Card.baseCardWithId(id))
            names += (names.empty() ? "" : Language.adjustNumber(", ")) + card->name;
        else
            log("League reward references unknown base card id:", id);
    }
    return names;
}

// `name` is a person, a tribe or, for a league prize, a list of cards. A kind without a case here
// ends with an empty text, for which `fetchMessages` puts a general one.
std::string wordsOf(const Record& record)
{
    const auto& name = record.name;
    switch (record.kind) {
    case InboxKind::Plain:
    case InboxKind::OtherPlain: return record.text;
    case InboxKind::Announcement:
    case InboxKind::Note: return ownLanguageText(record);
    case InboxKind::JoinRequest: {
        // For this kind the two text fields carry numbers: `text` the rank and `textFa` the level.
        // Unless both are there, neither is shown.
        const bool isTold = !record.text.empty() && !record.textFa.empty();
        return sentence("wants to join tribe", {{"name", name}}) + (isTold ? standing(record.text, record.textFa) : "");
    }
    case InboxKind::Admission: return sentence("You have been approved to join tribe", {{"tribe", name}});
    case InboxKind::Invitation: return sentence("Tribe invite message", {{"name", name}}) + standing(record.text, "");
    // One of three wordings, "Attacked message1" to "Attacked message3". The dice are thrown at
    // each fetch, so the same attack may read differently at the next visit.
    case InboxKind::Attack: return sentence(concat("Attacked message", dice.between(1, 3)), {{"name", name}});
    case InboxKind::Poke: return sentence("has poked you", {{"name", name}});
    case InboxKind::Kick: return sentence("Kick message", {{"name", name}});
    case InboxKind::Promotion:
        // The first number is the member whose rank has changed. He is addressed himself; anyone
        // else reads a report that takes his name from `text`.
        return record.first.integer() == mainPlayer.id
                   ? sentence("You have been promoted", {{"name", name}})
                   : sentence("Promote report", {{"elder", name}, {"victim", record.text}});
    case InboxKind::Demotion:
        return record.first.integer() == mainPlayer.id
                   ? sentence("You have been demoted", {{"name", name}})
                   : sentence("Demote report", {{"elder", name}, {"victim", record.text}});
    case InboxKind::InvitationTaken: return sentence("Tribe accept invite message", {{"name", name}});
    case InboxKind::NewMember: return sentence("New member report", {{"name", name}});
    case InboxKind::Donation:
        return sentence("Donate report", {{"name", name}, {"num", Language.mediumAmount(record.second.int64())}});
    case InboxKind::KickReport: return sentence("Kick report", {{"kicked", record.text}, {"kicker", name}});
    case InboxKind::LeaguePrize:
        // Here `name` is JSON, such as "[4,9]", with the ids of the cards won. If it can't be
        // parsed, an empty `Json` is read instead.
        return sentence("League Reward Message",
                        {{"round", record.second.integer()},
                         {"leagueName", leagueName(record.first.integer())},
                         {"rewards", namesOfCards(Json::parse(name).value_or(Json()).as<std::vector<int>>())}});
    }
    return {};
}

// Nothing for a kind that this version doesn't know.
std::optional<Message> readMessage(const Record& record)
{
    // The number comes from the server, so it may be none of the enum's. The check relies on
    // `Plain` being the lowest kind and `LeaguePrize` the highest: a kind added beyond them is
    // dropped until the bounds move too.
    if (record.kind < InboxKind::Plain || record.kind > InboxKind::LeaguePrize)
        return {};
    Message message{
        .id = record.id, .messageType = record.kind, .text = wordsOf(record), .creationDate = record.createdAt};
    if (record.kind == InboxKind::Announcement && isWebAddress(record.name))
        message.link = record.name;
    // The request carries the record's own id, by which `InboxView::decide` finds the message
    // again. An invitation leaves the requester unset, since just join requests offer a profile.
    if (record.kind == InboxKind::JoinRequest || record.kind == InboxKind::Invitation)
        message.request = {record.id, record.first.integer()};
    if (record.kind == InboxKind::JoinRequest) {
        message.request.requesterId = record.second.integer();
        message.requesterName = record.name;
    }
    return message;
}

// Whatever its number, it is only to be read.
std::optional<Message> readBroadcast(const Record& record)
{
    // The fixed kind keeps the inbox from offering buttons, even if the record's number is that of
    // a join request.
    return Message{.id = record.id,
                   .messageType = InboxKind::Note,
                   .title = record.name,
                   .text = ownLanguageText(record),
                   .creationDate = record.createdAt};
}

void fetchMessages(std::string_view path, std::optional<Message> (*read)(const Record&), OnMessages onSuccess,
                   FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        // A missing list is a failure, but an empty one is a success with no messages, which lets
        // the page say that there are none.
        if (!data["messages"].isArray())
            return callIfSet(onFailure, Failure{"Failed to fetch system messages"});
        std::vector<Message> messages;
        for (const Record& record : data["messages"].as<std::vector<Record>>()) {
            auto message = read(record);
            if (!message)
                continue;
            if (message->text.empty())
                message->text = Language["message not set"];
            messages.push_back(std::move(*message));
        }
        callIfSet(onSuccess, messages);
    };
    network.request({.path = path, .onFailure = onFailure, .onReply = take, .isRepeatable = true});
}

} // namespace

void fetchSystemMessages(OnMessages onSuccess, FailureCallback onFailure)
{
    fetchMessages(API_FetchSystemMessages, readMessage, std::move(onSuccess), std::move(onFailure));
}

void fetchTribeBroadcastMessages(OnMessages onSuccess, FailureCallback onFailure)
{
    // The server's own reasons are of no use to a reader of the news.
    const auto fail = [onFailure](Failure failure) {
        // A request that got no answer keeps its own text.
        if (!failure.isUnanswered)
            failure.text = "Network error";
        callIfSet(onFailure, failure);
    };
    fetchMessages(API_FetchTribeBroadcastMessages, readBroadcast, std::move(onSuccess), fail);
}
