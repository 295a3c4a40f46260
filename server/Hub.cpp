#include "server/Hub.h"

#include "base/Strings.h"

#include <algorithm>

namespace standin {

namespace {

// A client needs five.
constexpr std::size_t mostChannelsOfALine = 16;
constexpr std::size_t mostWaitingBytes = 1 << 20;
constexpr int mostFramesAtOnce = 8;

// Any web page can have a browser send a form to this port, with whole frames in it. But a request doesn't begin like a
// frame, or has at least a blank behind its first word.
bool comesFromClient(std::string_view waiting)
{
    return waiting.empty() || (waiting.front() == '_' && waiting.find(' ') == waiting.npos);
}

// The kinds of channels there are, each followed by a number.
bool isChannel(std::string_view name)
{
    return std::ranges::any_of(std::initializer_list{"user", "tribe", "livebattle"}, [name](std::string_view kind) {
        return name.starts_with(kind) && name == concat(kind, Json(name.substr(kind.size())).integer());
    });
}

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
    const std::string_view waiting = line.reader.waiting();
    line.isWelcome &= comesFromClient(waiting) && waiting.size() <= mostWaitingBytes;
    for (int count = 0; line.isWelcome && count < mostFramesAtOnce; ++count) {
        const auto frame = line.reader.next();
        if (!frame)
            return;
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
    if (isChannel(channel) && line.channels.size() < mostChannelsOfALine && line.channels.insert(channel).second)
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
