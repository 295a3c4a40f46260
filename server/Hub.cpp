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
        case HubFrame::Kind::Subscribe: subscribe(line, frame->payload); break;
        case HubFrame::Kind::Unsubscribe: line.channels.erase(frame->payload); break;
        case HubFrame::Kind::Record: takeRecord(line, Json::parse(frame->payload).value_or(Json())); break;
        }
    }
}

void Hub::publish(const std::string& channel, const Json& record)
{
    const std::string bytes = frame(record);
    for (const auto& weakLine : lines_)
        if (const auto line = weakLine.lock(); line && line->channels.contains(channel))
            line->output += bytes;
}

bool Hub::hasSubscribers(const std::string& channel) const
{
    return std::ranges::any_of(lines_, [&](const auto& weakLine) {
        const auto line = weakLine.lock();
        return line && line->channels.contains(channel);
    });
}

std::set<std::string> Hub::channels() const
{
    std::set<std::string> all;
    for (const auto& weakLine : lines_)
        if (const auto line = weakLine.lock())
            all.insert(line->channels.begin(), line->channels.end());
    return all;
}

void Hub::subscribe(Line& line, const std::string& channel) const
{
    if (line.channels.size() < mostChannelsOfALine && line.channels.insert(channel).second)
        for (const Json& record : duties_.recall(channel))
            line.output += frame(record);
}

// Nothing on the wire says who sent a record, so all but chat must come from the game server's side.
void Hub::takeRecord(const Line& sender, const Json& record) const
{
    if (record["push_message_type"].text() != "chat")
        return;
    // A line of a battle's chat names no channel: it goes to the battle that its sender listens to.
    for (const std::string& channel : sender.channels)
        if (record.has("channel") ? channel == record["channel"].text() && channel.starts_with("tribe")
                                  : record["isLiveBattle"].boolean() && channel.starts_with("livebattle"))
            duties_.takeChat(channel, record);
}

std::string Hub::frame(const Json& record) const
{
    return HubFrame{HubFrame::Kind::Record, record.dump()}.encode(key_);
}

} // namespace standin
