#include "runtime/controls/ListRow.h"

#include "runtime/controls/Theme.h"
#include "runtime/display/Shape.h"
#include "runtime/text/TextField.h"
#include "runtime/touch/Touch.h"

namespace rt {
namespace {

constexpr Color HIGHLIGHT = 0x8a72fa;
constexpr float SELECTED_ALPHA = 0.55f, HOVERED_ALPHA = 0.2f;
constexpr float INSET = 4, CORNER = 12;

}  // namespace

void ListRow::build() {
    Control::build();
    _ground = &add<Shape>();
    _icon = &add<Image>();
    _text = &add<TextField>(0, 0, "", Theme::current().input);
    _text->setWordWrap(false);
    _text->setAutoScale(true);
    on(*this, TOUCH, [this](const Touch& touch) {
        const bool hovered = touch.phase == TouchPhase::Hover;
        if (std::exchange(_hovered, hovered) != hovered) invalidate();
    });
}

void ListRow::show(std::string_view text, bool selected, Texture icon) {
    setName(text);
    _text->setText(text);
    _selected = selected;
    _icon->setVisible(bool(icon));
    _icon->setTexture(std::move(icon));
    invalidate();
}

void ListRow::arrange(Size box) {
    _ground->clear();
    if (_selected || _hovered)
        _ground->addRect(Rect::of(box), {HIGHLIGHT, _selected ? SELECTED_ALPHA : HOVERED_ALPHA}, CORNER);
    const float side = box.height - 2 * INSET;
    const Size icon = _icon->box();
    _icon->setScale(side / std::max({icon.width, icon.height, 1.f}));
    _icon->alignPivot();
    _icon->setPosition(INSET + box.height / 2, box.height / 2);
    const float left = 3 * INSET + (_icon->visible() ? box.height : 0);
    stretch(*_text, Rect::between(left, 0, std::max(left, box.width - 3 * INSET), box.height));
}

}  // namespace rt
