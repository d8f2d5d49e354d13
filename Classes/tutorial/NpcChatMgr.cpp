/*
 * Turns a person and an occasion into a spoken line and its text. load fills a table of line ids,
 * people by occasions, and UI_setNpcString looks up an id there and makes from it both the name of
 * a voice file and the key of a localized text. The voices of people and of system messages have
 * separate handles, so a new one cuts off only its own sort. A lookup before load finds nothing
 * and changes nothing.
 */
#include "tutorial/NpcChatMgr.h"

#include "data/TableReader.h"
#include "manager/SoundManager.h"
#include "net/Query.h"
#include "ui/NodeTools.h"

namespace {

// The position of a name is its ETYPE number: REFRESH has 16 names before it and is number 16. The
// spelling must match the data, even where the enum differs.
constexpr const char* kMoments[] = {"ENTER1", "ENTER2", "ENTER3", "ENTER4", "BUY1", "BUY2", "BUY3", "BUY4", "SOLD1",
    "SOLD2", "NPC_TOUCH1", "NPC_TOUCH2", "NPC_TOUCH3", "NPC_TOUCH4", "NPC_TOUCH5", "NPC_TOUCH6", "REFRESH", "REWARD1",
    "REWARD2", "REWARD3", "CANT_REWARD1", "CANT_REWARD2", "GACHA_1_RUN1", "GACHA_1_RUN2", "GACHA_10_RUN1",
    "GACHA_10_RUN2", "GACHA_VIP_RUN1", "GACHA_VIP_RUN2", "UPGRADE_1STAR_FAILED", "UPGRADE_1STAR_OK", "UPGRADE_2STAR_OK",
    "UPGRADE_3STAR_OK", "UPGRADE_4STAR_OK", "UPGRADE_5STAR_OK", "GUILD_MERCENARY_REGISTER1",
    "GUILD_MERCENARY_REGISTER2", "GUILD_MERCENARY_RETURN1", "GUILD_MERCENARY_RETURN2", "GUILD_CHURCH_BLESS1",
    "GUILD_CHURCH_BLESS2", "GUILD_CHURCH_BLESS3", "GUILD_REINFORCEMENT1", "GUILD_REINFORCEMEN2", "GUILD_REINFORCEMENT3",
    "RESTAURANT_COOKING_START", "RESTAURANT_COOKING_END", "RESTAURANT_COOKING_NOTEND", "RESTAURANT_COOKING_FAIL",
    "RESTAURANT_EXCHANGE_SUCCESS", "RESTAURANT_EXCHANGE_FAIL", "RESTAURANT_EXCHANGE_CANNOT"};
constexpr const char* kPeople[] = {"SHOP_NORMAL", "SHOP_PVP", "SHOP_TOWER", "SHOP_WAGON", "SHOP_PLANE", "SHOP_GUILD",
    "DAILY_QUEST", "MISSION", "GACHA", "SPECIAL_DUNGEON", "FORGE", "GUILD_CAMP", "GUILD_CHURCH", "GUILD_REINFORCEMENT",
    "RESTAURANT_CHEF", "RESTAURANT_EXCHANGE"};
// Compares only the counts: two swapped names would still compile, and the wrong lines would be
// spoken.
static_assert(std::size(kMoments) == CNpcChatData::kTypes && std::size(kPeople) == CNpcChatMgr::kKinds);

template <std::size_t count>
int indexOf(const std::string& name, const char* const (&names)[count])
{
    // Compares the texts, not the pointers. The -1 for an unknown name equals NO_TYPE and NO_KIND.
    const auto found = std::find(std::begin(names), std::end(names), name);
    return found == std::end(names) ? -1 : static_cast<int>(found - names);
}

bool isTutorialOn()
{
    return ask("nc_query_tutorial_is_on")->number != 0;
}

bool isQuietInTutorials(int kind)
{
    return kind == CNpcChatMgr::SHOP_NORMAL || kind == CNpcChatMgr::DAILY_QUEST || kind == CNpcChatMgr::MISSION
        || kind == CNpcChatMgr::GACHA;
}

int playVoice(const std::string& folder, const std::string& id)
{
    return sounds().playEffect("s/voice/" + folder + "/" + id + ".mp3");
}

}

// --- The lines of one person

CNpcChatData::ETYPE CNpcChatData::string2Type(const std::string& name)
{
    return static_cast<ETYPE>(indexOf(name, kMoments));
}

void CNpcChatData::setChatData(int type, const std::string& id)
{
    // An unknown occasion arrives as -1 and is dropped; a second line for the same occasion
    // replaces the first.
    if (type >= 0 && type < kTypes)
        lines_[static_cast<std::size_t>(type)] = id;
}

std::string CNpcChatData::getChatData(int type) const
{
    return type >= 0 && type < kTypes ? lines_[static_cast<std::size_t>(type)] : "";
}

// --- All of them

CNpcChatMgr* CNpcChatMgr::getInstance()
{
    static CNpcChatMgr voices;
    install(&voices);
    return &voices;
}

CNpcChatMgr::NPC_KIND_TYPE CNpcChatMgr::string2KindType(const std::string& name)
{
    return static_cast<NPC_KIND_TYPE>(indexOf(name, kPeople));
}

bool CNpcChatMgr::load(const std::string& path)
{
    return !path.empty() && table::forEachRecord(path.c_str(), "root", "npc", [this](const table::Record& npc) {
        std::string name;
        npc.read("kind", name);
        const int kind = string2KindType(name);
        // Skips an unknown person with all the lines, as -1 is no index into people_.
        if (kind == NO_KIND)
            return;
        table::forEachChild(npc, "chat", [&](const table::Record& chat) {
            std::string type, id;
            chat.read("type", type);
            if (chat.read("msg", id))
                people_[static_cast<std::size_t>(kind)].setChatData(CNpcChatData::string2Type(type), id);
        });
    });
}

std::string CNpcChatMgr::getChatData(int kind, int type) const
{
    return kind >= 0 && kind < kKinds ? people_[static_cast<std::size_t>(kind)].getChatData(type) : "";
}

void CNpcChatMgr::UI_setNpcString(int kind, int type, engine::Node* label)
{
    const std::string id = getChatData(kind, type);
    // Without a line the label keeps its text, and a voice still playing goes on.
    if (id.empty())
        return;
    // The tutorial is asked about only for the four quiet kinds. While it is on they lose just the
    // voice: the text below is set all the same.
    if (!isQuietInTutorials(kind) || !isTutorialOn()) {
        stopNpcSound();
        npcSound_ = playVoice("npc", id);
    }
    ui::setText(label, {}, ui::localized("ui." + id));
}

void CNpcChatMgr::playSystemMessage(const std::string& id)
{
    // Ends the message before, even when a tutorial keeps the new one silent.
    stopSystemMsgSound();
    if (!isTutorialOn())
        systemSound_ = playVoice("system", id);
}

void CNpcChatMgr::stopNpcSound()
{
    // Forgets the handle while passing it on, so a second call can't stop a sound by an old
    // number.
    sounds().stopEffect(std::exchange(npcSound_, -1));
}

void CNpcChatMgr::stopSystemMsgSound()
{
    sounds().stopEffect(std::exchange(systemSound_, -1));
}
