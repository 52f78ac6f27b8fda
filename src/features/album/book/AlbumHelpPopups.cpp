#include "features/album/book/AlbumHelpPopups.h"

#include "features/album/AlbumConfig.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/text/TextField.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/BoardNotifications.h"

namespace game {

void AlbumStickerFTUEPopup::init() {
    UIBuilderPopup::init();
    part(*_sprite, "page2").setVisible(false);
    buttonEvent("okButton", [this] { onOkButton(); });
}

void AlbumStickerFTUEPopup::onOkButton() {
    rt::DisplayObject& secondPage = part(*_sprite, "page2");
    if (secondPage.visible()) return onExit();
    secondPage.setVisible(true);
    part(*_sprite, "page1").setVisible(false);
    part<rt::TextField>(*_sprite, "btnText").setText(localized("next_button_label"));
    playLayoutTweens("page2");
}

void AlbumStickerFTUEPopup::onExit() {
    bus().send(NotificationType::TAP);
    bus().send(NotificationType::ALBUM_FTUE_5_FORCED);
    closePopUp();
}

// A running tutorial may wait for the notifications that onExit sends.
void AlbumStickerFTUEPopup::closePopUpFromBackButton() {
    Singleton::tutorialManager().started() ? onExit() : closePopUp();
}

void HighChancesHelpPopup::init() {
    UIBuilderPopup::init();
    const auto weights =
        StickersCollectionExtraConfigVO::get()->stickerPacksRarity.get(AlbumSettings::packId(_packName));
    if (weights.empty()) return closePopUp();
    const auto& chances = part<rt::Container>(*_sprite, "chancesPercentage");
    for (const char* pool : {"common", "uncommon", "rare", "superRare", "holo"})
        if (auto* chance = chances.find<rt::TextField>(pool))
            chance->setText(std::to_string(weights.get(pool)) + "%");
    buttonEvent("closeBtn", [this] { closePopUp(); });
}

void AlbumSnapshotFTUEPopup::init() {
    UIBuilderPopup::init();
    for (const char* button : {"okButton", "closeBtn"}) {
        buttonEvent(button, [this] {
            bus().send(NotificationType::TAP);
            closePopUp();
        });
    }
}

}  // namespace game
