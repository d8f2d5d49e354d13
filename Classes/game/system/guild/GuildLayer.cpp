/*
 * Offers guilds to a player who has none: a list to join from, a search by name, and the founding
 * of a new one. Asking for a list marks it as awaited, shows a spinner and sends the request; the
 * answers come in through updateDataOnTop, which gathers the records and fills the table only when
 * the end arrives. A button in a row opens the details above the list, where the members are
 * fetched and the join is sent. Search and founding share name_, so each empties it on opening.
 * Joining or founding with success ends in goHome, which closes this screen.
 */
#include "game/system/guild/GuildLayer.h"

#include "GameContext.h"
#include "game/system/guild/GuildParts.h"
#include "manager/FxWordFilter.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/Player.h"

namespace {

// Checked before the request is sent, and reported to the analytics once the server has confirmed
// the new guild.
constexpr int kFoundingCrystals = 500;
// In seconds, so two hours, counted from the time the player left the former guild.
constexpr std::time_t kRejoinWait = 7200;
constexpr const char* kJoinPopup = "GuildJoinPopup.xml";
constexpr const char* kFindPopup = "GuildFindPopup.xml";
constexpr const char* kDetailPopup = "GuildJoinDetailPopup.xml";
constexpr const char* kCreatePopup = "GuildCreatePopup.xml";
constexpr int kJoinTable = 550000;
constexpr int kMemberTable = 560000;
constexpr int kFoundTable = 570000;
// Rows and details both carry this pair of buttons and show one of the two. The tag of the one
// touched tells choose() whether to join or to request.
constexpr int kJoinButton = 22007002;
constexpr int kRequestButton = 22007003;
constexpr int kJoinSpinner = 8000;
constexpr int kSpinner = 8004;

enum JoinResult { JOINED = 1, FULL = 5 }; // between them: the guild has changed its rules

// preset_ is an index into this table. openEmblems also derives node and button tags from it, so
// another entry needs its own box, mark and button in the layout.
constexpr EmblemIds kPresets[] = {
    {20001, 21003, 22004},
    {20002, 21001, 22003},
    {20003, 21002, 22001},
    {20001, 21002, 22003},
    {20003, 21003, 22002},
};

// Length is not tested here: create() does that itself, and search() only passes over an empty
// name.
bool isUsableName(const std::string& name)
{
    return !CFxWordFilter::instanceBadWordNickName().check(name) && guild::isUsableText(name, false);
}

std::string badWord()
{
    return ui::words("ui.profile.MessageText.NickName.Error.BadWord");
}

void fillGuild(ui::Node& row, const ST_GuildData& guild)
{
    // Only this option swaps the buttons. A closed guild therefore shows the join button too, and
    // canJoin turns the player away after the press.
    const bool byRequest = guild.joinOption == GUILD_JOIN_BY_REQUEST;
    guild::showEmblem(ui::find(&row, {30000}), guild.emblems);
    ui::setText(&row, {9000}, guild.name);
    ui::setText(&row, {9001}, ui::words("ui.guild.membercount", guild.memberCount));
    guild::showNotice(&row, {9002}, guild::notice(guild), 20);
    ui::setText(&row, {9003}, std::to_string(guild.joinLevel));
    ui::setText(&row, {9004}, std::to_string(guild.level));
    ui::show(&row, {kJoinButton}, !byRequest);
    ui::show(&row, {kRequestButton}, byRequest);
}

}

void GuildLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "GuildUI.xml");
    // Zero means that no former guild is on record; canJoin reads the same number to decide
    // whether the waiting time applies.
    const bool isNewToGuilds = player() && player()->guild.previousUniqueNumber == 0;
    ui::show(view, {10000, 10000, 9000}, isNewToGuilds);
}

bool GuildLayer::menuCallback(Node* sender)
{
    switch (sender->tag()) {
    case 2007002:
    case 2007003:
        openJoinList();
        return true;
    case 2007004:
    case 2007005:
        openCreation();
        return true;
    case 2007006:
    case 2007007:
        openSearch();
        return true;
    default:
        return false;
    }
}

// --- Replies

void GuildLayer::updateDataOnTop(const Packet* packet)
{
    // Without a packet the reader is empty and the id is 0, so the switch needs no null check of
    // its own.
    const PacketReader in = packet ? packet->payloadReader() : PacketReader();
    switch (packet ? packet->id : 0) {
    case reply::GuildLoaded:
        return goHome();
    case reply::ChatMessage:
        // The number at offset 5 says who has joined. The message may be about somebody else, so
        // it is compared with the player's own.
        if (constexpr int memberJoined = 4; in.u8(0) == memberJoined && in.i64(5) == player()->profile.uniqueNumber)
            hub().ZYRPlayer_PACKET_REQ_GUILD_DATA(); // a request was accepted
        return;
    case reply::GuildCreated:
        return onCreated(in.i32(0));
    case reply::GuildJoined:
        return onJoined(in.i32(0), false);
    case reply::GuildJoinRequested:
        return onJoined(in.i32(0), true);

    case reply::GuildsToJoinBegin:
        joinable_.begin();
        return;
    case reply::GuildsToJoin:
        joinable_.add(in.records<ST_GuildData>(0, 1, 255));
        return;
    case reply::GuildsToJoinEnd:
        // finish() is true once per await(), so a repeated or late end does not fill the table
        // again.
        if (joinable_.finish())
            showGuilds(joinable_, kJoinTable, kJoinSpinner);
        return;

    case reply::GuildsFoundBegin:
        found_.begin();
        return;
    case reply::GuildsFound:
        found_.add(in.records<ST_GuildData>(0, 1, 255));
        return;
    case reply::GuildsFoundEnd:
        if (!found_.finish())
            return;
        // Runs for an empty result too: the spinner has to go and the rows of the former search
        // with it, before the toast tells that nothing was found.
        showGuilds(found_, kFoundTable, kSpinner);
        if (found_.records.empty())
            toast(ui::words("ui.guild.search.err"));
        return;

    case reply::GuildMembersBegin:
        members_.begin();
        return;
    case reply::GuildMembers:
        members_.add(in.records<ST_GuildMember>(0, guild::kMemberRecordsAt, kGuildMemberLimit));
        return;
    case reply::GuildMembersEnd:
        if (members_.finish())
            showMembers();
        return;
    default:
        updateTopMenuData(nullptr);
    }
}

void GuildLayer::goHome()
{
    // Nothing of this layer is used after this call, and the callers return straight after goHome.
    // Keep it so, as the screen is being closed.
    layouts().CloseScene(false, 1);
    if (player() && player()->isGuildMember())
        layouts().openScene(SCENE_GUILD_MAIN, true, false);
}

void GuildLayer::askToGoHome()
{
    // Does not leave by itself: either button asks for the guild's data, and the GuildLoaded reply
    // then calls goHome.
    pushMessage("PopupOkCancel.xml", "Guild_Move_MyGuild_Ok_Cancel.xml", ui::words("ui.guild.join.or.create.err"));
    for (const int button : {ui::kPopupClose, ui::kPopupOk}) // there is nothing to do here for members
        onPopup(button, [] { hub().ZYRPlayer_PACKET_REQ_GUILD_DATA(); });
}

// One of the two lists is open, perhaps below the details of a guild.
const char* GuildLayer::openList() const
{
    // Returns one of the constants itself, which is why askForGuilds may compare pointers with ==.
    return getPopupByName(kJoinPopup) ? kJoinPopup : getPopupByName(kFindPopup) ? kFindPopup : nullptr;
}

AbsLayer::Node* GuildLayer::listRoot() const
{
    // The details may lie on top, so popupRoot() could be the wrong popup here. Null when neither
    // list is open.
    return openList() ? ui::find(getPopupByName(openList()), {ui::kPopupRoot}) : nullptr;
}

void GuildLayer::toast(const std::string& text)
{
    ui::toast(listRoot(), {40000}, text);
}

// --- Guilds to choose from

void GuildLayer::openJoinList()
{
    // Has to be open before askForGuilds, which chooses its request by the list popup it finds.
    pushPopup(kJoinPopup);
    inPopup(kJoinButton, [this](Node* sender) { choose(joinable_, sender); });
    inPopup(kRequestButton, [this](Node* sender) { choose(joinable_, sender); });
    askForGuilds();
}

void GuildLayer::openSearch()
{
    pushPopup(kFindPopup);
    // A name typed for a new guild must not be searched for here. Nothing is requested until the
    // player presses search.
    name_.clear();
    if (auto* box = ui::find<engine::EditBox>(popupRoot(), {6000}))
        box->setDelegate(this);
    inPopup(kJoinButton, [this](Node* sender) { choose(found_, sender); });
    inPopup(kRequestButton, [this](Node* sender) { choose(found_, sender); });
    inPopup(22007004, [this](Node*) { search(); });
}

void GuildLayer::search()
{
    if (name_.empty())
        return;
    if (!isUsableName(name_))
        return toast(badWord());
    askForGuilds();
}

void GuildLayer::askForGuilds()
{
    if (openList() == kJoinPopup) {
        ui::showSpinner(listRoot(), {kJoinSpinner}, true);
        // Comes before the request, because the list drops whatever arrives while it is not
        // awaited.
        joinable_.await();
        hub().ZYRPlayer_PACKET_REQ_GUILD_LIST_FOR_JOIN();
    } else if (openList() == kFindPopup) {
        ui::showSpinner(listRoot(), {kSpinner}, true);
        found_.await();
        hub().ZYRPlayer_PACKET_REQ_GUILD_SEARCH(name_.c_str());
    }
}

void GuildLayer::showGuilds(const AwaitedList<ST_GuildData>& guilds, int tableTag, int spinner)
{
    Node* root = listRoot();
    ui::showSpinner(root, {spinner}, false);
    // The rows read from a copy of their own: the next answer clears the records while the table
    // may still ask for cells.
    ui::fillTable(root, {tableTag}, guilds.records.size(),
        [list = guilds.records](Node& row, int index) { fillGuild(row, list[static_cast<std::size_t>(index)]); });
}

void GuildLayer::choose(const AwaitedList<ST_GuildData>& among, Node* sender)
{
    // The records may have changed since the table was filled, so the row is checked against their
    // present number. A negative row would become a huge value in the cast and fail the same test.
    const auto row = static_cast<std::size_t>(ui::rowOf(sender));
    if (row < among.records.size())
        openDetail(among.records[row], sender->tag() == kRequestButton);
}

void GuildLayer::openDetail(const ST_GuildData& guild, bool byRequest)
{
    pushPopup(kDetailPopup);
    Node* root = popupRoot();
    ui::show(root, {kJoinButton}, !byRequest);
    ui::show(root, {kRequestButton}, byRequest);
    guild::showEmblem(ui::find(root, {40000}), guild.emblems);
    ui::setText(root, {9000}, guild.name);
    ui::setText(root, {9001}, ui::words("ui.guild.membercount", guild.memberCount));
    ui::setText(root, {9004}, std::to_string(guild.level));
    // The guild is captured by value, since the reference points into a list that a refresh
    // empties while this popup is open.
    onPopup(byRequest ? kRequestButton : kJoinButton, [this, guild, byRequest] {
        if (!canJoin(guild))
            return;
        if (byRequest)
            hub().ZYRPlayer_PACKET_REQ_GUILD_JOIN_REQUEST(guild.uniqueNumber);
        else
            hub().ZYRPlayer_PACKET_REQ_GUILD_JOIN(guild.uniqueNumber);
    });

    ui::showSpinner(root, {kSpinner}, true);
    // The members of the guild looked at before stay in the list until the new begin arrives, but
    // showMembers runs only after the end.
    members_.await();
    hub().ZYRPlayer_PACKET_REQ_GUILD_MEMBER_LIST(guild.uniqueNumber);
}

void GuildLayer::showMembers()
{
    // The player may have closed the details while the members were on their way.
    if (!isTopPopup(kDetailPopup))
        return;
    auto list = members_.records;
    // For levels below 100 the position decides first: position 1 at level 50 gives 150 and stands
    // before position 0 at level 99. Equal ranks keep the order in which the server sent them.
    const auto rank = [](const ST_GuildMember& member) { return member.position * 100 + member.player.level; };
    std::stable_sort(list.begin(), list.end(), [&](const auto& a, const auto& b) { return rank(a) > rank(b); });
    ui::showSpinner(popupRoot(), {kSpinner}, false);
    ui::fillTable(popupRoot(), {kMemberTable}, list.size(), [list](Node& row, int index) {
        const ST_GuildMember& member = list[static_cast<std::size_t>(index)];
        guild::showMember(&row, member.player, member.position);
    });
}

bool GuildLayer::canJoin(const ST_GuildData& guild)
{
    // Membership can begin while a list is open, when an earlier request is accepted.
    if (player()->isGuildMember()) {
        askToGoHome();
        return false;
    }
    // Left at 10000 and now 12200: 10000 + 7200 - 12200 leaves 5000 seconds to wait. From 17200 on
    // the result is zero or less and no longer holds the player back.
    const std::time_t wait = player()->guild.leaveTime + kRejoinWait - Player::getCurrentTimeT();
    std::string error;
    if (player()->guild.previousUniqueNumber > 0 && wait > 0)
        error = ui::words("ui.guild.join.err.wait", GetTimeString(wait, 2, false, 0));
    else if (player()->purse.level < guild.joinLevel)
        error = ui::words("ui.guild.join.err.rank");
    else if (guild.joinOption == GUILD_JOIN_CLOSED)
        error = ui::words("ui.guild.join.err.status");
    if (!error.empty())
        toast(error);
    return error.empty();
}

void GuildLayer::onJoined(int result, bool byRequest)
{
    if (result == JOINED && !byRequest)
        return goHome();
    if (!openList())
        return;
    if (result == JOINED)
        return toast(ui::words("ui.guild.join.request.success"));
    // Results 2 to 4 mean changed rules and 5 a full guild. Both get a message and a fresh list,
    // as the one on show is out of date; other values are ignored.
    if (result < JOINED || result > FULL)
        return;
    toast(ui::words(result == FULL ? "ui.guild.join.err.maxmember" : "ui.guild.join.err.statuschange"));
    askForGuilds();
}

// --- A new guild

void GuildLayer::openCreation()
{
    pushPopup(kCreatePopup);
    preset_ = 0;
    name_.clear();
    if (auto* box = ui::find<engine::EditBox>(popupRoot(), {6000}))
        box->setDelegate(this);
    makeEmblemBoxInfo(ui::find(popupRoot(), {20000}), kPresets[preset_].data());
    inPopup(ui::kPopupOk, [this](Node*) { openEmblems(); });
    inPopup(ui::kPopupSecond, [this](Node*) { create(); });
}

void GuildLayer::openEmblems()
{
    pushPopup("GuildCreateSelectEmblemPopup.xml");
    // For i = 2 the box lies under node 30000 and its button is kPopupOk + 2.
    for (int i = 0; i < static_cast<int>(std::size(kPresets)); ++i) {
        makeEmblemBoxInfo(ui::find(popupRoot(), {(i + 1) * 10000, 20000}), kPresets[i].data());
        inPopup(ui::kPopupOk + i, [this, i](Node*) { chooseEmblem(i); });
    }
    chooseEmblem(preset_);
    // No action is needed: chooseEmblem has stored the choice at the touch.
    onPopup(22007007, nullptr);
}

void GuildLayer::chooseEmblem(int preset)
{
    preset_ = preset;
    for (int i = 0; i < static_cast<int>(std::size(kPresets)); ++i)
        ui::show(popupRoot(), {(i + 1) * 10000, 8001}, i == preset);
    // The charter below shows it at once, however the choice is left.
    makeEmblemBoxInfo(ui::find(getPopupByName(kCreatePopup), {ui::kPopupRoot, 20000}), kPresets[preset].data());
}

void GuildLayer::create()
{
    if (player()->isGuildMember())
        return askToGoHome();
    if (!Player::CanNickNameChangeByLength(name_.c_str()))
        return ui::toast(popupRoot(), {30000}, ui::words("ui.profile.MessageText.NickName.Error.Length"));
    if (!isUsableName(name_))
        return ui::toast(popupRoot(), {30000}, badWord());
    // Only a check: nothing is deducted here, and onCreated reports the balance as the purse then
    // has it.
    if (!player()->HasPoint(POINT_CRYSTAL, kFoundingCrystals))
        return makeGoChargeCrystalPopup();
    hub().ZYRPlayer_PACKET_REQ_GUILD_CREATE(
        static_cast<std::int16_t>(player()->purse.level), GUILD_JOIN_OPEN, name_.c_str(), kPresets[preset_]);
}

void GuildLayer::onCreated(int result)
{
    enum { CREATED = 1, NAME_TAKEN = 10, OTHER_GUILD = 11 };
    if (result == CREATED) {
        GameAnalyticsBridge::shareds_psharedGameAnalytics().traceMoneyAcquisition_E_POINT_TYPE_GUILD_CREATE(
            kFoundingCrystals, player()->purse.crystals);
        return goHome();
    }
    const char* error = result == NAME_TAKEN ? "ui.guild.create.err.name.duplicate"
        : result == OTHER_GUILD              ? "ui.guild.create.err.already.otherguild"
                                             : nullptr;
    // The toast belongs to the charter, so it is left out when that is no longer in front. Results
    // without a text of their own pass silently.
    if (error && isTopPopup(kCreatePopup))
        ui::toast(popupRoot(), {30000}, ui::words(error));
}

// Some leave the box by touching a button, without a return.
void GuildLayer::editBoxEditingDidEnd(engine::EditBox* box)
{
    const std::string typed = box->text();
    if (LayoutManager::checkEnableFontChar(ui::find<engine::Label>(box, {9000}), typed)) {
        name_ = typed;
        return ui::setText(box, {9000}, typed);
    }
    // Both are emptied, so that search() or create() cannot go on with the name typed before while
    // the box shows nothing.
    name_.clear();
    box->setText({});
    // The charter and the search popup keep their toast under different tags.
    const int toastTag = isTopPopup(kCreatePopup) ? 30000 : 40000;
    ui::toast(popupRoot(), {toastTag}, badWord());
}
