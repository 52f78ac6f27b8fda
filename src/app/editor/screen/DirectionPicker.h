#pragma once

#include "runtime/controls/Button.h"
#include "runtime/controls/Group.h"

namespace game {

// A check box for each side or variant of the piece that is being painted.
class DirectionPicker : public rt::Group {
public:
    static constexpr rt::Message<> CHANGE{"directionPickerChange"};
    enum class Select { One, Several };

    DirectionPicker() : Group({rt::Arrangement::Flow, 10}) {}

    void setValues(const std::vector<std::string>&, Select);  // checks the first box
    std::vector<std::string> selectedDirections() const;
    void reset();

private:
    void onBoxChange(const rt::Check&);

    std::vector<rt::Check*> _boxes;
    Select _select = Select::One;
};

}  // namespace game
