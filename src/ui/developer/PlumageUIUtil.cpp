#include "ui/developer/PlumageUIUtil.h"

namespace game::PlumageUIUtil {
namespace {

template <class T> rt::Ref<T> addedTo(rt::ScrollContainer* container, rt::Ref<T> control) {
    if (container) container->content().addChild(*control);
    return control;
}

template <class T>
rt::Ref<T> switching(rt::Ref<T> control, bool selected, rt::Scope& scope, rt::Function<void(bool)> changed) {
    control->setSelected(selected);
    if (changed)
        scope.on(*control, rt::CHANGE, [changed = std::move(changed)](rt::Event& event) {
            changed(static_cast<rt::Button*>(event.target)->selected());
        });
    return control;
}

}  // namespace

rt::Ref<rt::ScrollContainer> scrollContainerWithLayout(rt::Arrangement::Kind kind, float gap) {
    return rt::make<rt::ScrollContainer>(rt::Arrangement{kind, gap});
}

rt::Ref<rt::ScrollContainer> scrollContainerWithHorizontalLayout(float gap) {
    return scrollContainerWithLayout(rt::Arrangement::Horizontal, gap);
}

rt::Ref<rt::ScrollContainer> scrollContainerWithVerticalLayout(float gap) {
    return scrollContainerWithLayout(rt::Arrangement::Vertical, gap);
}

rt::Ref<rt::Group> layoutGroupWithLayout(rt::Arrangement::Kind kind, float gap, float forcedWidth) {
    auto group = rt::make<rt::Group>(rt::Arrangement{kind, gap});
    if (forcedWidth > 0) group->setWidth(forcedWidth);
    return group;
}

rt::Ref<rt::Label> labelWithText(Text text, rt::ScrollContainer* container) {
    return addedTo(container, rt::make<rt::Label>(text));
}

rt::Ref<rt::TextField> textField(const rt::Rect& box, Text text, rt::Color color, float fontSize,
                                 Text fontName) {
    auto field = rt::make<rt::TextField>(box.width, box.height, text,
                                         rt::TextFormat{std::string(fontName), fontSize, color});
    field->setPosition(box.origin());
    return field;
}

rt::Ref<rt::TextInput> textInput(const rt::Rect& box) {
    auto input = rt::make<rt::TextInput>();
    input->setSize(box.width, box.height);
    input->setPosition(box.origin());
    return input;
}

rt::Ref<rt::Button> buttonWithLabel(Text label) {
    auto button = rt::make<rt::Button>(label);
    button->setName(label);
    return button;
}

rt::Ref<rt::Button> buttonWithLabelAndCallback(rt::Scope& scope, Text label, rt::Action pressed,
                                               rt::ScrollContainer* container, rt::Point place) {
    auto button = addedTo(container, buttonWithLabel(label));
    scope.tap(button.get(), std::move(pressed));
    button->setPosition(place);
    return button;
}

rt::Ref<rt::Check> checkWithLabelAndCallback(rt::Scope& scope, Text label, rt::Function<void(bool)> changed,
                                             bool selected, rt::ScrollContainer* container) {
    auto check = rt::make<rt::Check>(label);
    check->setName(label);
    return addedTo(container, switching(check, selected, scope, std::move(changed)));
}

rt::Ref<rt::ToggleSwitch> createAndAddToggleSwitch(rt::Scope& scope, bool selected,
                                                   rt::Function<void(bool)> changed,
                                                   rt::ScrollContainer* container) {
    return addedTo(container, switching(rt::make<rt::ToggleSwitch>(), selected, scope, std::move(changed)));
}

rt::Ref<rt::NumericStepper> createAndAddNumericStepper(rt::Scope& scope, rt::Range range, double value,
                                                       rt::ScrollContainer& container,
                                                       rt::Function<void(double)> changed) {
    auto stepper = rt::make<rt::NumericStepper>(range);
    stepper->setValue(value);
    if (changed)
        scope.on(*stepper, rt::CHANGE, [changed = std::move(changed)](rt::Event& event) {
            changed(static_cast<rt::NumericStepper*>(event.target)->value());
        });
    return addedTo(&container, stepper);
}

}  // namespace game::PlumageUIUtil
