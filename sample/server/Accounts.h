// Who may sign in. The front server issues a key with every sign-in; the game server asks for it.
#pragma once

#include "net/AccountRecords.h"

#include <cstdint>
#include <map>
#include <string>

namespace server {

struct Account {
    std::string guestId;
    std::string passwordMark; // the password itself is not kept
    std::map<std::uint8_t, std::string> socialUsers; // by E_ACCOUNT_TYPE
    std::int64_t key = 0; // of the last sign-in; forgotten when the server ends
    bool isKorean = false; // the last sign-in
};

// What the client must keep to come back.
struct IssuedGuest {
    std::string id;
    std::string password;
};

class Accounts {
public:
    // The account's number, 0 when refused.
    std::int64_t createGuest(IssuedGuest& issued);
    std::int64_t signIn(const U_Account_Req_Login_Data& record);
    bool isSignedIn(std::int64_t number, std::int64_t key) const;
    std::int64_t keyOf(std::int64_t number) const;
    void setKorean(std::int64_t number, bool isKorean) { accounts_[number].isKorean = isKorean; }
    bool isKorean(std::int64_t number) const;

    // 1, 55 when the new one belongs to somebody, 60 when the old one isn't known.
    int move(const U_Account_Req_Login_Data& from, const U_Account_Req_Login_Data& to);

    template <class File>
    void describe(File& file)
    {
        file.value(lastNumber_);
        file.entries(accounts_, [](File& part, Account& account) {
            part.text(account.guestId);
            part.text(account.passwordMark);
            part.entries(account.socialUsers, [](File& inner, std::string& user) { inner.text(user); });
        });
    }

private:
    std::int64_t add(Account account);
    std::int64_t findGuest(const std::string& id) const;
    std::int64_t findSocial(const ST_Account_SNS_Req_Login_Data& record) const;
    std::int64_t find(const U_Account_Req_Login_Data& record) const;
    std::int64_t signInGuest(const ST_Account_Guest_Req_Login_Data& record);

    std::map<std::int64_t, Account> accounts_;
    std::int64_t lastNumber_ = 1000;
};

std::int64_t randomKey(); // above 0

}
