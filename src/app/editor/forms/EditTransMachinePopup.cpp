#include "app/editor/forms/EditTransMachinePopup.h"

#include "app/editor/model/LevelsTemplate.h"
#include "board/pieces/classes/TransMachineObject.h"
#include "services/Singleton.h"
#include "services/bus/BoardNotifications.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {
namespace {

using rt::Value;

// Levels store indices into this list, so it must never be reordered.
const std::vector<std::string> POOL_TYPES{"bee",         "bomb_breaker",   "butterfly",   "column_breaker",
                                          "ice_cube",    "match_object",   "muffin",      "path_gems",
                                          "rainbow",     "rainbow_double", "row_breaker", "seed_fruit",
                                          "snail_shell", "x_breaker"};

struct Setting {
    std::string_view key, label, otherwise;
};
constexpr Setting SETTINGS[]{
    {"startTransMachineAt", "Start Trans Machine at: ", "0"},
    {"startMoleculeAt", "Start Molecules at: ", "1"},
    {"moleculesToSpawn", "Molecules to spawn: ", "1"},
    {"fireMolecule", "Fire a molecule every # moves: ", "4"},
};
constexpr int MOLECULE_EXPLODE_AT = 4;

Value pickOf(const rt::PickerList& picker) {
    return Value::object(
        {{"selectedItem", picker.selectedItem()}, {"selectedIndex", picker.selectedIndex()}});
}

}  // namespace

class EditTransMachinePopup::PoolRow : public rt::Group {
public:
    explicit PoolRow(Value stored) : Group({rt::Arrangement::Horizontal, GAP}), _stored(std::move(stored)) {}

    Value toValue() const {
        return Value::object({{"gameObject", pickOf(*_type)},
                              {"gameObjectColor", pickOf(*_color)},
                              {"muffinLayer", Value::object({{"selectedIndex", _layer->selectedIndex()}})},
                              {"itemScore", Value::object({{"text", _weight->text()}})}});
    }

private:
    void build() override {
        Group::build();
        const std::vector<std::string>& colors = LevelsTemplate::COLORS;
        _type = &addPicker("gameObject", POOL_TYPES, "match_object", 300);
        _type->setListHeight(1000);
        _color = &addPicker("gameObjectColor", {colors.begin(), colors.end() - 1}, "any", 190);
        _layer = &addPicker("muffinLayer", {"0", "1", "2"}, "0", 110);
        _weight = &addChild(PlumageUIUtil::textInput({0, 0, 200, _type->height()}));
        _weight->setName("itemScore");
        _weight->setText(_stored["itemScore"]["text"].toString("100"));
        addChild(PlumageUIUtil::buttonWithLabelAndCallback(scope(), "X", [this] { removeFromParent(); }));
        on(*_type, rt::CHANGE, [this] { followType(); });
        followType();
    }

    // A file written by hand may name the item without its index in the list.
    rt::PickerList& addPicker(std::string_view key, std::vector<std::string> items,
                              std::string_view otherwise, float width) {
        auto& picker = add<rt::PickerList>();
        picker.setName(key);
        picker.setWidth(width);
        picker.setItems(std::move(items));
        const int named = picker.indexOf(_stored[key]["selectedItem"].toString(otherwise));
        picker.setSelectedIndex(_stored[key]["selectedIndex"].toInt(named));
        if (picker.selectedIndex() < 0) picker.setSelectedItem(otherwise);
        return picker;
    }

    void followType() {
        const rt::Name type = rt::Name::of(_type->selectedItem());
        _color->setEnabled(std::ranges::count(TransMachineObject::TRANS_MACHINE_OBJECTS_WITH_COLOR, type) >
                           0);
        if (!_color->enabled()) _color->setSelectedIndex(0);
        _layer->setEnabled(type == GameObjectType::MUFFIN);
    }

    Value _stored;
    rt::PickerList *_type = nullptr, *_color = nullptr, *_layer = nullptr;
    rt::TextInput* _weight = nullptr;
};

void EditTransMachinePopup::build() {
    EditorPopup::build();
    setName("EditTransMachinePopup");
    for (const Setting& setting : SETTINGS)
        _inputs[setting.key] =
            &addInput(setting.label, _machine[setting.key].toString(setting.otherwise), 150);
    form().addChild(
        PlumageUIUtil::buttonWithLabelAndCallback(scope(), "Add Object", [this] { addPoolRow({}); }));
    _pool = &form().add<rt::Group>(rt::Arrangement{rt::Arrangement::Vertical, GAP});
    for (const Value& stored : _machine["gameObjectData"].elements()) addPoolRow(stored);
    addButton("Apply to all", [this] { applyToAll(); });
}

void EditTransMachinePopup::addPoolRow(const Value& stored) {
    _pool->addChildAt(rt::make<PoolRow>(stored), 0);
}

void EditTransMachinePopup::applyToAll() {
    Value pool = Value::array();
    for (int index = _pool->numChildren() - 1; index >= 0; --index)
        pool.add(static_cast<PoolRow&>(_pool->childAt(index)).toValue());
    Value settings = Value::object({{"gameObjectData", pool}, {"moleculeExplodeAt", MOLECULE_EXPLODE_AT}});
    for (const auto& [key, input] : _inputs) settings.set(key, input->text());
    bus().send(NotificationType::EDITOR_UPDATE_ALL_TRANS_MACHINES, settings);
    complete();
}

}  // namespace game
