/*
 * Makes hexadecimal digests and random text with OpenSSL; both digests share one helper that
 * differs only by the method passed in.
 */
#include "platform/Digest.h"

#include "base/Codecs.h"
#include "base/Log.h"

#include <cstdlib>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace {

std::string digestHex(std::string_view bytes, const EVP_MD* method)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &size, method, nullptr);
    return hexEncode({reinterpret_cast<const char*>(digest), size});
}

} // namespace

std::string md5Hex(std::string_view bytes)
{
    return digestHex(bytes, EVP_md5());
}

std::string sha512Hex(std::string_view bytes)
{
    return digestHex(bytes, EVP_sha512());
}

std::string secureRandomText(int length)
{
    // Thirty-two signs, so that each is equally likely; without those that look alike, since players type these.
    constexpr std::string_view signs = "abcdefghijkmnpqrstuvwxyz23456789";
    std::string text(length, '\0');
    // Stops the program rather than go on: the text would still be all zero bytes, and each secret
    // would come out as the same row of "a".
    if (RAND_bytes(reinterpret_cast<unsigned char*>(text.data()), length) != 1) {
        log("The system has no randomness to give");
        std::abort();
    }
    // A byte has 256 values, so each sign gets exactly eight of them; 33, for one, gives "b".
    for (char& c : text)
        c = signs[static_cast<unsigned char>(c) % signs.size()];
    return text;
}
