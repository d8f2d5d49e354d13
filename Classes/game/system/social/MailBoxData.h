// The player's mail as the server has listed it last. The mail box screen shows it and moves gifts that were taken.
#pragma once

#include "player/PlayerRecords.h"

#include <vector>

#pragma pack(push, 1)

// What a friend has achieved.
struct ST_MailBoxFriends {
    std::int64_t id = 0;
    std::uint8_t kind = 0; // 1: a level was reached; others bring their own text
    char nickName[32] = {};
    std::int64_t uniqueNumber = 0;
    std::uint8_t frameIndex = 0;
    std::int32_t profileImage = 0;
    std::int32_t value = 0;
    std::int32_t sendTime = 0;
    char text[200] = {};

    void endTexts()
    {
        terminate(nickName);
        terminate(text);
    }
};

#pragma pack(pop)

static_assert(sizeof(ST_MailBoxFriends) == 262);

class CMailBoxDataMgr {
public:
    enum MessageKind : std::uint8_t { MESSAGE = 1, NOTICE = 3, CASTLE_LOST = 5 };

    void clearAll() { *this = {}; }
    void pushGift(ST_MailBoxGift gift);
    void pushReceivedGift(ST_MailBoxGift gift);
    void pushMessage(ST_MailBoxMessage message);
    void pushFriends(ST_MailBoxFriends news);
    void deleteGiftById(std::int64_t id);
    void deleteAllGifts() { gifts_.clear(); }
    void finalizeData(); // the list is complete

    // The newest first; at the same time by id.
    const std::vector<ST_MailBoxGift>& gifts() const { return gifts_; }
    const std::vector<ST_MailBoxGift>& receivedGifts() const { return receivedGifts_; }
    const std::vector<ST_MailBoxMessage>& messages() const { return messages_; }
    const std::vector<ST_MailBoxFriends>& friendsNews() const { return friendsNews_; }
    const std::vector<ST_MailBoxMessage>& notices() const { return notices_; } // the last one to come stands first

private:
    std::vector<ST_MailBoxGift> gifts_;
    std::vector<ST_MailBoxGift> receivedGifts_;
    std::vector<ST_MailBoxMessage> messages_;
    std::vector<ST_MailBoxFriends> friendsNews_;
    std::vector<ST_MailBoxMessage> notices_;
};
