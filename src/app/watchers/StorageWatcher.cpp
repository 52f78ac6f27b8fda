#include "app/watchers/StorageWatcher.h"

#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/gs/GS.h"
#include "services/texts/TextManager.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

namespace game {

static void tell(std::string_view titleKey, std::string_view bodyKey) {
    TextManager& texts = Singleton::textManager();
    FLPopUpManager::pushToQueue(*rt::make<GenericPopup>(texts.getText(titleKey), texts.getText(bodyKey)));
}

void StorageWatcher::start() {
    const auto warnOn = [this](const rt::Message<>& notice, const char* titleKey, const char* bodyKey) {
        _untilWarned.on(Singleton::gs(), notice, [this, titleKey, bodyKey] {
            _untilWarned.end();
            tell(titleKey, bodyKey);
        });
    };
    warnOn(GS::STORAGE_LOW, "phone_storage_low_title", "phone_storage_low_desc");
    warnOn(GS::STORAGE_FAILURE, "save_failed_title", "save_failed_desc");

    // The game finds damage while it reads a file, which is no moment for a popup.
    on(Singleton::gs(), GS::STORAGE_DAMAGED, [this] { afterMs(0, [this] { tellOfDamage(); }); });
    tellOfDamage();
    on(Singleton::assetManager(), AssetManager::DAMAGED,
       [this] { afterMs(0, [this] { tellOfDamagedFile(); }); });
    tellOfDamagedFile();
}

void StorageWatcher::tellOfDamagedFile() {
    const std::vector<std::string>& files = Singleton::assetManager().damagedFiles();
    if (files.empty()) return;
    TextManager& texts = Singleton::textManager();
    FLPopUpManager::pushToQueue(*rt::make<GenericPopup>(texts.getText("file_damaged_title"),
                                                        texts.getText("file_damaged_desc", files.front())));
}

void StorageWatcher::tellOfDamage() {
    const auto damage = Singleton::gs().takeStorageDamage();
    if (damage)
        tell("save_damaged_title", damage == StorageDamage::Lost ? "save_lost_desc" : "save_restored_desc");
}

}  // namespace game
