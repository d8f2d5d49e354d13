/*
 * Keeps the one hub that the rest of the game reaches through getCtx, and drives network,
 * downloads and the player's alarms once a frame. The first getCtx makes the hub and beginLife
 * starts it, while init loads the tables and builds the player and its managers, and may run again
 * on the same hub. Update passes packets on only while client_ is set; downloads and alarms don't
 * depend on it. The current locale also decides the language number and the font.
 */
#include "GameContext.h"

#include "GameContextBridge.h"
#include "GameUserData.h"
#include "data/ExchangeInfoMgr.h"
#include "data/GachaInfoMgr.h"
#include "data/InfoMgr.h"
#include "data/TableReader.h"
#include "engine/app/Application.h"
#include "engine/armature/Armature.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scheduler.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "manager/StringManager.h"
#include "net/ErrorLog.h"
#include "net/LSelectClient.h"
#include "net/Screens.h"
#include "net/Session.h"
#include "player/CEventMgr.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"

#include <pugixml.hpp>

namespace {

constexpr float kHeartbeatSeconds = 60;
constexpr const char* kPurge = "schedule_PurgeCachedData";

engine::RefPtr<GameContext>& theHub()
{
    // The holder is allocated and not freed, so the hub isn't destroyed among the other statics at
    // exit. removeCtx decides when it goes.
    static auto* hub = new engine::RefPtr<GameContext>;
    return *hub;
}

}

// --- Life

GameContext* GameContext::getCtx()
{
    if (!theHub()) {
        // Stored before beginLife runs, because code called from there may itself ask for getCtx
        // and would otherwise make a second hub.
        theHub() = engine::make<GameContext>();
        theHub()->beginLife();
    }
    return theHub();
}

bool GameContext::exists()
{
    // Asks without creating, unlike getCtx.
    return theHub().get() != nullptr;
}

void GameContext::removeCtx()
{
    if (!exists())
        return;
    // The counterpart of the entered in beginLife, called while the hub can still be reached
    // through getCtx.
    theHub()->exited();
    theHub() = nullptr;
    engine::Object::destroyDropped();
}

GameContext::GameContext() = default;

void GameContext::beginLife()
{
    http_ = std::make_unique<LQuindle::LTAsyncHttpMgr<GameContext>>(this);
    installBridgeHub();
    screens().initEffects("Kelda/image/effect/", "Kelda/ko/image/effect/", "s/");
    observeNotices();
    entered(); // it stands in no scene, yet its timers run from the start
}

GameContext::~GameContext()
{
    session() = {};
    removeBridgeHub();
}

bool GameContext::init()
{
    table::setArchivePath([] { return engine::files().fullPath("data.zip"); });
    CInfoMgr& tables = *CInfoMgr::GetInstance();
    // Emptied first, so that a second init doesn't load on top of old rows.
    tables.ClearAll();
    // A failed load doesn't end the method: player and managers are still set up, and the caller
    // learns of it from the result.
    const bool areLoaded = tables.Req_Load(dataVersion_);

    // The player object outlives a second init, so pointers to it stay valid. The managers below
    // are made anew each time.
    if (player_) {
        player_->init();
    } else {
        player_ = std::make_unique<Player>();
        player_->setStoreMapLookup([] { return guidance().storeMap(); });
    }

    guildMgr_ = std::make_unique<CGuildMgr>();
    guildMgr_->Create();
    eventMgr_ = std::make_unique<CEventMgr>();
    exchangeMgr_ = std::make_unique<CExchangeInfoMgr>();
    gachaMgr_ = std::make_unique<CGachaInfoMgr>();
    // The assignments above destroyed any earlier managers, so the player must be given the new
    // ones before it is used further.
    player_->setGuildMgr(guildMgr_.get());
    player_->setEventMgr(eventMgr_.get());
    player_->setGachaInfoMgr(gachaMgr_.get());

    player_->SetDataVersion(dataVersion_);
    player_->HistoricalArchive_SetInitLevel();

    setIsInLuaBattle(false);
    setKickOutType(0);
    setCntNetWaitRetry(0);
    setNetDelayedCmd(0);
    setAccountPermission(0);
    return areLoaded;
}

// --- Every frame

void GameContext::schedule_networkUpdate(float dt)
{
    getCtx()->Update(dt);
}

void GameContext::Update(float dt)
{
    if (client_) {
        client_->Network_Update(dt);
        dispatchReceived();
        keepAlive(dt);
        if (!getIsInLuaBattle()) // its screens lie hidden below it, and its end needs the data that it began with
            catchUp();
    }
    http_->Update();
    while (player_ && !player_->alarms.empty()) {
        const int alarm = player_->alarms.front();
        // Taken off the list before it is handled, so alarm_Process may add others, which are
        // still handled in this frame. player_ is tested again on every round.
        player_->alarms.pop_front();
        alarm_Process(alarm);
    }
}

void GameContext::dispatchReceived()
{
    LQuindle::ST_Packet packet;
    // Empties the queue in one frame, so replies that arrive together don't wait a frame each.
    while (client_->NextPacket(packet))
        Network_Process_Packet(packet);
}

void GameContext::keepAlive(float dt)
{
    keepAlive_ += dt;
    // The time must exceed 60 seconds, and it restarts from 0, not from the remainder: 60.02 also
    // begins again at 0. It counts only while there is a client.
    if (keepAlive_ <= kHeartbeatSeconds)
        return;
    keepAlive_ = 0;
    Network_Send_Heartbeat();
}

// --- The app's Java side

int GameContext::sendJavaEvent(int event, const char* text1, int number1, int number2, const char* text2)
{
    // The answer is -1 while no function is bound.
    return javaFunction_ ? javaFunction_(event, text1, number1, number2, text2) : -1;
}

// --- Downloads

bool GameContext::Request_GetType(std::uint16_t id, const char* url, const char*, const char* path)
{
    // A GET has no body but passes on a path; a POST is the reverse. The unnamed third parameter
    // is ignored.
    return http_->Req_AsyncHttp(id, url, nullptr, LQuindle::ASYNCHTTP_GET, path);
}

bool GameContext::Request_PostType(std::uint16_t id, const char* url, const char* body)
{
    return http_->Req_AsyncHttp(id, url, body, LQuindle::ASYNCHTTP_POST, nullptr);
}

void GameContext::Update_HttpAsyncData(const LQuindle::ST_Response_AsyncHttpObj& result)
{
    screens().response_DownLoadData(result);
}

void GameContext::REQ_ERRORLOG(const char* text)
{
    const int server = engine::settings().getInt("strGameServerNumber");
    // Without a text, server number, account or front server address the report is silently
    // dropped.
    if (!text || server <= 0 || GetAccountUniqueNumber() <= 0 || frontServerIP_.empty())
        return;
    const std::string url = frontServerIP_ + "/skyloom/qa_error_log.php";
    // The body is a temporary that lives until the end of this statement, so its pointer holds for
    // the call but not beyond.
    Request_PostType(0, url.c_str(), errorLogBody(GetAccountUniqueNumber(), server, text).c_str());
}

// --- Files and sizes

void GameContext::getXmlDocWithFile(pugi::xml_document* document, const char* path)
{
    const auto content = engine::files().read(path);
    // A file that can't be read leaves the document as it was, without a message. An empty one is
    // reported.
    if (!content)
        return;
    if (content->empty())
        return engine::messageBox("GameContext can not get file data", path);
    document->load_buffer(content->data(), content->size());
}

engine::Size GameContext::getVisibleSize()
{
    return engine::director().visibleSize();
}

// Twice, as what the first run lets go may itself hold on to others.
void GameContext::listenPurgeCachedData(void*)
{
    GameContext* hub = getCtx();
    // Scenes that die close together share one purge, as a scheduled one isn't added again.
    if (!hub->isScheduled(kPurge))
        engine::scheduler().times(hub, kPurge, 0, 0.5f, 1, [hub](float dt) { hub->schedule_PurgeCachedData(dt); });
}

void GameContext::schedule_PurgeCachedData(float)
{
    engine::armatures().clear();
    engine::director().purgeCaches();
}

// --- Language

void GameContext::setLocaleString(std::string locale)
{
    locale_ = std::move(locale);
    // The parameter has been moved from by now, so the member is passed on.
    StringManager::getStringManager()->setLocale(locale_);
}

std::uint8_t GameContext::getLanguageType() const
{
    constexpr const char* languages[] = {"ko", "en", "jp", "de", "cn", "tw", "es", "ru", "fr", "it", "pt"};
    const auto found = std::find(std::begin(languages), std::end(languages), locale_);
    // The number is the place in the list counted from 1: "jp" gives 3, and an unlisted locale
    // gives 0. Reordering the list would change the numbers.
    return found == std::end(languages) ? 0 : static_cast<std::uint8_t>(found - std::begin(languages) + 1);
}

void GameContext::setLocale_DefaultFontName()
{
    fonts_.clear();
    const GameUserData data;
    if (data.has("LOCALEFONT_ARRAY") && data.has("LOCALE_ARRAY")) {
        const auto locales = data.list("LOCALE_ARRAY");
        const auto fonts = data.list("LOCALEFONT_ARRAY");
        // Locales and fonts are paired by position. If the lists differ in length no pair is
        // taken, and every locale falls back to the common font.
        for (std::size_t i = 0; i < locales.size() && locales.size() == fonts.size(); ++i)
            fonts_[locales[i]] = fonts[i];
    } else if (const auto font = data.value("LOCALEFONT"), locale = data.value("LOCALE"); font && locale) {
        fonts_[*locale] = *font;
    }
}

std::string GameContext::getCurLocale_DefaultFontName() const
{
    const auto font = fonts_.find(locale_);
    // A locale with no entry, or with the entry "default", gets "res/f/NanumGothicBold.ttf".
    const bool hasOwn = !locale_.empty() && font != fonts_.end() && font->second != "default";
    return "res/f/" + (hasOwn ? font->second : "NanumGothicBold.ttf");
}
