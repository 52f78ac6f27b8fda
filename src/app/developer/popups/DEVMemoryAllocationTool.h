#pragma once
#include "services/assets/BaseAssetLoader.h"
#include "ui/developer/FormPopup.h"

namespace game {

// Loads every scene in turn, and copies a list to the clipboard: how much texture memory each scene takes.
class DEVMemoryAllocationTool : public FormPopup {
public:
    DEVMemoryAllocationTool();

private:
    void build() override;
    void start();
    void measureNext();
    void finish();
    void giveBack();

    LoadedScenes _before;
    Scenes _toMeasure;  // measured from back to front
    double _baseCurrentMemory = 0;
    std::string _copyToClipboard;
    rt::Label* _stateStatus = nullptr;
};

}  // namespace game
