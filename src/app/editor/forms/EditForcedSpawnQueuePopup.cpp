#include "app/editor/forms/EditForcedSpawnQueuePopup.h"

#include "app/editor/model/EditorText.h"
#include "app/editor/model/LevelsTemplate.h"

namespace game {

using rt::Value;

void EditForcedSpawnQueuePopup::serve(EditPopupDataGrid& queue) {
    queue.setLabelFunction([](const Value& entry) {
        std::string label = entry["type"].toString();
        return entry["color"].toBool() ? label.append(":").append(entry["color"].toString()) : label;
    });
    queue.setDataPushFunction([](const std::string& type) { return Value::object({{"type", type}}); });
    queue.setPopup(rt::make<EditForcedSpawnQueuePopup>());
    queue.setData(Value(queue.data()));
}

void EditForcedSpawnQueuePopup::build() {
    EditorPopup::build();
    setName("EditForcedSpawnQueuePopup");
    _type = &addPicker("Type:", LevelsTemplate::pieceTypes(), 500);
    _color = &addPicker("Color:", LevelsTemplate::COLORS);
    _layer = &addPicker("Layer:", {});
    on(*_type, rt::PickerList::PICKED, [this] { onTypePicked(); });
    on(*_color, rt::PickerList::PICKED, [this] { _entry.set("color", _color->selectedItem()); });
    on(*_layer, rt::PickerList::PICKED, [this] { takeValue(); });
    addButton("OK", [this] { complete(_entry); });
    addCancelButton();
}

void EditForcedSpawnQueuePopup::initData(const Value& entry) {
    _entry = entry;
    _type->setSelectedItem(entry["type"].text());
    _color->setSelectedItem(entry["color"].text());
    offerValuesOfType();
    if (entry["data"].isNothing()) return takeValue();
    _layer->setSelectedItem(entry["data"].toString());
}

void EditForcedSpawnQueuePopup::offerValuesOfType() {
    const Value piece = LevelsTemplate::get("object_list")[_type->selectedItem()];
    _color->setEnabled(piece["color"].toBool());
    _layer->setItems(EditorText::textsOf(piece["data"]));
    _layer->setEnabled(!_layer->items().empty());
}

void EditForcedSpawnQueuePopup::onTypePicked() {
    if (_entry["type"] == _type->selectedItem()) return;
    _entry.set("type", _type->selectedItem()).remove("data");
    offerValuesOfType();
    takeValue();
}

void EditForcedSpawnQueuePopup::takeValue() {
    if (_layer->selectedIndex() >= 0) _entry.set("data", _layer->selectedItem());
}

}  // namespace game
