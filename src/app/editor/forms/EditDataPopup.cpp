#include "app/editor/forms/EditDataPopup.h"

#include "app/editor/model/EditorText.h"
#include "app/editor/model/LevelsTemplate.h"
#include "data/ObjectUtil.h"
#include "runtime/controls/RangeControl.h"
#include "runtime/navigation/PopupLayer.h"

namespace game {
namespace {

using rt::Value;

constexpr float SHORT_INPUT = 300;
constexpr int CHAIN_COLUMN_WIDTH = 120;

}  // namespace

void EditDataPopup::build() {
    EditorPopup::build();
    setName("EditDataPopup");
    _okButton = &addButton("OK", [this] { complete(_record); });
    addCancelButton();
    on(*this, rt::REMOVED_FROM_STAGE, [this] { setVisibility(1); });
}

void EditDataPopup::initData(const Value& record) {
    _fields.end();
    clearForm();
    _record = record;
    _okButton->setEnabled(true);
    if (!record.isObject()) {
        addText(record.toString());
        return;
    }
    const Value fields = rt::ObjectUtil::sortedByKey(record);
    for (const auto& [field, value] : fields.members()) addControl(field, value);
}

void EditDataPopup::addControl(const std::string& field, const Value& value) {
    const std::string type = _record["type"].toString();
    if (field == "objects" && type == "cherry_bomb" && value.isArray())
        return addListField(field, "cherry_bomb_objects");
    if (field == "spawn_table") return addListField(field, "spawn_table");
    if (field == "objects" && type == "surprise_box") return addListField(field, "surprise_spawn_objects");
    if (field == "visibility") return addVisibilitySlider(value.toDouble(1));
    if (field == "data" && type == "random_chain" && !value.isBool()) return addListField(field, "colors");
    if (!value.isBool()) return addTextField(field, value);
    _fields.on(addCheck(field, value.toBool()), rt::CHANGE, [this, field](rt::Event& event) {
        _record.set(field, static_cast<rt::Check*>(event.target)->selected());
    });
}

void EditDataPopup::addListField(const std::string& field, std::string_view templateKey) {
    const bool isChain = field == "data";
    DataGrid& grid = addWideGrid(field, _record[field].isArray() ? _record[field] : Value::array(),
                                 LevelsTemplate::get(templateKey), isChain ? CHAIN_COLUMN_WIDTH : -1);
    _fields.on(grid, rt::CHANGE, [this, field, isChain](rt::Event& event) {
        const Value& rows = static_cast<DataGrid*>(event.target)->data();
        if (isChain) _okButton->setEnabled(!hasCycle(rows));
        if (!isChain || _okButton->enabled()) _record.set(field, rows);
    });
}

void EditDataPopup::addVisibilitySlider(double value) {
    auto& slider = addField<rt::Slider>("visibility", rt::Range{0.1, 1, 0.1});
    slider.setValue(value);
    _fields.on(slider, rt::CHANGE, [this](rt::Event& event) {
        setVisibility(float(static_cast<rt::Slider*>(event.target)->value()));
    });
}

// Lets the designer look at the board behind the forms.
void EditDataPopup::setVisibility(float alpha) {
    setAlpha(alpha);
    if (auto* settings = rt::PopupLayer::current().childByName("EditLevelPopup")) settings->setAlpha(alpha);
}

void EditDataPopup::addTextField(const std::string& field, const Value& value) {
    rt::TextInput& input = addInput(field, EditorText::show(value));
    input.setWidth(std::clamp(input.widthOfText(), SHORT_INPUT, controlWidth()));
    _fields.on(input, rt::FOCUS_OUT, [this, field](rt::Event& event) {
        const std::string& text = static_cast<rt::TextInput*>(event.target)->text();
        if (text != EditorText::show(_record[field])) _record.set(field, EditorText::parse(text));
    });
}

bool EditDataPopup::hasCycle(const Value& rows) {
    for (int row = 0; row < int(rows.size()); ++row) {
        std::vector<int> reached{row};
        for (std::size_t next = 0; next < reached.size(); ++next) {
            for (const Value& link : rows[reached[next]]["chain"].elements()) {
                if (link.toInt() == row) return true;
                if (!std::ranges::count(reached, link.toInt())) reached.push_back(link.toInt());
            }
        }
    }
    return false;
}

}  // namespace game
