/*
 * Sets a writing field above a list of chat lines and ties both to the message pipe. What is sent
 * goes from the field, past the check of the phone number, to the pipe; the list itself is filled
 * from the pipe's log, at first when `follow` is called and then at its signals. The kind of room
 * picks the signal, the log and the room to speak in, and these three must match.
 */
#include "features/chat/ChatRoom.h"

#include "core/Build.h"
#include "core/Dialogs.h"
#include "core/Network.h"
#include "features/chat/ChatEndpoints.h"
#include "features/chat/MessagePipe.h"
#include "features/navigation/AccountScenes.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"

namespace {

// Failures can't have the heading of the thanks, which says that the line is reported.
constexpr char lineTitle[] = "Chat Text";

void report(const ChatMessage& line)
{
    // The callback carries the hold on the activity indicator, so the hold lasts as long as the
    // request keeps the callback.
    const auto thank = [busy = activityIndicator.hold()](const Json&) {
        showSimpleDialog("Report a harmful message", "Message has been reported to the game administrators.");
    };
    network.request({.path = API_TribeReportChat,
                     .body = {{"player_name", line.sender}, {"message", line.text}, {"date", line.creationDate}},
                     .onFailure = showFailure(lineTitle),
                     .onReply = thank});
}

// The actions copy what they need from the line, because the list may be filled anew while the
// dialog is open.
void offerActions(const ChatMessage& line)
{
    showSimpleDialog({.title = lineTitle,
                      .text = "Choose action...",
                      .buttonText = "Copy",
                      .action = [text = line.text] { platform.desktop->setClipboard(text); },
                      .buttonText2 = "⚠ Report",
                      .action2 = [line] { report(line); }});
}

} // namespace

ChatRoom::ChatRoom(Size size, Kind kind) : kind_(kind)
{
    // With a height of 334 the list gets 300 and is centred at 17, and the field is centred at
    // -150, so that they meet at -133.
    const double linesHeight = size.height - ChatField::height;
    writer_ = add<ChatField>({0, (ChatField::height - size.height) / 2},
                             {.width = size.width - 12, .onSend = [this] { send(); }});
    lines_ = add<ChatLines>({0, (size.height - linesHeight) / 2},
                            {.size = {size.width, linesHeight}, .onLineTap = offerActions});
}

void ChatRoom::follow(const Life& shown)
{
    // Whoever comes back to the hub hears many lines at once.
    (kind_ == Kind::school ? MessagePipe.coachMessage : MessagePipe.message).connect(shown, [this] {
        // Each signal drops the refresh that still waits and orders a new one, so ten lines in one
        // go fill the list once.
        refreshing_.renew();
        stage.after(refreshing_, 0, [this] { refresh(); });
    });
    refresh();
}

void ChatRoom::refresh() const
{
    lines_->show(kind_ == Kind::school ? MessagePipe.coachMessages : MessagePipe.messages);
}

// In the game's home country only players with a verified number may talk.
void ChatRoom::send()
{
    // Until the number is verified the text waits in the field. The overlay's callback goes
    // straight to `publish`, which reads the field at that moment.
    if (Build::_serverType != "mycountry" || mainPlayer.mobileNumberVerified)
        publish();
    else
        scenes.showOverlay(GetPhoneNumberParams{.completionCallback = life.guard([this] { publish(); })});
}

// What can't be sent stays in the field.
void ChatRoom::publish() const
{
    TextField& field = *writer_->field;
    if (MessagePipe.say(field.text(), kind_ == Kind::school ? MessagePipe.schoolRoom() : MessagePipe.room()))
        field.setText({});
}
