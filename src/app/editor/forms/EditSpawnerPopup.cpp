#include "app/editor/forms/EditSpawnerPopup.h"

#include "app/editor/forms/EditForcedSpawnQueuePopup.h"
#include "app/editor/model/EditorText.h"
#include "app/editor/model/LevelsTemplate.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {

using rt::Value;

void EditSpawnerPopup::build() {
    EditorPopup::build();
    setName("EditSpawnerPopup");
    _info = &addText("");
    _picker = &addPicker("Edit:", {}, 500);
    addButtonBeside(*_picker, "Delete", [this] { onDelete(); });
    _title = &addInput("Title:", "", _picker->width());
    _title->setAllowedCharacters("0-9A-z");
    addButtonBeside(*_title, "Save", [this] { onSave(); });
    _colors = &addGrid<DataGrid>("Colors:", Value::array(), colorTemplate(), 100);
    _spawnTable = &addGrid<DataGrid>("Spawn table:", rt::writeRecord(level().spawn_table),
                                     LevelsTemplate::get("spawn_table"), 150);
    _queue = &addGrid<EditPopupDataGrid>("Forced spawn queue:", Value::array(),
                                         LevelsTemplate::get("object_list"));
    EditForcedSpawnQueuePopup::serve(*_queue);
    listSpawners();

    on(*_picker, rt::PickerList::PICKED, [this] {
        show(level().spawners.get(_picker->selectedItem()));
        _title->setText(_picker->selectedItem());
    });
    addButton("Close", [this] { removePopUp(); });
    once(*this, rt::REMOVED_FROM_STAGE, [this] { send(rt::COMPLETE); });
}

void EditSpawnerPopup::addButtonBeside(rt::DisplayObject& control, std::string_view label,
                                       rt::Action action) {
    control.parent()->addChild(PlumageUIUtil::buttonWithLabelAndCallback(scope(), label, std::move(action)));
}

Value EditSpawnerPopup::colorTemplate() const {
    Value rows = LevelsTemplate::get("colors");
    for (const std::string& color : EditorText::keysOf(rows["sixColors"]))
        rows.set({"sixColors", color}, level().colors.get(color));
    return rows;
}

void EditSpawnerPopup::listSpawners() {
    std::vector<std::string> names;
    for (const auto& [name, spawner] : level().spawners) names.push_back(name);
    std::ranges::sort(names);
    _picker->setItems(std::move(names));
    _picker->setSelectedIndex(-1);
}

void EditSpawnerPopup::show(const SpawnerDef& spawner) {
    _colors->setData(spawner.colors.empty() ? Value::array()
                                            : Value::array({rt::writeRecord(spawner.colors)}));
    _spawnTable->setData(rt::writeRecord(spawner.spawn_table));
    _queue->setData(rt::writeRecord(spawner.forced_spawn_queue));
}

void EditSpawnerPopup::onSave() {
    const std::string& title = _title->text();
    if (title.empty()) return _info->setText("Spawner title cannot be empty.");
    if (title.find(' ') != title.npos) return _info->setText("Spawner title cannot contain a space.");
    _info->setText("");
    try {
        store(title);
    } catch (const rt::LoadError& error) {
        _info->setText(std::string("Invalid Data: ").append(error.what()));
    }
    listSpawners();
}

void EditSpawnerPopup::store(const std::string& title) {
    const SpawnerDef spawner{title, LevelsTemplate::colorsOfFirstRow(_colors->data()),
                             rt::readRecord<std::vector<SpawnDef>>(_spawnTable->data()),
                             rt::readRecord<std::vector<SpawnDef>>(_queue->data())};
    level().spawners[title] = spawner;
    const Value settings = rt::writeRecord(spawner);
    for (Value& record : level().object_db) {
        if (record["type"] != "spawner" || record["data"]["name"] != title) continue;
        for (const auto& [key, value] : settings.members()) record.set({"data", key}, value);
    }
}

void EditSpawnerPopup::onDelete() {
    level().spawners.erase(_picker->selectedItem());
    _title->setText("");
    show({});
    listSpawners();
}

}  // namespace game
