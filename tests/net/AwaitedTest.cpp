/*
 * Checks that no awaited reply is lost without the player or the screens learning of it.
 * forEachRequest() goes through the table of awaited requests, signs in anew for each row, sends
 * its request and hands over to one of the fates below: late, cut off, refused or pressed twice.
 * What must follow depends on the row's ifLost: a question is sent again, while for the rest
 * request 8 loads everything anew. Asking for the sent ids also empties the list, so each check
 * sees just what went out since the last.
 */
#include "net/Awaited.h"
#include "net/ReplyIds.h"

#include "HubFixture.h"

namespace {

// A signed-in player sends one request after the other, each with a connection of its own.
class AwaitedReply : public HubTest {
public:
    void forEachRequest(void (AwaitedReply::*fate)())
    {
        enterWorld();
        // The first row of the table is left out.
        for (const AwaitedRequest& row : awaitedRequests().subspan(1)) {
            SCOPED_TRACE(row.request);
            row_ = row;
            screens.discarded = 0;
            // Ends the wait of the round before, which would otherwise hold back this round's
            // request.
            hub->on_received_wait_packet();
            signIn(5, 6);
            connectToGame();
            press();
            EXPECT_EQ(sentIds(), std::to_string(row.request) + " ");
            screens.told();
            (this->*fate)();
        }
    }
    void press() { hub->Network_SendPacket({row_.request, PacketWriter().i64(5).i64(6)}); }

    // A question once more, and never an order twice.
    void expectNextStep()
    {
        EXPECT_EQ(sentIds(), row_.ifLost == IfLost::AskAgain ? std::to_string(row_.request) + " " : "8 ");
    }

    void comesLate()
    {
        for (int second = 0; second < 15; ++second)
            app->frame(1);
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
        // The comma runs a frame before each look, so the reply can be worked off while waiting.
        ASSERT_TRUE(eventually([this] { return frame(), hub->getNetDelayedCmd() != reply::DataLoad; }));
        // The spaces on both sides keep one number from being found inside another, such as 8 in
        // 18.
        const bool isAskedAgain = (" " + sentIds()).find(" " + std::to_string(row_.request) + " ") != std::string::npos;
        EXPECT_EQ(isAskedAgain, row_.ifLost == IfLost::AskAgain);
    }
    void isRefused()
    {
        const std::string told = toldAfter(row_.reply, PacketWriter().zeros(600));
        const bool isShown = told.find("packet " + std::to_string(row_.reply)) != std::string::npos;
        // Comparing the two with "not equal" demands exactly one: neither would be silence, both
        // would tell it twice.
        EXPECT_NE(isShown, screens.discarded == row_.reply) << "the screens hear one or the other";
    }

    void isPressedTwice()
    {
        press();
        // The second press is dropped, not queued: nothing goes out after the reply either.
        EXPECT_EQ(sentIds(), "");
        toldAfter(row_.reply, PacketWriter().zeros(600));
        EXPECT_EQ(sentIds(), "") << "nor later";
        press();
        EXPECT_EQ(sentIds(), std::to_string(row_.request) + " ") << "but when the first one is over";
    }

private:
    AwaitedRequest row_{};
};

TEST_F(AwaitedReply, IsAskedForAgainOrEverythingIsLoadedWhenItIsLate)
{
    forEachRequest(&AwaitedReply::comesLate);
}
TEST_F(AwaitedReply, IsNotForgottenWhenTheConnectionEnds)
{
    forEachRequest(&AwaitedReply::isCutOff);
}
TEST_F(AwaitedReply, OfWhichOnlyTheBeginningComesIsAskedForAgain)
{
    enterWorld();
    signIn(5, 6);
    connectToGame();
    // The closing packet comes before the data, and the rest never follows.
    toldAfter(reply::DataLoaded, {});
    toldAfter(reply::DataLoad, PacketWriter().zeros(600));
    for (int second = 0; second < 10; ++second)
        frame(1);
    // Drops what went out in the first ten seconds. The load must be asked for in the next four,
    // and without askAgain(), as no popup is pressed here.
    sent();
    for (int second = 0; second < 4; ++second)
        frame(1);
    EXPECT_EQ(sentIds(), "8 ");
}
TEST_F(AwaitedReply, NeverEndsInSilence)
{
    forEachRequest(&AwaitedReply::isRefused);
}
TEST_F(AwaitedReply, IsAskedForOnceHoweverOftenThePlayerPresses)
{
    forEachRequest(&AwaitedReply::isPressedTwice);
}

}
