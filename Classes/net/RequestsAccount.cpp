/*
 * Turns account, mail, community, restaurant and chat actions into requests, as a rule one packet
 * whose fields stand behind the 16 bytes of identity. Lengths count the 4 byte header too, so a
 * request with the identity alone has 20. Bad arguments either stop a sender before it builds a
 * request or are left to the request's rule, which can blank the payload. The food exchange takes
 * several packets: its begin, add and end calls must follow each other, since the begin decides
 * whether the others send at all.
 */
#include "net/RequestsAccount.h"

#include "GameContext.h"
#include "net/RequestBuilder.h"
#include "player/Player.h"

namespace {

Player* player()
{
    return GameContext::getCtx()->GetPlayer();
}

// A negative day sends nothing at all, while Rule::Plain lets any other go out even without a
// signed-in player. Only the low byte of the day is sent.
void sendDay(std::uint16_t id, int day)
{
    if (day >= 0)
        Request(id, 21, Rule::Plain).u8(16, static_cast<std::uint8_t>(day)).send();
}

// Unlike a negative day, a food of 0 or less still sends a packet, with its payload blanked.
void sendFood(std::uint16_t id, int food)
{
    Request(id, 24, Rule::Zeros, food > 0).i32(16, food).send();
}

constexpr std::size_t kCountOffset = 16;

// Players by number behind their count. Without an identity the list is empty.
void sendPlayers(std::uint16_t id, std::span<const std::int64_t> players, std::size_t countOffset = kCountOffset,
    bool argumentsHold = true)
{
    constexpr std::size_t most = 50;
    // Without an identity the rule blanks the payload, so the count drops to 0 as well and the
    // length shrinks to that of an empty list.
    const std::size_t count = PlayerIdentity::current().isKnown() ? std::min(players.size(), most) : 0;
    const auto sent = players.first(count);
    // Three players make 4 + 16 + 1 + 3 * 8 = 45 bytes; 60 are cut to 50 and make 421.
    Request(id, LQuindle::ST_Packet::kHeaderSize + countOffset + 1 + sent.size_bytes(), Rule::Zeros, argumentsHold)
        .u8(countOffset, static_cast<std::uint8_t>(count))
        .raw(countOffset + 1, sent.data(), sent.size_bytes())
        .send();
}

}

// --- Account

void RequestsAccount::ZYRPlayer_PACKET_REQ_GAME_DATALOAD()
{
    // Request would write the two numbers as they are, so this packet is put together by hand. It
    // is handed over even when there is no identity.
    const PlayerIdentity hidden = PlayerIdentity::current().obscured();
    GameContext::getCtx()->Network_SendPacket({8, PacketWriter().i64(hidden.unique).i64(hidden.gameKey)});
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_PUSHDEVICE_ONOFF_OPTION_SET(std::int64_t bits)
{
    Request(request::SetPushOptions, 28, Rule::Zeros).i64(16, bits).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_WITHDRAWAL()
{
    Request(request::CloseAccount, 20, Rule::Zeros).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_TUTORIAL_INDEX_SET(int group, int step, bool isFinished)
{
    // Fields are packed without gaps, so the step lies at the odd offset 17. When the identity is
    // unknown, group and step are still sent, without it.
    if (step >= 0)
        Request(request::KeepTutorial, 24, Rule::IfKnown)
            .u8(16, static_cast<std::uint8_t>(group))
            .i16(17, static_cast<std::int16_t>(step))
            .u8(19, isFinished)
            .send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_APPREVIEW()
{
    Request(request::KeepReview, 20, Rule::Plain).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_BANNERLIST()
{
    Request(request::ListBanners, 21, Rule::Plain).u8(16, 1).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_EVENTLIST()
{
    Request(request::ListEvents, 20, Rule::Plain).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_SUBSTANTIAL_ENDTIME()
{
    Request(request::LoadSetOfferEnd, 20, Rule::Plain).send();
}

// --- Profile

void RequestsAccount::ZYRPlayer_PACKET_REQ_PROFILE_NICKNAME_CHANGE(const char* name)
{
    Request(request::ChangeNickName, 52, Rule::Zeros, hasText(name)).text(16, 32, name).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_PROFILE_IMAGE_CHANGE(int hero)
{
    Request(request::ChangeProfileImage, 24, Rule::Zeros).i32(16, hero).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_PROFILE_IMAGEFRAME_CHANGE(std::uint8_t frame)
{
    Request(request::ChangeProfileFrame, 21, Rule::Zeros).u8(16, frame).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_PROFILE_INTRODUCE_CHANGE(const char* text)
{
    Request(request::ChangeIntroduction, 148, Rule::Zeros, hasText(text)).text(16, 128, text).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_PROFILE_TIME_UPDATE()
{
    Request(request::UpdateProfileTime, 20, Rule::Zeros).send();
}

// --- Mail

void RequestsAccount::ZYRPlayer_PACKET_REQ_MAILBOX_LIST()
{
    // The language comes first here and pushes the identity to 1 and 9. The rule asks for the
    // player's number alone, so a missing game key doesn't blank the request.
    Request(request::ListMail, 21, Rule::IfArguments, PlayerIdentity::current().unique > 0)
        .u8(0, GameContext::getCtx()->getLanguageType())
        .identityAt(1)
        .send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_MAILBOX_MESSAGE_DELETE(std::int64_t mail)
{
    Request(request::DeleteMessage, 29, Rule::Plain).i64(16, mail).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_MAILBOX_GIFT_RECEIVE(std::int64_t mail)
{
    constexpr std::int64_t allGifts = -1;
    // Noted before the rule is applied, so it changes even when a blank packet goes out.
    NS_GAME_CTX::slReceiveItemUnique = mail;
    Request(request::ReceiveGift, 29, Rule::Zeros).i64(16, mail).u8(24, mail == allGifts).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_MAILBOX_MESSAGE_SEND(std::int64_t receiver, const char* text)
{
    constexpr const char* noTitle = " ";
    // The length is 4 + 16 + 8 + 200 + 2000 = 2228. Only the receiver is checked; a null text goes
    // out as an empty one.
    Request(request::SendMessage, 2228, Rule::Zeros, receiver > 0)
        .i64(16, receiver)
        .text(24, 200, noTitle)
        .text(224, 2000, text)
        .send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_MAILBOX_SEND_PLAYER_LIST()
{
    Request(request::ListRecipients, 20, Rule::Plain).send();
}

// --- Rewards

void RequestsAccount::ZYRPlayer_PACKET_REQ_DAILYBONUS_RECEIVE(int day)
{
    sendDay(request::RewardAttendance, day);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_DAILYBONUS_FOR_BEGINNER_RECEIVE(int day)
{
    sendDay(request::RewardBeginner, day);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_DAILY_SPECIAL_BONUS_RECEIVE(int day)
{
    sendDay(request::RewardSpecialBonus, day);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_DAILYCRYSTAL_FOR_BEGINNER_RECEIVE(int day)
{
    sendDay(request::ReceiveCrystalGift, day);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_DAILYQUEST_REWARD_RECEIVE(std::uint8_t quest)
{
    Request(request::RewardDailyQuest, 21, Rule::Zeros).u8(16, quest).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_MISSION_REWARD_RECEIVE(std::uint8_t mission)
{
    Request(request::RewardMission, 21, Rule::Zeros).u8(16, mission).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_LEVELUP_MISSION_REWARD_RECEIVE()
{
    Request(request::RewardLevelUpMission, 20, Rule::Zeros).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_HISTORICALARCHIVE_REWARD_RECEIVE(std::uint8_t type, std::uint8_t level)
{
    Request(request::RewardCollection, 22, Rule::Zeros).u8(16, type).u8(17, level).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_FBINVITE_STATE()
{
    Request(request::LoadInvitations, 20, Rule::Zeros).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_APPLINK_REWARD_RECEIVE(int link)
{
    Request(request::RewardInvitation, 24, Rule::Zeros, link > 0).i32(16, link).send();
}

// --- Community

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_SEARCH_PLAYER(const char* name)
{
    // An empty name doesn't blank this request, unlike the nickname change: the identity still
    // goes out.
    Request(request::FindStrangers, 52, Rule::Zeros).text(16, 32, name).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REQUEST_PLAYER_LIST()
{
    Request(request::ListFriendRequests, 20, Rule::Zeros).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REQUEST(std::span<const std::int64_t> players)
{
    // An empty list still goes out, with the identity and a count of 0.
    sendPlayers(request::RequestFriend, players);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_ACCEPT(std::span<const std::int64_t> players)
{
    sendPlayers(request::AcceptFriend, players);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REJECT(std::span<const std::int64_t> players)
{
    // Eight more bytes lie between identity and count, so the players start at 25 and a single one
    // makes 4 + 24 + 1 + 8 = 37 bytes.
    constexpr std::size_t countBehindZeros = 24;
    sendPlayers(request::RejectFriend, players, countBehindZeros);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_WITHDRAW(std::int64_t player)
{
    sendAbout(request::RemoveFriend, player);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_PLAYER_LIST()
{
    Request(request::ListFriends, 20, Rule::Zeros).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_SPECIFIC_INFO(std::int64_t player)
{
    sendAbout(request::LoadFriendInfo, player);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_REWARD_RECEIVE(std::span<const std::int64_t> players)
{
    // Here an empty list is a bad argument and blanks the identity too.
    sendPlayers(request::RewardFriend, players, kCountOffset, !players.empty());
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_CONNECT_REQUEST(std::span<const std::int64_t> players)
{
    sendPlayers(request::AskFriendToConnect, players);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_COUNT_INFO()
{
    Request(request::CountFriends, 20, Rule::Zeros).send();
}

// --- Restaurant

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_ITEM_ADD(int food, std::uint8_t place)
{
    Request(request::AddIngredient, 25, Rule::Plain).i32(16, food).u8(20, place).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_COOKING_START(int food)
{
    sendFood(request::BeginCooking, food);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_QUICK_COOKING_START(int food)
{
    sendFood(request::CookQuickly, food);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_COOKING_REWARD(int food, std::uint8_t pointType)
{
    Request(request::ReceiveFood, 25, Rule::Zeros, food > 0).i32(16, food).u8(20, pointType).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_INIT(int food)
{
    sendFood(request::ClearFoodSlot, food);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_REVIVAL(int food)
{
    sendFood(request::ReviveFood, food);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_BEGIN(std::int64_t exchange)
{
    // Kept whether or not the begin packet can be sent.
    if (player())
        player()->selections.exchangeId = exchange;
    // The end's id is handed over now because the batch opens only if both ends could be sent.
    beginBatch(Request(request::ExchangeBegin, 28, Rule::Zeros, exchange > 0).i64(16, exchange), request::ExchangeEnd);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_ADD()
{
    // 120 materials go in packets of 50, 50 and 20, all with the length of 50 entries; the count
    // tells how many are filled. If the begin didn't open the batch, nothing is sent. The entry
    // type is named because it can't be deduced from a container that still has to become a span.
    if (player())
        addToBatch<ST_Point>(request::ExchangeAdd, 50, player()->selections.exchangeMaterials);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_END()
{
    // Sends and closes the batch only if the begin opened it, also when there were no materials.
    endBatch(Request(request::ExchangeEnd, 20, Rule::Zeros));
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_INFO()
{
    Request(request::ListExchangeOffers, 21, Rule::Zeros).u8(16, GameContext::getCtx()->getLanguageType()).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_COST_INFO()
{
    Request(request::ListExchangeCosts, 20, Rule::Zeros).send();
}

// --- Chat, questions, coupons, rankings

void RequestsAccount::ZYRPlayer_PACKET_REQ_CHATMSG_SEND(std::uint8_t kind, const char* text, const char* target)
{
    enum Kind : std::uint8_t { ToAll = 1, Whisper = 2, ToGuild = 3 };
    constexpr std::size_t body = 21;
    constexpr std::size_t textWidth = 451;
    // A whisper needs a target because strlen below can't take null; an empty one is refused as
    // well.
    if (!player() || kind < ToAll || kind > ToGuild || (kind == Whisper && !hasText(target)))
        return;
    std::string message = text ? text : "";
    // Drops the name and the character behind it: "Bob hello" to "Bob" leaves "hello". A message
    // no longer than that becomes empty, as erase stops at its end.
    if (kind == Whisper)
        message.erase(0, std::strlen(target) + 1);

    const PlayerProfile& profile = player()->profile;
    // The length is that of a whisper, the longest form: the text at 101 with its 451 bytes, plus
    // the header, is 556. Other kinds put the text at 61 and leave the last 40 bytes unwritten.
    Request request(request::SendChatMessage, 556, Rule::Zeros);
    request.u8(16, kind);
    // Without a nickname or a message only the identity and the kind are sent.
    if (hasText(profile.nickName) && !message.empty()) {
        request.i64(body, profile.uniqueNumber).text(body + 8, 32, profile.nickName);
        if (kind == Whisper)
            request.text(body + 48, 32, target).text(body + 80, textWidth, message.c_str());
        else
            request.text(body + 40, textWidth, message.c_str());
    }
    request.send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_QA_REGISTER(const char* question)
{
    Request(request::AskQuestion, 520, Rule::Zeros, hasText(question)).text(16, 500, question).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_QA_LIST()
{
    Request(request::ListQuestions, 20, Rule::Zeros).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_REDEEMCODE_RECEIVE(const char* code)
{
    Request(request::RedeemCoupon, 52, Rule::Zeros, hasText(code)).text(16, 32, code).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RANKING(std::uint8_t kind, int page)
{
    // Kinds outside 1 to 9 blank the request; the page goes out unchecked.
    Request(request::ListRankings, 25, Rule::Zeros, kind >= 1 && kind <= 9).u8(16, kind).i32(17, page).send();
}
