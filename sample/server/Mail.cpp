/*
 * Puts gifts, messages and notices into the mailboxes of a save. Each send function fills a record
 * and hands it to deliver, which numbers and dates it and makes room in a full box. Both boxes
 * draw their ids from the one counter in the save, so a gift and a message never share a number.
 */
#include "Mail.h"

namespace server {
namespace {

constexpr std::size_t kMostMail = 100;
constexpr int kGiftDays = 30;

enum MessageKind : std::uint8_t { MESSAGE = 1, NOTICE = 3 };

bool mayGo(const ST_MailBoxMessage&)
{
    return true;
}
// A gift that was neither taken nor has run out still holds something for the player and must
// stay.
bool mayGo(const ST_MailBoxGift& gift)
{
    return gift.isReceived || gift.expiryTime < now();
}

template <class Mail>
void deliver(Save& save, std::vector<Mail>& box, Mail mail)
{
    mail.id = ++save.lastMail;
    mail.sendTime = now();
    box.push_back(mail);
    if (box.size() <= kMostMail)
        return;
    // New mail is added at the end, so the first match is the oldest. With a hundred waiting gifts
    // nothing may go, and the box grows to 101.
    const auto old = std::find_if(box.begin(), box.end(), [](const Mail& each) { return mayGo(each); });
    if (old != box.end())
        box.erase(old);
}

}

void sendGift(Save& save, GiftKind kind, int kindParam, std::initializer_list<ST_Point> points, const char* text)
{
    ST_MailBoxGift gift;
    gift.kind = kind;
    gift.kindParam = kindParam;
    // Empty points are skipped, and those beyond the room in the gift are dropped.
    for (const ST_Point& point : points)
        if (point.type != POINT_NONE && gift.pointCount < std::size(gift.points))
            gift.points[gift.pointCount++] = point;
    copyText(gift.text, text);
    gift.expiryTime = static_cast<std::int32_t>(Player::getCurrentTimeT() + kGiftDays * 86400);
    deliver(save, save.gifts, gift);
}

void sendMessage(Save& save, const ST_PlayerBasic& from, const std::string& text)
{
    ST_MailBoxMessage message;
    message.kind = MESSAGE;
    std::copy(std::begin(from.nickName), std::end(from.nickName), message.senderNickName);
    message.senderUniqueNumber = from.uniqueNumber;
    message.senderFrameIndex = from.frameIndex;
    message.senderProfileImage = from.profileImage;
    copyText(message.title, " ");
    copyText(message.text, text.c_str());
    deliver(save, save.messages, message);
}

void sendNotice(Save& save, const char* title, const char* text)
{
    ST_MailBoxMessage notice;
    notice.kind = NOTICE;
    copyText(notice.title, title);
    copyText(notice.text, text);
    deliver(save, save.messages, notice);
}

}
