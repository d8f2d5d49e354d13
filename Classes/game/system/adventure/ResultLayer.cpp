/*
 * Shows how a battle ended, books what the server's answer brings and leads back out of the
 * battle. initMenu() starts to wait; updateDataOnTop() takes the answer that fits the kind of
 * battle, ends the wait and shows the outcome or an error. Timed sequences then bring in heroes,
 * rewards and, last, the buttons. If the answer stays away, all data is loaded anew instead, and
 * from then on a late answer is dropped. player()->battle holds the gains that the steps share,
 * and it is emptied when the layer goes.
 */
#include "game/system/adventure/ResultLayer.h"

#include "GameContext.h"
#include "GameUserData.h"
#include "data/CharacterInfoMgr.h"
#include "data/Contents.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "engine/storage/Settings.h"
#include "lua/BattleStart.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/StringManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "platform/AdjustSDK.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "tutorial/HeroPresentation.h"
#include "ui/NodeTools.h"

namespace {

constexpr const char* kEffects = "e/effect_battle_result.xml";
constexpr const char* kFirstLossPopup = "battle_lose_first_tip.xml";
constexpr const char* kUnknownError = "ui.PVP_ATTACK_END_ERROR.UNKNOWN";
constexpr int kMapEnd = reply::MapCleared;
constexpr int kVictoryStage = 8000;
constexpr int kWaitingMark = 8001;
constexpr int kRays = 8002;
constexpr int kDefeatStage = 8003;
constexpr int kFirstTip = 8004;

// Added in the middle of the stage; its length, 0 when there is no such motion.
float play(engine::Node* stage, const std::string& motion, float delay = 0)
{
    float length = 0;
    const auto effect = effects().startEffect(kEffects, motion, length, false, false, delay, false, true);
    if (stage && effect)
        stage->add(effect);
    return effect ? length : 0;
}

void loop(engine::Node* stage, const std::string& motion, float delay = 0)
{
    if (const auto effect = effects().startLoop(kEffects, motion, delay); stage && effect)
        stage->add(effect);
}

// Lets showWinEffect() fall back to a plain title when there is no motion for a number of stars.
bool hasMotion(const std::string& motion)
{
    return EffectManager::getAction(effects().getMotion(kEffects), motion) != nullptr;
}

void playMainMusic()
{
    sounds().playBGM(SoundManager::BGM_MAIN, 0.5f);
    layouts().showChat();
}

// The main scene is opened first, so the new scene stands on it and not on the battle's scenes.
void goFromTown(int scene, const char* param = nullptr)
{
    layouts().GoMainScene();
    layouts().openScene(scene, false, false, param);
    playMainMusic();
}

}

ResultLayer::ResultLayer()
{
    s_bEnableDeviceBackBtn = false; // until there is a button to leave
    tutorial().helper_preloadCharSummonEffect();
}

ResultLayer::~ResultLayer()
{
    if (player())
        player()->battle = {}; // the next result may be of a battle that brings nothing
    s_bEnableDeviceBackBtn = true;
}

void ResultLayer::initData(const char* param)
{
    if (!param)
        return;
    // The parameter is three raw bytes, not text: won or lost, the kind of battle and a value. A
    // lost battle starts with a zero byte, so string functions would see nothing in it. The casts
    // keep a kind such as 200 from turning negative where char is signed.
    isWon_ = param[0] != 0;
    kind_ = static_cast<std::uint8_t>(param[1]);
    value_ = static_cast<std::uint8_t>(param[2]);
    checksUnlock_ = true;
}

AbsLayer::Node* ResultLayer::board() const
{
    return ui::find(getView(), {10000});
}

void ResultLayer::showBackground()
{
    // The old background goes even when the battle has left no picture to replace it.
    remove(getBG());
    engine::Texture* picture = engine::textures().find("battleBG"); // left by the battle
    if (!picture)
        return;
    const auto background = Sprite::create(picture);
    background->setAnchor(0, 0);
    add(background, 0, BG);
}

void ResultLayer::initMenu(Sprite* view, Sprite*, Sprite*)
{
    effects().LoadXML(kEffects);
    showBackground();
    layouts().createLayer(view, "ResultUI.xml");

    const bool isMap = battleKind(kind_).endReply == kMapEnd;
    // Practice and a lost underground battle are not waited for; their outcome is shown at once.
    const bool isReported = kind_ != BATTLE_PRACTICE && (isWon_ || kind_ != BATTLE_UNDERGROUND);
    // In this region a lost map battle is shown at once too, but its answer may still come.
    // updateDataOnTop() then takes just the event rewards from it.
    const bool isSettled = !isWon_ && isMap && hub().getRegionString() == "ko";
    if (!isWon_ && kind_ == BATTLE_MAP)
        traceMap("retry-lose", Utils::share()->lostValue());
    // Comes first even for battles that need no answer: begin() below undoes it, and the timer it
    // leaves behind finds isWaiting_ false and does nothing.
    waitForAnswer();
    if (!isReported || isSettled) {
        begin();
        showOutcome();
    }
}

void ResultLayer::traceMap(const char* what, int value)
{
    const std::string map = std::to_string(Utils::share()->battle().slMapUniqueNumber);
    GameAnalyticsBridge::shareds_psharedGameAnalytics().traceEvent(map.c_str(), what, value, player()->purse.level);
}

// --- Waiting

void ResultLayer::waitForAnswer()
{
    constexpr float longerThanTheWatchdog = 15;
    isWaiting_ = true;
    ui::showSpinner(board(), {kWaitingMark}, true);
    run(engine::sequence({engine::wait(longerThanTheWatchdog), engine::call([this] { showWayOut(); })}));
}

void ResultLayer::showWayOut()
{
    if (!isWaiting_)
        return;
    // While a popup is open the player can't use the button, so another full wait of 15 seconds
    // begins instead.
    if (getPopup()) // about the connection
        return waitForAnswer();
    // The constructor has turned the back key off, and _createButtonUI(), which turns it on, isn't
    // reached without an answer.
    s_bEnableDeviceBackBtn = true;
    ui::show(board(), {isWon_ ? ContinueWon : ContinueLost});
    askForEverything();
}

// The end of a battle can't be told twice; what it has changed is in the data.
void ResultLayer::askForEverything()
{
    if (reload_ == Reload::Answered)
        return;
    // Asking again while the first request is open is allowed; only an answered one ends it. So a
    // lost reload can be repeated by netwait_do_proper_action().
    reload_ = Reload::Asked;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
}

void ResultLayer::begin()
{
    isWaiting_ = false;
    ui::showSpinner(board(), {kWaitingMark}, false);
    // showWayOut() may have shown one of them. They come back with _createButtonUI(), once the
    // outcome has been told.
    for (const int button : {ContinueWon, ContinueLost})
        ui::hide(board(), {button});
}

// --- Answers of the server

void ResultLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet)
        return;
    // A reload that this layer hasn't asked for doesn't count, and the state stays as it is.
    if (packet->id == reply::DataLoad && reload_ == Reload::Asked) {
        reload_ = Reload::Answered;
        if (kind_ == BATTLE_GUILD_RAID) // the guild's bosses come apart from the player's data
            hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_INFO_LIST();
        // The end of the battle was told between the request and this answer, so its outcome is on
        // the screen and must not be replaced by an error.
        if (!isWaiting_) // the answer was faster after all
            return;
        begin();
        return failWith(kUnknownError);
    }
    // Booking the late answer on top of the reloaded data would count its rewards twice.
    if (reload_ == Reload::Answered)
        return; // the new data has it already
    if (packet->id != battleKind(kind_).endReply)
        return;
    const PacketReader answer = packet->payloadReader();
    // The outcome stands already, so the answer must not start it again; its event rewards are
    // still to be booked, if the result is 1.
    if (packet->id == reply::MapCleared && !isWaiting_) // lost, and shown already
        return answer.i32(0) == 1 ? takeEventRewards(answer) : void();
    // For the other kinds an answer outside the wait is dropped, so an outcome isn't started
    // twice.
    if (!isWaiting_)
        return;
    begin();

    // The answers read here begin with a 32-bit result, and 1 means success. For the underground
    // it isn't looked at: the arrival of the reply is enough.
    const int result = answer.i32(0);
    switch (packet->id) {
    case reply::MapCleared:
        return mapCleared(answer);
    case reply::ForestAttackEnded:
        return forestRobbed(answer);
    case reply::RaidEnded:
        return raidEnded(answer);
    case reply::UndergroundWon:
        return showOutcome();
    case reply::WarAttackEnded:
        return result == 1 ? showOutcome() : failWith(result == -1 ? "ui.guild.war.attack.end.err" : kUnknownError);
    case reply::LeagueAttackEnded:
    case reply::SpecialAttackEnded:
        switch (result) {
        case 1:
            return showOutcome();
        case 50000:
            return failWith("ui.PVP_ATTACK_END_ERROR.TIME.RESULT");
        case 50001:
        case 50002:
            return failWith("ui.PVP_ATTACK_END_ERROR.INVALID_TARGET");
        case 50003:
            return failWith("ui.PVP_ATTACK_END_ERROR.TIME.OVER");
        default:
            return failWith(kUnknownError);
        }
    default:
        return result == 1 ? showOutcome() : failWith(kUnknownError);
    }
}

void ResultLayer::failWith(const std::string& key, float seconds)
{
    ui::toast(getView(), {20000}, ui::localized(key));
    // Leaves by itself after the pause, as begin() has hidden the buttons by now.
    run(engine::sequence({engine::wait(seconds), engine::call([this] { exitScene(); })}));
}

void ResultLayer::mapCleared(const PacketReader& answer)
{
    const int result = answer.i32(0);
    // True means that the message and the way out are under way already; a second failWith() would
    // close scenes twice.
    if (_processErrorCode(result))
        return;
    if (result != 1)
        return failWith(kUnknownError);
    showOutcome();
    // showWinEffect() gets to the announcements after 2.6 seconds, so what is booked here is in
    // place by then.
    takeEventRewards(answer);
    traceMap(player()->battle.isFirstClear ? "first-win" : "retry-win", value_);
}

bool ResultLayer::_processErrorCode(int code)
{
    constexpr int wrongKey = 2;
    // The place in the table is the server's code: 3 gives
    // "ui.E_MAP_CLEAR_RESULT_FAIL_STAMINA_NEED". Code 1 is success and has a null entry. Codes
    // from 13 on are outside the table and return false, and mapCleared() then tells an unknown
    // error. New reasons must be added in the order of the codes.
    constexpr const char* reasons[] = {"", nullptr, "_MAPCLEAR_KEY", "_STAMINA_NEED", "_PLAYER_EXP_WIN",
        "_PLAYER_EXP_LOSE", "_GAMEMONEY_WIN", "_CHARACTER_EXP_WIN", "_ITEM_RECEIVE", "_ITEM_RECEIVE_PASSTICKETREWARD",
        "_PASSTICKET_MAPENTER_FAIL", "_GUILDEXP_CHANGE", "_DAILYQUEST_CLEARCOUNT_INCREASE"};
    if (code < 0 || code >= static_cast<int>(std::size(reasons)) || !reasons[code])
        return false;
    isBattleKeyWrong_ = code == wrongKey;
    ui::toast(getView(), {20000}, ui::localized(std::string("ui.E_MAP_CLEAR_RESULT_FAIL") + reasons[code]));
    run(engine::sequence({engine::wait(1.2f), engine::call([this] { CB_reqDataLoad(); })}));
    return true;
}

bool ResultLayer::_processErrorCode_Raid(int code)
{
    constexpr int tooLate = 3;
    if (code == 1)
        return false;
    // Except for the code 3, the reason is chosen by the player's own state: whoever is no longer
    // in a guild is told so.
    const char* reason = code == tooLate ? "ui.guild.raid.end.timeOut"
        : player()->isGuildMember()      ? "ui.guild.raid.end.err"
                                         : "ui.guild.raid.end.kickout.err";
    ui::toast(getView(), {20000}, ui::localized(reason));
    run(engine::sequence({engine::wait(1.2f), engine::call([this] { CB_reqDataLoad(); })}));
    return true;
}

// Sends no request; it picks the way out after an error. Without a guild it is the main scene,
// after a wrong battle key the initial scene, and otherwise the usual exit.
void ResultLayer::CB_reqDataLoad()
{
    if (!player()->isGuildMember()) {
        playMainMusic();
        return layouts().GoMainScene();
    }
    if (isBattleKeyWrong_)
        return layouts().GoInitScene(false);
    exitScene();
}

void ResultLayer::takeEventRewards(const PacketReader& answer)
{
    constexpr std::size_t first = 14;
    for (std::size_t i = 0; i < eventRewards_.size(); ++i) {
        // The rewards lie one behind the other from byte 14 on. If an ST_Point takes 12 bytes, the
        // second one starts at 26.
        const auto reward = answer.at<ST_Point>(first + i * sizeof(ST_Point));
        // Stored even when it is empty, since announceEventRewards() reads both places and must
        // not find an old reward there.
        eventRewards_[i] = reward;
        if (reward.type == POINT_NONE)
            continue;
        ST_Point granted;
        player()->ChangePoint(reward.type, reward.value, reward.param, granted, true);
        announcesEvent_ = true;
    }
}

// The forest: what is stolen waits there, and the heroes on both sides stay as the battle has left them.
void ResultLayer::forestRobbed(const PacketReader& answer)
{
    const int result = answer.i32(0);
    if (result != 1)
        return result == 0 || result == 2 ? failWith("ui.E_MYSTERIOUSFOREST_ATTACK_RESULT_FAIL", 1)
                                          : failWith(kUnknownError);
    // Layout of the answer: result at 0, amount at 4, bonus kind at 8, bonus value at 9,
    // experience at 10. The experience is booked before the outcome is shown, and what is recorded
    // is the amount AddPlayerExp() gives back.
    if (const int exp = answer.i16(10); exp > 0) {
        int added = 0;
        player()->AddPlayerExp(exp, added);
        player()->recordExpGain(added);
    }
    showOutcome();
    auto& searched = player()->forest.searched;
    if (!searched)
        return;
    if (isWon_) {
        // An amount of 0 leaves the stored one alone, while the bonus is overwritten by any
        // victory.
        if (const int amount = answer.i32(4); amount > 0)
            searched->robbedAmount = amount;
        searched->bonusKind = answer.u8(8);
        searched->bonusValue = answer.u8(9);
    }
    keepForestHeroes();
}

void ResultLayer::keepForestHeroes()
{
    const BattleEnterData& battle = Utils::share()->battle();
    const auto left = [](const BattleEnterData::Team& team) {
        // A team must not be longer than kDeckSize, as the copy doesn't check it. Places that a
        // shorter team leaves free stay zeroed.
        std::array<Player::Fighter, kDeckSize> fighters{};
        std::transform(team.begin(), team.end(), fighters.begin(), [](const BattleEnterCharacterData& hero) {
            return Player::Fighter{hero.slCharacterUniqueNumber,
                {static_cast<std::int32_t>(hero.CurLifeForce), static_cast<std::int32_t>(hero.rlSkillEnegy), -1}};
        });
        return fighters;
    };
    player()->SetMysteriousForest_AttackResult(
        isWon_, left(battle.own), left(battle.enemies), battle.siMercenaryCharacterUniqueNumber);
}

void ResultLayer::raidEnded(const PacketReader& answer)
{
    if (_processErrorCode_Raid(answer.i32(0)))
        return;
    // The fields are packed without gaps: the spot is one byte at 4, so the money starts at 5 and
    // the damage at 9.
    raid_.spot = answer.u8(4);
    raid_.money = answer.i32(5);
    raid_.damage = answer.i32(9);
    const std::int64_t guild = player()->guild.uniqueNumber;
    CGuildMgr* guilds = hub().GetGuildMgr();
    const ST_GuildRaidStatus* status = guilds->Get_Guild_Raid_Status_BySpotID(guild, raid_.spot);
    const auto* maps = player()->GetMapInfoMgr();
    const CRaidMapInfo* map = maps ? maps->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(raid_.spot)) : nullptr;
    // Without the raid's state or its map nothing can be booked for the guild, but the result is
    // still shown.
    if (!status || !map)
        return showRaidResultEffect();

    // Copied before End_Guild_Raid() stores the new life; the rewards below depend on the
    // difference between the two.
    const std::int64_t before = status->bossLife;
    // Damage beyond the rest is cut off: a boss with 500 left that takes 800 ends at 0, not at
    // -300. showRaidResultEffect() takes exactly 0 as the victory.
    raid_.bossLife = std::max<std::int64_t>(before - raid_.damage, 0);
    guilds->End_Guild_Raid(guild, raid_.spot, raid_.bossLife, map->CalPhaseNum(raid_.bossLife));

    const PlayerBattle& battle = player()->battle;
    // Compares the life before and after, so a phase counts for the battle that has crossed its
    // border. The guild's drops go to the guild, those of a crossed line below to the player, up
    // to the cap.
    raid_.hasGuildRewards = map->isPhaseOver(before, raid_.bossLife) && !battle.guildDrops.empty();
    if (raid_.hasGuildRewards)
        for (const ST_Item& item : battle.guildDrops)
            guilds->Guild_Raid_Reward_Add(guild, item.itemId, item.count);
    raid_.hasDrops = map->isLineOver(before, raid_.bossLife) && !battle.drops.empty();
    if (raid_.hasDrops)
        for (const ST_Item& item : battle.drops)
            player()->grantUpToCap(POINT_ITEM, item.count, item.itemId);
    showRaidResultEffect();
}

// --- Victory and defeat

void ResultLayer::showVictory(const std::string& title)
{
    sounds().playBGM(SoundManager::BGM_BATTLE_WIN, 0.5f, false);
    if (auto* rays = ui::find<Sprite>(board(), {kRays})) {
        rays->setVisible(true);
        rays->setBlend(engine::Blend::additive());
        // 30 degrees in half a second make a full turn in 6 seconds.
        rays->run(engine::forever(engine::rotateBy(0.5f, 30)));
    }
    Node* stage = ui::find(board(), {kVictoryStage});
    for (const char* motion : {"eff_result_win_bg_once", "eff_result_win_bg3", "eff_result_win_bg"})
        play(stage, motion);
    loop(stage, "eff_result_win_bg2");
    play(stage, title);
}

void ResultLayer::showWinEffect()
{
    const std::string stars = text::format("eff_result_win_star%d", value_);
    // A value of 3 asks for "eff_result_win_star3". With 0, or when there is no such motion, the
    // title is a plain one, with its own text for a robbery.
    showVictory(value_ > 0 && hasMotion(stars) ? stars
            : kind_ == BATTLE_ROBBERY          ? "eff_result_forest_win_text"
                                               : "eff_result_win_text");
    _createFaceView();
    _createRewardBoxView();
    // The pauses add up: the faces move at 2 seconds, the items come at 2.2, and the announcements
    // and buttons at 2.6. The buttons come last because they also turn the back key on.
    run(engine::sequence({engine::wait(2), engine::call([this] { _createFaceMoveDown(); }), engine::wait(0.2f),
        engine::call([this] { _createItemView(); }), engine::wait(0.4f), engine::call([this] {
            showNotiEffect();
            _createButtonUI();
        })}));
}

void ResultLayer::showRaidResultEffect()
{
    showVictory(raid_.bossLife != 0 ? "eff_result_raid_text" : "eff_result_win_text");
    _createFaceView();
    _createRewardBoxView();
    // The same timing as in showWinEffect(), with the guild's popup in place of the announcements
    // about level and unlocks.
    run(engine::sequence(
        {engine::wait(2), engine::call([this] { _createFaceMoveDown(); }), engine::wait(0.2f), engine::call([this] {
             _createRaidItemView();
             _createRaidRewardView();
         }),
            engine::wait(0.4f), engine::call([this] {
                showGuildRaidRewarPopup();
                _createButtonUI();
            })}));
}

void ResultLayer::showLoseEffect()
{
    sounds().playBGM(SoundManager::BGM_BATTLE_LOSE, 0.5f, false);
    Node* stage = ui::find(board(), {kDefeatStage});
    const float length = play(stage, "eff_result_lose", 1);
    // With a length of 3 seconds the crow starts at 3.949, the tip comes at 1.5 and the buttons at
    // 3. If the motion is missing, the length is 0 and tip and buttons come without a pause.
    loop(stage, "eff_result_lose_crow", length + 0.949f);
    engine::Settings& settings = engine::settings();
    if (!settings.getBool("IsShowUseExpPopup") && !settings.getBool("IsCheckBattleLoseFirst")) {
        // Noted down before the tip is seen, so it is offered for one defeat only.
        // _createButtonUI() opens it later, together with the buttons.
        settings.setBool("IsCheckBattleLoseFirst", true);
        showsFirstLossTip_ = true;
    }
    run(engine::sequence({engine::wait(length / 2), engine::call([this] { _showLoseTipUI(); }),
        engine::wait(length / 2), engine::call([this] { _createButtonUI(); })}));
}

void ResultLayer::_showLoseTipUI()
{
    enum Tip { Levels, Teams, Heroes, Gear, Guild, Count };
    int tip = engine::random31() % Count;
    // A tip about something still closed is replaced: gear by teams, guild by heroes. This must
    // happen before the button is picked, so that tip and button fit together: a replaced guild
    // tip shows node 8006 with the hero list button.
    if (tip == Gear && !check_OpenContents(CONTENTS_FORGE, 0, nullptr))
        tip = Teams;
    if (tip == Guild && !check_OpenContents(CONTENTS_GUILD, 0, nullptr))
        tip = Heroes;
    const int button = tip == Gear ? int{Forge} : tip == Heroes ? int{HeroList} : 0;
    for (const int tag : {kFirstTip + tip, button})
        if (Node* node = ui::find(board(), {tag})) {
            node->setVisible(true);
            node->setCascadeOpacity(true);
            node->setOpacity(0);
            node->run(engine::fadeIn(0.3f));
        }
}

// --- What follows a victory

void ResultLayer::showNotiEffect()
{
    const int gained = player()->battle.playerExp;
    const int now = player()->purse.level;
    // The gain is booked already, so the old level is worked out backwards: with 1050 points now
    // and 100 gained, it is the level at 950.
    const int before = gained > 0 ? player()->GetLevelByExp(player()->purse.exp - gained) : now;
    if (before < now)
        showTeamRankUPEffect(static_cast<short>(before), static_cast<short>(now));
    else
        callFuncRankUpORUnlockEffectEnd();
}

void ResultLayer::callFuncRankUpORUnlockEffectEnd()
{
    constexpr int byMap = 2;
    if (checksUnlock_ && player()->battle.isFirstClear) {
        // Cleared before the effect starts, so that the next call passes this block and reaches
        // the event rewards, which wait while an unlock is shown.
        checksUnlock_ = false;
        ST_CONTENTS_INFO info;
        const int map = Utils::share()->battle().slMapUniqueNumber;
        if (player()->Get_ContentsOpenInfo_ByOpenType(byMap, map, info) && showUnlockEffect(info))
            return;
    }
    if (std::exchange(announcesEvent_, false))
        announceEventRewards();
}

void ResultLayer::announceEventRewards()
{
    // The first reward decides what is told. The second is mentioned only as money beside an item;
    // a hero is presented without it.
    const ST_Point& gift = eventRewards_[0];
    const ST_Point& more = eventRewards_[1];
    if (gift.value <= 0)
        return;
    if (gift.type == POINT_HERO)
        return presentNewHero(*this, gift.param);
    const ItemInfoMgr* items = player()->GetItemInfoMgr();
    const ST_ItemInfo* item = gift.type == POINT_ITEM && items ? items->GetItemInfo(gift.param) : nullptr;
    const std::string hero = item ? ui::heroName(item->slItemImageUniqueNumber) : "";
    if (hero.empty())
        return;
    const std::string words = more.type == POINT_GAME_MONEY && more.value > 0
        ? ui::words("ui.map.result.eventdrop.itemNGold", hero, gift.value,
            StringManager::createWithCommaFormat(std::to_string(more.value)))
        : ui::words("ui.map.result.eventdrop.item", hero, gift.value);
    LayoutManager::showMessageBox(ui::find(getView(), {20000}), words.c_str(), 0, 2);
}

void ResultLayer::_createButtonUI()
{
    if (showsFirstLossTip_) {
        showsFirstLossTip_ = false;
        pushMessage("PopupOk_NotClose.xml", kFirstLossPopup, ui::words("ui.battle.lose.first.tip"));
        onPopup(ui::kPopupOk, [] { goFromTown(SCENE_CHARACTER_LIST, "result"); });
    }
    if (isWon_) {
        const int id = player()->battle.mapId;
        const CMapInfo* map = player()->GetMapInfoMgr() ? player()->GetMapInfoMgr()->findMapInfo(id) : nullptr;
        const bool isFirstClear = player()->battle.isFirstClear;
        // Only big maps can be played again from here. Map 1 is left out on its first clear: with
        // id 1 the button is hidden that time and shown after later victories.
        const bool canRepeat = kind_ == BATTLE_MAP && map && !map->getIsSmallMap() && (id != 1 || !isFirstClear);
        ui::show(board(), {Again}, canRepeat);
        ui::show(board(), {ContinueWon});
        if (kind_ == BATTLE_MAP && isFirstClear)
            showFirstClearOffers();
    } else {
        ui::show(board(), {ContinueLost});
        ShowMultiBannerPopup(28, 0, 0);
    }
    ui::show(board(), {Details});
    // Turns the key back on after the constructor has turned it off; before this point a press
    // could leave while the rewards are still coming in.
    s_bEnableDeviceBackBtn = true;
}

void ResultLayer::showFirstClearOffers()
{
    const int map = player()->battle.mapId;
    SetPackageEndTimeByCondition(2, static_cast<std::uint8_t>(map));
    ShowMultiBannerPopup(29, 0, map);
    if (map == 1) {
        hub().ZYRPlayer_PACKET_DATA_TRACKING(34);
        if (const std::string token = GameUserData().attributionToken("TutorialCompleted"); !token.empty())
            AdjustSDK::TrackEvent_TutorialCompleted(token.c_str());
    } else if (map == 2) {
        hub().ZYRPlayer_PACKET_DATA_TRACKING(43);
    }
}

// --- Presses and ways out

bool ResultLayer::menuCallback(Node* sender)
{
    if (checkAppOrPatchKickOut())
        return true;
    switch (sender->tag()) {
    case Again:
        // True means that the episode has taken over, and this scene must not be closed under it.
        // Otherwise one scene is closed here, while Continue closes as many as the kind of battle
        // asks for.
        if (!_check_playEpisod()) {
            playMainMusic();
            layouts().CloseScene(true, 1);
        }
        return true;
    case ContinueWon:
    case ContinueLost:
        if (!_check_playEpisod())
            exitScene();
        return true;
    case Details:
        showResultDetailPopup();
        return true;
    case HeroList:
        goFromTown(SCENE_CHARACTER_LIST, "result");
        return true;
    case Forge:
        goFromTown(SCENE_FORGE);
        return true;
    default:
        return false;
    }
}

// Some maps end with a piece of the story, told by a battle script of its own.
bool ResultLayer::_check_playEpisod()
{
    const int map = Utils::share()->battle().slMapUniqueNumber;
    const auto* maps = player()->GetMapInfoMgr();
    const ST_MapEpisodeInfo* episode = maps ? maps->GetMapEpisodeInfoByMapID(map) : nullptr;
    // playsEpisode_ keeps a second press from starting the story twice, and later victories on the
    // map don't tell it again.
    if (!player()->battle.isFirstClear || playsEpisode_ || !episode || episode->ucEnterShow != 0)
        return false;
    BattleEnterData story;
    story.slMapUniqueNumber = episode->mapID;
    story.ucBattleType = BATTLE_EPISODE;
    playsEpisode_ = startLuaBattle(story) && hub().getIsInLuaBattle(); // it may have failed at once
    return playsEpisode_;
}

void ResultLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    // Coming back from anything but the episode leaves the result open. The flag is taken down in
    // the same step, so the exit happens once.
    if (!returning || !std::exchange(playsEpisode_, false))
        return;
    hub().setIsInLuaBattle(false);
    // Run as an action, so the scene isn't closed from inside its own entering.
    run(engine::call([this] { exitScene(); }));
}

void ResultLayer::exitScene()
{
    const int scenes = battleKind(kind_).scenesToClose;
    // Such a kind has no scenes to close from here, so the music and the chat stay as they are
    // too.
    if (scenes == 0)
        return;
    playMainMusic();
    layouts().CloseScene(true, scenes);
}

bool ResultLayer::onBackKey_released()
{
    // The key isn't used up here while a popup is open. Without one it leaves directly and doesn't
    // ask for an episode as Continue does.
    if (getPopup())
        return false;
    exitScene();
    return true;
}

bool ResultLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    // For these replies a missing answer is made good by loading all data, and true reports that
    // it was dealt with. The reload is in the list itself, so it is asked for again when its own
    // answer stays away.
    switch (awaitedReply) {
    case reply::DataLoad:
    case reply::TowerFought:
    case reply::ForestAttackEnded:
    case reply::RaidEnded:
    case reply::LeagueAttackEnded:
    case reply::MapCleared:
        break;
    default:
        return false;
    }
    askForEverything();
    return true;
}
