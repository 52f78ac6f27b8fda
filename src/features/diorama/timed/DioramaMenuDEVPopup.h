#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// The developers' menu for the timed dioramas. A button on the bar of the sticker packs opens it.
class DioramaMenuDEVPopup : public FormPopup {
public:
    DioramaMenuDEVPopup() : FormPopup("Diorama", {550, 750}, 200) {}

private:
    void build() override;
    void addEntry(std::string_view label, rt::Action);
    void toNextDiorama();
};

}  // namespace game
