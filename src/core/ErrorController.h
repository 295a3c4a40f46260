#pragma once

#include "base/Global.h"
#include "base/Json.h"
#include "base/Signal.h"

// Turns the game server's error codes into messages in the player's language. Each language has a table: the server's,
// which is kept for the next start, with the built-in texts for what that lacks.
class ErrorTexts {
public:
    // `errorData` is the "data" of a refusal: its "code" and perhaps "arguments". Nothing if the code has no message.
    std::optional<std::string> getErrorMessage(const Json& errorData);
    // Each "%s" takes the next argument, or a blank when they have run out.
    std::optional<std::string> getErrorMessageByParams(std::string_view code, const Json::Array& arguments);

    // Whether the current language's table is older than this version of the constants.
    bool checkErrorMessagesFilesVersion(int constantsVersion);
    // Downloads the current language's table, which then counts as being of that version.
    void getErrorMessagesFilesFromServer(int constantsVersion, Action onSuccess, Action onFailure);
    // At the start, takes the current language's stored table. Its version doesn't count: each run asks for a new one.
    void readErrorMessagesFiles();
    // Returns to the built-in tables, and lets them count as being of the version of `Constants`.
    void loadDefaultErrorMessagesFile();

private:
    Json& currentTable();

    // By language; from code to message, and "version".
    std::map<std::string, Json> tables_;
    int builtInStamp_ = 0;
};

inline ErrorTexts& ErrorController = globalPlace<ErrorTexts>.object;
