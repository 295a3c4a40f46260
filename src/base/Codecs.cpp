/*
 * Turns bytes into text forms and back: Base64, hexadecimal digits and the escapes of web
 * addresses, with a repeating XOR that can be combined with Base64. The decoders for Base64 and
 * XOR text report bad input as nothing, while urlDecode() keeps what it can't read.
 */
#include "base/Codecs.h"

#include "base/Strings.h"

#include <charconv>

namespace {

constexpr std::string_view base64Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

bool isSafeInUrl(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_' ||
           c == '.' || c == '~';
}

std::string hexPair(unsigned char byte, std::string_view digits)
{
    return {digits[byte >> 4], digits[byte & 15]};
}

std::optional<char> byteOfHexPair(std::string_view pair)
{
    unsigned char byte = 0;
    const char* stop = std::from_chars(pair.data(), pair.data() + pair.size(), byte, 16).ptr;
    // Both digits must have been used: "4" at the end of a text, or "4G", stops after one and
    // gives nothing.
    return stop - pair.data() == 2 ? std::optional(char(byte)) : std::nullopt;
}

} // namespace

std::string base64::encode(std::string_view bytes)
{
    std::string text;
    unsigned bits = 0;
    int bitCount = 0;
    // Unsigned, or a byte above 127 would be widened as a negative number and spoil the bits
    // before it.
    for (const unsigned char byte : bytes) {
        bits = bits << 8 | byte;
        for (bitCount += 8; bitCount >= 6; bitCount -= 6)
            text += base64Alphabet[bits >> (bitCount - 6) & 63];
    }
    // Fills the last group with zero bits. "M" is 77: its upper six bits give 19, "T", and the two
    // left over, 01, become 010000, which is 16, "Q". Two signs of padding then make "TQ==".
    if (bitCount > 0)
        text += base64Alphabet[bits << (6 - bitCount) & 63];
    text.append((4 - text.size() % 4) % 4, '=');
    return text;
}

std::optional<std::string> base64::decode(std::string_view text)
{
    std::string bytes;
    unsigned bits = 0;
    int bitCount = 0;
    // The end is cut first, so "=" in the middle is an error. A text of nothing but padding
    // decodes to an empty string.
    for (const char c : text.substr(0, text.find_last_not_of("= \t\r\n") + 1)) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n')
            continue;
        const auto value = base64Alphabet.find(c);
        if (value == std::string_view::npos)
            return {};
        bits = bits << 6 | unsigned(value);
        bitCount += 6;
        if (bitCount >= 8) {
            bitCount -= 8;
            bytes += char(bits >> bitCount);
        }
    }
    // A single character left over can't stand for a byte.
    if (bitCount == 6)
        return {};
    return bytes;
}

std::string xorEncryptWithKey(std::string_view bytes, std::string_view key)
{
    std::string result(bytes);
    // Without a key the bytes stay as they are, and the remainder below never divides by 0.
    if (!key.empty())
        for (std::size_t i = 0; i < result.size(); ++i)
            result[i] ^= key[i % key.size()];
    return result;
}

std::string xorDecryptWithKey(std::string_view bytes, std::string_view key)
{
    return xorEncryptWithKey(bytes, key);
}

std::string xorEncrypt(std::string_view text, std::string_view key)
{
    return base64::encode(xorEncryptWithKey(text, key));
}

std::optional<std::string> xorDecrypt(std::string_view text, std::string_view key)
{
    const auto bytes = base64::decode(text);
    if (!bytes || bytes->empty())
        return {};
    return xorDecryptWithKey(*bytes, key);
}

std::string urlEncode(std::string_view text)
{
    std::string result;
    for (const char c : text) {
        if (isSafeInUrl(c))
            result += c;
        else if (c == ' ')
            result += '+';
        else if (c == '\n')
            result += "%0D%0A";
        else
            result += '%' + hexPair(c, "0123456789ABCDEF");
    }
    return result;
}

std::string percentEncode(std::string_view text)
{
    // A real plus sign is "%2B" by now, so each "+" left stands for a blank.
    return replaceAll(urlEncode(text), "+", "%20");
}

std::string urlDecode(std::string_view text)
{
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // A "%" at the very end gives an empty pair, and the sign is kept. The test is for
        // presence, so "%00" does count as a byte.
        if (const auto byte = text[i] == '%' ? byteOfHexPair(text.substr(i + 1, 2)) : std::nullopt) {
            result += *byte;
            i += 2;
        } else {
            result += text[i] == '+' ? ' ' : text[i];
        }
    }
    return replaceAll(result, "\r\n", "\n");
}

std::string hexEncode(std::string_view bytes)
{
    std::string text;
    for (const char byte : bytes)
        text += hexPair(byte, "0123456789abcdef");
    return text;
}
