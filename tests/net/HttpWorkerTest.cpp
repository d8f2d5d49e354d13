/*
 * Runs LTAsyncHttpMgr against a small server on the loopback address, with the test itself playing
 * the server. The usual order is get to queue a request, serve to answer it, and result to call
 * Update until the Hub receives an outcome. Progress and final results are kept apart in the Hub,
 * so a test can wait for either. The last test stands alone and checks how the body of an error
 * report is escaped and shortened.
 */
#include "net/ErrorLog.h"
#include "net/LTAsyncHttpMgr.h"

#include "TemporaryFolder.h"
#include "net/LoopbackServer.h"

using namespace LQuindle;

namespace {

struct Result {
    int id, status;
    std::string data;
    bool operator==(const Result&) const = default;
};
// Google Test finds this by argument-dependent lookup and uses it in failure messages, so it has
// to stay in the namespace of Result.
void PrintTo(const Result& r, std::ostream* out)
{
    *out << r.id << ": " << r.status << " " << r.data;
}

struct Hub {
    std::vector<Result> results;
    int lastProgress = -1;
    std::function<void()> onResult;

    void Update_HttpAsyncData(const ST_Response_AsyncHttpObj& result)
    {
        if (result.status == ASYNCHTTP_PROGRESS) {
            lastProgress = result.progress;
            return;
        }
        // A null pointer becomes "-", which keeps "no data" apart from an empty response.
        // Downloads to a file end with "-", responses kept in memory with their text.
        results.push_back(
            {result.id, result.status, std::string(result.data ? result.data : "-", result.data ? result.length : 1)});
        if (onResult)
            onResult();
    }
};

std::string answer(const std::string& status, const std::string& content, std::size_t promised = 0)
{
    // A promise larger than the content makes a cut response: "half" with 999 promised announces
    // 999 bytes and delivers 4.
    return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: "
        + std::to_string(std::max(promised, content.size())) + "\r\n\r\n" + content;
}

class HttpWorker : public testing::Test {
protected:
    std::string url(const std::string& path) const
    {
        return "http://127.0.0.1:" + std::to_string(server.port) + "/" + path;
    }
    // Has to return void, because ASSERT_TRUE leaves the function with a plain return.
    void get(std::uint16_t id, const std::string& address, const std::string& path = "")
    {
        ASSERT_TRUE(http->Req_AsyncHttp(id, address.c_str(), nullptr, ASYNCHTTP_GET, path.c_str()));
    }
    // Serves one request and returns it up to its end.
    std::string serve(const std::string& response, const std::string& end = "\r\n\r\n")
    {
        std::string request;
        if (!server.accept())
            return "no request came";
        // Reads byte by byte to stop exactly at the end mark. A request with a body needs that
        // body in the mark, or the answer would go out before it was read.
        while (!request.ends_with(end)) {
            const std::string next = server.read(1);
            if (next.empty())
                return "cut: " + request;
            request += next;
        }
        server.write(response);
        server.hangUp();
        return request;
    }
    Result result()
    {
        const std::size_t before = hub.results.size();
        // Update runs before the comparison and may deliver several results in one call; only the
        // last of them is returned.
        if (!eventually([&] { return http->Update(), hub.results.size() > before; }))
            return {0, 0, "nothing came"};
        return hub.results.back();
    }

    LoopbackServer server;
    Hub hub;
    // Declared after the hub so that it is destroyed first, as it is given a pointer to it. The
    // short patience is what ends the test with the silent peer.
    std::unique_ptr<LTAsyncHttpMgr<Hub>> http = std::make_unique<LTAsyncHttpMgr<Hub>>(
        &hub, AsyncHttpMgr::Patience{std::chrono::seconds(5), std::chrono::seconds(1)});
    const TemporaryFolder folder;
};

TEST_F(HttpWorker, AFileAppearsOnlyWhenItIsWhole)
{
    // The successful case has to stay last: it replaces the old file, and the cases before it
    // expect to find "old" untouched.
    const struct {
        const char* name;
        std::string response;
        int status;
    } cases[] = {
        {"missing", answer("404 Not Found", "no such patch"), 7},
        {"server error", answer("500 Oops", "sorry"), 6},
        {"cut", answer("200 OK", "half", 999), 6},
        {"no answer", "", 6},
        {"whole", answer("200 OK", "new"), 3},
    };
    folder.write("patch.zip", "old");
    std::uint16_t id = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        get(++id, url("patch.zip"), folder / "patch.zip");
        serve(c.response);
        EXPECT_EQ(result(), (Result{id, c.status, "-"}));
        EXPECT_EQ(folder.read("patch.zip"), c.status == 3 ? "new" : "old");
        EXPECT_FALSE(folder.has("patch.zip.part"));
    }
    get(++id, url("x"), folder / "no/such/folder");
    // Fails without any answer being served, since the target folder doesn't exist.
    EXPECT_EQ(result(), (Result{id, 6, "-"}));
}

TEST_F(HttpWorker, KeepsAResponseInMemory)
{
    get(5, url("list.txt"));
    EXPECT_TRUE(serve(answer("200 OK", "a\nb")).starts_with("GET /list.txt "));
    EXPECT_EQ(result(), (Result{5, 3, "a\nb"}));
    get(6, url("empty.txt"));
    serve(answer("200 OK", ""));
    // An empty 200 counts as 7, the same status as a 404, but its data is not null.
    EXPECT_EQ(result(), (Result{6, 7, ""}));
}

TEST_F(HttpWorker, PostsItsBodyAndTakesTheNextInTurn)
{
    hub.onResult = [this] {
        hub.onResult = nullptr;
        get(3, url("third"));
    };
    ASSERT_TRUE(http->Req_AsyncHttp(1, url("log.php").c_str(), "a=1&e=x", ASYNCHTTP_POST, nullptr));
    get(2, url("second"));
    EXPECT_TRUE(serve(answer("200 OK", "ok"), "\r\n\r\na=1&e=x").starts_with("POST /log.php "));
    EXPECT_TRUE(serve(answer("200 OK", "ok")).starts_with("GET /second "));
    // Only Update delivers results, and the third request is made during a delivery. Without this
    // call the server would wait for it in vain.
    EXPECT_NE(result().id, 0);
    EXPECT_TRUE(serve(answer("200 OK", "ok")).starts_with("GET /third "));
    // Waits for the count, because the call above may have taken one result or two, and result()
    // would then perhaps return the second.
    ASSERT_TRUE(eventually([this] { return http->Update(), hub.results.size() == 3; }));
    EXPECT_EQ(hub.results.back(), (Result{3, 3, "ok"}));
}

TEST_F(HttpWorker, RefusesWhatItCannotFetch)
{
    const std::string longUrl = url(std::string(260, 'x'));
    EXPECT_FALSE(http->Req_AsyncHttp(1, nullptr, nullptr, ASYNCHTTP_GET, nullptr));
    EXPECT_FALSE(http->Req_AsyncHttp(1, "", nullptr, ASYNCHTTP_GET, nullptr));
    EXPECT_FALSE(http->Req_AsyncHttp(1, longUrl.c_str(), nullptr, ASYNCHTTP_GET, nullptr));
    EXPECT_FALSE(http->Req_AsyncHttp(1, "http://x", nullptr, static_cast<E_ASYNCHTTP_METHOD_TYPE>(3), nullptr));
    folder.write("secret", "s");
    get(2, "file://" + (folder / "secret"));
    // Unlike the calls above, this request is accepted and fails later. The content "s" must not
    // show up in the result.
    EXPECT_EQ(result(), (Result{2, 6, ""}));
    server.stopListening();
    get(3, url("x"));
    EXPECT_EQ(result(), (Result{3, 5, ""}));
}

TEST_F(HttpWorker, GivesUpOnASilentPeer)
{
    get(1, url("slow"), folder / "slow");
    ASSERT_TRUE(server.accept());
    // Written by hand because serve would hang up. Here 50 of 100 bytes arrive and the connection
    // stays open, so only the lost patience can end it.
    server.write(answer("200 OK", std::string(50, 'x'), 100));
    EXPECT_TRUE(eventually([this] { return http->Update(), hub.lastProgress == 50; }));
    EXPECT_EQ(result(), (Result{1, 6, "-"}));
    EXPECT_FALSE(folder.has("slow"));
}

TEST_F(HttpWorker, GoesAwayInTheMiddleOfADownload)
{
    get(1, url("big"), folder / "big");
    get(2, url("next"));
    ASSERT_TRUE(server.accept());
    server.write(answer("200 OK", "x", 100));
    // Waiting for progress makes sure that the first download is under way when the manager is
    // destroyed; the second is still queued.
    EXPECT_TRUE(eventually([this] { return http->Update(), hub.lastProgress == 1; }));
    http.reset();
    EXPECT_TRUE(hub.results.empty());
    EXPECT_FALSE(folder.has("big") || folder.has("big.part"));
}

TEST(ErrorLog, EscapesAndCutsOnWholeCharacters)
{
    // Quotes of both kinds are dropped, while the space, & and % become %20, %26 and %25.
    EXPECT_EQ(errorLogBody(7, 2, "it's \"1&2\" 100%"), "a=7&g=1&s=2&e=its%201%262%20100%25");
    const std::string body = errorLogBody(7, 2, std::string(243, 'x') + "한");
    EXPECT_TRUE(body.ends_with("x")) << body;
    // The 14 is the length of "a=7&g=1&s=2&e=". The last character takes three bytes in UTF-8 and
    // is left out whole, so just the 243 x remain.
    EXPECT_EQ(body.size(), 14u + 243);
}

}
