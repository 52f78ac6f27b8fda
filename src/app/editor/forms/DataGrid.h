#pragma once

#include "runtime/controls/Control.h"
#include "ui/developer/BasePopupDev.h"

namespace rt {
class Button;
class TextInput;
}  // namespace rt

namespace game {

class DataGridLayout;

// A list of records or texts as a table. "+" adds a row from a template, and "-" removes one. The table
// shrinks to the width that it is given.
class BaseDataGrid : public rt::Control {
public:
    const rt::Value& data() const { return _rows; }
    void setData(rt::Value rows);
    void setDataTemplate(rt::Value rowsByName);
    bool editable() const { return _editable; }
    void setEditable(bool);

    virtual std::vector<std::string> templateKeys() const = 0;
    virtual void addRow(const std::string& templateKey) = 0;

protected:
    explicit BaseDataGrid(int columnWidth) : _columnWidth(columnWidth) {}

    void build() override;
    rt::Size measure() override;
    void rebuild();
    virtual void addCells() = 0;
    virtual void removeRow(std::size_t index) = 0;
    rt::Button& addButton(std::string_view label, std::string_view name, rt::Action);
    void addPlusButton();
    void addMinusButton(std::size_t row);

    rt::Value _rows = rt::Value::array();
    rt::Value _dataTemplate = rt::Value::object({{"default", rt::Value::object({{"default", 0}})}});
    DataGridLayout* _grid = nullptr;
    rt::Scope _cells{*this};

private:
    int _columnWidth;
    bool _editable = true;
};

// A column for each key and an input for each value; an input is named "<key> <row>". Sends CHANGE whenever
// its rows have changed.
class DataGrid : public BaseDataGrid {
public:
    explicit DataGrid(int columnWidth = -1) : BaseDataGrid(columnWidth > 0 ? columnWidth : 175) {}

    void setReorderable(bool);
    void holdOneRow() { _holdsOneRow = true; }  // a new row replaces the old one
    std::vector<std::string> templateKeys() const override;
    void addRow(const std::string& templateKey) override;

private:
    void addCells() override;
    void removeRow(std::size_t index) override;
    void addHeader();
    void addInput(std::size_t row, const std::string& key);
    const rt::Value& valueAt(std::size_t row, const std::string& key) const;
    void store(std::size_t row, const std::string& key, const std::string& text);
    void swapRows(std::size_t first, std::size_t second);

    std::vector<std::string> _keys;
    bool _reorderable = true, _holdsOneRow = false;
};

// A button for each row, which opens a popup to edit it.
class EditPopupDataGrid : public BaseDataGrid {
public:
    static constexpr rt::Message<rt::Value> CHANGE{
        "change"};  // all rows, after a row was added, removed or edited

    EditPopupDataGrid() : BaseDataGrid(520) {}

    void setLabelFunction(rt::Function<std::string(const rt::Value& row)> label) {
        _label = std::move(label);
    }
    void setDataPushFunction(rt::Function<rt::Value(const std::string& key)> push) {
        _push = std::move(push);
    }
    void setPopup(rt::Ref<BasePopupDev> editor) { _editor = std::move(editor); }
    std::string getButtonLabel(const rt::Value& row) const;

    std::vector<std::string> templateKeys() const override;
    void addRow(const std::string& templateKey) override;

protected:
    virtual void insert(rt::Value row) { _rows.add(std::move(row)); }

private:
    void addCells() override;
    void removeRow(std::size_t index) override;
    rt::Value dataPush(const std::string& templateKey) const;
    void edit(std::size_t index);

    rt::Function<std::string(const rt::Value&)> _label;
    rt::Function<rt::Value(const std::string&)> _push;
    rt::Ref<BasePopupDev> _editor;
    rt::Scope _editing{*this};
};

// Puts new rows first.
class EditorPopupDataGridUnshift : public EditPopupDataGrid {
    void insert(rt::Value row) override;
};

// What the popup of a row sends when "OK" is pressed.
inline constexpr rt::Message<rt::Value> RECORD_EDITED{"complete"};

}  // namespace game
