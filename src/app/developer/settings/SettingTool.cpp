/*
 * Lays out the controls of one tool in lines and gives them names. The methods that create
 * controls all go through line(), which returns the current line or starts the first one, so a
 * tool only calls newLine() where it wants a break. Labels leave their text in _lastLabel, and the
 * inputs, pickers and switches that follow take it as their name, so a label has to be created
 * before the control it describes.
 */
#include "app/developer/settings/SettingTool.h"

#include "runtime/controls/PickerList.h"
#include "ui/developer/AutoCompleteInput.h"

namespace game {

using namespace PlumageUIUtil;

void SettingTool::setWidth(float width) {
    Group::setWidth(width);
    // The margin counts on both sides: a tool 388 wide has lines of 388 - 2 * 16 = 356.
    for (const auto& line : children()) line->setWidth(width - 2 * MARGIN);
}

rt::Group& SettingTool::newLine() {
    _line = &add<rt::Group>(
        rt::Arrangement{.kind = rt::Arrangement::Flow, .gap = GAP, .vAlign = rt::VAlign::Center});
    // setWidth() reaches only the lines that exist when it is called, so a line that is added
    // later takes its width here.
    if (givenWidth()) _line->setWidth(*givenWidth() - 2 * MARGIN);
    return *_line;
}

rt::Group& SettingTool::line() {
    return _line ? *_line : newLine();
}

void SettingTool::nameIt(rt::DisplayObject& control) const {
    // With no label before it, or an empty one, a control keeps the name it has.
    if (!_lastLabel.empty()) control.setName(_lastLabel);
}

rt::Label& SettingTool::createAndAddLabel(Text text) {
    _lastLabel = text;
    return line().addChild(labelWithText(text));
}

rt::Button& SettingTool::createAndAddButton(Text label, rt::Action pressed) {
    return line().addChild(buttonWithLabelAndCallback(scope(), label, std::move(pressed)));
}

rt::Check& SettingTool::createAndAddCheck(Text label, bool selected, rt::Function<void(bool)> changed) {
    return line().addChild(checkWithLabelAndCallback(scope(), label, std::move(changed), selected));
}

rt::ToggleSwitch& SettingTool::createAndAddToggleSwitch(bool selected, rt::Function<void(bool)> changed) {
    // The qualified name is needed: inside the class, the plain name finds this method and not the
    // function of PlumageUIUtil.
    auto& toggle =
        line().addChild(PlumageUIUtil::createAndAddToggleSwitch(scope(), selected, std::move(changed)));
    nameIt(toggle);
    return toggle;
}

rt::PickerList& SettingTool::createAndAddPicker(std::vector<std::string> items, float width) {
    auto& picker = line().add<rt::PickerList>();
    picker.setWidth(width);
    picker.setItems(std::move(items));
    nameIt(picker);
    return picker;
}

// The template is defined here and not in the header, so it can only be used by the methods of
// this file.
template <class Input> Input& SettingTool::addInput(float width, Text text, rt::Action focusLost) {
    auto& input = line().add<Input>();
    input.setWidth(width);
    input.setText(text);
    nameIt(input);
    if (focusLost) on(input, rt::FOCUS_OUT, std::move(focusLost));
    return input;
}

rt::TextInput& SettingTool::createAndAddTextInput(float width, Text text, rt::Action focusLost) {
    return addInput<rt::TextInput>(width, text, std::move(focusLost));
}

AutoCompleteInput& SettingTool::createAndAddAutoCompleteTextInput(float width,
                                                                  std::vector<std::string> choices,
                                                                  rt::Action focusLost) {
    auto& input = addInput<AutoCompleteInput>(width, "", std::move(focusLost));
    input.setSource(std::move(choices));
    return input;
}

int numberIn(const rt::TextInput& input) {
    return rt::Value(input.text()).toInt();
}

}  // namespace game
