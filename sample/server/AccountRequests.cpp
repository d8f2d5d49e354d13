// The player himself: profile, tutorial, chat, notices, questions, coupons.
#include "Families.h"

#include "BannerBoard.h"
#include "Mail.h"
#include "Words.h"
#include "data/BattleChapterInfoMgr.h"
#include "net/ST_ChatMsgData.h"

namespace server {
namespace {

// Results that the client tells apart from plain success, which is 1.
constexpr int kNameTaken = 2;
constexpr int kCouponUnknown = 2;
constexpr int kCouponUsed = 4;

// Fields are read by their byte offset in the packet, the first at 16. A taken name is answered
// before the player is touched; otherwise SetNickNameChange decides the result. Both replies
// repeat the name.
void changeName(const Request& r)
{
    const std::string name = r.in.text(16, 32);
    ST_Point cost;
    if (r.world.isNameTaken(name))
        return r.reply(r.result(kNameTaken).text(name, 32));
    r.reply(r.result(r.player.SetNickNameChange(name.c_str(), cost)).text(name, 32));
}

void changeImage(const Request& r)
{
    const std::int32_t image = r.in.i32(16);
    const bool isOwned = r.player.HasCharacter(image);
    // A character that the player doesn't have changes nothing, and the reply still names the
    // image asked for.
    if (isOwned)
        r.player.profile.profileImage = image;
    r.reply(r.result(isOwned).i32(image));
}

void changeFrame(const Request& r)
{
    r.player.profile.frameIndex = r.in.u8(16);
    r.reply(r.result(1).u8(r.in.u8(16)));
}

void changeIntroduction(const Request& r)
{
    const std::string text = r.in.text(16, 128);
    r.player.SetPlayerProfileIntroduce(text.c_str());
    r.reply(r.result(!text.empty()).text(text, 128));
}

void updateProfileTime(const Request& r)
{
    // The time is the server's own, and the stored number itself goes back.
    r.player.profile.socialValue = static_cast<int>(Player::getCurrentTimeT());
    r.reply(r.result(1).i32(r.player.profile.socialValue));
}

// The row for this request has no reply number, and nothing is sent. The step and value are
// overwritten each time, while a group enters the finished list once, and only when the byte at 19
// is set.
void keepTutorial(const Request& r)
{
    const std::uint8_t group = r.in.u8(16);
    auto& finished = r.save.finishedTutorials;
    r.player.gacha.tutorialStep = group;
    r.player.gacha.tutorialValue = r.in.i16(17);
    if (r.in.u8(19) != 0 && std::find(finished.begin(), finished.end(), group) == finished.end())
        finished.push_back(group);
}

// The client credits nothing: the reward comes by mail.
void keepReview(const Request& r)
{
    // The bit in usedCoupons makes the gift a single one: a repeated request sends no second mail
    // but is still answered. redeem keeps its bits in the same number, so kReviewCoupon must not
    // meet the bit of a row in kCoupons.
    if ((r.save.usedCoupons & kReviewCoupon) == 0)
        sendGift(r.save, GIFT_WITH_TEXT, 0,
            {{POINT_CRYSTAL, r.player.GetBattleChapterInfoMgr()->getReviewRewardCrystal(), 0}},
            "Thank you for your review!");
    r.save.usedCoupons |= kReviewCoupon;
    r.replyIf(true);
}

void listEvents(const Request& r)
{
    std::vector<ST_EventStatus> events;
    r.world.events.GetEventStatusList(events);
    // Lists go out framed: one packet opens, the records follow, one closes. An empty list still
    // needs both ends, so that the client knows it is complete.
    r.send(367);
    sendList<ST_EventStatus>(r.client, 368, events);
    r.send(369);
}

void listBanners(const Request& r)
{
    r.send(592);
    for (const ST_Banner& banner : bannerBoard(r.downloads))
        r.send(593, PacketWriter().put(banner));
    r.send(594);
}

void tellSetOffer(const Request& r)
{
    r.reply(r.result(1).i32(static_cast<std::int32_t>(r.player.purchases.setOfferEnd)));
}

// How much news of a kind there is since the player last looked.
void countNews(const Request& r)
{
    enum Kind { GIFTS = 1, FOREST_ATTACKS = 3, THANKS = 7, APPLICANTS = 8, MESSAGES = 9, NOTICES = 10 };
    constexpr std::uint8_t notice = 3;
    const std::uint8_t kind = r.in.u8(16);
    const auto isNew = [since = r.in.i32(17)](const auto& mail) { return mail.sendTime > since; };
    const auto& messages = r.save.messages;
    // A kind without a branch below is answered with 0. Applicants and thanks are counted whole,
    // as the time in the request plays no part for them.
    std::int64_t count = 0;
    if (kind == GIFTS)
        count = std::count_if(r.save.gifts.begin(), r.save.gifts.end(),
            [&](const auto& gift) { return !gift.isReceived && isNew(gift); });
    if (kind == FOREST_ATTACKS)
        count = std::count_if(r.save.forestAttacks.begin(), r.save.forestAttacks.end(),
            [since = r.in.i32(17)](const auto& attack) { return attack.isRewarded == 0 && attack.time > since; });
    if (kind == APPLICANTS)
        count = std::ssize(r.save.applicants);
    if (kind == THANKS)
        count = std::count_if(r.save.friends.begin(), r.save.friends.end(),
            [](const auto& each) { return each.second.reward == Friend::REWARD_WAITS; });
    if (kind == MESSAGES || kind == NOTICES)
        count = std::count_if(messages.begin(), messages.end(),
            [&](const auto& mail) { return (mail.kind == notice) == (kind == NOTICES) && isNew(mail); });
    r.reply(PacketWriter().u8(kind).i32(static_cast<std::int32_t>(count)));
}

void leaveForGood(const Request& r)
{
    // The reply goes first, while the player is certainly still there.
    r.replyIf(true);
    r.world.forgetLater(r.player.profile.uniqueNumber);
}

// --- Chat

enum ChatKind : std::uint8_t { TO_ALL = 1, TO_ONE = 2, TO_GUILD = 3 };

void say(const Request& r)
{
    auto message = r.in.at<ST_ChatMsgData>(16);
    // The server's clock replaces whatever time the client wrote.
    message.time = now();
    std::int64_t addressee = 0;
    if (message.kind == TO_ONE) {
        // A private message names its addressee at byte 48 of the body. The number found for that
        // name is written to byte 40, and this must happen before the payload is built, or the
        // receivers would get the old bytes.
        addressee = r.world.findByName(PacketReader(message.body, sizeof message.body).text(48, 32));
        std::memcpy(message.body + 40, &addressee, sizeof addressee);
    }
    const PacketWriter payload = PacketWriter().raw(&message, message.GetSize());
    for (const auto& [number, save] : r.world.saves()) {
        // The sender gets his own message back, whatever its kind. The guild test asks for
        // membership first, since an equal guild number alone would not show that there is a
        // guild.
        const bool isSelf = number == r.player.profile.uniqueNumber;
        const bool isGuild = r.player.isGuildMember() && save.player.guild.uniqueNumber == r.player.guild.uniqueNumber;
        if (isSelf || message.kind == TO_ALL || (message.kind == TO_ONE && number == addressee)
            || (message.kind == TO_GUILD && isGuild))
            r.world.push(number, 341, payload);
    }
    // Only guild chat is kept for later; the other kinds end with the push.
    if (message.kind != TO_GUILD || !r.player.isGuildMember())
        return;
    constexpr std::size_t mostKept = 200;
    auto& chat = r.world.guildChats[r.player.guild.uniqueNumber];
    chat.push_back(message);
    // The oldest message goes when the 201st comes in, so listGuildChat sends at most 200, oldest
    // first.
    if (chat.size() > mostKept)
        chat.erase(chat.begin());
}

void listGuildChat(const Request& r)
{
    r.send(337);
    // Without a guild the player gets just the opening and closing packets.
    if (r.player.isGuildMember())
        sendList<ST_ChatMsgData>(r.client, 338, r.world.guildChats[r.player.guild.uniqueNumber]);
    r.send(339);
}

// --- Questions and coupons

void ask(const Request& r)
{
    r.save.questions.push_back(r.in.text(16, 500));
    r.replyIf(true);
}

void listQuestions(const Request& r)
{
    r.send(352);
    std::int64_t number = 0;
    const char* answer = inLanguage(r.save.isKorean ? kKorean : 0, "Thank you. We are looking into it.");
    for (const std::string& question : r.save.questions) {
        PacketWriter record;
        // Numbers are counted from 1 in the order of asking and aren't stored. The time is that of
        // listing, not of asking, and each question gets the same answer.
        record.i64(++number).i32(now()).i32(1);
        r.send(353, record.text(question, 500).text(answer, 500));
    }
    r.send(354);
}

// A row's place is its bit in the saved usedCoupons: WELCOME is 1, LANTERN is 2. New coupons
// belong at the end, because moving a row would make old saves mark the wrong code as used.
constexpr struct {
    const char* code;
    ST_Point reward;
} kCoupons[] = {
    {"WELCOME", {POINT_CRYSTAL, 500, 0}},
    {"LANTERN", {POINT_SUMMON_STONE, 30, 0}},
};

void redeem(const Request& r)
{
    const std::string code = r.in.text(16, 32);
    // The code must match exactly, capitals included.
    const auto coupon =
        std::find_if(std::begin(kCoupons), std::end(kCoupons), [&](const auto& row) { return code == row.code; });
    if (coupon == std::end(kCoupons))
        return r.reply(r.result(kCouponUnknown));
    // LANTERN is row 1, so its bit is 1 << 1 = 2. With usedCoupons at 1 it is still free and the
    // number becomes 3; a second try finds the bit and gets kCouponUsed.
    const auto bit = 1U << (coupon - std::begin(kCoupons));
    if (r.save.usedCoupons & bit)
        return r.reply(r.result(kCouponUsed));
    r.save.usedCoupons |= bit;
    r.player.grantUpToCap(coupon->reward.type, coupon->reward.value, coupon->reward.param);
    r.reply(r.result(1).u8(1).put(coupon->reward));
}

void acceptSilently(const Request&) { }

// Ties each request to its reply number and handler. The reply number is 0 where the handler sends
// no reply, and for lists it is that of the closing packet.
constexpr RequestRow kRows[] = {
    {request::SetPushOptions, 0, acceptSilently}, // push messages
    {request::ChangeNickName, reply::NickNameChanged, changeName},
    {request::ChangeProfileImage, reply::ProfileImageChanged, changeImage},
    {request::ChangeProfileFrame, reply::ProfileFrameChanged, changeFrame},
    {request::ChangeIntroduction, reply::IntroductionChanged, changeIntroduction},
    {request::UpdateProfileTime, reply::Community, updateProfileTime},
    {request::KeepTutorial, 0, keepTutorial},
    {request::ListChatHistory, reply::ChatHistoryEnd, listGuildChat},
    {request::SendChatMessage, 0, say},
    {request::AskQuestion, reply::QuestionAsked, ask},
    {request::ListQuestions, reply::QuestionsEnd, listQuestions},
    {request::RedeemCoupon, reply::CouponAnswered, redeem},
    {request::TrackProgress, 0, acceptSilently}, // how far the player has come
    {request::CountNews, reply::MainStatus, countNews},
    {request::KeepReview, 361, keepReview},
    {request::ListEvents, reply::EventsEnd, listEvents},
    {request::CloseAccount, reply::AccountClosed, leaveForGood},
    {request::LoadSetOfferEnd, reply::SetOfferEnd, tellSetOffer},
    {request::ListBanners, reply::BannersEnd, listBanners},
};

}

RequestRows accountRequests()
{
    return kRows;
}

}
