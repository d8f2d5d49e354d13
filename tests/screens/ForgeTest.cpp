/*
 * Drives the forge screen by its controls and checks what comes of it: packet ids sent, the
 * player's data and the popup on top. The constructor builds one signed-in player whose hero wears
 * a full set of gear. From there each test gives materials, opens the layer, presses its way to a
 * request and plays the server's part through answer(), or shows that a choice is dropped.
 * Materials go into the bag before the layer opens, so the lists have rows to press.
 */
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "game/system/items/ForgeLayer.h"
#include "lib/PacketWriter.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/ScreenKit.h"

class ForgeTest : public ScreenKit {
protected:
    static constexpr int kHero = 1;

    ForgeTest()
    {
        enterWorld();
        hub->setRegionString("us");
        signIn(77, 88);
        me().purse.level = 60;
        me().purse.gameMoney = 100000000;
        me().purse.crystals = 100000;
        me().grantUpToCap(POINT_HERO, 1, kHero);
        // The pointer is dereferenced unchecked, so the hero must have been granted in the line
        // before.
        ST_Character& hero = *me().GetCharacter(kHero);
        hero.level = 60;
        hero.star = 5;
        hero.reinforcementRank = 8;
        for (int slot = 0; slot < kEquipSlots; ++slot) {
            // Starts at 0, so a slot for which the call finds nothing is left with item id 0
            // instead of a stray value.
            int item = 0;
            me().ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(kHero, slot, item);
            hero.equips[slot].itemId = item;
        }
        connectToGame();
    }

    Player& me() { return *hub->GetPlayer(); }
    // Walks the item ids upwards from 1 to 5999 and grants `count` of each of the first `kinds`
    // items of that type: give(8, 3, 50) asks for 50 each of the three lowest ids of type 8. If
    // there are fewer of them, it ends without a word.
    void give(int type, int kinds, int count)
    {
        for (int id = 1; id < 6000 && kinds > 0; ++id)
            if (const ST_ItemInfo* item = me().GetItemInfoMgr()->GetItemInfo(id); item && item->ucType == type) {
                me().grantUpToCap(POINT_ITEM, count, id);
                --kinds;
            }
    }
    void chooseHero()
    {
        press(2007002);
        pressInRow({550000}, 0, 5007002);
    }
    // Answers as the server does, so that the wait for it ends.
    void answer(std::uint16_t id, const PacketWriter& payload)
    {
        reply(id, payload);
        // The comma runs a frame first and then yields the test, so the screen goes on working
        // while the delayed command is awaited.
        eventually([this] { return frame(), !hub->getNetDelayedCmd(); });
    }
};

TEST_F(ForgeTest, GearGainsStarsFromMaterials)
{
    give(8, 3, 50);
    open<ForgeLayer, SCENE_FORGE>();
    look("forge");
    chooseHero();
    press(3007002);
    look("gear");
    // Two presses add and the third, on the neighbouring button, takes one back: 2 - 1 leaves the
    // count of 1 checked below.
    pressInRow({10000, 10000, 10000, 40000, 500000}, 0, 4007002);
    pressInRow({10000, 10000, 10000, 40000, 500000}, 0, 4007002);
    pressInRow({10000, 10000, 10000, 40000, 500000}, 0, 4007003);
    ASSERT_EQ(me().selections.reinforcementMaterials.size(), 1u);
    EXPECT_EQ(me().selections.reinforcementMaterials[0].count, 1);
    look("gear_chosen");
    // Copied before the request, so the check after the answer does not depend on what is still
    // selected by then.
    const int material = me().selections.reinforcementMaterials[0].itemId;
    press(2007003);
    EXPECT_EQ(sentIds(), "61 62 63 ");
    answer(reply::EquipmentReinforced, PacketWriter().i32(1));
    // The answer carries no count: the client itself takes the one chosen piece from the 50 given.
    EXPECT_EQ(me().GetItemCount(material), 49);
    EXPECT_GT(me().GetCharacter(kHero)->equips[0].exp, 0);
    step(0.7);
    look("gear_effect");
    press(2007006); // deaf while it plays
    EXPECT_TRUE(isShown({10000, 10000, 10000}));
}

TEST_F(ForgeTest, SoulStonesAreMelted)
{
    give(9, 7, 20);
    open<ForgeLayer, SCENE_FORGE>();
    press(2007006);
    press(2007008); // nothing selected
    EXPECT_EQ(popupName(), "");
    for (int i = 0; i < 3; ++i)
        pressInRow({10000, 10000, 20000, 40000, 500000}, 0, 4007002);
    look("melt");
    press(2007009);
    press(22007002);
    EXPECT_EQ(sentIds(), "544 545 546 ");
    const int ore = me().GetItemInfoMgr()->GetWeaponUpgradeItemUniqueNumber(0);
    const int betterOre = me().GetItemInfoMgr()->GetWeaponUpgradeItemUniqueNumber(1);
    // Two filled stacks, each an id and a count, are followed by three zeroed ones. The counts 2
    // and 1 are what the bag must hold afterwards.
    answer(reply::SoulStonesDivided,
        PacketWriter().i32(1).u8(1).u8(0).i32(ore).i16(2).i32(betterOre).i16(1).zeros(3 * sizeof(ST_Item)));
    EXPECT_EQ(me().GetItemCount(ore), 2);
    EXPECT_EQ(me().GetItemCount(betterOre), 1);
    step(4);
    look("melted");
    EXPECT_EQ(popupName(), "ForgeSoulStoneDivideResultPopup.xml");
}

TEST_F(ForgeTest, AWeaponGrowsAndGetsPowers)
{
    give(13, 5, 500);
    me().GetCharacter(kHero)->weaponLevel = 3;
    me().GetCharacter(kHero)->weaponOptions[0] = {STAT_POWER, 5};
    open<ForgeLayer, SCENE_FORGE>();
    press(2007007);
    chooseHero();
    look("weapon");
    for (int i = 0; i < 12; ++i)
        pressInRow({10000, 10000, 30000, 40000, 500000}, 0, 4007002);
    look("weapon_full");
    press(2007011);
    look("weapon_ask");
    press(22007002);
    EXPECT_EQ(sentIds(), "548 ");
    // The answer names the hero but no level, so the step from 3 to 4 checked below is the
    // client's own.
    answer(reply::WeaponUpgraded, PacketWriter().i32(1).u8(1).i32(kHero));
    step(4);
    look("weapon_grown");
    EXPECT_EQ(me().GetCharacter(kHero)->weaponLevel, 4);
    pressBack();
    step(0.5);
    press(2007010);
    look("powers");
    pressInRow({30000, 560000}, 1, 22007003);
    look("power_ask");
    press(22007002);
    EXPECT_EQ(sentIds(), "550 ");
    answer(reply::WeaponOptionAdded, PacketWriter().i32(0).i32(0).zeros(4)); // refused
    // A refusal leaves the choice of powers open, so the player can try again.
    EXPECT_EQ(popupName(), "ForgeWeaponOptionPopup.xml");
}

// Gear is chosen on a hero, materials for a purpose: neither is carried over, but a look into the gold shop costs nothing.
TEST_F(ForgeTest, WhatIsSelectedBelongsToOneHero)
{
    constexpr int other = 2;
    const std::initializer_list<int> materials = {10000, 10000, 10000, 40000, 500000};
    give(8, 3, 50);
    me().grantUpToCap(POINT_HERO, 1, other);
    *me().GetCharacter(other) = *me().GetCharacter(kHero);
    // The copy above took over the first hero's id as well. Without this line both would answer to
    // id 1.
    me().GetCharacter(other)->id = other;
    open<ForgeLayer, SCENE_FORGE>();
    chooseHero();
    press(3007002);
    pressInRow(materials, 0, 4007002);
    // Called directly in place of closing a screen that lay on top: the selection must outlive it.
    layer().updateDataOnTop(nullptr);
    EXPECT_EQ(me().selections.reinforcementMaterials.size(), 1u);
    press(2007002);
    // The same row as in chooseHero() but the next button, which changes the hero and so must
    // empty the selection.
    pressInRow({550000}, 0, 5007003);
    EXPECT_TRUE(me().selections.reinforcementMaterials.empty());
    EXPECT_FALSE(isShown(materials));
}

// The server takes what was sent: until it has answered, nothing else can be chosen or paid for.
TEST_F(ForgeTest, AWeaponAtWorkIsLeftAlone)
{
    give(13, 5, 500);
    me().GetCharacter(kHero)->weaponLevel = 3;
    open<ForgeLayer, SCENE_FORGE>();
    press(2007007);
    chooseHero();
    pressInRow({10000, 10000, 30000, 40000, 500000}, 0, 4007002);
    press(2007011);
    press(22007002);
    step(0.5);
    press(2007005);
    // Read once for both attempts: 548 comes from the confirmed upgrade, and the press on 2007005
    // has added nothing while the answer is out.
    EXPECT_EQ(sentIds(), "548 ");
    answer(reply::WeaponUpgraded, PacketWriter().i32(1).u8(1).i32(kHero));
    EXPECT_EQ(me().GetCharacter(kHero)->weaponLevel, 4);
}
