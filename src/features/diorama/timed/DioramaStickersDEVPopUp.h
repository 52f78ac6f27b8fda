#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Owns or drops single stickers of the current diorama. A switch only previews; "Save" makes it so.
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
