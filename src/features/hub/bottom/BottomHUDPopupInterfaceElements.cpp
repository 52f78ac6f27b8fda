#include "features/hub/bottom/BottomHUDPopupInterfaceElements.h"

#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/texts/TextManager.h"
#include "ui/ContainerButton.h"

namespace game {

void BottomHUDPopupInterfaceElements::setUp() {
    holder->setTouchable(false);
    for (ContainerButton* button : {returnButton, debugQuest, debugStore}) button->setVisible(false);
    hideCollectionItems();
    setTitle("quests_title");
    std::exchange(helpButton, nullptr)->removeFromParent();
}

void BottomHUDPopupInterfaceElements::setTitle(std::string_view textKey) {
    popupTitle->setText(Singleton::textManager().getText(textKey));
}

// If the close button has a child "upState", shows the back arrow on it.
void BottomHUDPopupInterfaceElements::setCloseButtonUpState() {
    if (auto* face = closeButton->find<rt::Image>("upState"))
        face->setTexture(Singleton::assetManager().getTexture("btn_collections_back"),
                         rt::Image::Fit::KeepSize);
}

void BottomHUDPopupInterfaceElements::showCloseButton() {
    closeButton->setVisible(true);
    returnButton->setVisible(false);
}

void BottomHUDPopupInterfaceElements::hideCollectionItems() {
    collectionsBackButton->setVisible(false);
    collectionTitle->setVisible(false);
    collectionPieces->setVisible(false);
    popupTitle->setVisible(true);
}

}  // namespace game
