#pragma once

#include "app/editor/forms/EditorPopup.h"

namespace game {

// Edits a record, with a control for each field. "OK" sends the changed copy.
class EditDataPopup : public EditorPopup {
public:
    EditDataPopup() : EditorPopup("", {1200, 800}, 240) {}

    void initData(const rt::Value& record) override;
    static bool hasCycle(const rt::Value& chainRows);  // true if the rows' "chain" lists form a circle

private:
    void build() override;
    void addControl(const std::string& field, const rt::Value&);
    void addListField(const std::string& field, std::string_view templateKey);
    void addVisibilitySlider(double value);
    void addTextField(const std::string& field, const rt::Value&);
    void setVisibility(float);

    rt::Value _record;
    rt::Button* _okButton = nullptr;
    rt::Scope _fields{*this};
};

}  // namespace game
