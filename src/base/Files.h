#pragma once

#include "base/Json.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

// Nothing if the file is missing or can't be read.
std::optional<std::string> readFile(const std::string& path);

// Null if the file is missing or holds no JSON.
Json readJsonFile(const std::string& path);

// Replaces the file whole: written beside, flushed, renamed. If anything fails, the old file stays as it was and the
// failure is logged. Missing folders are made. Only the user can read the file.
bool writeFile(const std::string& path, std::string_view contents);
// The same, by what the file holds: no other program writes into the folder meanwhile. A file that is missing or can't
// be read holds nothing.
bool changeFile(const std::string& path, const std::function<std::string(const std::string& contents)>& change);
// A second name for what the file holds now. Nothing happens where that can't be had.
void keepCopy(const std::string& path, const std::string& copy);

// Null while another program has it. It is given back with the last copy, or however that program ends.
std::shared_ptr<const void> claimFile(const std::string& path);

bool fileExists(const std::string& path);
// Nothing at all stands there, not even what can't be read.
bool isMissing(const std::string& path);
bool makeFolder(const std::string& path);
// Removes a file, or a folder with all that is in it.
void removeFile(const std::string& path);

// Whether a name that came from outside may be joined to a folder: relative, and unable to climb out of it.
bool isSafeFileName(std::string_view name);

// A new empty folder that is removed with all that is in it when this object goes.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    // Ends with a slash.
    const std::string& path() const { return path_; }

private:
    std::string path_;
};
