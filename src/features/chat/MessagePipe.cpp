#include "features/chat/MessagePipe.h"

#include "base/Log.h"
#include "base/Strings.h"
#include "core/Constants.h"
#include "features/chat/ChatButton.h"
#include "model/Player.h"
#include "ui/Screen.h"

HubPipe::HubPipe()
{
    screenEvents.chatButtonWanted.connect(life_, ChatButton::newOnScene);
}

void HubPipe::createHub()
{
    removeHub();
    log1("Creating chat hub with", Constants.API_Chat_Host);
    client = QuillhubClient::create(Constants.API_Chat_Host, Constants.Chat_Port);
}

void HubPipe::initHub()
{
    if (!client)
        return;
    client->subscribe(concat("user", mainPlayer.id));

    const std::optional<int> room = mainPlayer.tribe ? mainPlayer.tribe->id : mainPlayer.firstChatId;
    if (!room)
        return;
    client->subscribe(concat("tribe", *room));
    if (mainPlayer.trainer && mainPlayer.coachTribeID)
        client->subscribe(concat("tribe", *mainPlayer.coachTribeID));
}
