#pragma once

#include "base/Global.h"
#include "base/Json.h"
#include "base/Signal.h"
#include "base/Strings.h"
#include "core/Failure.h"
#include "platform/TextLayout.h"

#include <set>

// What stands for "$$name" in a text. A number is written in the digits of the language, a text as it is.
struct Placeholder {
    template <class Value>
    Placeholder(std::string_view name, const Value& value)
        : name(name), value(toText(value)), isNumber(std::is_arithmetic_v<Value>)
    {}

    std::string name;
    std::string value;
    bool isNumber;
};

// Every text that the player sees, with the digits and the direction of the language.
class LanguageRuntime {
public:
    LanguageRuntime();

    // "fa" or "en".
    std::string lang;
    std::string defaultLang;

    // A key that the table lacks gives the key itself, and is noted.
    std::string operator[](std::string_view key) const;
    // For what may be a key or any other text, such as the words of an alert. Notes nothing.
    std::string textOrKey(std::string_view keyOrText) const;
    bool has(std::string_view key) const { return texts_.has(key); }
    const std::set<std::string>& missingKeys() const { return missingKeys_; }

    // `localizedString("days", {{"num", 3}})`. A placeholder without an argument stays in the text.
    std::string localizedString(std::string_view key, const std::vector<Placeholder>& arguments = {}) const;
    // The same for a text that comes from elsewhere, such as a data module.
    std::string fillPlaceholders(std::string_view text, const std::vector<Placeholder>& arguments) const;

    // A number or a text, in the digits of the language.
    template <class Value>
    std::string adjustNumber(const Value& value) const
    {
        return adjustDigits(toText(value));
    }
    // The same with thousands separators: "1,234,567".
    std::string amount(std::int64_t value) const;
    // The same where there is room for six digits: "12,345 K".
    std::string mediumAmount(std::int64_t value) const;
    // The same where there is little room: "45K".
    std::string shortAmount(std::int64_t value) const;

    bool isLanguageRightToLeft() const { return lang == "fa"; }
    // Nothing in the game calls it.
    bool isLanguageLeftToRight() const { return !isLanguageRightToLeft(); }
    Align languageAlignment() const { return isLanguageRightToLeft() ? Align::Right : Align::Left; }
    // Right to left, `x` counts from the right edge of the content area, and `offset` is added.
    double adjustX(double x, double offset = 0) const;
    // The anchors of the side on which a line begins and of that on which it ends, and the middle of those sides of a
    // box.
    Point leadingAnchor() const { return {isLanguageRightToLeft() ? 1 : 0, 0.5}; }
    Point trailingAnchor() const { return {isLanguageRightToLeft() ? 0 : 1, 0.5}; }
    Point leadingEdge(const Rect& box) const { return box.centre() - Point{mirrorX(box.width / 2), 0}; }
    Point trailingEdge(const Rect& box) const { return box.centre() + Point{mirrorX(box.width / 2), 0}; }
    // Right to left, the other side of 0.
    double mirrorX(double x) const { return isLanguageRightToLeft() ? -x : x; }
    Rect mirrored(const Rect& box) const { return Rect::around({mirrorX(box.centre().x), box.centre().y}, box.size()); }

    // Takes effect at once and is kept for the next start. Texts already on screen stay as they are.
    void setLanguagePrefrence(const std::string& code);
    // Fetches the server's corrections to the texts, applies them and keeps them for the next start.
    void updateLangeuages(Action onSuccess, FailureCallback onFailure);

private:
    void chooseLanguage();
    void applyPatches();
    void saveSettings() const;
    std::string adjustDigits(std::string text) const;

    // The player's choice, "langPref", and the server's latest patch under each language's code.
    Json settings_;
    Json texts_;
    mutable std::set<std::string> missingKeys_;
};

inline LanguageRuntime& Language = globalPlace<LanguageRuntime>.object;
