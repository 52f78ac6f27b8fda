#include "app/editor/forms/DataGrid.h"

#include "app/editor/forms/EditDataPopup.h"
#include "app/editor/model/EditorText.h"
#include "runtime/Runtime.h"
#include "runtime/controls/Theme.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Touch.h"
#include "ui/lists/DataGridLayout.h"

namespace game {
namespace {

using rt::Value;

constexpr float CELL_GAP = 4, ROOM_BELOW = 10;
constexpr int LONGEST_NUMBER = 5;

std::vector<std::string> columnKeysOf(const Value& rows) {
    std::vector<std::string> keys;
    for (const Value& row : rows.elements()) {
        for (const std::string& key :
             row.isObject() ? EditorText::keysOf(row) : std::vector<std::string>{"data"})
            if (!std::ranges::count(keys, key)) keys.push_back(key);
        if (!row.isObject()) break;
    }
    return EditorText::sortedIgnoringCase(std::move(keys));
}

std::string nameOf(std::string_view what, std::size_t row) {
    return std::string(what).append(" ").append(std::to_string(row));
}

}  // namespace

// ---- for both grids ----

void BaseDataGrid::build() {
    Control::build();
    _grid = &add<DataGridLayout>();
    _grid->defaultColumnWidth = _columnWidth;
    _grid->setColumnGap(CELL_GAP);
    _grid->setRowGap(CELL_GAP);
    rebuild();
}

rt::Size BaseDataGrid::measure() {
    const rt::Size whole = _grid->box();
    const float scale = std::min(1.f, givenWidth().value_or(whole.width) / std::max(whole.width, 1.f));
    _grid->setScale(scale);
    return {whole.width * scale, whole.height * scale + ROOM_BELOW};
}

void BaseDataGrid::setData(Value rows) {
    _rows = std::move(rows);
    rebuild();
}

void BaseDataGrid::setDataTemplate(Value rowsByName) {
    if (rowsByName.isObject()) _dataTemplate = std::move(rowsByName);
}

void BaseDataGrid::setEditable(bool editable) {
    _editable = editable;
    rebuild();
}

void BaseDataGrid::rebuild() {
    _cells.end();
    _grid->removeChildren();
    addCells();
    invalidate();
}

rt::Button& BaseDataGrid::addButton(std::string_view label, std::string_view name, rt::Action action) {
    auto& button = _grid->add<rt::Button>(label);
    button.setName(name);
    _cells.tap(&button, std::move(action));
    return button;
}

void BaseDataGrid::addPlusButton() {
    rt::Button& plus = addButton("+", "+", [this] {
        std::vector<rt::DropDown::Entry> entries;
        for (const std::string& key : templateKeys()) entries.push_back({key});
        _cells.on(rt::DropDown::show(_grid->childAt(0), std::move(entries)), rt::DropDown::CHOSEN,
                  [this](int index) { addRow(templateKeys()[std::size_t(index)]); });
    });
    plus.setSelected(true);
}

void BaseDataGrid::addMinusButton(std::size_t row) {
    addButton("-", nameOf("-", row), [this, row] { removeRow(row); });
}

// ---- the grid of inputs ----

void DataGrid::setReorderable(bool reorderable) {
    _reorderable = reorderable;
    rebuild();
}

std::vector<std::string> DataGrid::templateKeys() const {
    return EditorText::sortedIgnoringCase(EditorText::keysOf(_dataTemplate));
}

void DataGrid::addCells() {
    _keys = columnKeysOf(_rows);
    _grid->setColumnCount(int(_keys.size()) + editable() + 2 * _reorderable);
    if (_rows.isArray()) addHeader();
    for (std::size_t row = 0; _rows.isArray() && row < _rows.size(); ++row) {
        if (editable()) addMinusButton(row);
        for (const std::string& key : _keys) addInput(row, key);
        if (!_reorderable) continue;
        addButton("^", nameOf("^", row), [this, row] { swapRows(row, row - 1); });
        addButton("v", nameOf("v", row), [this, row] { swapRows(row, row + 1); });
    }
    send(rt::CHANGE);
}

// DataGridLayout makes a column narrow only if the column's first item is a button. So the columns of the
// buttons "^" and "v" begin with an invisible button.
void DataGrid::addHeader() {
    if (editable()) addPlusButton();
    for (const std::string& key : _keys)
        _grid->add<rt::Label>(key).setHeight(rt::Theme::current().controlHeight);
    for (int blanks = _reorderable ? 2 : 0; blanks > 0; --blanks) {
        auto& blank = _grid->add<rt::Button>();
        blank.setAlpha(0);
        blank.setTouchable(false);
    }
}

const Value& DataGrid::valueAt(std::size_t row, const std::string& key) const {
    return _rows[row].isObject() ? _rows[row][key] : _rows[row];
}

void DataGrid::addInput(std::size_t row, const std::string& key) {
    const Value& value = valueAt(row, key);
    auto& input = _grid->add<rt::TextInput>();
    input.setName(nameOf(key, row));
    input.setText(EditorText::show(value));
    input.setEnabled(editable());
    if (value.isNumber()) input.setMaxChars(LONGEST_NUMBER);
    if (key == "chain" && !value.isNothing()) input.setAllowedCharacters("0-9[],");
    _cells.on(input, rt::ENTER,
              [](rt::Event& event) { static_cast<rt::TextInput*>(event.target)->clearFocus(); });
    _cells.on(input, rt::FOCUS_OUT, [this, row, key](rt::Event& event) {
        store(row, key, static_cast<rt::TextInput*>(event.target)->text());
    });
}

// Called when an input loses the focus, perhaps because the designer is pressing one of the grid's buttons.
// A rebuild would remove that button, so the grid is rebuilt only after the press has ended.
void DataGrid::store(std::size_t row, const std::string& key, const std::string& text) {
    if (text == EditorText::show(valueAt(row, key))) return;
    const Value value = EditorText::parse(text);
    Value record = _rows[row];
    _rows.setElement(row, record.isObject() ? record.set(key, value) : value.isAbsent() ? Value("") : value);
    send(rt::CHANGE);
    if (columnKeysOf(_rows) == _keys) return;
    _cells.on(rt::runtime().stage(), rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase == rt::TouchPhase::Ended || touch.phase == rt::TouchPhase::Hover)
            _cells.after(0, [this] { rebuild(); });
    });
}

void DataGrid::addRow(const std::string& templateKey) {
    if (_holdsOneRow) _rows = Value::array();
    _rows.add(_dataTemplate[templateKey]);
    rebuild();
}

void DataGrid::removeRow(std::size_t index) {
    _rows.removeElement(index);
    rebuild();
}

void DataGrid::swapRows(std::size_t first, std::size_t second) {
    if (second >= _rows.size()) return;
    const Value moved = _rows[first];
    _rows.setElement(first, Value(_rows[second])).setElement(second, moved);
    rebuild();
}

// ---- the list of buttons ----

std::string EditPopupDataGrid::getButtonLabel(const Value& row) const {
    if (_label) return _label(row);
    return row["type"].toBool() ? row["type"].toString() : "edit";
}

std::vector<std::string> EditPopupDataGrid::templateKeys() const {
    std::vector<std::string> keys = EditorText::keysOf(_dataTemplate);
    std::ranges::sort(keys);
    return keys;
}

void EditPopupDataGrid::addCells() {
    _grid->setColumnCount(1 + editable());
    if (!_rows.isArray()) return;
    if (editable()) addPlusButton();
    _grid->add<rt::Label>();
    for (std::size_t row = 0; row < _rows.size(); ++row) {
        if (editable()) addMinusButton(row);
        addButton(getButtonLabel(_rows[row]), nameOf("row", row), [this, row] { edit(row); });
    }
}

Value EditPopupDataGrid::dataPush(const std::string& templateKey) const {
    return _push ? _push(templateKey) : _dataTemplate[templateKey];
}

void EditPopupDataGrid::addRow(const std::string& templateKey) {
    insert(dataPush(templateKey));
    send(CHANGE, _rows);
    rebuild();
}

void EditPopupDataGrid::removeRow(std::size_t index) {
    _rows.removeElement(index);
    send(CHANGE, _rows);
    rebuild();
}

void EditPopupDataGrid::edit(std::size_t index) {
    if (!_editor) _editor = rt::make<EditDataPopup>();
    _editor->initData(_rows[index]);
    _editing.end();
    _editing.once(*_editor, RECORD_EDITED, [this, index](const Value& record) {
        _rows.setElement(index, record);
        _grid->childByName<rt::Button>(nameOf("row", index))->setLabel(getButtonLabel(record));
        send(CHANGE, _rows);
    });
    _editor->addPopUp();
}

void EditorPopupDataGridUnshift::insert(Value row) {
    Value rows = Value::array({std::move(row)});
    for (const Value& old : _rows.elements()) rows.add(old);
    _rows = std::move(rows);
}

}  // namespace game
