/*
 * Works the piece screen by its buttons, with a bag filled by hand, and checks the rows, the
 * detail panel and the requests that leave. The server's answers are told by hand too, so a test
 * decides when one comes, whether it says yes, and whether it comes at all. The bag is filled
 * before the screen opens, and connectToGame() comes before requests are expected. Reading the
 * sent ids empties the list, so a later check sees just what followed the earlier one.
 */
#include "game/system/heroes/PieceLayer.h"

#include "net/ReplyIds.h"
#include "screens/ItemKit.h"

namespace {

constexpr int kSwordPiece = 3061; // five of them and gold make an iron sword
constexpr int kSword = 2061;
constexpr int kPlatePiece = 3062;
constexpr int kHighPiece = 3201; // needs the old sword besides
constexpr int kSell = 4007002;
constexpr int kCompose = 4007003;

}

class PieceTest : public ItemKit { };

// Five of five sword pieces are ready and lead. The others follow here by item number and not by
// count: 3062 has 4, 3064 has 3, 3065 has 1 and 3201 has 2. The nine swords are no pieces and get
// no entry.
TEST_F(PieceTest, ListsWhatIsReadyFirst)
{
    for (const auto& [item, count] : {std::pair{kHighPiece, 2}, {kPlatePiece + 3, 1}, {kPlatePiece + 2, 3},
             {kPlatePiece, 4}, {kSwordPiece, 5}, {kSword, 9}})
        own(item, count);
    open<PieceLayer, SCENE_PIECE>();
    EXPECT_EQ(counts(), "5 4 3 1 2 ");
    EXPECT_FALSE(isShown({20000}));
    press(3007003); // the last row has no second piece
    EXPECT_EQ(textAt({20000, 9001}), "4 / 5");
    // The tabs split the list: this one holds the high piece alone, the next one the other four.
    press(2007004);
    EXPECT_EQ(counts(), "2 ");
    EXPECT_EQ(textAt({20000, 9001}), "4 / 5") << "what was chosen stays";
    press(2007003);
    EXPECT_EQ(counts(), "5 4 3 1 ");
}

TEST_F(PieceTest, SellsWhatWasAskedFor)
{
    connectToGame();
    own(kSwordPiece, 10);
    open<PieceLayer, SCENE_PIECE>();
    press(3007002);
    press(kSell);
    // The amount starts at one and stays there, so the two presses that follow make three.
    press(22007003); // not below one
    press(22007004);
    press(22007004);
    const std::int64_t gold = me().purse.gameMoney;
    press(22007002);
    // The second confirmation comes before the answer and must not send a second sale: one id is
    // expected below.
    press(22007002);
    press(22007005); // changes his mind too late
    EXPECT_EQ(sentIds(), "47 ");
    tell(reply::ItemSold, PacketWriter().i32(1));
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(textAt({20000, 9000}), "7");
    // Three pieces at 80 each bring 240 gold, and 10 - 3 leaves the 7 shown above.
    EXPECT_EQ(me().purse.gameMoney, gold + 3 * 80);
    tell(reply::ItemSold, PacketWriter().i32(1)); // nobody asked
    EXPECT_EQ(me().GetItemCount(kSwordPiece), 7);

    press(kSell);
    // This button takes the amount to all that is left, so the seven go at once and the list ends
    // up empty.
    press(22007005);
    press(22007002);
    // Zero is a refusal: the popup stays open and its button works again, which is why two
    // requests are counted at the end.
    tell(reply::ItemSold, PacketWriter().i32(0));
    EXPECT_EQ(popupName(), "PieceSellPopup.xml");
    press(22007002); // may be tried again
    tell(reply::ItemSold, PacketWriter().i32(1));
    EXPECT_EQ(counts(), "");
    EXPECT_FALSE(isShown({20000}));
    EXPECT_EQ(sentIds(), "47 47 ");
}

TEST_F(PieceTest, ComposesOnlyWhatCanBeMade)
{
    struct Case {
        const char* name;
        int piece;
        int count;
        int gold;
        const char* message; // empty: it is sent
    };
    connectToGame();
    // The ready case has to stay last, because the answer told after the loop belongs to its
    // request.
    for (const Case& c : {
             Case{"too few", kSwordPiece, 4, 1000000, "ui.Error.2"},
             Case{"too poor", kSwordPiece, 5, 10, "ui.Error.3"},
             Case{"another part is missing", kHighPiece, 40, 1000000, "ui.Characterinfo.equipItem.firstCraft"},
             Case{"ready", kSwordPiece, 5, 1000000, ""},
         }) {
        SCOPED_TRACE(c.name);
        me().items().init();
        own(c.piece, c.count);
        me().purse.gameMoney = c.gold;
        open<PieceLayer, SCENE_PIECE>();
        press(3007002);
        press(kCompose);
        press(22007002);
        // A case with a message must send nothing, and a case without one sends exactly one
        // request.
        EXPECT_EQ(sentIds(), *c.message ? "" : "53 ");
        EXPECT_EQ(textAt({40000, 9000}), ui::words(c.message));
    }
    // The answer itself carries no bag, so the player's items are changed first. The screen then
    // reads what is left.
    me().update_Item_Composite(kSword);
    tell(reply::ItemComposed, PacketWriter().i32(1).i32(kSword));
    EXPECT_EQ(popupName(), "");
    EXPECT_FALSE(isShown({20000})) << "every piece was used";
}

TEST_F(PieceTest, ForgetsASaleThatADataLoadOvertakes)
{
    connectToGame();
    own(kSwordPiece, 10);
    open<PieceLayer, SCENE_PIECE>();
    press(3007002);
    press(kSell);
    press(22007002);
    // The first sale is never answered. Once the load has brought a fresh bag, that sale must no
    // longer block the button, so a second request can go out.
    tell(reply::DataLoad, PacketWriter().i32(1));
    me().items().init();
    own(kSwordPiece, 9);
    tell(reply::DataLoaded, PacketWriter().i32(1));
    EXPECT_EQ(textAt({20000, 9000}), "9");
    press(kSell);
    press(22007002);
    EXPECT_EQ(sentIds(), "47 47 ");
}
