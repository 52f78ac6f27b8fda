#include "features/settings/deletion/AccountDeletionPopups.h"

#include "features/settings/deletion/AccountDeletionController.h"
#include "runtime/Runtime.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/controls/TextInput.h"
#include "runtime/layout/LayoutElement.h"
#include "services/ServicesManager.h"
#include "services/bus/SocialNotifications.h"
#include "services/device/PlatformUtil.h"

namespace game {
namespace {

using Information = AccountDeletionInformationPopup;
constexpr int LOWEST_CODE = 1000, CODES = 9000;

const rt::LayoutClasses::Entry TEXT_INPUT{"TextInput",
                                          [](rt::LayoutElement&) { return rt::make<rt::TextInput>(); }};

}  // namespace

void AccountDeletionPopup::postInit() {
    UIBuilderPopup::postInit();
    on(bus(), NotificationType::NETWORK_STATUS_CHANGED, [this] {
        if (!Singleton::networkAvailable()) turnTo(rt::make<AccountDeletionErrorPopup>());
    });
}

void AccountDeletionPopup::turnTo(const rt::Ref<BaseUIBuilderPopup>& next) {
    if (isClosing()) return;
    next->displayPopUp();
    closePopUp();
}

// ---- confirm, and inform ----

void Information::bind(rt::Binder& b) {
    AccountDeletionPopup::bind(b);
    b.need("cancelBtn", _cancelBtn);
    b.need("continueBtn", _continueBtn);
    b.need("areYouSureText", _areYouSureText);
    b.need("accountDeletionText", _accountDeletionText);
    b.need("scrollContainer", _scrollContainer);
}

void Information::init() {
    AccountDeletionPopup::init();
    _areYouSureText->setVisible(_page == Page::Confirm);
    _scrollContainer->setVisible(_page == Page::Inform);
    if (_page == Page::Confirm) {
        tap(_continueBtn, [this] { turnTo(rt::make<Information>(Page::Inform)); });
        tap(_cancelBtn, [this] { closePopUp(); });
        return;
    }
    if (!PlatformUtil::isiOS()) _accountDeletionText->setText(localized("account_deletion_2_Android"));
    _scrollContainer->setOptions({.horizontal = false});
    tap(_continueBtn, [this] { turnTo(rt::make<AccountDeletionInputPopup>()); });
    tap(_cancelBtn, [this] { turnTo(rt::make<Information>(Page::Confirm)); });
}

// ---- the code ----

void AccountDeletionInputPopup::bind(rt::Binder& b) {
    AccountDeletionPopup::bind(b);
    b.need("cancelBtn", _cancelBtn);
    b.need("continueBtn", _continueBtn);
    b.need("textInput", _textInput);
    b.need("inputNumber", _inputNumber);
    b.need("locked", _locked);
    b.need("unlocked", _unlocked);
}

void AccountDeletionInputPopup::init() {
    AccountDeletionPopup::init();
    _inputNumber->setText(std::to_string(LOWEST_CODE + rt::runtime().random().next() % CODES));
    _textInput->setFocus();
    compareCode();
    on(*_textInput, rt::CHANGE, [this] { compareCode(); });
    tap(_continueBtn,
        [this] { turnTo(rt::make<AccountDeletionDeletePopup>(AccountDeletionDeletePopup::Page::Deleting)); });
    tap(_cancelBtn, [this] { turnTo(rt::make<Information>(Information::Page::Inform)); });
}

void AccountDeletionInputPopup::compareCode() {
    const bool matches = _textInput->text() == _inputNumber->text();
    _continueBtn->setEnabled(matches);
    _unlocked->setVisible(matches);
    _locked->setVisible(!matches);
}

// ---- deleting, and deleted ----

void AccountDeletionDeletePopup::bind(rt::Binder& b) {
    AccountDeletionPopup::bind(b);
    b.need("deletingText", _deletingText);
    b.need("deletedText", _deletedText);
}

void AccountDeletionDeletePopup::init() {
    AccountDeletionPopup::init();
    _deletingText->setVisible(_page == Page::Deleting);
    _deletedText->setVisible(_page == Page::Deleted);
}

// If the network is lost, an error replaces every page except the last. While the last page is open, the
// next start of the game is already bound to delete the player's data. So the page stays open: it keeps the
// player from making progress that would be lost.
void AccountDeletionDeletePopup::postInit() {
    _isPriority = _page == Page::Deleted;
    _page == Page::Deleted ? UIBuilderPopup::postInit() : AccountDeletionPopup::postInit();
}

void AccountDeletionDeletePopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    AccountDeletionPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (_page == Page::Deleted || isClosing()) return;
    once(bus(), NotificationType::SIWA_REVOKED, [this](bool revoked) {
        if (!revoked || !Singleton::service<AccountDeletionController>().openConversation())
            return turnTo(rt::make<AccountDeletionErrorPopup>());
        closePopUp();
    });
    AccountDeletionController::reconnectToSIWA();
}

void AccountDeletionErrorPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("closeBtn", _closeBtn);
}

void AccountDeletionErrorPopup::init() {
    UIBuilderPopup::init();
    tap(_closeBtn, [this] { closePopUp(); });
}

}  // namespace game
