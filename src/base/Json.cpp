/*
 * Reads JSON text into a tree of values, converts between their types on request and writes them
 * back. For parsing, the library drives a JsonReader, which gathers values in a stack of open
 * containers; for dumping, a JsonWriter walks the tree. Numbers are stored unclamped, and the
 * bounds apply when asNumber, or a getter built on it, hands one out. Lookups that find nothing
 * return a reference to a shared null, so they can be chained without checks.
 */
#include "base/Json.h"

#include "base/Bounds.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

namespace {

// Counts open containers: 64 are accepted, and the 65th ends the reading. Writing, comparing and
// destroying a value recurse once per level, so this also limits the stack they need for parsed
// text.
constexpr int deepestNesting = 64;

// Lookups return references, so the null they fall back on has to outlive the call.
const Json& null()
{
    static const Json value;
    return value;
}

double bounded(double number)
{
    return std::clamp<double>(number, -Bounds::largestAmount, Bounds::largestAmount);
}

// The whole text must be the number: "12" gives 12, while "12px", " 12" and "" give nothing.
// from_chars also accepts "inf" and "nan", which the check for finite numbers turns away.
std::optional<double> numberIn(const std::string& text)
{
    double number = 0;
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc{} || stop != end || !std::isfinite(number))
        return {};
    return bounded(number);
}

// Builds a value out of what the library meets in a text. Whatever returns false ends the reading.
class JsonReader {
public:
    Json result;

    bool null() { return add({}); }
    bool boolean(bool value) { return add(value); }
    bool number_integer(std::int64_t value) { return add(value); }
    bool number_unsigned(std::uint64_t value)
    {
        // A number above the signed range would turn negative if stored as an integer, so it is
        // kept as a double, at the cost of its last digits.
        return value > std::numeric_limits<std::int64_t>::max() ? add(double(value)) : add(value);
    }
    bool number_float(double value, const std::string&) { return add(value); }
    bool string(std::string& value) { return add(std::move(value)); }
    bool binary(const std::vector<std::uint8_t>&) { return false; }

    bool start_object(std::size_t) { return open(Json::object()); }
    bool key(std::string& name)
    {
        // The name waits here until add() stores the value that follows, which may be a whole
        // container closed much later.
        open_.back().key = std::move(name);
        return true;
    }
    bool end_object() { return close(); }
    bool start_array(std::size_t) { return open(Json::array()); }
    bool end_array() { return close(); }

    bool parse_error(std::size_t, const std::string&, const std::exception&) { return false; }

private:
    struct Level {
        Json value;
        // Of the member that comes next.
        std::string key{};
    };

    // A finished value goes into the innermost open container, or becomes the result if none is
    // open. When a key is repeated, the later value replaces the earlier one.
    bool add(Json value)
    {
        if (open_.empty())
            result = std::move(value);
        else if (Level& level = open_.back(); level.value.isArray())
            level.value.push(std::move(value));
        else
            level.value.set(level.key, std::move(value));
        return true;
    }

    bool open(Json value)
    {
        open_.push_back({std::move(value)});
        return open_.size() <= deepestNesting;
    }

    bool close()
    {
        // The level has to be popped before its value is added, or the value would go into itself.
        // For {"a":[1]} the 1 is pushed to the array, closing the array sets "a" in the object,
        // and closing the object fills the result.
        Json value = std::move(open_.back().value);
        open_.pop_back();
        return add(std::move(value));
    }

    std::vector<Level> open_;
};

} // namespace

// It alone sees numbers as they are, so that what was received can be sent back unchanged.
struct JsonWriter {
    // Belongs to the caller; every nested value is appended to this same string.
    std::string& text;

    void write(const Json& value) { std::visit(*this, value.value_); }

    void operator()(std::monostate) { text += "null"; }
    void operator()(bool value) { text += value ? "true" : "false"; }
    void operator()(std::int64_t number) { text += std::to_string(number); }

    // A whole number is written without a fraction, however it was computed.
    void operator()(double number)
    {
        // 3.0 is written as 3, and 2.5 goes to the library. A number beyond the bounds differs
        // from its clamped self and goes there too, so the cast can't overflow.
        if (number == std::trunc(bounded(number)))
            (*this)(std::int64_t(number));
        else
            text += nlohmann::json(number).dump();
    }

    // The library knows what to do with marks and letters that need care.
    void operator()(const std::string& value)
    {
        const auto isPlain = [](char c) { return c >= ' ' && c <= '~' && c != '"' && c != '\\'; };
        // Printable ASCII without quotes or backslashes needs no escaping and is copied directly.
        // For the rest, the replace handler puts a substitute for broken UTF-8, where the
        // library's default would throw.
        if (std::ranges::all_of(value, isPlain))
            text.append(1, '"').append(value).append(1, '"');
        else
            text += nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    }

    void operator()(const Json::Array& items)
    {
        text += '[';
        for (bool isFirst = true; const Json& item : items) {
            text += std::exchange(isFirst, false) ? "" : ",";
            write(item);
        }
        text += ']';
    }

    void operator()(const Json::Object& members)
    {
        text += '{';
        // The map is sorted, so members come out in key order, not in the order they were set or
        // read.
        for (bool isFirst = true; const auto& [key, value] : members) {
            text += std::exchange(isFirst, false) ? "" : ",";
            (*this)(key);
            text += ':';
            write(value);
        }
        text += '}';
    }
};

Json::Json() = default;
Json::Json(std::nullptr_t) {}
Json::Json(const char* text) : value_(std::string(text)) {}
Json::Json(std::string_view text) : value_(std::string(text)) {}
Json::Json(std::string text) : value_(std::move(text)) {}
Json::Json(Array items) : value_(std::move(items)) {}
Json::Json(Object members) : value_(std::move(members)) {}
Json::Json(std::initializer_list<Object::value_type> members) : value_(Object(members)) {}
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(Json&&) noexcept = default;
Json::~Json() = default;

Json& Json::operator=(const Json& other)
{
    // `other` may be a part of this value: `reply = reply["data"]`.
    return *this = Json(other);
}

void Json::setBoolean(bool value)
{
    value_ = value;
}

void Json::setInteger(std::int64_t value)
{
    value_ = value;
}

void Json::setNumber(double value)
{
    // JSON has no infinity or NaN. Such a number leaves the value as it was, which is null when
    // called from the constructor.
    if (std::isfinite(value))
        value_ = value;
}

std::optional<Json> Json::parse(std::string_view text)
{
    JsonReader reader;
    if (!nlohmann::json::sax_parse(text, &reader))
        return {};
    // A member isn't moved by a plain return, so without std::move the whole tree would be copied.
    return std::move(reader.result);
}

std::string Json::dump() const
{
    std::string text;
    JsonWriter{text}.write(*this);
    return text;
}

bool Json::isNull() const
{
    return std::holds_alternative<std::monostate>(value_);
}

bool Json::isBoolean() const
{
    return std::holds_alternative<bool>(value_);
}

bool Json::isNumber() const
{
    return std::holds_alternative<std::int64_t>(value_) || std::holds_alternative<double>(value_);
}

bool Json::isText() const
{
    return std::holds_alternative<std::string>(value_);
}

bool Json::isArray() const
{
    return std::holds_alternative<Array>(value_);
}

bool Json::isObject() const
{
    return std::holds_alternative<Object>(value_);
}

std::optional<bool> Json::asBoolean() const
{
    if (const auto* value = std::get_if<bool>(&value_))
        return *value;
    // An empty optional equals neither number, so what can't be read falls through. The text "1"
    // reads as true, but the text "true" gives nothing.
    if (const auto value = asNumber(); value == 0.0 || value == 1.0)
        return value == 1.0;
    return {};
}

// Within the bounds a double holds every whole number exactly.
std::optional<std::int64_t> Json::asInteger() const
{
    const auto number = asNumber();
    // The cast drops the fraction towards zero: 2.9 gives 2 and -2.9 gives -2.
    return number ? std::optional(std::int64_t(*number)) : std::nullopt;
}

std::optional<double> Json::asNumber() const
{
    if (const auto* value = std::get_if<double>(&value_))
        return bounded(*value);
    if (const auto* value = std::get_if<std::int64_t>(&value_))
        return bounded(double(*value));
    if (const auto* text = std::get_if<std::string>(&value_))
        return numberIn(*text);
    return {};
}

std::optional<std::string> Json::asText() const
{
    if (const auto* text = std::get_if<std::string>(&value_))
        return *text;
    // Uses the written form, so 5.0 becomes "5". Booleans, null and containers give nothing.
    if (isNumber())
        return dump();
    return {};
}

int Json::integer(int fallback) const
{
    // Clamping comes after the fallback is chosen, so the fallback is held to the same bounds, and
    // a large amount gives the nearest bound instead of wrapping in the cast.
    return int(std::clamp<std::int64_t>(int64(fallback), Bounds::smallestInt, Bounds::largestInt));
}

const Json::Array& Json::items() const
{
    static const Array none;
    return isArray() ? std::get<Array>(value_) : none;
}

const Json::Object& Json::members() const
{
    static const Object none;
    return isObject() ? std::get<Object>(value_) : none;
}

int Json::size() const
{
    // At least one of the two is empty, so the sum is the size of whichever this value is, and 0
    // for anything that is no container.
    return int(items().size() + members().size());
}

const Json& Json::operator[](std::string_view key) const
{
    const auto found = members().find(key);
    // Both calls to members() return the same object, even for the shared empty one, so the
    // iterators may be compared.
    return found == members().end() ? null() : found->second;
}

const Json& Json::operator[](int index) const
{
    return index >= 0 && index < std::ssize(items()) ? items()[index] : null();
}

bool Json::hasAll(const std::vector<std::string>& keys) const
{
    // An empty list of keys gives true, and a member that is null counts as missing.
    return std::ranges::all_of(keys, [this](const std::string& key) { return has(key); });
}

Json& Json::set(std::string_view key, Json value)
{
    if (!isObject())
        value_ = Object{};
    // `value` was copied or moved in before the old content was dropped, so it may come from this
    // very value.
    std::get<Object>(value_).insert_or_assign(std::string(key), std::move(value));
    return *this;
}

Json& Json::push(Json item)
{
    if (!isArray())
        value_ = Array{};
    std::get<Array>(value_).push_back(std::move(item));
    return *this;
}

void Json::erase(std::string_view key)
{
    if (auto* object = std::get_if<Object>(&value_))
        object->erase(std::string(key));
}

bool Json::operator==(const Json& other) const
{
    // Numbers are compared as written, so an integer 5 equals a double 5.0 although the variant
    // holds different types. The text "5" equals neither.
    if (isNumber() && other.isNumber())
        return dump() == other.dump();
    return value_ == other.value_;
}
