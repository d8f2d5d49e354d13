// The hub of the client: the signed-in player with the managers around it, the session with the servers,
// downloads, locale and region, store lists and banners. One for the whole run; never part of a scene.
#pragma once

#include "engine/scene/Node.h"
#include "net/Banners.h"
#include "net/FrontRequests.h"
#include "net/GameContextValues.h"
#include "net/GameRequests.h"
#include "net/LTAsyncHttpMgr.h"
#include "net/ST_Packet.h"
#include "net/StoreLists.h"
#include "player/GuildRecords.h"

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace pugi {
// Declared only, because the class merely passes a pointer to it; files that read a document
// include pugixml themselves.
class xml_document;
}
namespace LQuindle {
template <class Owner>
class LSelectClient;
}

// Declarations are enough for the pointers handed out below, but a file that uses a manager must
// include its header. The unique_ptr members also need the complete types wherever the hub is
// constructed or destroyed, so the constructor and destructor must stay in a source file that
// includes them all.
class CEventMgr;
class CExchangeInfoMgr;
class CGachaInfoMgr;
class CGuildMgr;
class Player;
class Query;

// A field with its accessors; their order is fixed.
#define HUB_FIELD(Type, Name, field)                                                                                   \
public:                                                                                                                \
    virtual Type get##Name() const                                                                                     \
    {                                                                                                                  \
        return field;                                                                                                  \
    }                                                                                                                  \
    virtual void set##Name(Type value)                                                                                 \
    {                                                                                                                  \
        field = std::move(value);                                                                                      \
    }                                                                                                                  \
                                                                                                                       \
private:                                                                                                               \
    Type field { }

// The managers, the network client and the downloader belong to this object, and its accessors
// lend them out as plain pointers. Being a Node, it is reference counted by the engine. The
// callbacks it registers for notices capture this, so those registrations must not outlive it.
class GameContext : public engine::Node, public FrontRequests, public GameRequests, public StoreLists, public Banners {
public:
    using _SELL_ITEM = SellItem;

    // The bridge code dereferences the result without a check, so this has to return an object
    // even before init has built the player and the managers.
    static GameContext* getCtx(); // made by the first call
    static bool exists();
    static void removeCtx();

    // Until this has run, GetPlayer and the manager accessors return null, so code that may run
    // earlier has to test them, as the alarm and query code does for the player.
    bool init() override; // false: the tables could not be loaded
    void Update(float dt);
    static void schedule_networkUpdate(float dt);

    // The app's Java side
    using XXOSFuncPtr = int (*)(int event, const char* text1, int number1, int number2, const char* text2);
    // Stores a plain function pointer, which cannot carry any state of its own. Until this is
    // called javaFunction_ is null, so bind it before an event has to reach the Java side.
    void bindXXOSFuncPtr(XXOSFuncPtr function) { javaFunction_ = function; }
    int sendJavaEvent(int event, const char* text1, int number1, int number2, const char* text2);

    // Owned state; null until the first init
    Player* GetPlayer() const { return player_.get(); }
    // This and the accessors after it lend a pointer that the hub's unique_ptr still owns: never
    // delete it, and don't keep it beyond the object it points to.
    CGuildMgr* GetGuildMgr() const { return guildMgr_.get(); }
    CEventMgr* GetEventMgr() const { return eventMgr_.get(); }
    CExchangeInfoMgr* GetExchangeInfoMgr() const { return exchangeMgr_.get(); }
    CGachaInfoMgr* GetGachaInfoMgr() const { return gachaMgr_.get(); }
    // 0 until it is set. alarm_Process_Restaurant plans nothing while this is below 1, so the
    // version has to be set before the food alarms are asked for.
    std::int64_t GetDataVersion() const { return dataVersion_; }
    void SetDataVersion(std::int64_t version) { dataVersion_ = version; }
    // Refers to the hub's own field, so a reference that is kept shows the new key after
    // SetGuildWarKey. Copy it where the old one is still needed.
    const ST_GuildWarKey& GetGuildWarKey() const { return guildWarKey_; }
    void SetGuildWarKey(const ST_GuildWarKey& key) { guildWarKey_ = key; }

    // Files, sizes, language
    static void getXmlDocWithFile(pugi::xml_document* document, const char* path);
    // A fixed 16:9 frame that depends on neither the device nor the hub, so it can be read before
    // the hub exists.
    static engine::Size getDesignResolutionSize() { return {1280, 720}; }
    static engine::Size getVisibleSize();
    std::uint8_t getLanguageType() const;
    void setLocale_DefaultFontName();
    std::string getCurLocale_DefaultFontName() const;

    // Session
    void Network_ConnectTry(const char* host = nullptr, std::uint16_t port = 0); // neither: the front server
    void Network_Connect_Retry();
    void Network_Connect_Complete();
    void Network_Connect_Fail();
    void Network_GiveUp(); // a connection that has fallen silent counts as failed
    bool IsGameServerConnected() const;
    void Network_SendPacket(const LQuindle::ST_Packet& packet);
    bool canSend(std::uint16_t id) const; // false: it is awaited and another awaited request is still open
    void Network_Send_Heartbeat();
    void Network_Process_Packet(const LQuindle::ST_Packet& packet);
    void on_received_wait_packet();
    void cb_block_buttons(engine::Node* watchdog);
    void cb_display_loading(engine::Node* watchdog);
    void cb_net_msg(engine::Node* watchdog);
    void show_send_retry();
    void askAgain(); // the unanswered question; what an unanswered order has changed, everything anew tells

    // Downloads
    bool Request_GetType(std::uint16_t id, const char* url, const char* body, const char* path);
    bool Request_PostType(std::uint16_t id, const char* url, const char* body);
    void Update_HttpAsyncData(const LQuindle::ST_Response_AsyncHttpObj& result);
    void REQ_ERRORLOG(const char* text);

    // Local notifications
    static std::int64_t alarm_getDelayTimeInSec(std::uint8_t hour); // until the device's clock shows it again
    // 1 to 4 are the stamina hours, 6 is full stamina, numbers from 7 are the forest slots and
    // 1000 stands for all restaurant foods. An id that belongs to none of these withdraws what was
    // planned under it.
    void alarm_Process(int id);
    void alarm_Process_Restaurant();

    static void listenPurgeCachedData(void* event);
    void schedule_PurgeCachedData(float dt);

    // Each use opens a public part for its two accessors and leaves the class private after its
    // field, so ordinary members that follow need a label of their own. The accessors are virtual,
    // so inserting or moving a line shifts the virtual functions behind it. The fields start
    // value-initialised: numbers at 0, flags false, strings empty.
    HUB_FIELD(int, CntNetWaitRetry, retryCount_);
    HUB_FIELD(std::uint16_t, NetDelayedCmd, awaitedReply_);
    HUB_FIELD(bool, IsNewAccount, newAccount_);
    HUB_FIELD(std::string, OriginFrontServerIP, originFrontServerIP_);
    HUB_FIELD(std::string, FrontServerIP, frontServerIP_);
    HUB_FIELD(std::uint16_t, OriginFrontServerPort, originFrontServerPort_);
    HUB_FIELD(std::uint16_t, FrontServerPort, frontServerPort_);
    HUB_FIELD(std::int64_t, PVPTargetPlayerUnique, pvpTarget_);
    HUB_FIELD(int, PVPTargetPlayerRank, pvpTargetRank_);
    HUB_FIELD(int, Secret1ShopCloseDateTimeT, secret1Close_);
    HUB_FIELD(int, Secret2ShopCloseDateTimeT, secret2Close_);
    HUB_FIELD(bool, IsNeedNotiSecret1Shop, secret1Notice_);
    HUB_FIELD(bool, IsNeedNotiSecret2Shop, secret2Notice_);
    HUB_FIELD(bool, IsInLuaBattle, inLuaBattle_);
    HUB_FIELD(std::uint8_t, KickOutType, kickOutType_);
    HUB_FIELD(std::uint8_t, AccountPermission, accountPermission_);
    HUB_FIELD(int, ProveBossCharUnique, proveBoss_);
    HUB_FIELD(std::uint8_t, ProveMapDifficulty, proveDifficulty_);
    HUB_FIELD(std::int64_t, OldGameMoney, oldGameMoney_);
    HUB_FIELD(int, OldCrystal, oldCrystal_);
    HUB_FIELD(int, OldWing, oldWing_);
    HUB_FIELD(int, OldMysteriousforestStamina, oldForestStamina_);
    HUB_FIELD(int, OldTowerPoint, oldTowerPoint_);
    HUB_FIELD(int, OldPVP1Point, oldPvp1Point_);
    HUB_FIELD(int, OldGuildPoint, oldGuildPoint_);
    HUB_FIELD(std::string, MarketURL, marketUrl_);

public:
    // Written out by hand because the setter does more than store the value. The pair keeps the
    // getter-then-setter order of HUB_FIELD.
    virtual std::string getLocaleString() const { return locale_; }
    virtual void setLocaleString(std::string locale); // the texts follow
    HUB_FIELD(std::string, RegionString, region_);

private:
    // Private, so that outside code cannot make a second hub on the stack or with new;
    // engine::make is a friend because it has to reach this constructor.
    GameContext();
    ~GameContext() override;
    friend engine::RefPtr<GameContext> engine::make<GameContext>();

    void beginLife();
    void observeNotices();
    void answer(const char* question, void (GameContext::*callback)(Query& query));
    void CB_EffMgr_PlaySoundEffect();
    // observeNotices registers these empty handlers like the one above, so their notices are heard
    // and dropped. Giving one a body is enough to make it react.
    void CB_EffMgr_ChangeCount() { }
    void CB_EffMgr_ChangeState() { }
    void CB_EffMgr_ChangeHP() { }
    // Each of these handlers calls query.answer on every path, also when there is no player or
    // hero. A new one should do the same, since the answer travels back inside the query.
    void CB_QueryCharPutItem(Query& query);
    void CB_QueryCharLevel(Query& query);
    void CB_QueryCharStar(Query& query);
    void CB_QueryCharUpgrade(Query& query);
    void CB_QueryHaveChar(Query& query);
    void CB_QueryPveNormalDeckSet(Query& query);
    void CB_QueryCharSkillUpgrade(Query& query);
    void CB_QueryTutorialIsOn(Query& query);
    // Null without a player. The hero still belongs to the player's data, so use the pointer
    // within the callback and don't store it.
    const ST_Character* heroOf(const Query& query) const;

    void dispatchReceived();
    void keepAlive(float dt);
    bool findFrontServer();
    void startWatchdog(bool isFirst);
    bool isQuestionOpen() const;
    void postpone(const LQuindle::ST_Packet& packet);
    void catchUp();

    std::string locale_;
    // Null until bindXXOSFuncPtr is called.
    XXOSFuncPtr javaFunction_ = nullptr;
    // Members are destroyed in reverse order of declaration. Unless the destructor releases them
    // earlier, http_ goes first, then client_, then the managers, and the player last. Keep the
    // player above whatever may still use it while shutting down.
    std::unique_ptr<Player> player_;
    std::unique_ptr<CGuildMgr> guildMgr_;
    std::unique_ptr<CEventMgr> eventMgr_;
    std::unique_ptr<CExchangeInfoMgr> exchangeMgr_;
    std::unique_ptr<CGachaInfoMgr> gachaMgr_;
    std::unique_ptr<LQuindle::LSelectClient<GameContext>> client_;
    std::int64_t dataVersion_ = 0;
    float keepAlive_ = 0;
    LQuindle::ST_Packet unanswered_; // the awaited request
    std::deque<LQuindle::ST_Packet> heldQuestions_;
    bool isDataStale_ = false; // what has become of an order isn't known
    bool wasLoaded_ = false; // all of the player's data, in this session
    bool isLoading_ = false; // again
    ST_GuildWarKey guildWarKey_{};
    std::map<std::string, std::string> fonts_;
    std::unique_ptr<LQuindle::LTAsyncHttpMgr<GameContext>> http_;
};

#undef HUB_FIELD
