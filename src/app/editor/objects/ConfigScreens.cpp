#include "app/editor/objects/ConfigScreens.h"

#include "app/editor/model/EditorText.h"
#include "board/definitions/BoardConfig.h"
#include "data/formats/StableJson.h"
#include "features/level/round/BoardService.h"
#include "runtime/controls/Theme.h"
#include "runtime/controls/VirtualList.h"
#include "runtime/files/UserFiles.h"
#include "runtime/navigation/Header.h"
#include "services/config/BootstrapConfig.h"
#include "ui/developer/BaseLoader.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {
namespace {

using rt::Value;

constexpr float MARGIN = 12, WIDEST = 720, LABEL_WIDTH = 220, FLAG_SCALE = 0.56f, FLAG_WIDTH = 352;

struct PieceField {
    const char *key, *label, *allowed;
    enum { Text, Whole, Real } kind;
};
constexpr PieceField FIELDS[]{
    {"type", "Type:", "a-z_", PieceField::Text},
    {"score", "Score:", "0-9", PieceField::Whole},
    {"aiWeight", "AI Weight:", "0-9", PieceField::Real},
    {"molotovOffset", "Molotov Offset", "0-9", PieceField::Real},
    {"color", "Color:", "a-z", PieceField::Text},
    {"flags", "Flags:", "0-9", PieceField::Whole},
};
constexpr std::string_view FLAGS[]{"SPLASHABLE", "EXPLODE_FROM_MATCH", "EMPTY",
                                   "OBSTACLE",   "BREAKABLE",          "MATCHABLE",
                                   "MOVABLE",    "INTERACTABLE",       "EXPLODABLE"};
constexpr unsigned ALL_FLAGS = (1u << std::size(FLAGS)) - 1;

Value liveConfig() {
    return BootstrapConfig::getConfig(ConfigsNames::GAME_OBJECT_CONFIG);
}

// Throws a LoadError if no board can be built with the document, and then changes nothing.
void loadCustomGameObjectConfig(const Value& document) {
    if (!document["definitions"].isObject() || document["definitions"].empty())
        throw rt::LoadError("this is no GameObjectConfig: it has no definitions");
    const BoardConfig trial(document, BootstrapConfig::getConfig(ConfigsNames::GAME_BOARD_CONFIG));
    Singleton::bootstrapConfig().loadCustomVO<Value>(document, ConfigsNames::GAME_OBJECT_CONFIG);
    BoardService::instance().forgetConfig();
}

Value withAllFields(const std::string& key, const Value& entry) {
    Value definition = Value::object({{"type", ""},
                                      {"id", key},
                                      {"color", ""},
                                      {"flags", 0},
                                      {"boardLayer", Layer::PIECES},
                                      {"score", 0},
                                      {"aiWeight", 0},
                                      {"molotovOffset", 0},
                                      {"goalTypes", Value::array()},
                                      {"textures", Value::object()},
                                      {"effectData", Value::object()},
                                      {"components", Value::object()}});
    for (const auto& [name, value] : entry.members()) definition.set(name, value);
    return definition;
}

}  // namespace

// ---- for all three screens ----

void BaseConfigScreen::build() {
    Screen::build();
    _header = &add<rt::Header>();
    using PlumageUIUtil::buttonWithLabelAndCallback;
    if (_buttons.back)
        _header->leftItems().addChild(
            buttonWithLabelAndCallback(scope(), "Back", [this] { send(rt::COMPLETE); }));
    if (_buttons.save)
        _header->rightItems().addChild(buttonWithLabelAndCallback(scope(), "Save", [this] { save(); }));
    if (_buttons.load)
        _header->rightItems().addChild(buttonWithLabelAndCallback(scope(), "Load", [this] { load(); }));
}

void BaseConfigScreen::setTitle(std::string_view title) {
    _header->setTitle(title);
}

void BaseConfigScreen::initializeAndBuildList(std::string_view title, std::vector<Row> rows) {
    setTitle(title);
    _rows = std::move(rows);
    if (!_list) {
        _list = &add<rt::VirtualList>(
            rt::Theme::current().controlHeight, [] { return rt::make<rt::Button>(); },
            [this](rt::Control& control, int index) {
                const Row& row = _rows[std::size_t(index)];
                static_cast<rt::Button&>(control).setLabel(row.label);
                control.setName(row.label);
                control.setEnabled(row.enabled);
            });
        _list->setName("configList");
        on(*_list, rt::VirtualList::ROW_TAPPED, [this](int index) {
            if (const Row row = _rows[std::size_t(index)]; row.enabled) onListChange(row.label);
        });
    }
    _list->setCount(int(_rows.size()));
}

rt::Rect BaseConfigScreen::bodyArea() const {
    const float width = std::min(box().width - 2 * MARGIN, WIDEST), top = _header->height() + MARGIN;
    return {(box().width - width) / 2, top, width, box().height - top};
}

void BaseConfigScreen::layout(rt::Size box) {
    _header->setWidth(box.width);
    if (_list) stretch(*_list, bodyArea());
}

void BaseConfigScreen::save() {
    FileDialog::show({FileDialog::Kind::Save, "Save Config", rt::documentsFolder()},
                     guarded([this](const FileDialog::Paths& paths) {
                         if (!paths.empty())
                             FileLoader::write(paths.front(), rt::toStableJson(buildDataForSave()));
                     }));
}

void BaseConfigScreen::load() {
    FileDialog::show({}, guarded([this](const FileDialog::Paths& paths) {
                         try {
                             if (!paths.empty()) parseFile(FileLoader::readJson(paths.front()));
                         } catch (const rt::LoadError& error) {
                             FileLoader::refuse(error);
                         }
                     }));
}

// ---- the lists ----

void MainConfigScreen::initialize() {
    initializeAndBuildList("Configs",
                           {{"GameObjectConfig"}, {.label = "Import - ZADadizConfig", .enabled = false}});
}

void GameObjectConfigScreen::initialize() {
    std::vector<Row> rows;
    for (const std::string& key : EditorText::keysOf(liveConfig()["definitions"])) rows.push_back({key});
    std::ranges::sort(rows, {}, &Row::label);
    initializeAndBuildList("Game Objects", std::move(rows));
}

void GameObjectConfigScreen::parseFile(const Value& data) {
    loadCustomGameObjectConfig(data);
    initialize();
}

Value GameObjectConfigScreen::buildDataForSave() const {
    return liveConfig();
}

// ---- one piece ----

void EditGameObjectScreen::initialize() {
    setTitle(std::string("Editing '").append(_key).append("'"));
    _definition = withAllFields(_key, liveConfig()["definitions"][_key]);
    _form = &add<rt::ScrollContainer>(rt::Arrangement{rt::Arrangement::Vertical, MARGIN});
    for (const PieceField& field : FIELDS) {
        auto& row = _form->content().add<rt::Group>(rt::Arrangement{
            .kind = rt::Arrangement::Horizontal, .gap = MARGIN, .vAlign = rt::VAlign::Center});
        row.addChild(makeCaption(field.label, LABEL_WIDTH));
        auto& input = row.add<rt::TextInput>();
        input.setName(field.label);
        input.setAllowedCharacters(field.allowed);
        input.setText(_definition[field.key].toString());
        on(input, rt::CHANGE, [this] { onFieldChange(); });
        _inputs[field.key] = &input;
    }
    addFlagBoxes();
    _fault = &_form->content().addChild(makeCaption(""));
    _fault->setTint(0xff625a);
}

void EditGameObjectScreen::addFlagBoxes() {
    auto& grid = _form->content().add<rt::Group>(
        rt::Arrangement{.kind = rt::Arrangement::Grid, .gap = MARGIN, .columns = 3});
    for (const std::string_view flag : FLAGS) {
        const unsigned bit = 1u << _flagBoxes.size();
        rt::Check& box = grid.addChild(PlumageUIUtil::checkWithLabelAndCallback(
            scope(), flag, [this, bit](bool isSet) { onFlagChange(bit, isSet); }, flags() & bit));
        box.setWidth(FLAG_WIDTH);
        box.setScale(FLAG_SCALE);
        _flagBoxes.push_back(&box);
    }
}

void EditGameObjectScreen::layout(rt::Size box) {
    BaseConfigScreen::layout(box);
    stretch(*_form, bodyArea());
    _fault->setWidth(bodyArea().width);
}

Value EditGameObjectScreen::buildDataForSave() const {
    return liveConfig();
}

void EditGameObjectScreen::onFieldChange() {
    for (const PieceField& field : FIELDS) {
        const Value text = _inputs[field.key]->text();
        _definition.set(field.key, field.kind == PieceField::Text    ? text
                                   : field.kind == PieceField::Whole ? Value(text.toInt64())
                                                                     : Value(text.toDouble()));
    }
    for (std::size_t bit = 0; bit < _flagBoxes.size(); ++bit)
        _flagBoxes[bit]->setSelected(flags() >> bit & 1);
    try {
        loadCustomGameObjectConfig(liveConfig().set({"definitions", _key}, _definition));
        _fault->setText("");
    } catch (const rt::LoadError& error) {
        _fault->setText(error.what());
    }
}

void EditGameObjectScreen::onFlagChange(unsigned bit, bool isSet) {
    if (bool(flags() & bit) == isSet) return;  // not a click: the box follows the typed number
    _inputs["flags"]->setText(std::to_string(isSet ? flags() | bit : flags() & ~bit & ALL_FLAGS));
}

}  // namespace game
