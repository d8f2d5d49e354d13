/*
 * Keeps what differs between the three leagues in one table and answers what the arena's screens
 * ask about a league. The functions hold no state of their own: they look up the league's row,
 * then read the player's records or the data tables at that moment. Defence teams travel both
 * ways, from the player's records to the team selection and from there, or from the hero list, to
 * the server. Buying fights, special league grades and a glow effect are here too.
 */
#include "game/system/arena/Leagues.h"

#include "AbsLayer.h"
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/Contents.h"
#include "data/ContentsHideInfoMgr.h"
#include "data/InfoMgr.h"
#include "data/PVP3GradeInfoMgr.h"
#include "engine/action/Actions.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/NodeTools.h"
#include "ui/Opponents.h"

#include <algorithm>
#include <map>

// The rows stand in enum order and PVP1 is 1, hence the minus one: PVP2 gives rows[1]. Values
// outside the enum are clamped to the nearest row, so 0 reads as PVP1.
const LeagueRow& leagueRow(E_PVP_TYPE league)
{
    static constexpr LeagueRow rows[] = {
        {nullptr, 0, 2, POINT_PVP1_STAMINA, BATTLE_PVP1, BATTLE_PVP1_DEFENCE},
        {"pvp2", CONTENTS_EVENT_BATTLE, 5, POINT_PVP2_STAMINA, BATTLE_PVP2, BATTLE_PVP2_DEFENCE},
        {"pvp3", CONTENTS_SPECIAL_LEAGUE, 6, POINT_PVP3_STAMINA, BATTLE_PVP3, BATTLE_PVP3_DEFENCE},
    };
    return rows[std::clamp<int>(league, PVP1, PVP3) - 1];
}

// What the data doesn't name isn't there.
bool isLeagueComing(E_PVP_TYPE league)
{
    const char* feature = leagueRow(league).feature;
    const auto* table = CInfoMgr::GetInstance()->GetContentsHideInfoMgr(AbsLayer::hub().GetDataVersion());
    // A league without a feature name is never hidden; for the others a missing table counts as
    // hidden.
    return feature && (!table || table->isContentsHide(feature, true));
}

bool hasUncheckedPVPRecord(E_PVP_TYPE league)
{
    return layouts().get_RES_MAINSTATUS_CHANGE_CHECK(leagueRow(league).news).value > 0;
}

int fightsLeft(E_PVP_TYPE league)
{
    return static_cast<int>(AbsLayer::player()->GetPointValue(leagueRow(league).stamina));
}

// --- Defence teams

const HeroIds& defenceDeck(E_PVP_TYPE league)
{
    const PlayerPvp& pvp = AbsLayer::player()->pvp;
    // The comparison serves as the index: 0 for PVP1, 1 for PVP2.
    return league == PVP3 ? pvp.pvp3Deck : pvp.leagues[league == PVP2].defenseDeck;
}

bool lacksDefence(E_PVP_TYPE league)
{
    const HeroIds& deck = defenceDeck(league);
    return std::any_of(deck.begin(), deck.end(), [](int hero) { return hero < 1; });
}

void saveDefenceDeck(E_PVP_TYPE league)
{
    CTeamSetMgr::save(leagueRow(league).defence, defenceDeck(league));
}

bool setPVPDeck(E_PVP_TYPE league)
{
    if (league != PVP1 && league != PVP2)
        return false;
    HeroIds chosen = CTeamSetMgr::load(leagueRow(league).defence).heroes;
    // Real ids move to the front in their chosen order, so the first place tells whether there are
    // any. A team that starts 0, 12, -1, 7 with nothing after it becomes 12, 7, 0, -1, and the -1
    // is then sent as 0.
    std::stable_partition(chosen.begin(), chosen.end(), [](int hero) { return hero > 0; });
    if (chosen[0] < 1)
        return false;
    std::replace_if(chosen.begin(), chosen.end(), [](int hero) { return hero < 0; }, 0);
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_PVP_DECK_SETTING(league, chosen);
    return true;
}

void create_PVP_initial_deck(E_PVP_TYPE league)
{
    if (setPVPDeck(league))
        return;
    const CharacterMgr& heroes = AbsLayer::player()->characters();
    const auto* table = AbsLayer::player()->GetCharacterInfoMgr();
    std::map<int, std::vector<int>, std::greater<>> byPower;
    // The limit counts different power values, not heroes. Heroes of equal power share an entry,
    // so more ids than places may be gathered; the check on taken below drops the surplus.
    for (int i = 0; i < heroes.GetCharacterCount() && byPower.size() < kDeckSize; ++i) {
        const ST_Character& hero = heroes.GetCharacterList()[i];
        if (table && table->GetCharacterInfo(hero.id))
            byPower[ui::battlePower(hero)].push_back(int{hero.id});
    }
    HeroIds deck{};
    std::size_t taken = 0;
    // Strongest first because of std::greater, equals in list order. Places left over stay 0.
    for (const auto& [power, ids] : byPower)
        for (const int id : ids)
            if (taken < deck.size())
                deck[taken++] = id;
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_PVP_DECK_SETTING(league, deck);
}

// --- Fights for crystals

void offerFights(AbsLayer& layer, E_PVP_TYPE league)
{
    int crystals = 0;
    AbsLayer::player()->CanPVPStaminaCharge(league, crystals);
    layer.pushMessage("PopupOkCancel.xml", "pvp.stamina.init", ui::words("ui.pvp.stamina.init", crystals),
        {ui::kPopupClose, ui::kPopupOk});
    // The price is captured by value, so the sum checked here is the one the popup showed.
    layer.onPopup(ui::kPopupOk, [&layer, league, crystals] {
        if (layer.canPayOrOffer({POINT_CRYSTAL, crystals, 0}))
            AbsLayer::hub().ZYRPlayer_PACKET_REQ_PVP_STAMINA_CHARGE(league);
    });
}

// --- Grades of the special league

int Get_MyPVP3BattlePoint()
{
    // Integer division drops the fraction: 12345 gives 123.
    return AbsLayer::player()->pvp.battlePoint / 100;
}

int gradeOf(int battlePoint)
{
    const auto* grades = AbsLayer::player()->GetPVP3GradeInfoMgr();
    // A missing table and a negative answer both end as 0.
    return std::max(grades ? grades->getGradeByPoint(battlePoint) : 0, 0);
}

std::string gradeName(int grade)
{
    return ui::localized(text::format("ui.pvp3.grade.%d", grade));
}

std::string gradePicture(int grade)
{
    return text::format("Kelda/image/mask/pvp3_icon_%d.png", grade);
}

void shine(engine::Node* glow)
{
    ui::show(glow, {});
    if (auto* sprite = dynamic_cast<engine::Sprite*>(glow)) {
        // Opacity starts at 0 so that the fade has a way to go. Half a turn in 3.5 seconds makes a
        // full turn every 7.
        sprite->setBlend(engine::Blend::additive());
        sprite->setOpacity(0);
        sprite->run(engine::fadeIn(1));
        sprite->run(engine::forever(engine::rotateBy(3.5f, -180)));
    }
}
