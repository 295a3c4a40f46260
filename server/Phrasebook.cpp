/*
 * Picks the computer players' answer to a chat text. Both the text and the expressions of the
 * phrasebook go through wordsOf, so that spelling, punctuation and keyboard differences vanish and
 * a plain substring search compares whole words. The phrasebook is read from its JSON file once,
 * on first use.
 */
#include "server/Phrasebook.h"

#include "base/Files.h"
#include "base/Root.h"
#include "base/Strings.h"
#include "core/Profanity.h"

namespace standin {

namespace {

constexpr std::u32string_view persianPunctuation = U"\u060C\u061B\u0640\u00AB\u00BB\u00A0";
// Arabic keyboards write these for the Persian letters below them.
constexpr std::u32string_view foreignLetters = U"\u064A\u0643\u0623";
// Matched to foreignLetters by position, so both must keep the same length and order.
constexpr std::u32string_view ownLetters = U"\u06CC\u06A9\u0627";

bool separatesWords(char32_t sign)
{
    const bool isInvisible = sign >= 0x2000 && sign < 0x2070;
    // The range test comes first because isalnum is defined only for small values.
    return (sign < 0x80 && !std::isalnum(int(sign))) || isInvisible ||
           persianPunctuation.find(sign) != persianPunctuation.npos;
}

// A text as its words between single blanks, however it was spelt: " hi how are you ? " for "Hiiii! HOW are you??".
std::string wordsOf(const std::string& text)
{
    std::u32string words = U" ";
    const auto endWord = [&words] {
        if (words.back() != U' ')
            words += U' ';
    };
    int repeats = 0;
    char32_t previous = 0;
    for (char32_t sign : utf8::decode(lowerCase(text))) {
        if (const std::size_t place = foreignLetters.find(sign); place != foreignLetters.npos)
            sign = ownLetters[place];
        repeats = std::exchange(previous, sign) == sign ? repeats + 1 : 1;
        if (sign == U'?' || sign == U'\u061F') {
            endWord();
            if (repeats == 1)
                words += U"? ";
        } else if (separatesWords(sign)) {
            endWord();
        } else if (repeats == 3) {
            // The third of a run takes the second away again, and later ones are skipped: "hiiii"
            // becomes "hi", while the double letter of "cool" stays.
            words.pop_back();
        } else if (repeats < 3) {
            words += sign;
        }
    }
    endWord();
    return utf8::encode(words);
}

bool holds(const std::string& words, const std::string& expression)
{
    // wordsOf drops the star itself. "hel*" becomes " hel " and, without its last blank, matches
    // "hello" but not "shell".
    const bool isBeginning = expression.ends_with('*');
    const std::string wanted = wordsOf(expression);
    return words.find(isBeginning ? wanted.substr(0, wanted.size() - 1) : wanted) != words.npos;
}

} // namespace

const Answers& Phrasebook::answersTo(const std::string& text) const
{
    // The asterisks would be lost as separators, so they become a word that an expression can
    // match.
    const std::string words = wordsOf(replaceAll(cleanOfProfanity(text), "***", " censored "));
    const auto fits = [&words](const Answers& some) {
        return std::ranges::any_of(some.heard, [&words](const auto& expression) { return holds(words, expression); });
    };
    const auto found = std::ranges::find_if(answers, fits);
    return found == answers.end() ? answers.back() : *found;
}

void Phrasebook::fields(Fields& f)
{
    f("welcome", welcome);
    f("welcome_in_both_languages", welcomeInBothLanguages);
    f("newcomers", newcomers);
    f("tribe", tribe);
    f("school", school);
    f("battle_won", battleWon);
    f("battle_lost", battleLost);
    f("taught", taught);
    f("answers", answers);
}

const Phrasebook& phrasebook()
{
    static const auto book = readJsonFile(rootFolder() + "assets/texts/small-talk.json").as<Phrasebook>();
    return book;
}

} // namespace standin
