// The master's desk: who may join, who has asked to, and the notice.
#include "GameContext.h"
#include "data/Contents.h"
#include "data/PlayerInfoMgr.h"
#include "game/system/guild/GuildMainLayer.h"
#include "game/system/guild/GuildParts.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"

namespace {

constexpr const char* kSettings = "GuildMainSettingPopup.xml";
constexpr const char* kNotice = "GuildChangeNoticePopup.xml";
constexpr int kApplicantsPage = 10000;
constexpr int kOptionsPage = 20000;
constexpr int kTable = 570000;
constexpr int kOptions = 3;

// The level at which guilds open to players is the floor for the join level; without the table the
// floor is 1.
int lowestLevel()
{
    const PlayerInfoMgr* levels = AbsLayer::player()->GetPlayerInfoMgr();
    return levels ? int{levels->Get_OpenLevel_ByContentsType(CONTENTS_GUILD)} : 1;
}

}

void GuildMainLayer::showGuildSettingPopup()
{
    const auto own = guild::own();
    if (!own)
        return;
    pushPopup(kSettings);
    // The option becomes part of a text key and is stepped through modulo kOptions, so a stored
    // value above 2 is brought down to 2.
    joinOption_ = std::min<int>(own->joinOption, kOptions - 1);
    joinLevel_ = own->joinLevel;
    // Wraps an edit so that the page is redrawn after it. The edits touch only joinOption_ and
    // joinLevel_; the server hears of them when saveSettings runs.
    const auto change = [this](int button, auto edit) {
        onButton(button, [this, edit](Node*) {
            edit();
            updateGuildSettingPopup();
        });
    };
    // Tab 0 lists the applicants and asks for them anew each time it is chosen; tab 1 holds the
    // join options.
    for (int tab = 0; tab < 2; ++tab)
        onButton(ui::kPopupOk + tab, [this, tab](Node*) {
            tab_ = tab;
            updateGuildSettingPopup();
            if (tab == 0)
                askForApplicants();
        });
    // The comparison counts as 1 or 0, so the level stops at its bound: with a floor of 10, 11
    // becomes 10 and 10 stays. The next line stops at the player's own level in the same way.
    change(22007004, [this] { joinLevel_ -= joinLevel_ > lowestLevel(); });
    change(22007005, [this] { joinLevel_ += joinLevel_ < player()->purse.level; });
    // Adding kOptions - 1 steps back without going negative: 0 becomes 2, and 2 becomes 1.
    change(22007006, [this] { joinOption_ = (joinOption_ + kOptions - 1) % kOptions; });
    change(22007007, [this] { joinOption_ = (joinOption_ + 1) % kOptions; });
    // The button in an applicant's row carries that player's unique number, put there by
    // updateGuildJoinRequestList.
    onButton(22007008, [](Node* sender) { hub().ZYRPlayer_PACKET_REQ_GUILD_JOIN_REJECT(sender->userWord()); });
    onButton(22007009, [this](Node* sender) { accept(sender->userWord()); });
    onButton(22007010, [this](Node*) { saveSettings(); });
    // An earlier visit may have left the other tab chosen, so this is set before the first
    // drawing.
    tab_ = 0;
    updateGuildSettingPopup();
    askForApplicants();
}

void GuildMainLayer::updateGuildSettingPopup()
{
    Node* settings = rootOf(kSettings);
    ui::chooseTab(settings, {}, ui::kPopupOk, 2, tab_);
    ui::showOnly(settings, {}, tab_ == 0 ? kApplicantsPage : kOptionsPage, {kApplicantsPage, kOptionsPage});
    ui::setText(settings, {kOptionsPage, 9000}, std::to_string(joinLevel_));
    ui::setText(settings, {kOptionsPage, 9001}, ui::words(text::format("ui.guild.jointype.%d", joinOption_)));
}

void GuildMainLayer::saveSettings()
{
    const auto own = guild::own();
    if (!own)
        return;
    // Unchanged settings get the same message as saved ones, without a request.
    if (own->joinLevel == joinLevel_ && own->joinOption == joinOption_)
        return ui::toast(popupRoot(), {50000}, ui::words("ui.guild.setting.save"));
    hub().ZYRPlayer_PACKET_REQ_GUILD_JOIN_OPTION_SETTING(
        static_cast<std::uint8_t>(joinOption_), static_cast<std::int16_t>(joinLevel_));
}

// The fields take over the values given here, so the page shows these even if the player has gone
// on stepping since the request.
void GuildMainLayer::onSettingsSaved(int option, int level)
{
    joinOption_ = option;
    joinLevel_ = level;
    updateGuildSettingPopup();
    ui::toast(rootOf(kSettings), {50000}, ui::words("ui.guild.setting.save"));
}

// --- Who wants to join

void GuildMainLayer::askForApplicants()
{
    Node* settings = rootOf(kSettings);
    if (!settings)
        return;
    // The spinner turns until updateGuildJoinRequestList hides it.
    ui::showSpinner(settings, {kApplicantsPage, 8000}, true);
    applicants_.await();
    hub().ZYRPlayer_PACKET_REQ_GUILD_JOIN_REQUEST_LIST();
}

// Appends one packet's applicants to the list, keeping just the player part of each record.
// Nothing is drawn here.
void GuildMainLayer::takeApplicants(const PacketReader& in)
{
    std::vector<ST_PlayerBasic> more;
    for (const ST_GuildApplicant& record : in.records<ST_GuildApplicant>(0, 1, 255))
        more.push_back(record.player);
    applicants_.add(more);
}

void GuildMainLayer::updateGuildJoinRequestList()
{
    const auto own = guild::own();
    Node* page = ui::find(rootOf(kSettings), {kApplicantsPage});
    if (!own || !page)
        return;
    ui::showSpinner(page, {8000}, false);
    // The row filler owns a copy of the records, so a new request that changes applicants_ cannot
    // pull the list away from under it.
    ui::refillTable(page, {kTable}, applicants_.records.size(), [list = applicants_.records](Node& row, int index) {
        const ST_PlayerBasic& applicant = list[static_cast<std::size_t>(index)];
        ui::showPlayer(&row, applicant);
        // Both answer buttons need the number, since their shared handlers know the applicant only
        // through the sender.
        for (const int button : {22007008, 22007009})
            if (Node* found = ui::find(&row, {button}))
                found->setUserWord(applicant.uniqueNumber);
    });
    ui::setText(page, {9000}, ui::words("ui.guild.membercount2", own->memberCount, kGuildMemberLimit));
    ui::setColor(page, {9000}, own->memberCount < kGuildMemberLimit ? ui::kWhite : engine::Color3{255, 0, 0});
}

void GuildMainLayer::accept(std::int64_t applicant)
{
    const auto own = guild::own();
    if (!own)
        return;
    if (own->memberCount > kGuildMemberLimit)
        ui::toast(popupRoot(), {50000}, ui::words("ui.guild.join.allow.err", kGuildMemberLimit));
    else
        hub().ZYRPlayer_PACKET_REQ_GUILD_JOIN_ALLOW(applicant);
}

void GuildMainLayer::onApplicantAnswered(int result)
{
    constexpr int guildIsFull = 50;
    if (!rootOf(kSettings))
        return;
    if (result == guildIsFull)
        ui::toast(rootOf(kSettings), {50000}, ui::words("ui.guild.joinallow.err"));
    // While a list is still on its way no second one is requested, so several quick answers do not
    // start overlapping lists.
    if (applicants_.isComplete())
        askForApplicants();
}

// --- Notice

void GuildMainLayer::showGuildChangeNoticePopup()
{
    const auto own = guild::own();
    if (!own)
        return;
    pushPopup(kNotice);
    // notice_ holds the last accepted text. It starts as the guild's present notice, which is what
    // a first rejected input falls back to.
    notice_ = own->notice;
    ui::setText(popupRoot(), {9000}, ui::words("ui.guild.notice.input"));
    if (auto* box = ui::find<engine::EditBox>(popupRoot(), {6000})) {
        box->setDelegate(this);
        box->setText(notice_);
    }
    onButton(ui::kPopupOk, [this](Node*) { saveNotice(); });
}

// Some leave the box by touching a button, without a return.
void GuildMainLayer::editBoxEditingDidEnd(engine::EditBox* box)
{
    // Text the label's font cannot show is refused and the box goes back to the last accepted
    // text, so saveNotice never sends the refused input.
    if (LayoutManager::checkEnableFontChar(ui::find<engine::Label>(box, {9000}), box->text())) {
        notice_ = box->text();
    } else {
        box->setText(notice_);
        ui::toast(rootOf(kNotice), {10000}, ui::words("ui.profile.MessageText.NickName.Error.BadWord"));
    }
    ui::setRichText(rootOf(kNotice), {9001}, {{notice_, ui::kGreen}}, 22);
}

void GuildMainLayer::saveNotice()
{
    // An empty notice is allowed; guild::notice then shows the default text in its place.
    if (!guild::isUsableText(notice_, true))
        return ui::toast(popupRoot(), {10000}, ui::words("ui.profile.MessageText.NickName.Error.BadWord"));
    // Tested before notice_ is emptied below, so the text survives when there is no guild to save
    // it for.
    if (!guild::own())
        return;
    // The exchanged string is a temporary that lives until the call has returned, so the pointer
    // is valid for the whole request, while notice_ is already empty.
    hub().ZYRPlayer_PACKET_REQ_GUILD_NOTICE_SET(std::exchange(notice_, {}).c_str());
    popPopup(true);
}
