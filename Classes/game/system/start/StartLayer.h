// The title: signing in, choosing a game server, and the way into the game.
// Each section is implemented in the file it names.
#pragma once

#include "AbsScene.h"
#include "game/system/start/ServerList.h"
#include "net/AccountRecords.h"
#include "ui/NodeTools.h"

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

struct AccountLogin;
struct MigrationPopup;

class StartLayer : public AbsLayer {
public:
    StartLayer();

    // --- StartLayer.cpp: the title's animation, picture quality, entering the game server

    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void showNetworkErrorPopup(bool gameServer) override;

    void schedule_playEffect(float dt);
    void schedule_showTitleLooping(float dt);
    void schedule_showStart(float dt);

    // --- StartLayerAccount.cpp: every way to sign in

    bool onBackKey_released() override;
    void showStartLogin(); // the account that this device used last, or a choice
    static void setAccountIcon(Node* node);
    void loginWith(int type);
    bool loginCheck(int type); // false: a question came first
    void showAgreementPopup(const std::string& name);
    void showBannPopup();
    void showWithDrawalPopup();

    // --- StartLayerMigration.cpp: an account moves to another service

    void FBAccess(bool success, const char*) { signedIn(ACCOUNT_FACEBOOK, success); }
    void TwitterAccess(bool success, const char*) { signedIn(ACCOUNT_TWITTER, success); }
    void GoogleAccess(bool success, const char*) { signedIn(ACCOUNT_GOOGLE, success); }
    void NaverAccess(bool success, const char*) { signedIn(ACCOUNT_NAVER, success); }

    // --- StartLayerServers.cpp: servers, characters, regions

    void cb_requestGameSrvList();
    void tableCellTouched(engine::TableView* view, engine::TableCell* cell) override;

protected:
    ~StartLayer() override;

private:
    // StartLayer.cpp
    void showVersion();
    void showQualityPopup(bool marksHigh);
    bool pressQuality(int button);
    void fetchTownPictures();
    bool menuCallbackPopup(Node* sender);
    void touchToStart();
    void connectToGame();
    void awaitGame();
    void stopConnecting();
    bool canAskFrontServer(); // false: the player is asked to begin anew
    void showMaintenance();
    void gameEntered(const PacketReader& in);
    void enterWorld(const PacketReader& in);

    // StartLayerAccount.cpp
    void pressLogin(const AccountLogin& login);
    bool menuCallback_popupGuestConfirm(int button);
    void agreeAndLogin(const AccountLogin& login);
    void signIn(int type); // with the service itself
    void loginAs(E_ACCOUNT_TYPE type); // with the front server
    bool pressAgreement(int button);
    void confirmAgreement();
    void openIdPanel();
    void loginWithId();
    void tellRefusal(const std::string& text);
    void onAccountLogin(const PacketReader& in);
    bool restartWithoutAccount(int button);

    // StartLayerMigration.cpp
    std::optional<MigrationPopup> topMigration() const;
    void signedIn(E_ACCOUNT_TYPE type, bool success);
    void rememberUser(E_ACCOUNT_TYPE type);
    std::string drawableName(const std::string& name) const;
    bool pressMigration(const MigrationPopup& popup, int button);
    bool pressMigrationSuccess(int button);
    void onMigration(const PacketReader& in);

    // StartLayerServers.cpp
    Node* serverBar() const;
    void setServerBar(const std::string& text);
    void selectLastServer();
    void onSuggestedServer(const PacketReader& in);
    void showSelectedServer();
    void refreshLater();
    void clearCharacters(const PacketReader& in);
    void onCharacters(const PacketReader& in);
    void clearServers(const PacketReader& in);
    void onServers(const PacketReader& in);
    void onServerListEnd(const PacketReader& in);
    void updateSelected(const ST_ServerInfo& found);
    const std::vector<ST_GamePlayerData>& charactersOn(int server) const;
    std::string playerKey() const; // setting: the character chosen on the selected server
    void keepCharacter(const ST_GamePlayerData& character);
    void showCharacter();
    void openCharacterPopup();
    void openServerPopup();
    void showRecommended();
    using FillTable = decltype(ui::fillTable); // from the first row, or where the player has scrolled
    void fillServerList(FillTable* setRows);
    void fillServer(Node& row, const ST_ServerInfo& server) const;
    bool pressServerPopup(int button);
    void chooseServer(const ST_ServerInfo& server);
    void onMayEnter(const PacketReader& in);
    void serverGranted();
    void openRegionPopup();
    bool pressRegion(int button);
    void confirmRegion();
    bool restartInRegion(int button);

    std::vector<engine::RefPtr<engine::Texture>> townPictures_; // held until the town is there
    std::vector<ST_ServerInfo> servers_;
    std::map<int, std::vector<ST_GamePlayerData>> characters_; // by server
    std::optional<ST_ServerInfo> recommended_;
    ST_ServerInfo selected_{};
    ST_GamePlayerData character_{};
    bool wasRefused_ = false; // by a game server
    engine::RefPtr<Node> connecting_; // covers the screen while the game server is called
};

using StartScene = ScreenScene<StartLayer, SCENE_START>;

// The buttons and steps of one kind of account.
struct AccountLogin {
    E_ACCOUNT_TYPE type;
    int firstButton; // chooses it
    int nextButton; // goes on with the account of last time
    std::uint8_t trackingStep;
    const char* agreement; // name of the popup before the first sign-in
    void (StartLayer::*answered)(bool success, const char* message); // null: no service is asked
};
extern const std::array<AccountLogin, 5> kAccountLogins;
