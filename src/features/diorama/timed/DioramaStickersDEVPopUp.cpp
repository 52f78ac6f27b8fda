#include "features/diorama/timed/DioramaStickersDEVPopUp.h"

#include "features/diorama/timed/DioramaManager.h"
#include "services/bus/DioramaNotifications.h"

namespace game {

static constexpr float BUTTON_WIDTH = 140;  // three buttons must fit in a row

void DioramaStickersDEVPopUp::build() {
    FormPopup::build();
    setName("DioramaStickersDEVPopUp");
    addStickers();
    addButton("Save", [this] { save(); }).setWidth(BUTTON_WIDTH);
    addButton("Reset", [this] {
        clearForm();
        addStickers();
    }).setWidth(BUTTON_WIDTH);
    addButton("Close", [this] { removePopUp(); }).setWidth(BUTTON_WIDTH);
}

void DioramaStickersDEVPopUp::addStickers() {
    using namespace NotificationType;
    const DioramaDef* diorama = Singleton::dioramaManager().currentDiorama();
    if (!diorama) return;
    const rt::Value unlocked = Singleton::dioramaManager().getUnlockedStickers();
    for (const std::string& id : diorama->stickers) {
        auto& toggle = addField<rt::ToggleSwitch>(id);
        toggle.setSelected(_owned[id] = unlocked.has(id));
        on(toggle, rt::CHANGE, [this, id] {
            const bool owned = _owned[id] = !_owned[id];
            bus().send(owned ? DIORAMA_UNLOCK_STICKER_ANIMATION_START : DIORAMA_STICKER_RESET, id);
        });
    }
}

void DioramaStickersDEVPopUp::save() {
    DioramaManager& dioramas = Singleton::dioramaManager();
    for (const auto& [id, owned] : _owned) {
        if (!owned) {
            dioramas.lockSticker(id);
            continue;
        }
        dioramas.unlockSticker(id);
        dioramas.markStickerAsPlaced(id);
    }
    removePopUp();
}

}  // namespace game
