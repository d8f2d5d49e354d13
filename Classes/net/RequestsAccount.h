// Account, profile, community, mail, rewards, restaurant and the rest. A base of GameContext.
#pragma once

#include <cstdint>
#include <span>

// Holds no data of its own: what the calls need comes from their arguments, the context and the
// current player. None returns a result, so a caller can't see from here whether a request was
// sent, sent blank or left out.
class RequestsAccount {
public:
    // Account
    void ZYRPlayer_PACKET_REQ_GAME_DATALOAD(); // everything about the player anew
    void ZYRPlayer_PACKET_REQ_PUSHDEVICE_ONOFF_OPTION_SET(std::int64_t bits);
    void ZYRPlayer_PACKET_REQ_WITHDRAWAL();
    // A negative step sends nothing; group and step are narrowed to 8 and 16 bits.
    void ZYRPlayer_PACKET_REQ_TUTORIAL_INDEX_SET(int group, int step, bool isFinished);
    void ZYRPlayer_PACKET_REQ_APPREVIEW();
    void ZYRPlayer_PACKET_REQ_BANNERLIST();
    void ZYRPlayer_PACKET_REQ_EVENTLIST();
    void ZYRPlayer_PACKET_REQ_SUBSTANTIAL_ENDTIME();

    // Profile
    void ZYRPlayer_PACKET_REQ_PROFILE_NICKNAME_CHANGE(const char* name);
    void ZYRPlayer_PACKET_REQ_PROFILE_IMAGE_CHANGE(int hero);
    void ZYRPlayer_PACKET_REQ_PROFILE_IMAGEFRAME_CHANGE(std::uint8_t frame);
    // Null or empty text sends zeros only, without the identity.
    void LZYRPlayer_PACKET_REQ_PROFILE_INTRODUCE_CHANGE(const char* text);
    void LZYRPlayer_PACKET_REQ_PROFILE_TIME_UPDATE();

    // Mail
    void ZYRPlayer_PACKET_REQ_MAILBOX_LIST();
    // The rule lets this out even without a known identity; receiving a gift or sending a message
    // goes blank then.
    void ZYRPlayer_PACKET_REQ_MAILBOX_MESSAGE_DELETE(std::int64_t mail);
    void ZYRPlayer_PACKET_REQ_MAILBOX_GIFT_RECEIVE(std::int64_t mail); // -1: all gifts
    // The text field has 2000 bytes, one of them kept for its end; a receiver of 0 or less blanks
    // the request.
    void ZYRPlayer_PACKET_REQ_MAILBOX_MESSAGE_SEND(std::int64_t receiver, const char* text);
    void ZYRPlayer_PACKET_REQ_MAILBOX_SEND_PLAYER_LIST();

    // Rewards
    void ZYRPlayer_PACKET_REQ_DAILYBONUS_RECEIVE(int day);
    // In all the calls that take a day, a negative one sends nothing, and days must stay below 256
    // because they travel in one byte.
    void ZYRPlayer_PACKET_REQ_DAILYBONUS_FOR_BEGINNER_RECEIVE(int day);
    void ZYRPlayer_PACKET_REQ_DAILY_SPECIAL_BONUS_RECEIVE(int day);
    void ZYRPlayer_PACKET_REQ_DAILYCRYSTAL_FOR_BEGINNER_RECEIVE(int day);
    void ZYRPlayer_PACKET_REQ_DAILYQUEST_REWARD_RECEIVE(std::uint8_t quest);
    void ZYRPlayer_PACKET_REQ_MISSION_REWARD_RECEIVE(std::uint8_t mission);
    void ZYRPlayer_PACKET_REQ_LEVELUP_MISSION_REWARD_RECEIVE();
    void ZYRPlayer_PACKET_REQ_HISTORICALARCHIVE_REWARD_RECEIVE(std::uint8_t type, std::uint8_t level);
    void LZYRPlayer_PACKET_REQ_FBINVITE_STATE();
    // A link of 0 or less blanks the request.
    void LZYRPlayer_PACKET_REQ_APPLINK_REWARD_RECEIVE(int link);

    // Community; lists go out with their first 50 players
    void LZYRPlayer_PACKET_REQ_COMMUNITY_SEARCH_PLAYER(const char* name);
    void LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REQUEST_PLAYER_LIST();
    void LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REQUEST(std::span<const std::int64_t> players);
    void LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_ACCEPT(std::span<const std::int64_t> players);
    void LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REJECT(std::span<const std::int64_t> players);
    void LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_WITHDRAW(std::int64_t player);
    void LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_PLAYER_LIST();
    void LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_SPECIFIC_INFO(std::int64_t player);
    // Unlike the other lists, an empty one blanks the whole request.
    void LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_REWARD_RECEIVE(std::span<const std::int64_t> players);
    void LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_CONNECT_REQUEST(std::span<const std::int64_t> players);
    void LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_COUNT_INFO();

    // Restaurant
    void ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_ITEM_ADD(int food, std::uint8_t place);
    void ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_COOKING_START(int food);
    void ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_QUICK_COOKING_START(int food);
    // Food of 0 or less blanks the request; the point type is sent unchecked.
    void ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_COOKING_REWARD(int food, std::uint8_t pointType);
    void ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_INIT(int food);
    void ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_REVIVAL(int food);

    // Exchange takes the three calls in a row and one reply; the materials are those that the player has selected.
    void ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_BEGIN(std::int64_t exchange);
    // Does nothing unless the begin call opened the batch; the materials must be selected before
    // this call.
    void ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_ADD();
    // Closes the batch, so another exchange has to start with the begin call again.
    void ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_END();
    void ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_INFO();
    void ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_COST_INFO();

    // Chat, questions, coupons, rankings. A whisper's text begins with the target's name and one more character.
    void ZYRPlayer_PACKET_REQ_CHATMSG_SEND(std::uint8_t kind, const char* text, const char* target);
    // A null or empty question blanks the request, as a missing coupon code does.
    void ZYRPlayer_PACKET_REQ_QA_REGISTER(const char* question);
    void ZYRPlayer_PACKET_REQ_QA_LIST();
    void ZYRPlayer_PACKET_REQ_REDEEMCODE_RECEIVE(const char* code);
    // Kinds run from 1 to 9; another one blanks the request.
    void ZYRPlayer_PACKET_REQ_RANKING(std::uint8_t kind, int page);
};
