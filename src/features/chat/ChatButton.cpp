/*
 * Puts a button at the lower left of a screen, shows the pipe's count of unread lines on it and
 * opens the messages at their chat tab. The label is set when the button is made and again at
 * every signal that the count has changed.
 */
#include "features/chat/ChatButton.h"

#include "core/CommonScenes.h"
#include "core/Language.h"
#include "features/chat/MessagePipe.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

namespace {

constexpr double margin = 17;

} // namespace

void ChatButton::newOnScene(Screen& screen)
{
    // Without a tribe the screen's `chatButton` is left as it was.
    if (mainPlayer.tribe)
        screen.chatButton = screen.add<ChatButton>({margin, stage.height() - margin});
}

ChatButton::ChatButton()
    : ZNButtonView({.imageName = "Navbar/GV-navbar-chat.png",
                    .size = {34, 34},
                    .label = Language.adjustNumber(MessagePipe.unreadMessage),
                    .labelColor = Color::grey(0.2),
                    .onRelease = openChat,
                    .id = "chatButton"})
{
    MessagePipe.unreadChanged.connect(life, [this] { updateText(); });
}

void ChatButton::openChat()
{
    scenes.gotoScene(MessagesParams{.selectedTab = MessagesParams::chatTab});
}

void ChatButton::updateText()
{
    setLabel(Language.adjustNumber(MessagePipe.unreadMessage));
}
