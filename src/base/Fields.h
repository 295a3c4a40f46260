#pragma once

#include "base/Json.h"

#include <type_traits>
#include <utility>

// A record names its fields once, and is then read from and written to JSON by that list:
//
//     void fields(auto& f) { f("id", id); f("last_used_at", lastUsageDate); }
//
// As a template, a list in a header is compiled only where it is used. One in a .cpp takes a `Fields&`.
//
// A field may be a boolean, a number, an enum, a text, a Json, another record, or an optional, a vector or a map of
// these. An absent key leaves the field as it is, and so does a value of the wrong type. Null clears an optional.
// Lists and maps are replaced whole; entries that can't be read are left out. An amount stops at its bound (Bounds.h).
// An int may be an id, which has no nearest value: beyond its bounds it counts as of the wrong type.
class Fields {
public:
    static Fields reading(const Json& source) { return Fields(&source, nullptr); }
    static Fields writing(Json& target) { return Fields(nullptr, &target); }

    bool isReading() const { return source_ != nullptr; }

    template <class T>
    void operator()(std::string_view key, T& field)
    {
        if (!isReading()) {
            if (Json value = Json::from(field); !value.isNull())
                target_->set(key, std::move(value));
        } else if (const Json* value = find(key); value && !value->into(field) && !value->isNull()) {
            noteWrongType(key);
        }
    }

private:
    Fields(const Json* source, Json* target) : source_(source), target_(target) {}

    const Json* find(std::string_view key) const;
    static void noteWrongType(std::string_view key);

    const Json* source_;
    Json* target_;
};

template <class T>
concept Record = requires(T record, Fields& f)
{
    record.fields(f);
};

namespace fieldKinds {

// It decides on its own what it takes over.
template <class T>
concept ReadsItself = requires(T target, const Json& value)
{
    target.readFrom(value);
};
template <class T>
concept Optional = std::same_as<T, std::optional<typename T::value_type>>;
template <class T>
concept List = std::same_as<T, std::vector<typename T::value_type>>;
template <class T>
concept Map = requires
{
    typename T::mapped_type;
};

template <class T, class Value>
bool assign(T& target, std::optional<Value> value)
{
    if (value)
        target = T(std::move(*value));
    return value.has_value();
}

} // namespace fieldKinds

// Fills `target` and says whether the value had a fitting type.
template <class T>
bool Json::into(T& target) const
{
    using namespace fieldKinds;
    if constexpr (std::same_as<T, Json>) {
        target = *this;
        return true;
    } else if constexpr (ReadsItself<T>) {
        return target.readFrom(*this);
    } else if constexpr (std::same_as<T, bool>) {
        return assign(target, asBoolean());
    } else if constexpr (std::same_as<T, int>) {
        return int64() == integer() && assign(target, asInteger());
    } else if constexpr (std::integral<T>) {
        const auto value = asInteger();
        return value && std::in_range<T>(*value) && assign(target, value);
    } else if constexpr (std::is_enum_v<T>) {
        std::optional<std::underlying_type_t<T>> value;
        return into(value) && assign(target, value);
    } else if constexpr (std::floating_point<T>) {
        return assign(target, asNumber());
    } else if constexpr (std::same_as<T, std::string>) {
        return assign(target, asText());
    } else if constexpr (Optional<T>) {
        auto value = target.value_or(typename T::value_type{});
        const bool fits = !isNull() && into(value);
        if (fits)
            target = std::move(value);
        else if (isNull())
            target.reset();
        return fits || isNull();
    } else if constexpr (List<T>) {
        if (!isArray())
            return false;
        target.clear();
        for (const Json& item : items())
            if (typename T::value_type value{}; item.into(value))
                target.push_back(std::move(value));
        return true;
    } else if constexpr (Map<T>) {
        // Some servers write an empty map as an empty list.
        if (!isObject() && *this != array())
            return false;
        target.clear();
        for (const auto& [name, member] : members()) {
            typename T::key_type key{};
            if (typename T::mapped_type value{}; Json(name).into(key) && member.into(value))
                target.emplace(std::move(key), std::move(value));
        }
        return true;
    } else {
        static_assert(Record<T>, "this type needs a member function `void fields(auto& f)`");
        Fields f = Fields::reading(*this);
        if (isObject())
            target.fields(f);
        return isObject();
    }
}

template <class T>
T Json::as() const
{
    T value{};
    into(value);
    return value;
}

template <class T>
Json Json::from(const T& value)
{
    using namespace fieldKinds;
    if constexpr (std::is_enum_v<T>) {
        return std::underlying_type_t<T>(value);
    } else if constexpr (Optional<T>) {
        return value ? from(*value) : Json();
    } else if constexpr (List<T>) {
        Json result = array();
        for (const typename T::value_type& item : value)
            result.push(from(item));
        return result;
    } else if constexpr (Map<T>) {
        Json result = object();
        for (const auto& [key, member] : value)
            result.set(from(key).text(), from(member));
        return result;
    } else if constexpr (Record<T>) {
        Json result = object();
        Fields f = Fields::writing(result);
        const_cast<T&>(value).fields(f); // one list serves both ways; writing changes nothing
        return result;
    } else {
        return Json(value);
    }
}
