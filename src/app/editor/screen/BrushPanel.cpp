#include "app/editor/screen/BrushPanel.h"

#include "app/editor/model/EditorText.h"
#include "app/editor/model/LevelsTemplate.h"
#include "runtime/touch/Keyboard.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/developer/FormPopup.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {
namespace {

using rt::Value;

constexpr float TYPE_LIST_HEIGHT = 1000;

bool isRemovalEntry(std::string_view type) {
    return type == MapEditType::REMOVE || type == MapEditType::REMOVE_ALL;
}

bool isRocket(std::string_view type) {
    return type == "rocket_pop" || type == "rocket_pop_other";
}

std::vector<std::string> removalEntries() {
    std::vector<std::string> entries;
    for (int layer = 0; layer < GameObjectType::NUM_OF_LAYER; ++layer)
        entries.push_back(
            (layer == Layer::PIECES ? std::string("default") : std::to_string(layer)).append(" layer"));
    entries.emplace_back(BrushPanel::MODIFIERS);
    entries.emplace_back(BrushPanel::ALL_LAYERS);
    return entries;
}

}  // namespace

void BrushPanel::build() {
    Group::build();
    _objectList = LevelsTemplate::get("object_list");
    _type = &addPicker("typePicker", LevelsTemplate::pieceTypes());
    _type->setEntryFunction([this](const std::string& type) { return entryOf(type); });
    _type->setListHeight(TYPE_LIST_HEIGHT);
    _type->setSelectedItem("match_object");
    _color = &addPicker("colorPicker", LevelsTemplate::COLORS);
    _random = &addPicker("randomPicker", EditorText::textsOf(LevelsTemplate::get("data")["random"]["data"]));
    _random->setPrompt("random");
    _random->setEntryFunction([](const std::string& variant) {
        return rt::DropDown::Entry{std::string("random").append(variant)};
    });
    _layer = &addPicker("layerPicker", {});
    _spawners = &addChild(
        PlumageUIUtil::buttonWithLabelAndCallback(scope(), "Spawners", [this] { send(EDIT_SPAWNERS); }));
    _directions = &add<DirectionPicker>();
    _editing = &addChild(makeCaption(""));
    _editing->setName("editing");

    on(*_type, rt::CHANGE, [this] { onTypePickerChange(); });
    on(*_color, rt::CHANGE, [this] { onColorPickerChange(); });
    on(*_random, rt::CHANGE, [this] { updateBrush(); });
    on(*_layer, rt::CHANGE, [this] { updateBrush(); });
    on(*_directions, DirectionPicker::CHANGE, [this] { updateBrush(); });
    onColorPickerChange();
    onTypePickerChange();
}

rt::PickerList& BrushPanel::addPicker(std::string_view name, std::vector<std::string> items) {
    auto& picker = add<rt::PickerList>();
    picker.setName(name);
    picker.setItems(std::move(items));
    return picker;
}

rt::Size BrushPanel::measure() {
    const float whole = givenWidth().value_or(0), half = (whole - arrangement().gap) / 2;
    for (rt::Control* control : std::initializer_list<rt::Control*>{_type, _directions, _editing})
        control->setWidth(whole);
    for (rt::Control* control : std::initializer_list<rt::Control*>{_color, _random, _layer, _spawners})
        control->setWidth(half);
    return Group::measure();
}

rt::DropDown::Entry BrushPanel::entryOf(const std::string& type) const {
    rt::DropDown::Entry entry{type};
    if (const std::string second = _objectList[type]["secondaryName"].toString(); !second.empty())
        entry.text.append(" (").append(second).append(")");
    const GameObjectDef* definition = _controller->board().definitionOf(type);
    if (!definition) return entry;
    if (const GameObjectDef* red = definition->inColor[std::size_t(Color::RED)]) definition = red;
    const std::string_view picture = definition->textureName(0);
    if (Singleton::assetManager().hasTexture(picture))
        entry.icon = Singleton::assetManager().getTexture(picture);
    return entry;
}

void BrushPanel::chooseType(std::string_view type) {
    if (_type->indexOf(type) >= 0) _type->setSelectedItem(type);
}

void BrushPanel::followLevel() {
    if (_type->selectedItem() == "spawner") onTypePickerChange();
}

// ---- what the pickers offer ----

void BrushPanel::onTypePickerChange() {
    const std::string type = _type->selectedItem();
    const Value& entry = _objectList[type];
    _color->setEnabled(entry["color"].toBool());
    if (!_color->enabled()) _color->setSelectedIndex(0);

    _layer->setPrompt(entry["data"].has("states") ? "State: " : "layer");
    _layer->setItems(layerEntriesOf(type));
    _layer->setEnabled(!_layer->items().empty());
    if (isRemovalEntry(type)) _layer->setSelectedIndex(Layer::PIECES);

    const Value& directions = entry["data"]["direction"];
    using enum DirectionPicker::Select;
    _directions->setVisible(!directions.empty());
    _directions->setValues(EditorText::textsOf(directions), directions[0] == "top" ? Several : One);
    updateBrush();
    invalidate();
}

std::vector<std::string> BrushPanel::layerEntriesOf(const std::string& type) const {
    if (isRemovalEntry(type)) return removalEntries();
    if (type == "spawner") {
        std::vector<std::string> names = EditorText::keysOf(LevelsTemplate::get("default_spawners"));
        if (const LevelDef* level = _controller->board().level())
            for (const auto& [name, spawner] : level->spawners) names.push_back(name);
        return names;
    }
    const Value& data = _objectList[type]["data"];
    for (const char* key : {"index", "turnsToSpawn", "states"})
        if (data.has(key)) return EditorText::textsOf(data[key]);
    return EditorText::textsOf(data);
}

void BrushPanel::onColorPickerChange() {
    _random->setEnabled(_color->selectedItem() == "random");
    _random->setSelectedIndex(_random->enabled() ? 0 : -1);
    updateBrush();
}

// ---- what the choices mean ----

void BrushPanel::updateBrush() {
    const std::string type = _type->selectedItem();
    _controller->brush = isRemovalEntry(type) ? removalBrush() : Brush{type, colorToPaint(), dataToPaint()};

    const GameObjectDef* definition = _controller->board().definitionOf(type);
    const int layer = definition && definition->boardLayer > 0 ? definition->boardLayer : Layer::PIECES;
    _editing->setText(
        std::string("Editing:").append(std::to_string(_layer->enabled() ? _layer->selectedIndex() : layer)));
}

Brush BrushPanel::removalBrush() const {
    using namespace MapEditType;
    const bool everywhere = _type->selectedItem() == REMOVE_ALL;
    if (_layer->selectedItem() == ALL_LAYERS) return {std::string(REMOVE_ALL_LAYERS_AT_OBJECT)};
    if (_layer->selectedItem() == MODIFIERS)
        return {std::string(everywhere ? REMOVE_ALL_MODIFIERS : REMOVE_MODIFIER)};
    return {.type = std::string(everywhere ? REMOVE_ALL_OBJECTS_ON_LAYER : REMOVE_OBJECT),
            .layer = _layer->selectedIndex()};
}

std::string BrushPanel::colorToPaint() const {
    std::string color = _color->selectedItem();
    const std::vector<std::string> directions = _directions->selectedDirections();
    if (isRocket(_type->selectedItem()) && color == "any" && !directions.empty()) return directions.front();
    return _layer->enabled() ? color : color.append(_random->selectedItem());
}

Value BrushPanel::dataToPaint() const {
    const std::string type = _type->selectedItem(), value = _layer->selectedItem();
    const int position = _layer->selectedIndex();
    const Value directions = rt::writeRecord(_directions->selectedDirections());
    if (type == "vine" || type == "vine_path")
        return Value::object({{"direction", directions}, {"index", position}});
    if (isRocket(type) || type == "object_spinner")
        return Value::object({{"direction", directions}, {"index", value}});
    if (type == "snail_shell_spawner")
        return Value::object({{"maxSnailAmount", directions}, {"turnsToSpawn", position}});
    if (type == "snail_head") return Value::object({{"id", 0}, {"textureName", directions[0].toString()}});
    if (type == "spawner") {
        const LevelDef* level = _controller->board().level();
        const SpawnerDef* own = level ? level->spawners.find(value) : nullptr;
        const Value usual = LevelsTemplate::get("default_spawners")[value];
        return usual.isAbsent() && own ? rt::writeRecord(*own) : usual;
    }
    if (_directions->visible()) return directions;
    return position < 0 ? Value() : Value(value);
}

// ---- keys ----

void BrushPanel::onKeyDown(const rt::KeyPress& press) {
    const int entries = int(_layer->items().size());
    if (entries > 0 && (press.key == rt::Key::Up || press.key == rt::Key::Down))
        _layer->setSelectedIndex((_layer->selectedIndex() + entries + (press.key == rt::Key::Up ? -1 : 1)) %
                                 entries);
    const bool isRedo = press.control && press.key == rt::Key('z');
    if (press.shift && !isRedo && press.key >= rt::Key('a') && press.key <= rt::Key('z'))
        jumpToLetter(char(press.key));
}

void BrushPanel::jumpToLetter(char letter) {
    std::vector<std::string> types = _type->items();
    std::erase_if(types, [letter](const std::string& type) { return !type.starts_with(letter); });
    if (_shortcutIndex >= types.size()) _shortcutIndex = 0;
    if (types.empty()) return _type->setSelectedIndex(0);
    _type->setSelectedItem(types[_shortcutIndex++]);
}

}  // namespace game
