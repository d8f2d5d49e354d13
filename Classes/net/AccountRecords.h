// How an account is named to the front server, at sign-in and when a player moves to another kind of account.
#pragma once

#include "player/PlayerRecords.h"

enum E_ACCOUNT_TYPE : std::uint8_t {
    ACCOUNT_GUEST = 0,
    ACCOUNT_NEW_GUEST = 1, // the server makes one up
    ACCOUNT_FACEBOOK = 2,
    ACCOUNT_TWITTER = 3,
    ACCOUNT_GOOGLE = 4,
    ACCOUNT_NAVER = 5,
    ACCOUNT_SIGNED_OUT = 8,
};

#pragma pack(push, 1)

struct ST_Account_Guest_Req_Login_Data {
    std::uint8_t type;
    char id[10];
    char password[64]; // encoded

    // Without an id there is nothing but the type.
    void Set(E_ACCOUNT_TYPE accountType, const char* accountId, const char* accountPassword)
    {
        type = accountType;
        if (accountType != ACCOUNT_GUEST || !accountId || !*accountId)
            return;
        copyText(id, accountId);
        copyText(password, accountPassword);
    }
};

struct ST_Account_SNS_Req_Login_Data {
    std::uint8_t type;
    std::int64_t userNumber; // of the services that number their users
    char userId[64]; // of the others
    char token[350];
    char secret[350];

    // Untouched without a user or a token.
    void Set(E_ACCOUNT_TYPE accountType, std::int64_t number, const char* id, const char* accessToken,
        const char* tokenSecret = "")
    {
        if ((number <= 0 && !*id) || !*accessToken)
            return;
        type = accountType;
        userNumber = number;
        copyText(userId, id);
        copyText(token, accessToken);
        copyText(secret, tokenSecret);
    }
};

union U_Account_Req_Login_Data {
    ST_Account_SNS_Req_Login_Data sns;
    ST_Account_Guest_Req_Login_Data guest;
};

struct ST_LFrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN {
    std::uint8_t signInKind; // 0 no account, 1 guest, 3 social
    std::uint8_t one1 = 1;
    char contactKo[32]; // the contact is written here in "ko", below elsewhere
    U_Account_Req_Login_Data account;
    std::uint8_t one807 = 1;
    char contactOther[128];
    char advertisingId[256];
    char appLink[260];
    char referrer[260];
};

#pragma pack(pop)

static_assert(sizeof(ST_Account_Guest_Req_Login_Data) == 75);
static_assert(sizeof(U_Account_Req_Login_Data) == 773);
static_assert(sizeof(ST_LFrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN) == 1712);
