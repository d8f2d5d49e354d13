#include "game/system/social/MissionLayer.h"

#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/HistoricalArchiveInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/MissionInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "game/system/items/ItemSources.h"
#include "game/system/social/GoalReward.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kReceive = 2007002;
constexpr int kUnfinished = 2007003;
constexpr int kMissionTab = 3007002;
constexpr int kMarshal = 11000000;
constexpr int kFirstHero = 22007004;
constexpr int kHeroes = 6;
constexpr int kLastType = 16;
constexpr int kThanks = 17; // three lines of them

constexpr const char* kCollectionPopup = "PopupCollection.xml";

enum MissionType {
    OWNED_HEROES = 1,
    GRADES = 2,
    LEVEL = 3,
    LEVEL_TOO = 4,
    MAP = 5,
    HERO_MAP = 6,
    EQUIPMENT = kMissionEquipReinforcement,
    ONCE_MORE = kMissionHeroMapRetry,
    MAP_FIRST = 13, // these two are listed before all others once they are done
    MAP_BEFORE_ALL = 14,
};

Player& me()
{
    return *AbsLayer::player();
}

const ST_MissionInfo* missionInfo(const MissionLayer::ST_Mission_Display& mission)
{
    const auto* table = AbsLayer::player() ? me().GetMissionInfoMgr() : nullptr;
    return table ? table->GetMissionInfo(mission.type, mission.index) : nullptr;
}

// "Once More" is offered for maps that the hero-map chain has passed.
bool isOffered(const ST_MissionInfo& info)
{
    return info.ucMissionType != ONCE_MORE || me().HasHeroMapMissionPassed(info.slMissionClearCondition);
}

int rankOf(const MissionLayer::ST_Mission_Display& mission)
{
    constexpr int places[kLastType + 1] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 13, 14, 15, 16, 11, 12};
    if (mission.isReceivable && mission.type == MAP_BEFORE_ALL)
        return -100;
    if (mission.isReceivable && mission.type == MAP_FIRST)
        return -99;
    return places[mission.type] - (mission.isReceivable ? 50 : 0);
}

struct Progress {
    std::string description;
    int current = 0;
    int needed = 0;
};

Progress progressOf(const MissionLayer::ST_Mission_Display& mission, const ST_MissionInfo& info)
{
    const std::string text = ui::localized(info.cstrMissionDescription);
    const int condition = info.slMissionClearCondition;
    const int param = info.ucMissionClearParam;
    int current = 0;
    switch (mission.type) {
    case OWNED_HEROES:
        me().Get_checkGetCharacterMission(condition, &current);
        return {text::format(text, condition), current, condition};
    case GRADES:
        me().Get_CheckReinforcementCharacterMission(param, condition, &current);
        return {
            text::format(text, ui::localized(text::format("reinforcement.%d", param)), condition), current, condition};
    case LEVEL:
    case LEVEL_TOO:
        me().Get_CheckPlayerLevelUpMission(condition, &current);
        return {text::format(text, condition), current, condition};
    case EQUIPMENT:
        return {text::format(text, condition), mission.counter, condition};
    case MAP:
    case HERO_MAP:
    case MAP_FIRST:
    case MAP_BEFORE_ALL:
    case ONCE_MORE: {
        const CMapInfo* map = me().GetMapInfoMgr() ? me().GetMapInfoMgr()->findMapInfo(condition) : nullptr;
        const std::string description = map
            ? text::format(text, me().Get_ChapterID_byMapUniqueNumber(condition), ui::localized(map->getEngName()))
            : "";
        if (mission.type == ONCE_MORE)
            return {description, mission.counter, param};
        return {description, me().Get_CheckClearMapMission(condition), 1};
    }
    default:
        me().Get_CheckEvolutionCharacterMission(param, condition, &current);
        return {text, current, condition};
    }
}

ST_Point shownReward(ST_Point reward)
{
    fitPlayerExpReward(me().GetPlayerInfoMgr(), me().purse.exp, reward);
    return reward;
}

// --- Collection

const ST_HistoricalArchiveInfo* archiveInfo(int type, int level)
{
    const auto* table = AbsLayer::player() ? me().GetHistoricalArchiveInfoMgr() : nullptr;
    return table ? table->GetHistoricalArchiveInfo(static_cast<std::uint8_t>(type), static_cast<std::uint8_t>(level))
                 : nullptr;
}

int levelOf(int type)
{
    const auto* status = me().historicalArchive().GetHistoricalArchiveStatus(type);
    return status ? status->level : 0;
}

bool isFinished(int type, int level)
{
    return me().historicalArchive().GetHistoricalArchiveComplete(type, level)
        && me().historicalArchive().GetPercentHistoricalArchive(type) == 100;
}

std::string stepPicture(int level)
{
    return text::format("Kelda/ko/image/mask/collection_step_%d", level);
}

}

void MissionLayer::install()
{
    screenServices().missionsHaveReward = hasUnReceivedReward;
}

MissionLayer::~MissionLayer()
{
    if (isTutorialPaused_)
        tutorial().resumeProc();
}

void MissionLayer::initDisplayData(std::vector<ST_Mission_Display>& list)
{
    list.clear();
    if (!player() || !me().GetMissionInfoMgr())
        return;
    for (int type = 1; type <= kLastType; ++type) {
        const CMissionMgr& missions = me().missions();
        ST_Mission_Display mission{static_cast<std::uint8_t>(type),
            static_cast<std::uint8_t>(missions.GetCurrentMissionIndex(type)), missions.GetMissionClearCount(type),
            false};
        const ST_MissionInfo* info = missionInfo(mission);
        if (!info || !isOffered(*info))
            continue;
        ST_Point first, second;
        mission.isReceivable = me().Get_Mission_RewardReceive(type, mission.index, mission.counter, first, second);
        list.push_back(mission);
    }
    std::stable_sort(list.begin(), list.end(), [](const auto& a, const auto& b) { return rankOf(a) < rankOf(b); });
}

bool MissionLayer::hasUnReceivedReward()
{
    std::vector<ST_Mission_Display> missions;
    initDisplayData(missions);
    return std::any_of(missions.begin(), missions.end(), [](const auto& each) { return each.isReceivable; })
        || (player() && me().historicalArchive().IsHistoricalArchiveComplete());
}

// --- The screen

void MissionLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    constexpr int greetings = 2, ownEntry = 23007007;
    buildScreen(view, menu, "MissionUI.xml");
    effects().LoadXML("e/effect_npc_mission.xml");
    const auto marshal = effects().startLoop("e/effect_npc_mission.xml", "effect_npc_mission");
    if (Node* holder = ui::find(view, {10000, 10000, 8002}); holder && marshal)
        holder->add(marshal);
    ui::setText(view, {10000, 10000, 30000, 9001}, ui::words("ui.collection.info.text"));
    ui::setText(view, {10000, 10000, 30000, 9002}, ui::words("ui.collection.progress.text"));
    _showMissionDLG(false);
    Node* entry = ui::find(getRightTopMenu(), {10000, 20000, 40000});
    ui::enable(entry, {ownEntry}, false);
    ui::show(entry, {8001});
    say(engine::random31() % greetings);
}

void MissionLayer::say(int line)
{
    CNpcChatMgr::getInstance()->UI_setNpcString(CNpcChatMgr::MISSION, line, ui::find(getView(), {10000, 10000, 9000}));
}

void MissionLayer::_showNotiButton()
{
    Node* page = ui::find(getView(), {10000, 10000});
    ui::show(
        page, {8004}, std::any_of(missions_.begin(), missions_.end(), [](const auto& m) { return m.isReceivable; }));
    ui::show(page, {8005}, me().historicalArchive().IsHistoricalArchiveComplete());
}

void MissionLayer::_showMissionDLG(bool collection)
{
    isCollection_ = collection;
    Node* page = ui::find(getView(), {10000, 10000});
    for (const int tag : {20000, 500000})
        ui::show(page, {tag}, !collection);
    ui::show(page, {30000}, collection);
    ui::chooseTab(page, {}, kMissionTab, 2, collection);
    reloadData(collection);
}

void MissionLayer::reloadData(bool collection)
{
    if (!player())
        return;
    updateTopMenuData(nullptr);
    initDisplayData(missions_);
    _showNotiButton();
    Node* page = ui::find(getView(), {10000, 10000});
    if (!collection) {
        ui::refillTable(page, {500000}, missions_.size(), [this](Node& row, int index) {
            if (static_cast<std::size_t>(index) < missions_.size())
                fillMission(row, missions_[index]);
        });
        return;
    }
    const int percent = me().historicalArchive().GetTotalPercentHistoricalArchive();
    ui::setBar(page, {30000, 8001}, percent, 100);
    ui::setText(page, {30000, 9000}, text::format("%d %%", percent));
    ui::setText(page, {30000, 9003}, text::format("x%d", me().GetPointValue(POINT_COLLECTION_MEDAL)));
    const auto* table = me().GetHistoricalArchiveInfoMgr();
    ui::refillTable(page, {30000, 510000}, table ? table->GetHistoricalArchiveInfoTypeCount() : 0,
        [this](Node& row, int type) { fillArchive(row, type); });
}

// --- Missions

void MissionLayer::fillMission(Node& row, const ST_Mission_Display& mission)
{
    const ST_MissionInfo* info = missionInfo(mission);
    if (!info)
        return;
    const Progress progress = progressOf(mission, *info);
    const bool isDone = progress.current >= progress.needed;
    ui::setText(&row, {9000}, ui::localized(info->cstrMissionTitle));
    ui::setText(&row, {9001}, progress.description);
    ui::setText(&row, {9002}, text::format("%d/%d", progress.current, progress.needed));
    const auto show = [&row](ui::Path place, int words, const ST_Point& reward) {
        Node* box = ui::find(&row, place);
        ui::show(box, {}, reward.value > 0);
        if (reward.value > 0)
            ui::showReward(box, shownReward(reward), {.count = 0});
        ui::setText(&row, {words}, reward.value > 0 ? text::format("x%d", int{shownReward(reward).value}) : "");
    };
    show({10000}, 9003, info->rewards[0]);
    show({20000}, 9003, info->rewards[0]);
    show({30000}, 9004, info->rewards[1]);
    ui::show(&row, {8005}, isDone);
    ui::show(&row, {kReceive}, isDone);
    ui::show(&row, {kUnfinished}, !isDone);
}

void MissionLayer::menuCallbackTableViewCell(Node* button)
{
    constexpr int firstRefusal = 20, refusals = 2;
    const auto row = static_cast<std::size_t>(ui::rowOf(button));
    if (row >= missions_.size())
        return;
    const ST_Mission_Display mission = missions_[row];
    ST_Point rewards[2];
    if (!me().Get_Mission_RewardReceive(mission.type, mission.index, mission.counter, rewards[0], rewards[1])) {
        ui::toast(getView(), {10000, 20000}, ui::words("ui.Mission.Error"));
        return say(firstRefusal + engine::random31() % refusals);
    }
    for (const ST_Point& reward : rewards)
        if (reward.value > 0
            && !check_PointOver(reward.type, reward.value, reward.param, ui::find(getView(), {10000, 20000})))
            return;
    asked_ = mission;
    levelBefore_ = me().purse.level;
    isTutorialPaused_ = true;
    tutorial().pauseProc(true);
    hub().ZYRPlayer_PACKET_REQ_MISSION_REWARD_RECEIVE(mission.type);
}

void MissionLayer::onMissionRewarded(bool isDone)
{
    if (std::exchange(isTutorialPaused_, false))
        tutorial().resumeProc();
    const ST_Mission_Display mission = std::exchange(asked_, {});
    const int level = std::exchange(levelBefore_, 0);
    const ST_MissionInfo* info = missionInfo(mission);
    if (!info)
        return;
    const std::string title = ui::localized(info->cstrMissionTitle);
    ST_Point first, second;
    if (!isDone || !me().Mission_RewardReceive(mission.type, first, second)) // only the server knows what there is
        return hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    showGoalReward(*this, title, first, second, level, [this] {
        reloadData(false);
        say(kThanks + engine::random31() % 3);
    });
}

// --- The collection

void MissionLayer::fillArchive(Node& row, int type)
{
    const int level = levelOf(type);
    const ST_HistoricalArchiveInfo* record = archiveInfo(type, level);
    const int percent = me().historicalArchive().GetPercentHistoricalArchive(type);
    ui::setText(&row, {9000}, ui::localized(text::format("historyRecord.%d", type)));
    ui::setMaskPicture(&row, {8003}, stepPicture(level));
    ui::setBar(&row, {8005}, percent, 100);
    ui::setText(&row, {9005}, text::format("%d %%", percent));
    ui::show(&row, {8007}, isFinished(type, level));
    if (Node* button = ui::find(&row, {kReceive}))
        button->setUserWord(type);
    if (!record)
        return;
    for (int i = 0; i < static_cast<int>(record->reward.size()); ++i) {
        const ST_Point& reward = record->reward[i];
        ui::showReward(ui::find(&row, {8010 + i}), reward, {.count = 0});
        ui::setText(&row, {9002 + i}, reward.type != POINT_NONE ? text::format("x%d", int{reward.value}) : "");
    }
    fillHeroes(row, *record, false);
}

// Who is missing, or not yet good enough, is a grey shape.
void MissionLayer::fillHeroes(Node& boxes, const ST_HistoricalArchiveInfo& record, bool showsGrade)
{
    constexpr engine::Color3 shade{80, 80, 80};
    for (int slot = 0; slot < kHeroes; ++slot) {
        const int id = std::max(record.char_id[slot], 0);
        Node* box = ui::find(&boxes, {(slot + 1) * 10000});
        ui::show(box, {}, id > 0);
        if (!box || id <= 0)
            continue;
        const ST_Character* hero = me().GetCharacter(id);
        const bool isThere = hero && hero->star >= record.need_star[slot];
        const int grade = hero && (isThere || showsGrade) ? hero->reinforcementRank : 0;
        LayoutManager::makeCharacterBoxUI(box, id, grade, record.need_star[slot], 1, 8000, 8001, 8002, 0);
        for (const int part : {8000, 8001, 8002})
            ui::setColor(box, {part}, isThere ? ui::kWhite : shade);
    }
}

void MissionLayer::_showCollectionInfo(int type)
{
    constexpr int withSevenStars = 6;
    const int level = levelOf(type);
    const ST_HistoricalArchiveInfo* record = archiveInfo(type, level);
    const auto* heroes = me().GetCharacterInfoMgr();
    if (!record || !heroes)
        return;
    archive_ = type;
    sounds().playEffect(SoundManager::BUTTON_TOUCH);
    pushPopup(
        heroes->GetCharacterEvolutionInfoCount() > withSevenStars ? "PopupCollection_7star.xml" : kCollectionPopup);
    getPopup()->setName(kCollectionPopup);
    for (int slot = 0; slot < kHeroes; ++slot)
        inPopup(kFirstHero + slot, [this, slot](Node*) { showSoulItemInfo(slot); });
    inPopup(ui::kPopupClose, [this](Node*) { closeCollection(); });
    onPopupBack([this] { closeCollection(); });

    Node* root = popupRoot();
    const int percent = me().historicalArchive().GetPercentHistoricalArchive(type);
    ui::setMaskPicture(root, {10000, 8005}, text::format("Kelda/ko/image/mask/collection.title.%d", type));
    ui::setMaskPicture(root, {10000, 8002}, stepPicture(level));
    ui::setPicture(root, {10000, 8003}, text::format("Kelda/image/mask/collection_step_%d_%d.png", level, level));
    ui::show(root, {10000, 8003}, isFinished(type, level));
    ui::setBar(root, {10000, 8006}, percent, 100);
    ui::setText(root, {10000, 9001}, text::format("%d %%", percent));
    ui::setText(root, {10000, 9002}, ui::words("ui.collection.complete.percent"));
    for (int i = 0; i < static_cast<int>(record->reward.size()); ++i) {
        const ST_Point& reward = record->reward[i];
        ui::showReward(ui::find(root, {30000, 8002 + i}), reward, {.count = 0});
        ui::setText(root, {30000, 9000 + i}, reward.type != POINT_NONE ? text::format("x%d", int{reward.value}) : "");
    }
    fillHeroes(*ui::find(root, {10000}), *record, true);
    fillSteps(*ui::find(root, {20000}), type, level);
}

// The way from the first stars to the last: what lies behind is lit.
void MissionLayer::fillSteps(Node& steps, int type, int level)
{
    constexpr engine::Color3 colors[] = {
        {255, 255, 55}, {0, 255, 0}, {0, 0, 255}, {255, 0, 255}, {255, 255, 0}, {243, 62, 12}, {115, 19, 183}};
    constexpr float whole = 11; // a joint's length in its own pictures
    const auto picture = [](const char* pattern, int step) { return text::format(pattern, step, step, step); };
    const int percent = me().historicalArchive().GetPercentHistoricalArchive(type);
    const int count = me().GetCharacterInfoMgr()->GetCharacterEvolutionInfoCount();
    bool isFirst = true;
    for (int step = 0; step < count; ++step) {
        const ST_HistoricalArchiveInfo* record = archiveInfo(type, step);
        Node* node = ui::find(&steps, {(step + 1) * 10000});
        ui::show(node, {}, record && record->need_star[0] != 0);
        if (!node || !record || record->need_star[0] == 0)
            continue;
        const bool isPassed = step < level;
        const bool isReached = step <= level;
        const bool isDone = isPassed || isFinished(type, step);
        ui::setPicture(node, {8001}, picture("Kelda/image/mask/collection_step_%d_%d.png", step));
        ui::setPicture(node, {8002}, picture("Kelda/image/mask/collection_step_%d_%d_%d.png", step));
        ui::setPicture(node, {8003}, picture("Kelda/image/mask/collection_step_%d_%d_on.png", step));
        ui::setMaskPicture(node, {8000}, stepPicture(step));
        ui::show(node, {8002}, isReached);
        ui::show(node, {8003}, isDone || (step == level && percent == 100));
        ui::show(node, {8004}, isDone);
        const bool hasJoint = !std::exchange(isFirst, false);
        ui::show(node, {8001}, hasJoint && isReached);
        if (Node* joint = ui::find(&steps, {7999 + step}); joint && hasJoint) {
            joint->setVisible(isReached);
            joint->setColor(colors[std::min<std::size_t>(step, std::size(colors) - 1)]);
            joint->setScaleX(step == level ? static_cast<float>(percent) * whole / 100 : whole);
        }
        if (step == level && percent == 100 && !isDone)
            claim(ui::find(node, {8004}), type, level);
    }
}

void MissionLayer::claim(Node* stamp, int type, int level)
{
    if (!stamp)
        return;
    stamp->setVisible(true);
    stamp->setOpacity(0);
    stamp->setScale(3);
    stamp->run(engine::sequence({
        engine::together({engine::scaleTo(0.3f, 1.2f), engine::fadeTo(0.2f, 255)}),
        engine::together({engine::scaleTo(0.1f, 1.7f), engine::fadeTo(0.06f, 200)}),
        engine::together({engine::scaleTo(0.04f, 1), engine::fadeTo(0.05f, 255)}),
        engine::call([type, level] {
            hub().ZYRPlayer_PACKET_REQ_HISTORICALARCHIVE_REWARD_RECEIVE(
                static_cast<std::uint8_t>(type), static_cast<std::uint8_t>(level));
        }),
    }));
}

void MissionLayer::closeCollection()
{
    closePopupNamed(kCollectionPopup, true);
    reloadData(true);
}

void MissionLayer::onArchiveRewarded(const Packet& packet)
{
    const PacketReader in = packet.payloadReader();
    const int type = in.u8(4);
    const int level = in.u8(5);
    const auto* table = me().GetHistoricalArchiveInfoMgr();
    if (in.i32(0) != 1 || !table)
        return;
    CHistoricalArchiveMgr& archive = me().historicalArchive();
    if (table->NextHistoricalArchiveInfo(in.u8(4), in.u8(5))) {
        archive.SetHistoricalArchiveComplete(type, level + 1, false);
        if (ST_HistoricalArchiveStatus* status = archive.GetHistoricalArchiveStatus(type))
            status->level = static_cast<std::uint8_t>(level + 1);
    } else {
        archive.SetHistoricalArchiveComplete(type, level, true);
    }
    if (isTopPopup(kCollectionPopup))
        ui::toast(popupRoot(), {40000}, ui::words("ui.collection.complete.reward"));
    say(kThanks + engine::random31() % 3);
    reloadData(true);
    _refreshRightTopNoty();
}

void MissionLayer::showSoulItemInfo(int slot)
{
    const ST_HistoricalArchiveInfo* record = archiveInfo(archive_, levelOf(archive_));
    hero_ = record ? record->char_id[slot] : 0;
    if (const ST_CharacterInfo* info = hero_ > 0 ? me().GetCharacterInfoMgr()->GetCharacterInfo(hero_) : nullptr)
        openSoulStoneSources(*this, *info, info->slSoulUniqueNumber, ownedStones());
}

// Of the hero whose stones are looked at. Who can't grow any more needs none.
std::string MissionLayer::ownedStones() const
{
    int stone = 0, owned = 0;
    EvolutionParam next;
    me().ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(hero_, stone, owned, next);
    return next.total > 0 ? text::format("%s : %d", ui::words("ui.have"), owned) : "";
}

// --- Presses and replies

bool MissionLayer::menuCallback(Node* sender)
{
    constexpr int firstTouch = 10, touches = 2;
    switch (ui::menuPart(sender->tag())) {
    case kMarshal:
        layouts().setIsPlaySndEffect(false);
        say(firstTouch + engine::random31() % touches);
        return true;
    case 3000000:
        _showMissionDLG(sender->tag() != kMissionTab);
        return true;
    case 2000000:
        if (isCollection_)
            _showCollectionInfo(ui::rowOf(sender));
        else
            menuCallbackTableViewCell(sender);
        return true;
    default:
        return false;
    }
}

void MissionLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet || packet->id == reply::DataLoaded) {
        if (std::exchange(isTutorialPaused_, false))
            tutorial().resumeProc();
        if (isTopPopup(kSoulStonePopup)) // back from where they are found
            ui::setText(popupRoot(), {10000, 9001}, ownedStones());
        return reloadData(isCollection_);
    }
    if (packet->id == reply::MissionRewarded)
        onMissionRewarded(packet->payloadReader().i32(0) == 1);
    else if (packet->id == reply::CollectionEnd)
        onArchiveRewarded(*packet);
}

bool MissionLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    if (awaitedReply != reply::DataLoad && awaitedReply != reply::MissionRewarded
        && awaitedReply != reply::CollectionEnd)
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}
