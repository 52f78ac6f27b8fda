// Deleting the account
//
// Confirm, inform, retype a code: each page shows the next and closes. Then the help desk opens with a
// prepared request, and only the player's reply "1" there deletes anything. The last page stays open until
// the player closes the game; the next start begins as a new player.
#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class ScrollContainer;
class TextInput;
}  // namespace rt

namespace game {

// A page that is replaced by an error if the network is lost.
class AccountDeletionPopup : public UIBuilderPopup {
protected:
    using UIBuilderPopup::UIBuilderPopup;

    void postInit() override;
    void turnTo(const rt::Ref<BaseUIBuilderPopup>& next);
};

class AccountDeletionInformationPopup : public AccountDeletionPopup {
public:
    static constexpr rt::Name NAME = "AccountDeletionInformationPopup";
    enum class Page { Confirm, Inform };

    explicit AccountDeletionInformationPopup(Page page = Page::Confirm)
        : AccountDeletionPopup(NAME, "account_deletion_areyousure", BackKey::Closes), _page(page) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    Page _page;
    ContainerButton* _cancelBtn = nullptr;
    ContainerButton* _continueBtn = nullptr;
    rt::DisplayObject* _areYouSureText = nullptr;
    rt::TextField* _accountDeletionText = nullptr;
    rt::ScrollContainer* _scrollContainer = nullptr;
};

class AccountDeletionInputPopup : public AccountDeletionPopup {
public:
    static constexpr rt::Name NAME = "AccountDeletionInputPopup";

    AccountDeletionInputPopup() : AccountDeletionPopup(NAME, "account_deletion_textinput", BackKey::Closes) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void compareCode();

    ContainerButton* _cancelBtn = nullptr;
    ContainerButton* _continueBtn = nullptr;
    rt::TextInput* _textInput = nullptr;
    rt::TextField* _inputNumber = nullptr;
    rt::DisplayObject* _locked = nullptr;
    rt::DisplayObject* _unlocked = nullptr;
};

class AccountDeletionDeletePopup : public AccountDeletionPopup {
public:
    static constexpr rt::Name NAME = "AccountDeletionDeletePopup";
    enum class Page { Deleting, Deleted };

    explicit AccountDeletionDeletePopup(Page page)
        : AccountDeletionPopup(NAME, "account_deletion_delete"), _page(page) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;

    Page _page;
    rt::DisplayObject* _deletingText = nullptr;
    rt::DisplayObject* _deletedText = nullptr;
};

class AccountDeletionErrorPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "AccountDeletionErrorPopup";

    AccountDeletionErrorPopup() : UIBuilderPopup(NAME, "account_deletion_error_popup", BackKey::Closes) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    ContainerButton* _closeBtn = nullptr;
};

}  // namespace game
