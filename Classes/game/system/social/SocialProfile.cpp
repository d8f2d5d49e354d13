// The friends screen: another player's profile, and what can be done with him.
#include "GameContext.h"
#include "data/MapInfoMgr.h"
#include "game/system/social/Letter.h"
#include "game/system/social/SocialLayer.h"
#include "manager/TutorialAndChat.h"
#include "player/Player.h"
#include "ui/Opponents.h"

namespace {

constexpr int kWhisper = 22007002;
constexpr int kWrite = 22007003;
constexpr int kPractice = 22007004;
constexpr int kRemove = 22007005;
constexpr float kLineSize = 20;
constexpr engine::Color3 kGuildColor{244, 196, 26};

// Puts two coloured runs on one line, the label in white and the value in brackets after three
// spaces, so a value of 35 reads "   [35]" behind its label. The key is localized here but the
// value is not, so callers localize it themselves where it needs it.
void setLine(engine::Node* root, int tag, const std::string& key, const std::string& value, engine::Color3 color)
{
    ui::setRichText(
        root, {tag}, {{ui::localized(key), ui::kWhite}, {text::format("   [%s]", value), color}}, kLineSize);
}

// Gives empty text when there is no map manager, when the id is unknown, or when the map belongs
// to no chapter above 0.
std::string mapName(int mapId)
{
    const Player& me = *AbsLayer::player();
    const CMapInfo* map = me.GetMapInfoMgr() ? me.GetMapInfoMgr()->findMapInfo(mapId) : nullptr;
    // The chapter stays 0 unless the map was found, so the test for a chapter above 0 also
    // guarantees that map is not null when its name is read.
    const int chapter = map ? me.Get_ChapterID_byMapUniqueNumber(mapId) : 0;
    return chapter > 0 ? ui::words("ui.unlock.contents.type.1", chapter, ui::localized(map->getEngName())) : "";
}

std::string rankText(int rank)
{
    // Rank 0 means that there is none and shows as "-", but the localized suffix follows in both
    // cases.
    return (rank == 0 ? "-" : std::to_string(rank)) + ui::localized("ui.rank");
}

void fillGuild(engine::Node* root, const ST_PlayerSpecific& profile)
{
    // Position 0 stands for no guild. The name line then says so, and the line for the position is
    // hidden instead of being left with an old value.
    const bool isMember = profile.guildPosition != 0;
    if (!isMember)
        setLine(root, 9002, "ui.profile.GuildName", ui::localized("ui.profile.GuildNotJoin"), kGuildColor);
    else
        setLine(root, 9002, "ui.profile.GuildName", profile.guildName, kGuildColor);
    ui::show(root, {9003}, isMember);
    // The position picks the text key: 2 leads to "ui.guild.position.2".
    if (isMember)
        setLine(root, 9003, "ui.profile.GuildPos",
            ui::localized(text::format("ui.guild.position.%d", profile.guildPosition)), kGuildColor);
}

}

void SocialLayer::showProfile(ST_PlayerSpecific profile)
{
    // Kept in the layer because the button handlers below run long after this call has returned,
    // when the profile passed in is gone.
    shown_ = profile.player;
    if (shown_.uniqueNumber == player()->profile.uniqueNumber)
        return;
    // A profile that arrives while this popup is on top refills it, so a second one is not stacked
    // over it.
    if (!isTopPopup(kProfile))
        pushPopup(kProfile);
    fillProfile(popupRoot(), profile);

    // Emptied first, so that a profile failing the check below leaves no opponent behind from the
    // one shown before.
    opponent_.reset();
    if (shown_.uniqueNumber >= 0 && shown_.level >= 1 && shown_.nickName[0]) {
        opponent_.emplace();
        opponent_->player = shown_;
        opponent_->guild = profile.guildName;
        opponent_->rank = profile.teamBattleRecord;
        std::copy(std::begin(profile.team), std::end(profile.team), opponent_->heroes.begin());
    }
    // Has to come after opponent_ is settled, because both the practice button and the waiting
    // time are worked out from it.
    updateSocialUserInfoPopup_PVPPracticeInfo();

    // Whispering needs the other player online. Writing and removing depend on the relation alone,
    // so they also work while he is away.
    ui::enable(popupRoot(), {kWhisper}, profile.isOnline == 1);
    ui::enable(popupRoot(), {kWrite}, profile.isRelated != 0);
    ui::enable(popupRoot(), {kRemove}, profile.isRelated != 0);
    inPopup(kWhisper, [this](Node*) {
        if (ChatOverlay* chat = chatOverlay())
            chat->sendPersonalChat(shown_.nickName);
    });
    inPopup(kWrite, [this](Node*) { letter::write(*this, shown_); });
    inPopup(kPractice, [this](Node*) { openTeamScreen({.kind = BATTLE_PRACTICE, .caller = this}); });
    inPopup(kRemove, [this](Node*) { askToRemove(); });
}

// The same tags, such as 9000 and 9001, occur under several branches of the popup. Each branch is
// therefore looked up first and the texts are set relative to it.
void SocialLayer::fillProfile(Node* root, const ST_PlayerSpecific& profile)
{
    ui::showPlayer(root, profile.player, {.face = 8002, .frame = 8003, .level = -1, .name = -1});
    Node* about = ui::find(root, {10000});
    setLine(about, 9000, "ui.profile.NickName", profile.player.nickName, ui::kWhite);
    setLine(about, 9001, "ui.profile.Rank", std::to_string(profile.player.level), ui::kWhite);
    fillGuild(about, profile);
    ui::setText(about, {9004}, ui::lastSeen(profile.isOnline == 1, profile.lastLogin));

    Node* deeds = ui::find(root, {20000});
    ui::setText(deeds, {9000}, mapName(profile.lastMap));
    ui::setText(deeds, {9001}, mapName(profile.lastHeroMap));
    ui::setText(deeds, {9002}, rankText(profile.teamBattleRecord));
    ui::setText(deeds, {9003}, rankText(profile.secondRank));
    // The same 0 that rankText shows as "-" appears here as a localized text.
    if (profile.teamBattleRecord != 0)
        setLine(deeds, 9004, "ui.profile.rank.teambattle", std::to_string(profile.teamBattleRecord), ui::kWhite);
    else
        setLine(deeds, 9004, "ui.profile.rank.teambattle", ui::localized("ui.setting.not.have"), ui::kWhite);
    ui::setText(root, {40000, 9000}, profile.introduction);

    Node* team = ui::find(root, {30000});
    for (int place = 0; place < kDeckSize; ++place) {
        // Places count from 0 but boxes from 10000, so place 0 fills box 10000 and place 2 fills
        // box 30000.
        Node* box = ui::find(team, {(place + 1) * 10000});
        ui::show(box, {}, profile.team[place].id > 0);
        // An id of 0 or below marks an empty place, whose box is hidden and not filled.
        if (profile.team[place].id > 0)
            ui::showHero(box, profile.team[place]);
    }
    ui::setText(team, {9000},
        text::format("%s    [%d]", ui::localized("ui.pvp.enemy.info.cur.force"), ui::battlePower(profile.team)));
}

void SocialLayer::updateSocialUserInfoPopup_PVPPracticeInfo()
{
    // Looked up by name and not as the top popup, so it can be refreshed under another one.
    // Without a root there is nothing to update.
    Node* root = ui::find(getPopupByName(kProfile), {ui::kPopupRoot});
    if (!root)
        return;
    // The optional is tested before it is read. An opponent whose heroes add up to no battle power
    // can't be practised against.
    const bool isStrong = opponent_ && ui::battlePower(opponent_->heroes) > 0;
    // Without a usable opponent the wait stays 0, so the text is cleared and isStrong alone keeps
    // the button off. With one and a wait of 90, the button is off and the time left is shown.
    const long wait = isStrong ? ui::practiceWait(opponent_->player.uniqueNumber) : 0;
    ui::enable(root, {kPractice}, isStrong && wait == 0);
    ui::setText(
        root, {ui::kText}, wait > 0 ? ui::words("ui.pvp.practice.lefttime", GetTimeString(wait, 2, false, 0)) : "");
}

void SocialLayer::askToRemove()
{
    pushMessage("PopupOkCancel.xml", "Friends_Withdrawl_PopupOkCancel.xml",
        ui::words("ui.social.friend.withdrawal", std::string(shown_.nickName)), {ui::kPopupClose, ui::kPopupOk});
    // The request goes out only on OK, and the number is read from shown_ at that moment, not when
    // the question was opened.
    onPopup(ui::kPopupOk,
        [this] { hub().LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_WITHDRAW(std::int64_t{shown_.uniqueNumber}); });
}

void SocialLayer::onLetterSent(bool isSent)
{
    // The letter popup goes first, so that the profile beneath it can be the top one when the next
    // test is made. If something else is on top, no answer is shown.
    if (isTopPopup(letter::kToOne))
        popPopup(true);
    if (isTopPopup(kProfile))
        ui::toast(popupRoot(), {100000}, letter::answer(isSent));
}
