/*
 * Carries chat between the hub's client and the logs that the pages show. What the player writes
 * goes through `say` to the client; what comes in passes `messageCallback` and `takeLine`, which
 * choose the log, count the line as unread and then signal it. `createHub` makes the client and
 * `initHub` subscribes it, once the player's data is there to name the channels. `room_` is the
 * room subscribed now, while `room()` is the one the player should be in; `moveToRoom` brings them
 * together.
 */
#include "features/chat/MessagePipe.h"

#include "base/Log.h"
#include "base/Strings.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "features/chat/ChatButton.h"
#include "model/Player.h"
#include "model/Settings.h"

namespace {

constexpr int mostUnread = 20;

// Room 42 is "tribe42". Without an id the name is empty, which the callers take as no room.
std::string channelOfRoom(const std::optional<int>& id)
{
    return id ? concat("tribe", *id) : "";
}

std::string channelOfBattle(int id)
{
    return concat("livebattle", id);
}

} // namespace

HubPipe::HubPipe()
{
    screenEvents.chatButtonWanted.connect(life_, ChatButton::newOnScene);
    mainPlayer.tribeChanged.connect(life_, [this] { moveToRoom(); });
}

void HubPipe::createHub()
{
    // First, so that the old client's unsent lines are saved for the new one. The new client is
    // null without a host or port, hence the checks for it throughout.
    removeHub();
    log1("Creating chat hub with", Constants.API_Chat_Host);
    client = QuillhubClient::create(Constants.API_Chat_Host, Constants.Chat_Port);
}

void HubPipe::removeHub()
{
    if (!client)
        return;
    unsent_ = client->takeUnsent();
    unsentBy_ = mainPlayer.id;
    client.reset();
}

void HubPipe::initHub()
{
    if (!client)
        return;
    listenTo(concat("user", mainPlayer.id));
    enterRoom();
    coachMessages = {};
    if (mainPlayer.trainer && mainPlayer.coachTribeID)
        subscribeForCoachChat(*mainPlayer.coachTribeID);
    if (battleId_)
        listenTo(channelOfBattle(*battleId_));
    // After the subscriptions, and emptied by the exchange, so a second `initHub` doesn't send
    // them again. Lines of another player are dropped here, not sent in the new one's name.
    for (const Json& record : std::exchange(unsent_, {}))
        if (unsentBy_ == mainPlayer.id)
            client->publish(record);
}

void HubPipe::subscribeForBattleChat(int battleId)
{
    // Kept even without a client: `initHub` then subscribes to the battle when there is one.
    battleId_ = battleId;
    listenTo(channelOfBattle(battleId));
}

void HubPipe::unsubscribeForBattleChat(int battleId)
{
    battleId_.reset();
    if (!client)
        return;
    client->unsubscribeChannel(channelOfBattle(battleId));
    // A line to a battle's chat names no room, so one that still waits would end up in the next battle's.
    for (const Json& record : client->takeUnsent())
        if (record.has("channel"))
            client->publish(record);
}

void HubPipe::sayGoodbye()
{
    if (!client)
        return;
    // Remembered before it is sent, for `messageCallback` knows it by comparing the whole record.
    goodbye_ = Json::from(ChatMessage::systemLine("leave the chat"));
    client->publish(goodbye_);
}

void HubPipe::subscribeForCoachChat(int roomId)
{
    coachMessages = {};
    listenTo(channelOfRoom(roomId));
}

void HubPipe::unsubscribeForCoachChat(int roomId)
{
    // It may be the player's own room too.
    if (client && channelOfRoom(roomId) != room_)
        client->unsubscribeChannel(channelOfRoom(roomId));
}

std::string HubPipe::room() const
{
    return channelOfRoom(mainPlayer.tribe ? mainPlayer.tribe->id : mainPlayer.firstChatId);
}

std::string HubPipe::schoolRoom() const
{
    return channelOfRoom(mainPlayer.coachTribeID);
}

void HubPipe::markAsRead()
{
    setUnread(0);
    const Seconds before = settings[Setting::messageTimeStamp].int64();
    // The newest line is at the front of each log. With a mark of 100 and fronts of 140 and 120,
    // 140 is saved; the mark never goes back.
    Seconds newest = before;
    for (const ChatLog* chat : {&messages, &coachMessages})
        if (!chat->lines().empty())
            newest = std::max(newest, chat->lines().front().creationDate);
    if (newest != before)
        settings.saveSetting(Setting::messageTimeStamp, newest);
}

// True means that the client has been given the line, not that it has been delivered.
bool HubPipe::say(const std::string& text, const std::string& room)
{
    if (!client || room.empty())
        return false;
    ChatMessage line = ChatMessage::fromPlayer(text);
    line.channel = room;
    client->publish(Json::from(line));
    return true;
}

// All channels share one callback, and a subscription without one would silence them.
void HubPipe::listenTo(const std::string& channel)
{
    if (client)
        client->subscribe(channel, [this](const Json& record) { messageCallback(record); });
}

void HubPipe::moveToRoom()
{
    if (!client || room_ == room())
        return;
    // A trainer's old room may be his school as well, and then it must stay subscribed.
    if (!room_.empty() && !(mainPlayer.trainer && room_ == schoolRoom()))
        client->unsubscribeChannel(room_);
    enterRoom();
}

void HubPipe::enterRoom()
{
    // Set before subscribing, since `takeLine` turns away lines from any room but this one and the
    // school.
    room_ = room();
    messages = {};
    setUnread(0);
    if (room_.empty())
        return;
    listenTo(room_);
    if (!mainPlayer.tribe)
        sayHello();
}

// Once, by a player who has left his first tribe.
void HubPipe::sayHello()
{
    if (!settings[Setting::isFirst].boolean(true))
        return;
    say(Language["Hello"], room_);
    settings.saveSetting(Setting::isFirst, false);
}

void HubPipe::messageCallback(const Json& record)
{
    if (record == goodbye_)
        return;
    if (auto line = ChatMessage::fromRecord(record))
        takeLine(std::move(*line));
    else
        pushed.emit(record);
}

void HubPipe::takeLine(ChatMessage line)
{
    // Before the rooms are compared, for a battle's line names none.
    if (line.isLiveBattle.value_or(false)) {
        if (battleMessages.add(std::move(line)))
            battleMessage.emit();
        return;
    }
    const bool isForSchool = mainPlayer.trainer && line.channel == schoolRoom();
    // Something may still come from a room that the player has left.
    if (!isForSchool && (room_.empty() || line.channel != room_))
        return;
    // Worked out before the line is moved into its log. A line that the log refuses is neither
    // counted nor signalled.
    const bool isUnread = line.creationDate > settings[Setting::messageTimeStamp].int64();
    if (!(isForSchool ? coachMessages : messages).add(std::move(line)))
        return;
    if (isUnread)
        setUnread(std::min(unreadMessage + 1, mostUnread));
    (isForSchool ? coachMessage : message).emit();
}

void HubPipe::setUnread(int count)
{
    if (std::exchange(unreadMessage, count) != count)
        unreadChanged.emit();
}
