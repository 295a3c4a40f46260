/*
 * Reads files whole and replaces them whole, so that a reader finds either the old contents or the
 * new. A write locks the folder, fills a file beside the target, flushes it and renames it over
 * the target. The locks are between open descriptors and end when these are closed. Most failures
 * come back as false, nothing or null rather than as exceptions.
 */
#include "base/Files.h"

#include "base/Log.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// Every file of a folder is first written under this name, so that the next write clears what a killed one has left.
constexpr char unfinishedName[] = ".unfinished";

// Between programs. It ends with one that is killed.
class Lock {
public:
    Lock(const std::string& path, int openMode)
        : descriptor_(open(path.c_str(), openMode | O_CLOEXEC, S_IRUSR | S_IWUSR))
    {}
    Lock(const Lock&) = delete;
    Lock& operator=(const Lock&) = delete;
    ~Lock() { close(descriptor_); }

    void waitFor()
    {
        while (flock(descriptor_, LOCK_EX) != 0 && errno == EINTR) {
        }
    }
    // Where nothing can be locked, nobody has to stand back.
    bool tryToTake() { return flock(descriptor_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }

private:
    int descriptor_;
};

// While it lives, all others who want to write into the folder wait.
class FolderLock : Lock {
public:
    // Locks the folder and not the file, because each write puts a new file in the old one's place
    // and a lock would stay with the old.
    explicit FolderLock(const std::string& folder) : Lock(folder + "/.", O_RDONLY) { waitFor(); }
};

// Makes it, if need be.
std::string folderOf(const std::string& path)
{
    std::string folder = fs::path(path).parent_path();
    makeFolder(folder);
    return folder;
}

bool writeAndFlush(int descriptor, std::string_view contents)
{
    // A write may take only part of the contents, so it goes on with the rest. After an
    // interruption the count is -1, which max() turns into 0, and the same bytes are tried again.
    while (!contents.empty()) {
        const ssize_t written = ::write(descriptor, contents.data(), contents.size());
        if (written < 0 && errno != EINTR)
            return false;
        contents.remove_prefix(std::max<ssize_t>(written, 0));
    }
    // The contents must reach the disk before the rename gives them the real name.
    return fsync(descriptor) == 0;
}

// For whoever has locked the folder.
bool replaceFile(const std::string& path, std::string_view contents)
{
    // In the same folder, so that the rename stays within one file system.
    const fs::path beside = fs::path(path).parent_path() / unfinishedName;
    // O_EXCL below refuses a name that is still taken.
    removeFile(beside);
    const int descriptor = open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (descriptor >= 0) {
        const bool isWritten = writeAndFlush(descriptor, contents);
        // close() comes first in the condition so that it runs even after a failed write.
        if (close(descriptor) == 0 && isWritten && std::rename(beside.c_str(), path.c_str()) == 0)
            return true;
    }
    // Logged before unlink(), which may change errno.
    log("Could not write", path, std::strerror(errno));
    if (descriptor >= 0)
        unlink(beside.c_str());
    return false;
}

} // namespace

std::optional<std::string> readFile(const std::string& path)
{
    std::FILE* file = std::fopen(path.c_str(), "rb");
    if (!file)
        return {};
    std::string contents;
    char block[16384];
    while (const size_t count = std::fread(block, 1, sizeof block, file))
        contents.append(block, count);
    // fread() gives 0 at the end and on an error alike; only this tells them apart, and half a
    // file counts as none.
    const bool hasFailed = std::ferror(file);
    std::fclose(file);
    if (hasFailed)
        return {};
    return contents;
}

Json readJsonFile(const std::string& path)
{
    return Json::parse(readFile(path).value_or("")).value_or(Json());
}

bool writeFile(const std::string& path, std::string_view contents)
{
    const FolderLock lock(folderOf(path));
    return replaceFile(path, contents);
}

bool changeFile(const std::string& path, const std::function<std::string(const std::string&)>& change)
{
    // One lock covers reading and writing, so no other writer's change is lost in between.
    // `change` must not write into the same folder: it would wait for this lock forever. For a
    // missing file it gets an empty text.
    const FolderLock lock(folderOf(path));
    return replaceFile(path, change(readFile(path).value_or("")));
}

// A file is never changed in its place, so a link does.
void keepCopy(const std::string& path, const std::string& copy)
{
    // A link can't be made under a name that exists.
    removeFile(copy);
    std::error_code ignored;
    fs::create_hard_link(path, copy, ignored);
}

std::shared_ptr<const void> claimFile(const std::string& path)
{
    // The claim lasts as long as the returned pointer or a copy of it. Null means that another
    // holder has the file.
    const auto lock = std::make_shared<Lock>(path, O_RDWR | O_CREAT);
    return lock->tryToTake() ? lock : nullptr;
}

bool fileExists(const std::string& path)
{
    std::error_code ignored;
    return fs::is_regular_file(path, ignored);
}

bool isMissing(const std::string& path)
{
    struct stat ignored {};
    // Only a certain absence counts, not a refusal to look. lstat() doesn't follow links, so a
    // link to nowhere is there.
    return lstat(path.c_str(), &ignored) != 0 && errno == ENOENT;
}

// Nobody but the user can enter what it makes.
bool makeFolder(const std::string& path)
{
    // For "/a/b" it makes "/a", then "/a/b"; the search starts behind the first character and so
    // skips the leading slash. Folders that exist make mkdir() fail, which doesn't matter: the
    // check at the end decides.
    for (std::size_t end = 0; end != path.npos;) {
        end = path.find('/', end + 1);
        mkdir(path.substr(0, end).c_str(), S_IRWXU);
    }
    std::error_code ignored;
    return fs::is_directory(path, ignored);
}

// Takes a folder with all that is in it, too.
void removeFile(const std::string& path)
{
    std::error_code ignored;
    fs::remove_all(path, ignored);
}

bool isSafeFileName(std::string_view name)
{
    // Unsigned, so that the bytes of letters beyond ASCII don't count as control characters.
    const auto isOdd = [](unsigned char letter) { return letter < ' ' || letter == '\\' || letter == ':'; };
    const auto isNoName = [](const std::string& step) { return step.empty() || step == "." || step == ".."; };
    return std::ranges::none_of(name, isOdd) && std::ranges::none_of(split(name, '/'), isNoName);
}

TemporaryFolder::TemporaryFolder()
{
    std::error_code error;
    const fs::path parent = fs::temp_directory_path(error);
    path_ = (error ? fs::path("/tmp") : parent) / "grovanta-XXXXXX";
    if (!mkdtemp(path_.data()))
        log("Could not make a temporary folder", std::strerror(errno));
    // Added only now, because mkdtemp() needs the six X at the very end and replaces them in
    // place.
    path_ += '/';
}

TemporaryFolder::~TemporaryFolder()
{
    removeFile(path_);
}
