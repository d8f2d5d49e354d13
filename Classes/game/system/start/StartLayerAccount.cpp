/*
 * Takes the player from a choice of account to an accepted login. A press on a login button passes
 * through the guest question and the terms where they are due, then through loginWith, loginCheck
 * and signIn. A service answers later through the method pointer in the table, and the front
 * server's reply ends in onAccountLogin. Settings carry the account type and the consent from one
 * run to the next. An id with its password takes a shorter way, from its own panel straight to the
 * front server.
 */
#include "GameContext.h"
#include "data/ContentsHideInfoMgr.h"
#include "engine/app/Application.h"
#include "engine/storage/Settings.h"
#include "engine/widget/Widgets.h"
#include "game/system/start/AccountProviders.h"
#include "game/system/start/MigrationPopups.h"
#include "game/system/start/StartLayer.h"
#include "lib/Edition.h"
#include "manager/LayoutManager.h"
#include "net/AccountPassword.h"
#include "ui/NodeTools.h"

// confirmAgreement finds the account again by the agreement name, so each name must occur once.
// The guest's null method is not called, because signIn leaves for loginAs before it reaches the
// pointer. A further row needs a larger count here and in the header.
const std::array<AccountLogin, 5> kAccountLogins = {{
    {ACCOUNT_GUEST, 2007003, 2007007, 53, "TYPE_NONE_AgreementPopup.xml", nullptr},
    {ACCOUNT_FACEBOOK, 2007004, 2007008, 54, "TYPE_FACEBOOK_AgreementPopup.xml", &StartLayer::FBAccess},
    {ACCOUNT_GOOGLE, 2007005, 2007009, 55, "TYPE_GOOGLE_AgreementPopup.xml", &StartLayer::GoogleAccess},
    {ACCOUNT_NAVER, 2007006, 2007010, 56, "TYPE_NAVER_AgreementPopup.xml", &StartLayer::NaverAccess},
    {ACCOUNT_TWITTER, 2007017, 2007018, 57, "TYPE_TWITTER_AgreementPopup.xml", &StartLayer::TwitterAccess},
}};

namespace {

constexpr const char* kAccountType = "strAccountType";
constexpr const char* kAgreement = "sns_send_agreement"; // -1: not asked yet
constexpr int kPanels = 30000;
constexpr int kLoginChoice = 10000;
constexpr int kLastAccount = 20000;
// The same number as its parent kPanels, so the path to this panel is 30000, 30000.
constexpr int kIdPanel = 30000;
constexpr int kIdEntry = 2007015;

// Null for a type without a row. ACCOUNT_GUEST has one, which is why callers use that result
// unchecked.
const AccountLogin* findLogin(int type)
{
    const auto found = std::find_if(
        kAccountLogins.begin(), kAccountLogins.end(), [type](const AccountLogin& login) { return login.type == type; });
    return found == kAccountLogins.end() ? nullptr : &*found;
}

int storedType()
{
    return engine::settings().getInt(kAccountType, ACCOUNT_SIGNED_OUT);
}

}

// --- The account of last time

void StartLayer::showStartLogin()
{
    Node* panels = ui::find(getView(), {kPanels});
    const int type = storedType();
    const AccountProvider* provider = findProvider(type);
    // A guest is accepted by type alone, so a missing provider doesn't send the player back to the
    // login choice.
    const bool isKnown = provider || type == ACCOUNT_GUEST;
    ui::show(getView(), {40000, kIdEntry});
    ui::showOnly(panels, {}, isKnown ? kLastAccount : kLoginChoice, {kLoginChoice, kLastAccount, kIdPanel});
    if (!isKnown)
        return;
    Node* account = ui::find(panels, {kLastAccount});
    // Leaves one button to go on with: a stored ACCOUNT_GOOGLE shows 2007009 and hides the other
    // four.
    for (const AccountLogin& login : kAccountLogins)
        ui::show(account, {login.nextButton}, login.type == type);
    setAccountIcon(ui::find(account, {8001}));
    const std::string guest = hub().storedGuestId();
    ui::setText(account, {ui::kText}, provider ? provider->label() : guest.empty() ? " " : guest);
}

void StartLayer::setAccountIcon(Node* node)
{
    ui::setMaskPicture(node, {}, accountIcon(storedType()));
}

// --- Choosing how to sign in

void StartLayer::pressLogin(const AccountLogin& login)
{
    if (login.type == ACCOUNT_GUEST)
        pushMessage("PopupOkCancel_guest_confirm.xml", "popup_guest_confirm", ui::words("ui.guest.login.confirm"));
    else
        agreeAndLogin(login);
}

bool StartLayer::menuCallback_popupGuestConfirm(int button)
{
    // The question must close first: agreeAndLogin may push the agreement popup, and a later pop
    // would take that one away instead.
    popPopup(true);
    if (button == ui::kPopupOk)
        agreeAndLogin(*findLogin(ACCOUNT_GUEST));
    return true;
}

void StartLayer::agreeAndLogin(const AccountLogin& login)
{
    // The consent is shared by all kinds of account, so after one confirmed popup the others skip
    // it too.
    if (engine::settings().getInt(kAgreement, -1) == -1)
        showAgreementPopup(login.agreement);
    else
        loginWith(login.type);
}

void StartLayer::loginWith(int type)
{
    const AccountLogin* login = findLogin(type);
    if (!login)
        return;
    hub().FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(login->trackingStep);
    // When loginCheck returns false the migration question is open, and pressMigration calls
    // signIn later if the player agrees.
    if (type == ACCOUNT_GUEST || loginCheck(type))
        signIn(type);
}

void StartLayer::signIn(int type)
{
    if (type == ACCOUNT_GUEST)
        return loginAs(ACCOUNT_GUEST);
    const AccountLogin* login = findLogin(type);
    const AccountProvider* provider = findProvider(type);
    // The answer may come after this layer is gone, hence the weak pointer. The login pointer can
    // be captured as it is, because it points into the constant table.
    if (login && provider)
        provider->signIn(
            nullptr, [self = engine::WeakPtr<StartLayer>(this), login](bool success, const char* message) {
                if (self)
                    (self.get()->*login->answered)(success, message);
            });
}

void StartLayer::loginAs(E_ACCOUNT_TYPE type)
{
    // Tested before the type is stored, so a failed check leaves the account of last time in the
    // settings.
    if (!canAskFrontServer())
        return;
    engine::settings().setInt(kAccountType, type);
    hub().FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(nullptr, nullptr);
}

// Asks about a migration if this device holds an identity and the wanted service has no stored
// name yet. With a named Facebook account stored and no Google name, a press on Google opens the
// question from Facebook to Google and returns false. Without an identity, or with a name already
// known for the service, the sign-in goes straight on.
bool StartLayer::loginCheck(int type)
{
    const int stored = engine::settings().getInt(kAccountType);
    const AccountProvider* from = findProvider(stored);
    const AccountProvider* to = findProvider(type);
    const std::string identity = from ? from->storedName() : stored == ACCOUNT_GUEST ? hub().storedGuestId() : "";
    if (identity.empty() || !to || !to->storedName().empty())
        return true;
    const MigrationPopup question{static_cast<E_ACCOUNT_TYPE>(stored), to->type};
    pushMessage("MigrationPopup.xml", question.name(), ui::words(question.cautionKey()));
    return false;
}

// --- Terms

namespace {

constexpr int kConsents[] = {20000, 30000, 40000}; // terms, privacy, and an optional one
constexpr int kOptional = 40000;
constexpr int kAgreeToAll = 50000;
constexpr int kTick = 8002;

// A tick in a hidden row counts as not given, so an optional consent that was not offered is
// stored as 0.
bool isTicked(const engine::Node* root, int consent)
{
    const engine::Node* tick = ui::find(root, {consent, kTick});
    return tick && tick->visible() && tick->parent()->visible();
}

void toggle(engine::Node* root, int consent)
{
    ui::show(root, {consent, kTick}, !isTicked(root, consent));
}

}

void StartLayer::showAgreementPopup(const std::string& name)
{
    pushPopup("AgreementPopup.xml");
    // The popup takes the name of the agreement instead of its layout, and confirmAgreement reads
    // from it which account to go on with.
    getPopup()->setName(name);
    Node* root = popupRoot();
    ui::setText(root, {20000, ui::kText}, ui::words("ui.agreement.1"));
    ui::setText(root, {30000, ui::kText}, ui::words("ui.agreement.2"));
    ui::setText(root, {kOptional, ui::kText}, ui::words(IS_GLOBAL_VERSION ? "ui.agreement.4" : "ui.agreement.3"));
    // The optional row is missing in one case only: a guest in the global version.
    ui::show(root, {kOptional}, !IS_GLOBAL_VERSION || name != findLogin(ACCOUNT_GUEST)->agreement);
    // Hides the two buttons that open the web pages of the terms and the privacy policy; the ticks
    // stay usable.
    if (ui::isFeatureOff("ios_review_mode")) {
        ui::hide(root, {20000, 22007002});
        ui::hide(root, {30000, 22007004});
    }
    hub().FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(51);
}

bool StartLayer::pressAgreement(int button)
{
    Node* root = popupRoot();
    switch (button) {
    case 22007002:
        engine::openUrl(ui::words("ui.url.terms_and_condtions"));
        return true;
    case 22007003:
        toggle(root, 20000);
        return true;
    case 22007004:
        engine::openUrl(ui::words("ui.url.privacy_policy"));
        return true;
    case 22007005:
        toggle(root, 30000);
        return true;
    case 22007006:
        toggle(root, kOptional);
        return true;
    case 22007007:
        confirmAgreement();
        return true;
    case 22007008:
        // The common tick changes first and the three rows then copy it, so mixed rows all end up
        // alike.
        toggle(root, kAgreeToAll);
        for (const int consent : kConsents)
            ui::show(root, {consent, kTick}, isTicked(root, kAgreeToAll));
        return true;
    default:
        return false;
    }
}

void StartLayer::confirmAgreement()
{
    Node* root = popupRoot();
    // Terms and privacy are both required. Without them the popup stays open and nothing is
    // stored.
    if (!isTicked(root, 20000) || !isTicked(root, 30000))
        return ui::toast(root, {100000}, ui::words("ui.agreement.err"));
    hub().FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(52);
    // Becomes 1 or 0 by the optional consent. Both differ from -1, so agreeAndLogin won't ask
    // again.
    engine::settings().setInt(kAgreement, isTicked(root, kOptional));
    // Copied before the pop, since afterwards getPopup no longer gives this popup.
    const std::string name = getPopup()->name();
    popPopup(true);
    for (const AccountLogin& login : kAccountLogins)
        if (name == login.agreement)
            return loginWith(login.type);
}

// --- An account id with its password

void StartLayer::openIdPanel()
{
    popPopup(true);
    // showStartLogin brings this button back when the player leaves the panel.
    ui::hide(getView(), {40000, kIdEntry});
    ui::showOnly(getView(), {kPanels}, kIdPanel, {kLoginChoice, kLastAccount, kIdPanel});
}

bool StartLayer::onBackKey_released()
{
    // The key is taken only while the id panel is really on screen and no popup lies over it;
    // otherwise false passes it on.
    const Node* panel = ui::find(getView(), {kPanels, kIdPanel});
    if (getPopup() || !panel || !panel->visibleInTree())
        return false;
    showStartLogin();
    return true;
}

void StartLayer::loginWithId()
{
    // Lengths up to and including 3 are refused, so four bytes are the least for both id and
    // password.
    constexpr std::size_t tooShort = 3;
    Node* panel = ui::find(getView(), {kPanels, kIdPanel});
    const std::string id = ui::textAt(panel, {6000});
    const std::string password = ui::textAt(panel, {6001});
    if (id.size() <= tooShort || password.size() <= tooShort)
        return tellRefusal(ui::words("ui.title.id.short"));
    const std::string encoded = LQuindle::encodePassword(id, password);
    if (encoded.empty() || !canAskFrontServer())
        return;
    // An id login is remembered as a guest, so the next start offers the guest's button.
    engine::settings().setInt(kAccountType, ACCOUNT_GUEST);
    hub().FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(id.c_str(), encoded.c_str());
}

// The toast belongs to the id panel while that is on screen. Refusals of the other sign-ins go to
// the general toast.
void StartLayer::tellRefusal(const std::string& text)
{
    Node* panel = ui::find(getView(), {kPanels, kIdPanel});
    if (panel && panel->visibleInTree())
        ui::toast(panel, {10000}, text);
    else
        layouts().showToast(text);
}

// --- The front server's answer

void StartLayer::onAccountLogin(const PacketReader& in)
{
    constexpr int accepted = 1, banned = 20, withdrawn = 21;
    switch (in.i32(0)) {
    case accepted:
        // Closes a popup that the sign-in left open before the server bar replaces the login
        // panels.
        popPopup(true);
        return selectLastServer();
    case banned:
        return showBannPopup();
    case withdrawn:
        return showWithDrawalPopup();
    default:
        return tellRefusal(ui::words("ui.MessageText.IDPWError"));
    }
}

void StartLayer::showBannPopup()
{
    pushMessage("PopupOk_NotClose.xml", "frontserver_Bann.xml", ui::words("ui.network.ConnectFail.Bann"));
}

void StartLayer::showWithDrawalPopup()
{
    pushMessage("PopupOk_NotClose.xml", "frontserver_WithDrawal.xml", ui::words("ui.network.ConnectFail.WithDrawal"));
}

bool StartLayer::restartWithoutAccount(int button)
{
    // Other buttons are taken without effect, so the popup stays and OK is the way on.
    if (button != ui::kPopupOk)
        return true;
    popPopup(false);
    layouts().GoInitScene(true);
    return true;
}
