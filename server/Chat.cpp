/*
 * Carries the lines of chats between clients, computer players and the database. What a client
 * writes comes in through passOn, which tidies it and then publishes it; say and sayInBattle do
 * the same for computer players. A record with a channel belongs to a chat that lasts, whose lines
 * are kept, while one marked isLiveBattle is only published.
 */
#include "server/Chat.h"

#include "base/Log.h"
#include "base/Strings.h"
#include "core/Toolbox.h"
#include "core/Tuning.h"
#include "features/chat/ChatEndpoints.h"
#include "server/LiveBattles.h"
#include "server/Presence.h"

namespace standin {

namespace {

constexpr int keptLines = 40;
constexpr int longestSender = 64;
// Of the line that tells who has left a battle's chat.
constexpr char systemSender[] = "#System Message";

// Only what clients read, within its bounds.
Json tidied(const Call& call, const Json& record)
{
    // Fields that aren't named here are dropped, and long texts are cut. A date ahead of the
    // server's becomes now: 1000 turns into 900 if it is 900 here, while 800 stays.
    Json line{{"push_message_type", "chat"},
              {"messageType", record["messageType"].integer()},
              {"text", Toolbox::utf8sub(record["text"].text(), 1, call.tuning.Messages_MessageMaxLength)},
              {"sender", Toolbox::utf8sub(record["sender"].text(), 1, longestSender)},
              {"creationDate", std::min(record["creationDate"].int64(), call.now)},
              {"id", record["id"].int64()},
              {"timestamp", record["timestamp"].number()}};
    if (record.has("avatar_id"))
        line.set("avatar_id", record["avatar_id"].integer());
    return line;
}

// What a computer player says.
Json lineOf(const Call& call, const Account& speaker, const std::string& text)
{
    // The time serves as the id and the speaker's id as the timestamp, so lines that two computer
    // players say in the same second can still be told apart.
    return {{"push_message_type", "chat"},
            {"messageType", 1},
            {"text", text},
            {"sender", speaker.name},
            {"creationDate", call.now},
            {"id", call.now},
            {"timestamp", speaker.id},
            {"avatar_id", speaker.profile.avatarId}};
}

void keep(const Call& call, ChatLine line)
{
    // Saved first, so that the new line counts among those kept.
    call.database.save(line);
    // Skips the newest 40 of the channel and removes the rest: of 41 lines, the one with the
    // lowest id. SQLite takes an OFFSET only after a LIMIT, and -1 means none.
    for (const ChatLine& old : call.database.select<ChatLine>("WHERE channel = ? ORDER BY id DESC LIMIT -1 OFFSET ?",
                                                              line.channel, keptLines))
        call.database.remove(old);
}

// A client sends again what was on its way when its line to the hub broke.
bool isKept(const Call& call, const std::string& channel, const Json& record)
{
    return std::ranges::any_of(linesIn(call, channel), [&record](const ChatLine& line) {
        return std::ranges::all_of(std::initializer_list{"id", "timestamp", "sender"},
                                   [&](const char* key) { return line.record[key] == record[key]; });
    });
}

// Here nobody looks into it, but the server's log has it.
Answer reportLine(Call& call)
{
    const Json& body = call.body;
    if (!body.hasAll({"player_name", "message", "date"}))
        return Refusal{ErrorCode::Inconsistency};
    log("Player", call.playerId, "reports", body["player_name"].text(), body["date"].int64(), body["message"].text());
    return {};
}

} // namespace

std::vector<ChatLine> linesIn(const Call& call, const std::string& channel)
{
    return call.database.where<ChatLine>("channel", channel);
}

void say(Call& call, const Account& speaker, const std::string& channel, const std::string& text)
{
    const Json record = lineOf(call, speaker, text).set("channel", channel);
    keep(call, {.channel = channel, .computerId = speaker.id, .keptAt = call.now, .record = record});
    call.publish(channel, record);
}

void sayInBattle(Call& call, const Account& speaker, const std::string& channel, const std::string& text)
{
    call.publish(channel, lineOf(call, speaker, text).set("isLiveBattle", true));
}

void leaveBattleChat(Call& call, const Account& leaver, const std::string& channel)
{
    // Built as the leaver's own line, then stripped of his picture and given the system's name.
    // That name also keeps passOn from having such a line answered.
    Json line = lineOf(call, leaver, concat("System \"", leaver.name, "\" leave the chat"));
    line.erase("avatar_id");
    call.publish(channel, line.set("sender", systemSender).set("isLiveBattle", true));
}

bool isPersian(const std::string& text)
{
    return Toolbox::isStringPersianInAndroid(text);
}

std::optional<bool> speaksPersian(const std::vector<ChatLine>& lines, const std::string& name)
{
    // The newest line under that name decides, whatever the older ones were written in. Without a
    // line, a Persian name counts as a yes, but any other name proves nothing.
    for (const ChatLine& line : lines | std::views::reverse)
        if (line.sender() == name)
            return isPersian(line.text());
    return isPersian(name) ? std::optional(true) : std::nullopt;
}

void passOn(Call& call, const std::string& channel, const Json& record)
{
    if (!record.hasAll({"creationDate", "sender", "id", "text", "timestamp", "messageType"}))
        return;
    // Tidied before isKept compares it, because the kept lines were tidied too: a sender cut to 64
    // would never equal the uncut one.
    Json line = tidied(call, record);
    if (record.has("channel")) {
        // The channel that the caller names replaces whatever the record claims.
        line.set("channel", channel);
        // A repeated line is neither kept nor published a second time.
        if (isKept(call, channel, line))
            return;
        // Or anybody could fill the disk with rooms that he has thought up.
        if (isRoom(call, channel))
            keep(call, {.channel = channel, .keptAt = call.now, .record = line});
    } else {
        line.set("isLiveBattle", true);
        if (const std::string sender = line["sender"].text(); sender != systemSender)
            answerInBattle(call, channel, sender, line["text"].text());
    }
    call.publish(channel, line);
}

void addChat(Routes& routes)
{
    routes.post(API_TribeReportChat, reportLine);
}

} // namespace standin
