#include "net/Awaited.h"
#include "net/ReplyIds.h"

#include "HubFixture.h"

namespace {

// A signed-in player who has sent one request. Each row of the table gets a world of its own.
class Asked : public HubTest {
public:
    explicit Asked(const AwaitedRequest& row)
        : row_(row)
    {
        enterWorld();
        signIn(5, 6);
        connectToGame();
        hub->Network_SendPacket({row.request, PacketWriter().i64(5).i64(6)});
        EXPECT_EQ(sentIds(), std::to_string(row.request) + " ");
        screens.told();
    }

    // A question once more, and never an order twice.
    void expectNextStep()
    {
        EXPECT_EQ(sentIds(), row_.ifLost == IfLost::AskAgain ? std::to_string(row_.request) + " " : "8 ");
    }

    void comesLate()
    {
        for (int second = 0; second < 15; ++second)
            frame(1);
        hub->askAgain(); // as the popup's button does
        expectNextStep();
    }
    void isCutOff()
    {
        hub->Network_GiveUp();
        EXPECT_EQ(screens.discarded, row_.reply) << "the screen hears what won't come";
        hub->Network_Connect_Retry();
        accept();
        hub->Update(0);
        EXPECT_EQ(sentIds(), "8 ") << "anything may have happened meanwhile";
        reply(9, PacketWriter().zeros(600));
        ASSERT_TRUE(eventually([this] { return frame(), hub->getNetDelayedCmd() != reply::DataLoad; }));
        const bool isAskedAgain = (" " + sentIds()).find(" " + std::to_string(row_.request) + " ") != std::string::npos;
        EXPECT_EQ(isAskedAgain, row_.ifLost == IfLost::AskAgain);
    }
    void isRefused()
    {
        const std::string told = toldAfter(row_.reply, PacketWriter().zeros(600));
        const bool isShown = told.find("packet " + std::to_string(row_.reply)) != std::string::npos;
        EXPECT_NE(isShown, screens.discarded == row_.reply) << "the screens hear one or the other";
    }

private:
    void TestBody() override { }
    const AwaitedRequest& row_;
};

void forEachRequest(void (Asked::*fate)())
{
    for (const AwaitedRequest& row : awaitedRequests().subspan(1)) {
        SCOPED_TRACE(row.request);
        (Asked(row).*fate)();
    }
}

TEST(AwaitedReply, IsAskedForAgainOrEverythingIsLoadedWhenItIsLate)
{
    forEachRequest(&Asked::comesLate);
}
TEST(AwaitedReply, IsNotForgottenWhenTheConnectionEnds)
{
    forEachRequest(&Asked::isCutOff);
}
TEST(AwaitedReply, NeverEndsInSilence)
{
    forEachRequest(&Asked::isRefused);
}

}
