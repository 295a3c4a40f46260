#include "features/chat/InboxView.h"

#include "core/Language.h"
#include "core/Palette.h"

InboxView::InboxView()
{
    add<Text>({}, {.text = Language["No messages"],
                   .size = 16,
                   .font = Font::Title,
                   .color = Palette::darkBlueColor,
                   .maxWidth = body.width - 40});
}
