/*
 * Chooses the text table from the player's preference or the device's language, loads it and lays
 * the server's patches over it. The constructor does this before any lookup. Preference and
 * patches share one settings record, which is saved as a whole. Lookups end in `textOrKey`, and
 * numbers pass through `adjustDigits`, which changes them only right to left.
 */
#include "core/Language.h"

#include "base/Files.h"
#include "base/Log.h"
#include "core/Build.h"
#include "core/Endpoints.h"
#include "core/FileNames.h"
#include "core/Network.h"
#include "core/Toolbox.h"
#include "platform/Platform.h"
#include "scene/Stage.h"

namespace {

// The codes that the game knows, each with the table that serves it.
constexpr std::pair<const char*, const char*> tablesByCode[] = {{"en", "en"}, {"en-GB", "en"}, {"fa", "fa"}};

// Codes have to match exactly: "en-GB" finds the table "en", but "en-US" finds none, and the
// caller falls back to the default.
std::optional<std::string> tableFor(std::string_view code)
{
    for (const auto& [known, table] : tablesByCode)
        if (code == known)
            return table;
    return {};
}

std::string settingsPath()
{
    return platform.folders.documents + Path_LanguageSettingsFile;
}

bool isNameCharacter(char character)
{
    return (character >= '0' && character <= '9') || (character >= 'a' && character <= 'z') ||
           (character >= 'A' && character <= 'Z');
}

} // namespace

LanguageRuntime::LanguageRuntime() : defaultLang(Build::_mainLang), settings_(readJsonFile(settingsPath()))
{
    log("language:", platform.device.language);
    if (!fileExists(settingsPath())) {
        log2("language settings file not found, creating");
        saveSettings();
    }
    chooseLanguage();
}

void LanguageRuntime::chooseLanguage()
{
    // A stored preference goes before the device's language.
    const std::string wanted = settings_["langPref"].text(Build::_ignoresDeviceLang ? "" : platform.device.language);
    const auto chosen = tableFor(wanted);
    const std::string previous = std::exchange(lang, chosen.value_or(defaultLang));
    log2(chosen ? "Using device or user lang" : "Using default lang", lang);
    // Codes that share a table need no reload: going from "en" to "en-GB" keeps the loaded texts
    // with their patches.
    if (lang == previous)
        return;

    stage.isRightToLeft = isLanguageRightToLeft();
    texts_ = readJsonFile(platform.folders.assets + "texts/" + lang + ".json");
    // The table just read from the assets has none of the server's corrections, so they are laid
    // over it after each load.
    applyPatches();
}

void LanguageRuntime::applyPatches()
{
    // Every code served by this table contributes, in the order of the list, so where "en" and
    // "en-GB" both patch a key, the text of "en-GB" stays.
    for (const auto& [code, table] : tablesByCode)
        if (table == lang)
            for (const auto& [key, text] : settings_[code].members())
                if (text.asText())
                    texts_.set(key, text);
}

void LanguageRuntime::saveSettings() const
{
    writeFile(settingsPath(), settings_.isObject() ? settings_.dump() : "");
}

// The code is stored unchecked; one that `tableFor` doesn't know leads to `defaultLang`.
void LanguageRuntime::setLanguagePrefrence(const std::string& code)
{
    settings_.set("langPref", code);
    saveSettings();
    chooseLanguage();
}

void LanguageRuntime::updateLangeuages(Action onSuccess, FailureCallback onFailure)
{
    const auto fail = [onFailure](const Failure& failure) {
        log("Failed to update language with error:" + failure.text);
        callIfSet(onFailure, failure);
    };
    const auto take = [this, onSuccess](const Json& patches) {
        // Another window may have chosen another language since.
        if (const Json stored = readJsonFile(settingsPath()); stored.has("langPref"))
            settings_.set("langPref", stored["langPref"]);
        // The patches share their record with the player's choice, which none of them may replace.
        for (const auto& [code, patch] : patches.members())
            if (code != "langPref" && (patch.isObject() || patch == Json::array()))
                settings_.set(code, patch);
        saveSettings();
        // The patches go over the texts already loaded, so a key that the new patch lacks keeps
        // its present text until the table is read again.
        applyPatches();
        callIfSet(onSuccess);
    };
    network.request({.path = API_LanguageUpdate, .onFailure = fail, .onReply = take, .isRepeatable = true});
}

std::string LanguageRuntime::operator[](std::string_view key) const
{
    // `emplace` reports whether the key is new to the set, so each missing key is warned of once.
    if (!key.empty() && !has(key) && missingKeys_.emplace(key).second)
        warningLog("No text for the key", key);
    return textOrKey(key);
}

std::string LanguageRuntime::textOrKey(std::string_view keyOrText) const
{
    const Json& text = texts_[keyOrText];
    // Only a value stored as a number gets the language's digits; digits inside a text stay as
    // written.
    return text.isNumber() ? adjustDigits(text.text()) : text.text(keyOrText);
}

std::string LanguageRuntime::localizedString(std::string_view key, const std::vector<Placeholder>& arguments) const
{
    return fillPlaceholders((*this)[key], arguments);
}

std::string LanguageRuntime::fillPlaceholders(std::string_view text, const std::vector<Placeholder>& arguments) const
{
    constexpr std::string_view mark = "$$";
    std::string filled;
    while (!text.empty()) {
        auto argument = arguments.end();
        if (text.starts_with(mark)) {
            const auto nameStart = text.begin() + mark.size();
            // The name is the longest run of letters and digits, so "$$num2" asks for "num2" and
            // never for "num".
            const std::string_view name(nameStart, std::find_if_not(nameStart, text.end(), isNameCharacter));
            argument = std::ranges::find(arguments, name, &Placeholder::name);
        }
        if (argument == arguments.end()) {
            // Without a matching argument one character is copied and the search goes on behind
            // it, which leaves an unknown placeholder as it was.
            filled += text.front();
            text.remove_prefix(1);
        } else {
            filled += argument->isNumber ? adjustDigits(argument->value) : argument->value;
            // For "$$num days" with num = 3, "3" is added and five characters are skipped, giving
            // "3 days" in English. The value goes straight to the result, so a "$$" inside it
            // isn't filled in turn.
            text.remove_prefix(mark.size() + argument->name.size());
        }
    }
    return filled;
}

std::string LanguageRuntime::adjustDigits(std::string text) const
{
    return isLanguageRightToLeft() ? Toolbox::convertEnglishNumberToPersian(text) : text;
}

std::string LanguageRuntime::amount(std::int64_t value) const
{
    return adjustDigits(Toolbox::stringThousandCommaSeperated(value));
}

std::string LanguageRuntime::mediumAmount(std::int64_t value) const
{
    return adjustNumber(Toolbox::addKForLargeNumber(Toolbox::stringThousandCommaSeperated(value)));
}

std::string LanguageRuntime::shortAmount(std::int64_t value) const
{
    return adjustNumber(Toolbox::shortenLongNumber(double(value)));
}

double LanguageRuntime::adjustX(double x, double offset) const
{
    // In a content area 1000 wide, x = 100 with offset 5 becomes 905 right to left; left to right
    // it stays 100 and the offset is ignored.
    return isLanguageRightToLeft() ? platform.device.contentSize().width - x + offset : x;
}
