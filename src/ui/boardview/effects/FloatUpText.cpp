#include "ui/boardview/effects/FloatUpText.h"

#include "runtime/clock/Tween.h"
#include "runtime/text/TextField.h"
#include "services/texts/FontsManager.h"

namespace game {
namespace {

constexpr double SECONDS = 1.5;
constexpr rt::Color DEFAULT_COLOR = 0x008000, INK = 0x2a1050;

// Like everything else on the board, the text is lit from above, and its outline is a dark shade of its
// colour.
rt::TextFormat formatOf(const FloatUpTextDef& def) {
    const rt::Color color = def.color != 0 ? def.color : DEFAULT_COLOR;
    const float size = float(def.fontSize > 0 ? def.fontSize : def.text.size() < 4 ? 26 : 20);
    const rt::Color line = color == rt::WHITE ? INK : rt::mix(color, INK, 0.8f);
    return {.font = FontsManager::getFontNameByLanguage(Fonts::rizuz_header),
            .size = size,
            .color = rt::WHITE,
            .bottomColor = rt::mix(color, rt::WHITE, 0.75f),
            .bold = true,
            .outlines = {{rt::mix(color, line, 0.4f), size * 0.08f}, {line, size * 0.16f}}};
}

}  // namespace

void FloatUpText::build() {
    Container::build();
    setTouchable(false);
    _field = &add<rt::TextField>();
    _field->setAutoScale(true);
}

void FloatUpText::start(rt::Container& container, const FloatUpTextDef& def, double delay) {
    _rising.end();
    _field->setSize(def.box.width, def.box.height);
    _field->setFormat(formatOf(def));
    _field->setText(def.text);
    setPivot(rt::Rect::of(def.box).center());
    setPosition(def.position + pivot());
    setVisible(false);
    container.addChild(*this);
    if (delay > 0)
        _rising.after(delay, [this] { rise(); });
    else
        rise();
}

void FloatUpText::rise() {
    if (parent()) parent()->addChild(*this);  // above everything that was added while it waited
    setVisible(true);
    setAlpha(1);
    setScale(0.4f);
    _rising.tween(0.25).scale(1).ease(rt::ease::back(rt::ease::Out, 3));
    _rising.tween(SECONDS / 4).delay(SECONDS * 3 / 4).alpha(0).scale(0.7f).ease(rt::ease::QuadIn);
    _rising.tween(SECONDS).y(y() + yOffset).then([this] { removeFromParent(); });
}

void FloatUpTextPool::build() {
    Object::build();
    while (size() < POOL_SIZE) _texts.push_back(rt::make<FloatUpText>());
}

rt::Ref<FloatUpText> FloatUpTextPool::getFloatUpText() {
    const auto idle = std::ranges::find_if(_texts, [](const auto& text) { return !text->parent(); });
    return idle != _texts.end() ? *idle : _texts.emplace_back(rt::make<FloatUpText>());
}

}  // namespace game
