// What everybody below the screens, and one screen of another, asks of a single screen. Each does nothing until its
// screen puts a function there:
//
//     screenServices().processRunGacha = GachaLayer::processRunGacha;
#pragma once

#include "data/Records.h"
#include "engine/base/Object.h"
#include "lib/PacketReader.h"

#include <functional>
#include <string>

class AbsLayer;

// The end of a battle in the trials tower, five heroes a side.
struct TowerBattleResult {
    bool isWin = false;
    std::int32_t ownIds[5] = {};
    ST_CharacterBattleStatus own[5];
    std::int32_t enemyIds[5] = {};
    ST_CharacterBattleStatus enemies[5];
    std::int64_t mercenaryOwner = 0;
    std::uint8_t mercenarySlot = 0;
};

struct ScreenServices {
    using Action = std::function<void()>;
    using Receiver = std::function<void(const PacketReader& record)>;
    using Question = std::function<bool()>;
    static bool no() { return false; }
    static void ignore() { }
    static void ignoreRecord(const PacketReader&) { }

    // Town and summons
    Action receiveDailyBonus = ignore; // DailyAttendLayer
    Receiver processRunGacha = ignoreRecord; // GachaLayer

    // Trials tower and proving ground
    std::function<int()> getCurFloor = [] { return 0; }; // TowerLayer
    std::function<void(const TowerBattleResult&)> setBattleResInfo = [](const auto&) {};
    std::function<void(std::int32_t boss, int index, std::int16_t value)> setProveMapData = [](auto...) {};

    // Leagues
    std::function<void(int reward, int reward2, bool isWin)> onAttackResult = [](auto...) {}; // PVPMainLayer
    Action clearPVPRecords = ignore;
    Receiver updatePVPRecords = ignoreRecord;
    Action clearSpecialRecords = ignore; // PVPSpecialLayer
    Receiver updateSpecialRecords = ignoreRecord;
    std::function<void(const ST_Point& reward)> setUndergroundReward = [](const auto&) {};

    // Mail box
    Action clearMail = ignore;
    Receiver updateMessageList = ignoreRecord;
    Receiver updateGiftList = ignoreRecord;
    Receiver updateMailboxFriendsList = ignoreRecord;
    Action finalizeMail = ignore;
    std::function<void(bool isGranted)> receiveGifts = [](bool) {}; // those that were asked for

    // Red dots, and what the framework needs to know
    Question heroesHaveNotice = no; // CharacterListLayer::hasNotice
    Question missionsHaveReward = no; // MissionLayer::hasUnReceivedReward
    Question dailyQuestsHaveReward = no; // DailyQuestLayer::hasUnReceivedReward
    Question attendanceHasReward = no; // DailyAttendLayer::hasRewardToGet
    Question summonIsFree = no; // GachaLayer::hasFreeGacha
    Question foodIsReady = no; // RestaurantLayer::hasNotiFood
    std::function<bool(int serverHour)> beginnerRewardTaken = [](int) { return false; }; // SystemLayer
    std::function<bool(std::string&)> dailyQuestReminder = [](std::string&) { return false; }; // DailyQuestLayer
    std::function<void()> loadSummonEffects = [] {}; // GachaLayer::loadEffects, for all screens
    std::function<void()> loadHeroEffects = [] {}; // CharacterListLayer::loadEffects
    std::function<void()> showStoryChapters = [] {}; // MapChapterLayer::s_eLinkType, before its scene opens
    std::function<void(AbsLayer&)> restartSystemMessage = [](AbsLayer&) {}; // SystemLayer, when it is one
    std::function<void(AbsLayer&)> showFailedBattle = [](AbsLayer&) {}; // MapEnterCharacterLayer
    std::function<engine::RefPtr<AbsLayer>()> makeChatOverlay = nullptr; // NotificationLayer, initialised
};

ScreenServices& screenServices();
