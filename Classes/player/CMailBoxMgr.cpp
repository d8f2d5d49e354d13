/*
 * Keeps messages and gifts in two separate maps by id; adding an id that is already there changes
 * nothing and returns false, as does deleting an id below 1.
 */
#include "player/CMailBoxMgr.h"

#include "data/Lookup.h"

bool CMailBoxMgr::AddMessage(const ST_MailBoxMessage& message)
{
    return messages_.emplace(std::int64_t{message.id}, message).second;
}

bool CMailBoxMgr::AddGift(const ST_MailBoxGift& gift)
{
    return gifts_.emplace(std::int64_t{gift.id}, gift).second;
}

bool CMailBoxMgr::DeleteMessage(std::int64_t id)
{
    return id > 0 && messages_.erase(id) > 0;
}

bool CMailBoxMgr::DeleteGift(std::int64_t id)
{
    return id > 0 && gifts_.erase(id) > 0;
}

const ST_MailBoxGift* CMailBoxMgr::GetMailBoxGift(std::int64_t id) const
{
    return entryOf(gifts_, id);
}
