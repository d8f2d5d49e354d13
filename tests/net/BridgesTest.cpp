/*
 * Exercises the bridges between the game and the Java side in both directions. Requests to the
 * store, social, notification and analytics bridges end in RecordingHub, which writes each event
 * down as one line in sent. Answers are played back by calling a bridge's complete, fail or setup
 * methods, or through receiveJavaEvent, and the callbacks write what they get into heard. The
 * bridges are shared objects that outlive a test, so the fixture installs its hub first and takes
 * it away at the end.
 */
#include "engine/app/Application.h"
#include "engine/scene/Node.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "platform/AdjustSDK.h"
#include "platform/BridgeHub.h"
#include "platform/GameAnalyticsBridge.h"
#include "platform/InAppPurchaseBridge.h"
#include "platform/JavaEvent.h"
#include "platform/PushNotificationBridge.h"
#include "platform/SocialBridges.h"

#include "TemporaryFolder.h"

#include <json/json.h>

namespace {

// Plays the hub and writes down what is sent.
class RecordingHub : public BridgeHub {
public:
    // A line reads event|text1|number1|number2|text2. Null is spelled out, so it can be told from
    // an empty text, which leaves its place blank.
    int sendJavaEvent(int event, const char* text1, int number1, int number2, const char* text2) override
    {
        sent.push_back(std::to_string(event) + "|" + (text1 ? text1 : "null") + "|" + std::to_string(number1) + "|"
            + std::to_string(number2) + "|" + (text2 ? text2 : "null"));
        return 0;
    }
    std::string region() override { return regionName; }
    // Keys with "Unit" give a format for prices; other keys come back with a "?" behind them,
    // which in the Facebook link happens to open the query.
    std::string localized(const std::string& key) override
    {
        return key.find("Unit") != key.npos ? "%s won" : key + "?";
    }
    // The 77 turns up in links as the host player, the 12 in the analytics lines.
    PlayerFacts player() override { return {77, 12, "Ann"}; }
    std::vector<Product> products() override { return {{"gem1", "1,000"}, {"gem2", "2,000"}}; }

    std::string regionName = "us";
    std::vector<std::string> sent;
};

std::string told(bool success, std::initializer_list<const char*> texts)
{
    std::string line = success ? "yes" : "no";
    for (const char* text : texts)
        line += std::string(" ") + (text ? text : "null");
    return line;
}

class Bridges : public testing::Test {
protected:
    void SetUp() override
    {
        install(&hub);
        // Credentials and settings written by a test stay in the temporary folder.
        engine::files().setWritableFolder(folder / "");
    }
    void TearDown() override
    {
        // The hub is a member of the fixture, so the pointer to it has to be withdrawn before the
        // fixture is destroyed.
        install(static_cast<BridgeHub*>(nullptr));
        setJavaSide(nullptr);
        engine::resetServices();
    }

    // The callback holds a pointer to the fixture and may only be called while the test runs.
    InAppPurchaseBridge::Callback noteStore()
    {
        return [this](bool success, const char* a, const char* b, const char* c) {
            heard.push_back(told(success, {a, b, c}));
        };
    }
    SocialBridge::SignInCallback noteSignIn()
    {
        return [this](bool success, const char* token) { heard.push_back(told(success, {token})); };
    }
    SocialBridge::ResultCallback noteResult()
    {
        return [this](bool success, int code, const char*) {
            heard.push_back(told(success, {std::to_string(code).c_str()}));
        };
    }

    using Lines = std::vector<std::string>;
    const TemporaryFolder folder;
    RecordingHub hub;
    Lines heard;
    InAppPurchaseBridge& store = InAppPurchaseBridge::sharedIAP();
};

TEST_F(Bridges, ACallbackMayStartTheNextRequest)
{
    const auto screen = engine::make<engine::Node>();
    // The consume request starts while the purchase is still being answered, so the store must not
    // clear the new callback when it finishes with the old one.
    store.buyCrystal("gem1", "77", screen,
        [&](bool, const char* code, const char*, const char*) { store.consumebuyCrystal(code, screen, noteStore()); });
    store.completeBuyCrystal("gem1", "b", "c");
    EXPECT_EQ(hub.sent, (Lines{"0|gem1|0|0|77", "3|gem1|0|0|"}));
    EXPECT_GT(screen->referenceCount(), 1) << "the screen lives until the answer";
    store.consumeBuyCrystal();
    // The first call used up the callback, so the second has nobody to tell and heard keeps a
    // single line.
    store.consumeBuyCrystal();
    EXPECT_EQ(heard, (Lines{"yes null null null"}));
    EXPECT_EQ(screen->referenceCount(), 1);
}

TEST_F(Bridges, LatePricesAreNoPurchase)
{
    store.setDisplayPrice(1, nullptr, noteStore());
    store.completeDisplayPrice("gem1", "$1", nullptr);
    store.buyCrystal("gem1", "77", nullptr, noteStore());
    // The price callback stays in place after its first answer. This late price therefore reaches
    // it and leaves the pending purchase untouched; only the null product further down ends the
    // price list.
    store.completeDisplayPrice("gem2", "$2", nullptr);
    store.failBuyCrystal(3);
    store.buyCrystal("gem1", "77", nullptr, noteStore());
    store.failBuyCrystal(0);
    store.completeDisplayPrice(nullptr, nullptr, nullptr);
    EXPECT_EQ(heard,
        (Lines{"yes gem1 $1 null", "yes gem2 $2 null", "no ui.BillingText.Fail.None null null", "no null null null",
            "no null null null"}));
}

TEST_F(Bridges, PricesComeFromTheListInKorea)
{
    hub.regionName = "ko";
    store.setDisplayPrice(1, nullptr, noteStore());
    // Each listed price is put into the "%s won" format without asking Java, and the closing line
    // of nulls marks the end as it does for a list from Java.
    EXPECT_EQ(heard, (Lines{"yes gem1 1,000 won null", "yes gem2 2,000 won null", "no null null null"}));
    EXPECT_TRUE(hub.sent.empty());
}

TEST_F(Bridges, PricesAreCountedInTheRegionsUnit)
{
    // The us price is counted in hundredths, those of jp and ko in whole units. 4.99f lies
    // slightly below 4.99, so cutting off instead of rounding would give 498. A price too large
    // for an int stops at the largest one.
    const struct {
        const char* region;
        float price;
        int counted;
    } cases[] = {{"us", 4.5f, 450}, {"us", 4.99f, 499}, {"jp", 4.5f, 4}, {"ko", 4.5f, 4}, {"us", 1e30f, 2147483647}};
    for (const auto& c : cases) {
        hub.regionName = c.region;
        EXPECT_EQ(priceForJava(c.price), c.counted) << c.region << c.price;
    }
    hub.regionName = "us";
    // One purchase becomes three events: 22 with the 300 gained, 23 with the price of 450, and 24
    // with the gain by its code. Buying stamina is noted as 50 spent in event 25 and 120 gained in
    // event 24.
    GameAnalyticsBridge::shareds_psharedGameAnalytics().tracePurchase("gem1", 4.5f, 300);
    GameAnalyticsBridge::shareds_psharedGameAnalytics().traceMoneyAcquisition_E_POINT_TYPE_STAMINA(50, 120);
    AdjustSDK::TrackEvent_Purchase(4.99f, "abc123");
    EXPECT_EQ(hub.sent,
        (Lines{"22||300|0|", "23|gem1|12|450|", "24|CODE_IAP|12|300|0", "25|CODE_USE_CRYSTAL|12|50|0",
            "24|CODE_BUY_STAMINA|12|120|1", "55|abc123|499|0|"}));
}

TEST_F(Bridges, ANotificationHoldsAnyText)
{
    PushNotificationBridge& push = PushNotificationBridge::sharedPNS();
    // A missing title holds back the whole notification, and removing number 0 sends nothing
    // either.
    push.add(6, 60, 0, "t", nullptr, "m");
    push.remove(0);
    EXPECT_TRUE(hub.sent.empty());

    // Quotes, a backslash and a line break need escaping in JSON, and 20000 letters would overrun
    // a buffer of modest fixed size.
    const std::string message = "\"Ann\" \\ said:\n" + std::string(20000, 'x');
    push.add(6, 60, 0, "\xF0\x9F\x98\x80", "title", message.c_str());
    const std::string sent = hub.sent.at(0);
    Json::Value list;
    // The list starts behind the two digits of the event number and the bar, at 3. With the last
    // '}' at index r, a count of r - 1 ends at r + 1 and so keeps the closing ']'.
    std::istringstream(sent.substr(3, sent.rfind('}') - 1)) >> list;
    EXPECT_EQ(list[0]["id"], 6);
    EXPECT_EQ(list[0]["ticker"], "\xF0\x9F\x98\x80");
    EXPECT_TRUE(list[0]["message"] == message);
    EXPECT_TRUE(sent.ends_with("|60|0|"));
}

TEST_F(Bridges, SignInNeedsWhatEachServiceMustTell)
{
    FaceBookBridge& facebook = FaceBookBridge::sharedFB();
    facebook.fblogin(nullptr, noteSignIn());
    facebook.setupAccessToken(nullptr, nullptr, nullptr);
    GoogleBridge& google = GoogleBridge::sharedGoogle();
    google.googlelogin(nullptr, noteSignIn());
    // A name of one letter fails although the token is there. The failure uses up the callback, so
    // the next attempt must pass a new one.
    google.setupAccessToken("tok", "id1", "n");
    google.googlelogin(nullptr, noteSignIn());
    google.setupAccessToken("tok", "id1", "name");
    NaverBridge& naver = NaverBridge::sharedNaver();
    naver.naverlogin(nullptr, noteSignIn());
    // The user's name is taken from the email in the answer and the number from its id.
    naver.setupAccessToken("tok", "<data><response><email>a@b</email><id>42</id></response></data>");
    EXPECT_EQ(heard, (Lines{"no null", "no tok", "yes tok", "yes tok"}));
    EXPECT_EQ(naver.getUserName() + naver.getUserID(), "a@b42");
}

TEST_F(Bridges, EverySignOutEnds)
{
    TwitterBridge& twitter = TwitterBridge::sharedTwitter();
    twitter.setupAccessToken("tok", "sec");
    EXPECT_EQ(engine::credentials().get("stTwitterAccessToken"), "tok");
    twitter.twitterlogout(nullptr, noteResult());
    EXPECT_EQ(engine::credentials().get("stTwitterAccessToken"), "");
    NaverBridge::sharedNaver().naverlogout(nullptr, noteResult());
    // Twitter and Naver report their sign-out at once with code 0, whereas Google's callback waits
    // for returnResultCode.
    GoogleBridge::sharedGoogle().googlelogout(nullptr, noteResult());
    GoogleBridge::sharedGoogle().returnResultCode(5, " ");
    EXPECT_EQ(heard, (Lines{"yes 0", "yes 0", "no 5"}));
}

TEST_F(Bridges, FacebookLinksLeadBackToThePlayer)
{
    engine::settings().setInt("strGameServerNumber", 3);
    FaceBookBridge& facebook = FaceBookBridge::sharedFB();
    // Boasting sends event 11 twice, first the preview with 1 and then the link with 0. The link
    // carries the server number from the settings and the player's own number.
    facebook.fbShare_Boast(nullptr, "look", nullptr);
    facebook.fbGraphGet(nullptr, nullptr, "/v2/me/friends", "q");
    facebook.fbGraphGet(nullptr, nullptr, "you", "q");
    EXPECT_EQ(hub.sent,
        (Lines{"11|ui.facebook.boast.preview.url?|1|0|look",
            "11|ui.facebook.boast.url?ucGameType=1&ucFacebookAppLinkType=2&ssHostGameServerNumber=3"
            "&sl64HostPlayerUniqueNumber=77|0|0|",
            "10|q|15|0|/v2/me/friends"}));
}

TEST_F(Bridges, JavaHearsOnlyWhatItHandles)
{
    // The lambda below captures nothing, so it can only reach a static list; clearing it keeps a
    // repeated run from counting old lines.
    static Lines java;
    java.clear();
    setJavaSide([](const char* text1, const char* text2, int event, int, int) {
        // Nulls are sent, yet both texts are appended to a string here, so they must have been
        // turned into empty texts on the way.
        java.push_back(std::to_string(event) + text1 + text2);
    });
    for (int event = -1; event < 60; ++event)
        EXPECT_EQ(sendJavaEvent(event, nullptr, 0, 0, nullptr), 0);
    // 41 of the 61 events tried get through.
    EXPECT_EQ(java.size(), 6u + 5 + 23 + 3 + 2 + 2);
    for (const char* dropped : {"-1", "7", "15", "39", "50", "53", "54", "57"})
        EXPECT_EQ(std::count(java.begin(), java.end(), dropped), 0) << dropped;
}

TEST_F(Bridges, NothingIsHeardBeforeThereIsAView)
{
    PushNotificationBridge& push = PushNotificationBridge::sharedPNS();
    // The shared bridge may still hold a token from another test.
    push.setToken("");
    receiveJavaEvent(18, "early", nullptr, nullptr, 0);
    EXPECT_EQ(push.getToken(), "");

    engine::Application app;
    if (!app.createView("test", {320, 180}, false))
        GTEST_SKIP() << "no view without a display";
    receiveJavaEvent(18, "token", nullptr, "shop", 512);
    EXPECT_EQ(push.getToken() + push.getReferrer() + std::to_string(push.getFirstMemAvail()), "tokenshop512");

    FaceBookBridge::sharedFB().setupAccessToken("kept", "", "");
    // Event 8 brings contact information only and must leave the Facebook token alone.
    receiveJavaEvent(8, "a@b", nullptr, nullptr, 1);
    EXPECT_EQ(push.getContactInformation() + FaceBookBridge::sharedFB().getAccessToken(), "a@bkept");

    store.buyCrystal("gem1", "77", nullptr, noteStore());
    // Event 0 answers the pending purchase; with 9 as its last number it counts as a failure.
    receiveJavaEvent(0, "a", "b", nullptr, 9);
    EXPECT_EQ(heard, (Lines{"no ui.BillingText.Fail.None null null"}));
}

}
