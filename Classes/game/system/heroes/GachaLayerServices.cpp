/*
 * Applies a summon's result to the player and tells whether a summon is free, without needing the
 * layer. install puts these functions into screenServices for other code to call. processRunGacha
 * reads an accepted reply, turns its rows into s_vectItems through take, which also changes what
 * the player owns, and then settles the cost with pay. Kind and size come from UI_GACHA, not from
 * the reply, so they must still hold the request when it arrives.
 */
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "game/system/heroes/GachaLayer.h"
#include "game/system/heroes/SummonKinds.h"
#include "manager/EffectManager.h"
#include "net/ScreenServices.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/FirstTeam.h"
#include "player/Player.h"

namespace UI_GACHA {
std::uint8_t eCurRequstedGachaType = 0;
std::uint8_t ucTenTry = 0;
}

std::vector<GachaLayer::Drawn> GachaLayer::s_vectItems;

void GachaLayer::install()
{
    screenServices().processRunGacha = processRunGacha;
    screenServices().summonIsFree = hasFreeGacha;
    screenServices().loadSummonEffects = [] { loadEffects(true); };
}

void GachaLayer::loadEffects(bool load)
{
    for (const char* name : {"gacha_single", "gacha_multi", "gacha_6", "gacha_10", "gacha_res_single", "gacha_res_6",
             "gacha_res_10", "effect_char_upgrade", "gacha_spark0", "gacha_spark1"}) {
        const std::string file = text::format("e/%s.xml", name);
        if (load)
            effects().LoadXML(file);
        else
            effects().RemoveXML(file);
    }
    if (load)
        effects().LoadXML("e/effect_char_summons.xml"); // stays with the hero screen
}

bool GachaLayer::hasFreeGacha()
{
    const Player* me = player();
    const CGachaInfoMgr* summons = hub().GetGachaInfoMgr();
    if (!me || !summons)
        return false;
    const std::time_t now = Player::getCurrentTimeT();
    // The wait must be strictly over: with a cool time of 300 and a last draw at 1000, the summon
    // is free from 1301 on.
    const auto isReady = [&](E_GACHA_TYPE kind, std::time_t last) {
        const ST_GachaInfo* summon = summons->GetGachaInfo(kind, true);
        return summon && summon->freeCoolTime + last < now;
    };
    // GACHA_1 also needs a free draw left, while GACHA_3 depends on its clock alone.
    return (me->gacha.freeCount > 0 && isReady(GACHA_1, me->gacha.freeTime1)) || isReady(GACHA_3, me->gacha.freeTime3);
}

// --- What a summon has brought

namespace {

// Gives one row to the player and returns what to show. ChangePoint reports in applied what the
// row became: if a hero turns into 10 of item 501, the result is {true, 501, 10, true}.
GachaLayer::Drawn take(Player& player, const ST_Point& row, bool isHero, bool isLesson)
{
    // Looked up before ChangePoint, since afterwards a newly won hero would count as known too.
    const ST_CharacterInfo* known = row.type == POINT_HERO && player.HasCharacter(row.param)
        ? player.GetCharacterInfoMgr()->GetCharacterInfo(row.param)
        : nullptr;
    ST_Point applied;
    const bool isTaken = player.ChangePoint(row.type, row.value, row.param, applied, true);
    if (!isTaken)
        applied = row;
    if (isLesson && isTaken && applied.type == POINT_HERO)
        if (ST_Character* hero = player.GetCharacter(row.param)) {
            hero->reinforcementRank = 1;
            hero->skillLevels[1] = 1;
        }
    if (known && (!isTaken || applied.type == POINT_NONE)) // no room for his stones
        return {true, known->slSoulUniqueNumber, 0, true};
    // A row flagged as a hero but of another type already holds his stones, hence isConverted.
    if (applied.type == POINT_NONE) // the player can't carry more of it
        return {isHero, row.param, 0, isHero && row.type != POINT_HERO};
    if (isHero && applied.type != POINT_HERO)
        return {true, applied.param, applied.value, true};
    return {isHero, row.param, row.value, false};
}

// The price is passed negated, as an outflow. Kinds other than GACHA_VIP and GACHA_4 are not
// reported.
void tellAnalytics(int kind, bool isTen, int price)
{
    auto& analytics = GameAnalyticsBridge::shareds_psharedGameAnalytics();
    if (kind == GACHA_VIP)
        analytics.traceMoneyAcquisition_E_POINT_TYPE_VIP_GACHA_RUN(-price, 1);
    else if (kind == GACHA_4 && isTen)
        analytics.traceMoneyAcquisition_E_POINT_TYPE_10_GACHA_RUN(-price, 1);
    else if (kind == GACHA_4)
        analytics.traceMoneyAcquisition_E_POINT_TYPE_1_GACHA_RUN(-price, 1);
}

// GACHA_1 and GACHA_3 take no currency here; drawing restarts the wait that hasFreeGacha checks.
// Other valid kinds are paid in their own currency, and an unknown kind changes nothing.
void pay(Player& player, int kind, bool isTen)
{
    const std::time_t now = Player::getCurrentTimeT();
    if (kind == GACHA_1) {
        player.gacha.freeTime1 = now;
        player.gacha.freeCount = std::max(player.gacha.freeCount - 1, 0);
    } else if (kind == GACHA_3) {
        player.gacha.freeTime3 = now;
    } else if (isSummonKind(kind)) {
        const int price =
            summonPrice(player.GetGachaInfoMgr()->GetGachaInfo(static_cast<std::uint8_t>(kind), true), isTen);
        player.pay(kSummonKinds[kind].currency, price);
        tellAnalytics(kind, isTen, price);
    }
}

}

void GachaLayer::processRunGacha(const PacketReader& reply)
{
    constexpr std::size_t most = 10;
    Player* me = player();
    // Any other result code leaves the player and the previous s_vectItems as they were.
    if (!me || !me->GetGachaInfoMgr() || reply.i32(0) != 1)
        return;
    // The hero flags read below fill bytes 5 to 14, one per row, right up to offset 15, so a
    // larger limit would need another layout.
    const auto rows = reply.records<ST_Point>(4, 15, most);
    const int kind = UI_GACHA::eCurRequstedGachaType;
    // A VIP summon has ucTenTry at 1 too, yet counts as one draw.
    const bool isTen = UI_GACHA::ucTenTry == 1 && kind != GACHA_VIP;
    // Decided before the rows are taken, because a new hero can change what missingHeroes returns.
    const bool isLesson = rows.size() == 1 && rows[0].type == POINT_HERO && missingHeroes(*me) > 0;

    s_vectItems.clear();
    for (std::size_t i = 0; i < rows.size(); ++i)
        s_vectItems.push_back(take(*me, rows[i], reply.u8(5 + i) == 1 || rows[i].type == POINT_HERO,
            isLesson && (kind == GACHA_3 || kind == GACHA_4)));

    const int draws = isTen ? 10 : 1;
    pay(*me, kind, isTen);
    // In the Korean region one thing is granted per draw, so 10 for a ten; a lesson brings none
    // unless its kind is GACHA_VIP.
    if (const int thing = thingSoldWithSummon(kind);
        thing > 0 && hub().getRegionString() == "ko" && (!isLesson || kind == GACHA_VIP))
        me->grantUpToCap(POINT_ITEM, draws, thing);
    me->dailyQuests().IncreaseDailyQuestClearCount(QUEST_SUMMON, draws, Player::getCurrentTimeT());
}
