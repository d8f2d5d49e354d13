// The list of members, and what can be done with one of them.
#include "GameContext.h"
#include "game/system/guild/GuildMainLayer.h"
#include "game/system/guild/GuildParts.h"
#include "manager/LayoutManager.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/Opponents.h"

namespace {

// Shows the guild's members in a table sorted by the chosen tab, opens a popup for one of them,
// and sends the orders to change a position, expel or leave. askForMembers requests the list,
// takeMembers puts the received records into members_, and updateGuildMemberListPopup draws a
// sorted copy of them. onPositionChanged and onExpelled change members_ directly and redraw
// without a new request. The master's rights are read from player()->guild.position, which has to
// change along with the records.
constexpr const char* kList = "GuildMainMemberListPopup.xml";
constexpr const char* kDetail = "GuildMainMemberListDetailPopup.xml";
constexpr int kTable = 560000;

enum Tab { BY_LAST_SEEN, BY_CONTRIBUTION, BY_POSITION };

}

void GuildMainLayer::showGuildMemberListPopup()
{
    pushPopup(kList);
    tab_ = BY_LAST_SEEN;
    // The three tab buttons have consecutive tags from ui::kPopupOk, in the order of Tab.
    for (int tab = 0; tab < 3; ++tab)
        onButton(ui::kPopupOk + tab, [this, tab](Node*) {
            tab_ = tab;
            updateGuildMemberListPopup();
        });
    // The button carries the member's unique number, put there by fillMember, so the click finds
    // the right member however the table is sorted.
    onButton(22007005, [this](Node* sender) { showGuildMemberListDetailPopup(sender->userWord()); });
    askForMembers();
    updateGuildMemberListPopup();
}

void GuildMainLayer::askForMembers()
{
    ui::showSpinner(rootOf(kList), {10000, 8000}, true);
    members_.await();
    hub().ZYRPlayer_PACKET_REQ_GUILD_MEMBER_LIST(player()->guild.uniqueNumber);
}

void GuildMainLayer::updateGuildMemberListPopup()
{
    Node* list = rootOf(kList);
    if (!list)
        return;
    // The tab is marked before the check below, so a press shows even while the list is still
    // coming in.
    ui::chooseTab(list, {}, ui::kPopupOk, 3, tab_);
    if (!members_.isComplete())
        return;
    // Sorting a copy leaves the records in the order they arrived, which also settles ties.
    auto sorted = members_.records;
    const std::int64_t now = Player::getCurrentTimeT();
    const auto rank = [&](const Member& member) -> std::int64_t {
        const std::int64_t position = member.data.position;
        const std::int64_t level = member.data.player.level;
        switch (tab_) {
        case BY_LAST_SEEN:
            // Online members come before those last seen in the past: position 2 and level 50 give
            // now + 250, while someone seen an hour ago has now - 3600.
            return member.isOnline ? now + position * 100 + level : std::int64_t{member.data.lastConnectionTime};
        case BY_CONTRIBUTION:
            // Contribution weighs most as long as position * 100 + level stays below 1000:
            // contribution 3, position 2 and level 50 give 3250.
            return position * 100 + std::int64_t{member.data.contributionIn7Days} * 1000 + level;
        default:
            return position;
        }
    };
    std::stable_sort(sorted.begin(), sorted.end(), [&](const Member& a, const Member& b) { return rank(a) > rank(b); });
    ui::showSpinner(list, {10000, 8000}, false);
    // The rows are filled from the lambda's own copy, so it needs neither this method's locals nor
    // an unchanged members_.
    ui::refillTable(list, {kTable}, sorted.size(),
        [this, sorted](Node& row, int index) { fillMember(row, sorted[static_cast<std::size_t>(index)]); });
}

void GuildMainLayer::fillMember(Node& row, const Member& member) const
{
    // Indexed by tab_, so the order must be that of Tab.
    constexpr const char* captions[] = {
        "txt_guild_lastlogin", "txt_guild_contribution_7days", "txt_guild_challenge_count2"};
    const std::time_t lastSeen = member.data.lastConnectionTime;
    guild::showMember(&row, member.data.player, member.data.position);
    ui::setMaskPicture(&row, {8004}, ui::presenceLight(member.isOnline, lastSeen));
    ui::setMaskPicture(&row, {8006}, text::format("Kelda/ko/image/mask/%s", captions[tab_]));
    std::string value;
    if (tab_ == BY_CONTRIBUTION)
        value = std::to_string(member.data.contributionIn7Days);
    else if (tab_ == BY_LAST_SEEN)
        value = ui::lastSeen(member.isOnline, lastSeen);
    // Written on the position tab too, where the value is empty, so that no figure from another
    // tab stays in the row.
    ui::setText(&row, {9003}, value);
    if (Node* button = ui::find(&row, {22007005}))
        button->setUserWord(member.data.player.uniqueNumber);
}

const GuildMainLayer::Member* GuildMainLayer::findMember(std::int64_t number) const
{
    // The pointer leads into members_.records and is good only until that list changes, which is
    // why the detail popup copies the member at once.
    for (const Member& member : members_.records)
        if (member.data.player.uniqueNumber == number)
            return &member;
    return nullptr;
}

// --- One member

void GuildMainLayer::showGuildMemberListDetailPopup(std::int64_t number)
{
    const Member* found = findMember(number);
    if (!found)
        return;
    const ST_GuildMember member = found->data;
    const bool isMaster = player()->guild.position == GUILD_MASTER;
    const bool isElder = member.position == GUILD_SUB_MASTER;
    // Tags have their meaning per popup: 22007005 leaves the guild here, but opens this popup in
    // the list.
    constexpr int promoteButton = 22007002, handOverButton = 22007003, expelButton = 22007004, leaveButton = 22007005,
                  demoteButton = 22007006;

    pushPopup(kDetail);
    Node* detail = popupRoot();
    guild::showMember(detail, member.player, member.position);
    // Demote and promote take turns: an elder shows the first, anyone else the second. Only the
    // master can press either, and promoting needs a plain member.
    ui::show(detail, {demoteButton}, isElder);
    ui::enable(detail, {demoteButton}, isElder && isMaster);
    ui::show(detail, {promoteButton}, !isElder);
    ui::enable(detail, {promoteButton}, isMaster && member.position == GUILD_MEMBER);
    // The master can't hand over to or expel a master, which rules out their own entry.
    ui::enable(detail, {handOverButton}, isMaster && member.position != GUILD_MASTER);
    ui::enable(detail, {expelButton}, isMaster && member.position != GUILD_MASTER);
    ui::enable(detail, {leaveButton}, number == player()->profile.uniqueNumber);

    const std::string name = member.player.nickName;
    onButton(promoteButton, [this, member](Node*) { promote(member); });
    onButton(handOverButton, [this, number, name](Node*) {
        confirm("Guild_Posittion_Master_Ok_Cancel.xml", ui::words("ui.guild.position.change.master", name),
            [number] { hub().ZYRPlayer_PACKET_REQ_GUILD_POSITION_CHANGE(number, GUILD_MASTER); });
    });
    onButton(expelButton, [this, member](Node*) { expel(member); });
    onButton(leaveButton, [this](Node*) { leave(); });
    onButton(demoteButton, [this, number, name](Node*) {
        confirm("Guild_Posittion_Downgrade_Ok_Cancel.xml", ui::words("ui.guild.position.change.normal", name),
            [number] { hub().ZYRPlayer_PACKET_REQ_GUILD_POSITION_CHANGE(number, GUILD_MEMBER); });
    });
}

void GuildMainLayer::promote(const ST_GuildMember& member)
{
    const std::int64_t number = member.player.uniqueNumber;
    if (player()->GetGuildMgr()->Can_Guild_Position_Change(*player(), number, GUILD_SUB_MASTER))
        return confirm("Guild_Posittion_Elder_Ok_Cancel.xml",
            ui::words("ui.guild.position.change.elder", std::string(member.player.nickName)),
            [number] { hub().ZYRPlayer_PACKET_REQ_GUILD_POSITION_CHANGE(number, GUILD_SUB_MASTER); });
    // The detail popup is closed first, so that popupRoot() is the one beneath it and the toast
    // outlives the closed popup.
    popPopup(true);
    ui::toast(popupRoot(), {100000}, ui::words("ui.guild.position.change.elder.err"));
}

void GuildMainLayer::expel(const ST_GuildMember& member)
{
    // The number is copied into the lambda, because member is a reference that may be gone by the
    // time the question is answered.
    if (!refuseInWar())
        confirm("Guild_KickOut_Ok_Cancel.xml", ui::words("ui.guild.kickout.des", std::string(member.player.nickName)),
            [number = std::int64_t{member.player.uniqueNumber}] { hub().ZYRPlayer_PACKET_REQ_GUILD_KICKOUT(number); });
}

void GuildMainLayer::leave()
{
    const auto own = guild::own();
    if (!own)
        return;
    // A master who is the only member may leave; with others in the guild, the position has to be
    // handed over first.
    if (player()->guild.position == GUILD_MASTER && own->memberCount > 1) {
        popPopup(true);
        return ui::toast(popupRoot(), {100000}, ui::words("ui.guild.leave.err"));
    }
    if (!refuseInWar())
        confirm("Guild_Withdrawl_Ok_Cancel.xml", ui::words("ui.guild.leave.des", std::string(own->name)),
            [] { hub().ZYRPlayer_PACKET_REQ_GUILD_WITHDRAWL(); });
}

// --- Replies

void GuildMainLayer::takeMembers(const PacketReader& in)
{
    std::vector<Member> more;
    for (const auto& record : in.records<ST_GuildMember>(0, guild::kMemberRecordsAt, guild::kMemberRecordsAt - 1)) {
        // The online flags are single bytes from offset 1, ahead of the records: the third record
        // reads byte 3, as more then holds two. This is also why kMemberRecordsAt - 1 is passed,
        // the number of flag bytes that fit there.
        more.push_back({record, in.u8(1 + more.size()) != 0});
    }
    if (!members_.add(more))
        return;
    // Only the records of this packet are registered, and those without a last connection time are
    // passed over.
    for (const Member& member : more)
        if (member.data.lastConnectionTime > 0)
            player()->GetGuildMgr()->Register_GuildMember(player()->guild.uniqueNumber, member.data, true, false);
}

void GuildMainLayer::onPositionChanged(std::int64_t number, int position)
{
    closePopupNamed(kDetail, true);
    for (Member& member : members_.records) {
        // When the master's position goes to someone else, two records change: the new master's
        // and the player's own, which falls to plain member. The first test comes first so that a
        // player who is the new master isn't lowered.
        if (member.data.player.uniqueNumber == number)
            member.data.position = static_cast<std::uint8_t>(position);
        else if (position == GUILD_MASTER && member.data.player.uniqueNumber == player()->profile.uniqueNumber)
            member.data.position = GUILD_MEMBER;
    }
    // The buttons of the detail popup look at this value and not at the list, so without it the
    // former master would keep the master's choices.
    if (position == GUILD_MASTER && number != player()->profile.uniqueNumber)
        player()->guild.position = GUILD_MEMBER;
    updateGuildMemberListPopup();
}

void GuildMainLayer::onExpelled(std::int64_t number)
{
    closePopupNamed(kDetail, true);
    std::erase_if(members_.records, [&](const Member& member) { return member.data.player.uniqueNumber == number; });
    updateGuildMemberListPopup();
}

void GuildMainLayer::onLeft(int result)
{
    enum { LEFT = 1, STILL_MASTER = 2 };
    if (result == LEFT)
        return layouts().CloseScene(true, 1);
    // Results other than these two change nothing on screen.
    if (result != STILL_MASTER)
        return;
    closePopupNamed(kDetail);
    if (!rootOf(kList))
        return;
    ui::toast(rootOf(kList), {100000}, ui::words("ui.guild.leave.err"));
    // The server still sees the player as master of a guild with others in it, so the list is
    // requested again.
    askForMembers();
}
