#pragma once
#include "runtime/controls/Group.h"
#include "services/Singleton.h"
#include "ui/developer/PlumageUIUtil.h"

namespace rt {
class PickerList;
}

namespace game {

class AutoCompleteInput;

// One tool of the developers' settings: plain controls in lines. A new control joins the last line, or starts
// another if there is no room beside it. Inputs, pickers and switches are named after the label before them.
//
//     createAndAddLabel("Lives");
//     _lives = &createAndAddPicker({"0", "1", "2"});
//     createAndAddButton("Change Lives", [this] { ... });
class SettingTool : public rt::Group {
public:
    using Text = std::string_view;
    static constexpr float GAP = 10, MARGIN = 16;

    SettingTool() : Group({rt::Arrangement::Vertical, GAP, {MARGIN, 0, MARGIN, 0}}) {}
    void setWidth(float) override;

    rt::Group& newLine();
    rt::Label& createAndAddLabel(Text);
    rt::Button& createAndAddButton(Text label, rt::Action);
    rt::Check& createAndAddCheck(Text label, bool selected, rt::Function<void(bool selected)> = nullptr);
    rt::ToggleSwitch& createAndAddToggleSwitch(bool selected, rt::Function<void(bool selected)>);
    rt::PickerList& createAndAddPicker(std::vector<std::string> items, float width = 330);
    rt::TextInput& createAndAddTextInput(float width, Text text, rt::Action focusLost = nullptr);
    AutoCompleteInput& createAndAddAutoCompleteTextInput(float width, std::vector<std::string> choices,
                                                         rt::Action focusLost);

private:
    rt::Group& line();
    template <class Input> Input& addInput(float width, Text text, rt::Action focusLost);
    void nameIt(rt::DisplayObject&) const;

    rt::Group* _line = nullptr;
    std::string _lastLabel;
};

// The number that a developer has typed, or 0 if the text is no number.
int numberIn(const rt::TextInput&);

}  // namespace game
