#pragma once

#include "app/editor/forms/EditorPopup.h"
#include "app/editor/model/EditorBoard.h"

namespace game {

// The level's named spawners. "Save" and "Delete" change the level at once. The popup sends COMPLETE when it
// closes, also by the back key.
class EditSpawnerPopup : public EditorPopup {
public:
    explicit EditSpawnerPopup(EditorBoard& board)
        : EditorPopup("CREATE AND EDIT SPAWNERS", {1200, 1000}, 260), _board(&board) {}

    LevelDef& level() const { return *_board->level(); }

private:
    void build() override;
    void addButtonBeside(rt::DisplayObject& control, std::string_view label, rt::Action);
    rt::Value colorTemplate() const;
    void listSpawners();
    void show(const SpawnerDef&);
    void onSave();
    void store(const std::string& title);
    void onDelete();

    rt::Ref<EditorBoard> _board;
    rt::Label* _info = nullptr;
    rt::PickerList* _picker = nullptr;
    rt::TextInput* _title = nullptr;
    DataGrid *_colors = nullptr, *_spawnTable = nullptr;
    EditPopupDataGrid* _queue = nullptr;
};

}  // namespace game
