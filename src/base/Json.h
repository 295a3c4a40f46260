#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// A JSON value that never throws. What is absent reads as null, and null reads as the fallback, so that
// `reply["tribe"]["id"].integer()` is always safe. Numbers that were sent as text count as numbers, and the reverse.
class Json {
public:
    using Array = std::vector<Json>;
    using Object = std::map<std::string, Json, std::less<>>;

    Json();
    Json(std::nullptr_t);
    Json(const char* text);
    Json(std::string_view text);
    Json(std::string text);
    Json(Array items);
    Json(Object members);
    template <class Number>
    requires std::is_arithmetic_v<Number> Json(Number number) : Json()
    {
        if constexpr (std::same_as<Number, bool>)
            setBoolean(number);
        else if constexpr (std::integral<Number>)
            setInteger(std::int64_t(number));
        else
            setNumber(number);
    }
    // An object: `Json{{"id", 7}, {"name", "Kiwi"}}`.
    Json(std::initializer_list<Object::value_type> members);

    // Defined out of line, so that no other file has to compile them.
    Json(const Json&);
    Json(Json&&) noexcept;
    Json& operator=(const Json&);
    Json& operator=(Json&&) noexcept;
    ~Json();

    static Json array(Array items = {}) { return Json(std::move(items)); }
    static Json object() { return Json(Object{}); }

    // Nothing if the text is no JSON, or is nested beyond all reason.
    static std::optional<Json> parse(std::string_view text);
    std::string dump() const;

    bool isNull() const;
    bool isBoolean() const;
    bool isNumber() const;
    bool isText() const;
    bool isArray() const;
    bool isObject() const;

    // Nothing if the value can't be read as that type. The numbers 0 and 1 count as booleans. A number beyond the
    // bounds of Bounds.h reads as the nearest bound; as a text, and in a dump, it stays what it was.
    std::optional<bool> asBoolean() const;
    std::optional<std::int64_t> asInteger() const;
    std::optional<double> asNumber() const;
    std::optional<std::string> asText() const;

    bool boolean(bool fallback = false) const { return asBoolean().value_or(fallback); }
    int integer(int fallback = 0) const;
    std::int64_t int64(std::int64_t fallback = 0) const { return asInteger().value_or(fallback); }
    double number(double fallback = 0) const { return asNumber().value_or(fallback); }
    std::string text(std::string_view fallback = {}) const { return asText().value_or(std::string(fallback)); }

    // Empty unless the value is an array, or an object.
    const Array& items() const;
    const Object& members() const;
    int size() const;

    const Json& operator[](std::string_view key) const;
    const Json& operator[](int index) const;
    // Whether the member is there and not null.
    bool has(std::string_view key) const { return !(*this)[key].isNull(); }
    bool hasAll(const std::vector<std::string>& keys) const;

    // These turn any other value into an empty object, or array, first.
    Json& set(std::string_view key, Json value);
    Json& push(Json item);
    void erase(std::string_view key);

    // Records, and lists and maps of them, by their field lists. Defined in Fields.h.
    template <class T>
    bool into(T& target) const;
    template <class T>
    T as() const;
    template <class T>
    static Json from(const T& value);

    bool operator==(const Json& other) const;

private:
    friend struct JsonWriter;

    void setBoolean(bool value);
    void setInteger(std::int64_t value);
    void setNumber(double value);

    std::variant<std::monostate, bool, std::int64_t, double, std::string, Array, Object> value_;
};
