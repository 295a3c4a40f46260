/*
 * Puts a field for writing above the lines of one battle's chat and ties both to the shared
 * message pipe. Entering subscribes and shows what the pipe holds by then, and each further signal
 * shows its list anew. Leaving says goodbye before it unsubscribes.
 */
#include "features/livebattle/LiveBattleMessageView.h"

#include "features/chat/MessagePipe.h"

LiveBattleMessageView::LiveBattleMessageView(Size size, int battleId) : BaseView("battleChat"), battleId_(battleId)
{
    // With a height of 300 and a field of 30, the field's middle lies at -135 and that of the 270
    // high lines at 15, so the two meet without a gap.
    const double linesHeight = size.height - ChatField::height;
    writer_ = add<ChatField>({0, (ChatField::height - size.height) / 2},
                             {.width = size.width - 8, .onSend = [this] { send(); }});
    lines_ =
        add<ChatLines>({0, (size.height - linesHeight) / 2}, {.size = {size.width, linesHeight}, .hasSides = false});
}

void LiveBattleMessageView::enter(const Life& shown)
{
    MessagePipe.battleMessage.connect(shown, [this] { lines_->show(MessagePipe.battleMessages); });
    MessagePipe.subscribeForBattleChat(battleId_);
    lines_->show(MessagePipe.battleMessages);
}

void LiveBattleMessageView::leave() const
{
    MessagePipe.sayGoodbye();
    MessagePipe.unsubscribeForBattleChat(battleId_);
}

// What can't be sent stays in the field.
void LiveBattleMessageView::send() const
{
    TextField& field = *writer_->field;
    if (!hub)
        return;
    ChatMessage line = ChatMessage::fromPlayer(field.text());
    line.avatarId.reset();
    line.isLiveBattle = true;
    hub->publish(Json::from(line));
    field.setText({});
}
