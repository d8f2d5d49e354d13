// What players are given: attendance, quests, missions, the collection, and mail.
#include "Families.h"

#include "Mail.h"
#include "Records.h"
#include "Words.h"
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/DailyBonusInfoMgr.h"
#include "data/DefineInformation.h"
#include "player/GameDay.h"

namespace server {
namespace {

// Days are compared by the start of the game day, not by the calendar. A time of 0 means that
// nothing was received yet, and is never today.
bool isToday(std::time_t time)
{
    return time > 0 && gameDayStart(time) == gameDayStart(Player::getCurrentTimeT());
}

// A day gives its reward twice to those whose VIP level it names; who reaches the level later takes the second share.
void attend(const Request& r)
{
    PlayerAttendance& attendance = r.player.attendance;
    const int day = r.in.u8(16);
    // The clock is set back by the hour at which a game day starts. Early on the first of a month,
    // the table is therefore still asked for the month before. Months count from 0, and so do the
    // table's days, while the client counts them from 1.
    const std::tm date = serverWallClock(Player::getCurrentTimeT() - kGameDayHour * 3600);
    const ST_DailyBonusInfo* info = r.player.GetDailyBonusInfoMgr()->GetDailyBonusInfo(
        static_cast<std::uint8_t>(date.tm_mon), static_cast<std::uint8_t>(day - 1));
    if (!info)
        return r.refuse();
    const int level = info->ucVIPLevelConditionForDoublePointValue;
    const bool hasLevel = level > 0 && r.player.GetVIPLevel() >= level;
    const bool isFirstShare = !isToday(attendance.lastTime);
    // With day 4 stored, the first share of a new game day needs day 5. After that, only day 5 is
    // due again, and only for a player who has the level now and didn't have it at the first
    // share.
    const bool isDue =
        isFirstShare ? day == attendance.day + 1 : day == attendance.day && hasLevel && attendance.todayFlag == 0;
    const int shares = isFirstShare && hasLevel ? 2 : 1;
    // Room for the whole amount is checked before the first grant, so two shares are given
    // together or not at all.
    if (!isDue || !r.player.canGrant(info->ucPointType, info->ssPointValue * shares, info->slPointParam))
        return r.refuse();
    for (int share = 0; share < shares; ++share)
        r.player.grant(info->ucPointType, info->ssPointValue, info->slPointParam);
    attendance.day = day;
    // Set once both shares are given, be it together or one after the other, which closes the day
    // for further requests. Without the level it stays 0 and leaves the second share open.
    attendance.todayFlag = hasLevel;
    attendance.lastTime = Player::getCurrentTimeT();
    r.replyIf(true);
}

// One of the possible parameters is drawn at random, or 0 is used if there are none. Two calls can
// give different points, so the result must be kept and used for both the grant and the reply.
template <class Info>
ST_Point pointOf(const Info& info)
{
    const auto& params = info.siPointParam;
    const auto choice = params.empty() ? 0 : static_cast<std::size_t>(lrand48()) % params.size();
    return {info.ucPointType, info.siPointValue, params.empty() ? 0 : params[choice]};
}

// The client is told the same point that was granted, so a random draw shows up as it fell.
void grantAndTell(const Request& r, const ST_Point& reward)
{
    r.player.grantUpToCap(reward.type, reward.value, reward.param);
    r.reply(r.result(1).put(reward));
}

// beginnerDays counts the days already received and is also the key of the next one: 0 asks for
// the first reward. It may go up only after the lookup. When the table has no further row, the
// bonus is over.
void welcomeBeginner(const Request& r)
{
    PlayerAttendance& attendance = r.player.attendance;
    const auto* info = r.player.GetDailyBonusInfoMgr()->GetDailyBonusForBeginnerInfo(
        static_cast<std::uint8_t>(attendance.beginnerDays));
    if (!info || isToday(attendance.beginnerTime))
        return r.refuse();
    ++attendance.beginnerDays;
    attendance.beginnerTime = Player::getCurrentTimeT();
    const bool isVip = info->ucMaxVIPLevelCondition > 0 && r.player.GetVIPLevel() >= info->ucMaxVIPLevelCondition;
    grantAndTell(r, isVip ? info->vipReward : pointOf(*info));
}

// Follows the same pattern as welcomeBeginner, but the row also depends on which bonus the player
// has; a number of 0 or less means none.
void welcomeBack(const Request& r)
{
    SpecialBonus& special = r.player.attendance.special;
    const auto* info = r.player.GetDailyBonusInfoMgr()->GetDailySpecialBonusInfo(
        special.uniqueNumber, static_cast<std::uint8_t>(special.receivedDays));
    if (special.uniqueNumber <= 0 || !info || isToday(special.receiveTime))
        return r.refuse();
    ++special.receivedDays;
    special.receiveTime = Player::getCurrentTimeT();
    grantAndTell(r, pointOf(*info));
}

// Here the table is asked for the day to come, counted from 1: after 2 received days it is day 3.
// The new set goes before the old one, and without either there is no row and the request is
// refused.
void giveSetCrystals(const Request& r)
{
    PlayerPurchases& purchases = r.player.purchases;
    const auto day = static_cast<std::uint8_t>(purchases.setReceivedDays + 1);
    const CDailyBonusInfoMgr& table = *r.player.GetDailyBonusInfoMgr();
    const auto* info = purchases.isNewSetBought ? table.GetNewDailyCrystalForBeginnerInfo(day)
        : purchases.isSetBought                 ? table.GetDailyCrystalForBeginnerInfo(day)
                                                : nullptr;
    if (!info || isToday(purchases.setReceiveTime))
        return r.refuse();
    ++purchases.setReceivedDays;
    purchases.setReceiveTime = Player::getCurrentTimeT();
    PacketWriter out = r.result(1);
    // The count stands before the points, so the client knows how many to read.
    out.u8(info->rewardCount);
    for (int i = 0; i < info->rewardCount; ++i) {
        const ST_Point reward = info->rewards[static_cast<std::size_t>(i)];
        r.player.grant(reward.type, reward.value, reward.param);
        out.put(reward);
    }
    r.reply(out);
}

// The rule fills in the VIP level and both points, but the reply carries only whether it worked.
void rewardQuest(const Request& r)
{
    int vipLevel = 0;
    ST_Point first;
    ST_Point second;
    r.replyIf(r.player.DailyQuest_RewardReceive(r.in.u8(16), vipLevel, first, second));
}

void rewardMission(const Request& r)
{
    ST_Point first;
    ST_Point second;
    r.replyIf(r.player.Mission_RewardReceive(r.in.u8(16), first, second));
}

void rewardLevel(const Request& r)
{
    ST_Point reward;
    r.replyIf(r.player.ReceiveLevelUpMissionReward(reward));
}

// The client credits nothing for a finished collection: its rewards come by mail.
void rewardCollection(const Request& r)
{
    const std::uint8_t type = r.in.u8(16);
    const std::uint8_t level = r.in.u8(17);
    const CHistoricalArchiveMgr& archive = r.player.historicalArchive();
    const ST_HistoricalArchiveStatus* status = archive.GetHistoricalArchiveStatus(type);
    std::array<ST_Point, 3> rewards;
    // The order matters: HistoricalArchive_RewardReceive comes last, so it runs only if the level
    // is the current one, fully collected and not yet rewarded.
    const bool isDone = status && status->level == level && archive.GetPercentHistoricalArchive(type) == 100
        && !archive.GetHistoricalArchiveComplete(type, level)
        && r.player.HistoricalArchive_RewardReceive(type, level, rewards);
    if (isDone) {
        // Moves the type on to its next level or marks the last one complete, so a repeated
        // request for this level fails the checks above. The mail's parameter joins both numbers:
        // type 3 at level 2 gives 32.
        rewardArchiveLevel(r.player, {type, level});
        sendGift(r.save, GIFT_OF_COLLECTION, type * 10 + level, {rewards[0], rewards[1], rewards[2]});
    }
    r.reply(r.result(isDone).u8(type).u8(level));
}

// --- Mail

// Strangers among the friends get on in the night.
PacketWriter newsOfFriends(const Request& r)
{
    constexpr std::uint8_t levelReached = 1;
    constexpr int night = 86400;
    // The entries are written to a packet of their own, because their count must stand before them
    // and is known only after the loop.
    PacketWriter news;
    std::uint8_t count = 0;
    for (const auto& [number, state] : r.save.friends) {
        if (!Strangers::isStranger(number))
            continue;
        const ST_PlayerBasic basic = r.world.basicOf(number);
        // Counted back from the start of the current day by as many minutes as the friend's
        // number: 90 gives an hour and a half before it. The time stays the same all day, however
        // often the mail is listed.
        const auto time = static_cast<std::int32_t>(now() - now() % night - number * 60);
        news.i64(number).u8(levelReached).text(basic.nickName, 32).i64(number);
        news.u8(basic.frameIndex).i32(basic.profileImage).i32(basic.level).i32(time).text("", 200);
        ++count;
    }
    return PacketWriter().u8(count).raw(news.data(), news.size());
}

// The newest first.
void listMail(const Request& r)
{
    const std::uint8_t language = r.in.u8(0);
    r.send(97);
    for (auto message = r.save.messages.rbegin(); message != r.save.messages.rend(); ++message) {
        // Translated in a copy, so the saved message keeps its text and can be shown in another
        // language later.
        ST_MailBoxMessage shown = *message;
        translate(language, shown.title);
        translate(language, shown.text);
        r.send(98, PacketWriter().put(shown));
    }
    r.send(100, newsOfFriends(r));
    std::vector<ST_MailBoxGift> gifts = r.save.gifts;
    for (ST_MailBoxGift& gift : gifts)
        translate(language, gift.text);
    sendList<ST_MailBoxGift>(r.client, 99, gifts);
    r.send(101);
}

using Points = std::array<ST_Point, 5>;

// What the bags had no room for stays in `rest`.
bool takeGift(Player& player, ST_MailBoxGift& gift, Points& rest)
{
    // The hero is exchanged in a copy. If receiving fails, the saved gift is as it was before and
    // can be tried again.
    ST_MailBoxGift content = gift;
    for (ST_Point& point : content.points)
        if (point.type == POINT_HERO && player.HasCharacter(point.param)) { // he comes as his soul stones
            const CharacterInfoMgr& heroes = *player.GetCharacterInfoMgr();
            point = {POINT_ITEM, Convert_SoulCount_ByCharacter(point.param, &heroes),
                heroes.GetCharacterInfo(point.param)->slSoulUniqueNumber};
        }
    Points received;
    int count = 0;
    int kind = 0;
    // The mailbox must hold the gift before it can be received by its id.
    player.mailBox().AddGift(content);
    if (player.MailBox_GiftReceive(gift.id, received, count, kind) != 1)
        return false;
    gift.isReceived = 1;
    std::copy(std::begin(content.points), std::end(content.points), rest.begin());
    // Takes what was received off what the gift contained: of 10 items with 4 received, 6 are
    // left. The received part shrinks too, so it isn't counted twice: two points of 5 against 7
    // received leave 0 and 3.
    for (ST_Point& point : rest) {
        for (ST_Point& part : received)
            if (part.type == point.type && part.param == point.param) {
                const int taken = std::min(int{part.value}, int{point.value});
                point.value -= taken;
                part.value -= taken;
            }
        // Heroes and experience take no room in a bag, so whatever wasn't received of them isn't
        // mailed again.
        const bool isKept = point.type != POINT_HERO && point.type != POINT_HERO_EXP && point.type != POINT_PLAYER_EXP;
        if (!isKept || point.value <= 0)
            point = {};
    }
    return true;
}

void takeGifts(const Request& r)
{
    const std::int64_t wanted = r.in.i64(16);
    const bool takesAll = r.in.u8(24) != 0;
    bool isAnyTaken = false;
    // The leftovers are mailed after the loop. sendGift works on the same save, and a gift added
    // to the list during the walk could invalidate the loop, or be taken at once when all are
    // wanted.
    std::vector<Points> rests;
    for (ST_MailBoxGift& gift : r.save.gifts)
        if (Points rest; (takesAll || gift.id == wanted) && takeGift(r.player, gift, rest)) {
            isAnyTaken = true;
            if (std::any_of(rest.begin(), rest.end(), [](const ST_Point& point) { return point.type != POINT_NONE; }))
                rests.push_back(rest);
        }
    for (const Points& rest : rests)
        sendGift(r.save, GIFT_OF_FULL_BAGS, 0, {rest[0], rest[1], rest[2], rest[3], rest[4]});
    r.replyIf(isAnyTaken);
}

// An id that no message has changes nothing, and the client gets no answer either way.
void deleteMessage(const Request& r)
{
    std::erase_if(r.save.messages, [&](const ST_MailBoxMessage& message) { return message.id == r.in.i64(16); });
}

// A player's message goes into the receiver's save. A stranger writes back at once, so that answer
// lands in the sender's own mail. The request fails only if the number belongs to neither.
void writeMessage(const Request& r)
{
    const std::int64_t to = r.in.i64(16);
    Save* receiver = r.world.find(to);
    if (receiver)
        sendMessage(*receiver, r.player.GetPlayerBasic(), r.in.text(224, 2000));
    if (Strangers::isStranger(to))
        sendMessage(r.save, r.world.basicOf(to), "Thank you for writing! See you in the arena.");
    r.replyIf(receiver || Strangers::isStranger(to));
}

// Strangers among the friends are listed too, since basicOf is asked for each number.
void listReceivers(const Request& r)
{
    std::vector<ST_PlayerBasic> receivers;
    for (const auto& [number, state] : r.save.friends)
        receivers.push_back(r.world.basicOf(number));
    r.send(110);
    sendList<ST_PlayerBasic>(r.client, 111, receivers);
    r.send(112);
}

// The mail list has its language in the first byte, which moves the identity from 0 to 1 and the
// key from 8 to 9. The other rows keep the usual places.
constexpr RequestRow kRows[] = {
    {request::RewardAttendance, reply::AttendanceRewarded, attend},
    {request::RewardBeginner, reply::BeginnerRewarded, welcomeBeginner},
    {request::RewardSpecialBonus, reply::SpecialBonusRewarded, welcomeBack},
    {request::ListMail, reply::MailEnd, listMail, 1, 9},
    {request::DeleteMessage, 0, deleteMessage},
    {request::ReceiveGift, reply::GiftReceived, takeGifts},
    {request::SendMessage, reply::MessageSent, writeMessage},
    {request::ListRecipients, reply::RecipientsEnd, listReceivers},
    {request::RewardDailyQuest, reply::DailyQuestRewarded, rewardQuest},
    {request::RewardMission, reply::MissionRewarded, rewardMission},
    {request::RewardLevelUpMission, reply::LevelUpMissionRewarded, rewardLevel},
    {request::RewardCollection, reply::CollectionEnd, rewardCollection},
    {request::ReceiveCrystalGift, reply::CrystalGift, giveSetCrystals},
};

}

RequestRows rewardRequests()
{
    return kRows;
}

}
