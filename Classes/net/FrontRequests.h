// Requests to the front server: versions, sign-in, agreements, banners, game servers. A base of GameContext.
#pragma once

#include <cstdint>
#include <string>

class FrontRequests {
public:
    void FrontPlayer_PACKET_REQ_VERSIONCHECK();
    void FrontPlayer_PACKET_REQ_PATCHVERSIONLIST();
    void FrontPlayer_PACKET_REQ_AUTH_AGREEMENT_SET(std::uint8_t agreement);
    void FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_MIGRATION(std::uint8_t from, std::uint8_t to);
    void FrontPlayer_PACKET_REQ_PUSHDEVICE_REGISTER();
    void FrontPlayer_PACKET_REQ_GAMESERVER_LIST();
    void FrontPlayer_PACKET_REQ_GAMESERVER_CANENTER(std::uint16_t server);
    void FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(const char* id, const char* password);
    void FrontPlayer_PACKET_REQ_BANNER_LIST();
    void FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(std::uint8_t step);

    // What the front server handed out at sign-in.
    static void SetAccountInfo(std::int64_t accountUnique, std::int64_t accountKey);
    static std::int64_t GetAccountUniqueNumber();
    static std::int64_t GetAccountKey();
    static std::string storedGuestId(); // of this region; empty: none

    // Called back by the sign-in bridges after a sign-out.
    void FBLogout(bool success, int code, const char* message);
    void GoogleLogout(bool success, int code, const char* message);
    void NaverLogout(bool success, int code, const char* message);
    void TwitterLogout(bool success, int code, const char* message);
};
