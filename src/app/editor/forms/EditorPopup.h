#pragma once

#include "app/editor/forms/DataGrid.h"
#include "ui/developer/FormPopup.h"

namespace game {

// A form of the editor. It can hold grids, and it closes before it sends COMPLETE.
class EditorPopup : public FormPopup {
protected:
    using FormPopup::FormPopup;

    template <class Grid, class... Args>
    Grid& addGrid(std::string_view label, rt::Value rows, rt::Value rowsToAdd, Args... args) {
        Grid& grid = addField<Grid>(label, args...);
        grid.setWidth(controlWidth());
        grid.setDataTemplate(std::move(rowsToAdd));
        grid.setData(std::move(rows));
        return grid;
    }

    // For a table of many columns: the grid lies below its label, and is as wide as the form.
    DataGrid& addWideGrid(std::string_view label, rt::Value rows, rt::Value rowsToAdd, int columnWidth = -1) {
        addText(label);
        auto& grid = form().add<DataGrid>(columnWidth);
        grid.setName(label);
        grid.setWidth(formWidth());
        grid.setDataTemplate(std::move(rowsToAdd));
        grid.setData(std::move(rows));
        return grid;
    }

    void complete() {
        removePopUp();
        send(rt::COMPLETE);
    }
    void complete(const rt::Value& record) {
        removePopUp();
        send(RECORD_EDITED, record);
    }
};

}  // namespace game
