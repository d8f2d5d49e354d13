// Who the player is to others: name, face, frame, introduction, guild; and what a guest needs to come back elsewhere.
#include "GameContext.h"
#include "data/Contents.h"
#include "data/PlayerInfoMgr.h"
#include "engine/storage/Settings.h"
#include "engine/text/RichText.h"
#include "game/system/town/SystemLayer.h"
#include "lib/CLocalTimer.h"
#include "manager/FxWordFilter.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "manager/TutorialAndChat.h"
#include "net/AccountPassword.h"
#include "net/AccountRecords.h"
#include "net/ReplyIds.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <numeric>

using engine::Node;

namespace {

// Shows the player's profile in a popup and lets them change name, face, frame and introduction,
// or leave the guild. Each change opens a popup of its own, which checks what it can and sends a
// request; onProfileReply then closes that popup and redraws the profile beneath it. Popups are
// recognised by name, so a late answer does not close the wrong one. Guild data arrives separately
// through onGuildData, which redraws the profile or opens a guild scene, depending on who was
// waiting.
constexpr const char* kProfile = "ChangeProfileUI.xml";
constexpr const char* kNickName = "ChangeProfileNickNamePopup.xml";
// Only a name, given to a popup that changeIntroduction loads from another layout. onProfileReply,
// typedText and editBoxReturn tell popups apart by such names.
constexpr const char* kIntroduction = "Profile_introduce_change.xml";
constexpr const char* kFaces = "ChangeProfileImagePopup.xml";
constexpr const char* kFrames = "ChangeProfileImageFramePopup.xml";

constexpr int kFacesInRow = 5;

// "Name [Ann]": what stands in brackets is the player's own.
void setLine(Node* root, ui::Path path, const std::string& text, float size = 26)
{
    constexpr engine::Color3 gold{244, 196, 26}, value{254, 255, 255};
    LayoutManager::makeRichTextUI(ui::find<engine::RichText>(root, path), text, nullptr, gold, value, size);
}

template <class Value>
std::string valued(const char* key, const Value& value)
{
    // The brackets are what setLine's rich text sets apart: a level of 12 becomes the label
    // followed by " [12]".
    return ui::words(key) + text::format(" [%s]", value);
}

void fillInfo(Node* info, const Player& player)
{
    const auto* table = player.GetPlayerInfoMgr();
    const auto* level = table ? table->GetPlayerLevelInfo(static_cast<std::int16_t>(player.purse.level)) : nullptr;
    setLine(info, {9000}, valued("ui.profile.NickName", player.profile.nickName));
    setLine(info, {9001}, valued("ui.profile.Rank", std::to_string(player.purse.level)));
    ui::setText(info, {9002}, ui::words("ui.profile.Exp"));
    // Without a row for this level the name and rank are still shown, while the experience and the
    // hero level limit keep what the layout holds.
    if (!level)
        return;
    SystemLayer::showExperience(info);
    setLine(info, {9003}, valued("ui.profile.HeroMaxLevel", std::to_string(level->ssCharacterLevelMax)));
}

void fillIntroduction(Node* root, const Player& player)
{
    // Switching the feature off hides both the text and the button that edits it.
    const bool isOff = ui::isFeatureOff("social");
    ui::show(root, {30000, 10000}, !isOff);
    ui::show(root, {22007009}, !isOff);
    if (isOff)
        return;
    constexpr engine::Color3 white{254, 255, 255};
    ui::setRichText(root, {30000, 9006}, {{ui::words("ui.profile.introduce"), white}}, 20);
    ui::setRichText(root, {30000, 9007}, {{player.profile.introduce, white}}, 20);
}

void fillGuild(Node* box, const Player& player, const CGuildMgr* guilds)
{
    const bool isMember = player.isGuildMember();
    // Not simply the opposite of isMember: a player with a guild number who is not a member gets
    // neither the button to leave nor the one to join.
    const bool hasNone = player.guild.uniqueNumber == 0;
    // Bare labels come first, so the box reads properly when the guild's data is not there yet.
    // onGuildData causes another redraw, which fills in the values.
    setLine(box, {9000}, ui::words("ui.profile.GuildName"));
    setLine(box, {9001}, ui::words("ui.profile.GuildLevel"));
    setLine(box, {9002}, ui::words("ui.profile.GuildPos"));
    ui::show(box, {10000}, isMember);
    ui::show(box, {22007008}, isMember);
    ui::show(box, {22007007}, hasNone);
    ui::show(box, {8000}, hasNone);
    if (!isMember) {
        ui::setPicture(box, {8000}, "Kelda/image/face/emb_shape_0.png");
        return setLine(box, {9000}, valued("ui.profile.GuildName", ui::words("ui.profile.GuildNotJoin")));
    }
    ST_GuildData guild;
    if (!guilds || !guilds->GetGuildData(player.guild.uniqueNumber, guild))
        return;
    const EmblemIds emblems = {guild.emblems[0], guild.emblems[1], guild.emblems[2]};
    AbsLayer::makeEmblemBoxInfo(ui::find(box, {10000}), emblems.data());
    setLine(box, {9000}, valued("ui.profile.GuildName", guild.name));
    setLine(box, {9001}, valued("ui.profile.GuildLevel", std::to_string(guild.level)));
    setLine(box, {9002},
        valued("ui.profile.GuildPos", ui::words(text::format("ui.guild.position.%d", player.guild.position))));
}

void fillGuest(Node* box)
{
    const bool isGuest = engine::settings().getInt("strAccountType") == ACCOUNT_GUEST;
    // Other accounts have these hidden, and their credentials are not read at all.
    for (const int tag : {9000, 9001, 22007005})
        ui::show(box, {tag}, isGuest);
    if (!isGuest)
        return;
    const std::string id = AbsLayer::hub().storedGuestId();
    // The password is stored in encoded form under a key that starts with the region, and decoding
    // it takes the guest id as well. Both must belong to the same account.
    const std::string stored = engine::credentials().get(AbsLayer::hub().getRegionString() + ".strAccountEncodedPW");
    setLine(box, {9000}, valued("ui.profile.GuestID", id));
    setLine(box, {9001}, valued("ui.profile.GuestPW", LQuindle::decodePassword(id, stored)));
}

}

void SystemLayer::showExperience(Node* box)
{
    const auto* table = player() ? player()->GetPlayerInfoMgr() : nullptr;
    const int level = player() ? player()->purse.level : 0;
    const auto* info = table ? table->GetPlayerLevelInfo(static_cast<std::int16_t>(level)) : nullptr;
    if (!info)
        return;
    // The table holds the total experience at which a level begins, so the bar shows only what was
    // gained since. With 1250 in all, a level beginning at 1000 and 500 needed, it reads 250/500.
    const std::int64_t gained = player()->purse.exp - info->slAccrueExp;
    // At the top level a label replaces the numbers. Both texts are set each time, so one never
    // remains beside the other.
    const bool isTop = level > 0 && level >= table->GetMaxLevel();
    ui::setBar(box, {8001}, static_cast<double>(gained), info->slNeedExp);
    ui::setText(box, {9005}, isTop ? ui::words("ui.profile.MaxRank") : "");
    ui::setText(box, {9004}, isTop ? "" : text::format("%d/%d", gained, info->slNeedExp));
}

// --- The popup

void SystemLayer::makeChangeProfileUIPopup()
{
    pushPopup(kProfile);
    inPopup(22007002, [this](Node*) { makeChangeImagePopup(); });
    inPopup(22007003, [this](Node*) { makeChangeImageFramePopup(); });
    inPopup(22007004, [this](Node*) { changeNickName(); });
    inPopup(
        22007005, [this](Node*) { ui::toast(popupRoot(), {20000}, ui::words("ui.MessageText.profile.MemoryIDPW")); });
    onPopup(22007006, [] { layouts().GoInitScene(true); });
    onPopup(22007007, [this] {
        if (check_OpenContents(CONTENTS_GUILD, 0, toastBox()))
            openLater(SCENE_GUILD);
    });
    inPopup(22007008, [this](Node*) { leaveGuild(); });
    inPopup(22007009, [this](Node*) { changeIntroduction(); });
    // The answer comes back through onGuildData. Until then the update below shows whatever is
    // known already.
    hub().ZYRPlayer_PACKET_REQ_GUILD_DATA();
    updateChangeProfileUIPopup();
}

void SystemLayer::updateChangeProfileUIPopup()
{
    // Does nothing while another popup covers the profile, so whoever closes that popup has to
    // call this afterwards.
    if (!isTopPopup(kProfile) || !player())
        return;
    Node* root = popupRoot();
    const Player& owner = *player();
    ui::setPicture(root, {10000, 8000}, text::format("Kelda/image/face/a%d.png", owner.profile.profileImage));
    ui::setMaskPicture(
        root, {10000, 8001}, text::format("Kelda/image/mask/frame_profile_%d", owner.profile.frameIndex));
    fillInfo(ui::find(root, {30000}), owner);
    fillIntroduction(root, owner);
    fillGuild(ui::find(root, {40000}), owner, hub().GetGuildMgr());
    fillGuest(ui::find(root, {50000}));
}

// The popup that asked may be closed by now.
void SystemLayer::onProfileReply(const Packet& packet)
{
    static const std::map<std::uint16_t, const char*> askers = {{reply::NickNameChanged, kNickName},
        {reply::ProfileImageChanged, kFaces}, {reply::ProfileFrameChanged, kFrames},
        {reply::IntroductionChanged, kIntroduction}};
    constexpr int done = 1, taken = 2;
    // The result is the first number in the packet. Apart from 2 for a name already taken,
    // anything but 1 ends here without a message.
    const int result = packet.payloadReader().i32(0);
    const auto asker = askers.find(packet.id);
    // An id outside the map has no popup to close, so the profile is redrawn whatever the result
    // was.
    if (asker == askers.end()) // a guild was left
        return updateChangeProfileUIPopup();
    const bool isOpen = isTopPopup(asker->second);
    if (packet.id == reply::NickNameChanged && result == taken && isOpen)
        ui::toast(popupRoot(), {10000}, ui::words("ui.profile.MessageText.NickName.Error.Compare"));
    if (result != done)
        return;
    // Closing comes before the redraw, because updateChangeProfileUIPopup acts only when the
    // profile is on top.
    if (isOpen)
        popPopup(true);
    updateChangeProfileUIPopup();
    if (packet.id != reply::NickNameChanged)
        return;
    letDrag(true);
    // The wish to enter the arena is used up here, so a later change of name does not lead there
    // again.
    if (std::exchange(opensArenaAfterNickName_, false))
        openLater(SCENE_PVP_ENTER);
    else
        keeperVoice().playSystemMessage("nick_has_been_chaged");
}

// --- Name

void SystemLayer::changeNickName()
{
    // CanNickNameChange both decides whether the wait is over and fills in the price. A free
    // change goes straight to the name popup; a paid one first needs enough crystals, and having
    // exactly the price will do.
    int price = 0;
    if (!player()->CanNickNameChange(price))
        return ui::toast(popupRoot(), {20000}, ui::words("ui.profile.MessageText.NickName.Error.Time"));
    if (price == 0)
        return makeChangeNickNamePopup();
    if (player()->purse.crystals < price)
        return ui::toast(popupRoot(), {20000}, ui::words("ui.profile.MessageText.NickName.Error.Crytal", price));
    makeChangeNickNameCrystalFeePopup(price);
}

void SystemLayer::makeChangeNickNameCrystalFeePopup(int price)
{
    pushMessage("PopupOkCancel.xml", "ChangeProfileNickName_PopupOkCancel.xml",
        ui::words("ui.profile.NickNameChange.CrystalFee", price));
    // Agreeing to the fee only opens the name popup; no crystals are deducted here.
    onPopup(ui::kPopupOk, [this] { makeChangeNickNamePopup(); });
}

void SystemLayer::makeChangeNickNamePopup()
{
    askNickName(false);
}

void SystemLayer::askNickName(bool forArena)
{
    pushPopup(kNickName);
    // Set on every opening, so a wish left over from a cancelled attempt cannot carry over to an
    // ordinary change of name.
    opensArenaAfterNickName_ = forArena;
    inPopup(ui::kPopupOk, [this](Node*) { sendNickName(); });
    inPopup(ui::kPopupSecond, [this](Node*) {
        letDrag(true);
        popPopup(true);
    });
    Node* root = popupRoot();
    ui::show(root, {8000}, !forArena);
    ui::show(root, {9000}, forArena);
    ui::setText(root, {9000}, ui::words("ui.notice.create.nickname"));
    // Makes this layer the receiver of editBoxReturn, which shows what was typed.
    if (auto* box = ui::find<engine::EditBox>(root, {6000}))
        box->setDelegate(this);
}

void SystemLayer::sendNickName()
{
    const auto name = typedText();
    if (!name)
        return;
    const char* error = nullptr;
    // The checks stop at the first failure, and its word completes the key of the message. A name
    // that passes may still be refused as taken, which onProfileReply reports.
    if (!Player::CanNickNameChangeByLength(name->c_str()))
        error = "Length";
    else if (*name == player()->profile.nickName)
        error = "Compare";
    else if (CFxWordFilter::instanceBadWordNickName().check(*name)
        || CFxWordFilter::instanceBadWordChat().check(*name)
        || !StringManager::getUsableString(name->c_str(), false))
        error = "BadWord";
    if (error)
        ui::toast(popupRoot(), {10000}, ui::words(text::format("ui.profile.MessageText.NickName.Error.%s", error)));
    else
        hub().ZYRPlayer_PACKET_REQ_PROFILE_NICKNAME_CHANGE(name->c_str());
}

// --- Introduction

void SystemLayer::changeIntroduction()
{
    pushPopup("GuildChangeNoticePopup.xml");
    getPopup()->setName(kIntroduction);
    inPopup(ui::kPopupOk, [this](Node*) { sendIntroduction(); });
    ui::setText(popupRoot(), {9000}, ui::words("ui.profile.introduce.input"));
    if (auto* box = ui::find<engine::EditBox>(popupRoot(), {6000}))
        box->setDelegate(this);
}

void SystemLayer::sendIntroduction()
{
    const auto words = typedText();
    // Nothing typed means nothing sent, and the popup stays open.
    if (!words || words->empty())
        return;
    const bool isFine =
        !CFxWordFilter::instanceBadWordChat().check(*words) && StringManager::getUsableString(words->c_str(), true);
    if (isFine)
        hub().LZYRPlayer_PACKET_REQ_PROFILE_INTRODUCE_CHANGE(words->c_str());
    else
        ui::toast(popupRoot(), {10000}, ui::words("ui.profile.MessageText.NickName.Error.BadWord"));
}

std::optional<std::string> SystemLayer::typedText()
{
    auto* box = ui::find<engine::EditBox>(popupRoot(), {6000});
    const std::string typed = box ? box->text() : "";
    // Text the font cannot draw is refused. A popup without an edit box counts as empty text, not
    // as a refusal, so callers must handle an empty string as well.
    if (!box || LayoutManager::checkEnableFontChar(ui::find<engine::Label>(box, {9000}), typed))
        return typed;
    // The box is emptied, so the same unusable text is not met again on the next try. Only the
    // name popup says why.
    box->setText({});
    if (isTopPopup(kNickName))
        ui::toast(popupRoot(), {10000}, ui::words("ui.profile.MessageText.NickName.Error.BadWord"));
    return std::nullopt;
}

void SystemLayer::editBoxReturn(engine::EditBox* box)
{
    const auto typed = typedText();
    if (!typed)
        return;
    // Leaving the edit box only previews the text: an introduction goes to a separate green field,
    // a name to the label inside the box. Sending waits for the OK button.
    if (isTopPopup(kIntroduction))
        ui::setRichText(popupRoot(), {9001}, {{*typed, ui::kGreen}}, 22);
    else
        ui::setText(box, {9000}, *typed);
}

// --- Face

void SystemLayer::makeChangeImagePopup()
{
    pushPopup(kFaces);
    std::vector<int> heroes; // as they stand now: the player's own list may be loaded anew meanwhile
    const CharacterMgr& owned = player()->characters();
    for (int i = 0; i < owned.GetCharacterCount(); ++i)
        heroes.push_back(int{owned.GetCharacterList()[i].id});
    // Rounds up to whole rows: 12 heroes give (12 + 4) / 5 = 3 rows, and none give 0.
    const std::size_t rows = (heroes.size() + kFacesInRow - 1) / kFacesInRow;
    // The list is captured by copy, so the rows can still be filled after this method has
    // returned.
    ui::fillTable(popupRoot(), {550000}, rows, [heroes](Node& row, int index) {
        for (int place = 0; place < kFacesInRow; ++place) {
            const auto number = static_cast<std::size_t>(index * kFacesInRow + place);
            // In row 2, place 1 is number 11, the last of 12 heroes; place 2 falls past the end
            // and is hidden. A hero who has meanwhile left the player's list is hidden too.
            const ST_Character* hero = number < heroes.size() ? player()->GetCharacter(heroes[number]) : nullptr;
            Node* box = ui::find(&row, {(place + 1) * 10000});
            ui::show(box, {}, hero);
            if (!hero)
                continue;
            LayoutManager::makeCharacterBoxUI(
                box, hero->id, hero->reinforcementRank, hero->star, hero->level, 8000, 8001, 8002, 9000);
            // Has to follow makeCharacterBoxUI, which is given 8001 as well; here every face gets
            // the same frame.
            ui::setMaskPicture(box, {8001}, "Kelda/image/mask/frame_reinforcement_4");
            // Buttons in one column share a number across all rows, so the hero's id travels on
            // the button itself. The handler below reads it from the sender.
            if (Node* button = ui::find(box, {ui::kPopupOk + place}))
                button->setUserWord(hero->id);
        }
    });
    for (int place = 0; place < kFacesInRow; ++place)
        inPopup(ui::kPopupOk + place, [](Node* sender) {
            if (sender->userWord() > 0)
                hub().ZYRPlayer_PACKET_REQ_PROFILE_IMAGE_CHANGE(static_cast<int>(sender->userWord()));
        });
}

// --- Frame

namespace {

constexpr int kFrameRows = 7; // 0 and 1 are the headers of what is open and what is locked

std::array<bool, kFrameRows> openFrames(const Player& player)
{
    const int vip = player.GetVIPLevel();
    const bool isChampion = player.getIsPVP1ChampionTrophy_Has() || player.getIsPVP2ChampionTrophy_Has();
    // Row 2 is the first frame, open to all, and frame n stands in row n + 2. The first header
    // counts as open and the second as locked, which lets the sorting put each at the head of its
    // group.
    return {true, false, true, vip >= 4, vip >= 6, vip >= 11, isChampion};
}

}

// Open frames stand on top; the first header keeps its place and the others are stacked up from the bottom.
void SystemLayer::makeChangeImageFramePopup()
{
    constexpr int frames = 5;
    pushPopup(kFrames);
    for (int frame = 0; frame < frames; ++frame)
        inPopup(ui::kPopupOk + frame, [this, frame](Node*) { chooseFrame(frame); });
    Node* list = ui::find(popupRoot(), {10000, 10000});
    const auto isOpen = openFrames(*player());
    std::vector<int> order(kFrameRows);
    std::iota(order.begin(), order.end(), 0);
    // Must be stable, or a header could land behind its own frames. At VIP level 5 without a
    // trophy the order becomes 0, 2, 3, 1, 4, 5, 6.
    std::stable_partition(order.begin(), order.end(), [&](int row) { return isOpen[static_cast<std::size_t>(row)]; });
    // Headers are left out; an open frame loses the part tagged 8001.
    for (const int row : order)
        if (row > 1 && isOpen[static_cast<std::size_t>(row)])
            ui::hide(list, {(row + 1) * 10000, 8001});
    float height = 0;
    // Walks from the last row up and stops short of the first header. Half the height is added
    // because a node is placed by its middle: two rows of 40 stand at 20 and 60.
    for (auto row = order.rbegin(); row != std::prev(order.rend()); ++row)
        if (Node* node = ui::find(list, {(*row + 1) * 10000})) {
            node->setY(height + node->height() / 2);
            height += node->height();
        }
}

void SystemLayer::chooseFrame(int frame)
{
    constexpr int championsFrame = 4;
    // Locked frames can be pressed too, and this check decides between sending the request and
    // giving the reason. The offset of 2 skips the headers.
    if (openFrames(*player())[static_cast<std::size_t>(frame + 2)])
        return hub().ZYRPlayer_PACKET_REQ_PROFILE_IMAGEFRAME_CHANGE(static_cast<std::uint8_t>(frame));
    std::string reason = ui::words("ui.MessageText.profile.VIPCondition");
    if (frame == championsFrame) {
        // The hour is kept among the texts as a server hour, so it is read as a number and
        // converted to the device's own before it goes into the message.
        const int hour = std::atoi(ui::words("ui.MessageText.profile.PVPCondition.H").c_str());
        reason = ui::words("ui.MessageText.profile.PVPCondition",
            CLocalTimer::getCurrentDeviceDisplayHourfromServerHour(hour, nullptr));
    }
    ui::toast(popupRoot(), {20000}, reason);
}

// --- Guild

void SystemLayer::leaveGuild()
{
    ST_GuildData guild;
    if (!hub().GetGuildMgr() || !hub().GetGuildMgr()->GetGuildData(player()->guild.uniqueNumber, guild))
        return;
    // A master can leave only as the last member; with others still in the guild the request is
    // refused.
    if (player()->guild.position == GUILD_MASTER && guild.memberCount > 1)
        return ui::toast(popupRoot(), {20000}, ui::words("ui.guild.leave.err"));
    pushMessage("PopupOkCancel.xml", "Guild_Withdrawl_Ok_Cancel.xml", ui::words("ui.guild.leave.des", guild.name));
    onPopup(ui::kPopupOk, [] { hub().ZYRPlayer_PACKET_REQ_GUILD_WITHDRAWL(); });
}

// Asked for on entry to know the guild, by the profile to show it, and by the guild's house to go in.
void SystemLayer::onGuildData()
{
    // The order decides who gets the answer. The request made on entry is settled first and only
    // once, then an open profile takes it, and only otherwise does it open a guild scene.
    if (std::exchange(isGuildAskedOnEntry_, false))
        return;
    // Looks the profile up by name, not just on top, so an answer that arrives while another popup
    // covers it does not carry the player off to the guild.
    if (getPopupByName(kProfile))
        return updateChangeProfileUIPopup();
    const bool goesToRaid = std::exchange(goesToRaid_, false); // not on a later visit either
    if (player() && player()->isGuildMember())
        openLater(SCENE_GUILD_MAIN, goesToRaid ? "go_raid" : nullptr);
    else
        openLater(SCENE_GUILD);
}
