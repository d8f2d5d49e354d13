// What replies and requests ask of single screens. Each does nothing until its screen puts a function there:
//
//     screenServices().processRunGacha = GachaLayer::processRunGacha;
#pragma once

#include "data/Records.h"
#include "lib/PacketReader.h"

#include <functional>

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
};

ScreenServices& screenServices();
