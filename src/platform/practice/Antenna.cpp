/*
 * Sends requests down the line and holds their replies until its own `poll`, while a text message
 * in a reply's headers is emitted at once.
 */
#include "platform/practice/Antenna.h"

void Antenna::request(HttpRequest request, std::function<void(const HttpReply&)> onReply)
{
    line_->request(std::move(request), [this, onReply = std::move(onReply)](const HttpReply& reply) {
        for (const std::string& value : headerValues(reply.responseHeaders, TextMessage::headerName))
            textMessage.emit(TextMessage::fromHeader(value));
        // The reply is copied, for the queued action outlives this call.
        arrived_.push_back([onReply, reply] { onReply(reply); });
    });
}

void Antenna::poll()
{
    line_->poll();
    for (; !arrived_.empty(); arrived_.pop_front())
        shield(arrived_.front());
}
