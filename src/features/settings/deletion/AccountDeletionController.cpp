#include "features/settings/deletion/AccountDeletionController.h"

#include "data/StringUtil.h"
#include "features/settings/deletion/AccountDeletionPopups.h"
#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/SIWAManager.h"
#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/ServicesManager.h"
#include "services/bus/SocialNotifications.h"
#include "services/device/Helpshift.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/bridge/TryNative.h"
#include "services/gs/GS.h"
#include "services/gs/net/ServerInformation.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"

namespace game {

// We cannot revoke a sign-in with the phone's own account, so a player who uses one gets an error at once.
void AccountDeletionController::reconnectToSIWA() {
    const bool needsRevoking = PlatformUtil::isiOS() && Singleton::siwaManager().isAppleConnected();
    bus().send(NotificationType::SIWA_REVOKED, !needsRevoking);
}

std::string AccountDeletionController::logOutFromAccounts() {
    if (!Singleton::socialInterface().isFacebookConnected()) return {};
    const std::string fbId = Singleton::gs().socialId();
    FacebookManager::instance().logoutWithoutPopup();
    return fbId;
}

bool AccountDeletionController::openConversation() {
    Helpshift& desk = Singleton::service<Helpshift>();
    if (!desk.initialized()) return false;

    help::ConversationWindow request;
    request.prefillText = Singleton::textManager().getText("account_deletion_prefill_msg");
    request.addTag("ios_account_deletion_request");
    const auto addLine = [&](const char* key, const std::string& text) {
        request.addCustomIssueField(help::SingleLineCustomIssueField(key, text));
    };
    if (const std::string fbId = logOutFromAccounts(); !fbId.empty()) addLine("facebook_id", fbId);
    addLine("category", "Account Deletion Request");
    addLine("client_id", gs::playerAlias());
    addLine("device_id", Singleton::vantorMobile().deviceInfo().identifierForVendor);

    _attempt.end();
    _stage = Stage::Opening;
    _attempt.on(desk, HelpshiftEvent::CONVERSATION_STARTED, [this] {
        if (_stage == Stage::Opening) _stage = Stage::AwaitingConfirmation;
    });
    _attempt.on(desk, HelpshiftEvent::UserRepliedConversationWithMessageEvent,
                [this](const std::string& reply) { onReply(reply); });
    // A "1" in a later conversation, about something else, must not delete the account.
    for (const auto& end : {HelpshiftEvent::CONVERSATION_FINISHED, HelpshiftEvent::SESSION_FINISHED})
        _attempt.on(desk, end, [this] { _stage = Stage::Over; });
    if (!tryNative([&] { desk.show(request); })) _stage = Stage::Over;
    return _stage != Stage::Over;
}

void AccountDeletionController::onReply(const std::string& reply) {
    if (_stage != Stage::AwaitingConfirmation) return;
    _stage = Stage::Over;
    if (rt::StringUtil::trim(reply) != "1") return;
    if (!deleteUserData()) return rt::make<AccountDeletionErrorPopup>()->displayPopUp();
    rt::make<AccountDeletionDeletePopup>(AccountDeletionDeletePopup::Page::Deleted)->displayPopUp();
}

bool AccountDeletionController::deleteUserData() {
    if (rt::runtime().storage().write(GS::FRESH_START_MARKER, "\x01")) return false;
    Singleton::user().setDeletedData(true);
    return true;
}

}  // namespace game
