/*
 * Plays the store's website: customers register, log in, ask for their balance and buy.
 * Registering stores a salted hash of the password, logIn compares against it and hands out a
 * token in a cookie, and balance looks that token up. purchase stands apart from the accounts: it
 * opens an order and shows the payment page, whose links lead on to the receipt, the closing or an
 * error.
 */
#include "base/Strings.h"
#include "base/Url.h"
#include "core/Stores.h"
#include "features/payments/PaymentEndpoints.h"
#include "platform/practice/StoreContent.h"
#include "server/Checkout.h"
#include "server/Ledger.h"
#include "server/Secret.h"

#include <openssl/evp.h>
#include <stdexcept>

// The Sibche store's web service. Its accounts have nothing to do with the game's, and no mail is ever sent.
namespace standin {

namespace {

constexpr char cookieName[] = "sibche";
constexpr int tokenLength = 32;
constexpr int saltLength = 16;

struct Customer {
    static constexpr Sql table = "sibche_customers";
    static constexpr Sql indexes[] = {"email"};

    int id = 0;
    // In lower case.
    std::string email{};
    // Random for each customer, so that equal passwords get different hashes.
    std::string salt{};
    std::string passwordHash{};

    void fields(auto& f)
    {
        f("id", id);
        f("email", email);
        f("salt", salt);
        f("password_hash", passwordHash);
    }
};

// Its `playerId` is a customer's.
struct Login : Secret {
    // A table of its own keeps customers' ids apart from players', so withdrawKeys doesn't end
    // these logins.
    static constexpr Sql table = "sibche_logins";
};

std::string hashOf(const std::string& password, const std::string& salt)
{
    // The rounds, the digest and the length aren't stored with the customer. Changing one of them
    // makes every stored hash fail to match. The 32 bytes become 64 hex digits.
    constexpr int rounds = 210'000;
    std::string hash(32, '\0');
    if (!PKCS5_PBKDF2_HMAC(password.data(), int(password.size()), reinterpret_cast<const unsigned char*>(salt.data()),
                           int(salt.size()), rounds, EVP_sha512(), int(hash.size()),
                           reinterpret_cast<unsigned char*>(hash.data())))
        throw std::runtime_error("a password could not be hashed");
    return hexEncode(hash);
}

Page plain(const Answer& answer)
{
    // Without the envelope that handlePost puts around the game's replies.
    return Page::json(answer.toReply());
}

Page logIn(Call& call)
{
    const auto customer = call.database.findBy<Customer>("email", lowerCase(call.body["email"].text()));
    // An unknown address and a wrong password get the same refusal.
    if (!customer || hashOf(call.body["password"].text(), customer->salt) != customer->passwordHash)
        return plain(Refusal{ErrorCode::WrongLogin});
    const std::string token = secureRandomText(tokenLength);
    keepSecret(call.database, token, Login{{.playerId = customer->id}});
    Page page = plain({});
    page.cookie = concat(cookieName, '=', token);
    return page;
}

Page registerCustomer(Call& call)
{
    Customer customer{.email = lowerCase(call.body["email_address"].text()), .salt = secureRandomText(saltLength)};
    // The address is already in lower case, so one that differs only in capitals counts as
    // registered. Both checks come before the slow hashing.
    if (!looksLikeEmail(customer.email))
        return plain(Refusal{ErrorCode::BadEmail});
    if (call.database.findBy<Customer>("email", customer.email))
        return plain(Refusal{ErrorCode::AlreadyRegistered});
    customer.passwordHash = hashOf(call.body["password"].text(), customer.salt);
    call.database.save(customer);
    return plain({});
}

// It doesn't tell who has an account.
Page forgotPassword(Call& call)
{
    return plain(looksLikeEmail(call.body["email"].text()) ? Answer() : Refusal{ErrorCode::BadEmail});
}

Page balance(Call& call)
{
    if (!findSecret<Login>(call.database, call.cookies[cookieName].text()))
        return plain(Refusal{ErrorCode::AccessDenied});
    return plain({{"balance", 0}});
}

// The pop-up sends no cookie, so it sells to anyone.
Page purchase(Call& call)
{
    const Product* product = findProduct(call.body["package_uid"].text());
    if (!product)
        return Page::notFound();
    // The order is opened while the page is built, so it exists even if the customer then cancels.
    // The error text is Persian and must be encoded to fit into a link.
    return paymentPage(*product, {.paid = SibchePage::receiptLink + openOrder(call, *product),
                                  .cancelled = StoreContent::closeAddress,
                                  .failed = SibchePage::errorLink + percentEncode("خطا در خرید")});
}

} // namespace

void addSibche(Routes& routes)
{
    routes.postForm(API_SibcheLogin, logIn);
    routes.postForm(API_SibcheRegister, registerCustomer);
    routes.get(API_ForgotPassword, forgotPassword);
    routes.get(API_GetVCBalance, balance);
    routes.get(API_PurchaseProduct, purchase);
}

} // namespace standin
