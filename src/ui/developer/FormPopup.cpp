#include "ui/developer/FormPopup.h"

#include "runtime/Runtime.h"
#include "runtime/controls/Theme.h"
#include "runtime/display/Stage.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {
namespace {

constexpr float BORDER = 44, HEADING_HEIGHT = 64, BUTTON_WIDTH = 200, PICKER_WIDTH = 440;
constexpr float SCROLL_BAR_ROOM = 16;
constexpr double SCROLL_SECONDS = 0.2;

}  // namespace

rt::Ref<rt::Label> makeCaption(std::string_view text, std::optional<float> width) {
    const auto label = rt::make<rt::Label>(text);
    rt::TextFormat format = rt::Theme::current().label;
    format.hAlign = rt::HAlign::Left;
    label->setFormat(std::move(format));
    if (width) label->setWidth(*width);
    return label;
}

void FormPopup::build() {
    BasePopupDev::build();
    setBackgroundSkin(rt::Theme::current().makeSkin(rt::Skin::Header));
    _heading = &add<rt::Label>(_title);
    _heading->setFormat(rt::Theme::current().title);
    _page = &add<rt::ScrollContainer>(rt::Arrangement{rt::Arrangement::Vertical, GAP});
    _page->setName("form");
    _buttons = &add<rt::Group>(
        rt::Arrangement{.kind = rt::Arrangement::Horizontal, .gap = 2 * GAP, .hAlign = rt::HAlign::Center});
    onResize();
}

void FormPopup::onResize() {
    const rt::Size stage = rt::runtime().stage().size();
    setScale(std::min({1.f, stage.width / box().width, stage.height / box().height}));
    BasePopupDev::onResize();
}

rt::Rect FormPopup::formArea() const {
    const rt::Rect inside = rt::Rect::of(box()).inflated(-BORDER);
    const float top = inside.y + (_title.empty() ? 0 : HEADING_HEIGHT);
    return rt::Rect::between(inside.x, top, inside.right(),
                             inside.bottom() - rt::Theme::current().controlHeight - GAP);
}

float FormPopup::formWidth() const {
    return formArea().width - SCROLL_BAR_ROOM;
}

void FormPopup::arrange(rt::Size box) {
    BasePopupDev::arrange(box);
    const rt::Rect area = formArea();
    stretch(*_heading, {area.x, BORDER - GAP, area.width, HEADING_HEIGHT});
    stretch(*_page, area);
    stretch(*_buttons, {area.x, area.bottom() + GAP, area.width, rt::Theme::current().controlHeight});
}

// Beside a control of several lines, the label stands next to the first line.
rt::Group& FormPopup::addRow(std::string_view label) {
    auto& row = form().add<rt::Group>(rt::Arrangement{rt::Arrangement::Horizontal, GAP});
    if (_labelWidth > 0)
        row.addChild(makeCaption(label, _labelWidth)).setHeight(rt::Theme::current().controlHeight);
    return row;
}

rt::TextInput& FormPopup::addInput(std::string_view label, std::string_view text, float width) {
    auto& input = addField<rt::TextInput>(label);
    input.setWidth(std::min(width, controlWidth()));
    input.setText(text);
    return input;
}

rt::PickerList& FormPopup::addPicker(std::string_view label, std::vector<std::string> items,
                                     float listHeight) {
    auto& picker = addField<rt::PickerList>(label);
    picker.setWidth(std::min(PICKER_WIDTH, controlWidth()));
    picker.setItems(std::move(items));
    picker.setListHeight(listHeight);
    return picker;
}

rt::Check& FormPopup::addCheck(std::string_view label, bool selected) {
    auto& check = addField<rt::Check>(label);
    check.setSelected(selected);
    return check;
}

rt::Label& FormPopup::addText(std::string_view text) {
    return form().addChild(makeCaption(text, formWidth()));
}

void FormPopup::showRowOf(rt::DisplayObject& control, bool shown) {
    control.parent()->setVisible(shown);
    form().invalidate();
}

void FormPopup::scrollIntoView(const rt::DisplayObject& control) {
    validate();
    const float hidden = control.boundsIn(*_page).bottom() - _page->box().height;
    if (hidden > 0) _page->scrollTo(_page->scrollPosition() + rt::Point{0, hidden}, SCROLL_SECONDS);
}

rt::Button& FormPopup::addButton(std::string_view label, rt::Action action) {
    rt::Button& button =
        _buttons->addChild(PlumageUIUtil::buttonWithLabelAndCallback(scope(), label, std::move(action)));
    button.setSelected(_buttons->numChildren() == 1);
    button.setWidth(std::max(button.width(), BUTTON_WIDTH));
    return button;
}

}  // namespace game
