// The short lines of shopkeepers and other people of the town, each with its text and its voice, and the voices that
// screens use for messages of the system. They keep quiet where they would talk over a tutorial.
#pragma once

#include "manager/TutorialAndChat.h"

#include <array>
#include <string>

// What one person says on which occasion.
class CNpcChatData {
public:
    enum ETYPE : int {
        NO_TYPE = -1,
        ENTER1,
        ENTER2,
        ENTER3,
        ENTER4,
        BUY1,
        BUY2,
        BUY3,
        BUY4,
        SOLD1,
        SOLD2,
        NPC_TOUCH1,
        NPC_TOUCH2,
        NPC_TOUCH3,
        NPC_TOUCH4,
        NPC_TOUCH5,
        NPC_TOUCH6,
        REFRESH,
        REWARD1,
        REWARD2,
        REWARD3,
        CANT_REWARD1,
        CANT_REWARD2,
        GACHA_1_RUN1,
        GACHA_1_RUN2,
        GACHA_10_RUN1,
        GACHA_10_RUN2,
        GACHA_VIP_RUN1,
        GACHA_VIP_RUN2,
        UPGRADE_1STAR_FAILED,
        UPGRADE_1STAR_OK,
        UPGRADE_2STAR_OK,
        UPGRADE_3STAR_OK,
        UPGRADE_4STAR_OK,
        UPGRADE_5STAR_OK,
        GUILD_MERCENARY_REGISTER1,
        GUILD_MERCENARY_REGISTER2,
        GUILD_MERCENARY_RETURN1,
        GUILD_MERCENARY_RETURN2,
        GUILD_CHURCH_BLESS1,
        GUILD_CHURCH_BLESS2,
        GUILD_CHURCH_BLESS3,
        GUILD_REINFORCEMENT1,
        GUILD_REINFORCEMENT2, // "GUILD_REINFORCEMEN2" in files
        GUILD_REINFORCEMENT3,
        RESTAURANT_COOKING_START,
        RESTAURANT_COOKING_END,
        RESTAURANT_COOKING_NOTEND,
        RESTAURANT_COOKING_FAIL,
        RESTAURANT_EXCHANGE_SUCCESS,
        RESTAURANT_EXCHANGE_FAIL,
        RESTAURANT_EXCHANGE_CANNOT,
    };
    static constexpr int kTypes = RESTAURANT_EXCHANGE_CANNOT + 1;
    static ETYPE string2Type(const std::string& name);

    void setChatData(int type, const std::string& id);
    std::string getChatData(int type) const; // empty: nothing to say

private:
    std::array<std::string, kTypes> lines_;
};

class CNpcChatMgr final : public KeeperVoice {
public:
    enum NPC_KIND_TYPE : int {
        NO_KIND = -1,
        SHOP_NORMAL,
        SHOP_PVP,
        SHOP_TOWER,
        SHOP_WAGON,
        SHOP_PLANE,
        SHOP_GUILD,
        DAILY_QUEST,
        MISSION,
        GACHA,
        SPECIAL_DUNGEON,
        FORGE,
        GUILD_CAMP,
        GUILD_CHURCH,
        GUILD_REINFORCEMENT,
        RESTAURANT_CHEF,
        RESTAURANT_EXCHANGE,
    };
    static constexpr int kKinds = RESTAURANT_EXCHANGE + 1;
    static NPC_KIND_TYPE string2KindType(const std::string& name);

    static CNpcChatMgr* getInstance(); // installs itself as the voice of all screens

    bool load(const std::string& path); // an entry of the data archive; adds to what is known
    std::string getChatData(int kind, int type) const;
    void UI_setNpcString(int kind, int type, engine::Node* label); // without a label only the voice
    void playSystemMessage(const std::string& id) override;
    void stopNpcSound() override;
    void stopSystemMsgSound() override;
    void clearAll() { }

private:
    std::array<CNpcChatData, kKinds> people_;
    int npcSound_ = -1;
    int systemSound_ = -1;
};
