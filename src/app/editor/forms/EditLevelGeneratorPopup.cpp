#include "app/editor/forms/EditLevelGeneratorPopup.h"

#include "data/StringUtil.h"

namespace game {

using LevelGeneratorType::CUSTOM_STYLE;

void EditLevelGeneratorPopup::build() {
    EditorPopup::build();
    setName("EditLevelGeneratorPopup");
    _style = &addPicker("Layout Style: ", LevelGeneratorType::LEVEL_STYLES);
    _style->setSelectedItem(_settings->levelStyle);
    _startingValues = &addInput("Starting Values: ", "", 800);
    _obstacles =
        &addWideGrid("Obstacles: ", _settings->obstacleList, LevelGeneratorType::OBSTACLE_LIST(), 200);
    _xSymmetry = &addCheck("X Symmetry: ", _settings->xSymmetry);
    _ySymmetry = &addCheck("Y Symmetry: ", _settings->ySymmetry);
    _zSymmetry = &addCheck("Z Symmetry: ", _settings->zSymmetry);
    addText("(Z Symmetry is symmetric about the center of the board)");
    addText(" ");
    _resetGrowList = &addCheck("Rest Grow List: ", _settings->resetGrowList);
    addText("(The list of tiles to grow onto will be cleared on each cycle)");

    showStartingValues();
    on(*_style, rt::CHANGE, [this] { showStartingValues(); });
    on(*_startingValues, rt::FOCUS_IN, [this] { makeCustom(); });
    addButton("Ok", [this] {
        store();
        removePopUp();
    });
    addCancelButton();
}

void EditLevelGeneratorPopup::showStartingValues() {
    const std::string style = _style->selectedItem();
    _startingValues->setText(style == CUSTOM_STYLE ? _settings->startingValuesString
                                                   : LevelGeneratorType::getStartingValues(style));
}

// A click into "Starting Values" selects the style "Custom". The input keeps the cells that it shows.
void EditLevelGeneratorPopup::makeCustom() {
    if (_style->selectedItem() == CUSTOM_STYLE) return;
    _settings->startingValuesString = _startingValues->text();
    _style->setSelectedItem(CUSTOM_STYLE);
}

void EditLevelGeneratorPopup::store() {
    _settings->levelStyle = _style->selectedItem();
    _settings->startingValuesString = _startingValues->text();
    _settings->startingValuesArray.clear();
    for (const std::string_view key : rt::StringUtil::split(_startingValues->text(), ','))
        _settings->startingValuesArray.emplace_back(key);
    _settings->obstacleList = _obstacles->data();
    _settings->xSymmetry = _xSymmetry->selected();
    _settings->ySymmetry = _ySymmetry->selected();
    _settings->zSymmetry = _zSymmetry->selected();
    _settings->resetGrowList = _resetGrowList->selected();
}

}  // namespace game
