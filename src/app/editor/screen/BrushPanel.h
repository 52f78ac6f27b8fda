#pragma once

#include "app/editor/screen/DirectionPicker.h"
#include "app/editor/screen/MapEditorController.h"
#include "runtime/controls/PickerList.h"

namespace rt {
struct KeyPress;
}

namespace game {

// The pickers that decide what a touch paints. The controller's brush is rebuilt from all of them whenever
// one changes.
class BrushPanel : public rt::Group {
public:
    static constexpr std::string_view MODIFIERS = "modifiers", ALL_LAYERS = "ALL layers";
    static constexpr rt::Message<> EDIT_SPAWNERS{"editSpawners"};

    explicit BrushPanel(MapEditorController& controller)
        : Group({rt::Arrangement::Flow, 10}), _controller(&controller) {}

    void chooseType(std::string_view type);  // ignored if unknown
    void followLevel();                      // call it for a new level, whose spawners differ
    void onKeyDown(const rt::KeyPress&);

private:
    void build() override;
    rt::Size measure() override;
    rt::PickerList& addPicker(std::string_view name, std::vector<std::string> items);
    rt::DropDown::Entry entryOf(const std::string& type) const;

    void onTypePickerChange();
    std::vector<std::string> layerEntriesOf(const std::string& type) const;
    void onColorPickerChange();
    void updateBrush();
    Brush removalBrush() const;
    std::string colorToPaint() const;
    rt::Value dataToPaint() const;
    void jumpToLetter(char);

    rt::Ref<MapEditorController> _controller;
    rt::Value _objectList;
    rt::PickerList *_type = nullptr, *_color = nullptr, *_random = nullptr, *_layer = nullptr;
    rt::Button* _spawners = nullptr;
    DirectionPicker* _directions = nullptr;
    rt::Label* _editing = nullptr;
    std::size_t _shortcutIndex = 0;
};

}  // namespace game
