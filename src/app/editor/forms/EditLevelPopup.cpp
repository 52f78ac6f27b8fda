#include "app/editor/forms/EditLevelPopup.h"

#include "app/editor/forms/EditForcedSpawnQueuePopup.h"
#include "app/editor/model/EditorText.h"
#include "app/editor/model/LevelsTemplate.h"
#include "services/config/BootstrapConfig.h"

namespace game {
namespace {

using rt::Value;
using namespace EditorText;

constexpr std::string_view NO_VIGNETTE = "NONE";
constexpr std::string_view SCORE_LABELS[]{"1 Star Score:", "2 Star Score:", "3 Star Score:"};

std::vector<std::string> vignetteKeys() {
    const Value config = BootstrapConfig::getConfig(ConfigsNames::VIGNETTE_CONFIG);
    const Value& records = config.isArray() ? config : config["definitions"];
    std::vector<std::string> keys{std::string(NO_VIGNETTE)};
    for (const Value& record : records.elements())
        if (const std::string key = record["vignettekey"].toString();
            !key.empty() && !std::ranges::count(keys, key))
            keys.push_back(key);
    return keys;
}

template <class T> void read(const BaseDataGrid& grid, T& field) {
    field = rt::readRecord<T>(grid.data());
}

}  // namespace

void EditLevelPopup::build() {
    EditorPopup::build();
    setName("EditLevelPopup");
    addBasics();
    addGoalBuilder();
    _goals = &addWideGrid("Goals:", rt::writeRecord(level().goals), {}, 190);
    addBossSection();
    _limit = &addGrid<DataGrid>("Limit:", rt::writeRecord(level().limit), LevelsTemplate::get("limit"));
    addScoresAndBoosters();
    addSpawning();
    addVignette();
    switchMode();
    on(*_mode, rt::CHANGE, [this] { switchMode(); });

    addButton("OK", [this] {
        writeLevel();
        complete();
    });
    addCancelButton();
}

// If the lists lack the level's mode or difficulty, nothing is selected, and the level keeps its value until
// the designer selects another.
void EditLevelPopup::addBasics() {
    _title = &addInput("Title:", level().title, controlWidth());
    _mode = &addPicker("Mode:", sortedIgnoringCase(textsOf(LevelsTemplate::get("modes"))), 400);
    _mode->setPrompt(level().mode);
    _mode->setSelectedItem(level().mode.empty() ? "order_fulfillment" : level().mode);

    const Value difficulties = LevelsTemplate::get("difficulty");
    std::vector<std::string> names;
    for (const Value& difficulty : difficulties.elements()) names.push_back(difficulty["name"].toString());
    _difficulty = &addPicker("Difficulty:", std::move(names));
    _difficulty->setPrompt(std::to_string(level().difficulty));
    _difficulty->setSelectedIndex(level().difficulty);
}

void EditLevelPopup::addBossSection() {
    _movesToTrigger = &addInput("Moves to attack: ", std::to_string(level().movesToTrigger));
    _attack =
        &addPicker("Breaker to apply: ", sortedIgnoringCase(textsOf(LevelsTemplate::get("boss_attacks"))));
    if (!level().breakerToApply.empty()) _attack->setSelectedItem(level().breakerToApply);
    _numberOfBreakers = &addInput("Number to apply: ", std::to_string(level().numberOfBreakers));
}

void EditLevelPopup::addScoresAndBoosters() {
    for (std::size_t star = 0; star < _scores.size(); ++star)
        _scores[star] = &addInput(SCORE_LABELS[star],
                                  star < level().scores.size() ? std::to_string(level().scores[star]) : "");

    const auto addBoosters = [this](std::string_view label, const std::vector<std::string>& names,
                                    std::string_view templateKey) {
        auto& grid = addGrid<EditPopupDataGrid>(label, Value(), LevelsTemplate::get(templateKey));
        grid.setLabelFunction([](const Value& name) { return name.toString(); });
        grid.setData(rt::writeRecord(names));
        return &grid;
    };
    _pregameBoosters = addBoosters("Pregame Boosters:", level().pregame_boosters, "pregame_boosters");
    _boosters = addBoosters("Ingame Boosters:", level().boosters, "boosters");
    _data = &addGrid<EditPopupDataGrid>("Data:", rt::writeRecord(level().data), LevelsTemplate::get("data"));
}

void EditLevelPopup::addSpawning() {
    const Value colors =
        level().colors.empty() ? Value::array() : Value::array({rt::writeRecord(level().colors)});
    _colors = &addGrid<DataGrid>("Colors:", colors, LevelsTemplate::get("colors"), 120);
    _colors->holdOneRow();
    _spawnTable = &addGrid<DataGrid>("Spawn table:", rt::writeRecord(level().spawn_table),
                                     LevelsTemplate::get("spawn_table"));
    _queue = &addGrid<EditorPopupDataGridUnshift>(
        "Forced spawn queue:", rt::writeRecord(level().forced_spawn_queue),
        LevelsTemplate::get("object_list"));
    EditForcedSpawnQueuePopup::serve(*_queue);
}

void EditLevelPopup::addVignette() {
    _vignette = &addPicker("Vignette:", vignetteKeys());
    _vignette->setSelectedItem(level().vignette);
}

void EditLevelPopup::writeLevel() {
    LevelDef& level = this->level();
    if (_mode->selectedIndex() >= 0) level.mode = _mode->selectedItem();
    if (_difficulty->selectedIndex() >= 0) level.difficulty = _difficulty->selectedIndex();
    level.title = _title->text();
    read(*_goals, level.goals);
    level.movesToTrigger = wholeNumber(_movesToTrigger->text());
    level.vignette = _vignette->selectedItem() == NO_VIGNETTE ? "" : _vignette->selectedItem();
    level.numberOfBreakers = wholeNumber(_numberOfBreakers->text());
    if (_attack->selectedIndex() >= 0) level.breakerToApply = _attack->selectedItem();
    read(*_limit, level.limit);
    level.scores.clear();
    for (const rt::TextInput* score : _scores) level.scores.push_back(wholeNumber(score->text()));
    read(*_boosters, level.boosters);
    read(*_pregameBoosters, level.pregame_boosters);
    read(*_data, level.data);
    level.colors = LevelsTemplate::colorsOfFirstRow(_colors->data());
    read(*_spawnTable, level.spawn_table);
    read(*_queue, level.forced_spawn_queue);
}

}  // namespace game
