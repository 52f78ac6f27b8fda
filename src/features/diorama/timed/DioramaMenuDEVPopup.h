#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// What a developer may do to the timed dioramas; the button for it is on the bar of the sticker packs.
class DioramaMenuDEVPopup : public FormPopup {
public:
    DioramaMenuDEVPopup() : FormPopup("Diorama", {550, 750}, 200) {}

private:
    void build() override;
    void addEntry(std::string_view label, rt::Action);
    void toNextDiorama();
};

}  // namespace game
