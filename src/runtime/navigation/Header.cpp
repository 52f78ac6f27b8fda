#include "runtime/navigation/Header.h"

#include "runtime/controls/Theme.h"

namespace rt {

namespace {
constexpr Arrangement ITEMS{.kind = Arrangement::Horizontal, .gap = 8, .vAlign = VAlign::Center};
}

Header::Header(std::string_view title)
    : _face(&addChild(Theme::current().makeSkin(Skin::Header))), _title(&add<Label>(title)),
      _left(&add<Group>(ITEMS)), _right(&add<Group>(ITEMS)) {
    _title->setFormat(Theme::current().title);
}

Size Header::measure() {
    const Theme& theme = Theme::current();
    return {8 * theme.controlHeight, theme.controlHeight + 2 * theme.padding};
}

void Header::arrange(Size box) {
    const float padding = Theme::current().padding;
    stretch(*_face, Rect::of(box));
    _left->setPosition(padding, (box.height - _left->height()) / 2);
    _right->setPosition(box.width - padding - _right->width(), (box.height - _right->height()) / 2);
    const float ends = 2 * padding + std::max(_left->width(), _right->width());
    stretch(*_title, {ends, 0, std::max(0.f, box.width - 2 * ends), box.height});
}

}  // namespace rt
