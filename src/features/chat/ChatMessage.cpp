/*
 * Makes, checks and orders chat lines. A line comes from the player's words or from a record,
 * which must pass a test of its types before its date, length, line breaks and wording are put
 * right. A system line travels in fixed words under a marked sender; the receiver puts it into its
 * own language and clears the sender. The log keeps lines sorted by date and without doubles.
 */
#include "features/chat/ChatMessage.h"

#include "base/Strings.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/Profanity.h"
#include "core/ServerTime.h"
#include "core/Toolbox.h"
#include "model/Player.h"
#include "scene/Stage.h"

namespace {

constexpr char systemSender[] = "#System Message";
// Text keys, with their blanks. Nothing else that a line holds is ever looked up.
constexpr std::string_view systemStart = "System ";
constexpr std::string_view systemDeeds[] = {" leave the chat", " left chat"};

// The device's notion of the server's clock may lag by the time that a load takes.
constexpr Seconds clockTolerance = 2;

// A thousand line breaks would push all else out of sight.
std::string inOneLine(std::string_view text)
{
    const auto breaksLine = [](char32_t character) {
        return character < U' ' || character == U'\u2028' || character == U'\u2029';
    };
    // Replaced in decoded form, because the two separators take several bytes each in UTF-8. Tabs
    // and other control characters become blanks as well.
    std::u32string characters = utf8::decode(text);
    std::ranges::replace_if(characters, breaksLine, U' ');
    return utf8::encode(characters);
}

// A line of `systemLine` in the reader's language; any other as it is.
std::string inOwnWords(const std::string& text)
{
    const std::size_t nameStart = text.find('"');
    const std::size_t nameEnd = text.rfind('"');
    // Equal positions mean no quotation mark at all or a single one. In `System "Kiwi77" left
    // chat` they are 7 and 14, and the deed is the rest from 15 on, with its leading blank.
    // Searching for the last mark keeps a name whole that has such marks in it.
    if (nameStart == nameEnd || text.substr(0, nameStart) != systemStart)
        return text;
    const std::string deed = text.substr(nameEnd + 1);
    if (std::ranges::find(systemDeeds, deed) == std::end(systemDeeds))
        return text;
    return concat(Language[std::string(systemStart)], text.substr(nameStart, nameEnd + 1 - nameStart), Language[deed]);
}

bool isChatLine(const Json& record)
{
    // These six must be there with the right type; the other fields may be absent.
    const auto isNumber = [&record](const char* key) { return record[key].asNumber().has_value(); };
    const auto isText = [&record](const char* key) { return record[key].asText().has_value(); };
    return std::ranges::all_of(std::initializer_list{"creationDate", "id", "timestamp", "messageType"}, isNumber) &&
           std::ranges::all_of(std::initializer_list{"sender", "text"}, isText);
}

} // namespace

ChatMessage ChatMessage::fromPlayer(std::string text)
{
    return {.text = std::move(text),
            .sender = mainPlayer.name,
            .creationDate = serverNow(),
            .id = platform.wallClock(),
            .timestamp = stage.now(),
            .avatarId = mainPlayer.avatarId};
}

ChatMessage ChatMessage::systemLine(std::string_view deed)
{
    // The blank before the deed is added at this point, so `deed` comes without one: "left chat"
    // then matches " left chat" at the receiver.
    ChatMessage line = fromPlayer(concat(systemStart, '"', mainPlayer.name, "\" ", deed));
    line.sender = systemSender;
    line.avatarId.reset();
    line.isLiveBattle = true;
    return line;
}

std::optional<ChatMessage> ChatMessage::fromRecord(const Json& record)
{
    if (!isChatLine(record))
        return {};
    auto line = record.as<ChatMessage>();
    // With the server's clock at 1000, a line dated 5000 becomes 1002 and one dated 900 stays.
    // Otherwise a date far ahead would hold its line at the top of the log.
    line.creationDate = std::min(line.creationDate, serverNow() + clockTolerance);
    for (std::string* words : {&line.sender, &line.text})
        *words = inOneLine(Toolbox::utf8sub(*words, 1, Constants.Messages_MessageMaxLength));
    line.text = cleanOfProfanity(line.text);
    // Both marks are needed: without the one for a live battle the line keeps its sender and its
    // words.
    if (line.sender == systemSender && line.isLiveBattle.value_or(false)) {
        line.sender.clear();
        line.text = inOwnWords(line.text);
    }
    return line;
}

bool ChatLog::add(ChatMessage line)
{
    if (std::ranges::any_of(lines_, [&line](const ChatMessage& known) { return known.isSameAs(line); }))
        return false;
    // The place is before the first line that isn't newer, so among equal dates the latest to
    // arrive comes first: a new 7 goes ahead of both in 9, 7, 7, 3. If a full log has no such
    // line, the new one is the oldest and is turned away.
    const auto place = std::ranges::find_if(
        lines_, [&line](const ChatMessage& known) { return known.creationDate <= line.creationDate; });
    if (place == lines_.end() && std::ssize(lines_) == capacity)
        return false;
    lines_.insert(place, std::move(line));
    if (std::ssize(lines_) > capacity)
        lines_.pop_back();
    return true;
}
