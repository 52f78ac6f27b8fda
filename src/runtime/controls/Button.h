#pragma once
#include "runtime/controls/Label.h"
#include "runtime/controls/Press.h"

namespace rt {

// A labelled button in the theme's look. A click bubbles TRIGGERED.
class Button : public Control {
public:
    explicit Button(std::string_view label = "") : _label(&add<Label>(label)) {}

    const std::string& label() const { return _label->text(); }
    void setLabel(std::string_view label) { _label->setText(label); }

    ButtonState state() const { return enabled() ? _press.state : ButtonState::Disabled; }
    bool selected() const { return _selected; }
    void setSelected(bool);  // sends CHANGE

    DisplayObject* hitTest(Point local) override { return hitWholeBox(local) ? this : nullptr; }
    bool showsHandCursor() const override { return enabled(); }

protected:
    void build() override;
    Size measure() override;
    void arrange(Size) override;

    virtual void addFace();
    virtual void clicked() { bubble(TRIGGERED); }

    Label* const _label;

private:
    void onTouch(const Touch&);

    DisplayObject* _face = nullptr;
    DisplayObject* _selectedFace = nullptr;
    Press _press;
    bool _selected = false;
};

// A box with a tick and a label beside it; a click changes `selected`.
class Check : public Button {
public:
    using Button::Button;

protected:
    Size measure() override;
    void arrange(Size) override;
    void addFace() override;
    void clicked() override;

private:
    DisplayObject* _well = nullptr;
    DisplayObject* _tick = nullptr;
};

// A knob that slides to the right when it is switched on.
class ToggleSwitch : public Check {
protected:
    Size measure() override;
    void arrange(Size) override;
    void addFace() override;

private:
    DisplayObject* _track = nullptr;
    DisplayObject* _fill = nullptr;
    DisplayObject* _knob = nullptr;
    bool _placed = false;
};

}  // namespace rt
