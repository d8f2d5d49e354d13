#include "net/RequestsAccount.h"

#include "GameContext.h"
#include "net/RequestBuilder.h"
#include "player/Player.h"

namespace {

Player* player()
{
    return GameContext::getCtx()->GetPlayer();
}

void sendDay(std::uint16_t id, int day)
{
    if (day >= 0)
        Request(id, 21, Rule::Plain).u8(16, static_cast<std::uint8_t>(day)).send();
}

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
    const std::size_t count = PlayerIdentity::current().isKnown() ? std::min(players.size(), most) : 0;
    const auto sent = players.first(count);
    Request(id, LQuindle::ST_Packet::kHeaderSize + countOffset + 1 + sent.size_bytes(), Rule::Zeros, argumentsHold)
        .u8(countOffset, static_cast<std::uint8_t>(count))
        .raw(countOffset + 1, sent.data(), sent.size_bytes())
        .send();
}

}

// --- Account

void RequestsAccount::ZYRPlayer_PACKET_REQ_GAME_DATALOAD()
{
    const PlayerIdentity hidden = PlayerIdentity::current().obscured();
    GameContext::getCtx()->Network_SendPacket({8, PacketWriter().i64(hidden.unique).i64(hidden.gameKey)});
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_PUSHDEVICE_ONOFF_OPTION_SET(std::int64_t bits)
{
    Request(35, 28, Rule::Zeros).i64(16, bits).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_WITHDRAWAL()
{
    Request(413, 20, Rule::Zeros).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_TUTORIAL_INDEX_SET(int group, int step, bool isFinished)
{
    if (step >= 0)
        Request(206, 24, Rule::IfKnown)
            .u8(16, static_cast<std::uint8_t>(group))
            .i16(17, static_cast<std::int16_t>(step))
            .u8(19, isFinished)
            .send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_APPREVIEW()
{
    Request(360, 20, Rule::Plain).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_BANNERLIST()
{
    Request(591, 21, Rule::Plain).u8(16, 1).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_EVENTLIST()
{
    Request(366, 20, Rule::Plain).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_SUBSTANTIAL_ENDTIME()
{
    Request(481, 20, Rule::Plain).send();
}

// --- Profile

void RequestsAccount::ZYRPlayer_PACKET_REQ_PROFILE_NICKNAME_CHANGE(const char* name)
{
    Request(147, 52, Rule::Zeros, hasText(name)).text(16, 32, name).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_PROFILE_IMAGE_CHANGE(int hero)
{
    Request(149, 24, Rule::Zeros).i32(16, hero).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_PROFILE_IMAGEFRAME_CHANGE(std::uint8_t frame)
{
    Request(151, 21, Rule::Zeros).u8(16, frame).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_PROFILE_INTRODUCE_CHANGE(const char* text)
{
    Request(153, 148, Rule::Zeros, hasText(text)).text(16, 128, text).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_PROFILE_TIME_UPDATE()
{
    Request(155, 20, Rule::Zeros).send();
}

// --- Mail

void RequestsAccount::ZYRPlayer_PACKET_REQ_MAILBOX_LIST()
{
    Request(96, 21, Rule::IfArguments, PlayerIdentity::current().unique > 0)
        .u8(0, GameContext::getCtx()->getLanguageType())
        .identityAt(1)
        .send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_MAILBOX_MESSAGE_DELETE(std::int64_t mail)
{
    Request(104, 29, Rule::Plain).i64(16, mail).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_MAILBOX_GIFT_RECEIVE(std::int64_t mail)
{
    constexpr std::int64_t allGifts = -1;
    NS_GAME_CTX::slReceiveItemUnique = mail;
    Request(105, 29, Rule::Zeros).i64(16, mail).u8(24, mail == allGifts).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_MAILBOX_MESSAGE_SEND(std::int64_t receiver, const char* text)
{
    constexpr const char* noTitle = " ";
    Request(107, 2228, Rule::Zeros, receiver > 0).i64(16, receiver).text(24, 200, noTitle).text(224, 2000, text).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_MAILBOX_SEND_PLAYER_LIST()
{
    Request(109, 20, Rule::Plain).send();
}

// --- Rewards

void RequestsAccount::ZYRPlayer_PACKET_REQ_DAILYBONUS_RECEIVE(int day)
{
    sendDay(89, day);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_DAILYBONUS_FOR_BEGINNER_RECEIVE(int day)
{
    sendDay(91, day);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_DAILY_SPECIAL_BONUS_RECEIVE(int day)
{
    sendDay(93, day);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_DAILYCRYSTAL_FOR_BEGINNER_RECEIVE(int day)
{
    sendDay(479, day);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_DAILYQUEST_REWARD_RECEIVE(std::uint8_t quest)
{
    Request(113, 21, Rule::Zeros).u8(16, quest).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_MISSION_REWARD_RECEIVE(std::uint8_t mission)
{
    Request(115, 21, Rule::Zeros).u8(16, mission).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_LEVELUP_MISSION_REWARD_RECEIVE()
{
    Request(117, 20, Rule::Zeros).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_HISTORICALARCHIVE_REWARD_RECEIVE(std::uint8_t type, std::uint8_t level)
{
    Request(386, 22, Rule::Zeros).u8(16, type).u8(17, level).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_FBINVITE_STATE()
{
    Request(598, 20, Rule::Zeros).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_APPLINK_REWARD_RECEIVE(int link)
{
    Request(600, 24, Rule::Zeros, link > 0).i32(16, link).send();
}

// --- Community

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_SEARCH_PLAYER(const char* name)
{
    Request(559, 52, Rule::Zeros).text(16, 32, name).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REQUEST_PLAYER_LIST()
{
    Request(563, 20, Rule::Zeros).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REQUEST(std::span<const std::int64_t> players)
{
    sendPlayers(567, players);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_ACCEPT(std::span<const std::int64_t> players)
{
    sendPlayers(569, players);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REJECT(std::span<const std::int64_t> players)
{
    constexpr std::size_t countBehindZeros = 24;
    sendPlayers(571, players, countBehindZeros);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_WITHDRAW(std::int64_t player)
{
    sendAbout(577, player);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_PLAYER_LIST()
{
    Request(573, 20, Rule::Zeros).send();
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_SPECIFIC_INFO(std::int64_t player)
{
    sendAbout(579, player);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_REWARD_RECEIVE(std::span<const std::int64_t> players)
{
    sendPlayers(581, players, kCountOffset, !players.empty());
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_CONNECT_REQUEST(std::span<const std::int64_t> players)
{
    sendPlayers(583, players);
}

void RequestsAccount::LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_COUNT_INFO()
{
    Request(585, 20, Rule::Zeros).send();
}

// --- Restaurant

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_ITEM_ADD(int food, std::uint8_t place)
{
    Request(399, 25, Rule::Plain).i32(16, food).u8(20, place).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_COOKING_START(int food)
{
    sendFood(401, food);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_QUICK_COOKING_START(int food)
{
    sendFood(403, food);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_COOKING_REWARD(int food, std::uint8_t pointType)
{
    Request(405, 25, Rule::Zeros, food > 0).i32(16, food).u8(20, pointType).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_INIT(int food)
{
    sendFood(407, food);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_REVIVAL(int food)
{
    sendFood(409, food);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_BEGIN(std::int64_t exchange)
{
    if (player())
        player()->selections.exchangeId = exchange;
    beginBatch(Request(534, 28, Rule::Zeros, exchange > 0).i64(16, exchange), 536);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_ADD()
{
    if (player())
        addToBatch<ST_Point>(535, 50, player()->selections.exchangeMaterials);
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_END()
{
    endBatch(Request(536, 20, Rule::Zeros));
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_INFO()
{
    Request(526, 21, Rule::Zeros).u8(16, GameContext::getCtx()->getLanguageType()).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_COST_INFO()
{
    Request(530, 20, Rule::Zeros).send();
}

// --- Chat, questions, coupons, rankings

void RequestsAccount::ZYRPlayer_PACKET_REQ_CHATMSG_SEND(std::uint8_t kind, const char* text, const char* target)
{
    enum Kind : std::uint8_t { ToAll = 1, Whisper = 2, ToGuild = 3 };
    constexpr std::size_t body = 21;
    constexpr std::size_t textWidth = 451;
    if (!player() || kind < ToAll || kind > ToGuild || (kind == Whisper && !hasText(target)))
        return;
    std::string message = text ? text : "";
    if (kind == Whisper)
        message.erase(0, std::strlen(target) + 1);

    const PlayerProfile& profile = player()->profile;
    Request request(340, 556, Rule::Zeros);
    request.u8(16, kind);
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
    Request(349, 520, Rule::Zeros, hasText(question)).text(16, 500, question).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_QA_LIST()
{
    Request(351, 20, Rule::Zeros).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_REDEEMCODE_RECEIVE(const char* code)
{
    Request(355, 52, Rule::Zeros, hasText(code)).text(16, 32, code).send();
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_RANKING(std::uint8_t kind, int page)
{
    Request(210, 25, Rule::Zeros, kind >= 1 && kind <= 9).u8(16, kind).i32(17, page).send();
}
