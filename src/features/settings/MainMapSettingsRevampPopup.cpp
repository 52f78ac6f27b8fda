#include "features/settings/MainMapSettingsRevampPopup.h"

#include "features/loading/LoadOverlay.h"
#include "features/promotions/CRMManager.h"
#include "features/settings/HelpDesk.h"
#include "features/settings/PrivacyPolicyPopup.h"
#include "features/settings/deletion/AccountDeletionPopups.h"
#include "features/social/FacebookManager.h"
#include "features/social/identity/GoogleServicesManager.h"
#include "features/social/identity/SIWAManager.h"
#include "features/store/SubscriptionManager.h"
#include "features/store/platform/StoreWrapper.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/analytics/Logging.h"
#include "services/bus/SocialNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/PlatformUtil.h"
#include "services/gs/GS.h"
#include "services/gs/net/ServerInformation.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/NetworkUnavailablePopup.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

using namespace NotificationType;

const PopupClasses::Entry ENTRY{MainMapSettingsRevampPopup::NAME,
                                [](const PopupContext&) { return rt::make<MainMapSettingsRevampPopup>(); }};

constexpr rt::Point BUTTON_PITCH{232, 88};
constexpr float LINK_PITCH = 148, FOUR_LINKS_PITCH = 112;

FacebookManager& facebook() {
    return FacebookManager::instance();
}

GoogleServicesManager& gameServices() {
    return Singleton::service<GoogleServicesManager>();
}

void showAll(std::initializer_list<rt::DisplayObject*> parts, bool visible) {
    for (rt::DisplayObject* part : parts)
        if (part) part->setVisible(visible);
}

void openDataRequestPage() {
    const std::string address = BootstrapConfig::getFeaturesConfig()->siwaDeleteAccountURL;
    if (!address.starts_with("http://") && !address.starts_with("https://"))
        return Logging::logToKibana({"URL couldn't be reached: " + address});
    Singleton::openPage(address);
}

}  // namespace

void MainMapSettingsRevampPopup::bind(rt::Binder& b) {
    AudioSettingsPopup::bind(b);
    b.need("setting_support_button", _setting_support_button);
    b.need("termsButton", _termsButton);
    b.need("privacy", _privacy);
    b.maybe("btnPromo", _btnPromo);
    b.need("Facebook_button", _Facebook_button);
    b.need("facebookText", _facebookText);
    b.need("joinFace", _joinFace);
    b.need("leaveFace", _leaveFace);
    b.need("fbConnectContainer", _fbConnectContainer);
    b.need("subscriptionIcon", _subscriptionIcon);
    b.need("clientID", _clientID);
    b.need("facebookID", _facebookID);
    b.need("version", _version);
    b.need("closeButton", _closeButton);

    b.need("androidContainer", _android.container);
    b.need("gpOn", _android.gpOn);
    b.need("gpOff", _android.gpOff);
    b.need("gp_achievements", _android.gp_achievements);
    b.need("deleteAccountAndroid", _android.deleteAccountAndroid);

    b.need("iOSContainer", _apple.container);
    b.need("Siwa_button", _apple.Siwa_button);
    b.need("siwaText", _apple.siwaText);
    b.need("siwaConnectContainer", _apple.siwaConnectContainer);
    b.need("deleteAccount", _apple.deleteAccount);
    b.need("GDPR", _apple.GDPR);
    b.need("btnRestore", _apple.btnRestore);
}

void MainMapSettingsRevampPopup::init() {
    AudioSettingsPopup::init();
    dropTheOtherPhonesGroup();
    _firstRow = {_Facebook_button->x(), _setting_support_button->y()};
    _version->setText(localized("version_number") + " " + Singleton::gameConfig().VERSION);
    showAll({_btnPromo}, BootstrapConfig::getFeaturesConfig()->promo_codes);
    showIds();
    applySocialRules();
    applyGameServicesRules();
    applyRestoreRule();
    applySubscriptionBadge();

    listenToHelpAndLinks();
    if (Singleton::buildConfig().MOBILE_BUILD) listenToAccounts();
}

void MainMapSettingsRevampPopup::ending() {
    closeAppleFailure();
    AudioSettingsPopup::ending();
}

void MainMapSettingsRevampPopup::dropTheOtherPhonesGroup() {
    if (Singleton::gameConfig().VENDOR == VendorFlag::GOOGLE)
        std::exchange(_apple, {}).container->dispose();
    else
        std::exchange(_android, {}).container->dispose();
}

// ---- what is visible ----

void MainMapSettingsRevampPopup::showIds() {
    const std::string socialId = Singleton::gs().socialId();
    _clientID->setText(localized("client_id") + " " + gs::playerAlias());
    _facebookID->setText(
        (Singleton::siwaManager().isAppleConnected() ? "Apple Id: " : localized("facebook_id") + " ") +
        socialId);
    _clientID->setVisible(!gs::playerAlias().empty());
    _facebookID->setVisible(!socialId.empty());
}

void MainMapSettingsRevampPopup::applySocialRules() {
    _facebookText->setText(localized(facebook().connected() ? "facebook_logout" : "connect_button_label"));
    _joinFace->setVisible(!facebook().connected());
    _leaveFace->setVisible(facebook().connected());
    _fbConnectContainer->setVisible(false);
    if (Singleton::siwaManager().appleAuthIsAvailable() && _apple.container)
        applyAppleRules();
    else
        showAll({_apple.Siwa_button, _apple.deleteAccount, _apple.GDPR}, false);
    arrangeButtons();
}

// The player can connect only one account at a time. While none is connected, the buttons show fixed texts of
// the layout instead of `_facebookText` and `siwaText`.
void MainMapSettingsRevampPopup::applyAppleRules() {
    const bool withApple = Singleton::siwaManager().isAppleConnected();
    const bool withNone = !withApple && !facebook().connected();
    _Facebook_button->setVisible(!withApple);
    _apple.Siwa_button->setVisible(withApple || withNone);
    _apple.siwaText->setText(localized("facebook_logout"));
    showAll({_fbConnectContainer, _apple.siwaConnectContainer}, withNone);
    showAll({_facebookText, _apple.siwaText}, !withNone);
}

void MainMapSettingsRevampPopup::applyGameServicesRules() {
    if (!_android.container) return;
    showAll({_android.gpOn, _android.gp_achievements}, gameServices().isSignedIn());
    _android.gpOff->setVisible(!gameServices().isSignedIn());
    arrangeButtons();
}

void MainMapSettingsRevampPopup::applyRestoreRule() {
    if (!_apple.container) return;
    const bool possible = Singleton::gameConfig().VENDOR == VendorFlag::APPLE &&
                          Singleton::networkAvailable() &&
                          !Singleton::subscriptionManager().isSubscriptionActive();
    _apple.btnRestore->setVisible(possible);
    _apple.btnRestore->setEnabled(possible);
    arrangeButtons();
}

void MainMapSettingsRevampPopup::applySubscriptionBadge() {
    _subscriptionIcon->setVisible(Singleton::subscriptionManager().isSubscriptionActive());
}

// At most four of these buttons are visible, depending on the phone and the accounts. They stand in two rows.
void MainMapSettingsRevampPopup::arrangeButtons() {
    const auto hidden = [](const rt::DisplayObject* part) { return !part || !part->visible(); };
    std::vector<rt::DisplayObject*> buttons{
        _setting_support_button,  _btnPromo,          _android.gpOn,    _android.gpOff,
        _android.gp_achievements, _apple.Siwa_button, _apple.btnRestore};
    std::erase_if(buttons, hidden);
    const auto secondRow = buttons.begin() + long(buttons.size() + 1) / 2;
    const float drop = buttons.size() == 1 ? BUTTON_PITCH.y / 2 : 0;
    closeRanks({buttons.begin(), secondRow}, _firstRow + rt::Point{0, drop}, BUTTON_PITCH.x);
    closeRanks({secondRow, buttons.end()}, _firstRow + rt::Point{0, BUTTON_PITCH.y}, BUTTON_PITCH.x);

    closeRanks({_termsButton, _privacy, _apple.GDPR, _apple.deleteAccount, _android.deleteAccountAndroid},
               {_firstRow.x, _privacy->y()}, hidden(_apple.GDPR) ? LINK_PITCH : FOUR_LINKS_PITCH);
}

// ---- taps and notifications ----

void MainMapSettingsRevampPopup::tapOnline(ContainerButton* button, rt::Action action) {
    tap(button, [action = std::move(action)] {
        Singleton::networkAvailable() ? action() : rt::make<NetworkUnavailablePopup>()->displayPopUp();
    });
}

void MainMapSettingsRevampPopup::listenToHelpAndLinks() {
    tap(_closeButton, [this] { closePopUp(); });
    tapOnline(_Facebook_button, [this] { onFacebook(); });
    tapOnline(_btnPromo, [] { Singleton::crmManager().promoCode(); });
    tapOnline(_setting_support_button, [] {
        BootstrapConfig::getFeaturesConfig()->helpshift_enabled ? HelpDesk::open() : PlatformUtil::sendToCS();
    });
    tapOnline(_termsButton, [] { PlatformUtil::sendToTerms(); });
    tapOnline(_privacy, [] { Singleton::openPage(PrivacyPolicyPopup::PPURL()); });
    tapOnline(_apple.btnRestore, [this] {
        if (IStore* store = StoreWrapper::store()) store->restore();
        applyRestoreRule();
    });
    on(bus(), ACTIVATE, [this] { applyRestoreRule(); });
}

void MainMapSettingsRevampPopup::listenToAccounts() {
    on(facebook(), SocialEventType::READY, [this] { showIds(); });
    on(bus(), SUBSCRIPTION_STATE_CHANGED, [this] { applySubscriptionBadge(); });
    for (ContainerButton* button : {_apple.deleteAccount, _android.deleteAccountAndroid})
        tapOnline(button, [] { rt::make<AccountDeletionInformationPopup>()->displayPopUp(); });
    if (_apple.container) return listenToApple();

    tapOnline(_android.gpOn, [] { gameServices().signOut(); });
    tapOnline(_android.gpOff, [this] { signInForAwards(); });
    tapOnline(_android.gp_achievements, [] { gameServices().showAcheivements(); });
    for (const auto& change : {GoogleServicesManager::SIGNED_IN, GoogleServicesManager::SIGNED_OUT})
        on(gameServices(), change, [this] { applyGameServicesRules(); });
}

// Signs the player in, then opens the phone's list of achievements. `after` delays the list until the game
// has sent the achievements that were earned before the sign-in.
void MainMapSettingsRevampPopup::signInForAwards() {
    _awaitingAccount.cancel();
    _awaitingAccount = once(gameServices(), GoogleServicesManager::SIGNED_IN,
                            [this] { after(0, [] { gameServices().showAcheivements(); }); });
    gameServices().signIn();
}

void MainMapSettingsRevampPopup::listenToApple() {
    tapOnline(_apple.GDPR, openDataRequestPage);
    for (const auto& change : {SIWA_LOGIN_SUCCESS, SIWA_LOGOUT})
        on(bus(), change, [this] {
            closeAppleFailure();
            showIds();
            applySocialRules();
        });
    on(bus(), SIWA_LOGIN_FAIL, [this] {
        closeAppleFailure();
        const auto message =
            rt::make<GenericPopup>(localized("connecting_to_fb_title"), localized("currencystore_fail_title"),
                                   localized("ok_button_label"));
        message->displayPopUp();
        _appleFailure = message;
    });
}

void MainMapSettingsRevampPopup::closeAppleFailure() {
    std::exchange(_appleFailure, nullptr).with([](BaseUIBuilderPopup& message) { message.closePopUp(); });
}

void MainMapSettingsRevampPopup::onFacebook() {
    bus().send(HIDE_SLIDEOUT);
    LoadOverlay::instance().displayMapName = false;
    const auto follow = guarded([this](FacebookManager::Outcome) {
        showIds();
        applySocialRules();
    });
    if (facebook().connected()) return facebook().logoutWithCallback(follow);
    facebook().loginWithCallback({.source = "social_connect_from_settings_popup"}, follow);
    closePopUp();
}

}  // namespace game
