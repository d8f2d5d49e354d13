// Declaring a war: whom to fight, the stamina that it takes, and helps that can be bought.
#include "GameContext.h"
#include "data/GuildWarInfoMgr.h"
#include "game/system/guild/GuildParts.h"
#include "game/system/guild/GuildWarMenuLayer.h"
#include "player/Player.h"

namespace {

constexpr const char* kBuffs = "GuildWarBuyBuffPopup.xml";

struct Stakes { // guild points
    int win = 0;
    int loss = 0;
};

// The win is 5 percent of the enemy's points, rounded down and cut to what still fits under the
// limit; the loss is 60 percent of the uncut value. An enemy with 2000 points gives 100 and 60,
// and with room for just 30 it gives 30 and still 60. The product is taken in 64 bits, so large
// point totals do not overflow.
Stakes stakesAgainst(const ST_GuildWar_GuildData_Basic& enemy)
{
    const auto own = guild::own();
    const int stake = static_cast<int>(std::int64_t{enemy.guildPoint} * 5 / 100);
    // Never below 0, even if the guild is over the limit. Without guild data the whole limit
    // counts as room.
    const int room = std::max(kGuildPointLimit - (own ? int{own->guildPoint} : 0), 0);
    return {std::min(stake, room), stake * 6 / 10};
}

std::string members(const ST_GuildWar_GuildData_Basic& guild)
{
    return text::format("%d/%d", int{guild.memberCount}, kGuildMemberLimit);
}

// The crystals of the day's next purchase; 0: there is none left.
int staminaFee(const ST_GuildData& own)
{
    const CGuildWarInfoMgr* table = AbsLayer::player()->GetGuildWarInfoMgr();
    // Starts at 0, so that a lookup which finds no price counts as nothing left to buy.
    std::int16_t fee = 0;
    if (!table || own.warStaminaPurchases >= table->GetGuildWar_StaminaChargeFeeSize())
        return 0;
    // Prices are numbered from 1: after two purchases the third price applies. With three prices
    // in the table, a guild that has bought three times gets 0 above.
    table->GetGuildWar_StaminaChargeFee(static_cast<std::uint8_t>(own.warStaminaPurchases + 1), fee);
    return fee;
}

}

void GuildWarMenuLayer::fillEnemy(Node& row, const ST_GuildWar_GuildData_Basic& enemy) const
{
    // The same calculation as in the detail popup, so the row and the popup show equal numbers as
    // long as the guild's points stay the same.
    const Stakes stakes = stakesAgainst(enemy);
    guild::showEmblem(ui::find(&row, {10000}), enemy.emblems);
    ui::setText(&row, {9000}, std::to_string(enemy.level));
    war::showLine(&row, {9001}, "ui.guildname", enemy.name);
    war::showLine(&row, {9002}, "ui.guild.membercount3", members(enemy));
    war::showLine(&row, {9003}, "ui.guild.war.expect.win.guildpoint", std::to_string(stakes.win));
    war::showLine(&row, {9004}, "ui.guild.war.expect.lose.guildpoint", std::to_string(stakes.loss));
}

void GuildWarMenuLayer::showGuildWarEnemyDetailPopup(int index)
{
    // The row comes from the pressed button, and the list may have become shorter since it was
    // drawn.
    if (index < 0 || index >= static_cast<int>(enemies_.size()))
        return;
    // A copy, which the handler below keeps as well: a new search empties enemies_ while the popup
    // can still be open.
    const ST_GuildWar_GuildData_Basic enemy = enemies_[static_cast<std::size_t>(index)];
    const Stakes stakes = stakesAgainst(enemy);
    pushPopup("GuildWarEnemyDetailPopup.xml");
    Node* content = ui::find(popupRoot(), {10000});
    guild::showEmblem(ui::find(content, {10000}), enemy.emblems);
    ui::setText(content, {9000}, std::to_string(enemy.level));
    war::showLine(content, {9001}, "ui.guildname", enemy.name);
    war::showLine(content, {9002}, "ui.guild.position.3", enemy.masterNickName);
    war::showLine(content, {9003}, "ui.guild.membercount3", members(enemy));
    war::showLine(content, {9004}, "ui.point.type.50", std::to_string(enemy.guildPoint));
    war::showLine(content, {9005}, "ui.guild.war.expect.win.guildpoint", std::to_string(stakes.win));
    war::showLine(content, {9006}, "ui.guild.war.expect.lose.guildpoint", std::to_string(stakes.loss));
    war::showLine(content, {9007}, "ui.guild.war.win.and.lose",
        ui::words("ui.guild.war.win.and.lose.value", int{enemy.warWins}, int{enemy.warLosses}));
    ui::setText(content, {9008}, ui::words("ui.guild.war.start.click"));
    onPopup(ui::kPopupOk, [this, enemy] { declareWar(enemy); });
}

// The guild's data is read again, since the popup may have been open for a while. Stamina is
// checked before the rank, so a plain member without stamina gets the offer to buy some.
void GuildWarMenuLayer::declareWar(const ST_GuildWar_GuildData_Basic& enemy)
{
    const auto own = guild::own();
    if (!own)
        return;
    if (own->warStamina == 0)
        return askForStamina();
    if (player()->guild.position == GUILD_MEMBER) {
        toast(ui::words("ui.guild.reinforcement.positionErr2"));
        return updateUI(Defence, true);
    }
    // A guild without points has nothing to fight for: the server would not even see the request.
    if (own->guildPoint <= 0 || enemy.guildPoint <= 0)
        return toast(ui::words("ui.guild.war.start.click.err.0"));
    // The enemy's points are those from the list and the own ones are current. The answer arrives
    // in onDeclared, which starts or refuses the war on this screen.
    hub().ZYRPlayer_PACKET_REQ_GUILDWAR_START_CLICK(enemy.uniqueNumber, own->guildPoint, enemy.guildPoint);
}

// --- Stamina

void GuildWarMenuLayer::pressStamina()
{
    const auto own = guild::own();
    if (!own)
        return;
    // Stamina can be bought when the guild has none at all, so the offer is not even made before
    // that.
    if (own->warStamina > 0)
        return toast(ui::words("ui.guild.war.buy.stamina.err.have"));
    askForStamina();
}

void GuildWarMenuLayer::askForStamina()
{
    const auto own = guild::own();
    const int fee = own ? staminaFee(*own) : 0;
    // A zero fee also covers a missing guild and a missing table. Past this line both are there,
    // which is why the text below can use them unchecked.
    if (fee == 0)
        return toast(ui::words("ui.guild.war.buy.stamina.err.today.end"));
    pushMessage("PopupOkCancel.xml", "GuildWar_Buy_Stamina.xml",
        ui::words("ui.guild.war.buy.stamina", fee, own->warStaminaPurchases,
            player()->GetGuildWarInfoMgr()->GetGuildWar_StaminaChargeFeeSize()));
    onPopup(ui::kPopupOk, [this] { buyStamina(); });
}

// Another member may have bought some while the question stood there.
void GuildWarMenuLayer::buyStamina()
{
    const auto own = guild::own();
    if (!own)
        return;
    if (own->warStamina > 0)
        return toast(ui::words("ui.guild.war.buy.stamina.err.have"));
    // Worked out again and not taken from the question: a purchase by another member moves the
    // guild on to the next price.
    const int fee = staminaFee(*own);
    if (fee == 0)
        return toast(ui::words("ui.guild.war.buy.stamina.err.today.end"));
    if (canPayOrOffer({POINT_CRYSTAL, fee, 0}))
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STAMINA_BUY(own->warStaminaPurchases);
}

// --- Buffs

void GuildWarMenuLayer::showGuildWarBuyBuffPopup()
{
    pushPopup(kBuffs);
    // The types run from 1, as slot 0 of boughtBuffs_ is unused. Type 1 gets button 22007002, type
    // 4 gets 22007005.
    for (int type = 1; type < static_cast<int>(boughtBuffs_.size()); ++type)
        inPopup(22007001 + type, [this, type](Node*) { pressBuff(type); });
    updateGuildWarBuyBuffPopup();
}

void GuildWarMenuLayer::updateGuildWarBuyBuffPopup()
{
    Node* root = ui::find(getPopupByName(kBuffs), {ui::kPopupRoot});
    const CGuildWarInfoMgr* table = player()->GetGuildWarInfoMgr();
    for (int type = 1; type <= 5; ++type) {
        // A type that the table does not know leaves its row as the layout made it.
        const auto* info = table ? table->GetGuildWarBuffInfo(static_cast<std::uint8_t>(type)) : nullptr;
        if (!info)
            continue;
        Node* row = ui::find(root, {type * 10000});
        ui::setText(row, {9002}, std::to_string(info->ssCrystalFee));
        // The loop goes one type further than boughtBuffs_, so the size is checked before the
        // array is read; type 5 counts as not bought.
        const bool isBought =
            type < static_cast<int>(boughtBuffs_.size()) && boughtBuffs_[static_cast<std::size_t>(type)];
        // Each row has two nodes to lock: for type 2 they are 22007003 and 22007012.
        for (const int button : {22007001 + type, 22007010 + type})
            ui::enable(row, {button}, !isBought);
        for (const int sign : {8003, 8004})
            ui::show(row, {sign}, isBought);
    }
}

void GuildWarMenuLayer::pressBuff(int type)
{
    const auto* info = player()->GetGuildWarInfoMgr()->GetGuildWarBuffInfo(static_cast<std::uint8_t>(type));
    // The price is checked before the question, so nobody confirms a purchase that he cannot pay
    // for. Nothing is paid yet; that waits for onBuffBought.
    if (!info || !canPayOrOffer({POINT_CRYSTAL, info->ssCrystalFee, 0}))
        return;
    pushMessage("PopupOkCancel.xml", "GuildWar_Buy_Buff.xml",
        ui::words("ui.guild.war.buy.buff", ui::localized(text::format("guildwar.buff.%d", type))));
    onPopup(ui::kPopupOk, [this, type] {
        // The war may end while the question is open. A buff is of use in a running war, so then
        // no request goes out and the castles are loaded instead.
        if (isAtWar_)
            hub().ZYRPlayer_PACKET_REQ_GUILDWAR_BUFF_BUY(static_cast<std::uint8_t>(type));
        else
            updateUI(Defence, true);
    });
}

// Called for a successful purchase only. The crystals are taken from the local account here, at
// the table's price, and the buff is marked so that its buttons lock without waiting for the next
// status.
void GuildWarMenuLayer::onBuffBought(int type)
{
    const auto* info = player()->GetGuildWarInfoMgr()->GetGuildWarBuffInfo(static_cast<std::uint8_t>(type));
    if (!info)
        return;
    player()->pay(POINT_CRYSTAL, info->ssCrystalFee);
    // The type comes from the packet, so it is checked before it is used as an index.
    if (type >= 1 && type < static_cast<int>(boughtBuffs_.size()))
        boughtBuffs_[static_cast<std::size_t>(type)] = true;
    updateGuildWarBuyBuffPopup();
    reloadData();
}
