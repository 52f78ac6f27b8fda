#include "app/editor/screen/DirectionPicker.h"

#include "data/StringUtil.h"

namespace game {

void DirectionPicker::setValues(const std::vector<std::string>& values, Select select) {
    _select = select;
    _boxes.clear();
    removeChildren();
    for (const std::string& value : values) {
        auto& box = add<rt::Check>(rt::StringUtil::replaceAll(value, "snail_body_", ""));
        box.setName(box.label());
        on(box, rt::CHANGE,
           [this](rt::Event& event) { onBoxChange(*static_cast<rt::Check*>(event.target)); });
        _boxes.push_back(&box);
    }
    if (!_boxes.empty()) _boxes.front()->setSelected(true);
}

std::vector<std::string> DirectionPicker::selectedDirections() const {
    std::vector<std::string> labels;
    for (const rt::Check* box : _boxes)
        if (box->selected()) labels.push_back(box->label());
    return labels;
}

void DirectionPicker::reset() {
    for (rt::Check* box : _boxes) box->setSelected(false);
}

void DirectionPicker::onBoxChange(const rt::Check& changed) {
    if (_select == Select::One && changed.selected())
        for (rt::Check* box : _boxes) box->setSelected(box == &changed);
    send(CHANGE);
}

}  // namespace game
