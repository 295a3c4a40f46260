#pragma once

#include <optional>
#include <string>
#include <string_view>

// The standard alphabet, padded, on one line.
namespace base64 {

std::string encode(std::string_view bytes);
// Nothing if the text is no Base64. White space is skipped, and the padding may be missing.
std::optional<std::string> decode(std::string_view text);

} // namespace base64

// Each byte XORed with the key, which repeats. This hides traffic from a casual look; it is TLS that protects it.
std::string xorEncryptWithKey(std::string_view bytes, std::string_view key);
std::string xorDecryptWithKey(std::string_view bytes, std::string_view key);

// The same as Base64 text, the way the game server takes and gives it. An empty text decrypts to nothing.
std::string xorEncrypt(std::string_view text, std::string_view key);
std::optional<std::string> xorDecrypt(std::string_view text, std::string_view key);

// As in a form: a blank becomes "+", a new line CR LF, and all but letters, digits and "-_.~" percent escapes.
std::string urlEncode(std::string_view text);
// The same for the rest of an address, where a blank is "%20".
std::string percentEncode(std::string_view text);
// Undoes either, also the CR LF. Escapes that are malformed stay as they are.
std::string urlDecode(std::string_view text);

// Two lower-case digits a byte.
std::string hexEncode(std::string_view bytes);
