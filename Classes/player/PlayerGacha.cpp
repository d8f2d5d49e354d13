/*
 * Decides whether a summon may run and at what price, and books the summon made during the
 * tutorial. CanRunGacha leaves the player unchanged: it reads the free count and the start times
 * in gacha, which GachaTutorialCleared spends and restarts. GACHA_1 and GACHA_3 are gated by cool
 * time, the other types by a price the player must hold.
 */
#include "data/GachaInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "player/Player.h"

static bool isVipSummonOpen(const Player& player)
{
    const CVIPInfoMgr* levels = player.GetVIPInfoMgr();
    const ST_VIPInfo* vip = levels ? levels->GetVIPInfo(static_cast<std::uint8_t>(player.GetVIPLevel())) : nullptr;
    return vip && vip->ucIsPeriodGachaUseAvailable;
}

bool Player::CanRunGacha(int type, bool isTenDraws, ST_Point& price) const
{
    price.Init();
    // The range test has to come before the cast to uint8_t, or type 257 would wrap to 1 and look
    // up the wrong row.
    const ST_GachaInfo* info = gachaInfoMgr_ && type >= GACHA_1 && type <= GACHA_10
        ? gachaInfoMgr_->GetGachaInfo(static_cast<std::uint8_t>(type), true)
        : nullptr;
    const bool isSingleOnly = type == GACHA_1 || type == GACHA_3 || type == GACHA_VIP;
    if (!info || (isSingleOnly && isTenDraws))
        return false;

    const std::time_t now = getCurrentTimeT();
    // The two timed types return before a price is set, so the caller keeps what Init left.
    if (type == GACHA_1)
        return gacha.freeCount > 0 && now >= gacha.freeTime1 + info->freeCoolTime;
    if (type == GACHA_3)
        return now >= gacha.freeTime3 + info->freeCoolTime;
    if (type == GACHA_VIP && !isVipSummonOpen(*this))
        return false;
    const int cost = isTenDraws ? info->tenPrice : info->price;
    if (cost > 0)
        price = {info->pointType, cost, 0};
    return HasPoint(price.type, price.value);
}

bool Player::GachaTutorialCleared(int type, int character, int step, int value)
{
    if (character <= 0 || step == 0 || (type == GACHA_1 && gacha.isTutorialDone1)
        || (type == GACHA_3 && gacha.isTutorialDone3))
        return false;

    const std::time_t now = getCurrentTimeT();
    if (type == GACHA_1) {
        gacha.isTutorialDone1 = true;
        if (gacha.freeCount > 0) {
            --gacha.freeCount;
            gacha.freeTime1 = now;
        }
    } else if (type == GACHA_3) {
        gacha.isTutorialDone3 = true;
        gacha.freeTime3 = now;
    }
    gacha.tutorialStep = step;
    gacha.tutorialValue = value;
    dailyQuests_.IncreaseDailyQuestClearCount(QUEST_SUMMON, 1, now);

    // Has to be read before grant adds the hero; afterwards nobody would look new and the starting
    // rank and skill would be skipped.
    const bool isNew = !HasCharacter(character);
    if (!grant(POINT_HERO, 1, character))
        return false;
    if (isNew && (type == GACHA_3 || type == GACHA_4)) {
        ST_Character& hero = *GetCharacter(character);
        hero.reinforcementRank = 1;
        hero.skillLevels[1] = 1;
    }
    return true;
}
