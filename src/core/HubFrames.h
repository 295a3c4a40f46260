#pragma once

#include <optional>
#include <string>
#include <string_view>

// What travels between a client and the hub: a scrambled payload between two markers, with no length and no separator.
struct HubFrame {
    enum class Kind { Subscribe, Unsubscribe, Record };

    Kind kind = Kind::Record;
    // A channel's name, or a record as JSON text.
    std::string payload{};

    std::string encode(std::string_view key) const;
    bool operator==(const HubFrame&) const = default;
};

// Cuts a stream into frames. What is no frame, can't be unscrambled or never ends is dropped.
class HubFrameReader {
public:
    explicit HubFrameReader(std::string key) : key_(std::move(key)) {}

    void append(std::string_view bytes);
    // Nothing until another whole frame has come.
    std::optional<HubFrame> next();
    // What has come but isn't cut yet, without line breaks.
    std::string_view waiting() const { return buffer_; }
    void clear() { buffer_.clear(); }

private:
    std::string key_;
    std::string buffer_;
};
