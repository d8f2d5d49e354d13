/*
 * Tests the chat overlay from the packet to the line on the screen, and from the edit box back to
 * the packet. Messages are built as raw records at fixed byte offsets and pushed in singly or as a
 * history. The overlay sorts them into tabs, and the tests count rows, read lines or catch what is
 * sent. The tab chosen last and the text in the edit box stay between steps, so the order of steps
 * within a test matters.
 */
#include "ui/ScreenKit.h"

#include "data/CharacterInfoMgr.h"
#include "engine/storage/Settings.h"
#include "game/system/chat/NotificationLayer.h"
#include "lib/PacketWriter.h"
#include "ui/CustomRichText.h"

namespace {

// The ids that decide whether a message counts as one's own.
constexpr std::int64_t kMe = 7;
constexpr std::int64_t kBob = 8;

// Writes the values at their offsets from the start of the record, without any check of bounds.
// Kind and time are set last and so win over a field that overlaps them.
ST_ChatMsgData record(int kind, std::initializer_list<std::pair<std::size_t, std::string>> fields, int time = 0)
{
    ST_ChatMsgData message;
    auto* bytes = reinterpret_cast<char*>(&message);
    for (const auto& [offset, value] : fields)
        std::copy(value.begin(), value.end(), bytes + offset);
    message.kind = static_cast<std::uint8_t>(kind);
    message.time = time;
    return message;
}

// The type decides the width: bytes<char>(2) fills one byte, bytes(hero) fills an int. It must be
// a type that can be copied byte by byte.
template <class T>
std::string bytes(T value)
{
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

// The sender takes 8 bytes from 5, the name 32 from 13, and the text starts at 13 + 32 = 45.
ST_ChatMsgData talk(int kind, std::int64_t sender, const std::string& name, const std::string& text)
{
    return record(kind, {{5, bytes(sender)}, {13, name}, {45, text}});
}

ST_ChatMsgData whisper(
    std::int64_t sender, const std::string& from, std::int64_t to, const std::string& name, const std::string& text)
{
    // The addressee comes before the text: 8 bytes of id at 45, a name of 32 at 53, and so the
    // text at 85.
    return record(CHAT_WHISPER, {{5, bytes(sender)}, {13, from}, {45, bytes(to)}, {53, name}, {85, text}});
}

// A screen with the main menu, whose chat button one test needs. It takes the back key itself, so
// a chat that closes on that key must have been asked first.
class EmptyScreen : public AbsLayer {
public:
    void initMenu(Sprite*, Sprite* menu, Sprite*) override { layouts().createLayer(menu, "MainUIMenuTest.xml"); }
    bool onBackKey_released() override { return true; } // as while a summon is awaited
};

// The player has level 5 and no connection; a test that looks at sent packets calls
// connectToGame() itself.
class ChatTest : public ScreenKit {
protected:
    ChatTest()
    {
        enterWorld();
        signIn(kMe, 1);
        hub->GetPlayer()->SetNickName("Me");
        hub->GetPlayer()->purse.level = 5;
        // Has to be set before setNotificationLayer(), which needs it to make the overlay.
        screenServices().makeChatOverlay = NotificationLayer::create;
        open<EmptyScreen, SCENE_GUILD>();
        layouts().setNotificationLayer();
    }

    NotificationLayer& chatBox() { return *dynamic_cast<NotificationLayer*>(chatLayer()); }
    // Paths are taken from the root of the overlay's view, not from the screen below it.
    Node* part(ui::Path path) { return ui::find(ui::find(&chatBox(), {AbsLayer::VIEW, 10000}), path); }
    engine::EditBox& box() { return *dynamic_cast<engine::EditBox*>(part({120000, 6003})); }
    // Asks the overlay as the table's data source, so no cell has to be drawn.
    int rows() { return chatBox().numberOfCellsInTableView(dynamic_cast<engine::TableView*>(part({120000, 650000}))); }
    // Leaves the overlay on that tab.
    int rowsOf(int tab)
    {
        chatBox().setChatType(static_cast<NotificationLayer::ChatType>(tab));
        return rows();
    }

    // A live message is cut to its GetSize(), while history() below sends whole records.
    void push(const ST_ChatMsgData& message) { tell(341, PacketWriter().raw(&message, message.GetSize())); }
    void history(const std::vector<ST_ChatMsgData>& messages)
    {
        PacketWriter out;
        // The count is a single byte, so more than 255 messages can't be sent at once.
        out.u8(static_cast<std::uint8_t>(messages.size()));
        for (const auto& message : messages)
            out.raw(&message, sizeof message);
        tell(338, out);
    }
    // What the server gets: the kind, the text, and whom it is whispered to.
    std::string saying(const std::string& text)
    {
        box().setText(text);
        box().beginEditing();
        box().pressReturn();
        std::string all;
        for (const auto& packet : sent()) {
            // The record starts 16 bytes into the payload. With nothing sent the result stays
            // empty.
            const auto message = packet.payloadReader().at<ST_ChatMsgData>(16);
            const chat::Talk words = chat::talkOf(message);
            all += std::to_string(message.kind) + " " + words.addresseeName + "|" + words.text;
        }
        return all;
    }
};

TEST_F(ChatTest, SaysWhatHappened)
{
    const int hero = hub->GetPlayer()->GetCharacterInfoMgr()->GetCharacterInfoList()[0].slCharacterUniqueNumber;
    const std::string heroName = ui::heroName(hero);
    ST_ChatMsgData endless = talk(CHAT_TO_ALL, kBob, "", "");
    // Fills everything after the sender's 8 bytes, so neither name nor text has an end. The line
    // must stop at the field widths: 32 characters of name and 451 of text.
    std::fill(endless.body + 8, std::end(endless.body), 'x');
    // An empty text stands for a message that brings no line. "100% %s" must come out untouched,
    // as it is no format. The guild packet holds just the new level 4; the 3 in its line is worked
    // out from it.
    const struct {
        const char* name;
        ST_ChatMsgData message;
        std::string text;
        bool hasTime = true;
    } cases[] = {
        {"to all", talk(1, kBob, "Bob", "100% %s"), "[All] Bob: 100% %s"},
        {"whisper to me", whisper(kBob, "Bob", kMe, "Me", "psst"), "[Whisper] From Bob: psst"},
        {"my whisper", whisper(kMe, "Me", kBob, "Bob", "psst"), "[Whisper] To Bob: psst"},
        {"undelivered", whisper(kMe, "Me", 0, "Bob", "psst"), "[Whisper] Bob can't be reached."},
        {"text without an end", endless, "[All] " + std::string(32, 'x') + ": " + std::string(451, 'x')},
        {"notice of an expulsion", record(5, {{45, "Bob"}}), ""},
        {"position", record(8, {{13, bytes<char>(2)}, {14, "Bob"}}), "[Kelda] Bob is now: Elder."},
        {"guild level", record(9, {{5, bytes<short>(4)}, {7, "Owls"}}), "[Kelda] Owls grew from level 3 to 4!"},
        {"found hero", record(14, {{13, bytes(hero)}, {17, "Bob"}}), "[Kelda] Bob has found " + heroName + "!"},
        {"unknown hero", record(14, {{13, bytes(-5)}, {17, "Bob"}}), "", false},
        {"unknown mercenary", record(32, {{5, "Bob"}, {37, bytes(-5)}, {41, "Ann"}}), ""},
        {"we defend", record(28, {{5, bytes<char>(1)}, {6, "Owls"}}), "[Kelda] Owls stands before our gates!"},
        {"we attack", record(28, {{6, "Owls"}}), "[Kelda] The war against Owls has begun!"},
        {"from a later version", record(77, {{5, "Bob"}}), ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const ChatLine line = chat::lineOf(c.message);
        EXPECT_EQ(line.plainText(), c.text);
        EXPECT_EQ(line.hasTime, c.hasTime);
    }
    const engine::Color3 gold{255, 192, 0};
    // One's own name or words are told apart by this colour in the second part of the line.
    EXPECT_TRUE(chat::lineOf(talk(1, kMe, "Me", "hi")).parts[1].color == gold);
    EXPECT_FALSE(chat::lineOf(talk(1, kBob, "Bob", "hi")).parts[1].color == gold);
}

TEST_F(ChatTest, TellsTheTimeOfTheDevice)
{
    std::tm day{};
    // The month stays 0, so this is the 5th of January 2017.
    day.tm_mday = 5;
    day.tm_year = 117;
    const auto at = [&day](int hour, int minute) {
        day.tm_hour = hour;
        day.tm_min = minute;
        // mktime reads the hour in the device's zone, so the expected texts hold in any zone.
        return chat::timeOf(record(1, {}, static_cast<int>(std::mktime(&day))));
    };
    // Midnight stays 00 and noon 12; 13 becomes 01.
    EXPECT_EQ(at(0, 5), "AM 00:05");
    EXPECT_EQ(at(12, 30), "PM 12:30");
    EXPECT_EQ(at(13, 7), "PM 01:07");
}

TEST_F(ChatTest, ListsMessagesByWhomTheyConcern)
{
    chatBox().displayChatFull(true);
    push(talk(CHAT_TO_GUILD, kBob, "Bob", "first"));
    push(whisper(kBob, "Bob", kMe, "Me", "psst"));
    push(record(14, {{17, "Bob"}}));
    // With the three above, 201 messages arrive, one more than a tab holds.
    for (int i = 0; i < 198; ++i)
        push(talk(CHAT_TO_ALL, kBob, "Bob", "spam"));
    EXPECT_EQ(rowsOf(0), 200) << "the oldest is forgotten";
    // The whisper is listed here too. Each tab forgets on its own, so the messages to all push
    // nothing out of this one.
    EXPECT_EQ(rowsOf(1), 2) << "but not by the guild";
    EXPECT_EQ(rowsOf(2), 1);

    auto line = whisper(kBob, "Bob", kMe, "Me", "psst");
    // 201 whispers go to both tabs, which fills them and drives the first guild message out of its
    // tab.
    for (line.time = 1; line.time <= 201; ++line.time)
        push(line);
    EXPECT_EQ(rowsOf(1), 200);
    EXPECT_EQ(rowsOf(2), 200);
    push(talk(CHAT_TO_ALL, 9, "Ann", "newest"));
    // This message was forgotten above, and the history now brings it again.
    history({talk(CHAT_TO_GUILD, kBob, "Bob", "first")});
    chatBox().setChatType(NotificationLayer::TO_ALL);
    // Down to the strip and back to the full view.
    press(26007902);
    press(26007901);
    auto* table = dynamic_cast<engine::TableView*>(part({120000, 650000}));
    // Touching a row takes its sender as the addressee, which tells whose message is on top: still
    // Ann's.
    chatBox().tableCellTouched(table, table->cell(0));
    EXPECT_EQ(box().text(), "Ann ") << "what was forgotten is no news";
}

TEST_F(ChatTest, HistoryComesAgainWithEveryDataLoad)
{
    chatBox().displayChatFull(true);
    const auto first = talk(CHAT_TO_GUILD, kBob, "Bob", "first");
    const auto live = talk(CHAT_TO_GUILD, kBob, "Bob", "live");
    auto liveInHistory = live;
    // The copy differs from the live message just behind its text, and must still be taken for the
    // same one.
    liveInHistory.body[500] = 'x'; // behind the text there may be anything
    history({first});
    push(live);
    history({first, liveInHistory, talk(CHAT_TO_GUILD, kBob, "Bob", "missed")});
    // "first" and "live" are known already, so the second history adds "missed" alone.
    EXPECT_EQ(rowsOf(1), 3);
    // Announces 200 messages but holds 20 bytes, less than one record. The empty packet after it
    // has no message at all.
    tell(338, PacketWriter().u8(200).raw(&first, 20));
    tell(341);
    EXPECT_EQ(rowsOf(0), 3) << "cut packets bring nothing";
}

TEST_F(ChatTest, OpensClosesAndRemembers)
{
    layouts().showChat();
    EXPECT_TRUE(part({110000})->visible());
    press(26007901);
    EXPECT_TRUE(part({120000})->visible());
    EXPECT_FALSE(part({110000})->visible());

    layouts().hideChat();
    EXPECT_FALSE(part({120000})->visible());
    EXPECT_FALSE(chatBox().isChatModeFull()) << "what nobody sees takes no back key";
    layouts().showChat();
    EXPECT_TRUE(part({120000})->visible()) << "as it was";
    // A new overlay starts as a strip although the mode in use is the full one.
    EXPECT_TRUE(NotificationLayer().isChatModeLine1()) << "the next run begins with the strip";

    press(26007902);
    EXPECT_TRUE(chatBox().isChatModeLine1());
    press(26007901);
    pressBack();
    EXPECT_TRUE(chatBox().isChatModeNone());
    // The default of 1 shows that the 0 was really stored.
    EXPECT_EQ(engine::settings().getInt("ChatMode", 1), 0);
}

TEST_F(ChatTest, ClosesWhereItWasOpened)
{
    Node* opens = ui::find(layer().getMenu(), {10000, 30000, 1007006});
    ASSERT_TRUE(opens);
    // Worked out before the first touch. The same point then hits the menu's button at first, and
    // whatever the open chat has there the second time.
    const auto place = opens->parent()->toWorld(opens->position());
    touch(place);
    EXPECT_TRUE(chatBox().isChatModeFull());
    touch(place);
    EXPECT_TRUE(chatBox().isChatModeNone());
}

TEST_F(ChatTest, SendsToWhomeverTheTabIsFor)
{
    connectToGame();
    // The player needs a guild before he can talk to one.
    hub->GetPlayer()->guild.uniqueNumber = 3;
    chatBox().displayChatFull(true);
    EXPECT_EQ(saying("hello"), "1 |hello");
    // Blanks alone are not sent.
    EXPECT_EQ(saying("   "), "");
    press(26007904);
    EXPECT_EQ(saying("hello"), "3 |hello");
    press(26007906);
    // The name ends at the first blank, and the rest is the text. Name and blank stay in the box
    // for the next message.
    EXPECT_EQ(saying("Bob hello"), "2 Bob|hello") << "the next target is a player";
    EXPECT_EQ(box().text(), "Bob ");

    const struct {
        const char* typed;
        const char* sent;
        // "Bobby" begins like the last addressee but is a name of its own. With a blank and no
        // text the name waits in the box; without a blank it is dropped. A blank in front is
        // skipped.
        const char* left;
    } cases[] = {
        {"Bob again", "2 Bob|again", "Bob "},
        {"Bobby hello", "2 Bobby|hello", "Bobby "},
        {"Bobby ", "", "Bobby "},
        {"Bobby", "", " "},
        {" Ann hello", "2 Ann|hello", "Ann "},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.typed);
        EXPECT_EQ(saying(c.typed), c.sent);
        EXPECT_EQ(box().text(), c.left);
    }
}

TEST_F(ChatTest, AnswersWhoeverIsTouched)
{
    chatBox().displayChatFull(true);
    const std::string untouched = box().text();
    // One's own message offers nobody to answer, so the box stays as it was.
    chatBox().updatePersonalMsgTo(talk(CHAT_TO_ALL, kMe, "Me", "hi"));
    EXPECT_EQ(box().text(), untouched);
    chatBox().updatePersonalMsgTo(talk(CHAT_TO_ALL, kBob, "Bob", "hi"));
    EXPECT_EQ(box().text(), "Bob ");
    // For one's own whisper the answer goes to its addressee, not to its sender.
    chatBox().updatePersonalMsgTo(whisper(kMe, "Me", 9, "Ann", "hi"));
    EXPECT_EQ(box().text(), "Ann ");
    // A notice without a sender clears the name and leaves the blank.
    chatBox().updatePersonalMsgTo(record(4, {{13, "Bob"}}));
    EXPECT_EQ(box().text(), " ");
}

TEST_F(ChatTest, AnnouncesGuildWars)
{
    // Looks the label up anew on each call.
    const auto title = [this] { return ui::textAt(part({30000, 9000}), {}); };
    push(record(27, {}));
    EXPECT_TRUE(part({30000})->visible());
    EXPECT_EQ(title(), "War is coming");
    push(record(30, {{5, bytes<char>(1)}}));
    EXPECT_EQ(title(), "Victory!");
    push(record(30, {{5, bytes<char>(2)}}));
    EXPECT_EQ(title(), "Defeat");
    open<EmptyScreen, SCENE_GUILD_WAR>();
    // A victory is pushed while "Defeat" is still shown, so an unchanged title proves that the
    // notice was passed over.
    push(record(30, {{5, bytes<char>(1)}}));
    EXPECT_EQ(title(), "Defeat") << "the battlefield has its own end";
}

}
