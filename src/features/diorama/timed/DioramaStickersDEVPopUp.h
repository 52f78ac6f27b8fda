#pragma once
#include "ui/developer/FormPopup.h"

#include <map>

namespace game {

// Lets a developer add or remove single stickers of the current diorama. Only "Save" keeps the changes.
class DioramaStickersDEVPopUp : public FormPopup {
public:
    DioramaStickersDEVPopUp() : FormPopup("Stickers", {550, 750}, 260) {}

private:
    void build() override;
    void addStickers();
    void save();

    std::map<std::string, bool> _owned;
};

}  // namespace game
