/*
 * Keeps downloaded art in a cache folder and in step with the server. loadConfig fetches the
 * server's list, takeList stores it under local names, and checkAndUpdateAllFiles compares digests
 * and downloads what differs. Downloads go through downloadFile, which joins requests for the same
 * file, and take, which tests the contents before they reach the folder. A file stays in outdated_
 * until take accepts it or finds that the server has nothing better, and hasPicture denies its
 * picture for that long.
 */
#include "core/ResourceManager.h"

#include "base/Codecs.h"
#include "base/Files.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Network.h"
#include "platform/Digest.h"
#include "platform/Platform.h"
#include "scene/Pictures.h"
#include "scene/Skeleton.h"

namespace {

std::string cachedPath(const std::string& file)
{
    return concat(platform.folders.documents, Path_ImageCache, "/", file);
}

std::string bundledAssetPath(const std::string& file)
{
    return platform.folders.art + file;
}

std::string pictureOf(const std::string& file)
{
    return replaceAll(replaceAll(file, "@2x.", "."), "@4x.", ".");
}

std::optional<std::string> resolveImageSource(const std::string& picture)
{
    for (const std::string& file : pictureFiles(picture))
        if (fileExists(cachedPath(file)))
            return cachedPath(file);
    return {};
}

std::string fileAddress(const std::string& nameOnServer)
{
    const std::string escaped = replaceAll(replaceAll(percentEncode(nameOnServer), "%2F", "/"), "%40", "@");
    return Constants.API_Path + API_ImageStorage + escaped;
}

bool namesPicture(const std::string& file)
{
    const std::string name = lowerCase(file);
    return name.ends_with(".png") || name.ends_with(".jpg") || name.ends_with(".jpeg");
}

bool isSkeleton(std::string_view contents)
{
    // 1 << 20 is 1,048,576 bytes. The size is tested first, so nothing longer gets parsed.
    constexpr std::size_t longest = 1 << 20;
    return contents.size() <= longest && Json::parse(contents).value_or(Json()).as<SkeletonData>().isSound();
}

} // namespace

ImageCache::ImageCache()
{
    pictures.sourceResolver = resolveImageSource;
}

void ImageCache::loadConfig(Action onStarted, FailureCallback onFailure)
{
    HttpRequest request{.url = Constants.API_Path + API_ImageConfig, .headers = {{"Content-Type", "application/json"}}};
    // Only the cookies are taken over, since the default content type is that of a form and this
    // request names its own.
    for (const std::string& cookies : headerValues(network.getDefaultHeader(Constants.API_Host), "Cookie"))
        request.headers.emplace_back("Cookie", cookies);
    log3("Fetching config from:", request.url);
    network.plainNetworkRequest(std::move(request), [=, this](const HttpReply& reply) {
        if (reply.isError)
            return callIfSet(onFailure, Failure{"Network error"});
        const auto document = Json::parse(reply.response);
        // Text that isn't JSON yields a failure too, so the document is sure to exist below.
        if (const auto failure = document ? checkForErrors(*document) : Failure{"Response error (Invalid JSON)"})
            return callIfSet(onFailure, *failure);
        takeList((*document)["data"]["files"]);
        // This only starts the downloads: onStarted doesn't wait for them to arrive.
        checkAndUpdateAllFiles();
        callIfSet(onStarted);
    });
}

void ImageCache::takeList(const Json& files)
{
    serverMD5Hashes_.clear();
    for (const auto& [name, digest] : files.members()) {
        // Without the prefix the name fits the cache and the bundled folder alike. The full name
        // is stored beside the digest, for the download address needs it.
        const std::string file =
            name.substr(name.starts_with(Constants.Path_Assets) ? Constants.Path_Assets.size() : 0);
        if (isSafeFileName(file))
            serverMD5Hashes_[file] = {name, lowerCase(digest.text())};
        else
            errorLog("The server lists a file outside the image cache:", name);
    }
}

void ImageCache::checkAndUpdateAllFiles()
{
    outdated_.clear();
    for (const auto& [file, listed] : serverMD5Hashes_) {
        // The cached copy goes before the bundled one, as it does in resolveImageSource. A file
        // found in neither place counts as outdated.
        const auto contents = readFile(fileExists(cachedPath(file)) ? cachedPath(file) : bundledAssetPath(file));
        if (!contents || md5Hex(*contents) != listed.digest) {
            outdated_.insert(file);
            downloadFile(file, {});
        }
    }
}

std::optional<std::string> ImageCache::outdatedFileOf(const std::string& picture) const
{
    for (const std::string& file : pictureFiles(picture))
        if (outdated_.contains(file))
            return file;
    return {};
}

bool ImageCache::hasPicture(const std::string& picture) const
{
    // One outdated variant is enough to deny the picture, even if an older copy could be drawn.
    return !outdatedFileOf(picture) && pictures.exists(picture);
}

void ImageCache::fetchPicture(const std::string& picture, Action onArrived)
{
    // An outdated variant is fetched before the one that suits the screen. For an unsafe name
    // nothing happens, and onArrived isn't called.
    if (isSafeFileName(picture))
        downloadFile(outdatedFileOf(picture).value_or(pictureFileForScreen(picture)), std::move(onArrived));
}

std::optional<std::string> ImageCache::findSkeleton(const std::string& file) const
{
    if (!isSafeFileName(file))
        return {};
    // The bundled skeleton wins and isn't tested; a cached one must prove sound each time.
    if (fileExists(bundledAssetPath(file)))
        return bundledAssetPath(file);
    if (isSkeleton(readFile(cachedPath(file)).value_or("")))
        return cachedPath(file);
    return {};
}

void ImageCache::fetchSkeleton(const std::string& file, Action onArrived)
{
    downloadFile(file, std::move(onArrived));
}

void ImageCache::downloadFile(const std::string& file, Action onArrived)
{
    if (!isSafeFileName(file))
        return errorLog("Refusing to download", file);
    // Must be asked before the next line, which creates the entry. Later callers only join the
    // list of the download under way.
    const bool isOnItsWay = downloads_.contains(file);
    downloads_[file].push_back(std::move(onArrived));
    if (isOnItsWay)
        return;

    // A listed file has changed under its old name: the time keeps proxies from answering with the old one.
    const std::string url = serverMD5Hashes_.contains(file)
                                ? concat(fileAddress(serverMD5Hashes_.at(file).name), "?t=", platform.wallClock())
                                : fileAddress(Constants.Path_Assets + file);
    log3("Download file:", url);
    network.plainNetworkRequest({.url = url}, [this, file](const HttpReply& reply) {
        // Taken out before any action runs, so that one asking for the file again starts a new
        // download. If the download fails, the actions are dropped uncalled.
        const std::vector<Action> waiting = std::move(downloads_.extract(file).mapped());
        if (!reply.isOk() || !take(file, reply.response))
            return log3("Failed to download " + file + ":", reply.status);
        for (const Action& action : waiting)
            callIfSet(action);
    });
}

// An error page, a damaged download or a file that can't be drawn never replaces good art. Says whether there is now
// something to show.
bool ImageCache::take(const std::string& file, const std::string& contents)
{
    const bool isListed = serverMD5Hashes_.contains(file);
    // The file stays in outdated_, so its picture is still denied and the next fetch tries again.
    if (isListed && md5Hex(contents) != serverMD5Hashes_.at(file).digest)
        return false;

    // Whatever else the server lists is stored unread, or every load would fetch it again.
    const bool isUsable = namesPicture(file) ? Bitmap::decode(contents).has_value() : isListed || isSkeleton(contents);
    // Contents that can't be used skip the write and leave the cached copy alone.
    if (isUsable && !writeFile(cachedPath(file), contents))
        return false;

    // The server has nothing better, so what is here will do.
    outdated_.erase(file);
    if (!isUsable) {
        errorLog("The server's copy can't be drawn:", file);
        return pictures.exists(pictureOf(file));
    }
    // Must follow the write, so that the next use loads the new file and not the old one again.
    pictures.forget(pictureOf(file));
    return true;
}
