#pragma once

#include "app/editor/forms/EditorPopup.h"

namespace game {

// Edits how often a transformation machine throws molecules, and what these can turn pieces into. The popup
// opens with the settings of one machine; "Apply to all" copies them to every machine on the board.
class EditTransMachinePopup : public EditorPopup {
public:
    explicit EditTransMachinePopup(rt::Value machineData)
        : EditorPopup("== EDIT TRANS MACHINES == ", {1024, 1024}, 440), _machine(std::move(machineData)) {}

private:
    class PoolRow;

    void build() override;
    void addPoolRow(const rt::Value& stored);
    void applyToAll();

    rt::Value _machine;
    rt::OrderedMap<rt::TextInput*> _inputs;  // by their key in the machine's data
    rt::Group* _pool = nullptr;              // the newest row on top
};

}  // namespace game
