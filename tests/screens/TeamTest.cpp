/*
 * Checks the screen on which a team is chosen, from the heroes it offers to the battle or request
 * it ends in. enter puts an Opener below it, which plays the calling screen: it names the opponent
 * and the wounds and writes down what it is told. The tests tap heroes, answer requests with tell
 * and then look at the packets, at the team that CTeamSetMgr has saved, or at the battle data in
 * Utils. tell speaks to the screens alone, so what the rest of the program would do with an answer
 * is done by hand.
 */
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapEnterCharacterLayer.h"
#include "lib/Edition.h"
#include "lib/PacketWriter.h"
#include "lua/BattleStart.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/ScreenKit.h"

namespace {

constexpr int kStart = 4007002;
constexpr int kSave = 4007003;

// The screen below: whom it would fight, and what it hears.
class Opener : public AbsLayer, public TeamCaller {
public:
    void initMenu(Sprite*, Sprite*, Sprite*) override { }
    std::optional<TeamOpponent> teamOpponent() override { return opponent; }
    void leagueDeckStored() override { told += "stored "; }
    void leagueAttackAnswered() override { told += "answered "; }
    // No entry means that nothing is known about the hero, and he goes into battle without an old
    // wound.
    std::optional<ST_CharacterBattleStatus> towerStatus(int hero) override
    {
        const auto found = wounds.find(hero);
        return found == wounds.end() ? std::nullopt : std::optional(found->second);
    }
    GatherChoice gatherChoice() override { return {0, 1, 3}; }
    void forestTeamDone(BattleKind kind, int slot) override
    {
        told += "forest " + std::to_string(kind) + " " + std::to_string(slot) + " ";
    }

    // Empty while nobody is chosen, and then a start must send nothing and lead nowhere.
    std::optional<TeamOpponent> opponent;
    std::map<int, ST_CharacterBattleStatus> wounds;
    // Each call adds a word and a space, so a test sees both the order and any repetition.
    std::string told;
};

}

class TeamTest : public ScreenKit {
protected:
    TeamTest()
    {
        enterWorld();
        MapEnterCharacterLayer::install();
        signIn(77, 88);
        // Also the limit for hired heroes: one of level 61 is too strong for this player.
        me().purse.level = 60;
        me().SetNickName("Robin");
        connectToGame();
    }
    // The services are global and would otherwise stay as this test left them.
    ~TeamTest() override { screenServices() = {}; }

    Player& me() { return *hub->GetPlayer(); }
    void own(std::initializer_list<int> heroes, int level = 50)
    {
        for (const int id : heroes) {
            ST_Character hero;
            CreateNewCharacter(id, me().GetCharacterInfoMgr(), hero);
            hero.level = static_cast<std::int16_t>(level);
            me().Add_Character(hero);
        }
    }
    // The opener has to exist first, since the team screen is given it as its caller. Each call
    // makes a new one, so pointers to the last and what it was told are lost. Returns only when
    // the fade is over.
    MapEnterCharacterLayer& enter(int kind, int mapId = 0)
    {
        opener = &open<Opener, SCENE_TEST>();
        registerScenes({{SCENE_MAP_ENTER_CHARACTER, MapEnterCharacterScene::create}});
        openTeamScreen({.kind = kind, .caller = opener, .place = 1, .mapId = mapId});
        settle();
        step(0.5);
        eventually([this] { return app->frame(0.1), !engine::director().isFading(); });
        return layer<MapEnterCharacterLayer>();
    }
    // --- The player's hands

    // A start that is pressed while a hero is still being loaded comes by itself later.
    void beforeTouch() override
    {
        // Looks at the spinner of each place on the stage, 50000 for the first and 10000 more for
        // each further one. A place without a spinner counts as ready.
        const auto areComing = [this] {
            for (int slot = 50000; slot < 50000 + kDeckSize * 10000; slot += 10000)
                if (const Node* spinner = ui::find(layer().getView(), {10000, 10000, slot, 8001}))
                    if (spinner->visible())
                        return true;
            return false;
        };
        // Time moves on only while a figure is coming; the false after the step makes eventually
        // ask again. Other screens have no such places and are left alone.
        if (waitsForFigures && dynamic_cast<MapEnterCharacterLayer*>(layouts().getScene()->getAbsLayer()))
            eventually([&] { return !areComing() || (step(0.05), false); });
    }
    // The same tags repeat in each row, so a button has to be sought below its own cell. The
    // result is null if the row or the button isn't there.
    Node* rowButton(int row, int tag)
    {
        auto* list = ui::find<engine::TableView>(layer().getView(), {10000, 10000, 10000, 500000});
        return findBelow(list->cell(row), tag);
    }
    // Three heroes share a row: index 4 is the second button of the second row, tag 3007003. The
    // index is a place in the list as shown, not a hero's id.
    void tapHero(int index)
    {
        Node* button = rowButton(index / 3, 3007002 + index % 3);
        ASSERT_TRUE(button);
        touch(button->toWorld({button->width() / 2, button->height() / 2}));
        step(0.1);
    }
    void tapMercenary(int row)
    {
        Node* button = rowButton(row, 3007005);
        ASSERT_TRUE(button);
        touch(button->toWorld({button->width() - 20, button->height() / 2}));
        step(0.1);
    }
    static Node* findBelow(Node* root, int tag)
    {
        if (!root || root->tag() == tag)
            return root;
        for (const auto& child : root->children())
            if (Node* found = findBelow(child, tag))
                return found;
        return nullptr;
    }
    // Zeros are places left empty, so the text has five numbers even for an empty team.
    std::string saved(int kind)
    {
        std::string ids;
        for (const int id : CTeamSetMgr::load(kind).heroes)
            ids += std::to_string(id) + " ";
        return ids;
    }
    // The chosen heroes before the slash, those who may be chosen after it.
    std::string count() { return ui::textAt(layer().getView(), {10000, 10000, 9003}); }
    void answered() { hub->on_received_wait_packet(); } // tell() speaks to the screens alone
    bool canStart()
    {
        auto* button = ui::find<CustomActionButton>(layer().getView(), {10000, 10000, kStart});
        return button && button->isEnabled();
    }
    // Map 1 with three stars. Without it the player is still a beginner, whose saved team is
    // cleared when he enters a map.
    void clearFirstMap() { me().mapProgress().pushMapClearInfo({1, 3, 1, 0}); }
    void joinGuild()
    {
        ST_GuildData guild;
        guild.uniqueNumber = 5;
        copyText(guild.name, "Owls");
        me().GetGuildMgr()->Register_Guild(guild, {});
        // The player and the registered guild have to carry the same number.
        me().guild.uniqueNumber = 5;
    }

    Opener* opener = nullptr;
    bool waitsForFigures = true;
};

TEST_F(TeamTest, RemembersTheTeamAsFarAsItMayStillFight)
{
    own({1, 2, 4, 5, 9, 27});
    clearFirstMap();
    me().pvp.leagues[1].defenseDeck = {2, 0, 0, 0, 0};
    ST_MysteriousForest_SearchedData searched;
    searched.usedCount = 2;
    searched.usedCharacters[0].id = 4;
    // The first number is the life that is left: hero 4 has fallen, while hero 5 with 1 may still
    // fight.
    searched.usedStatuses[0] = {0, 0, -1};
    searched.usedCharacters[1].id = 5;
    searched.usedStatuses[1] = {1, 0, -1};
    me().forest.searched = searched;
    struct Case {
        const char* name;
        int kind;
        const char* count;
    };
    // Five of the six heroes are saved each time. Hero 2 drops out of the league because he
    // defends in the other, and hero 4 out of the forest because he fell.
    for (const Case& c : {Case{"a map", BATTLE_MAP, "5/6"}, Case{"one defends in the other league", BATTLE_PVP1, "4/6"},
             Case{"one fell in the forest", BATTLE_ROBBERY, "4/6"},
             Case{"nobody but heroines: a new team", BATTLE_SPECIAL_WOMAN, "0/2"}}) {
        SCOPED_TRACE(c.name);
        CTeamSetMgr::save(c.kind, {1, 2, 4, 5, 9});
        enter(c.kind);
        EXPECT_EQ(count(), c.count);
        EXPECT_EQ(canStart(), c.count[0] != '0');
        pressBack();
        settle();
    }
    EXPECT_EQ(saved(BATTLE_SPECIAL_WOMAN), "0 0 0 0 0 ");
    // Those who remain move up, and the empty place goes to the end.
    EXPECT_EQ(saved(BATTLE_ROBBERY), "1 2 5 9 0 ");
}

TEST_F(TeamTest, ABeginnerChoosesAnew)
{
    // No map has been cleared here, which is the only thing that keeps the saved team from being
    // taken over.
    own({1, 2, 4});
    CTeamSetMgr::save(BATTLE_MAP, {1, 2, 4, 0, 0});
    enter(BATTLE_MAP, 1);
    EXPECT_EQ(count(), "0/3");
    EXPECT_FALSE(canStart());
    EXPECT_EQ(saved(BATTLE_MAP), "0 0 0 0 0 ");
}

TEST_F(TeamTest, KeepsTheOrderThatItsBattleAsksFor)
{
    own({1, 2, 4, 5, 9, 27});
    // The same taps are made for both battles and end in different orders, so the kind of battle
    // decides and not only the order of the taps. Leaving without a start keeps the team.
    for (const int kind : {int{BATTLE_PRACTICE}, int{BATTLE_PVP2}}) {
        enter(kind);
        for (const int index : {4, 2, 0, 1, 3, 5}) // the sixth finds no place
            tapHero(index);
        EXPECT_EQ(count(), "5/6");
        press(5007002); // off the stage, and in again as the last
        step(0.1);
        tapHero(5);
        pressBack();
        settle();
    }
    EXPECT_EQ(saved(BATTLE_PRACTICE), "1 2 5 9 27 ");
    EXPECT_EQ(saved(BATTLE_PVP2), "1 2 27 4 9 ");
}

TEST_F(TeamTest, EntersAMapOnce)
{
    own({1, 2, 4, 5, 9});
    clearFirstMap();
    CTeamSetMgr::save(BATTLE_MAP, {1, 2, 4, 5, 9});
    enter(BATTLE_MAP, 1);
    sent();
    // The second press comes before any answer and must not become a second request.
    press(kStart);
    press(kStart);
    const auto requests = sent();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].id, 37);
    pressBack();
    EXPECT_EQ(&layer(), &layer<MapEnterCharacterLayer>()) << "no way back while the server opens the map";

    tell(reply::MapEntered, PacketWriter().i32(2)); // no stamina
    tell(reply::MapEnterEnd);
    step(1.2);
    // The refusal makes the screen ask for the player's data again, and the start stays locked
    // until that has arrived.
    EXPECT_EQ(sentIds(), "8 ");
    EXPECT_FALSE(canStart());
    tell(reply::DataLoad);
    EXPECT_TRUE(canStart());
    // No request is open at this point, so even a yes must not start a battle.
    tell(reply::MapEntered, PacketWriter().i32(1)); // far too late
    tell(reply::MapEnterEnd);
    EXPECT_TRUE(canStart());

    answered();
    press(kStart);
    EXPECT_EQ(sentIds(), "37 ");
    tell(reply::MapEntered, PacketWriter().i32(1).zeros(37));
    ST_EnemyDropItem drop;
    // The number comes from the packet and has to be cut down to kDropItems before it is used. The
    // two packets also show that drops are gathered until the end is announced.
    drop.count = 200; // more than it can hold
    for (const int enemy : {101, 102}) {
        drop.sourceId = enemy;
        tell(reply::MapDrops, PacketWriter().u8(1).put(drop));
    }
    tell(reply::MapEnterEnd);
    step(2.5);
    const BattleEnterData& battle = Utils::share()->battle();
    EXPECT_EQ(battle.slMapUniqueNumber, 1);
    // The three stars that clearFirstMap entered.
    EXPECT_EQ(battle.ucStarCount, 3);
    EXPECT_EQ(battle.MyNickName, "[No guild] Robin");
    ASSERT_EQ(battle.drops.size(), 2u);
    EXPECT_EQ(battle.drops[1].enemyId, 102);
    EXPECT_EQ(battle.drops[1].itemCount, kDropItems);
    EXPECT_EQ(battle.own[2].slCharacterUniqueNumber, 4);
}

TEST_F(TeamTest, FightsOnWithTheWoundsOfTheLastFloor)
{
    own({1, 2, 4, 5, 9});
    CTeamSetMgr::save(BATTLE_TOWER, {1, 2, 4, 5, 9});
    enter(BATTLE_TOWER);
    opener->wounds = {{2, {120, 700, -1}}};
    look("team_wounded");
    press(kStart);
    EXPECT_TRUE(canStart()) << "nobody to fight";
    opener->opponent.emplace();
    // Put in the second place with the first left empty. In battle he must stand first, and his
    // life of 55 has to move with him.
    opener->opponent->heroes[1].id = 27;
    opener->opponent->statuses[1] = {55, 10, 3};
    press(kStart);
    step(2.5);
    const BattleEnterData& battle = Utils::share()->battle();
    // Hero 1 has no entry among the wounds and gets -1; hero 2, in the second place, gets the 120
    // and 700 from his.
    EXPECT_EQ(battle.own[0].CurLifeForce, -1);
    EXPECT_EQ(battle.own[1].CurLifeForce, 120);
    EXPECT_EQ(battle.own[1].rlSkillEnegy, 700);
    EXPECT_EQ(battle.enemies[0].CurLifeForce, 55);
    // The 3 in his status is not carried over into battle.
    EXPECT_EQ(battle.enemies[0].ssSkillRemainCount, -1);
}

TEST_F(TeamTest, ARefusedAttackLeadsBack)
{
    own({1, 2, 4, 5, 9});
    CTeamSetMgr::save(BATTLE_PVP1, {1, 2, 4, 5, 9});
    enter(BATTLE_PVP1);
    press(kStart);
    EXPECT_EQ(sentIds(), "") << "nobody is chosen";
    opener->opponent.emplace();
    opener->opponent->player.uniqueNumber = 12;
    press(kStart);
    EXPECT_EQ(sentIds(), "459 ");
    // Anything but 1 is a refusal. The caller hears of it at once, while the screen stays a moment
    // before it goes back.
    tell(reply::LeagueAttackBegun, PacketWriter().i32(50001));
    EXPECT_EQ(opener->told, "answered ");
    step(2.2);
    settle();
    EXPECT_EQ(&layer(), opener);
}

TEST_F(TeamTest, StartsWhileAFigureIsStillLoading)
{
    // Turns off the waiting in beforeTouch, and the heroes are touched directly because tapHero
    // would let time pass.
    waitsForFigures = false;
    own({1, 2, 42});
    enter(BATTLE_PVP1);
    opener->opponent.emplace();
    opener->opponent->player.uniqueNumber = 12;
    for (int index = 0; index < 3; ++index) {
        const Node* hero = rowButton(0, 3007002 + index);
        touch(hero->toWorld({hero->width() / 2, hero->height() / 2}));
    }
    press(kStart);
    std::string told;
    // The start was pressed too early and is made up for later. Adding up the packets of all steps
    // proves that it is sent just once.
    EXPECT_TRUE(eventually([&] { return step(0.1), told += sentIds(), told == "459 "; })) << told;
    EXPECT_EQ(count(), "3/3");
}

TEST_F(TeamTest, StoresADefenceOfFive)
{
    own({1, 2, 4, 5, 9});
    enter(BATTLE_PVP1_DEFENCE);
    // Four are too few for a defence, so saving sends nothing until the fifth is in.
    for (int index = 0; index < 4; ++index)
        tapHero(index);
    press(kSave);
    EXPECT_EQ(sentIds(), "");
    tapHero(4);
    press(kSave);
    EXPECT_EQ(sentIds(), "455 ");
    EXPECT_EQ(saved(BATTLE_PVP1_DEFENCE), "0 0 0 0 0 ") << "the server has not said yes";
    // A refusal must neither save the team nor tell the caller, which is why "stored " appears
    // only once at the end.
    tell(reply::LeagueDeckSet, PacketWriter().i32(0));
    // Done by hand before the yes, because tell doesn't update the player.
    me().pvp.leagues[0].defenseDeck = {1, 2, 4, 5, 9};
    tell(reply::LeagueDeckSet, PacketWriter().i32(1));
    settle();
    EXPECT_EQ(saved(BATTLE_PVP1_DEFENCE), "1 2 4 5 9 ");
    EXPECT_EQ(&layer(), opener);
    EXPECT_EQ(opener->told, "stored ");
}

TEST_F(TeamTest, HiresOneHeroOfTheGuild)
{
    own({1, 2, 4, 5});
    clearFirstMap();
    joinGuild();
    enter(BATTLE_MAP, 1);
    press(2007007);
    EXPECT_EQ(sentIds(), "262 ");
    const auto offer = [](std::int64_t owner, int hero, int level) {
        ST_GuildMercenaryDataWithPlayerData record;
        record.ownerUniqueNumber = owner;
        copyText(record.ownerNickName, "Marian");
        record.mercenary.character.id = hero;
        record.mercenary.character.level = static_cast<std::int16_t>(level);
        record.mercenary.character.star = 1;
        return record;
    };
    // Owner and hero who have already helped: the offer of owner 14 below has the same pair.
    me().guild.usedMercenaries.push_back({14, 3, 0, 0});
    tell(reply::GuildMercenariesBegin);
    tell(reply::GuildMercenaries,
        PacketWriter()
            .u8(200) // more than come
            .put(offer(11, 1, 20))
            .put(offer(12, 27, 40))
            .put(offer(13, 9, 61)) // stronger than the player
            .put(offer(14, 3, 30)) // helped today
            .put(offer(77, 2, 30))); // his own
    tell(reply::GuildMercenariesEnd);
    // The first row is the hero of owner 12, as the request shows at the end, although owner 11
    // came first in the packet.
    tapMercenary(0);
    EXPECT_EQ(count(), "1/4");
    tapMercenary(1);
    EXPECT_EQ(count(), "1/4") << "one is enough";
    // Back to the player's own heroes, since a hired one can't go alone without testing how the
    // two go together.
    press(2007002);
    tapHero(0);

    press(kStart);
    // Hiring costs money, so the start asks first. Without enough of it the confirmation sends
    // nothing, and the same team can start once the purse is full.
    EXPECT_EQ(popupName(), "GuildMercenaryUsePopup.xml");
    press(22007002);
    EXPECT_EQ(sentIds(), "") << "he is poor";
    layer().clearPopup();
    me().purse.gameMoney = 1000000;
    press(kStart);
    press(22007002);
    const auto requests = sent();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].payloadReader().i64(40), 12);
    EXPECT_EQ(requests[0].payloadReader().u8(48), 1);
}

TEST_F(TeamTest, BringsAGathererOverFromAnotherTree)
{
    own({1, 2, 4, 5, 9, 27});
    setEdition("ko");
    // Fills the places from the front; the others stay 0. An end time in the past means that the
    // heroes are free again.
    const auto gather = [this](std::uint8_t slot, std::initializer_list<int> heroes, std::time_t end) {
        ST_MysteriousForest_GatherStatus status;
        status.slot = slot;
        status.type = 1;
        status.endTime = static_cast<std::int32_t>(end);
        std::size_t place = 0;
        for (const int id : heroes)
            status.characters[place++].id = id;
        me().SetMysteriousForest_GatherStatus(status);
    };
    const std::time_t now = Player::getCurrentTimeT();
    gather(1, {1, 2}, now + 600);
    gather(2, {4}, now + 600);
    gather(3, {5}, now - 1); // has come home
    enter(BATTLE_GATHER);
    // He is the only one at his tree, and taking him would leave it empty.
    tapHero(3);
    EXPECT_EQ(popupName(), "") << "the last one stays";
    tapHero(4);
    EXPECT_EQ(count(), "1/6");
    // He gathers beside another hero, so he may leave, but only after two confirmations and with
    // the server's consent.
    tapHero(0);
    press(22007002);
    press(22007002);
    EXPECT_EQ(sentIds(), "185 ");
    answered();
    tell(reply::ForestDeckChanged, PacketWriter().i32(1).u8(1).i32(0).u32(0));
    step(0.5);
    // Hero 1 remains at the first tree, so it was hero 2 who left. The next tap then adds him like
    // anybody who is free.
    EXPECT_EQ(int{me().forest.gatherSlots[1].characters[0].id}, 1);
    tapHero(0);
    EXPECT_EQ(count(), "2/6");
    press(kSave);
    press(22007002);
    EXPECT_EQ(sentIds(), "183 ");
    tell(reply::ForestGatherBegun, PacketWriter().i32(1).u8(0));
    settle();
    // The kind of battle and the slot that the answer named, 0.
    EXPECT_EQ(opener->told, "forest 9 0 ");
}
