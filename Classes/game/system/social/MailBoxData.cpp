/*
 * Keeps the mail in separate lists. Each push first ends the texts inside their fields, then put
 * files the mail in order; notices are only appended and get turned round by finalizeData.
 */
#include "game/system/social/MailBoxData.h"

#include "lib/TextFormat.h"

#include <algorithm>
#include <cstring>
#include <tuple>

namespace {

// A text that fills its whole field may end inside a character.
template <std::size_t N>
void closeText(char (&field)[N])
{
    const std::string whole(field, strnlen(field, N));
    field[text::cut(whole, N - 1).size()] = '\0';
}

// An older copy with the same id is replaced, so a mail listed twice stands once. The time is
// negated to bring the newest first: times 40, 50 and 50 with ids 1, 7 and 3 give 3, 7, 1.
template <class Mail>
void put(std::vector<Mail>& list, const Mail& mail)
{
    std::erase_if(list, [&](const Mail& each) { return each.id == mail.id; });
    const auto rank = [](const Mail& each) { return std::tuple(-std::int64_t{each.sendTime}, std::int64_t{each.id}); };
    const auto isBefore = [&](const Mail& a, const Mail& b) { return rank(a) < rank(b); };
    list.insert(std::upper_bound(list.begin(), list.end(), mail, isBefore), mail);
}

void clean(ST_MailBoxGift& gift)
{
    closeText(gift.text);
    // Loops over the points trust this count, so it may not exceed the array.
    gift.pointCount = std::min(gift.pointCount, static_cast<std::uint8_t>(std::size(gift.points)));
}

}

void CMailBoxDataMgr::pushGift(ST_MailBoxGift gift)
{
    clean(gift);
    put(gifts_, gift);
}

void CMailBoxDataMgr::pushReceivedGift(ST_MailBoxGift gift)
{
    clean(gift);
    put(receivedGifts_, gift);
}

void CMailBoxDataMgr::pushMessage(ST_MailBoxMessage message)
{
    closeText(message.senderNickName);
    closeText(message.title);
    closeText(message.text);
    if (message.kind == MESSAGE || message.kind == CASTLE_LOST)
        put(messages_, message);
    else if (message.kind == NOTICE)
        notices_.push_back(message);
}

void CMailBoxDataMgr::pushFriends(ST_MailBoxFriends news)
{
    closeText(news.nickName);
    closeText(news.text);
    put(friendsNews_, news);
}

void CMailBoxDataMgr::deleteGiftById(std::int64_t id)
{
    std::erase_if(gifts_, [id](const ST_MailBoxGift& gift) { return gift.id == id; });
}

void CMailBoxDataMgr::finalizeData()
{
    // To be called once per list, since a second call would put the oldest first again.
    std::reverse(notices_.begin(), notices_.end());
}
