/*
 * Handles a service's answer to a sign-in, either as a plain login or as a step in moving an
 * account. The name of the top popup holds the whole state of a migration: both account types and
 * whether it has failed. signedIn reads that state to choose the next step, and onMigration turns
 * the front server's result into success, a fresh start or an error popup.
 */
#include "GameContext.h"
#include "engine/storage/Settings.h"
#include "game/system/start/AccountProviders.h"
#include "game/system/start/MigrationPopups.h"
#include "game/system/start/StartLayer.h"
#include "manager/LayoutManager.h"
#include "platform/PushNotificationBridge.h"
#include "ui/NodeTools.h"

namespace {

constexpr const char* kAccountType = "strAccountType";

}

std::optional<MigrationPopup> StartLayer::topMigration() const
{
    return getPopup() ? findMigrationPopup(getPopup()->name()) : std::nullopt;
}

// --- A service has answered

// Moving from one service to another takes both: first the new one, then the one that holds the account.
void StartLayer::signedIn(E_ACCOUNT_TYPE type, bool success)
{
    // A service can answer after the player has moved to another scene; such an answer is dropped
    // before it changes any setting.
    const AbsScene* top = layouts().getScene();
    if (!success || !top || top->getAbsLayer() != this || !canAskFrontServer())
        return;
    rememberUser(type);
    engine::settings().setInt(kAccountType, type);

    // For Facebook to Google, Google's answer starts the Facebook sign-in, and Facebook's answer
    // sends the request. A guest has no service to ask, so the request follows the first answer.
    const auto question = topMigration();
    if (question && !question->isError && question->to == type && question->from != ACCOUNT_GUEST)
        return signIn(question->from);
    if (question && !question->isError && (question->to == type || question->from == type)) {
        // The second answer has just stored the old type, so the new one is set again before the
        // request.
        engine::settings().setInt(kAccountType, question->to);
        return hub().FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_MIGRATION(question->from, question->to);
    }
    // Also reached from an error popup, so a retry there becomes a plain login with the new
    // account.
    popPopup(true);
    loginAs(type);
}

void StartLayer::rememberUser(E_ACCOUNT_TYPE type)
{
    const AccountProvider* provider = findProvider(type);
    const std::string name = provider->bridge().getUserName();
    const bool isAlwaysDrawable = type == ACCOUNT_NAVER;
    // The stored name is never empty: drawableName gives a blank for a missing one.
    engine::settings().setText(provider->nameKey, isAlwaysDrawable && !name.empty() ? name : drawableName(name));
    if (provider->emailKey)
        engine::settings().setText(provider->emailKey,
            type == ACCOUNT_TWITTER ? TwitterBridge::sharedTwitter().getUserEmail()
                                    : PushNotificationBridge::sharedPNS().getContactInformation());
}

// A blank stands for what the font can't show.
std::string StartLayer::drawableName(const std::string& name) const
{
    const auto* label = ui::find<engine::Label>(getView(), {30000, 30000, 6000, ui::kText});
    return !name.empty() && LayoutManager::checkEnableFontChar(label, name) ? name : " ";
}

// --- The popups

bool StartLayer::pressMigration(const MigrationPopup& popup, int button)
{
    if (button == ui::kPopupOk) {
        signIn(popup.to);
    } else if (button == ui::kPopupClose) {
        popPopup(true);
        // The popup's target came from a provider in loginCheck, so the lookup finds one.
        findProvider(popup.to)->signOut();
    }
    return true;
}

bool StartLayer::pressMigrationSuccess(int button)
{
    if (button != ui::kPopupSecond)
        return true;
    popPopup(true);
    showStartLogin();
    return true;
}

void StartLayer::onMigration(const PacketReader& in)
{
    constexpr int moved = 1, givenUp = 50, newIsTaken = 55, oldIsUnknown = 60;
    const int result = in.i32(0);
    const auto popup = topMigration();
    if (result == moved) {
        if (!popup || (popup->isError && popup->from == ACCOUNT_GUEST))
            return;
        popPopup(true);
        pushMessage("PopupOkCancel.xml", "MigrationSuccess_PopupOk.xml", ui::words("ui.PopupText.Success.Migration"),
            {ui::kPopupSecond});
    } else if (result == givenUp) {
        popPopup(true);
        showStartLogin();
    } else if (result == newIsTaken || result == oldIsUnknown) {
        if (!popup || popup->isError)
            return popPopup(true);
        // Renaming the open popup marks the migration as failed, and topMigration then reports
        // isError. A second refusal closes it.
        const MigrationPopup refused{popup->from, popup->to, true};
        getPopup()->setName(refused.name());
        ui::setText(popupRoot(), {ui::kText}, ui::words(refused.errorKey(result == newIsTaken ? "_To" : "_From")));
    }
}
