#pragma once

#include "player/PlayerRecords.h"
#include <map>

// Mail by id. Player::MailBox_GiftReceive takes gifts from here; the mail screen keeps a list of its own.
class CMailBoxMgr {
public:
    void Init()
    {
        DeleteAllMessage();
        DeleteAllGift();
    }

    bool AddMessage(const ST_MailBoxMessage& message);
    bool AddGift(const ST_MailBoxGift& gift);
    bool DeleteMessage(std::int64_t id);
    bool DeleteGift(std::int64_t id);
    void DeleteAllMessage() { messages_.clear(); }
    void DeleteAllGift() { gifts_.clear(); }
    const ST_MailBoxGift* GetMailBoxGift(std::int64_t id) const;

private:
    std::map<std::int64_t, ST_MailBoxMessage> messages_;
    std::map<std::int64_t, ST_MailBoxGift> gifts_;
};
