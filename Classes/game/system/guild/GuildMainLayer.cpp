/*
 * Runs the home of the player's guild: its numbers, the way to its popups, and the server's
 * replies about it. updateDataOnTop offers a packet first to takeList, which gathers lists sent in
 * pieces, and then to takeReply, which acts on single results; reloadData redraws the main view
 * afterwards unless takeList has settled the matter. An AwaitedList decides whether entries are
 * still wanted, while several lists are also stored in the player's CGuildMgr under the guild's
 * number. Membership can end while the screen is open, so main buttons and wrapped popup handlers
 * check it first.
 */
#include "game/system/guild/GuildMainLayer.h"

#include "GameContext.h"
#include "data/Contents.h"
#include "data/GuildInfoMgr.h"
#include "engine/base/Random.h"
#include "game/system/chat/NotificationLayer.h"
#include "game/system/guild/GuildParts.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"

namespace {

constexpr const char* kShopKeeper = "e/npc_guild_shop.xml";
constexpr const char* kRewardPopup = "PopupRewardItem.xml";
constexpr int kGuildBanner = 21;

NotificationLayer* chatWindow()
{
    // Null when there is no chat layer or it is of another class; the callers test for it.
    return dynamic_cast<NotificationLayer*>(chatLayer());
}

}

// --- Coming and going

GuildMainLayer::GuildMainLayer() = default;

// However the screen is left: by its button, the back key or with the guild.
GuildMainLayer::~GuildMainLayer()
{
    stopGreeting();
    effects().RemoveXML(guild::kKeepers);
    effects().RemoveXML(kShopKeeper);
    // The chat outlives this screen. It is hidden again only if openChat found it hidden, so a
    // player who had it open keeps it.
    if (wasChatHidden_ && chatWindow())
        chatWindow()->displayChatNone();
}

void GuildMainLayer::initData(const char* param)
{
    const auto own = guild::own();
    if (!own)
        return;
    // The choice of an emblem starts from the one the guild has now.
    for (int part = 0; part < kEmblemParts; ++part)
        chosenEmblem_[part] = own->emblems[part];
    player()->forest.isOpen = false; // the camp asks anew who gathers in the forest
    // The null test must come first, as a string_view cannot be made from a null pointer. With
    // "go_raid" the raid map is asked for instead of the war status, and its RaidSpotsLoaded reply
    // opens the raid popup.
    if (param && std::string_view(param) == "go_raid")
        hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_INFO_LIST();
    else
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
}

void GuildMainLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "GuildMainUI.xml");
    // Both files are loaded before their loops start; the destructor removes them again.
    effects().LoadXML(kShopKeeper);
    effects().LoadXML(guild::kKeepers);
    const auto shopKeeper = effects().startLoop(kShopKeeper, "npc_guild_shop");
    const auto recruiter = effects().startLoop(guild::kKeepers, "npc_guild_camp");
    Node* shop = ui::find(panel(), {8000});
    Node* camp = ui::find(panel(), {8001});
    // The two keepers appear together or not at all.
    if (shopKeeper && recruiter && shop && camp) {
        shop->add(shopKeeper);
        camp->add(recruiter);
    }
    reloadData();
    if (ui::isFeatureOff("guild_raid"))
        for (const int button : {2007007, 2007016})
            ui::hide(panel(), {button});
    if (ui::isFeatureOff("guild_war"))
        ui::hide(panel(), {2007017});
    // The remainder is 0, 1 or 2, which picks one of three greetings. The handle is kept so that
    // stopGreeting can end it early.
    greeting_ = sounds().playEffect(text::format("s/voice/npc/npc.guild.enter.0%d.mp3", engine::random31() % 3));
    openChat();
}

void GuildMainLayer::openChat()
{
    NotificationLayer* overlay = chatWindow();
    if (!overlay)
        return;
    // Has to be read before displayChatLine1 changes the mode, since the destructor relies on it
    // to restore the chat.
    wasChatHidden_ = overlay->isChatModeNone();
    overlay->setChatType(NotificationLayer::TO_GUILD);
    if (wasChatHidden_)
        overlay->displayChatLine1(true);
    ShowMultiBannerPopup(kGuildBanner, 0, 0);
}

void GuildMainLayer::stopGreeting()
{
    // The handle becomes -1 in the same step, so a second call finds nothing to stop.
    if (greeting_ >= 0)
        sounds().stopEffect(std::exchange(greeting_, -1));
}

bool GuildMainLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    constexpr std::uint16_t dataLoad = 9;
    // For these two waits the game data is loaded anew: DataLoaded then asks for the guild, and
    // GuildLoaded for its lists. For any other reply false says that nothing was done here.
    if (awaitedReply != dataLoad && awaitedReply != reply::RaidSpotsLoaded)
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}

// --- Main view

AbsLayer::Node* GuildMainLayer::panel() const
{
    return ui::find(getView(), {10000, 10000});
}

void GuildMainLayer::reloadData()
{
    updateTopMenuData(nullptr);
    updateGuildMainDataUI();
    updateGuildMainRaidPopup();
}

void GuildMainLayer::updateGuildMainDataUI()
{
    const auto own = guild::own();
    if (!own)
        return;
    guild::showEmblem(ui::find(panel(), {50000}), own->emblems);
    if (Node* shade = ui::find(panel(), {20000}))
        shade->setOpacity(80);
    ui::setText(panel(), {9000}, own->name);
    ui::setText(panel(), {9001}, text::format("%d/%d", own->memberCount, kGuildMemberLimit));
    ui::setText(panel(), {9002}, ui::words("ui.guild.level", own->level));
    ui::show(panel(), {8010}, player()->guild.blessingsReceived > 0);
    ui::setText(panel(), {60000, 9000}, std::to_string(own->guildPoint));
    guild::showNotice(panel(), {9005}, guild::notice(*own), 22);
    // Settings, notice and emblem are offered to the master alone. This runs at each refresh, so
    // the buttons follow a change of position.
    for (const int button : {2007013, 2007014, 2007015})
        ui::show(panel(), {button}, player()->guild.position == GUILD_MASTER);
    ui::show(panel(), {8011}, guild::isAtWar());
    raidEvent_.clear();

    const CGuildInfoMgr* table = player()->GetGuildInfoMgr();
    // If the table has no entry for this level, bar and numbers stay as they were.
    if (const ST_GuildLevelInfo* level = table ? table->GetGuildLevelInfo(own->level) : nullptr) {
        // Experience is a running total, but the bar covers one level: with a level from 1000 to
        // 1500 and 1200 in all, it shows 200 of 500.
        const std::int64_t gained = own->exp - level->siStartExp;
        const std::int64_t needed = level->siEndExp - level->siStartExp;
        ui::setBar(panel(), {8005}, static_cast<double>(gained), static_cast<double>(needed));
        ui::setText(panel(), {9004}, text::format("%d/%d", gained, needed));
    }
}

bool GuildMainLayer::menuCallback(Node* sender)
{
    if (closeUnlessMember())
        return true;
    // Stands before the switch, so that a button of the reward popup closes it and refreshes the
    // view, whichever button it was.
    if (isTopPopup(kRewardPopup) && ui::menuPart(sender->tag()) == ui::kPopupRoot) {
        popPopup(true);
        reloadData();
        return true;
    }
    switch (sender->tag()) {
    case 2007002:
    case 2007003:
        showGuildCampPopup();
        return true;
    case 2007004:
    case 2007005:
        showGuildRecordPopup();
        return true;
    case 2007006:
    case 2007007:
        layouts().openScene(SCENE_STORE, true, false, "4");
        return true;
    case 2007008:
    case 2007009:
        showGuildChurchPopup();
        return true;
    case 2007010:
    case 2007011:
        showGuildMemberListPopup();
        return true;
    case 2007012:
        showGuildReinforcementPopup();
        return true;
    case 2007013:
        showGuildSettingPopup();
        return true;
    case 2007014:
        showGuildChangeNoticePopup();
        return true;
    case 2007015:
        showGuildMainSelectEmblemPopup();
        return true;
    case 2007016:
        hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_INFO_LIST(); // the map opens when it has come
        return true;
    case 2007017:
        if (check_OpenContents(CONTENTS_GUILD_WAR, 0, ui::find(getView(), {20000})))
            layouts().openScene(SCENE_GUILD_WAR_MENU, true, false);
        return true;
    default:
        return false;
    }
}

// --- What the popups share

bool GuildMainLayer::closeUnlessMember()
{
    // True tells the caller that the screen is closing and that it must do nothing more.
    if (player() && player()->isGuildMember())
        return false;
    layouts().CloseScene(true, 1);
    return true;
}

void GuildMainLayer::onButton(int tag, Button press)
{
    // Membership is checked at the press and not when the popup opens, as it may end in between.
    inPopup(tag, [this, press = std::move(press)](Node* sender) {
        if (!closeUnlessMember())
            press(sender);
    });
}

void GuildMainLayer::confirm(const char* name, const std::string& text, std::function<void()> yes)
{
    // Without the popup there is no button to bind, and yes is dropped unused.
    if (!pushMessage("PopupOkCancel.xml", name, text))
        return;
    onPopup(ui::kPopupOk, [this, yes = std::move(yes)] {
        if (!closeUnlessMember())
            yes();
    });
}

AbsLayer::Node* GuildMainLayer::rootOf(const char* popup) const
{
    return ui::find(getPopupByName(popup), {ui::kPopupRoot});
}

bool GuildMainLayer::refuseInWar()
{
    // Expects a popup in front, as the toast appears in its root. The result is true when the
    // action is refused, so the caller can stop there.
    if (guild::isAtWar())
        ui::toast(popupRoot(), {50000}, ui::words("ui.guild.war.menu.click.err"));
    return guild::isAtWar();
}

// --- Replies

void GuildMainLayer::updateDataOnTop(const Packet* packet)
{
    if (packet) {
        const PacketReader in = packet->payloadReader();
        // True means that no redraw is needed, which spares one for each piece of a list. Without
        // a packet only the refresh is left to do.
        if (takeList(in, packet->id))
            return;
        takeReply(in, packet->id);
    }
    reloadData();
}

void GuildMainLayer::askForLists()
{
    askForMembers();
    askForMercenaries();
    askForApplicants();
}

// The screen is refreshed by what comes with the end of a list; until then the guild's own numbers are in between.
bool GuildMainLayer::takeList(const PacketReader& in, std::uint16_t id)
{
    CGuildMgr& guilds = *player()->GetGuildMgr();
    const std::int64_t own = player()->guild.uniqueNumber;
    switch (id) {
    case reply::GuildMembersBegin:
        // The stored members are emptied only if the list is awaited; otherwise a late answer
        // would wipe those in use.
        if (members_.begin())
            guilds.Init_GuildMember(own);
        return true;
    case reply::GuildMembers:
        takeMembers(in);
        return true;
    case reply::GuildMembersEnd:
        if (!members_.finish())
            return true;
        updateGuildMemberListPopup();
        updateGuildChurchPopup();
        // Unlike the other ends this one passes on: takeReply has no case for it, and the main
        // view is then redrawn.
        return false;

    case reply::GuildMercenariesBegin:
        if (mercenaries_.begin())
            guilds.Init_GuildMercenaryData(own);
        return true;
    case reply::GuildMercenaries:
        takeMercenaries(in);
        return true;
    case reply::GuildMercenariesEnd:
        onMercenariesEnd();
        return true;

    case reply::GuildEmblemsBegin:
        if (emblems_.begin())
            guilds.Init_GuildEmblemUniqueNumberList(own);
        return true;
    case reply::GuildEmblems:
        // The awaited list decides whether the entries are wanted, and only then are they added to
        // the guild's store.
        if (const auto more = in.records<std::int32_t>(0, 1, 255); emblems_.add(more))
            for (const int emblem : more)
                guilds.Guild_EmblemUniqueNumber_Add(own, emblem);
        return true;
    case reply::GuildEmblemsEnd:
        if (emblems_.finish())
            updateGuildSelectEmblemPopup();
        return true;

    case reply::GuildApplicantsBegin:
        applicants_.begin();
        return true;
    case reply::GuildApplicants:
        takeApplicants(in);
        return true;
    case reply::GuildApplicantsEnd:
        if (applicants_.finish())
            updateGuildJoinRequestList();
        return true;

    case reply::GuildLogBegin:
        log_.begin();
        return true;
    case reply::GuildLog:
        // Each packet brings a single entry, so the braces make a list of one.
        log_.add({{in.u8(0), in.i32(1), in.text(5, ST_GuildLog::kTextSize)}});
        return true;
    case reply::GuildLogEnd:
        if (log_.finish())
            updateGuildRecordPopup();
        return true;
    default:
        return false;
    }
}

void GuildMainLayer::takeReply(const PacketReader& in, std::uint16_t id)
{
    // Where a reply has a result it comes first, with 1 for success, and its other fields begin at
    // offset 4. Cases without one, such as DataLoaded, ignore this value. A void() branch does
    // nothing, so a failure leads only to the refresh.
    const int result = in.i32(0);
    const bool isDone = result == 1;
    switch (id) {
    case reply::DataLoaded: // the guild comes apart from the player's data
        return hub().ZYRPlayer_PACKET_REQ_GUILD_DATA();
    case reply::GuildLoaded: // without its lists
        return isDone ? askForLists() : void();
    case reply::GuildLeft:
        return onLeft(result);
    case reply::GuildMemberExpelled:
        return isDone ? onExpelled(in.i64(4)) : void();
    case reply::GuildPositionChanged:
        return isDone ? onPositionChanged(in.i64(4), in.u8(12)) : void();

    case reply::ForestLoaded:
        return onForestKnown();
    case reply::GuildMercenaryLent:
        return isDone ? onLent(in.i32(4)) : void();
    case reply::GuildMercenaryRewarded:
        return isDone ? onTakenBack(in.i32(4), in.i32(8)) : void();
    case reply::ForestDeckChanged:
        return isDone ? onForestDeckChanged(in) : void();

    case reply::GuildMemberBlessed:
        return isDone ? onBlessed(in.u8(4)) : void();
    case reply::GuildBlessingsRewarded:
        return isDone ? onBlessingsRewarded(in.i32(4)) : void();
    case reply::GuildReinforced:
        // Any result but 0 counts here, not just 1.
        return result != 0 ? onBuilt() : void();
    case reply::RaidSpotsLoaded:
        return showGuildMainRaidPopup();

    case reply::GuildApplicantAccepted:
        // Only an acceptance changes the members, but the raw result goes to onApplicantAnswered
        // either way, so that it hears of failures too.
        if (isDone)
            askForMembers(); // the guild has grown
        return onApplicantAnswered(result);
    case reply::GuildApplicantRejected:
        return onApplicantAnswered(result);
    case reply::GuildJoinOptionSet:
        return isDone ? onSettingsSaved(in.u8(4), in.i16(5)) : void();
    case reply::GuildEmblemChanged:
        return isDone ? onEmblemChanged(in.at<EmblemIds>(4)) : void();
    case reply::GoldBought:
    case reply::PurchaseReported:
        return updateGuildSelectEmblemPopup_LeftBox();
    default:
        return; // the refresh shows all there is
    }
}
