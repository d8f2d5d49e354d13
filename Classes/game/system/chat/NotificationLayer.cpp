/*
 * Runs the chat overlay: it sorts incoming messages into lists for all, guild and personal talk,
 * shows the newest one in a strip or a whole list in a window, and sends what is typed. mode_ says
 * whether nothing, the strip or the window is chosen, and setMode also writes it to the settings.
 * shownList_ is the open tab and sendTarget_ the place that typed text goes to; opening the window
 * sets the second back to the first. The table fetches its rows from this layer and gets them only
 * in mode Full, so the mode has to be set before a reload. Nodes are looked up by their layout
 * tags at each use, and most steps are skipped if a node is missing.
 */
#include "game/system/chat/NotificationLayer.h"

#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/scene/Director.h"
#include "engine/script/ScriptEngine.h"
#include "engine/storage/Settings.h"
#include "manager/FxWordFilter.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/CustomActionButton.h"
#include "ui/CustomRichText.h"
#include "ui/NodeTools.h"

using engine::Color3;

namespace {

constexpr const char* kModeSetting = "ChatMode";
// Holds for each list on its own.
constexpr std::size_t kMaxMessages = 200;
constexpr std::size_t kFullTable = 10; // messages that surely fill the window
constexpr int kTable = 650000;

// Parts of the layout
constexpr int kWarBox = 30000;
constexpr int kPanel = 100000;
constexpr int kStrip = 110000;
constexpr int kWindow = 120000;
constexpr int kMeasure = 9009;
constexpr int kEditBox = 6003;
constexpr int kToast = 100000;

enum Button {
    // The tags count up from here. The three tabs have to stay together and in the order of
    // ChatType, because menuCallback computes the type from the tag.
    CloseChat = 26007900,
    OpenWindow,
    CloseWindow,
    TabAll,
    TabGuild,
    TabPersonal,
    NextTarget,
};

// What a tab button shows, and the name and colour with which its list appears as the target for
// sending.
struct Tab {
    int button;
    const char* caption;
    const char* target; // text key
    Color3 color;
};
// In the order of ChatType
constexpr Tab kTabs[] = {
    {TabAll, "Kelda/ko/image/mask/txt_chat_all.png", "ui.chat.type.all", chat::kWhite},
    {TabGuild, "Kelda/ko/image/mask/txt_chat_guild.png", "ui.chat.type.guild", chat::kGuild},
    {TabPersonal, "Kelda/ko/image/mask/txt_chat_personal.png", "ui.chat.type.personal", chat::kWhisper},
};

}

// --- Building

NotificationLayer::NotificationLayer()
{
    // A saved Full comes back as Line1, so a new layer starts with the strip and not with an open
    // window. The stored setting stays as it is until the next setMode.
    mode_ = engine::settings().getInt(kModeSetting, Line1);
    if (mode_ == Full)
        mode_ = Line1;
    savedMode_ = mode_;
}

engine::RefPtr<AbsLayer> NotificationLayer::create()
{
    const auto layer = engine::make<NotificationLayer>();
    return layer->init(nullptr) ? layer : nullptr;
}

bool NotificationLayer::init(const char* param)
{
    if (!Layer::init())
        return false;
    setKeysEnabled(true);
    // The view does not exist yet, so at this point there is no strip to empty and only the lists
    // are cleared.
    initData(param);
    const engine::Size visible = engine::director().visibleSize();
    const auto view = ui::container(GameContext::getDesignResolutionSize());
    view->setPosition(visible.width / 2, visible.height / 2);
    add(view, 1, VIEW);
    initMenu(view, nullptr, nullptr);
    return true;
}

void NotificationLayer::initData(const char*)
{
    all_.clear();
    guild_.clear();
    personal_.clear();
    // 9000 is the text of the strip and 9001 its time.
    for (const int text : {9000, 9001})
        if (auto* rich = ui::find<CustomRichText>(content(), {kStrip, text}))
            rich->removeAllElement();
}

void NotificationLayer::initMenu(Sprite* view, Sprite*, Sprite*)
{
    layouts().createLayer(view, "NotificationUI.xml");
    editBox_ = ui::find<engine::EditBox>(content(), {kWindow, kEditBox});
    if (editBox_)
        editBox_->setDelegate(this);
    if (engine::TableView* messages = table()) {
        messages->setVisible(true);
        messages->setSource(this);
        messages->setDelegate(this);
        // Scrolling stays off until openFull turns it on; menuCallback turns it off again when the
        // window is closed.
        messages->setTouchEnabled(false);
    }
}

// Root of the loaded layout, where the tag paths to strip, panel and window start. It is searched
// anew on each call, so no stale pointer is kept.
AbsLayer::Node* NotificationLayer::content() const
{
    return ui::find(this, {VIEW, 10000});
}

engine::TableView* NotificationLayer::table() const
{
    return ui::find<engine::TableView>(content(), {kWindow, kTable});
}

// Once the remembered screen is dropped, coverChatButton leaves the close button where it is.
void NotificationLayer::forgetLayer(AbsLayer* layer)
{
    if (currentScreen_.get() == layer)
        currentScreen_ = nullptr;
}

void NotificationLayer::refreshButtonUI()
{
    constexpr const char* looks[][2] = {
        {"normalbtn", "normalimage"}, {"selectedbtn", "selectedimage"}, {"disablebtn", "disableimage"}};
    for (const Tab& tab : kTabs) {
        const Node* button = ui::find(content(), {kWindow, tab.button});
        const Node* normal = button ? button->childNamed("normalbtn") : nullptr;
        for (const auto& [look, caption] : looks) {
            const Node* shown = button ? button->childNamed(look) : nullptr;
            // The selected and disabled looks can stand beside the normal one or inside it, so the
            // second place is tried if the first has none.
            if (!shown && normal)
                shown = normal->childNamed(look);
            if (shown)
                LayoutManager::setTextureImage(dynamic_cast<Sprite*>(shown->childNamed(caption)), tab.caption);
        }
    }
}

// --- What is shown

void NotificationLayer::setMode(Mode mode)
{
    // Both fields change together, so a later showChat returns to the mode chosen last. Hiding
    // does not pass through here and leaves the setting alone.
    mode_ = savedMode_ = mode;
    engine::settings().setInt(kModeSetting, mode);
}

// Does nothing outside a Lua battle or without a script engine, so callers need not ask first.
void NotificationLayer::callBattle(const char* function) const
{
    engine::ScriptEngine* scripts = engine::ScriptEngine::current();
    if (hub().getIsInLuaBattle() && scripts)
        scripts->callGlobal(function);
}

void NotificationLayer::displayChatNone()
{
    setMode(None);
    displayChatLine1(false);
    displayChatFull(false);
}

void NotificationLayer::displayChatLine1(bool show)
{
    Node* strip = ui::find(content(), {kStrip});
    if (!strip)
        return;
    strip->setVisible(show);
    LayoutManager::enableAllButtons(strip, show);
    // Only showing sets the mode and hides the window. Hiding must not do so, because
    // displayChatFull hides the strip through this method and the two would call each other
    // without end.
    if (show) {
        if (!strip->childByTag(ui::kText))
            return;
        setMode(Line1);
        displayChatFull(false);
    }
    callBattle(show ? "gameScene_FacePositionUp" : "gameScene_FacePositionDown");
}

void NotificationLayer::displayChatFull(bool show)
{
    Node* panel = ui::find(content(), {kPanel});
    if (!panel)
        return;
    panel->setVisible(show);
    LayoutManager::enableAllButtons(panel, show);
    if (show && !hub().getIsInLuaBattle())
        coverChatButton();
    Node* window = ui::find(content(), {kWindow});
    if (!window)
        return;
    window->setVisible(show);
    LayoutManager::enableAllButtons(window, show);
    if (!show)
        return;
    // Opening the window or changing the tab sets the target back to the list shown, and replaces
    // what stood in the edit box.
    aim(shownList_);
    showTabs();
    // Reached only if panel and window exist; openFull goes on only if the mode is Full.
    setMode(Full);
    displayChatLine1(false);
}

// The same place opens and closes the chat.
void NotificationLayer::coverChatButton()
{
    Node* close = ui::find(content(), {kPanel, CloseChat});
    const AbsLayer* screen = currentScreen_.get();
    const Node* open = screen ? ui::find(screen->getMenu(), {10000, 30000, 1007006}) : nullptr;
    // A position counts from the node's own parent, and the two buttons have different ones. The
    // point is therefore turned into world coordinates and then into those of the close button's
    // parent.
    if (close && open && open->parent())
        close->setPosition(close->parent()->fromWorld(open->parent()->toWorld(open->position())));
}

void NotificationLayer::showTabs()
{
    for (int type = TO_ALL; type <= TO_PERSON; ++type) {
        auto* button = ui::find<CustomActionButton>(content(), {kWindow, kTabs[type].button});
        if (!button)
            continue;
        // The button of the open tab is switched off, as pressing it would change nothing.
        button->setEnable(type != shownList_);
        // The guild tab also needs a guild, and the number 0 stands for having none. While that
        // tab is open, the line above has already switched it off.
        if (type == TO_GUILD && type != shownList_)
            button->setEnabled(player() && player()->guild.uniqueNumber != 0);
    }
}

// Hides strip and window but leaves mode_ and the stored setting untouched, so showChat can bring
// back the same view.
void NotificationLayer::hideChat()
{
    savedMode_ = mode_;
    displayChatLine1(false);
    displayChatFull(false);
}

void NotificationLayer::showChat()
{
    // After displayChatNone the saved mode is None too, so a chat that was closed on purpose stays
    // closed.
    if (mode_ == None)
        mode_ = savedMode_;
    switch (mode_) {
    case None:
        return displayChatNone();
    case -1:
    case Line1:
        return displayChatLine1(true);
    case Full:
        return openFull();
    default:
        return;
    }
}

// The mode alone is not enough: after hideChat it can still be Full while the window is hidden.
bool NotificationLayer::isChatModeFull()
{
    const Node* window = ui::find(content(), {kWindow});
    return mode_ == Full && window && window->visible();
}

// Goes round from nothing to the strip, to the window and back to nothing.
void NotificationLayer::nextChatMode()
{
    switch (mode_) {
    case None:
        return displayChatLine1(true);
    case Line1:
        return openFull();
    case -1:
    case Full:
        return displayChatNone();
    default:
        return;
    }
}

void NotificationLayer::openFull()
{
    displayChatFull(true);
    if (mode_ != Full)
        return;
    // Must follow displayChatFull: numberOfCellsInTableView answers 0 until the mode is Full, and
    // the table would stay empty.
    reloadTable();
    if (engine::TableView* messages = table())
        messages->setTouchEnabled(true);
}

void NotificationLayer::openTab(ChatType type)
{
    if (mode_ != Full)
        return;
    // The type is set first, as the calls after it go by shownList_ for the target, the tab
    // buttons and the rows.
    setChatType(type);
    displayChatFull(true);
    reloadTable();
}

void NotificationLayer::reloadTable()
{
    engine::TableView* messages = table();
    if (!messages)
        return;
    messages->reload();
    // Fewer than ten messages might not fill the window, so they keep the place that reload gives
    // them. onMessage makes the same choice by measured heights.
    if (shownMessages().size() >= kFullTable)
        messages->setOffset({0, 0});
}

// --- Presses

bool NotificationLayer::menuCallback(Node* sender)
{
    const auto stopScrolling = [this] {
        if (engine::TableView* messages = table())
            messages->setTouchEnabled(false);
    };
    switch (sender->tag()) {
    case CloseChat:
        stopScrolling();
        displayChatNone();
        break;
    case OpenWindow:
        openFull();
        break;
    case CloseWindow:
        stopScrolling();
        // Closing the window goes back to the strip, while CloseChat puts both away.
        displayChatLine1(true);
        break;
    case TabAll:
    case TabGuild:
    case TabPersonal:
        // The distance from the first tab is the type: TabPersonal - TabAll = 2, which is
        // TO_PERSON.
        openTab(static_cast<ChatType>(sender->tag() - TabAll));
        break;
    case NextTarget:
        nextTarget();
        break;
    default:
        break;
    }
    return false;
}

// Outside a Lua battle this layer ignores the key. In a battle it first closes an open window, and
// only without one does it ask the script for the pause popup.
void NotificationLayer::keyReleased(int key)
{
    const bool isBack = key == engine::KeyBack || key == engine::KeyBackspace;
    if (!isBack || !hub().getIsInLuaBattle() || !engine::ScriptEngine::current())
        return;
    if (isChatModeFull())
        nextChatMode();
    else
        callBattle("gameScene_PausePopup");
}

// --- The table

const NotificationLayer::Messages& NotificationLayer::shownMessages() const
{
    return shownList_ == TO_GUILD ? guild_ : shownList_ == TO_PERSON ? personal_ : all_;
}

// Row 0 is the newest message. The pointer leads into the list itself and holds only until that
// message is dropped from it.
const ST_ChatMsgData* NotificationLayer::shownMessage(int index) const
{
    const Messages& messages = shownMessages();
    const auto row = static_cast<std::size_t>(index);
    return index >= 0 && row < messages.size() ? &messages[row] : nullptr;
}

int NotificationLayer::numberOfCellsInTableView(engine::TableView* view)
{
    return view == table() && mode_ == Full ? static_cast<int>(shownMessages().size()) : 0;
}

// In the chat table the height depends on the message, while other tables and modes keep the size
// from the layout.
engine::Size NotificationLayer::tableCellSizeForIndex(engine::TableView* view, int index)
{
    engine::Size size = layouts().tableCellSizeForIndex(view, index);
    const ST_ChatMsgData* message = view == table() && mode_ == Full ? shownMessage(index) : nullptr;
    if (message)
        size.height = getHightMsgLine(*message);
    return size;
}

engine::RefPtr<engine::TableCell> NotificationLayer::tableCellAtIndex(engine::TableView* view, int index)
{
    const auto cell = layouts().tableCellAtIndex(view, index);
    const ST_ChatMsgData* message = view == table() ? shownMessage(index) : nullptr;
    if (!message)
        return cell;
    auto* line = ui::find<CustomRichText>(cell, {10000, 9000});
    auto* time = ui::find<CustomRichText>(cell, {10000, 9001});
    updateMsgLine(line, time, *message);
    // Rows differ in height, so the texts are moved to the height of this one. It has to be the
    // value that tableCellSizeForIndex reports, or text and row no longer fit together.
    for (Node* text : {static_cast<Node*>(line), static_cast<Node*>(time)})
        if (text && mode_ == Full)
            text->setY(getHightMsgLine(*message));
    return cell;
}

// A touched line makes its writer the target of the next whisper.
void NotificationLayer::tableCellTouched(engine::TableView* view, engine::TableCell* cell)
{
    const ST_ChatMsgData* message = cell && view == table() && mode_ == Full ? shownMessage(cell->index()) : nullptr;
    if (message)
        updatePersonalMsgTo(*message);
}

// --- Lines

void NotificationLayer::updateMsgLine(CustomRichText* line, CustomRichText* time, const ST_ChatMsgData& message)
{
    const ChatLine told = chat::lineOf(message);
    const auto write = [](CustomRichText* rich, const std::vector<ChatPart>& parts) {
        if (!rich)
            return;
        // Strip and cells are written again and again, so the pieces of the earlier message have
        // to go first.
        rich->removeAllElement();
        int tag = 0;
        for (const ChatPart& part : parts)
            rich->append(
                CustomRichElementText::create(++tag, part.color, 255, part.text, ui::defaultFont(), part.fontSize));
    };
    write(line, told.parts);
    // An empty list is written too, which clears the time of an earlier message.
    write(
        time, told.hasTime ? std::vector<ChatPart>{{chat::timeOf(message), told.color, 26}} : std::vector<ChatPart>{});
}

// Puts the text into a label of the layout and reads its height. The font sizes of the parts do
// not enter, so the label's own font and width decide. Without the label the height is 0.
float NotificationLayer::getHightMsgLine(const ST_ChatMsgData& message)
{
    auto* measure = ui::find<engine::Label>(content(), {kMeasure});
    if (!measure)
        return 0;
    measure->setText(chat::lineOf(message).plainText());
    return measure->height();
}

// --- Receiving

void NotificationLayer::updateDataOnTop(const Packet* packet)
{
    enum { History = 338, Message = 341 };
    if (packet && packet->id == History)
        onHistory(*packet);
    else if (packet && packet->id == Message)
        onMessage(*packet);
}

namespace {

// Puts the newest in front, so index 0 is the latest. When a list reaches 201 messages, the oldest
// falls out at the back.
void keep(std::deque<ST_ChatMsgData>& list, const ST_ChatMsgData& message)
{
    list.push_front(message);
    if (list.size() > kMaxMessages)
        list.pop_back();
}

// Without what may lie behind the last field, so that the same message always has the same bytes.
ST_ChatMsgData trimmed(const ST_ChatMsgData& message)
{
    const std::size_t size = message.GetSize();
    // With no size to go by, the record is taken whole.
    if (size == 0)
        return message;
    // The bytes behind the copied part keep what the constructor gives them, and isSame counts on
    // their being alike each time.
    ST_ChatMsgData copy;
    std::memcpy(static_cast<void*>(&copy), &message, size);
    return copy;
}

// Compares the whole struct byte by byte, so both messages must have passed through trimmed.
bool isSame(const ST_ChatMsgData& one, const ST_ChatMsgData& other)
{
    return std::memcmp(&one, &other, sizeof one) == 0;
}

// Goes by the order of the kind numbers: all from the whisper to the hired mercenary count, except
// four kinds of broadcast and arena news. Whispers are therefore listed in the guild tab as well.
bool concernsGuild(std::uint8_t kind)
{
    constexpr std::uint8_t others[] = {14, 15, 24, 31};
    return kind >= CHAT_WHISPER && kind <= CHAT_MERCENARY_HIRED
        && std::find(std::begin(others), std::end(others), kind) == std::end(others);
}

}

// It comes again with every load of the player's data.
void NotificationLayer::onHistory(const Packet& packet)
{
    constexpr std::size_t most = 255;
    for (const auto& record : packet.payloadReader().records<ST_ChatMsgData>(0, 1, most)) {
        const ST_ChatMsgData message = trimmed(record);
        // Once the list is full, a record no newer than its oldest message has already dropped out
        // or has no place in it. Without this test it would return to the front as if it were new.
        const bool isForgotten = guild_.size() == kMaxMessages && message.time <= guild_.back().time;
        if (isForgotten
            || std::any_of(guild_.begin(), guild_.end(), [&](const auto& known) { return isSame(known, message); }))
            continue;
        // The last record of the packet ends up in front, so this counts on the packet running
        // from old to new. The personal list gets nothing from the history.
        keep(all_, message);
        keep(guild_, message);
    }
}

void NotificationLayer::onMessage(const Packet& packet)
{
    const PacketReader in = packet.payloadReader();
    if (in.size() == 0)
        return;
    ST_ChatMsgData message;
    // The packet may be shorter or longer than the struct. Only the smaller size is copied, and
    // the rest keeps the values from the constructor.
    std::memcpy(static_cast<void*>(&message), in.data(), std::min(in.size(), sizeof message));
    // Trimmed like the history, so that onHistory recognises this message when it is sent again.
    message = trimmed(message);

    keep(all_, message);
    // A message can enter several lists: a whisper goes into all three, while kind 14 goes only
    // into all_.
    if (concernsGuild(message.kind))
        keep(guild_, message);
    if (message.kind == CHAT_WHISPER)
        keep(personal_, message);
    // The flag matters only at the end of a war, where byte 5 tells the outcome; the two other
    // kinds pass 0.
    if (message.kind == CHAT_WAR_DECLARED || message.kind == CHAT_WAR_BEGUN)
        showGuildMsgBox(message.kind, 0);
    else if (message.kind == CHAT_WAR_ENDED)
        showGuildMsgBox(message.kind, in.u8(5));

    // The strip follows the open tab. With the guild list chosen, a message that only enters all_
    // leaves the strip's text as it was.
    if (const ST_ChatMsgData* newest = shownMessage(0))
        updateMsgLine(ui::find<CustomRichText>(content(), {kStrip, 9000}),
            ui::find<CustomRichText>(content(), {kStrip, 9001}), *newest);

    const Node* window = ui::find(content(), {kWindow});
    engine::TableView* messages = table();
    if (!window || !window->visible() || mode_ != Full || !messages)
        return;
    messages->reload();
    float height = 0;
    // Adds up heights from the newest message on and moves the list only once they fill the view.
    // With a view 600 high and rows of 50, the twelfth row decides; a shorter list stays where
    // reload puts it.
    for (const ST_ChatMsgData& shown : shownMessages())
        if ((height += getHightMsgLine(shown)) >= messages->viewSize().height)
            return messages->setOffset({0, 0});
}

// --- Writing

bool NotificationLayer::isSpaceAll(const std::string& text)
{
    // An empty text counts as well; tabs and other white space do not.
    return text.find_first_not_of(' ') == std::string::npos;
}

void NotificationLayer::editBoxReturn(engine::EditBox* box)
{
    if (!box || box != editBox_.get())
        return;
    // If the font check refuses the text, only a toast appears: nothing is sent and the box keeps
    // what was typed.
    if (!LayoutManager::checkEnableFontChar(ui::find<engine::Label>(box, {ui::kText}), box->text()))
        return ui::toast(content(), {kWindow, kToast}, ui::localized("ui.profile.MessageText.NickName.Error.BadWord"));
    const std::string text = CFxWordFilter::instanceBadWordChat().replace(box->text());
    // Has to stay ahead of send: whisper cuts the text at its first character that is not a blank,
    // and substr would throw if there were none.
    if (isSpaceAll(text))
        return updateEditBox("");
    send(text);
}

void NotificationLayer::send(const std::string& text)
{
    if (sendTarget_ == TO_PERSON)
        return whisper(text);
    hub().ZYRPlayer_PACKET_REQ_CHATMSG_SEND(sendTarget_ == TO_GUILD ? CHAT_TO_GUILD : CHAT_TO_ALL, text.c_str(), "");
    updateEditBox("");
}

// The text begins with the name of the player that it goes to. The blank that an emptied box begins with is no name.
void NotificationLayer::whisper(const std::string& typed)
{
    const std::string text = typed.substr(typed.find_first_not_of(' '));
    // The known target stays if the text still begins with it and a blank, which also lets a name
    // with blanks in it work. Otherwise the first word becomes the target: with "Fox" set, "Fox
    // hi" keeps it and "Owl hi" changes it to "Owl". A single word without a blank clears the
    // target, and nothing is sent.
    if (whisperTarget_.empty() || !text.starts_with(whisperTarget_ + ' ')) {
        const std::size_t blank = text.find(' ');
        whisperTarget_ = blank == std::string::npos ? "" : text.substr(0, blank);
    }
    // A target that is not empty is followed by a blank here, so the cut behind it lies within the
    // text. A name with nothing but blanks after it is not sent.
    if (!whisperTarget_.empty() && !isSpaceAll(text.substr(whisperTarget_.size() + 1)))
        hub().ZYRPlayer_PACKET_REQ_CHATMSG_SEND(CHAT_WHISPER, text.c_str(), whisperTarget_.c_str());
    // The name stays in the box, so the next whisper can go to the same player.
    updateEditBox(whisperTarget_.c_str());
}

void NotificationLayer::updateEditBox(const char* text)
{
    if (!editBox_)
        return;
    // The blank lets typing go on right behind a name: "Fox" is shown as "Fox ". An empty text or
    // null leaves a single blank, which whisper skips.
    const std::string shown = std::string(text ? text : "") + " ";
    ui::setColor(editBox_.get(), {ui::kText}, chat::kWhisper);
    editBox_->setText(shown);
    ui::setText(editBox_.get(), {ui::kText}, shown);
}

// Changes target, label and edit box together; for personal talk the last name comes back into the
// box.
void NotificationLayer::aim(ChatType target)
{
    sendTarget_ = target;
    showTarget();
    updateEditBox(target == TO_PERSON ? whisperTarget_.c_str() : "");
}

void NotificationLayer::showTarget()
{
    Node* label = ui::find(content(), {kWindow, 20000, ui::kText});
    ui::setText(label, {}, ui::localized(kTabs[sendTarget_].target));
    ui::setColor(label, {}, kTabs[sendTarget_].color);
}

void NotificationLayer::nextTarget()
{
    if (mode_ != Full || shownList_ == TO_PERSON)
        return;
    // From the tab for all, the target goes round through all three. From the guild tab it only
    // changes between guild and personal, and the personal tab has no other target.
    if (shownList_ == TO_ALL)
        aim(static_cast<ChatType>((sendTarget_ + 1) % 3));
    else if (sendTarget_ != TO_ALL)
        aim(sendTarget_ == TO_GUILD ? TO_PERSON : TO_GUILD);
}

void NotificationLayer::sendPersonalChat(const char* nickName)
{
    setChatType(TO_PERSON);
    openFull();
    // Set after openFull, which fills the box with the earlier target; the next line then puts in
    // the new name.
    whisperTarget_ = nickName ? nickName : "";
    updateEditBox(whisperTarget_.c_str());
}

void NotificationLayer::updatePersonalMsgTo(const ST_ChatMsgData& message)
{
    // News have no writer to answer, so the box is emptied while the target stays.
    if (message.kind < CHAT_TO_ALL || message.kind > CHAT_TO_GUILD)
        return updateEditBox("");
    const Player* owner = player();
    const bool isSignedIn = owner && owner->profile.uniqueNumber > 0 && owner->purse.level >= 1;
    // Without a signed-in player the own name is empty, so a line with a writer's name is not
    // taken for an own one.
    const std::string ownName = isSignedIn ? owner->profile.nickName : "";
    const chat::Talk talk = chat::talkOf(message);
    const bool isOwn = talk.senderName == ownName;
    if (isOwn && message.kind != CHAT_WHISPER)
        return;
    // After an own whisper the next one goes to the same addressee again; otherwise it goes to the
    // writer of the line.
    whisperTarget_ = isOwn ? talk.addresseeName : talk.senderName;
    sendTarget_ = TO_PERSON;
    showTarget();
    updateEditBox(whisperTarget_.c_str());
}

// --- Guild war

void NotificationLayer::showGuildMsgBox(std::uint8_t kind, std::uint8_t flag)
{
    struct Look {
        const char* title;
        const char* description;
        // These colours serve unless a look brings its own, as the lost war does.
        Color3 titleColor{255, 54, 1};
        Color3 color{253, 136, 0};
    };
    const auto lookOf = [&]() -> Look {
        if (kind == CHAT_WAR_DECLARED)
            return {"ui.guild.war.start.prepare.title", "ui.guild.war.start.prepare.des"};
        if (kind == CHAT_WAR_BEGUN)
            return {"ui.guild.war.start.title", "ui.guild.war.start.des"};
        if (flag == 1)
            return {"ui.guild.war.end.title.win", "ui.guild.war.end.des.win"};
        return {"ui.guild.war.end.title.lose", "ui.guild.war.end.des.lose", {15, 52, 230}, {30, 97, 223}};
    };
    Node* box = ui::find(content(), {kWarBox});
    const auto& history = layouts().history();
    // The end of a war is not announced on top of the battlefield scene; the other two notices
    // appear there too.
    const bool isOnBattlefield = !history.empty() && history.back().sceneTag == SCENE_GUILD_WAR;
    if (!box || (kind == CHAT_WAR_ENDED && isOnBattlefield))
        return;

    const Look look = lookOf();
    box->setVisible(true);
    ui::setText(box, {9000}, ui::localized(look.title));
    ui::setText(box, {9001}, ui::localized(look.description));
    ui::setColor(box, {9000}, look.titleColor);
    ui::setColor(box, {9001}, look.color);
    for (const int tag : {8000, 8001, 9000, 9001})
        if (Node* child = box->childByTag(tag)) {
            // A second notice can come while the first still shows. Its actions are stopped so
            // that two sequences do not work on the same node, and the opacity starts at 0 for the
            // fade. Each run lasts 0.3 + 3 + 0.1 = 3.4 seconds and then hides the child, not the
            // box.
            child->stopAll();
            child->setOpacity(0);
            child->run(engine::sequence(
                {engine::show(), engine::fadeIn(0.3f), engine::wait(3), engine::fadeOut(0.1f), engine::hide()}));
        }
}
