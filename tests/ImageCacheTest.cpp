/*
 * Checks how the image cache of ResourceManager decides between built-in, stored and downloaded
 * files. A test sets the reply for a storage path, then loads a list of names with MD5 digests or
 * shows a CachedImageView, and compares the bytes of the file that would be drawn and the number
 * of downloads. The same rules are tried on bad replies, undrawable pictures, odd names and
 * skeletons.
 */
#include "core/CachedImageView.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/ResourceManager.h"
#include "platform/Digest.h"
#include "scene/Pictures.h"
#include "tests/Outcome.h"

#include <random>

namespace {

using standin::Page;

constexpr char mentorFile[] = "Tutorial/Dandelion@2x.png";                     // not art
// A view asks for this name, while the request goes to the path below: the folder and the @2x
// before the extension are added on the way.
constexpr char newPicture[] = "Cards/New Fruit.png";                           // not art
constexpr char newPicturePath[] = "cardpool/Assets-SD/Cards/New Fruit@2x.png"; // not art

// A grey picture of 8 by 8 pixels, with its details in that many scans.
std::string progressiveJpeg(int scans)
{
    using namespace std::string_literals;
    const std::string codes = std::string("\1") + std::string(15, '\0');
    // The s suffix gives each literal its full length. Without it, a literal would end at its
    // first zero byte and the file would be cut short.
    std::string file = "\xFF\xD8\xFF\xDB\0\x43\0"s + std::string(64, '\1') +
                       "\xFF\xC2\0\x0B\x08\0\x08\0\x08\1\1\x11\0"s + "\xFF\xC4\0\x14\0"s + codes + '\0' +
                       "\xFF\xC4\0\x14\x10"s + codes + '\0' + "\xFF\xDA\0\x08\1\1\0\0\0\0\0"s;
    // Each scan adds 12 bytes, so even 1000 of them make a file of little more than 12,000 bytes:
    // small to fetch, but with much work for a decoder.
    for (int scan = 0; scan < scans; ++scan)
        file += "\xFF\xDA\0\x08\1\1\0\1\x3F\0\0\0"s;
    return file + "\xFF\xD9";
}

class ImageCacheTest : public testing::Test {
protected:
    // The reply has to be in place before loadConfig asks for it. The result tells whether the
    // list was loaded, not whether its files were usable.
    bool loadList(const Json& files)
    {
        game.answer(API_ImageConfig, Json{{"status", true}, {"data", {{"files", files}}}});
        return succeeds(game, std::bind_front(&ImageCache::loadConfig, &ResourceManager));
    }

    // Counts requests since the game began, including those whose reply was refused or broken.
    int downloads()
    {
        return int(std::ranges::count_if(game.transport().sent(),
                                         [](const auto& sent) { return sent.path.starts_with(API_ImageStorage); }));
    }

    CachedImageView& show(const std::string& name)
    {
        return stage.topLayer.add<CachedImageView>({},
                                                   {.name = name, .size = {40, 60}, .onLoaded = [this] { ++loaded; }});
    }

    // Returns the bytes of the file that the name leads to at this moment, or an empty string if
    // it can't be read.
    static std::string drawnFor(const std::string& name) { return readFile(pictures.find(name).path).value_or(""); }

    TestGame game;
    int loaded = 0;
    // Read right after the game is built and before a test loads a list, so this is the built-in
    // picture. The one below merely serves as a different, valid picture.
    const std::string mentor = drawnFor(Path_MentorImage);
    const std::string otherArt = drawnFor(Path_MissingImage);
};

TEST_F(ImageCacheTest, WhatMatchesTheListIsNeverFetched)
{
    // The list may write digests in capitals and names with or without the assets folder. Each
    // form has to match the built-in file, or it would be downloaded needlessly.
    std::string digest = md5Hex(mentor);
    std::ranges::transform(digest, digest.begin(), toupper);
    for (const std::string& listedName : {std::string(mentorFile), Constants.Path_Assets + mentorFile}) {
        EXPECT_TRUE(loadList({{listedName, digest}}));
        EXPECT_FALSE(show(Path_MentorImage).showsPlaceholder());
    }
    EXPECT_EQ(downloads(), 0);
}

TEST_F(ImageCacheTest, AReplacedPictureIsDrawnEverywhereAndFetchedOnce)
{
    game.answer(concat(API_ImageStorage, mentorFile), Page{otherArt});
    for (int load = 0; load < 2; ++load) {
        EXPECT_TRUE(loadList({{mentorFile, md5Hex(otherArt)}}));
        EXPECT_TRUE(drawnFor(Path_MentorImage) == otherArt);
        EXPECT_FALSE(show(Path_MentorImage).showsPlaceholder());
    }
    // The first load fetches the picture; the second finds the stored copy matching the digest and
    // asks for nothing.
    EXPECT_EQ(downloads(), 1);
}

TEST_F(ImageCacheTest, ABadDownloadNeverReplacesGoodArt)
{
    const std::string path = concat(API_ImageStorage, mentorFile);
    // The second reply carries the right bytes with status 500, so a matching digest alone must
    // not be enough. The other two are incomplete and can't match the digest of the whole picture.
    for (const auto& reply : std::vector<standin::Substitute>{
             standin::Fault::CutInHalf, Page{otherArt, "image/png", 500}, Page{otherArt.substr(0, 100)}}) {
        game.answer(path, reply);
        EXPECT_TRUE(loadList({{mentorFile, md5Hex(otherArt)}}));
        EXPECT_TRUE(drawnFor(Path_MentorImage) == mentor);
    }

    // A view of the outdated picture tries again.
    game.answer(path, Page{otherArt});
    CachedImageView& view = show(Path_MentorImage);
    game.advance(100);
    EXPECT_FALSE(view.showsPlaceholder());
    EXPECT_TRUE(drawnFor(Path_MentorImage) == otherArt);
}

TEST_F(ImageCacheTest, AListedFileThatCanNotBeDrawnLeavesTheBuiltInPicture)
{
    const TemporaryFolder folder;
    // One pixel wide and 4097 high, this picture is valid and tiny as a file, so only its height
    // can be the reason to refuse it.
    ASSERT_TRUE((Bitmap{1, 4097, std::vector<std::uint32_t>(4097)}.savePng(folder.path() + "/tall")));
    // A real photograph, whose frame claims to be 12,000 pixels high.
    std::string photograph = drawnFor("Heroes/Backdrop0.jpg");
    // The height stands 5 bytes after the start of the frame marker: 2 for the marker, 2 for the
    // length and 1 for the precision. 0x2EE0 is 12,000. The marker that is absent gives npos, the
    // greatest value, so min picks the one that exists.
    photograph.replace(std::min(photograph.find("\xFF\xC0"), photograph.find("\xFF\xC2")) + 5, 2, "\x2E\xE0");

    // It begins like a small photograph and goes on as a drawing.
    const std::string drawing = "\xFF\xD8\xFF\xC0\x11\x11\x08\1\1\1\1"
                                "<svg xmlns='http://www.w3.org/2000/svg' width='5000' height='5000'/>";
    // The same builder with 10 scans gives a picture that can be decoded, so the one with 1000
    // below is refused for its number of scans and not for a malformed file.
    ASSERT_TRUE(Bitmap::decode(progressiveJpeg(10)));

    for (const std::string& junk : {std::string("junk"), otherArt.substr(0, 100), progressiveJpeg(1000), drawing,
                                    readFile(folder.path() + "/tall").value(), photograph}) {
        game.answer(concat(API_ImageStorage, mentorFile), Page{junk});
        // The digest is taken from the junk itself, so the download agrees with the list and just
        // the check for a drawable picture can keep it out.
        EXPECT_TRUE(loadList({{mentorFile, md5Hex(junk)}}));
        EXPECT_TRUE(drawnFor(Path_MentorImage) == mentor);
        EXPECT_FALSE(show(Path_MentorImage).showsPlaceholder());
    }
}

TEST_F(ImageCacheTest, APhotographOfManyMegabytesIsTaken)
{
    const TemporaryFolder folder;
    Bitmap noise{1600, 1200};
    // Random pixels hardly compress: of 1600 * 1200 * 4 = 7,680,000 bytes, more than 5,000,000
    // remain in the PNG. The generator has its default seed, so the noise is the same in every
    // run.
    std::generate_n(std::back_inserter(noise.pixels), 1600 * 1200, std::minstd_rand());
    ASSERT_TRUE(noise.savePng(folder.path() + "/noise"));
    const std::string photograph = readFile(folder.path() + "/noise").value();
    ASSERT_GT(photograph.size(), 5'000'000U);
    EXPECT_TRUE(Bitmap::decode(photograph));
}

TEST_F(ImageCacheTest, NamesFromOutsideStayInsideTheCache)
{
    // Such names don't make the list as a whole fail; they just lead to no download, neither from
    // here nor when a view or a skeleton asks for them.
    EXPECT_TRUE(loadList({{"../settings.txt", "0"}, {"/tmp/x", "0"}, {"Assets-SD/../../x", "0"}, {"", "0"}}));
    show("../settings.txt");
    show("");
    ResourceManager.fetchSkeleton("Heroes/../../cookies.txt", {});
    EXPECT_EQ(downloads(), 0);

    for (const char* name : {"../../build-settings.json", "%2e%2e/%2e%2e/build-settings.json", "/etc/passwd", "Cards"})
        EXPECT_EQ(game.server().handle({.url = Constants.API_Path + API_ImageStorage + name}).status, 404) << name;
}

TEST_F(ImageCacheTest, ANewPictureTakesThePlaceholdersPlace)
{
    // A network's sign-in page arrives as a successful reply, so the content has to show that it
    // is no picture. The name is then listed as missing.
    game.answer(newPicturePath, Page{"<html>Sign in to this network</html>"});
    CachedImageView& unlucky = show(newPicture);
    game.advance(100);
    EXPECT_TRUE(unlucky.showsPlaceholder());
    EXPECT_TRUE(pictures.missingNames().contains(newPicture));

    game.answer(newPicturePath, Page{mentor});
    // This view asks for the picture and is gone before the reply. Its onLoaded must not run,
    // which is why loaded is 1 below, and the next view shares its download: 2 in all, with the
    // failed one.
    show(newPicture).removeSelf();
    CachedImageView& view = show(newPicture);
    // Moved and reordered while the placeholder is still shown, the view must keep its position,
    // size and place among its siblings when the picture comes.
    view.setPosition({30, 40});
    view.toBack();
    game.advance(100);
    EXPECT_EQ(view.pictureName(), newPicture);
    EXPECT_EQ(view.bounds(), Rect::around({30, 40}, {40, 60}));
    EXPECT_EQ(stage.topLayer.indexOf(view), 0);
    EXPECT_EQ(loaded, 1);
    EXPECT_EQ(downloads(), 2);
    EXPECT_TRUE(game.transport().sent().back().request.url.ends_with("/New%20Fruit@2x.png")); // not art
}

TEST_F(ImageCacheTest, ASkeletonIsStoredOnlyIfItIsOne)
{
    const std::string file = "Heroes/Newcomer/body.json";
    const std::string skeleton = readFile(ResourceManager.findSkeleton("Json/intro.json").value()).value();
    std::vector<bool> found;
    const std::string otherLayout = R"({"bones": [{"name": "root"}],
        "slots": [{"name": "hat", "bone": "root", "attachment": "hat"}], "sizes": {"hat": {"width": 9, "height": 9}}})";
    for (const std::string& reply :
         {std::string(R"({"status": false})"), skeleton.substr(0, 50), otherLayout, skeleton}) {
        // Asked before every reply, this shows that none of the earlier ones was stored.
        EXPECT_FALSE(ResourceManager.findSkeleton(file));
        game.answer(concat(API_ImageStorage, Constants.Path_Assets, file), Page{reply});
        ResourceManager.fetchSkeleton(file, [&] { found.push_back(ResourceManager.findSkeleton(file).has_value()); });
        game.advance(100);
    }
    // Four replies leave a single entry, so the callback runs for the real skeleton alone. The
    // refusal, the cut JSON and the well-formed JSON with another layout don't call it.
    EXPECT_EQ(found, std::vector{true});
}

} // namespace
