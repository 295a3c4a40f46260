#include "server/Hub.h"

#include <algorithm>

namespace standin {

namespace {

constexpr std::size_t mostChannelsOfALine = 64;

} // namespace

std::shared_ptr<Hub::Line> Hub::connect()
{
    std::erase_if(lines_, [](const auto& line) { return line.expired(); });
    auto line = std::make_shared<Line>(Line{.reader = HubFrameReader(key_)});
    lines_.push_back(line);
    return line;
}

void Hub::receive(Line& line, std::string_view bytes)
{
    line.reader.append(bytes);
    while (const auto frame = line.reader.next()) {
        switch (frame->kind) {
        case HubFrame::Kind::Subscribe:
            if (line.channels.size() < mostChannelsOfALine)
                line.channels.insert(frame->payload);
            break;
        case HubFrame::Kind::Unsubscribe: line.channels.erase(frame->payload); break;
        case HubFrame::Kind::Record: passOnChat(line, Json::parse(frame->payload).value_or(Json())); break;
        }
    }
}

void Hub::publish(const std::string& channel, const Json& record)
{
    deliver({channel}, record);
}

bool Hub::hasSubscribers(const std::string& channel) const
{
    return std::ranges::any_of(lines_, [&](const auto& weakLine) {
        const auto line = weakLine.lock();
        return line && line->channels.contains(channel);
    });
}

// Nothing on the wire says who sent a record, so all but chat must come from the game server's side.
void Hub::passOnChat(const Line& sender, const Json& record)
{
    if (record["push_message_type"].text() != "chat")
        return;
    // A line of a battle's chat names no channel: it goes to the battle that its sender listens to.
    const auto isMeant = [&](const std::string& channel) {
        if (record.has("channel"))
            return channel == record["channel"].text() && channel.starts_with("tribe");
        return record["isLiveBattle"].boolean() && channel.starts_with("livebattle");
    };
    std::set<std::string> channels;
    std::ranges::copy_if(sender.channels, std::inserter(channels, channels.end()), isMeant);
    deliver(channels, record);
}

void Hub::deliver(const std::set<std::string>& channels, const Json& record)
{
    const std::string frame = HubFrame{HubFrame::Kind::Record, record.dump()}.encode(key_);
    for (const auto& weakLine : lines_) {
        const auto line = weakLine.lock();
        if (line && std::ranges::any_of(channels, [&](const auto& name) { return line->channels.contains(name); }))
            line->output += frame;
    }
}

} // namespace standin
