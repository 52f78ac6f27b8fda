#include "app/editor/screen/PromptPanel.h"

#include "runtime/controls/Theme.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {
namespace {

constexpr float SPACING = 20, BUTTON_WIDTH = 200;

}  // namespace

void PromptPanel::build() {
    Control::build();
    setVisible(false);
    _ground = &addChild(rt::Theme::current().makeSkin(rt::Skin::Header));
    _column = &add<rt::Group>(rt::Arrangement{.kind = rt::Arrangement::Vertical,
                                              .gap = SPACING,
                                              .hAlign = rt::HAlign::Center,
                                              .vAlign = rt::VAlign::Center});
    auto& buttons = _column->add<rt::Group>(rt::Arrangement{rt::Arrangement::Horizontal, SPACING});
    using PlumageUIUtil::buttonWithLabelAndCallback;
    buttons.addChild(buttonWithLabelAndCallback(scope(), _confirmLabel, [this] { send(rt::COMPLETE); }))
        .setSelected(true);
    buttons.addChild(buttonWithLabelAndCallback(scope(), "Cancel", [this] { close(); }));
    for (const auto& button : buttons.children()) button->setWidth(BUTTON_WIDTH);
}

rt::TextInput& PromptPanel::addInput(std::string_view name, std::string_view question) {
    _column->addChildAt(rt::make<rt::Label>(question), _column->numChildren() - 1);
    rt::TextInput& input = _column->addChildAt(rt::make<rt::TextInput>(), _column->numChildren() - 1);
    input.setName(name);
    input.setWidth(2 * BUTTON_WIDTH + SPACING);
    on(input, rt::ENTER, [this] { send(rt::COMPLETE); });
    _inputs.push_back(&input);
    return input;
}

void PromptPanel::open() {
    setVisible(true);
    _inputs.front()->setFocus();
}

void PromptPanel::close() {
    setVisible(false);
    for (rt::TextInput* input : _inputs) {
        input->clearFocus();
        input->setText("");
    }
}

void PromptPanel::arrange(rt::Size box) {
    stretch(*_ground, rt::Rect::of(box));
    stretch(*_column, rt::Rect::of(box));
}

}  // namespace game
