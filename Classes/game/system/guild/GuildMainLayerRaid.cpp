// The map of the guild's raid bosses, under drifting clouds.
#include "GameContext.h"
#include "data/GuildRaidInfoMgr.h"
#include "game/system/guild/GuildMainLayer.h"
#include "manager/LayoutManager.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/Clouds.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

namespace {

// The popup is looked up by this name, not as the topmost one, so refreshes and the event bubble
// still find the map while the rule popup lies above it.
constexpr const char* kRaid = "GuildMainRaidPopup.xml";
// Spot buttons are numbered upwards from here: index 2 has button 22007005. The event button's id
// ends the range, which leaves room for indexes 0 to 7.
constexpr int kFirstSpot = 22007003;
constexpr int kEventButton = 22007011;
constexpr int kEventBubble = 90000;
constexpr std::uint8_t kRaidEvents = 11;
constexpr const char* kLock = "Kelda/image/mask/iconcontents_lock.png";

// Null means the table is absent or has no such index. The loops below take that null as their
// end, so the indexes have to run on from 0 without gaps.
const ST_GuildRaidSpotInfo* spotInfo(int index)
{
    const CGuildRaidInfoMgr* table = AbsLayer::player()->GetGuildRaidInfoMgr();
    return table ? table->GetGuildRaidSpotInfo(index) : nullptr;
}

// Accepts null, so the missing predecessor of the first spot can be passed straight in. A null
// result for a real spot is treated as a raid not woken yet.
const ST_GuildRaidStatus* statusOf(const ST_GuildRaidSpotInfo* spot)
{
    const Player& player = *AbsLayer::player();
    return spot ? player.GetGuildMgr()->Get_Guild_Raid_Status_BySpotID(player.guild.uniqueNumber, spot->spotID)
                : nullptr;
}

}

void GuildMainLayer::showGuildMainRaidPopup()
{
    // An open map is only refreshed; pushing it again would stack a second copy.
    if (rootOf(kRaid))
        return updateGuildMainRaidPopup();
    pushPopup(kRaid);
    ui::driftClouds(ui::find(popupRoot(), {40000}), ui::find(popupRoot(), {50000}));
    onButton(22007002, [this](Node*) {
        pushPopup("GuildMainRaidRulePopup.xml");
        ui::setText(popupRoot(), {9000}, ui::words("ui.guild.raid.rule"));
    });
    for (int index = 0; spotInfo(index) && kFirstSpot + index < kEventButton; ++index)
        onButton(kFirstSpot + index, [this, index](Node*) { pressRaidSpot(index); });
    if (auto* button = ui::find<CustomActionButton>(popupRoot(), {kEventButton}))
        button->setActionData(0, this, [this](int event, int, CustomActionButton*) { actionCallbackEventIcon(event); });
    updateGuildMainRaidPopup();
}

// Does nothing when the map is closed, so a caller need not check first.
void GuildMainLayer::updateGuildMainRaidPopup()
{
    Node* map = rootOf(kRaid);
    if (!map)
        return;
    // This loop has no upper bound on ids, unlike the one that binds the buttons; fillRaidSpot
    // skips a spot whose nodes the layout lacks.
    for (int index = 0; const ST_GuildRaidSpotInfo* spot = spotInfo(index); ++index)
        fillRaidSpot(ui::find(map, {10000}), index, *spot);

    // The text is kept in a member because the bubble shows it later, when the event button is
    // pressed.
    makeEventString(kRaidEvents, raidEvent_);
    setVisibleEventMark(ui::find(map, {kEventButton}), !raidEvent_.empty());
}

void GuildMainLayer::fillRaidSpot(Node* spots, int index, const ST_GuildRaidSpotInfo& spot) const
{
    Node* button = ui::find(spots, {kFirstSpot + index});
    Node* mark = ui::find(spots, {8000 + index});
    // Signs step by whole ten thousands: index 0 has 10000, index 1 has 20000. Marks step by one
    // from 8000.
    Node* sign = ui::find(spots, {(index + 1) * 10000});
    if (!button || !mark || !sign)
        return;
    const auto showMark = [&](const char* picture, float scale) {
        ui::setPicture(mark, {}, picture);
        mark->setScale(scale);
    };
    const auto showSign = [&](const std::string& text, engine::Color3 color) {
        sign->setVisible(true);
        ui::setText(sign, {9000}, text);
        ui::setColor(sign, {9000}, color);
    };
    // The nodes are reused on each refresh, so the look of the last state is cleared before the
    // new one is chosen. Branches below set only what differs from this.
    button->setColor(ui::kWhite);
    showMark("zeropoint.png", 1);
    sign->setVisible(false);

    // A boss can be woken once the one before it has been beaten.
    const ST_GuildRaidStatus* status = statusOf(&spot);
    const ST_GuildRaidSpotInfo* previous = index > 0 ? spotInfo(index - 1) : nullptr;
    const ST_GuildRaidStatus* previousStatus = statusOf(previous);
    // Spot 1 without a status is locked while spot 0 has no status or a clearCount of 0. A spot
    // that has a status of its own stays unlocked whatever its predecessor says, and spot 0 is
    // never locked here.
    const bool isLocked = !status && previous && (!previousStatus || previousStatus->clearCount == 0);
    ui::enable(button, {}, !isLocked);
    if (isLocked)
        return showMark(kLock, 0.8f);

    const int minLevel = spot.enterPlayerMinLevel;
    // The level is tested before the raid's state, so a player of level 20 at a spot for level 30
    // sees the level sign even while the guild is fighting there.
    if (player()->purse.level < minLevel) {
        showMark(kLock, 0.8f);
        showSign(ui::words("ui.guild.raid.view.minlevel", minLevel), {47, 231, 37});
    } else if (status && status->state != RAID_CLEARED && status->bossLife != 0) {
        showSign(ui::words("ui.guild.raid.view.play"), {223, 194, 76});
    } else if (status) {
        showMark("Kelda/ko/image/mask/icon_complete.png", 1.2f);
    } else {
        // Nobody has woken this boss. Plain members get the lock as they may not wake it, and so
        // does a spot with minimum level 0, which pressRaidSpot turns down as not ready.
        if (minLevel > 0)
            showSign(ui::words("ui.guild.raid.view.close"), {240, 240, 240});
        if (minLevel <= 0 || player()->guild.position == GUILD_MEMBER)
            showMark(kLock, 0.8f);
    }
}

void GuildMainLayer::pressRaidSpot(int index)
{
    const ST_GuildRaidSpotInfo* spot = spotInfo(index);
    if (!spot)
        return;
    // The first condition that fails gives the message: level, then position, then a spot that is
    // not ready. A plain member may enter a raid that has a status but not one still to be woken.
    std::string error;
    if (player()->purse.level < spot->enterPlayerMinLevel)
        error = ui::words("ui.guild.raid.condition.level", spot->enterPlayerMinLevel);
    else if (player()->guild.position == GUILD_MEMBER && !statusOf(spot))
        error = ui::words("ui.guild.raid.view.position");
    else if (spot->enterPlayerMinLevel == 0)
        error = ui::words("ui.guild.raid.not.ready");
    if (!error.empty())
        return ui::toast(popupRoot(), {100000}, error);
    // The table index is handed over as text, not the spotID; GuildRaidLayer::initData turns it
    // back into a number and looks the spot up again.
    layouts().openScene(SCENE_GUILD_RAID, true, false, std::to_string(index).c_str());
}

void GuildMainLayer::actionCallbackEventIcon(int action)
{
    Node* bubble = ui::find(rootOf(kRaid), {kEventBubble});
    if (action == CustomActionButton::Pressed)
        setEventInfoVisible(bubble, true, raidEvent_);
    else if (action == CustomActionButton::Released)
        setEventInfoVisible(bubble, false, {});
}
