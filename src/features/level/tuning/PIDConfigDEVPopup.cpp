#include "features/level/tuning/PIDConfigDEVPopup.h"

#include "runtime/controls/PickerList.h"
#include "runtime/controls/TextInput.h"

#include <charconv>

namespace game {
namespace {

constexpr std::pair<const char*, const char*> ROWS_OF_A_DIFFICULTY[] = {
    {"Alpha: ", "alpha"}, {"Beta: ", "beta"},
    {"Max: ", "max"},     {"Min: ", "min"},
    {"Kp: ", "kp"},       {"Kd: ", "kd"},
    {"Ki: ", "ki"},       {"PidTargetCompletionFraction: ", "pidTargetCompletionFraction"}};

std::optional<double> numberIn(std::string_view text) {
    double number = 0;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
    const bool reads = error == std::errc() && end == text.end() && std::isfinite(number);
    return reads || text.empty() ? std::optional(number) : std::nullopt;
}

}  // namespace

void PIDConfigDEVPopup::build() {
    FormPopup::build();
    setName(NAME);
    buildPanel();
    on(*_pidConfigLoader, BaseLoader::COMPLETE, [this](const rt::Value& document) { onLoaded(document); });
    addButton("Save", [this] { save(); });
    addButton("Save As", [this] {
        _pidConfigLoader->clearFile();
        save();
    });
    addButton("Load", [this] { _pidConfigLoader->load(); });
    addButton("Close", [this] { removePopUp(); });
}

void PIDConfigDEVPopup::buildPanel() {
    _panel.end();
    clearForm();
    addSwitch("Enabled: ", &PIDConfigVO::enabled);
    addSwitch("TurnOffPidKeepPlaying: ", &PIDConfigVO::turnOffPidKeepPlaying);
    addSwitch("Help Only: ", &PIDConfigVO::helpOnly);
    addSeparator();

    std::vector<std::string> names;
    for (const auto& [name, difficulty] : _pidConfig.difficulties.members()) names.push_back(name);
    std::ranges::sort(names);
    rt::PickerList& picker = addPicker("Difficulty: ", names);
    picker.setSelectedItem(tuning().difficulty);
    _panel.on(picker, rt::PickerList::PICKED, [this, picker = rt::Weak<rt::PickerList>(picker)] {
        applyDifficulty(picker.get()->selectedItem());
        afterMs(0, [this] { buildPanel(); });
    });
    addSeparator();

    const rt::Value shown = tuning().toJSONObject();
    for (const auto& [label, key] : ROWS_OF_A_DIFFICULTY)
        addNumber(label, shown[key].toDouble(), [this, key = key](double value) {
            _pidConfig.difficulties.set({tuning().difficulty, key}, value);
        });
    addSeparator();
    addNumber("MaxWeightPercentage: ", _pidConfig.maxWeightPercentage,
              [this](double value) { _pidConfig.maxWeightPercentage = value; });
    addNumber("MinWeightPercentage: ", _pidConfig.minWeightPercentage,
              [this](double value) { _pidConfig.minWeightPercentage = value; });
}

void PIDConfigDEVPopup::addSwitch(std::string_view label, bool PIDConfigVO::*field) {
    auto& toggle = addField<rt::ToggleSwitch>(label);
    toggle.setSelected(_pidConfig.*field);
    _panel.on(toggle, rt::CHANGE, [this, field] {
        _pidConfig.*field = !(_pidConfig.*field);
        applyDifficulty(tuning().difficulty);
    });
}

void PIDConfigDEVPopup::addNumber(std::string_view label, double shown, std::function<void(double)> write) {
    rt::TextInput& input = addInput(label, rt::numberToText(shown), 160);
    _panel.on(input, rt::FOCUS_OUT, [this, write, input = rt::Weak<rt::TextInput>(input)] {
        const std::optional<double> number = numberIn(input.get()->text());
        if (!number) input.get()->setText("0");
        write(number.value_or(0));
        applyDifficulty(tuning().difficulty);
    });
}

// If a level has no tuning of its own, this changes the shared settings, and so every level that uses them.
void PIDConfigDEVPopup::applyDifficulty(std::string name) {
    PIDLevelDef& level = *_pidConfig.getLevel(_levelId, true);
    level.fromJSONObject(_pidConfig.difficulties[name]);
    level.difficulty = std::move(name);
    if (_isTheGames)
        Singleton::bootstrapConfig().loadCustomVO<PIDConfigVO>(_pidConfig.toJSONObject(),
                                                               ConfigsNames::PID_CONFIG);
}

void PIDConfigDEVPopup::save() {
    _pidConfigLoader->save(_pidConfig.toJSONObject().set("enabled", false));
}

void PIDConfigDEVPopup::onLoaded(const rt::Value& document) {
    const rt::Value& difficulties = document["difficulties"];
    const std::string current = tuning().difficulty;
    try {
        if (difficulties.members().empty())
            throw rt::LoadError(_pidConfigLoader->FILE + " has no difficulties");
        _pidConfig = rt::readRecord<PIDConfigVO>(document);
    } catch (const rt::LoadError& error) {
        _pidConfigLoader->clearFile();  // otherwise "Save" would overwrite the file
        return FileLoader::refuse(error);
    }
    _isTheGames = false;
    const auto& [first, itsSettings] = difficulties.members().front();
    applyDifficulty(difficulties.has(current) ? current : first);
    buildPanel();
}

}  // namespace game
