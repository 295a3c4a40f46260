/*
 * Checks the text encodings behind requests and the hub stream against fixed expected strings, so
 * a change that breaks encoding and decoding alike still shows. The hub tests share one key and
 * two helpers: one wraps a payload as a record frame, the other feeds a stream to a reader in
 * slices and collects what comes out.
 */
#include "base/Codecs.h"
#include "base/Url.h"
#include "core/Envelope.h"
#include "core/HubFrames.h"
#include "platform/Digest.h"

#include <gtest/gtest.h>

namespace {

constexpr const char* hubKey = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";

std::string record(const std::string& payload)
{
    return HubFrame{HubFrame::Kind::Record, payload}.encode(hubKey);
}

// `pieceSize` must be above zero, or `start` stands still. One slice may finish several frames or
// none, so the reader is drained after each append; its unfinished bytes carry over to the next
// one.
std::vector<std::string> payloadsIn(const std::string& stream, std::size_t pieceSize)
{
    HubFrameReader reader(hubKey);
    std::vector<std::string> payloads;
    for (std::size_t start = 0; start < stream.size(); start += pieceSize) {
        reader.append(stream.substr(start, pieceSize));
        while (const auto frame = reader.next())
            payloads.push_back(frame->payload);
    }
    return payloads;
}

} // namespace

TEST(Codecs, Base64IsTheStandardOne)
{
    // The last case gives its length because it holds a zero byte. Its bits fall into the groups
    // 62, 63, 60 and 0, which are `+`, `/`, `8` and `A`.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foobar", "Zm9vYmFy"}, {{"\xfb\xff\0", 3}, "+/8A"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(base64::encode(bytes), text);
        EXPECT_EQ(base64::decode(text), bytes);
    }
    // Line breaks are skipped and the closing `==` may be missing: `Yg` alone still gives `b`.
    EXPECT_EQ(base64::decode("Zm9v\r\nYg\n"), "foob");
    for (const char* broken : {"Zm9v!", "Z", "Zg==Zg==", "<html>"})
        EXPECT_EQ(base64::decode(broken), std::nullopt) << broken;
}

TEST(Codecs, XorRepeatsItsKeyByteByByte)
{
    // `a` is 0x61, so the two key bytes turn it by turns into 0x60 and 0x63, a backquote and a
    // `c`.
    EXPECT_EQ(xorEncryptWithKey("aaaaa", "\x01\x02"), "`c`c`");
    EXPECT_EQ(xorDecrypt(xorEncrypt("سیب و پرتقال", "key"), "key"), "سیب و پرتقال");
    EXPECT_EQ(xorEncrypt("", "key"), "");
    EXPECT_EQ(xorDecrypt("", "key"), std::nullopt);
}

TEST(Codecs, UrlEscapes)
{
    // A lone line feed goes out as the pair `%0D%0A`, which decoding must fold back for the round
    // trip below to hold.
    EXPECT_EQ(urlEncode("a+b c/=~é\n"), "a%2Bb+c%2F%3D~%C3%A9%0D%0A");
    EXPECT_EQ(urlDecode("a%2Bb+c%c3%A9 100% %zz %4"), "a+b cé 100% %zz %4");
    EXPECT_EQ(urlDecode(urlEncode("a\nb\r\nc\r")), "a\nb\r\nc\r");
}

TEST(Codecs, UrlsNameTheHostThatIsReallyAsked)
{
    // Text, host, path and query. What stands before an `@` is no host, and a `?` ends the host
    // even without a slash.
    const std::array<std::string, 4> cases[] = {
        {"https://Home.test:8443/a/b%20c+d?t=5#x", "home.test", "a/b c+d", "t=5"},
        {"https://home.test:1@evil.test/", "evil.test", "", ""},
        {"https://evil.test?https://home.test/", "evil.test", "", "https://home.test/"},
        {"/cards?from=https://home.test/", "", "cards", "from=https://home.test/"},
        {"", "", "", ""},
    };
    for (const auto& expected : cases) {
        const Url url = Url::parse(expected[0]);
        EXPECT_EQ((std::array{expected[0], url.host, url.path, url.query}), expected);
    }
}

TEST(Codecs, Digests)
{
    EXPECT_EQ(md5Hex("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(sha512Hex("abc").substr(0, 32), "ddaf35a193617abacc417349ae204131");
    EXPECT_EQ(sha512Hex("abc").size(), 128);
    EXPECT_NE(secureRandomText(18), secureRandomText(18));
}

TEST(Codecs, TheEnvelopeIsTheOneThatTheServerSpeaks)
{
    const Envelope envelope({.keys = {{"server", "Kiwi7"}}});
    EXPECT_EQ(envelope.wrapRequest({{"client", "iOS"}}), "edata=MEsUBV4uBwNLDWkAODoVNg%3D%3D&version=2");
}

TEST(HubFrames, AreTheOnesThatTheHubSpeaks)
{
    // The extra parentheses keep the macro from splitting its arguments at the comma inside the
    // braces.
    EXPECT_EQ((HubFrame{HubFrame::Kind::Subscribe, "user7"}.encode(hubKey)),
              "__SUBSCRIBE__JRoNKCYsJHU=__ENDSUBSCRIBE__");
    EXPECT_EQ((HubFrame{HubFrame::Kind::Unsubscribe, "tribe-12"}.encode(hubKey)),
              "__UNSUBSCRIBE__JQoJNBwrEjwEHgJx__ENDUNSUBSCRIBE__");
    EXPECT_EQ(record(R"({"push_message_type":"league_ended"})"),
              "__JSON__START__JDsJMyEeCScReHogLn0BOAtgBTIxHjsvAwkIdAopPSoeHy17ERp0Ii09Az4JFx9v__JSON__END__");
}

TEST(HubFrames, AreFoundAmongNoiseHoweverTheStreamIsCut)
{
    const std::string noises[] = {
        "",
        "\r\nhello __ there_",
        "__JSON__END__",
        "__JSON__START__!not base64!__JSON__END__",
        "__JSON__START__Zm9v",
        "__JSON__START__Zm9v__JSON__E",
        "__SUBSCRIBE__Zm9v__JSON__END__",
    };
    // The opening mark is 15 characters long, so the line break put in at 20 lands inside the
    // encoded payload and must be ignored there.
    for (const std::string& noise : noises)
        for (const std::size_t pieceSize : {1, 7, 1000})
            EXPECT_EQ(payloadsIn(noise + record("one") + noise + record("two").insert(20, "\n"), pieceSize),
                      (std::vector<std::string>{"one", "two"}))
                << noise << " in pieces of " << pieceSize;
}
