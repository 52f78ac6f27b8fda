#pragma once

#include "runtime/controls/PickerList.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/controls/TextInput.h"
#include "ui/developer/BasePopupDev.h"

namespace game {

// A developer's popup with a form: a panel with a title, a column of rows that scrolls, and buttons below it.
// It shrinks if the stage is too small. A control is named after its label.
//
//     _title = &addInput("Title:", level.title);
//     addButton("OK", [this] { ... });
class FormPopup : public BasePopupDev {
protected:
    static constexpr float GAP = 10;

    FormPopup(std::string_view title, rt::Size size, float labelWidth = 280)
        : BasePopupDev(size), _title(title), _labelWidth(labelWidth) {}

    void build() override;
    void arrange(rt::Size) override;
    void onResize() override;

    rt::Group& form() const { return _page->content(); }
    float formWidth() const;
    rt::Rect formArea() const;  // for a popup that fills the form with its own content
    float controlWidth() const { return formWidth() - _labelWidth - GAP; }
    void clearForm() { form().removeChildren(); }

    rt::Group& addRow(std::string_view label = "");
    template <class T, class... Args> T& addField(std::string_view label, Args&&... args) {
        T& control = addRow(label).add<T>(std::forward<Args>(args)...);
        control.setName(label);
        return control;
    }
    rt::TextInput& addInput(std::string_view label, std::string_view text = "", float width = 240);
    rt::PickerList& addPicker(std::string_view label, std::vector<std::string> items, float listHeight = 600);
    rt::Check& addCheck(std::string_view label, bool selected);
    rt::Label& addText(std::string_view);
    void showRowOf(rt::DisplayObject& control, bool shown);
    void scrollIntoView(const rt::DisplayObject& control);

    rt::Button& addButton(std::string_view label, rt::Action);  // below the form; the first one is green
    void addCancelButton() {
        addButton("Cancel", [this] { removePopUp(); });
    }

private:
    std::string _title;
    float _labelWidth;
    rt::Label* _heading = nullptr;
    rt::ScrollContainer* _page = nullptr;
    rt::Group* _buttons = nullptr;
};

// A label in the theme's style, aligned to the left.
rt::Ref<rt::Label> makeCaption(std::string_view text, std::optional<float> width = {});

}  // namespace game
