/*
 * Masks listed words by plain replacement, one entry after the other, each on the result of the
 * last. Order therefore matters: were "fuck" to come first, "motherfucker" would end as
 * "mother***er".
 */
#include "core/Profanity.h"

#include "base/Strings.h"

namespace {

// A phrase stands before the words that it holds. One entry a line, since editors reorder right-to-left texts.
// clang-format off
constexpr std::string_view entries[] = {
    "motherfucker",
    "fuck",
    "Fuck",
    "FUCK",
    "f u c k",
    "shit",
    "s h i t",
    "bitch",
    "asshole",
    "bastard",
    " dick ",
    "whore",
    "koskesh",
    "jakesh",
    "jende",
    " kir ",
    "مادر جنده",
    "مادرجنده",
    "مادر قحبه",
    "مادرقحبه",
    "ننه جنده",
    "خارکسه",
    "خارکصه",
    "خواهرکسه",
    "کسکش",
    "کصکش",
    "جاکش",
    "دیوث",
    "قرمساق",
    "پفیوز",
    "جنده",
    "قحبه",
    "فاحشه",
    "حرومزاده",
    "حرامزاده",
    "تخم سگ",
    "تخم حروم",
    "پدر سگ",
    "پدرسگ",
    "بی ناموس",
    "بیناموس",
    "بی شرف",
    "گه نخور",
    "کسخل",
    "کصخل",
    "کسشعر",
    "گاییدم",
    " کیر ",
    " کیری ",
    " كير ",
    " کص ",
    " کون ",
    " کونی ",
    " گوه ",
    "کیرم ",
    "لاشخور ",
    "عوضی ",
    "ک ی ر",
    "ج ن د ه",
    "بی پدر",
};
// clang-format on

} // namespace

// The span only views the array, which lives as long as the program. Being set at compile time, it
// can be used even while other globals are initialised.
constinit const std::span<const std::string_view> _profanityList = entries;

std::string cleanOfProfanity(std::string_view message)
{
    std::string cleaned(message);
    // Blanks in an entry are replaced with it: " dick " between two words leaves them joined by
    // "***".
    for (const std::string_view entry : _profanityList)
        cleaned = replaceAll(cleaned, entry, "***");
    return cleaned;
}
