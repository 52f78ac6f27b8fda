#pragma once

#include "app/editor/forms/EditorPopup.h"
#include "app/editor/model/LevelGenerator.h"

namespace game {

// Edits the generator's settings; "Ok" writes them into the given record.
class EditLevelGeneratorPopup : public EditorPopup {
public:
    explicit EditLevelGeneratorPopup(std::shared_ptr<LevelGeneratorDef> settings)
        : EditorPopup("Level Generator", {1200, 1000}), _settings(std::move(settings)) {}

private:
    void build() override;
    void showStartingValues();
    void makeCustom();
    void store();

    std::shared_ptr<LevelGeneratorDef> _settings;
    rt::PickerList* _style = nullptr;
    rt::TextInput* _startingValues = nullptr;
    DataGrid* _obstacles = nullptr;
    rt::Check *_xSymmetry = nullptr, *_ySymmetry = nullptr, *_zSymmetry = nullptr, *_resetGrowList = nullptr;
};

}  // namespace game
