/*
 * Shows the chosen server and keeps the server and character lists fresh until the game begins.
 * The front server's list arrives in pieces: clearing, rows, then an end, which updates the bar
 * and an open popup and sets the timer for the next request. selected_ and character_ are what the
 * player sees chosen, and the character is remembered for each server and account. A chosen server
 * is first granted by the front server, if that is still connected. Changing the region forgets
 * the last server and restarts.
 */
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/storage/Settings.h"
#include "game/system/start/Regions.h"
#include "game/system/start/StartLayer.h"
#include "lib/Edition.h"
#include "manager/LayoutManager.h"
#include "net/Session.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr const char* kServerPopup = "ChangeServerPopup.xml";
constexpr int kServerTable = 550000;
constexpr int kCharacterTable = 560000;
// Tag of the waiting refresh, by which refreshLater and serverGranted stop it.
constexpr int kRefresh = 1;
// A child of panel 30000. The view has another node 40000 directly below it, which holds the entry
// to the id login.
constexpr int kServerBar = 40000;
constexpr int kCharacterBox = 50000;

std::string describe(const ST_GamePlayerData& character)
{
    return text::format("Lv.%d  %s", int{character.level}, character.nickName);
}

// The result points into the vector, so it is valid only until the list is cleared or grows. It is
// const for a const list, while onMayEnter changes the entry through it.
template <class Servers>
auto* findServer(Servers& servers, int number)
{
    const auto found =
        std::find_if(servers.begin(), servers.end(), [number](const auto& server) { return server.number == number; });
    return found == servers.end() ? nullptr : &*found;
}

}

// --- Signed in

StartLayer::Node* StartLayer::serverBar() const
{
    return ui::find(getView(), {30000, kServerBar});
}

void StartLayer::selectLastServer()
{
    const auto& settings = engine::settings();
    // Fields that the settings don't hold stay zero until the list brings the full record. If the
    // stored number isn't in that list, onServerListEnd falls back to the recommended server.
    selected_ = {};
    copyText(selected_.name, settings.getText("strGameServerName").c_str());
    copyText(selected_.address, settings.getText("strGameServerIP").c_str());
    selected_.port = static_cast<std::uint16_t>(settings.getInt("usGameServerPort"));
    selected_.number = static_cast<std::uint16_t>(settings.getInt("strGameServerNumber"));
    showSelectedServer();
}

void StartLayer::onSuggestedServer(const PacketReader& in)
{
    selected_ = in.at<ST_ServerInfo>(0);
    showSelectedServer();
}

// From now on the next touch starts the game.
void StartLayer::showSelectedServer()
{
    ui::showOnly(getView(), {30000}, kServerBar, {10000, 20000, 30000, kServerBar});
    setServerBar(selected_.name);
    ui::show(getView(), {10000, 2007002});
    ui::hide(getView(), {40000, 2007015});
    if (Node* invitation = ui::find(getView(), {8002})) {
        // This can run twice, for the last server and then for a suggested one. The old blinking
        // is stopped so that two don't overlap, and the node is made visible because it may have
        // stopped in its dark phase.
        invitation->stopAll();
        invitation->setVisible(true);
        invitation->run(engine::forever(engine::blink(1.5f, 1)));
    }
    cb_requestGameSrvList();
}

void StartLayer::setServerBar(const std::string& text)
{
    // The icon follows the stored account type, which may have changed since the bar was last set.
    setAccountIcon(ui::find(serverBar(), {8000}));
    ui::setText(serverBar(), {ui::kText}, text);
}

// --- The list of servers, asked for every ten seconds until the game begins

// Once the game server is called the front server is gone.
void StartLayer::cb_requestGameSrvList()
{
    const Player* owner = player();
    const bool isInGame = owner && owner->profile.uniqueNumber > 0 && owner->profile.gameKey > 0;
    // A skipped request also ends the refreshing, because the timer is set again only when a list
    // has arrived.
    if (!isInGame && !hub().IsGameServerConnected())
        hub().FrontPlayer_PACKET_REQ_GAMESERVER_LIST();
}

void StartLayer::refreshLater()
{
    // Lists can also be asked for outside the timer, as serverGranted does. Stopping the waiting
    // one keeps a single refresh pending.
    stopTagged(kRefresh);
    const auto refresh = engine::sequence({engine::wait(10), engine::call([this] { cb_requestGameSrvList(); })});
    refresh->setTag(kRefresh);
    run(refresh);
}

void StartLayer::clearCharacters(const PacketReader&)
{
    characters_.clear();
}

void StartLayer::onCharacters(const PacketReader& in)
{
    for (ST_GamePlayerData& character : in.records<ST_GamePlayerData>(0, 1, 255)) {
        // Rows are appended and a server's entry is made on first use, so a list may span several
        // packets. clearCharacters has to come before a new one, or characters would appear twice.
        characters_[character.server].push_back(character);
    }
}

void StartLayer::clearServers(const PacketReader&)
{
    servers_.clear();
}

void StartLayer::onServers(const PacketReader& in)
{
    for (ST_ServerInfo& server : in.records<ST_ServerInfo>(0, 1, 255)) {
        servers_.push_back(server);
        // Kept as a copy, because servers_ is emptied with each new list. If several are marked,
        // the last one wins.
        if (server.isRecommended)
            recommended_ = server;
    }
}

void StartLayer::onServerListEnd(const PacketReader&)
{
    refreshLater();
    // Needs the complete list: with rows still to come, the selected server could seem to be gone
    // and the recommended one would replace it.
    if (const ST_ServerInfo* same = findServer(servers_, selected_.number))
        updateSelected(*same);
    else if (recommended_)
        updateSelected(*recommended_);
    if (isTopPopup(kServerPopup)) {
        showRecommended();
        // Refilling keeps the scroll position, so the list doesn't jump under the player's finger
        // every ten seconds.
        fillServerList(ui::refillTable);
    }
}

// The bar names the server that the player saw last; a new one shows with the next list.
void StartLayer::updateSelected(const ST_ServerInfo& found)
{
    const std::string state = IS_GLOBAL_VERSION ? "" : "  [" + ui::words(serverState(found).text) + "]";
    setServerBar(selected_.name + state);
    // Must come before charactersOn and playerKey below, since both go by the number of the
    // selected server.
    selected_ = found;

    const auto& characters = charactersOn(selected_.number);
    const std::string chosen = engine::settings().getText(playerKey(), "-1");
    // Stands in until a real character is found: level 1, no name, and the stored number, or -1 if
    // none was stored.
    character_ = {};
    character_.server = static_cast<std::int16_t>(selected_.number);
    character_.uniqueNumber = std::strtoll(chosen.c_str(), nullptr, 10);
    character_.level = 1;
    const auto known = std::find_if(characters.begin(), characters.end(),
        [this](const ST_GamePlayerData& each) { return each.uniqueNumber == character_.uniqueNumber; });
    if (known != characters.end())
        character_ = *known;
    else if (!characters.empty())
        keepCharacter(characters.front());
    // With a single character there is nothing to choose, so the box appears from two on.
    ui::show(getView(), {30000, kCharacterBox}, characters.size() >= 2);
    showCharacter();
}

// --- Characters

const std::vector<ST_GamePlayerData>& StartLayer::charactersOn(int server) const
{
    // One shared empty list allows a reference to be returned without adding an entry to
    // characters_.
    static const std::vector<ST_GamePlayerData> none;
    const auto found = characters_.find(server);
    return found == characters_.end() ? none : found->second;
}

std::string StartLayer::playerKey() const
{
    // Server 12 and account 345 give "strGameServer12.345.PN", so accounts on one device don't
    // overwrite each other's choice.
    return text::format("strGameServer%d.%lld.PN", int{selected_.number}, GameContext::GetAccountUniqueNumber());
}

void StartLayer::keepCharacter(const ST_GamePlayerData& character)
{
    character_ = character;
    // Saved as text because the number has 64 bits; updateSelected reads it back with strtoll.
    engine::settings().setText(playerKey(), std::to_string(std::int64_t{character.uniqueNumber}));
}

void StartLayer::showCharacter()
{
    ui::setText(getView(), {30000, kCharacterBox, ui::kText}, describe(character_));
}

void StartLayer::openCharacterPopup()
{
    pushPopup("ChangeAccountPopup.xml");
    // A copy, which the row function takes along: a refresh clears characters_ while the popup may
    // still be open.
    const auto characters = charactersOn(selected_.number);
    auto* table = ui::fillTable(popupRoot(), {kCharacterTable}, characters.size(), [characters](Node& row, int index) {
        const ST_GamePlayerData& character = characters[static_cast<std::size_t>(index)];
        ui::setText(&row, {ui::kText}, text::format("Lv.%d    %s", int{character.level}, character.nickName));
    });
    if (table)
        table->setDelegate(this);
}

// --- Choosing a server

void StartLayer::openServerPopup()
{
    // A list already received can be shown without the front server. Only an empty one needs the
    // connection.
    if (servers_.empty() && !canAskFrontServer())
        return;
    pushPopup(kServerPopup);
    showRecommended();
    ui::show(popupRoot(), {20000, 22007005}, !regions::offered().empty());
    fillServerList(ui::fillTable);
}

void StartLayer::showRecommended()
{
    Node* root = popupRoot();
    ui::enable(root, {20000, 22007004}, recommended_.has_value());
    ui::show(root, {22007002}, recommended_.has_value());
    ui::setText(root, {ui::kText}, recommended_ ? recommended_->name : "");
}

void StartLayer::fillServerList(FillTable* setRows)
{
    // Reads servers_ at the moment a row is filled, so changed entries show after a refill without
    // a new function.
    const auto fill = [this](Node& row, int index) { fillServer(row, servers_[static_cast<std::size_t>(index)]); };
    if (auto* table = setRows(popupRoot(), {30000, kServerTable}, servers_.size(), fill))
        table->setDelegate(this);
}

void StartLayer::fillServer(Node& row, const ST_ServerInfo& server) const
{
    const auto& characters = charactersOn(server.number);
    // Only the first character is described. With three of them, the text that follows counts the
    // other two.
    std::string own = characters.empty() ? "" : describe(characters.front());
    if (characters.size() >= 2)
        own += ui::words("ui.server.combine.more.account", characters.size() - 1);
    ui::setText(&row, {9000}, server.name);
    ui::setText(&row, {9001}, own);
    ui::setMaskPicture(&row, {8000}, std::string("Kelda/ko/image/mask/") + serverState(server).picture);
}

void StartLayer::tableCellTouched(engine::TableView* view, engine::TableCell* cell)
{
    const auto index = static_cast<std::size_t>(cell->index());
    // The index is checked against the present lists, as a refresh may have shortened them since
    // the rows were filled.
    if (view->tag() == kServerTable && index < servers_.size()) {
        if (view->parent()->visible() && servers_[index].hasRoom())
            chooseServer(servers_[index]);
    } else if (view->tag() == kCharacterTable && index < charactersOn(selected_.number).size()) {
        keepCharacter(charactersOn(selected_.number)[index]);
        showCharacter();
        popPopup(true);
    }
}

bool StartLayer::pressServerPopup(int button)
{
    switch (button) {
    case 22007002:
    case 22007004:
        // Closed before the choice, so serverGranted finds no server popup on top and doesn't pop
        // a second time. Without a recommended server that has room, the popup just closes.
        popPopup(true);
        if (recommended_ && recommended_->hasRoom())
            chooseServer(*recommended_);
        return true;
    case 22007003:
        // Swaps the recommended server for the full list within the same popup.
        ui::hide(popupRoot(), {20000});
        ui::show(popupRoot(), {30000});
        return true;
    case 22007005:
        openRegionPopup();
        return true;
    default:
        return false;
    }
}

// Once a game server was called nobody is left to ask.
void StartLayer::chooseServer(const ST_ServerInfo& server)
{
    selected_ = server;
    if (session().isConnected && session().isFront)
        hub().FrontPlayer_PACKET_REQ_GAMESERVER_CANENTER(selected_.number);
    else
        serverGranted();
}

void StartLayer::onMayEnter(const PacketReader& in)
{
    if (in.u8(0) == 1)
        return serverGranted();
    // A refusal brings the server's current state and number of players. They go into the stored
    // entry, so the refilled row shows why it can't be entered.
    if (ST_ServerInfo* refused = findServer(servers_, in.u16(2))) {
        refused->isOpen = in.u8(7);
        refused->players = in.u16(8);
    }
    if (isTopPopup(kServerPopup))
        fillServerList(ui::refillTable);
}

void StartLayer::serverGranted()
{
    if (isTopPopup(kServerPopup))
        popPopup(true);
    setServerBar(selected_.name);
    // Replaces the waiting refresh with a request at once. The end of that list sets the timer
    // again and picks the character for the new server.
    stopTagged(kRefresh);
    cb_requestGameSrvList();
}

// --- Regions

void StartLayer::openRegionPopup()
{
    pushPopup("SelectServerPopup.xml");
    regions::fillRows(ui::find(popupRoot(), {10000}), hub().getRegionString());
}

bool StartLayer::pressRegion(int button)
{
    constexpr int nothing = 22007020;
    constexpr int confirm = 22007021;
    // Row buttons count up from kPopupOk: kPopupOk + 2 toggles row 2. The close button alone
    // returns false and is left to the caller.
    if (button == confirm)
        confirmRegion();
    else if (button >= ui::kPopupOk && button != nothing)
        ui::toggleChoice(ui::find(popupRoot(), {10000}), button - ui::kPopupOk);
    return button != ui::kPopupClose;
}

void StartLayer::confirmRegion()
{
    const int chosen = ui::chosenRow(ui::find(popupRoot(), {10000}));
    const std::vector<std::string> offered = regions::offered();
    // Covers both no choice and a row beyond the offered regions; the popup stays open for another
    // try.
    if (chosen < 0 || chosen >= static_cast<int>(offered.size()))
        return ui::toast(popupRoot(), {100000}, ui::words("ui.select.server.please"));
    popPopup(false);
    const std::string& region = offered[static_cast<std::size_t>(chosen)];
    // The current region needs no restart, so closing the popup was enough.
    if (region == hub().getRegionString())
        return;
    regions::choose(region);
    pushMessage("PopupOk_NotClose.xml", "change_region_popup.xml", ui::words("ui.select.server.restart"));
}

bool StartLayer::restartInRegion(int button)
{
    if (button != ui::kPopupOk)
        return true;
    auto& settings = engine::settings();
    // These are the four settings that selectLastServer reads. Left as they were, they would bring
    // up the server of the former region after the restart.
    settings.setInt("strGameServerNumber", 0);
    settings.setText("strGameServerName", "");
    settings.setText("strGameServerIP", "");
    settings.setInt("usGameServerPort", 0);
    layouts().GoInitScene(true);
    return true;
}
