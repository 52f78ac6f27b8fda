#include "features/settings/deletion/AccountDeletionPopups.h"
#include "support/Gallery.h"
#include "ui/popups/FLPopUpManager.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

template <class Popup, auto... arguments> void atHome(Player& game) {
    game.toHub();
    game.open<Popup>(arguments...);
}

using Information = AccountDeletionInformationPopup;
const Exhibit CONFIRM{"deletion_confirm", atHome<Information, Information::Page::Confirm>};
const Exhibit INFORM{"deletion_inform", atHome<Information, Information::Page::Inform>};
const Exhibit CODE{"deletion_code", atHome<AccountDeletionInputPopup>};
const Exhibit FAILED{"deletion_error", atHome<AccountDeletionErrorPopup>};

// The player can leave this popup only by closing the game.
const Exhibit DELETED{"deletion_done",
                      atHome<AccountDeletionDeletePopup, AccountDeletionDeletePopup::Page::Deleted>,
                      {.leave = [](Player&) { FLPopUpManager::getCurrentPopUp()->closePopUp(); }}};

}  // namespace
