// The church: members bless each other, and both gain.
#include "GameContext.h"
#include "data/GuildInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "game/system/guild/GuildMainLayer.h"
#include "game/system/guild/GuildParts.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"

namespace {

// Shows the guild's members in the church, sends blessings to them and pays out what blessings
// from others have earned. Opening the popup asks for the member list, and the table is filled
// once members_ is complete. A press on a member leads through the choice of blessing to bless(),
// which checks limits and price before it sends the request. The replies redraw the open popup and
// show the reward. The daily counts live in player()->guild, and stamina comes from the blessing
// table plus the house level.
constexpr const char* kChurch = "GuildMainChurchPopup.xml";
constexpr const char* kReward = "GuildBlessRulePopup.xml";
constexpr int kTable = 610000;
constexpr int kHouse = CGuildInfoMgr::REINFORCEMENT_BLESS_STAMINA;
// The highest blessing type. Types run from 0 to this one and serve as index for tables, panels
// and buttons alike.
constexpr int kGreatBlessing = 2;
// Chooses the VIP picture on the panel and nothing else; who may give the blessing is decided by
// the VIP table in bless().
constexpr int kGreatBlessingVip = 8;

void say(engine::Node* church, int firstLine, int lastLine)
{
    guild::speak(CNpcChatMgr::GUILD_CHURCH, firstLine, lastLine, ui::find(church, {9001}));
}

// The range is checked before the cast, since -1 would turn into 255 and 256 into 0. Null also
// when the table isn't loaded.
const ST_GuildBlessInfo* blessInfo(int type)
{
    const CGuildInfoMgr* table = AbsLayer::player()->GetGuildInfoMgr();
    return table && type >= 0 && type <= kGreatBlessing ? table->GetGuildBlessInfo(static_cast<std::uint8_t>(type))
                                                        : nullptr;
}

const ST_VIPInfo* vipInfo()
{
    const CVIPInfoMgr* table = AbsLayer::player()->GetVIPInfoMgr();
    return table ? table->GetVIPInfo(static_cast<std::uint8_t>(AbsLayer::player()->GetVIPLevel())) : nullptr;
}

// Each blessing pays 200 more than the one before: 1000, 1200, 1400, ...
int moneyForBlessings(int count)
{
    // The sum of that series in one step: 1 blessing gives 1000, 2 give 2200 and 3 give 100 * 3 *
    // 12 = 3600. No blessings give 0.
    return 100 * count * (count + 9);
}

}

void GuildMainLayer::showGuildChurchPopup()
{
    const auto own = guild::own();
    if (!own)
        return;
    pushPopup(kChurch);
    stopGreeting();
    say(popupRoot(), CNpcChatData::ENTER1, CNpcChatData::ENTER3);
    guild::showKeeper(ui::find(popupRoot(), {8000}), "npc_guild_church");
    ui::setText(popupRoot(), {50000, 9000}, guild::houseLevelName(guild::houseLevel(*own, kHouse)));
    // The button carries the member's number, set when the row was filled.
    onButton(22007002, [this](Node* sender) { showGuildBlessPopup(sender->userWord()); });
    onButton(22007003, [this](Node*) { showGuildBlessRulePopup(); });
    onButton(22007007, [this](Node*) { showGuildReinforcementInfoPopup(kHouse); });
    onButton(22007011, [this](Node*) { say(popupRoot(), CNpcChatData::NPC_TOUCH1, CNpcChatData::NPC_TOUCH2); });
    ui::showSpinner(popupRoot(), {8002}, true);
    // members_ is also used outside the church, so it is set to wait before the request. Nothing
    // is drawn here; the table appears when the list has arrived.
    members_.await();
    hub().ZYRPlayer_PACKET_REQ_GUILD_MEMBER_LIST(own->uniqueNumber);
}

void GuildMainLayer::updateGuildChurchPopup()
{
    Node* church = rootOf(kChurch);
    if (!church || !members_.isComplete())
        return;
    // The number left is held at 0, because the day's limit depends on the VIP level and may fall
    // below what was already given: 3 given of 2 shows 0 and not -1.
    const int most = blessingsPerDay();
    ui::show(church, {8003}, player()->guild.blessingsReceived > 0);
    ui::setText(
        church, {9000}, ui::words("ui.guild.bless.count", std::max(most - player()->guild.blessingsGiven, 0), most));
    ui::showSpinner(church, {8002}, false);
    auto sorted = members_.records;
    // Level counts first and position decides between equals, as long as positions stay below 10:
    // level 41 with position 0 gives 410 and stands before level 40 with position 3, which gives
    // 403.
    const auto rank = [](const Member& member) { return member.data.position + member.data.player.level * 10; };
    std::stable_sort(sorted.begin(), sorted.end(), [&](const Member& a, const Member& b) { return rank(a) > rank(b); });
    ui::refillTable(church, {kTable}, sorted.size(), [sorted](Node& row, int index) {
        const ST_GuildMember& member = sorted[static_cast<std::size_t>(index)].data;
        const int level = player()->purse.level;
        // The player's own row has no blessing button, so nobody can choose himself.
        const bool isOther = member.player.uniqueNumber != player()->profile.uniqueNumber;
        guild::showMember(&row, member.player, member.position);
        // One mark for members of a higher level, another for those of a lower one, and neither at
        // the same level. The same comparison decides in showGuildBlessPopup which blessings are
        // open.
        ui::show(&row, {8007}, level < member.player.level);
        ui::show(&row, {8008}, member.player.level < level);
        ui::show(&row, {8009}, isOther);
        ui::show(&row, {22007002}, isOther);
        ui::enable(&row, {22007002}, isOther);
        if (Node* button = ui::find(&row, {22007002}))
            button->setUserWord(member.player.uniqueNumber);
    });
}

int GuildMainLayer::blessingsPerDay() const
{
    const ST_VIPInfo* vip = vipInfo();
    // Everybody has one blessing a day; the VIP level adds to it. Without VIP data it stays at
    // one.
    return 1 + (vip ? vip->ucGuildBlessCount : 0);
}

// The blessing's own value plus what the house adds for this type. It is 0 without a guild,
// blessing data or house data. blessInfo returns null outside types 0 to 2, which also bounds the
// index into the house's values.
int GuildMainLayer::blessStamina(int type) const
{
    const auto own = guild::own();
    const ST_GuildBlessInfo* info = blessInfo(type);
    const ST_GuildReinforcementInfo* house = own ? guild::houseInfo(kHouse, guild::houseLevel(*own, kHouse)) : nullptr;
    if (!info || !house)
        return 0;
    return info->ssRewardStaminaValue + house->ucGrowValue[static_cast<std::size_t>(type)];
}

// --- Blessing somebody

void GuildMainLayer::showGuildBlessPopup(std::int64_t number)
{
    const Member* member = findMember(number);
    // All three entries must exist, because the prices below and later bless() read them without
    // another check.
    if (!member || !blessInfo(0) || !blessInfo(1) || !blessInfo(2))
        return;
    const int own = player()->purse.level;
    const int other = member->data.player.level;
    // The place in this array is the blessing type. For a player of level 20 the first is for
    // level 21 and up, the second for level 19 and down, the third for anybody; at equal level
    // just the third is open.
    const struct {
        std::string whom;
        std::string price;
        bool isAllowed;
    } kinds[] = {
        {ui::words("ui.guild.bless.condition.1", own + 1), ui::words("ui.free"), own < other},
        {ui::words("ui.guild.bless.condition.2", own - 1), std::to_string(blessInfo(1)->ssFeePointValue), other < own},
        {ui::words("ui.guild.bless.condition.3"), std::to_string(blessInfo(2)->ssFeePointValue), true},
    };

    pushPopup("GuildBlessPopup.xml");
    for (int type = 0; type <= kGreatBlessing; ++type) {
        // Type 0 has panel 10000, type 2 has panel 30000.
        Node* panel = ui::find(popupRoot(), {(type + 1) * 10000});
        const auto& kind = kinds[type];
        ui::setText(panel, {9000}, kind.whom);
        ui::setText(panel, {9001}, std::to_string(blessStamina(type)));
        ui::setText(panel, {9002}, kind.price);
        ui::enable(panel, {ui::kPopupOk + type}, kind.isAllowed);
        ui::show(panel, {8005}, !kind.isAllowed);
        // Membership is checked again at the press, since the player may have left the guild while
        // the popup was open. The number is captured because the member entry may be replaced when
        // the list is loaded anew.
        onPopup(ui::kPopupOk + type, [this, type, number] {
            if (!closeUnlessMember())
                bless(type, number);
        });
    }
    Node* great = ui::find(popupRoot(), {30000});
    ui::show(great, {8006});
    ui::show(great, {8007});
    ui::setMaskPicture(great, {8007}, text::format("Kelda/ko/image/mask/txt_attend_vip%d", kGreatBlessingVip));
}

// Expects a type that has table data, as the popup has made sure. The checks run from the day's
// limit over VIP right and price to room for stamina, and the first that fails ends it before
// anything is sent.
void GuildMainLayer::bless(int type, std::int64_t number)
{
    Node* toast = ui::find(rootOf(kChurch), {100000});
    if (player()->guild.blessingsGiven >= blessingsPerDay())
        return ui::toast(toast, {}, ui::words("ui.guild.bless.countover"));
    const ST_GuildBlessInfo& info = *blessInfo(type);
    const ST_VIPInfo* vip = vipInfo();
    // The VIP right hangs on the price being in crystals, not on the number of the type. Changing
    // the fee in the table therefore changes who may give the blessing.
    if (info.ucFeePointType == POINT_CRYSTAL && !(vip && vip->ucIsGuildCrystalBlessOpen)) {
        pushMessage("PopupOkCancel.xml", "Guild_Bless_VIPErr.xml", ui::words("ui.guild.bless3.needVIP"));
        return onPopup(ui::kPopupOk, [this] { makeChargeVIPPopup(); });
    }
    // A blessing with another kind of fee, such as a free one, skips the question of payment.
    const bool hasPrice = info.ucFeePointType == POINT_GAME_MONEY || info.ucFeePointType == POINT_CRYSTAL;
    if (hasPrice && !canPayOrOffer({info.ucFeePointType, info.ssFeePointValue, 0}))
        return;
    // The giver gains stamina too, so there has to be room for it before the request goes out.
    if (check_PointOver(POINT_STAMINA, blessStamina(type), 0, toast))
        hub().ZYRPlayer_PACKET_REQ_GUILD_CHURCH_BLESS(static_cast<std::uint8_t>(type), number);
}

// With the church closed neither the reward popup nor the analytics call follows. The stamina
// shown is worked out from the tables, not read from the reply.
void GuildMainLayer::onBlessed(int type)
{
    if (!rootOf(kChurch))
        return;
    say(rootOf(kChurch), CNpcChatData::GUILD_CHURCH_BLESS1, CNpcChatData::GUILD_CHURCH_BLESS3);
    updateGuildChurchPopup();
    const int stamina = blessStamina(type);
    ST_Point gain;
    if (stamina != 0)
        gain = {POINT_STAMINA, stamina, 0};
    showRewardPopup(ui::words("ui.guild.reward.bless").c_str(), gain, {});
    if (type == kGreatBlessing)
        GameAnalyticsBridge::shareds_psharedGameAnalytics().traceMoneyAcquisition_E_POINT_TYPE_CHURCH_BLESS(
            blessInfo(type)->ssFeePointValue, stamina);
}

// --- What others' blessings have brought

void GuildMainLayer::showGuildBlessRulePopup()
{
    pushPopup(kReward);
    onButton(ui::kPopupOk, [this](Node*) {
        // Counted at the press and not when the popup opens, so blessings that came in meanwhile
        // are included.
        const int money = moneyForBlessings(player()->guild.blessingsReceived);
        if (check_PointOver(POINT_GAME_MONEY, money, 0, ui::find(popupRoot(), {100000})))
            hub().ZYRPlayer_PACKET_REQ_GUILD_CHURCH_BLESSED_REWARD_RECEIVE();
    });
    updateGuildBlessRulePopup();
}

void GuildMainLayer::updateGuildBlessRulePopup()
{
    Node* root = rootOf(kReward);
    const int count = player()->guild.blessingsReceived;
    ui::setText(root, {9000}, ui::words("ui.guild.bless.rule"));
    ui::setText(root, {9001}, ui::words("ui.guild.blessed.today.count", count));
    ui::setText(root, {9002}, ui::words("ui.guild.blessed.reward"));
    ui::setText(root, {9003}, std::to_string(moneyForBlessings(count)));
    // After the reward has been taken the count is back to 0, and the button can't be pressed for
    // nothing.
    ui::enable(root, {ui::kPopupOk}, count != 0);
}

// Both popups depend on the number of blessings received: the sum and button here, the mark in the
// church behind. They are redrawn before the reward popup covers them, and the amount shown is the
// server's.
void GuildMainLayer::onBlessingsRewarded(int gameMoney)
{
    updateGuildBlessRulePopup();
    updateGuildChurchPopup();
    showRewardPopup(ui::words("ui.guild.reward.bless").c_str(), {POINT_GAME_MONEY, gameMoney, 0}, {});
}
