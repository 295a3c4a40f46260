/*
 * Keeps one table of error texts per language and looks codes up in that of the current language.
 * A table is made from the build's texts at its first lookup, unless the stored one was read
 * before; a download replaces it in memory and on disk. Whatever its source, it passes through
 * `completed`, which fills gaps from the build.
 */
#include "core/ErrorController.h"

#include "base/Files.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Network.h"
#include "platform/Platform.h"

namespace {

std::string storedPath(const std::string& lang)
{
    return platform.folders.documents + (lang == "fa" ? "Errors_fa_IR.txt" : "Errors_en_US.txt");
}

// Fills in the build's texts where the table has none: it may be older than the build.
Json completed(Json table, const std::string& lang)
{
    const Json builtIn = readJsonFile(platform.folders.assets + "texts/errors-" + lang + ".json");
    for (const auto& [code, message] : builtIn.members())
        if (!table[code].asText())
            table.set(code, message);
    return table;
}

// A key must read as an integer, so a record with nothing but a "version" doesn't pass for a
// table.
bool holdsMessages(const Json& table)
{
    return std::ranges::any_of(
        table.members(), [](const auto& member) { return Json(member.first).asInteger() && member.second.asText(); });
}

std::string shown(const Json& value)
{
    return value.isNumber() ? Language.adjustNumber(value.text()) : value.text(" ");
}

// The message comes from outside, so it is never handed to printf. Any other percent sign stays as it is.
std::string filled(std::string_view message, const Json::Array& arguments)
{
    std::string text;
    auto argument = arguments.begin();
    while (!message.empty()) {
        // In English, with the argument 7, "50%% of %s" becomes "50% of 7": either pair takes two
        // characters from the message and puts out one sign or one argument.
        const bool isGap = message.starts_with("%s");
        if (isGap)
            text += argument == arguments.end() ? " " : shown(*argument++);
        else
            text += message.front();
        message.remove_prefix(isGap || message.starts_with("%%") ? 2 : 1);
    }
    return text;
}

} // namespace

Json& ErrorTexts::currentTable()
{
    const auto [table, isNew] = tables_.try_emplace(Language.lang);
    if (isNew)
        table->second = completed({{"version", builtInStamp_}}, Language.lang);
    return table->second;
}

std::optional<std::string> ErrorTexts::getErrorMessage(const Json& errorData)
{
    const std::string code = errorData["code"].text();
    const Json::Array& arguments = errorData["arguments"].items();
    // Without arguments the message is returned as it stands, so "%s" and "%%" stay in it.
    const auto message = arguments.empty() ? currentTable()[code].asText() : getErrorMessageByParams(code, arguments);
    if (!message)
        errorLog("could not find error message for code :", code);
    return message;
}

std::optional<std::string> ErrorTexts::getErrorMessageByParams(std::string_view code, const Json::Array& arguments)
{
    const Json& message = currentTable()[code];
    return message.asText() ? std::optional(filled(shown(message), arguments)) : std::nullopt;
}

bool ErrorTexts::checkErrorMessagesFilesVersion(int constantsVersion)
{
    return constantsVersion > currentTable()["version"].integer();
}

void ErrorTexts::getErrorMessagesFilesFromServer(int constantsVersion, Action onSuccess, Action onFailure)
{
    const auto fail = [onFailure](const Failure& failure) {
        log3("Failed to get error messages :", failure.text);
        callIfSet(onFailure);
    };
    // The language is captured when the request is made, so a reply that arrives after a change of
    // language still lands in its own table and file.
    const auto take = [=, this, lang = Language.lang](const Json& data) {
        if (!holdsMessages(data))
            return fail({"The reply holds no messages"});
        Json table = data;
        table.set("version", constantsVersion);
        // The file gets the table before the build's texts are added, so a later build can fill
        // the same gaps with its own.
        writeFile(storedPath(lang), table.dump());
        tables_[lang] = completed(std::move(table), lang);
        callIfSet(onSuccess);
    };
    network.request({.path = API_Get_Error_Messages,
                     .body = {{"lang_id", Language.lang == "fa" ? "fa-IR" : "en-US"}},
                     .onFailure = fail,
                     .onReply = take,
                     .isRepeatable = true});
}

void ErrorTexts::readErrorMessagesFiles()
{
    // A table in memory wins over the file, so this has to run before the first lookup, which
    // makes one.
    if (tables_.contains(Language.lang))
        return;
    Json stored = readJsonFile(storedPath(Language.lang));
    if (!holdsMessages(stored))
        return warningLog("Error Messages Not Found");
    stored.erase("version");
    tables_[Language.lang] = completed(std::move(stored), Language.lang);
}

void ErrorTexts::loadDefaultErrorMessagesFile()
{
    // Tables take the stamp only when they are made, so the old ones have to go for the new stamp
    // to count.
    tables_.clear();
    builtInStamp_ = Constants.version;
}
