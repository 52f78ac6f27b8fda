// The plain controls of the developers' screens, each made in one call. Callbacks last as long as the given
// scope. A control is added to the container, if one is given:
//
//     auto row = PlumageUIUtil::scrollContainerWithHorizontalLayout();
//     PlumageUIUtil::buttonWithLabelAndCallback(scope(), "Close", [this] { close(); }, row.get());
#pragma once
#include "runtime/controls/Button.h"
#include "runtime/controls/RangeControl.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/controls/TextInput.h"

namespace game::PlumageUIUtil {

using Text = std::string_view;
constexpr float GAP = 10;

rt::Ref<rt::ScrollContainer> scrollContainerWithLayout(rt::Arrangement::Kind, float gap = GAP);
rt::Ref<rt::ScrollContainer> scrollContainerWithHorizontalLayout(float gap = GAP);
rt::Ref<rt::ScrollContainer> scrollContainerWithVerticalLayout(float gap = GAP);
rt::Ref<rt::Group> layoutGroupWithLayout(rt::Arrangement::Kind, float gap = GAP, float forcedWidth = -1);

rt::Ref<rt::Label> labelWithText(Text, rt::ScrollContainer* = nullptr);
rt::Ref<rt::TextField> textField(const rt::Rect& box, Text, rt::Color = 0, float fontSize = 12,
                                 Text fontName = "Verdana");
rt::Ref<rt::TextInput> textInput(const rt::Rect& box);

rt::Ref<rt::Button> buttonWithLabel(Text);  // it is named after its label
rt::Ref<rt::Button> buttonWithLabelAndCallback(rt::Scope&, Text, rt::Action, rt::ScrollContainer* = nullptr,
                                               rt::Point = {});
rt::Ref<rt::Check> checkWithLabelAndCallback(rt::Scope&, Text, rt::Function<void(bool selected)>,
                                             bool selected = true, rt::ScrollContainer* = nullptr);
rt::Ref<rt::ToggleSwitch> createAndAddToggleSwitch(rt::Scope&, bool selected,
                                                   rt::Function<void(bool selected)>,
                                                   rt::ScrollContainer* = nullptr);
rt::Ref<rt::NumericStepper> createAndAddNumericStepper(rt::Scope&, rt::Range, double value,
                                                       rt::ScrollContainer&,
                                                       rt::Function<void(double value)> changed = nullptr);

}  // namespace game::PlumageUIUtil
