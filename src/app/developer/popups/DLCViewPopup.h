#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// How many files there are to download for each atlas.
class DLCViewPopup : public FormPopup {
public:
    DLCViewPopup();

private:
    void build() override;
    void showFiles(std::string_view filter, std::string_view ignored);

    rt::TextInput* _search = nullptr;
    rt::ScrollContainer* _files = nullptr;
};

}  // namespace game
