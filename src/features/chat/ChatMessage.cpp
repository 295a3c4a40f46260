#include "features/chat/ChatMessage.h"

#include "base/Strings.h"
#include "core/ServerTime.h"
#include "model/Player.h"
#include "scene/Stage.h"

ChatMessage ChatMessage::systemLine(std::string_view deed)
{
    return {.text = concat("System \"", mainPlayer.name, "\" ", deed),
            .sender = "#System Message",
            .creationDate = serverNow(),
            .id = platform.wallClock(),
            .timestamp = stage.now(),
            .isLiveBattle = true};
}
