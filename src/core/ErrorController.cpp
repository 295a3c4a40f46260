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

Json builtInTable(const std::string& lang)
{
    return readJsonFile(platform.folders.assets + "texts/errors-" + lang + ".json");
}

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
        table->second = builtInTable(Language.lang).set("version", builtInStamp_);
    return table->second;
}

std::optional<std::string> ErrorTexts::getErrorMessage(const Json& errorData)
{
    const std::string code = errorData["code"].text();
    const Json::Array& arguments = errorData["arguments"].items();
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

bool ErrorTexts::checkErrorMessagesFilesVersion(std::optional<int> constantsVersion)
{
    return constantsVersion > currentTable()["version"].integer();
}

void ErrorTexts::getErrorMessagesFilesFromServer(int constantsVersion, Action onSuccess, Action onFailure)
{
    const auto fail = [onFailure](const Failure& failure) {
        log3("Failed to get error messages :", failure.text);
        callIfSet(onFailure);
    };
    const auto take = [=, this, lang = Language.lang](const Json& data) {
        if (!holdsMessages(data))
            return fail({"The reply holds no messages"});
        Json& table = tables_[lang] = data;
        table.set("version", constantsVersion);
        writeFile(storedPath(lang), table.dump());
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
    Json stored = readJsonFile(storedPath(Language.lang));
    if (!holdsMessages(stored))
        warningLog("Error Messages Not Found");
    else if (stored["version"].integer() >= builtInVersion)
        tables_[Language.lang] = std::move(stored);
}

void ErrorTexts::loadDefaultErrorMessagesFile()
{
    tables_.clear();
    builtInStamp_ = Constants.version;
}
