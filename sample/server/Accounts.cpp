/*
 * Keeps the accounts and decides who may sign in, as a guest with id and password or as a user of
 * a social service. Both ways end in an account number and a fresh random key; a number of 0 means
 * refused. Unknown users get a new account on the spot, known ones keep their number and lose
 * their old key. Moving an account swaps its way of signing in under the same number, so whatever
 * hangs on that number stays. Lookups walk the whole map, as it is ordered by number only.
 */
#include "Accounts.h"

#include "lib/TextFormat.h"
#include "net/AccountPassword.h"

#include <algorithm>
#include <openssl/evp.h>
#include <random>

namespace server {
namespace {

template <std::size_t N>
std::string textOf(const char (&field)[N])
{
    // A field may be filled to its last byte without a closing zero, so the length is capped at N.
    return {field, ::strnlen(field, N)};
}

std::string randomText(std::size_t length)
{
    // There are 32 letters, without l, o, 0 and 1, which are easily misread. As 32 divides the
    // range of random_device, the remainder favors no letter.
    constexpr std::string_view letters = "abcdefghijkmnpqrstuvwxyz23456789";
    std::random_device chance;
    std::string text(length, ' ');
    std::generate(text.begin(), text.end(), [&] { return letters[chance() % letters.size()]; });
    return text;
}

std::string markOf(const std::string& id, const std::string& password)
{
    // The id is part of the digest, so equal passwords of two guests give different marks. Saved
    // marks depend on this exact form; changing it would lock out the guests already stored.
    const std::string both = id + "\n" + password;
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(both.data(), both.size(), digest, &size, EVP_sha256(), nullptr);
    std::string mark;
    for (unsigned i = 0; i < size; ++i)
        mark += text::format("%02x", digest[i]);
    return mark;
}

// Some services number their users, the others name them.
std::string userOf(const ST_Account_SNS_Req_Login_Data& record)
{
    const std::string name = textOf(record.userId);
    return name.empty() ? std::to_string(std::int64_t{record.userNumber}) : name;
}

}

std::int64_t randomKey()
{
    std::random_device chance;
    // Starts at 1, because 0 stands for no key.
    return std::uniform_int_distribution<std::int64_t>(1)(chance);
}

std::int64_t Accounts::createGuest(IssuedGuest& issued)
{
    do
        issued.id = randomText(8);
    while (findGuest(issued.id) != 0);
    // The mark is made from the encoded password, which is also the one handed out, so the client
    // must send back just that form.
    issued.password = LQuindle::encodePassword(issued.id, randomText(LQuindle::kMaxPassword));
    return add({issued.id, markOf(issued.id, issued.password), {}, 0});
}

std::int64_t Accounts::add(Account account)
{
    // Whatever key the caller put in is replaced. Numbers rise before use, so the first account
    // after 1000 is 1001.
    account.key = randomKey();
    accounts_[++lastNumber_] = std::move(account);
    return lastNumber_;
}

std::int64_t Accounts::signIn(const U_Account_Req_Login_Data& record)
{
    if (record.guest.type == ACCOUNT_GUEST)
        return signInGuest(record.guest);
    // There is no service here that could be asked about the token.
    const std::string user = userOf(record.sns);
    // userOf gives "0" when the record has neither a name nor a number.
    if (user == "0" || textOf(record.sns.token).empty())
        return 0;
    const std::int64_t known = findSocial(record.sns);
    if (known == 0)
        return add({{}, {}, {{record.sns.type, user}}, 0});
    // Only the key of the last sign-in counts, so an earlier session of this account ends here.
    accounts_[known].key = randomKey();
    return known;
}

// A guest that this server has never seen comes from another state file: the place is free, so it is given to him.
std::int64_t Accounts::signInGuest(const ST_Account_Guest_Req_Login_Data& record)
{
    const std::string id = textOf(record.id);
    const std::string password = textOf(record.password);
    if (id.empty() || password.empty())
        return 0;
    const std::int64_t known = findGuest(id);
    if (known == 0)
        return add({id, markOf(id, password), {}, 0});
    Account& account = accounts_[known];
    // A wrong password returns before the key changes, so it doesn't end the session that is
    // running.
    if (account.passwordMark != markOf(id, password))
        return 0;
    account.key = randomKey();
    return known;
}

bool Accounts::isSignedIn(std::int64_t number, std::int64_t key) const
{
    // keyOf gives 0 for an unknown number, and keys aren't saved, so accounts read from a file
    // have 0 too. A key of 0 must therefore never match.
    return key > 0 && keyOf(number) == key;
}

bool Accounts::isKorean(std::int64_t number) const
{
    const auto found = accounts_.find(number);
    return found != accounts_.end() && found->second.isKorean;
}

std::int64_t Accounts::keyOf(std::int64_t number) const
{
    const auto found = accounts_.find(number);
    return found == accounts_.end() ? 0 : found->second.key;
}

std::int64_t Accounts::findGuest(const std::string& id) const
{
    // Accounts without a guest sign-in have an empty guestId, which an empty id would match.
    const auto found =
        std::find_if(accounts_.begin(), accounts_.end(), [&](const auto& entry) { return entry.second.guestId == id; });
    return found == accounts_.end() ? 0 : found->first;
}

std::int64_t Accounts::findSocial(const ST_Account_SNS_Req_Login_Data& record) const
{
    const std::string user = userOf(record);
    for (const auto& [number, account] : accounts_) {
        const auto linked = account.socialUsers.find(record.type);
        if (linked != account.socialUsers.end() && linked->second == user)
            return number;
    }
    return 0;
}

std::int64_t Accounts::find(const U_Account_Req_Login_Data& record) const
{
    // Proves an account as signIn does, but neither creates one nor changes a key.
    if (record.guest.type != ACCOUNT_GUEST)
        return findSocial(record.sns);
    const std::string id = textOf(record.guest.id);
    const std::int64_t number = findGuest(id);
    const bool isProven = number != 0 && accounts_.at(number).passwordMark == markOf(id, textOf(record.guest.password));
    return isProven ? number : 0;
}

int Accounts::move(const U_Account_Req_Login_Data& from, const U_Account_Req_Login_Data& to)
{
    const std::int64_t number = find(from);
    if (number == 0)
        return 60;
    // The goal must be a social user that no account has yet.
    if (to.sns.type == ACCOUNT_GUEST || findSocial(to.sns) != 0)
        return 55;
    Account& account = accounts_[number];
    // The old way goes before the new one is written. When both are of the same service they share
    // one map entry, and the other order would erase the new user.
    if (from.guest.type == ACCOUNT_GUEST)
        account.guestId.clear();
    else
        account.socialUsers.erase(from.sns.type);
    account.socialUsers[to.sns.type] = userOf(to.sns);
    return 1;
}

}
