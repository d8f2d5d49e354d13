/*
 * Runs the summon screen: it tells prices and free times, takes the player's choice, asks the
 * server for the draw and takes in the replies. Taps enter at menuCallback(), and whichever way
 * they take, a summon leaves through _runGacha(), which sets isDrawing_. While that is set or
 * reveal_ plays, the list's buttons do nothing. updateDataOnTop() sorts the replies and redraws
 * through _refreshUI(), while a clock renews the free times every second. A draw whose reply is
 * dropped or can't be awaited is ended by giveUpDraw().
 */
#include "game/system/heroes/GachaLayer.h"

#include "GameContext.h"
#include "data/VIPInfoMgr.h"
#include "engine/base/Random.h"
#include "game/system/heroes/SummonKinds.h"
#include "lib/Edition.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/StringManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "player/FirstTeam.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

namespace {

constexpr const char* kKeeper = "npc_gacha";
constexpr const char* kClock = "schedule_updateTimer";
constexpr std::uint8_t kEventPlace = 34;

// Panels of the list
constexpr int kGold = 20000;
constexpr int kCrystals = 30000;
constexpr int kVip = 40000;
constexpr int kStones = 50000;
constexpr int kEventBubble = 100000;
constexpr int kEventMark = 2007011;
// The same number as kEventBubble, but sought in the whole view and not in the list.
constexpr int kToast = 100000;

// Panels that show the price of one and of ten. isForGuildWar says in which of the two forms of
// the screen a panel appears; for kStones initMenu() decides once more by region.
constexpr struct {
    int panel;
    E_GACHA_TYPE kind;
    bool isForGuildWar;
} kPlainPanels[] = {
    {kStones, GACHA_6, false},
    {60000, GACHA_7, true},
    {70000, GACHA_8, true},
    {80000, GACHA_9, false},
    {90000, GACHA_10, false},
};

// What the texts beside the buttons explain, in the global edition.
constexpr struct {
    int panel;
    int button;
    const char* text;
} kHelp[] = {
    {kGold, 10007002, "ui.gacha.help.gold"},
    {kCrystals, 10007003, "ui.gacha.help.crystal"},
    {kStones, 10007004, "ui.gacha.help.summonite"},
};
// Bubbles follow the order of kHelp: 110000 for gold, 120000 for crystals, 130000 for stones. A
// new row there needs the next bubble in the layout.
constexpr int kFirstHelpBubble = 110000;

enum Button {
    GoldSingle = 2007002,
    GoldTen = 3007002,
    CrystalSingle = 4007002,
    CrystalTen = 5007002,
    VipSingle = 6007002,
    StoneSingle = 7007002,
    StoneTen = 7007003,
    WarHero = 8007002,
    WarHeroTen = 8007003,
    WarItem = 9007002,
    WarItemTen = 9007003,
    Leave = 11007002,
    Keeper = 11007003,
    Banner = 11007011,
    SoulStone = 12007002,
    SoulStoneTen = 12007003,
    Item = 13007002,
    ItemTen = 13007003,
    Boast = 22007020,
};

// Buttons that need no choice of their own: ten asks first, one is drawn at once if it can be
// paid. The others stand in the switch of menuCallback().
constexpr struct {
    int button;
    E_GACHA_TYPE kind;
    bool isTen;
} kPlainButtons[] = {
    {GoldTen, GACHA_2, true},
    {StoneSingle, GACHA_6, false},
    {StoneTen, GACHA_6, true},
    {WarHero, GACHA_7, false},
    {WarHeroTen, GACHA_7, true},
    {WarItem, GACHA_8, false},
    {WarItemTen, GACHA_8, true},
    {SoulStone, GACHA_9, false},
    {SoulStoneTen, GACHA_9, true},
    {ItemTen, GACHA_10, true},
};

bool isKorea()
{
    return AbsLayer::hub().getRegionString() == "ko";
}

// Null when the table or the kind is missing; callers then show an empty price or leave the
// panel's clock alone.
const ST_GachaInfo* summonOf(E_GACHA_TYPE kind)
{
    const CGachaInfoMgr* summons = AbsLayer::hub().GetGachaInfoMgr();
    return summons ? summons->GetGachaInfo(kind, true) : nullptr;
}

std::string priceText(E_GACHA_TYPE kind, bool isTen)
{
    const ST_GachaInfo* summon = summonOf(kind);
    return summon ? std::to_string(summonPrice(summon, isTen)) : "";
}

bool canSummon(E_GACHA_TYPE kind, bool isTen)
{
    ST_Point price;
    return AbsLayer::player()->CanRunGacha(kind, isTen, price);
}

int heroCount()
{
    return AbsLayer::player()->characters().GetCharacterCount();
}

// From this level on VIPs have a summon of their own; 0: none.
int levelOfVipSummon()
{
    // The first level with the right wins. Levels are taken to follow one another, so the first
    // gap ends the search. No more than 50 are tried, which also keeps the 8-bit counter from
    // running over.
    constexpr std::uint8_t most = 50;
    const CVIPInfoMgr* levels = AbsLayer::player() ? AbsLayer::player()->GetVIPInfoMgr() : nullptr;
    for (std::uint8_t level = 1; levels && level <= most; ++level) {
        const ST_VIPInfo* vip = levels->GetVIPInfo(level);
        if (!vip)
            return 0;
        if (vip->ucIsPeriodGachaUseAvailable)
            return level;
    }
    return 0;
}

void glow(engine::Node* panel, bool on)
{
    // Acts only on a change: the clock calls this every second, and the blinking shouldn't be
    // ordered anew each time.
    const engine::Node* light = ui::find(panel, {8008});
    if (light && light->visible() != on)
        ui::blink(panel, {8008}, on);
}

}

GachaLayer::GachaLayer()
    : reveal_(*this, [this] {
        if (const int heroes = heroCount(); heroes >= 2 && heroes <= 5)
            hub().ZYRPlayer_PACKET_DATA_TRACKING(18 + 3 * (heroes - 2));
        _refreshUI();
    })
{
    // Nothing is asked for yet; the request of an earlier screen must not stand here.
    UI_GACHA::eCurRequstedGachaType = 0;
    UI_GACHA::ucTenTry = 0;
}

GachaLayer::~GachaLayer()
{
    effects().RemoveXML(text::format("e/%s.xml", kKeeper));
}

// --- Opening

void GachaLayer::initData(const char* param)
{
    // initMenu() picks the panels by this, so it must be known by then.
    isForGuildWar_ = param && std::string_view(param) == "guildwar";
    // Answered by VipSummonPreview, which fills vip_ and picks the banner.
    hub().ZYRPlayer_PACKET_REQ_GACHA_VIPGACHADATA_GET();
    vipLevelNeeded_ = levelOfVipSummon();
    sounds().preloadEffect("s/gacha_pop_bgm.mp3");
    sounds().preloadEffect("s/ZYR_SOUND_EFFECT_CHARACTER_SUMMON.mp3");
    for (int i = 0; i < 10; ++i)
        sounds().preloadEffect(text::format("s/gacha_pop%d.mp3", i));
}

GachaLayer::Node* GachaLayer::list() const
{
    return ui::find(getView(), {10000, 10000});
}

void GachaLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, IS_GLOBAL_VERSION ? "GachaUITest_eu.xml" : "GachaUITest.xml");
    if (!player())
        return;
    setUpHelp();
    for (const int panel : {kGold, kCrystals})
        ui::show(list(), {panel}, !isForGuildWar_);
    for (const auto& row : kPlainPanels)
        ui::show(list(), {row.panel}, row.isForGuildWar == isForGuildWar_);
    // After the loop, because kStones may have been shown there: outside the guild war, Korea gets
    // the VIP panel in its place.
    ui::show(list(), {kVip}, !isForGuildWar_ && isKorea());
    ui::show(list(), {kStones}, !isForGuildWar_ && !isKorea());
    ui::setText(list(), {kVip, 9000}, ui::words("ui.gacha.hero.this.week"));
    ui::setText(list(), {kVip, 9001}, ui::words("ui.gacha.hero.this.day"));
    _refreshUI();

    const std::string file = text::format("e/%s.xml", kKeeper);
    effects().LoadXML(file);
    if (Node* place = ui::find(view, {8010}))
        if (const auto keeper = effects().startLoop(file, kKeeper))
            place->add(keeper, 1);
    speak(CNpcChatData::ENTER1, 3);
    ShowMultiBannerPopup(BANNER_SUMMON, 0, 0);
}

void GachaLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    if (player()) // friends may be missing
        tutorial().triggerAtCondition({}, player()->purse.level);
}

void GachaLayer::speak(int firstLine, int lines)
{
    // Takes one of the lines at random: with 3 lines it adds 0 to 2. lines must be at least 1, as
    // it divides.
    CNpcChatMgr::getInstance()->UI_setNpcString(
        CNpcChatMgr::GACHA, firstLine + engine::random31() % lines, ui::find(list(), {9000}));
}

void GachaLayer::setUpHelp()
{
    // A bubble shows while its button is held. The number goes on even when a button is missing,
    // so the later bubbles still fit their texts.
    int bubble = kFirstHelpBubble;
    for (const auto& help : kHelp) {
        if (auto* button = ui::find<CustomActionButton>(list(), {help.panel, help.button}))
            button->setActionData(0, this, [this, bubble, text = help.text](int event, int, CustomActionButton*) {
                if (event != CustomActionButton::Pressed && event != CustomActionButton::Released)
                    return;
                ui::setText(list(), {bubble, 9000}, ui::words(text));
                ui::show(list(), {bubble}, event == CustomActionButton::Pressed);
            });
        bubble += 10000;
    }
}

// --- Panels

void GachaLayer::_refreshUI()
{
    if (!player())
        return;
    showPrices();
    showEvents();
    // Called once directly, so the times are right at once and not a second later.
    schedule_updateTimer();
    every(kClock, 1, [this](float) { schedule_updateTimer(); });
}

void GachaLayer::showPrices()
{
    const int stones = player()->purse.summonStones;
    for (const auto& row : kPlainPanels) {
        ui::setText(list(), {row.panel, 9001}, priceText(row.kind, false));
        ui::setText(list(), {row.panel, 9002}, priceText(row.kind, true));
    }
    ui::setText(list(), {kStones, 9004}, text::format(" : %d", stones));
    // The price of a single summon for gold is left to schedule_updateTimer(), since it can turn
    // into "free".
    ui::setText(list(), {kGold, 9002}, priceText(GACHA_2, true));
    if (!isKorea())
        return ui::setText(list(), {kCrystals, 9002}, priceText(GACHA_4, true));
    ui::setText(list(), {kCrystals, 9002}, text::format("%d %s", stones, ui::words("ui.have.short")));
    showVipSummon();
}

void GachaLayer::showVipSummon()
{
    Node* panel = ui::find(list(), {kVip});
    ui::setText(panel, {9002}, priceText(GACHA_VIP, false));
    ui::show(panel, {10000}, vip_.hero > 0);
    if (Node* hero = ui::find(panel, {10000}); hero && vip_.hero > 0)
        LayoutManager::makeCharacterBoxUI(hero, vip_.hero, 0, 0, 0, 8000, 8001, 8002, 9000);
    for (int grade = 1; grade <= 5; ++grade)
        ui::show(panel, {50000, 8000 + grade}, grade == vip_.grade);
    for (int i = 0; i < 3; ++i) {
        Node* box = ui::find(panel, {20000 + 10000 * i});
        const bool isKnown = !ui::itemName(vip_.items[i]).empty();
        ui::show(box, {}, isKnown);
        if (isKnown)
            ui::showItem(box, vip_.items[i]);
    }
}

void GachaLayer::showEvents()
{
    makeEventString(kEventPlace, events_);
    auto* mark = ui::find<CustomActionButton>(list(), {kEventMark});
    setVisibleEventMark(mark, !events_.empty());
    if (mark)
        mark->setActionData(0, this, [this](int event, int, CustomActionButton*) {
            if (event == CustomActionButton::Pressed || event == CustomActionButton::Released)
                setEventInfoVisible(ui::find(list(), {kEventBubble}), event == CustomActionButton::Pressed, events_);
        });
}

// Runs on the ticks of kClock and at each refresh, so it touches only what time changes: the free
// summons, the texts for one summon and the glow.
void GachaLayer::schedule_updateTimer()
{
    const Player* me = player();
    if (!me)
        return;
    const std::time_t now = Player::getCurrentTimeT();
    // No panel glows while first-team heroes are missing or the tutorial plays, even if a summon
    // is free.
    const bool mayGlow = missingHeroes(*me) == 0 && !tutorial().IsPlayingTutorial();
    const auto clock = [](std::time_t seconds, const char* what) {
        return GetTimeString(static_cast<long>(seconds), 3, true, 0) + " " + ui::words(what);
    };

    Node* gold = ui::find(list(), {kGold});
    if (const ST_GachaInfo* summon = summonOf(GACHA_1)) {
        // The free summon is ready freeCoolTime after freeTime1: 600 + 10000 - 10400 leaves 200
        // seconds, and at 0 or below the wait is over.
        const std::time_t left = summon->freeCoolTime + me->gacha.freeTime1 - now;
        const bool isFree = me->gacha.freeCount > 0 && left < 1;
        // The clock shows only while free summons are left and the next isn't ready. Otherwise the
        // count is told, such as 0/5.
        ui::setText(gold, {9000},
            me->gacha.freeCount > 0 && !isFree ? clock(left, "ui.gacha.free.msg0")
                                               : text::format("%s: %d/%d", ui::words("ui.gacha.free"),
                                                   me->gacha.freeCount, int{summon->dailyFreeCount}));
        ui::setText(gold, {9001}, isFree ? ui::words("ui.free") : priceText(GACHA_2, false));
        glow(gold, isFree && mayGlow);
    }

    Node* crystals = ui::find(list(), {kCrystals});
    if (const ST_GachaInfo* summon = summonOf(GACHA_3)) {
        // No count of free summons here: the time alone decides.
        const std::time_t left = summon->freeCoolTime + me->gacha.freeTime3 - now;
        const bool isFree = left <= 0;
        const std::string owned =
            StringManager::createWithCommaFormat(std::to_string(me->purse.crystals)) + " " + ui::words("ui.have.short");
        ui::setText(crystals, {9000}, isFree ? ui::words("ui.gacha.free") : clock(left, "ui.gacha.free.msg1"));
        ui::setText(crystals, {9001}, isFree ? ui::words("ui.free") : isKorea() ? owned : priceText(GACHA_4, false));
        glow(crystals, isFree && mayGlow);
    }
}

void GachaLayer::chooseBanner()
{
    // -1 means that no banner fits, and 8013 is shown instead of 8014. The search starts at a
    // random place and tries each banner once: with 3 banners and first at 2 it looks at 0, 1 and
    // 2. The remainder is taken only for a count above 0.
    banner_ = -1;
    const int count = hub().getBannerListSizeByOpenPosition(BANNER_SUMMON_VIP);
    const int first = count > 0 ? engine::random31() % count : 0;
    for (int tried = 1; tried <= count && banner_ < 0; ++tried) {
        const int index = (first + tried) % count;
        const ST_Banner* banner = hub().getBannerByTypeNIndex(BANNER_SUMMON_VIP, index);
        const std::string picture = CheckValidBanner(banner) ? bannerPicture(banner, "mini_gacha.jpg") : "";
        if (picture.empty())
            continue;
        banner_ = index;
        LayoutManager::setTextureImage(ui::find<Sprite>(list(), {8014}), picture);
    }
    ui::show(list(), {8013}, banner_ < 0);
    ui::show(list(), {8014}, banner_ >= 0);
}

void GachaLayer::updateTopMenuData(const Packet* packet)
{
    AbsLayer::updateTopMenuData(packet);
    if (!isForGuildWar_ || !player())
        return;
    constexpr int icon = 8005;
    showOnlyPurse(icon, player()->purse.guildWarPoints);
}

// --- Buttons

bool GachaLayer::menuCallback(Node* sender)
{
    const int tag = sender->tag();
    // The order of the tests matters. A draw on its way swallows taps, or a second one could be
    // asked for; then the reveal gets its own buttons, ahead of popups and the list.
    if (isDrawing_ || !player() || reveal_.press(tag))
        return true;
    // Stands before the test for popups, which would leave this tap to others.
    if (tag == Boast && isTopPopup("PopupGachaContinue.xml"))
        return boast(), true;
    if (getPopup())
        return false;
    // The reveal didn't want the tap, but the buttons below must not work while it plays.
    if (reveal_.isPlaying())
        return true;
    for (const auto& row : kPlainButtons)
        if (row.button == tag) {
            if (row.isTen)
                askForTen(row.kind);
            else
                summonOrOffer(row.kind, false);
            return true;
        }
    switch (tag) {
    case ui::kBackButton:
    case Leave:
        layouts().CloseScene(true, 1);
        return true;
    case GoldSingle:
        return summonForGold(), true;
    case CrystalSingle:
        return summonForCrystals(), true;
    case CrystalTen:
        // The global edition goes straight to ten for crystals; elsewhere the button offers summon
        // stones.
        if (IS_GLOBAL_VERSION)
            askForTen(GACHA_4);
        else
            chooseCurrency(true);
        return true;
    case VipSingle:
        return summonForVips(), true;
    case Item: // the crystals must cover a hero as well
        if (canSummon(GACHA_4, false))
            summonOrOffer(GACHA_10, false);
        else
            offerMissing(GACHA_10);
        return true;
    case Keeper:
        return speak(CNpcChatData::NPC_TOUCH1, 2), true;
    case Banner:
        ShowBannerPopup(BANNER_SUMMON_VIP, banner_);
        return true;
    default:
        return false;
    }
}

void GachaLayer::summonForGold()
{
    // GACHA_1 goes first; when it can't be had, GACHA_2 is bought or, if that can't be paid, what
    // is missing is offered.
    if (canSummon(GACHA_1, false))
        _runGacha(GACHA_1, false);
    else
        summonOrOffer(GACHA_2, false);
}

// The first team's heroes are never refused here; the server has the last word.
void GachaLayer::summonForCrystals()
{
    // With two or more heroes missing, GACHA_3 is sent untested. With one missing it is GACHA_3 if
    // that can be had, else GACHA_4. With none missing the normal ways follow.
    if (missingHeroes(*player()) > 1 || canSummon(GACHA_3, false))
        _runGacha(GACHA_3, false);
    else if (missingHeroes(*player()) == 1)
        _runGacha(GACHA_4, false);
    else if (IS_GLOBAL_VERSION)
        summonOrOffer(GACHA_4, false);
    else
        chooseCurrency(false);
}

void GachaLayer::summonForVips()
{
    if (player()->GetVIPLevel() >= vipLevelNeeded_) {
        if (canSummon(GACHA_VIP, false))
            _runGacha(GACHA_VIP, true);
        return;
    }
    // Too low a level leads to the popup for charging crystals: OK and the second button do the
    // same.
    pushMessage("PopupOkCancel.xml", "vip.level.error", ui::words("ui.gacha.vip.error", ui::vipName(vipLevelNeeded_)),
        {ui::kPopupClose, ui::kPopupOk});
    ui::setText(popupRoot(), {9001}, ui::words("ui.daily.attend.vip.2"));
    for (const int button : {ui::kPopupOk, ui::kPopupSecond})
        inPopup(button, [this](Node*) {
            popPopup(true);
            makeChargeCrystalPopup("Normal");
        });
}

void GachaLayer::summonOrOffer(E_GACHA_TYPE kind, bool isTen)
{
    if (canSummon(kind, isTen))
        _runGacha(kind, isTen);
    else
        offerMissing(kind);
}

void GachaLayer::askForTen(E_GACHA_TYPE kind)
{
    // Whether ten can be paid is tested only after OK, in summonOrOffer(). The question appears in
    // any case, with an empty text if the kind is unknown.
    const ST_GachaInfo* summon = summonOf(kind);
    // The table is indexed by the kind itself, so its rows must keep the order of E_GACHA_TYPE.
    const SummonKind& how = kSummonKinds[kind];
    pushMessage("PopupOkCancel.xml", how.question,
        summon ? ui::words("ui.gacha.confirm", ui::words(text::format("ui.point.type.%d", int{how.currency})),
            summonPrice(summon, true))
               : "",
        {ui::kPopupClose, ui::kPopupOk});
    onPopup(ui::kPopupOk, [this, kind] { summonOrOffer(kind, true); });
}

// Crystals or summon stones, one or ten.
void GachaLayer::chooseCurrency(bool isForStones)
{
    pushPopup("PopupGacha_crystal_summon.xml", true);
    Node* root = popupRoot();
    const PlayerPurse& purse = player()->purse;
    ui::setText(root, {9000}, ui::words("ui.has.count") + " :");
    ui::setNumber(root, {9001}, isForStones ? purse.summonStones : purse.crystals);
    for (const int picture : {8000, 8002})
        ui::show(root, {picture}, !isForStones);
    for (const int picture : {8001, 8003})
        ui::show(root, {picture}, isForStones);
    for (const int note : {9004, 9005})
        ui::show(root, {note}, isForStones);
    ui::setText(root, {9004}, ui::words("ui.note.1.summon.stone"));
    ui::setText(root, {9005}, ui::words("ui.note.2.summon.stone"));

    constexpr struct {
        int button;
        int box;
        E_GACHA_TYPE kind;
        bool isTen;
    } ways[] = {
        {22007002, 10000, GACHA_4, false},
        {22007003, 20000, GACHA_4, true},
        {22007004, 30000, GACHA_6, false},
        {22007005, 40000, GACHA_6, true},
    };
    for (const auto& way : ways) {
        // Two of the four ways remain: for stones those with GACHA_6, for crystals those with
        // GACHA_4. All four buttons get a handler, but the other two are hidden.
        const bool isOffered = isForStones == (way.kind == GACHA_6);
        ui::show(root, {10000, way.box}, isOffered);
        ui::show(root, {way.button}, isOffered);
        ui::setText(root, {10000, way.box, 9000}, priceText(way.kind, way.isTen));
        onPopup(way.button, [this, way] { summonOrOffer(way.kind, way.isTen); });
    }
}

void GachaLayer::offerMissing(E_GACHA_TYPE kind)
{
    // The kind's currency decides: game money and crystals lead to their charging popups, summon
    // stones to an explanation. What remains gets just a toast about guild war points.
    switch (kSummonKinds[kind].currency) {
    case POINT_GAME_MONEY:
        return makeGoChargeGamemoneyPopup();
    case POINT_CRYSTAL:
        return makeGoChargeCrystalPopup();
    case POINT_SUMMON_STONE:
        pushMessage(
            "PopupOkCancel.xml", "not.enough.summon.stone", ui::words("ui.note.1.summon.stone"), {ui::kPopupSecond});
        ui::setText(popupRoot(), {9001}, ui::words("ui.not.enough.summon.stone"));
        return inPopup(ui::kPopupSecond, [this](Node*) { popPopup(true); });
    default:
        return ui::toast(getView(), {kToast}, ui::words("ui.guild.war.not.enough.guildwar.point"));
    }
}

void GachaLayer::_runGacha(E_GACHA_TYPE kind, bool isTen)
{
    // The callers have decided that the summon may be sent; nothing is tested here. isDrawing_ is
    // set before the request, so no tap on this screen can start a second one meanwhile.
    UI_GACHA::eCurRequstedGachaType = kind;
    UI_GACHA::ucTenTry = isTen;
    isDrawing_ = true;
    if (missingHeroes(*player()) > 0) {
        isLesson_ = true;
        // With 1, 2 or 3 heroes this sends 16, 19 or 22; without a hero it sends nothing.
        if (const int heroes = heroCount(); heroes >= 1)
            hub().ZYRPlayer_PACKET_DATA_TRACKING(16 + 3 * (heroes - 1));
        tutorial().pauseProc(true);
    }
    hub().ZYRPlayer_PACKET_REQ_GACHA_RUN(kind, isTen);
    // If the reply isn't awaited it may not come, and isDrawing_ would go on swallowing taps.
    if (hub().getNetDelayedCmd() != reply::Summoned)
        giveUpDraw(); // it didn't leave
}

// --- Replies

void GachaLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet) {
        updateTopMenuData(nullptr);
        return _refreshUI();
    }
    const PacketReader in = packet->payloadReader();
    switch (packet->id) {
    case reply::Summoned:
        return onSummoned(in.i32(0) == 1);
    case reply::VipSummonPreview:
        // The last value read is the byte at 22, so 23 bytes are the least; a shorter packet
        // leaves vip_ as it was.
        if (in.size() >= 23)
            vip_ = {in.i32(0), {in.i32(4), in.i32(8), in.i32(12)}, in.u8(22)};
        chooseBanner();
        return _refreshUI();
    case reply::DataLoaded:
        // Fresh data during a draw can come from netwait_do_proper_action(), after the summon's
        // reply was missed. The draw ends and the screen shows what the player has now.
        if (isDrawing_)
            giveUpDraw();
        updateTopMenuData(nullptr);
        return _refreshUI();
    default:
        return;
    }
}

bool GachaLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    // When the wait for a summon goes wrong, all data is asked for anew and the summon isn't sent
    // a second time: the server may have carried it out already.
    if (awaitedReply != reply::DataLoad && awaitedReply != reply::Summoned)
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}

void GachaLayer::discardData(std::uint16_t awaitedReply)
{
    // Once the awaited reply is dropped, the draw must end here, or the buttons would stay dead.
    if (awaitedReply == reply::Summoned && isDrawing_)
        giveUpDraw();
}

bool GachaLayer::onBackKey_released()
{
    if (isTopPopup("PopupGachaContinue.xml"))
        return false; // the stage has its own way back
    // The back key closes the result only when no further draw is on its way.
    if (isTopPopup("PopupGacha.xml") && !isDrawing_)
        return closeResult(), true;
    // True swallows the key: leaving now would cut off a draw or its show.
    return isDrawing_ || reveal_.isPlaying();
}
