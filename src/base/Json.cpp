#include "base/Json.h"

#include "base/Bounds.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

namespace {

constexpr int deepestNesting = 64;

const Json& null()
{
    static const Json value;
    return value;
}

double bounded(double number)
{
    return std::clamp<double>(number, -Bounds::largestAmount, Bounds::largestAmount);
}

std::optional<double> numberIn(const std::string& text)
{
    double number = 0;
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc{} || stop != end || !std::isfinite(number))
        return {};
    return bounded(number);
}

std::optional<Json> fromLibrary(const nlohmann::json& source, int depth)
{
    if (depth > deepestNesting)
        return {};
    if (source.is_structured()) {
        Json result = source.is_array() ? Json::array() : Json::object();
        for (auto entry = source.begin(); entry != source.end(); ++entry) {
            auto value = fromLibrary(*entry, depth + 1);
            if (!value)
                return {};
            if (source.is_array())
                result.push(std::move(*value));
            else
                result.set(entry.key(), std::move(*value));
        }
        return result;
    }
    if (source.is_boolean())
        return Json(source.get<bool>());
    if (source.is_string())
        return Json(source.get<std::string>());
    if (source.is_number_unsigned() && source.get<std::uint64_t>() > std::numeric_limits<std::int64_t>::max())
        return Json(source.get<double>());
    if (source.is_number_integer())
        return Json(source.get<std::int64_t>());
    if (source.is_number())
        return Json(source.get<double>());
    return Json();
}

} // namespace

// It alone sees numbers as they are, so that what was received can be sent back unchanged.
struct JsonWriter {
    static nlohmann::json toLibrary(const Json& source) { return std::visit(JsonWriter(), source.value_); }

    nlohmann::json operator()(std::monostate) const { return nullptr; }
    nlohmann::json operator()(const auto& value) const { return value; }

    // A whole number is written without a fraction, however it was computed.
    nlohmann::json operator()(double number) const
    {
        const bool isWhole = number == std::trunc(bounded(number));
        return isWhole ? nlohmann::json(std::int64_t(number)) : nlohmann::json(number);
    }

    nlohmann::json operator()(const Json::Array& items) const
    {
        auto result = nlohmann::json::array();
        for (const Json& item : items)
            result.push_back(toLibrary(item));
        return result;
    }

    nlohmann::json operator()(const Json::Object& members) const
    {
        auto result = nlohmann::json::object();
        for (const auto& [key, value] : members)
            result[key] = toLibrary(value);
        return result;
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
    if (std::isfinite(value))
        value_ = value;
}

std::optional<Json> Json::parse(std::string_view text)
{
    const auto parsed = nlohmann::json::parse(text, nullptr, false);
    if (parsed.is_discarded())
        return {};
    return fromLibrary(parsed, 0);
}

std::string Json::dump() const
{
    return JsonWriter::toLibrary(*this).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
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
    if (const auto value = asNumber(); value == 0.0 || value == 1.0)
        return value == 1.0;
    return {};
}

// Within the bounds a double holds every whole number exactly.
std::optional<std::int64_t> Json::asInteger() const
{
    const auto number = asNumber();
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
    if (isNumber())
        return dump();
    return {};
}

int Json::integer(int fallback) const
{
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
    return int(items().size() + members().size());
}

const Json& Json::operator[](std::string_view key) const
{
    const auto found = members().find(key);
    return found == members().end() ? null() : found->second;
}

const Json& Json::operator[](int index) const
{
    return index >= 0 && index < std::ssize(items()) ? items()[index] : null();
}

bool Json::hasAll(const std::vector<std::string>& keys) const
{
    return std::ranges::all_of(keys, [this](const std::string& key) { return has(key); });
}

Json& Json::set(std::string_view key, Json value)
{
    if (!isObject())
        value_ = Object{};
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
    if (isNumber() && other.isNumber())
        return JsonWriter::toLibrary(*this) == JsonWriter::toLibrary(other);
    return value_ == other.value_;
}
