/*
 * Checks how heroes grow: by experience from items, by skill levels, by reinforcement with gear
 * and by stars for soul stones. HeroGrowthTest signs a player in and sets up his heroes and items;
 * the tests press buttons, read the requests that went out and play the server's part by handing
 * in the answers. Experience and skill choices are gathered first and sent when the player closes
 * the popup, moves on or starts something else, and with skills the next step waits for the
 * answer. HeroTraining is also tried alone, without a screen.
 */
#include "data/CharacterInfoMgr.h"
#include "data/SkillInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "game/system/heroes/HeroTraining.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/ScreenKit.h"

namespace {

constexpr int kAlen = 9;
constexpr int kStones = 4009;
constexpr int kNotebook = 1202; // 300 experience
constexpr int kRaiseSkill = 4007002;
constexpr int kFirstGear = 6007002;
constexpr int kReinforce = 5007003;
constexpr int kEvolve = 5007004;
constexpr int kNextHero = 5007010;
constexpr int kTraining = 2007006;

}

class HeroGrowthTest : public ScreenKit {
protected:
    // Rich enough that nothing fails for want of money or skill points by accident; a test that
    // needs a poor player lowers the purse itself.
    HeroGrowthTest()
    {
        enterWorld();
        signIn(77, 88);
        me().purse.level = 60;
        me().purse.gameMoney = 10000000;
        me().purse.skillPoint.stored = 10;
    }
    Player& me() { return *hub->GetPlayer(); }
    // Grants the hero, then overwrites his record. Experience is set one point above what the
    // level starts with, so that level and experience agree. The reference is to the player's own
    // record, so a test can go on changing the hero through it.
    ST_Character& join(int id, int level, int star = 3, int rank = 0)
    {
        me().grant(POINT_HERO, 1, id);
        ST_Character& hero = *me().GetCharacter(id);
        hero.level = static_cast<std::int16_t>(level);
        hero.exp = me().GetCharacterInfoMgr()->GetCharacterLevelInfo(hero.level)->slAccrueExp + 1;
        hero.star = static_cast<std::uint8_t>(star);
        hero.reinforcementRank = static_cast<std::uint8_t>(rank);
        hero.skillLevels[0] = 1;
        return hero;
    }
    void own(int item, int count) { me().grant(POINT_ITEM, count, item); }
    CharacterListLayer& openHero(int id)
    {
        auto& screen = open<CharacterListLayer, SCENE_CHARACTER_LIST>();
        screen.showCharacterInfoPopup(id);
        step(0.3);
        return screen;
    }
    // As the server sends it: the state changes before the screen hears of it.
    void answer(std::uint16_t id, const PacketWriter& payload)
    {
        reply(id, payload);
        // The comma runs one frame before each look at the pending command, because the answer is
        // handled only as frames pass. The 0.3 after it gives popups time to open or close.
        ASSERT_TRUE(eventually([this] { return frame(), hub->getNetDelayedCmd() == 0; }));
        step(0.3);
    }
    // An accepted answer starts with 1 and names the hero; a refusal is a lone 0.
    static PacketWriter raisedOnce(int hero) // the first skill
    {
        return PacketWriter().i32(1).i32(hero).u8(1).i64(0).u8(0);
    }
    // The steps are single bytes from offset 20 of the payload: three presses on the first skill
    // read as "3 0 0".
    static std::string steps(const LQuindle::ST_Packet& packet) // of the first three skills
    {
        const PacketReader in = packet.payloadReader();
        return text::format("%d %d %d", int{in.u8(20)}, int{in.u8(21)}, int{in.u8(22)});
    }
};

// --- Levels

TEST_F(HeroGrowthTest, SharesOutExperienceWithoutWaste)
{
    join(kAlen, 10);
    join(2, 58, 3); // two levels below the top of three stars
    own(kNotebook, 6);
    HeroTraining training;
    training.choose(me(), kNotebook);
    // The level before anything is given, to compare with the level after the first two units.
    const int level = training.progress(me(), kAlen).level;
    const auto offer = training.untilTop(me(), kAlen);
    EXPECT_EQ(offer.units, 6) << "no more than there are";
    EXPECT_TRUE(training.give(me(), kAlen, 2));
    EXPECT_GE(training.progress(me(), kAlen).level, level);
    EXPECT_EQ(training.unitsLeft(), 4);
    // Four are left, so five are refused as a whole and the four stay for the last call.
    EXPECT_FALSE(training.give(me(), kAlen, 5));
    EXPECT_EQ(training.untilTop(me(), kAlen).level, offer.level) << "the same end on the way";
    EXPECT_TRUE(training.give(me(), kAlen, 4));

    const auto* top = me().GetCharacterInfoMgr()->GetCharacterLevelInfo(60);
    // The start of level 60 plus all that level needs is the very end for three stars, so not even
    // one more unit may be taken.
    me().GetCharacter(2)->exp = top->slAccrueExp + top->slNeedExp;
    // Choosing the item again brings back all six: HeroTraining only shares out on paper, and the
    // player's own stock was never touched.
    training.choose(me(), kNotebook);
    EXPECT_TRUE(training.progress(me(), 2).isFinished);
    EXPECT_EQ(training.untilTop(me(), 2).units, 0);
    EXPECT_FALSE(training.give(me(), 2, 1));
    EXPECT_EQ(training.unitsLeft(), 6);
}

TEST_F(HeroGrowthTest, TellsTheServerOnceForEachPupil)
{
    connectToGame();
    join(kAlen, 10);
    join(2, 8);
    own(1201, 5);
    own(kNotebook, 6);
    open<CharacterListLayer, SCENE_CHARACTER_LIST>("result");
    step(0.3);
    ASSERT_EQ(popupName(), "ExpItemListPopup.xml");
    // Two units go to the first hero and one to the second. Nothing is sent until the popup
    // closes, and then there is one request for each hero, not one for each press.
    press(22007002);
    press(22007002);
    press(22007003);
    EXPECT_EQ(sentIds(), "");
    press(22007001);
    const auto requests = sent();
    ASSERT_EQ(requests.size(), 2u);
    for (const auto& request : requests) {
        const PacketReader in = request.payloadReader();
        bool isGrantFailed = false;
        // Does what the server would do before it answers: hero, item and count are read from the
        // request and applied to the player's state. Three of the five units are used, which
        // leaves the 2 checked below.
        EXPECT_TRUE(me().update_Item_Use_Exp(in.i32(16), in.i32(20), in.i16(24), isGrantFailed));
        EXPECT_TRUE(layouts().getScene()->childNamed("net_delay_menu_enable")) << "buttons wait for all answers";
        tell(reply::ExperienceGiven, PacketWriter().i32(1).i32(in.i32(16)));
    }
    EXPECT_FALSE(layouts().getScene()->childNamed("net_delay_menu_enable"));
    EXPECT_EQ(me().GetItemCount(1201), 2);

    press(kTraining);
    step(0.3);
    press(22007002);
    pressBack();
    // Reading the sent requests also empties the list, so each check sees only what went out since
    // the one before.
    EXPECT_EQ(sentIds(), "51 ");
    step(12.5); // refused: no answer ever comes
    EXPECT_FALSE(layouts().getScene()->childNamed("net_delay_menu_enable"));
    EXPECT_EQ(sentIds(), "8 ");
}

// --- Skills

TEST_F(HeroGrowthTest, CollectsSkillLevelsUntilThePlayerLeaves)
{
    connectToGame();
    join(kAlen, 20);
    join(2, 18);
    auto& screen = openHero(kAlen);
    for (int i = 0; i < 3; ++i)
        press(kRaiseSkill);
    EXPECT_EQ(sentIds(), "");
    press(kNextHero);
    const auto requests = sent();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(steps(requests[0]), "3 0 0");
    EXPECT_EQ(screen.heroId(), kAlen) << "until the server has answered";
    answer(reply::SkillsRaised, PacketWriter().i32(0)); // refused: he may leave all the same
    EXPECT_EQ(screen.heroId(), 2);

    press(kRaiseSkill);
    // The back key is held up like the change of hero: the popup stays open until the answer is
    // in.
    pressBack();
    EXPECT_EQ(sentIds(), "81 ");
    EXPECT_TRUE(screen.infoPopup());
    answer(reply::SkillsRaised, raisedOnce(2));
    EXPECT_FALSE(screen.infoPopup());
}

TEST_F(HeroGrowthTest, SpendsOnSkillsWhatIsThere)
{
    connectToGame();
    ST_Character& hero = join(kAlen, 20);
    const int price = me().GetSkillInfoMgr()->GetSkillLevelUpPrice(0, 1);
    // Exactly the price of the first step, so one press can be paid and the second can't.
    me().purse.gameMoney = price;
    auto& screen = openHero(kAlen);
    press(kRaiseSkill);
    press(kRaiseSkill); // too dear: what was chosen goes out first
    EXPECT_EQ(sentIds(), "81 ");
    answer(reply::SkillsRaised, PacketWriter().i32(0));
    EXPECT_EQ(popupName(), CharacterListLayer::kInfoPopup);
    press(kRaiseSkill);
    EXPECT_EQ(sentIds(), "81 ") << "a refused choice is tried again";
    answer(reply::SkillsRaised, raisedOnce(kAlen));
    // The offer to buy money belongs to the press that was too dear. It was put off until the paid
    // step had been accepted.
    EXPECT_EQ(popupName(), "GoChargeGamemoney_PopupOkCancel.xml");
    screen.popPopup(false);

    me().purse.gameMoney = 1000000;
    hero.skillLevels[0] = 22; // the hero's level and two for three stars
    // The record was changed behind the screen's back, so the popup has to read it again before
    // the press.
    screen.updateCharacterInfoPopup();
    press(kRaiseSkill);
    EXPECT_EQ(textAt({60000, 9000}), ui::words("ui.CharacterInfo.MaxSkillLevel"));
}

TEST_F(HeroGrowthTest, PaysForChosenSkillsBeforeAnythingElse)
{
    struct Case {
        int button;
        const char* popup;
    };
    connectToGame();
    join(kAlen, 30, 3);
    // With enough stones the evolve button leads to its question; without them it would only show
    // an error, as the test of the stars expects.
    own(kStones, 500);
    openHero(kAlen);
    for (const Case& c : {Case{kEvolve, "GoCharacterEvolution_PopupOkCancel.xml"}, {kReinforce, ItemGuide::kPopup},
             {kFirstGear, ItemGuide::kPopup}}) {
        SCOPED_TRACE(c.button);
        // Each case leaves one unpaid step behind before its button is pressed. The request for it
        // has to go out first, and the button's own popup may open only after the answer.
        press(kRaiseSkill);
        press(c.button);
        EXPECT_EQ(sentIds(), "81 ");
        EXPECT_EQ(popupName(), CharacterListLayer::kInfoPopup);
        answer(reply::SkillsRaised, raisedOnce(kAlen));
        EXPECT_EQ(popupName(), c.popup);
        layer().popPopup(false);
    }
}

// --- Grades

TEST_F(HeroGrowthTest, ReinforcesOrTellsWhy)
{
    connectToGame();
    ST_Character& hero = join(kAlen, 30);
    auto& screen = openHero(kAlen);
    press(kReinforce);
    ASSERT_EQ(popupName(), "CharacterItemEquipPopup.xml");
    EXPECT_TRUE(isShown({30000})) << "six pieces of gear are missing";
    press(22007900);
    EXPECT_TRUE(isShown({20000})) << "the way to one of them";
    // One piece for each slot, owned but not yet put on. This is the quick way, which sends 69;
    // with the gear already worn, further down, the same hero sends 67.
    for (int slot = 0; slot < kEquipSlots; ++slot)
        own(screen.gearItem(slot), 1);
    screen.updateCharacterInfoPopup(); // nothing is missing any more
    EXPECT_TRUE(isShown({40000}));
    press(22007904);
    EXPECT_EQ(sentIds(), "69 ");
    answer(reply::HeroReinforcedQuickly, PacketWriter().i32(1).i32(kAlen));
    EXPECT_EQ(popupName(), "PopupEffectUpgrade.xml");
    // The effect popup ignores the back key and closes only by its button.
    pressBack();
    EXPECT_EQ(popupName(), "PopupEffectUpgrade.xml");
    press(22007002);
    EXPECT_EQ(popupName(), CharacterListLayer::kInfoPopup) << "unpolished gear brings no gift";

    for (int slot = 0; slot < kEquipSlots; ++slot)
        hero.equips[slot] = {screen.gearItem(slot), 30000};
    press(kReinforce);
    EXPECT_EQ(sentIds(), "67 ");
    answer(reply::HeroReinforced, PacketWriter().i32(1).i32(kAlen));
    press(22007002);
    EXPECT_EQ(popupName(), "PopupRewardItem.xml");
    press(22007002);
    EXPECT_EQ(popupName(), CharacterListLayer::kInfoPopup);
}

// --- Stars

TEST_F(HeroGrowthTest, RaisesStarsAndSummonsForSoulStones)
{
    connectToGame();
    join(kAlen, 30, 3);
    auto& screen = openHero(kAlen);
    press(kEvolve);
    EXPECT_EQ(textAt({60000, 9000}), ui::words("ui.Error.2"));
    own(kStones, 500);
    press(kEvolve);
    // The question before evolving may or may not come up; it is confirmed only if it is there.
    if (popupName() != CharacterListLayer::kInfoPopup)
        press(22007002);
    EXPECT_EQ(sentIds(), "71 ");
    answer(reply::HeroEvolved, PacketWriter().i32(1).i32(kAlen));
    EXPECT_EQ(screen.hero()->star, 4);
    EXPECT_EQ(popupName(), "PopupEffectEvolution.xml");
    press(22007002);
    screen.closeCharacterInfoPopup();

    const int stranger = 8;
    own(me().GetCharacterInfoMgr()->GetCharacterInfo(stranger)->slSoulUniqueNumber, 500);
    screen.heroesChanged();
    step(0.3);
    press(3007002); // the last row in sight has heroes who lack stones
    ASSERT_EQ(popupName(), "CharacterSoulInfoPopup.xml");
    const std::string stones = textAt({10000, 9001});
    // The screen is asked which hero was opened, so the test needn't know who stands in that row.
    // One more of his stones has to change the count shown.
    own(me().GetCharacterInfoMgr()->GetCharacterInfo(screen.heroId())->slSoulUniqueNumber, 1);
    screen.updateDataOnTop(nullptr); // back from the map where they are found
    EXPECT_NE(textAt({10000, 9001}), stones);
}
