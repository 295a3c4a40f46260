/*
 * Lets a player change his name, contact address and phone number. addAccountDetails binds the
 * handlers through withAccount, so they change the loaded account and leave saving it to the
 * wrapper. A phone number takes two requests: setMobileNumber stores a PhoneCheck and sends a
 * code, and verifyMobileNumber compares the code and copies the number into the account. That
 * stored check is all that links the two.
 */
#include "base/Url.h"
#include "core/Endpoints.h"
#include "core/Toolbox.h"
#include "core/Tuning.h"
#include "features/account/AccountEndpoints.h"
#include "platform/Digest.h"
#include "server/Names.h"
#include "server/Profiles.h"

// The player's name, e-mail address and mobile number.
namespace standin {

namespace {

constexpr int suggestionCount = 4;
constexpr int mostTries = 5;
// Counted from sentAt; a code still works at exactly 15 minutes.
constexpr Seconds codeLifetime = 15 * minute;

// A number that waits for its code. Its id is the player's.
struct PhoneCheck {
    // One row for a player, so a new request replaces the number, code, time and tries of the one
    // before.
    static constexpr Sql table = "phone_checks";
    int id = 0;
    std::string number{};
    std::string codeDigest{};
    Seconds sentAt = 0;
    int tries = 0;

    void fields(Fields& f)
    {
        f("id", id);
        f("number", number);
        f("code_digest", codeDigest);
        f("sent_at", sentAt);
        f("tries", tries);
    }
};

// The name with numbers behind it.
Json suggestNames(Call& call, const std::string& name)
{
    constexpr int attempts = 20;
    constexpr int digits = 3;
    // Leaves room for the number: with a limit of 12, the stem keeps 9 characters. It cuts by
    // characters, as names may hold Persian letters of several bytes.
    const std::string stem = Toolbox::utf8sub(name, 1, call.tuning.Player_MaxPlayerNameLength - digits);
    // Keeps all candidates at three digits: the highest start is 979, and twenty numbers from
    // there end at 998.
    const int first = call.random.between(100, 999 - attempts);
    Json names = Json::array();
    // Tries neighbouring numbers until four names are free or twenty have been tried, so the list
    // may be shorter than four, or empty.
    for (int number = first; number < first + attempts && names.size() < suggestionCount; ++number)
        if (const std::string candidate = concat(stem, number); isFreeName(call, candidate))
            names.push(candidate);
    return names;
}

// The first name is free.
Answer rename(Call& call, Account& account)
{
    const std::string name(trimmed(call.body["name"].text()));
    if (!isFitName(call.tuning, name))
        return Refusal{ErrorCode::BadName};
    // An answer and not a refusal, since the client needs the suggestions. It comes before the
    // payment, so a taken name costs nothing.
    if (isNameTaken(call, name, account.id))
        return {{"name_changed", false}, {"available_names", suggestNames(call, name)}, {"nectar", account.nectar}};

    // A temporary name is replaced for nothing, and so is sending the present name again. Keeping
    // a temporary name makes it permanent.
    if (!account.isNameTemp && name != account.name) {
        if (account.level < call.tuning.MinPlayerLevelForChangingName)
            return Refusal{ErrorCode::LevelTooLow, {call.tuning.MinPlayerLevelForChangingName}};
        // The last check, so the nectar is taken only when the new name is certain to be set.
        if (!account.payNectar(call.tuning.PlayerChangeNameCostNectar))
            return Refusal{ErrorCode::NotEnoughNectar};
    }
    account.name = name;
    account.isNameTemp = false;
    return {{"name_changed", true}, {"name", name}, {"nectar", account.nectar}};
}

// One path for many changes; the body's fields say which is meant.
Answer setPlayerInfo(Call& call, Account& account)
{
    // A name wins: other fields in the same body are then ignored.
    return call.body.has("name") ? rename(call, account) : changeProfile(call, account);
}

Answer setEmail(Call& call, Account& account)
{
    const std::string address(trimmed(call.body["new_email"].text()));
    if (!looksLikeEmail(address))
        return Refusal{ErrorCode::BadEmail};
    // Leaves linkedEmail alone, the address that restores a player.
    account.contactEmail = address;
    return {};
}

std::string typedDigits(const Json& typed)
{
    // Persian digits become ASCII ones, so "۱۲" and "12" count as the same. The length check and
    // the digest of the code both depend on it.
    return Toolbox::convertPersianNumberToEnglish(trimmed(typed.text()));
}

Answer setMobileNumber(Call& call, Account& account)
{
    const std::string number = typedDigits(call.body["mobile_number"]);
    if (number.size() < 10 || number.size() > 11 || number.find_first_not_of("0123456789") != number.npos)
        return Refusal{ErrorCode::BadMobileNumber};

    // Starting at 10,000 gives five digits without leading zeros.
    const std::string code = toText(call.random.between(10'000, 99'999));
    // The code itself isn't stored, just its digest. Tries start again at 0, and an earlier code
    // no longer fits.
    PhoneCheck check{.id = account.id, .number = number, .codeDigest = sha512Hex(code), .sentAt = call.now};
    call.database.save(check);
    call.textMessage = {{"Your Grovanta code is " + code, "کد شما در گروانتا: " + code}, code};
    return {{"mobile_number", number}};
}

Answer verifyMobileNumber(Call& call, Account& account)
{
    auto check = call.database.find<PhoneCheck>(account.id);
    if (!check || call.now > check->sentAt + codeLifetime)
        return Refusal{ErrorCode::WrongCode};
    // Five tries are compared; the sixth is refused. The refusal drops the increase, so 5 stays
    // stored and later tries fail here too, until a new code is requested.
    if (++check->tries > mostTries)
        return Refusal{ErrorCode::TooOften};

    const bool isRight = sha512Hex(typedDigits(call.body["code"])) == check->codeDigest;
    if (isRight) {
        // The number comes from the stored check, not from this request, so the one confirmed is
        // the one the code was sent to.
        account.profile.phone = account.verifiedPhone = check->number;
        call.database.remove(*check);
    } else {
        // A wrong code gets a normal answer, because a refusal would undo this save and the try
        // would not be counted.
        call.database.save(*check);
    }
    return {{"mobile_number_verified", isRight}};
}

} // namespace

void addAccountDetails(Routes& routes)
{
    routes.post(API_PROFILE_SET_PLAYER_INFO, withAccount(setPlayerInfo));
    routes.post(API_SetEmail, withAccount(setEmail));
    routes.post(API_SET_MOBILE_NUMBER, withAccount(setMobileNumber));
    routes.post(API_VERIFY_MOBILE_NUMBER, withAccount(verifyMobileNumber));
}

} // namespace standin
