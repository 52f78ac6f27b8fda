#pragma once

#include "app/editor/forms/EditorPopup.h"

namespace game {

// Edits one entry of a forced spawn queue: {type, color, data}. "OK" sends the changed copy.
class EditForcedSpawnQueuePopup : public EditorPopup {
public:
    EditForcedSpawnQueuePopup() : EditorPopup("", {800, 420}, 140) {}

    static void serve(EditPopupDataGrid& queue);  // sets up a grid to show and edit such entries
    void initData(const rt::Value& entry) override;

private:
    void build() override;
    void offerValuesOfType();
    void onTypePicked();
    void takeValue();

    rt::Value _entry;
    rt::PickerList *_type = nullptr, *_color = nullptr, *_layer = nullptr;
};

}  // namespace game
