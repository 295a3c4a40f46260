/*
 * Gives the server a key and a self-signed certificate for its hosts. The two files are read and
 * tested first, and stay as they are if they pass; otherwise a new pair is made in memory and
 * written over them. OpenSSL's objects are held by owning pointers, so each way out of a function
 * frees them.
 */
#include "server/Certificate.h"

#include "base/Files.h"
#include "base/Strings.h"

#include <algorithm>
#include <ctime>
#include <memory>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

namespace standin {

namespace {

// It is good at any time, for the machine's clock may be wrong, and is put right while the server runs.
constexpr std::time_t beginning = 0;
// The last second of the year 9999, which X.509 uses for a certificate without a set end.
constexpr char end[] = "99991231235959Z";

template <class T, auto release>
using Owned = std::unique_ptr<T, decltype([](T* object) { release(object); })>;
using Buffer = Owned<BIO, BIO_free>;
using Key = Owned<EVP_PKEY, EVP_PKEY_free>;
using Certificate = Owned<X509, X509_free>;
using Extension = Owned<X509_EXTENSION, X509_EXTENSION_free>;

bool isGood(const std::string& certificatePath, const std::string& keyPath, const std::set<std::string>& hosts)
{
    const Buffer certificateFile(BIO_new_file(certificatePath.c_str(), "r"));
    const Buffer keyFile(BIO_new_file(keyPath.c_str(), "r"));
    if (!certificateFile || !keyFile)
        return false;
    const Certificate certificate(PEM_read_bio_X509(certificateFile.get(), nullptr, nullptr, nullptr));
    const Key key(PEM_read_bio_PrivateKey(keyFile.get(), nullptr, nullptr, nullptr));
    // Both files may be readable and still not belong together, for instance when only one of them
    // was replaced.
    if (!certificate || !key || X509_check_private_key(certificate.get(), key.get()) != 1)
        return false;

    // A copy, because X509_cmp_time takes a pointer to a time that isn't const.
    std::time_t always = beginning;
    // X509_cmp_time gives -1 for an equal time too, so a certificate that begins at exactly 0
    // passes. It gives 0 for an error, which fails.
    return X509_cmp_time(X509_get0_notBefore(certificate.get()), &always) < 0 &&
           std::ranges::all_of(hosts, [&](const std::string& host) {
               return X509_check_host(certificate.get(), host.data(), host.size(), 0, nullptr) == 1;
           });
}

Certificate sign(EVP_PKEY* key, const std::set<std::string>& hosts)
{
    Certificate certificate(X509_new());
    X509* const x509 = certificate.get();
    X509_set_version(x509, X509_VERSION_3);
    // The time, so that a certificate made later by the same issuer name gets another serial
    // number.
    ASN1_INTEGER_set(X509_get_serialNumber(x509), std::time(nullptr));
    ASN1_TIME_set(X509_getm_notBefore(x509), beginning);
    ASN1_TIME_set_string_X509(X509_getm_notAfter(x509), end);
    X509_set_pubkey(x509, key);

    X509_NAME* name = X509_get_subject_name(x509);
    const auto* commonName = reinterpret_cast<const unsigned char*>("Grovanta stand-in server");
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, commonName, -1, -1, 0);
    X509_set_issuer_name(x509, name);

    std::string names;
    for (const std::string& host : hosts)
        names += concat(names.empty() ? "" : ",", "DNS:", host);
    const Extension alternatives(X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, names.c_str()));
    // The signature covers all that was set before it, so it comes last. X509_add_ext stores a
    // copy, and the extension here is still freed by its owner.
    if (!alternatives || !X509_add_ext(x509, alternatives.get(), -1) || !X509_sign(x509, key, EVP_sha256()))
        return nullptr;
    return certificate;
}

bool save(const std::string& path, const Buffer& buffer)
{
    // Points into the buffer, which goes on owning the bytes.
    char* bytes = nullptr;
    const long size = BIO_get_mem_data(buffer.get(), &bytes);
    return writeFile(path, {bytes, std::size_t(size)});
}

} // namespace

bool provideCertificate(const std::string& certificatePath, const std::string& keyPath,
                        const std::set<std::string>& hosts)
{
    if (isGood(certificatePath, keyPath, hosts))
        return true;

    const Key key(EVP_EC_gen("P-256"));
    const Certificate certificate = key ? sign(key.get(), hosts) : nullptr;
    const Buffer keyText(BIO_new(BIO_s_mem()));
    const Buffer certificateText(BIO_new(BIO_s_mem()));
    // Stops at the first failure. If the key is written but the certificate isn't, the files no
    // longer match, so isGood turns them down at the next call and both are made anew.
    return certificate && PEM_write_bio_PrivateKey(keyText.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr) &&
           PEM_write_bio_X509(certificateText.get(), certificate.get()) && save(keyPath, keyText) &&
           save(certificatePath, certificateText);
}

} // namespace standin
