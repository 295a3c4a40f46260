/*
 * Encodes a payload as base64, scrambles it and sets it between markers; the reader undoes this in
 * reverse. `append` only gathers characters, and `next` cuts at most one frame from the front, so
 * it has to be called until it gives nothing.
 */
#include "core/HubFrames.h"

#include "base/Codecs.h"

#include <array>

namespace {

struct Markers {
    HubFrame::Kind kind;
    std::string_view start;
    std::string_view end;
};

// In the order of the kinds.
constexpr std::array<Markers, 3> markers{{
    {HubFrame::Kind::Subscribe, "__SUBSCRIBE__", "__ENDSUBSCRIBE__"},
    {HubFrame::Kind::Unsubscribe, "__UNSUBSCRIBE__", "__ENDUNSUBSCRIBE__"},
    {HubFrame::Kind::Record, "__JSON__START__", "__JSON__END__"},
}};

// The length of "__ENDUNSUBSCRIBE__"; the start markers have at most 15 characters.
constexpr std::size_t longestMarker = 18;
constexpr std::size_t longestFrame = 1 << 20;

struct Start {
    std::size_t position = std::string_view::npos;
    const Markers* markers = nullptr;
};

Start findStart(std::string_view text)
{
    // Every underscore is tried, since a marker may begin inside a run of them: "___SUBSCRIBE__"
    // matches from its second character.
    for (auto position = text.find('_'); position != text.npos; position = text.find('_', position + 1))
        for (const Markers& pair : markers)
            if (text.substr(position).starts_with(pair.start))
                return {position, &pair};
    return {};
}

} // namespace

std::string HubFrame::encode(std::string_view key) const
{
    const Markers& pair = markers[int(kind)];
    return std::string(pair.start).append(xorEncrypt(base64::encode(payload), key)).append(pair.end);
}

void HubFrameReader::append(std::string_view bytes)
{
    for (const char byte : bytes)
        if (byte != '\r' && byte != '\n')
            buffer_ += byte;
}

std::optional<HubFrame> HubFrameReader::next()
{
    for (Start start; (start = findStart(buffer_)).markers;) {
        buffer_.erase(0, start.position);
        const std::string_view rest = std::string_view(buffer_).substr(start.markers->start.size());

        // A payload holds no underscore, so the first one must begin the end marker.
        const std::string_view payload = rest.substr(0, rest.find('_'));
        const std::string_view tail = rest.substr(payload.size());
        const bool isWhole = tail.starts_with(start.markers->end);
        // After a payload, an empty tail or one like "__END" may still grow into the end marker,
        // so the frame waits. Any other tail, or a payload beyond the limit, gives the frame up.
        if (!isWhole && start.markers->end.starts_with(tail) && payload.size() <= longestFrame)
            return {};

        // The payload is a view into the buffer, so it has to be decoded before the erase below
        // moves the characters.
        const auto inner = isWhole ? xorDecrypt(payload, key_) : std::nullopt;
        auto text = inner ? base64::decode(*inner) : std::nullopt;
        // A broken frame loses its start marker and payload but keeps the tail, where the next
        // frame may begin.
        buffer_.erase(0, buffer_.size() - tail.size() + (isWhole ? start.markers->end.size() : 0));
        if (text)
            return HubFrame{start.markers->kind, std::move(*text)};
    }
    // What is left can at most be the beginning of a marker.
    if (buffer_.size() > longestMarker)
        buffer_.erase(0, buffer_.size() - longestMarker);
    return {};
}
