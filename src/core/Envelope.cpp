/*
 * A request is a scrambled reply put into a form beside a version number, so both directions share
 * one scrambling step.
 */
#include "core/Envelope.h"

#include "base/Codecs.h"
#include "base/Url.h"

namespace {

constexpr int envelopeVersion = 2;

} // namespace

std::string Envelope::wrapRequest(const Json& body) const
{
    return encodeForm({{"edata", wrapReply(body)}, {"version", envelopeVersion}});
}

std::optional<Json> Envelope::unwrapRequest(std::string_view form) const
{
    const Json fields = parseForm(form);
    // A form of another version is refused before its payload is unscrambled.
    if (fields["version"].integer() != envelopeVersion)
        return {};
    return unwrapReply(fields["edata"].text());
}

std::string Envelope::wrapReply(const Json& reply) const
{
    return xorEncrypt(reply.dump(), key_);
}

std::optional<Json> Envelope::unwrapReply(std::string_view text) const
{
    return Json::parse(xorDecrypt(text, key_).value_or(""));
}
