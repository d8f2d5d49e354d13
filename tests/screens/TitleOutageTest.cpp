/*
 * Boots the game against a local server, then takes that server away or empties its accounts, and
 * checks that the player can still sign in and start. bootToBanner comes first, since it sets the
 * settings and boots. signIn needs the title to be within reach, and beginAnew needs the
 * connection failure popup to be on its way.
 */
#include "screens/BootKit.h"

#include "game/system/SceneFactory.h"

// The front server goes away around the title, as somebody plays on who has been here before.
class TitleOutage : public BootKit {
protected:
    static constexpr int kAsGuest = 2007003, kAsLastTime = 2007007, kStart = 2007002, kYes = 22007002;

    void bootToBanner()
    {
        installScreens();
        settleIn("17090602");
        engine::settings().setInt("mode_agreement", 1);
        engine::settings().setInt("sns_send_agreement", 0);
        boot();
        ASSERT_TRUE(playUntilPopup("BannerUITest.xml"));
    }
    bool canPress(int button)
    {
        const Node* node = findButton(layouts().getScene(), button);
        return node && node->visibleInTree();
    }
    void signIn()
    {
        ASSERT_TRUE(playUntilTitle());
        // Which of the two buttons appears depends on what the game remembers, so either one ends
        // the wait.
        ASSERT_TRUE(playUntil([this] { return canPress(kAsGuest) || canPress(kAsLastTime); }));
        step(1);
        press(canPress(kAsGuest) ? kAsGuest : kAsLastTime);
        if (popupName() == "popup_guest_confirm")
            press(kYes);
    }
    void beginAnew()
    {
        ASSERT_TRUE(playUntilPopup("frontserver_ConnectFail.xml"));
        press(kYes);
        signIn();
        EXPECT_TRUE(playUntil([this] { return canPress(kStart); }));
    }
};

TEST_F(TitleOutage, BeginsAnewWhenTheServerWasAwayAsTheTitleOpened)
{
    bootToBanner();
    // The ports are copied before the server is destroyed, because its successor has to listen
    // where the game still expects it.
    const server::Ports ports{local->front.port(), local->game.port(), local->http.port(), local->koreanFront.port()};
    local.reset();
    while (layouts().topSceneTag() != SCENE_START) {
        if (popupName() == "BannerUITest.xml")
            pressBack();
        hub->Update(0.05f);
        app->frame(0.05);
    }
    step(1);
    local = std::make_unique<server::LocalServer>(ports, folder / "served", server::Beginning::Newcomer);
    signIn();
    beginAnew();
}

TEST_F(TitleOutage, BeginsAnewWhenTheServerHasForgottenWhoSignedIn)
{
    bootToBanner();
    signIn();
    ASSERT_TRUE(playUntil([this] { return canPress(kStart); }));
    // Only the accounts go. The server keeps running, so the game finds out no sooner than its
    // next request.
    local->accounts = {};
    press(kStart);
    int frames = 0;
    // The condition turns true on its 61st call, which leaves the refusal time to arrive and to
    // show no popup.
    playUntil([&frames] { return ++frames > 60; });
    EXPECT_EQ(popupName(), "") << "another server may be kinder";
    press(kStart);
    ASSERT_TRUE(playUntilPopup("frontserver_ConnectFail.xml"));
    look("second_refusal");
    beginAnew();
    press(kStart);
    EXPECT_TRUE(playUntil([] { return layouts().topSceneTag() != SCENE_START; }));
}
