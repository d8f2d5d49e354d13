// The guild's houses: what each gives, and the master's orders to build them higher.
#include "GameContext.h"
#include "data/GuildInfoMgr.h"
#include "engine/text/RichText.h"
#include "game/system/guild/GuildMainLayer.h"
#include "game/system/guild/GuildParts.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"

namespace {

// Lists the guild's houses in a table, opens popups for a single house, and sends the order to
// build one up a level. showGuildReinforcementPopup binds the buttons and has
// updateGuildReinforcementPopup fill the rows through fillHouse; onBuilt runs that fill again. The
// detail popup shows what the next level needs, and its OK button leads to build, which reads the
// guild's data anew and checks the needs itself. A house is known by its type, which is also its
// row index, and the needs for leaving a level stand in the record of that level, not of the next
// one.
constexpr const char* kHouses = "GuildMainReinforcementPopup.xml";
constexpr int kTable = 620000;
constexpr engine::Color3 kRed{255, 0, 0};
constexpr engine::Color3 kPale{248, 255, 225};
constexpr engine::Color3 kGrey{150, 146, 145};
constexpr engine::Color3 kBonus{29, 228, 86};
constexpr engine::Color3 kGold{255, 168, 44};
constexpr engine::Color3 kMarked{73, 228, 48};

void say(engine::Node* houses, int firstLine, int lastLine)
{
    guild::speak(CNpcChatMgr::GUILD_REINFORCEMENT, firstLine, lastLine, ui::find(houses, {9001}));
}

bool isClosed(int type)
{
    // Only two types depend on a feature switch; a house of another type is never closed.
    return (type == CGuildInfoMgr::REINFORCEMENT_WAR_REWARD && ui::isFeatureOff("guild_war"))
        || (type == CGuildInfoMgr::REINFORCEMENT_ITEM_SALE && ui::isFeatureOff("guild_raid"));
}

// One value is a percentage, three are amounts; empty for none.
std::string gain(const ST_GuildReinforcementInfo& shown, const ST_GuildReinforcementInfo& shape)
{
    // The shape decides how many values are written and shown supplies the numbers. The detail
    // popup passes the present level as shown and the next as shape, so a present {0, 0, 0} beside
    // a next {5, 0, 0} reads "+0%" and not blank.
    const auto& kind = shape.ucGrowValue;
    const auto& value = shown.ucGrowValue;
    if (kind[0] == 0)
        return {};
    if (kind[1] == 0)
        return text::format("+%d%%", value[0]);
    // Three values are needed for the long form; a second value without a third gives empty text.
    return kind[2] != 0 ? text::format("+%d, +%d, +%d", value[0], value[1], value[2]) : "";
}

void showLine(engine::Node* panel, int tag, const std::string& text, engine::Color3 color)
{
    LayoutManager::makeRichTextUI(ui::find<engine::RichText>(panel, {tag}), text, nullptr, color, kMarked, 20);
}

void showHouse(engine::Node* panel, int type, const std::string& level, const ST_GuildReinforcementInfo& info)
{
    showLine(panel, 9000, level, kGold);
    // These two types are the only ones with lines under the level; for other types the panel gets
    // the level alone.
    if (type == CGuildInfoMgr::REINFORCEMENT_MERCENARY_INCOME)
        return showLine(
            panel, 9001, ui::words("ui.guild.reinforcementinfo.mercenary", info.ucGrowValue[0]), ui::kWhite);
    // Tag, text key and value move together: i = 1 writes ucGrowValue[1] with the key ending in
    // church.2 into tag 9002.
    if (type == CGuildInfoMgr::REINFORCEMENT_BLESS_STAMINA)
        for (int i = 0; i < 3; ++i)
            showLine(panel, 9001 + i,
                ui::words(text::format("ui.guild.reinforcementinfo.church.%d", i + 1),
                    info.ucGrowValue[static_cast<std::size_t>(i)]),
                ui::kWhite);
}

// What another house must have reached first; null: nothing.
const ST_GuildReinforcementInfo* neededHouse(const ST_GuildReinforcementInfo& info)
{
    // A needed level of 0 or less means no condition, whatever the type field holds. The level 0
    // record will do, because callers take only the house's name from it.
    return info.ssConditionReinforcementLevel > 0 ? guild::houseInfo(info.ucConditionReinforcementType, 0) : nullptr;
}

bool hasNeededHouse(const ST_GuildData& own, const ST_GuildReinforcementInfo& info)
{
    // A type outside the known range counts as met, and testing it first keeps houseLevel from
    // being asked about such a type.
    return info.ucConditionReinforcementType >= kGuildReinforcementTypes
        || guild::houseLevel(own, info.ucConditionReinforcementType) >= info.ssConditionReinforcementLevel;
}

}

void GuildMainLayer::showGuildReinforcementPopup()
{
    pushPopup(kHouses);
    stopGreeting();
    say(popupRoot(), CNpcChatData::ENTER1, CNpcChatData::ENTER3);
    guild::showKeeper(ui::find(popupRoot(), {8000}), "npc_guild_reinforcement");
    // The button stays usable for members below master, who get a toast telling them why nothing
    // opens. The row number of the button is passed on as the house type.
    onButton(22007002, [this](Node* sender) {
        if (player()->guild.position == GUILD_MASTER)
            showGuildReinforcementDetailPopup(ui::rowOf(sender));
        else
            ui::toast(popupRoot(), {100000}, ui::words("ui.guild.reinforcement.positionErr"));
    });
    onButton(22007003, [this](Node* sender) { showGuildReinforcementComingSoonPopup(ui::rowOf(sender)); });
    onButton(22007011, [this](Node*) { say(popupRoot(), CNpcChatData::NPC_TOUCH1, CNpcChatData::NPC_TOUCH2); });
    updateGuildReinforcementPopup();
}

void GuildMainLayer::updateGuildReinforcementPopup()
{
    const auto own = guild::own();
    // Looked up by name and not through popupRoot(), since another popup may lie on top when the
    // fill runs again.
    Node* houses = rootOf(kHouses);
    if (!own || !houses)
        return;
    ui::setText(houses, {9000}, std::to_string(own->guildPoint));
    ui::refillTable(
        houses, {kTable}, kGuildReinforcementTypes, [this](Node& row, int index) { fillHouse(row, index); });
}

void GuildMainLayer::fillHouse(Node& row, int type) const
{
    const auto own = guild::own();
    // The 0 is only a filler for a player without guild data: info is then null and the row is
    // left alone.
    const int level = own ? guild::houseLevel(*own, type) : 0;
    const ST_GuildReinforcementInfo* info = own ? guild::houseInfo(type, level) : nullptr;
    if (!info)
        return;
    const bool closed = isClosed(info->ucType);
    // Picture numbers start at 1, so type 0 uses guild_reinforcement_1.png.
    ui::setPicture(&row, {8000}, text::format("Kelda/image/face/guild_reinforcement_%d.png", type + 1));
    ui::setText(&row, {9000}, ui::localized(info->cstrEngName));
    // The build button and the coming-soon button hang on the same flag, so a row offers one or
    // the other.
    ui::enable(&row, {22007002}, !closed);
    ui::show(&row, {22007003}, closed);
    ui::show(&row, {8001}, !closed);
    ui::show(&row, {8009}, closed);
    const std::string about = ui::localized(info->cstrEngScriptName);
    // A closed house ends here: its level, price and bonus are not written, and its description is
    // grey.
    if (closed) {
        ui::setText(&row, {9003}, ui::words("ui.guild.reinforcement.impossible"));
        return ui::setRichText(&row, {9002}, {{about, kGrey}}, 18);
    }
    ui::setText(&row, {9001}, ui::words("ui.guild.level", level));
    ui::setText(&row, {9004}, std::to_string(info->siNeedGuildPoint));
    // Having exactly the price is enough: 500 points against a price of 500 is not red. The test
    // matches the one in build.
    ui::setColor(&row, {9004}, own->guildPoint < info->siNeedGuildPoint ? kRed : engine::Color3{248, 255, 255});
    std::vector<ui::ColoredText> parts{{about, kPale}};
    // Both arguments are the present level's record, so a level whose first value is 0 gets no
    // brackets at all.
    if (const std::string bonus = gain(*info, *info); !bonus.empty())
        parts.push_back({"  (" + bonus + ")", kBonus});
    ui::setRichText(&row, {9002}, parts, 18);
}

void GuildMainLayer::showGuildReinforcementComingSoonPopup(int type)
{
    const ST_GuildReinforcementInfo* info = guild::houseInfo(type, 0);
    if (!info)
        return;
    pushPopup("GuildReinforcementComingSoonPopup.xml");
    ui::setText(popupRoot(), {9000}, ui::localized(info->cstrEngScriptName));
}

void GuildMainLayer::showGuildReinforcementInfoPopup(int type)
{
    const auto own = guild::own();
    const int level = own ? guild::houseLevel(*own, type) : 0;
    const ST_GuildReinforcementInfo* now = own ? guild::houseInfo(type, level) : nullptr;
    // At the highest level there is no next record, so nothing opens. Both records are checked
    // before pushPopup, which keeps an empty popup from appearing.
    const ST_GuildReinforcementInfo* next = guild::houseInfo(type, level + 1);
    if (!now || !next)
        return;
    pushPopup("GuildReinforcementInfoPopup.xml");
    Node* root = popupRoot();
    ui::setText(root, {9000}, ui::localized(now->cstrEngName));
    ui::setText(root, {9001}, ui::localized(now->cstrEngScriptName));
    showHouse(ui::find(root, {20000}), type,
        ui::words("ui.guild.reinforcementinfo.curlevel", guild::houseLevelName(level)), *now);
    showHouse(ui::find(root, {30000}), type,
        ui::words("ui.guild.reinforcementinfo.afterlevel", ui::words("ui.guild.level", level + 1)), *next);
}

void GuildMainLayer::showGuildReinforcementDetailPopup(int type)
{
    const auto own = guild::own();
    const int level = own ? guild::houseLevel(*own, type) : 0;
    const ST_GuildReinforcementInfo* now = own ? guild::houseInfo(type, level) : nullptr;
    const ST_GuildReinforcementInfo* next = guild::houseInfo(type, level + 1);
    if (!now || !next)
        return;
    pushPopup("GuildReinforcementDetailPopup.xml");
    Node* root = popupRoot();
    Node* table = ui::find(root, {20000});
    // The captions take tags 9000 to 9003 in the order of the list, so reordering the list moves
    // them on screen. Tags 9004 to 9007 hold the matching values.
    int label = 9000;
    for (const char* caption : {"current", "after", "level", "plus"})
        ui::setText(table, {label++}, ui::words(std::string("ui.guild.reinforcement.") + caption));
    ui::setText(table, {9004}, std::to_string(level));
    ui::setText(table, {9005}, std::to_string(level + 1));
    ui::setText(table, {9006}, gain(*now, *next));
    ui::setText(table, {9007}, gain(*next, *next));
    ui::setText(root, {9000}, ui::localized(now->cstrEngName));
    ui::setText(root, {9001}, ui::localized(now->cstrEngScriptName));

    // The tag advances only when a condition is written, so the conditions stand without gaps: if
    // no guild level is needed, the needed house moves up from 9004 to 9003.
    int line = 9002;
    const auto condition = [&](bool isMet, const std::string& text) {
        ui::setText(root, {line}, text);
        // The increment belongs in this second call; in setText it would colour the line below.
        ui::setColor(root, {line++}, isMet ? ui::kGreen : kRed);
    };
    condition(own->guildPoint >= now->siNeedGuildPoint,
        ui::words("ui.guild.reinforcement.needguildpoint", now->siNeedGuildPoint));
    if (now->ssOpenGuildLevel >= 1)
        condition(own->level >= now->ssOpenGuildLevel,
            ui::words("ui.guild.reinforcement.needguildlevel", now->ssOpenGuildLevel));
    if (const auto* other = neededHouse(*now))
        condition(hasNeededHouse(*own, *now),
            ui::words("ui.guild.reinforcement.needreinforcementlevel", ui::localized(other->cstrEngName),
                now->ssConditionReinforcementLevel));
    // Only the type is captured. Points and levels may change while the popup is open, so build
    // looks them up again.
    onButton(ui::kPopupOk, [this, type](Node*) { build(type); });
}

void GuildMainLayer::build(int type)
{
    const auto own = guild::own();
    // The level is worked out afresh here, so the needs checked below are those of the level the
    // house has now.
    const ST_GuildReinforcementInfo* info = own ? guild::houseInfo(type, guild::houseLevel(*own, type)) : nullptr;
    if (!info || refuseInWar())
        return;
    const auto* other = neededHouse(*info);
    std::string error;
    // The first need that isn't met is the only one told, in the same order as the detail popup
    // lists them. The popup stays open after an error.
    if (own->guildPoint < info->siNeedGuildPoint)
        error = ui::words("ui.guild.reinforcement.conditionerror.guildpoint");
    else if (own->level < info->ssOpenGuildLevel)
        error = ui::words("ui.guild.reinforcement.conditionerror.guildlevel");
    else if (other && !hasNeededHouse(*own, *info))
        error =
            ui::words("ui.guild.reinforcement.conditionerror.reinforcementlevel", ui::localized(other->cstrEngName));
    if (!error.empty())
        return ui::toast(popupRoot(), {50000}, error);
    // The detail popup goes away before the request is sent, so its OK button can't send a second
    // one.
    popPopup(true);
    hub().ZYRPlayer_PACKET_REQ_GUILD_REINFORCEMENT(static_cast<std::uint8_t>(type));
}

void GuildMainLayer::onBuilt()
{
    // With the houses popup closed there is no keeper to speak and no table to refill.
    if (!rootOf(kHouses))
        return;
    say(rootOf(kHouses), CNpcChatData::GUILD_REINFORCEMENT1, CNpcChatData::GUILD_REINFORCEMENT3);
    updateGuildReinforcementPopup();
}
