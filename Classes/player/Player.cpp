/*
 * Puts the player into its starting state, binds the data set the rules read, passes on the server
 * clock and guards nickname changes. init resets the base state and each manager and ends with no
 * set bound, so SetDataVersion with a positive version has to follow before a table can be read. A
 * nickname change passes the text checks first, then the price and the waiting time, then the
 * payment, and only after that is the name written.
 */
#include "player/Player.h"

#include "lib/CLocalTimer.h"
#include "lib/LString.h"
#include "lib/TextFormat.h"
#include "player/GameDay.h"

constexpr int kNickNameCrystals = 100;
constexpr std::time_t kNickNameWait = 7 * kDaySeconds;

Player::Player()
{
    init();
}

Player::~Player() = default;

void Player::init()
{
    // Only the PlayerState part is assigned. The hub's pointers, the store map lookup and the game
    // money history survive, and the managers need their own calls below.
    static_cast<PlayerState&>(*this) = {};
    items_.init();
    characters_.init();
    mailBox_.Init();
    dailyQuests_.Init();
    missions_.Init();
    mapProgress_.Init();
    mapProgress_.InitChapterClear();
    historicalArchive_.Init();
    restaurantFood_.Init();
    exchange_.ExchangeCountClear();
    exchange_.ExchangeLimitCountClear();
    appLinkRewards_.Init();
    SetDataVersion(0);
}

void Player::SetDataVersion(std::int64_t version)
{
    dataVersion_ = version;
    if (version <= 0) {
        infos_.reset(); // the managers keep their share of the old set
        return;
    }
    infos_ = CInfoMgr::GetInstance()->GetInfos(version);
    items_.setInfos(infos_);
    characters_.setInfos(infos_);
    dailyQuests_.setInfos(infos_);
    missions_.setInfos(infos_);
    mapProgress_.setInfos(infos_);
    historicalArchive_.setInfos(infos_);
}

std::time_t Player::getCurrentTimeT()
{
    return CLocalTimer::getTimeT_DeviceTimeTsync2ServerTimeT();
}

std::time_t Player::getCurrentTimeT4ServerTM()
{
    return CLocalTimer::getTimeT4TM_DeviceTimeTsync2ServerTimeT();
}

std::time_t Player::getTimeT4DevTM(std::time_t serverWallClock)
{
    return serverWallClock + CLocalTimer::zoneDifferenceAt(serverWallClock);
}

std::time_t Player::getTimeT4ServerTM(std::time_t time)
{
    return CLocalTimer::getTimeT4TM(time);
}

const ST_EquipItem* Player::GetCharacterEquipItem(int id, int slot) const
{
    const ST_Character* hero = GetCharacter(id);
    return hero && slot >= 0 && slot < kEquipSlots ? &hero->equips[slot] : nullptr;
}

ST_PlayerBasic Player::GetPlayerBasic() const
{
    ST_PlayerBasic basic;
    basic.Set(profile.uniqueNumber, profile.nickName, profile.profileImage, profile.frameIndex, purse.level);
    return basic;
}

bool Player::SetNickName(const char* text)
{
    copyText(profile.nickName, text::cut(text ? text : "", sizeof(profile.nickName) - 1).c_str());
    return profile.nickName[0] != '\0';
}

void Player::SetPlayerProfileIntroduce(const char* text)
{
    copyText(profile.introduce, text::cut(text ? text : "", sizeof(profile.introduce) - 1).c_str());
}

// 0 for a text with a byte that can't begin a character.
static int countCharacters(std::string_view text)
{
    int count = 0;
    for (std::size_t i = 0; i < text.size(); ++count) {
        const auto lead = static_cast<unsigned char>(text[i]);
        if (lead >= 0xF8)
            return 0;
        // The lead byte gives the step: 0xEA is below 0xF0, so three bytes pass as one character,
        // and a name of two such characters counts 2, the least allowed.
        i += lead < 0xC0 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    }
    return count;
}

bool Player::CanNickNameChangeByLength(const char* text)
{
    const std::string_view name = text ? text : "";
    if (name.empty() || name.size() > 31)
        return false;
    const int characters = LQuindle::LStrIsValidUTF8A(text) ? countCharacters(name) : static_cast<int>(name.size());
    return characters >= 2 && characters <= 31;
}

bool Player::CanNickNameChange(int& price) const
{
    price = profile.nickNameChangeTime > 0 ? kNickNameCrystals : 0; // the first one is free
    // The comparison is strict: exactly seven days after the last change the answer is still no.
    // The price is set even then.
    return price == 0 || getCurrentTimeT() > profile.nickNameChangeTime + kNickNameWait;
}

bool Player::SetNickNameChange(const char* text, ST_Point& cost)
{
    // The length check goes first because it replaces a null text, while a string_view built from
    // null is undefined behaviour.
    if (!CanNickNameChangeByLength(text) || std::string_view(text).find_first_of("'\"") != std::string_view::npos)
        return false;
    if (std::string_view(text) == profile.nickName)
        return false;

    cost.Init();
    const std::time_t now = getCurrentTimeT();
    int price = 0;
    // A free change must skip ChangePoint, which refuses an amount of 0. A paid one passes -100.
    if (!CanNickNameChange(price) || (price > 0 && !ChangePoint(POINT_CRYSTAL, -price, 0, cost, true)))
        return false;
    SetNickName(text);
    profile.nickNameChangeTime = now;
    return true;
}
