#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Lists each atlas, with the number of its files in the download manifests.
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
