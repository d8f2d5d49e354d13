/*
 * Tests the bag in two ways. BagTest fills the bag by hand, reads the packets the screen sends and
 * plays the server's answers with tell(), so it can also hold an answer back. BagRoad signs in to
 * the local server and walks through selling, using, changing and opening items, where answers
 * arrive only while the game is played on. In both, an item has to be selected before the buttons
 * for it are pressed.
 */
#include "game/system/items/EquipmentLayer.h"

#include "data/ItemInfoMgr.h"
#include "manager/EffectManager.h"
#include "net/ReplyIds.h"
#include "screens/ItemKit.h"
#include "screens/LiveKit.h"

namespace {

constexpr int kAlensStones = 4009;
constexpr int kNotebook = 1202;
constexpr int kUniversalStone = 1234;
constexpr int kBox = 1243; // study items
constexpr int kHeroBox = 1245; // soul stones
constexpr int kCopperSword = 2021;
constexpr int kSwordPiece = 3061;

// Tags of the buttons. AllTab is the first of seven tabs and Slot the first of four places in a
// row; the others are reached by adding an offset.
enum Button {
    AllTab = 2007002,
    Slot = 3007002,
    Sell = 4007002,
    Details = 4007003,
    Use = 4007004,
    Change = 4007006,
    OpenBox = 4007007,
    Close = 22007001,
    Ok = 22007002,
    Plus = 22007004,
    Most = 22007005,
};

}

class BagTest : public ItemKit { };

TEST_F(BagTest, EachTabHasItsKinds)
{
    // Added first on purpose: the complete pieces have to be listed ahead of these, whatever the
    // order of getting them.
    own(kSwordPiece + 1, 2); // too few
    own(kSwordPiece, 5); // enough
    own(kCopperSword, 3);
    own(kAlensStones, 4);
    own(kNotebook, 6);
    open<EquipmentLayer, SCENE_EQUIPMENT>();
    const std::string all = counts();
    EXPECT_TRUE(all.ends_with("5 2 ")) << all; // pieces last, the complete ones first
    // The index is the tab. Entry 0 is the list checked above, so the loop starts at 1.
    const char* tabs[] = {all.c_str(), "3 ", "", "4 ", "6 ", "5 2 ", ""};
    for (int tab = 1; tab < 7; ++tab) {
        press(AllTab + tab);
        EXPECT_EQ(counts(), tabs[tab]) << tab;
    }
    EXPECT_TRUE(isShown({10000, 9000}));
}

TEST_F(BagTest, SellsNoMoreThanThePurseHolds)
{
    struct Case {
        const char* name;
        int room;
        int most;
        const char* sent;
    };
    connectToGame();
    own(kCopperSword, 10);
    const int price = itemInfoOf(kCopperSword)->slSellMoney;
    // At a price of 100 the first purse has room for 301: three swords fit, a fourth doesn't, and
    // Plus can't go beyond what Most has set. Without room for even one, the popup still shows
    // 1/1, but Ok sends nothing.
    for (const Case& c : {
             Case{"room for three", 3 * price + 1, 3, "47 "},
             Case{"no room", price - 1, 1, ""},
         }) {
        SCOPED_TRACE(c.name);
        me().purse.gameMoney = 99999999 - c.room;
        open<EquipmentLayer, SCENE_EQUIPMENT>();
        press(Slot);
        press(Sell);
        press(Most);
        press(Plus);
        EXPECT_EQ(textAt({9002}), text::format("%d/%d", c.most, c.most));
        press(Ok);
        EXPECT_EQ(sentIds(), c.sent);
        tell(reply::ItemSold, PacketWriter().i32(0));
    }
}

TEST_F(BagTest, NobodyLeavesInTheMiddleOfASale)
{
    connectToGame();
    own(kCopperSword, 10);
    open<EquipmentLayer, SCENE_EQUIPMENT>();
    press(Slot);
    press(Sell);
    press(Ok);
    press(Close);
    pressBack();
    EXPECT_EQ(popupName(), "EquipmentSellPopup.xml");
    tell(reply::ItemSold, PacketWriter().i32(1));
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(me().GetItemCount(kCopperSword), 9);

    // The stack is still selected after the sale, so Slot needn't be pressed again.
    press(Sell);
    press(Ok);
    // Drops the sale's own request, so that the next check sees just what the missing answer
    // causes.
    sent();
    step(13); // no answer
    EXPECT_EQ(sentIds(), "8 ");

    press(Ok);
    hub->Network_GiveUp();
    EXPECT_EQ(popupName(), "gameserver_ConnectFail.xml");
    press(Ok);
    EXPECT_EQ(popupName(), "EquipmentSellPopup.xml") << "the question can be answered";
}

TEST_F(BagTest, OpensAHundredBoxesAtMost)
{
    connectToGame();
    own(kBox, 250);
    open<EquipmentLayer, SCENE_EQUIPMENT>();
    press(Slot);
    press(OpenBox);
    auto* number = ui::find<engine::EditBox>(layer().popupRoot(), {6000});
    // Anything below 1 or empty becomes 1, and 500 is cut to 100 although 250 boxes are there. The
    // 42 must stay last, since the packet is checked for it.
    for (const auto& [typed, taken] : {std::pair{"500", "100"}, {"0", "1"}, {"", "1"}, {"-7", "1"}, {"42", "42"}}) {
        number->setText(typed);
        // Setting the text doesn't end the input; the delegate is told by hand, as when the player
        // confirms.
        number->delegate()->editReturned(number);
        EXPECT_EQ(number->text(), taken) << typed;
    }
    press(Ok);
    const auto packets = sent();
    ASSERT_EQ(packets.size(), 1u);
    EXPECT_EQ(packets[0].payloadReader().u8(16), 42);
}

TEST_F(BagTest, ARevealWithoutItsEffectStillEnds)
{
    connectToGame();
    own(kBox, 3);
    open<EquipmentLayer, SCENE_EQUIPMENT>();
    press(Slot);
    press(OpenBox);
    press(Ok);
    // The writable folder is searched before the sample's resources, so a file of the same name
    // there wins.
    engine::files().setSearchPaths({folder / "writable", sampleFolder() + "/res"});
    layout("e/gacha_multi.xml", ""); // no motion
    effects().RemoveXML("e/gacha_multi.xml");
    tell(reply::RandomBoxOpened, PacketWriter().i32(1).u8(1).put(ST_Point{POINT_ITEM, 5, kNotebook}));
    EXPECT_EQ(popupName(), "EquipmentRandomboxRewardPopup.xml");
    EXPECT_TRUE(layer().getMenu()->visible());
    EXPECT_EQ(me().GetItemCount(kBox), 2);
    EXPECT_EQ(me().GetItemCount(kNotebook), 5);
    // Drops the empty effect again so that later tests don't get it. The checks above don't end
    // the test, so this line is reached even when they fail.
    effects().RemoveXML("e/gacha_multi.xml");
}

// --- Before the local server

class BagRoad : public LiveKit {
protected:
    enum Tab { Gear = 1, SoulStones = 3, Supplies = 4, Pieces = 5 };
    // Leaves the wanted item selected for the presses that follow. It scrolls down row by row,
    // touches each visible slot and compares the name then shown with the item's. With a minimum
    // offset of -500 the rows are sought at -500, -306, -112 and then 0, where the list ends.
    void choose(int tab, int item)
    {
        press(AllTab + tab);
        auto* table = ui::find<engine::TableView>(layer().getView(), {10000, 10000, 500000});
        constexpr float height = 194;
        for (int row = 0;; ++row) {
            table->setOffset({0, std::min(table->minOffset().y + height * static_cast<float>(row), 0.f)});
            play(0.1);
            engine::TableCell* cell = table->cell(row);
            // Ends the search, which has no other limit, once the rows run out.
            ASSERT_TRUE(cell) << item << " isn't listed";
            for (int place = 0; place < 4; ++place) {
                Node* button = ui::find(ui::rowContent(cell), {(place + 1) * 10000, Slot + place});
                if (!button || !button->visibleInTree())
                    continue;
                touch(button->toWorld({button->width() / 2, button->height() / 2}));
                if (textAt({20000, 10000, 9000}) == ui::itemName(item))
                    return;
            }
        }
    }
};

TEST_F(BagRoad, EverythingIsGoodForSomething)
{
    signIn(server::Beginning::Veteran);
    open<EquipmentLayer, SCENE_EQUIPMENT>();
    look("bag");
    choose(Gear, kCopperSword);
    press(Details);
    look("bag_details");
    press(Close);
    press(Sell);
    look("bag_sell");
    press(Ok);
    // The sale popup has to be gone before the next item can be chosen.
    ASSERT_TRUE(playUntil([this] { return popupName().empty(); }));

    choose(Supplies, kNotebook);
    press(Use);
    play(0.3);
    for (int i = 0; i < 2; ++i)
        pressInRow({550000}, 2, Ok); // who isn't at his top level
    look("bag_training");
    press(Close);
    ASSERT_TRUE(playUntil([this] { return mine().GetItemCount(kNotebook) == 38; }));

    choose(Supplies, kUniversalStone);
    press(Change);
    look("bag_stones");
    pressInRow({570000}, 0, Ok);
    play(0.3);
    press(Ok);
    look("bag_change");
    pressBack();
    ASSERT_TRUE(playUntil([this] { return mine().GetItemCount(kUniversalStone) == 39; }));
    press(Close);

    choose(Supplies, kHeroBox);
    press(OpenBox);
    press(Plus);
    press(Plus);
    look("bag_boxes");
    press(Ok);
    play(3);
    look("bag_reveal");
    ASSERT_TRUE(playUntil([this] { return popupName() == "EquipmentRandomboxRewardPopup.xml"; }));
    look("bag_received");
    press(Close);
    expectTheSame();
}

TEST_F(BagRoad, TheRevealCanBeSkipped)
{
    signIn(server::Beginning::Veteran);
    open<EquipmentLayer, SCENE_EQUIPMENT>();
    choose(Supplies, kBox);
    press(OpenBox);
    press(Most);
    press(Ok);
    play(1);
    press(RewardReveal::WantsSkip);
    play(0.1);
    look("bag_skip");
    press(RewardReveal::Skip);
    EXPECT_EQ(popupName(), "EquipmentRandomboxRewardPopup.xml");
    press(Close);
    // Time for a reveal that was skipped but still running to show itself; the menu has to stay
    // visible.
    play(5);
    EXPECT_TRUE(layer().getMenu()->visible());
    expectTheSame();
}
