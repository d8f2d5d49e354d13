/*
 * Talks to the local server over plain connections: sign-in, patch versions, the list of game
 * servers, downloads, and its behaviour under faults and malformed input. Requests go out under a
 * packet number, mostly with the number of the answer to wait for, and answers are read at fixed
 * byte offsets, so a changed packet layout has to be followed here. Faults are queued at the front
 * or the download server and used up by the request they match.
 */
#include "ServerTest.h"

TEST_F(ServerTest, AGuestComesBackWithWhatHeWasGiven)
{
    PlainClient front = frontClient();
    const Answer first = signIn(front);
    // The answer holds the result at 0, the new-account flag at 20, ten characters of id from 22
    // and 64 of password from 32.
    ASSERT_EQ(first.in().i32(0), 1);
    ASSERT_EQ(first.in().u8(20), 1);
    const std::string id = first.in().text(22, 10);
    const std::string password = first.in().text(32, 64);

    // Starts the server again, so the account can only come from what was saved.
    start();
    PlainClient nextDay = frontClient();
    const Answer again = signIn(nextDay, id, password);
    EXPECT_EQ(again.in().i32(0), 1);
    EXPECT_EQ(again.in().i64(4), first.in().i64(4));
    EXPECT_NE(again.in().i64(12), first.in().i64(12)) << "a new key for every sign-in";
    EXPECT_EQ(again.in().u8(20), 0);
    EXPECT_NE(signIn(nextDay, id, "guessed").in().i32(0), 1);
    EXPECT_EQ(folder.read("state").find(password), std::string::npos);
}

TEST_F(ServerTest, PatchesAreThoseThatTheClientLacks)
{
    PlainClient front = frontClient();
    const auto versions = [](std::int64_t data) { return PacketWriter().u8(1).i64(17090600).i64(data).u8(1); };
    // The client's data is one version behind, 17090601 against 17090602: the check answers 3 with
    // the download address, and the list names the one missing patch. Once level, the check
    // answers 1.
    const Answer check = front.ask(4, versions(17090601), 5);
    EXPECT_EQ(check.in().u8(0), 3);
    EXPECT_EQ(check.in().text(17, 260), local->http.address());
    const Answer list = front.ask(7, versions(17090601), 9);
    EXPECT_EQ(list.in().u8(0), 1);
    EXPECT_EQ(list.in().i64(1), 17090602);
    EXPECT_EQ(front.ask(4, versions(17090602), 5).in().u8(0), 1);
}

TEST_F(ServerTest, OneOfTheTwoGameServersHasRoom)
{
    PlainClient front = frontClient();
    const Answer list = front.ask(19, PacketWriter().u16(1), 24);
    constexpr std::size_t size = 147;
    ASSERT_EQ(list.in().u8(0), 2);
    ASSERT_EQ(list.payload.size(), 1 + 2 * size);
    for (int i = 0; i < 2; ++i) {
        // The count takes one byte, so the records of 147 bytes start at 1 and 148.
        const PacketReader record = list.in().from(1 + i * size);
        const bool hasRoom = record.u16(6) < record.u16(8);
        EXPECT_EQ(record.u16(111), local->game.port());
        const Answer answer = front.ask(28, PacketWriter().u8(7).u16(record.u16(1)).zeros(3), 29);
        EXPECT_EQ(answer.in().u8(0), hasRoom);
        EXPECT_EQ(hasRoom, i == 0);
    }
}

namespace {

// Sends the request unaltered, so dots in a path reach the server as written. The end of the
// answer is known by the server hanging up.
std::string download(server::LocalServer& local, const std::string& request)
{
    PlainClient client(local.http.port(), local);
    client.sendBytes(request);
    EXPECT_TRUE(client.isHungUp());
    return client.rest();
}

}

TEST_F(ServerTest, DownloadsStayInTheirFolder)
{
    folder.write("served/patch/1.zip", "archive");
    // Lies beside the served folder, where just a path that climbs out of it could reach.
    folder.write("secret", "secret");
    server::LocalServer other({}, folder / "served", server::Beginning::Newcomer);
    EXPECT_TRUE(download(other, "GET /patch/1.zip HTTP/1.1\r\n\r\n").ends_with("\r\n\r\narchive"));
    for (const char* path : {"/patch/2.zip", "/patch", "/../secret", "/patch/../../secret", "//etc/passwd", "/"}) {
        SCOPED_TRACE(path);
        const std::string request = "GET " + std::string(path) + " HTTP/1.1\r\n\r\n";
        EXPECT_TRUE(download(other, request).starts_with("HTTP/1.1 404"));
    }
    download(other, "POST /skyloom/qa_error_log.php HTTP/1.1\r\ncontent-length: 3\r\n\r\na=1");
    EXPECT_EQ(other.http.reports, std::vector<std::string>{"a=1"});
}

TEST_F(ServerTest, MisbehavesAsItIsTold)
{
    using server::Fault;
    EXPECT_EQ(Fault::parse("sulk:28").kind, Fault::None);

    PlainClient front = frontClient();
    const PacketWriter question = PacketWriter().u8(7).u16(1).zeros(3);
    local->front.faults.add(Fault::parse("refuse:28:20"));
    EXPECT_EQ(front.ask(28, question, 29).in().i32(0), 20);
    EXPECT_EQ(front.ask(28, question, 29).in().u8(0), 1) << "once is enough";

    // The fault swallows the answer to 28 alone, so the first packet to arrive is 48, which
    // belongs to the later request.
    local->front.faults.add(Fault::parse("silence:28"));
    front.send(28, question);
    front.send(47, PacketWriter().u8(1));
    EXPECT_EQ(front.next().id, 48) << "only one answer is lost";
    // Takes this answer off the connection too, or its bytes would count among the seven expected
    // below.
    front.waitFor(50);

    local->front.faults.add(Fault::parse("half:28"));
    front.send(28, question);
    EXPECT_TRUE(front.isHungUp());
    EXPECT_EQ(front.rest().size(), 7U);

    local->front.faults.add(Fault::parse("length:28:2"));
    PlainClient other = frontClient();
    other.send(28, question);
    EXPECT_FALSE(other.isHungUp());
    // The length field comes first, low byte first, and now claims 2. The explicit size keeps the
    // zero byte in the string.
    EXPECT_EQ(other.rest().substr(0, 2), std::string("\2\0", 2));

    local->http.faults.add(Fault::parse("refuse:patch/:500"));
    EXPECT_TRUE(download(*local, "GET /patch/17090601.zip HTTP/1.1\r\n\r\n").starts_with("HTTP/1.1 500"));
}

TEST_F(ServerTest, NonsenseEndsTheConnectionAndNothingElse)
{
    PlainClient steady = frontClient();
    // The first two bytes announce lengths of 0, 3 and 65535. The space in the last one keeps "ab"
    // from being read as part of the hex escape.
    for (const std::string& bytes :
        {std::string("\0\0\0\0", 4), std::string("\3\0ab", 4), std::string("\xFF\xFF ab")}) {
        PlainClient client = frontClient();
        client.sendBytes(bytes);
        EXPECT_TRUE(client.isHungUp());
    }
    EXPECT_EQ(steady.ask(19, {}, 25).id, 25);
}
