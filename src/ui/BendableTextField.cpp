#include "ui/BendableTextField.h"

#include "runtime/layout/LayoutElement.h"
#include "runtime/text/TextField.h"

namespace game {

namespace {

constexpr float STRAIGHT_BELOW = 0.001f;

rt::Ref<rt::DisplayObject> fromLayout(rt::LayoutElement& element) {
    auto field = rt::make<BendableTextField>(element.take("text").toString(), element.takeTextFormat());
    field->setPadding(element.take("padding").toFloat());
    field->setBendFactor(element.take("bendFactor").toFloat());
    return field;
}

const rt::LayoutClasses::Entry ENTRY{"BendableTextField", fromLayout};

}  // namespace

BendableTextField::BendableTextField(std::string_view text, rt::TextFormat format)
    : _format(std::move(format)) {
    setText(text);
}

void BendableTextField::setText(std::string_view text) {
    if (_text == text) return;
    _text = text;
    rebuild();
}

void BendableTextField::setFormat(rt::TextFormat format) {
    _format = std::move(format);
    rebuild();
}

void BendableTextField::setPadding(float betweenLetters) {
    _padding = betweenLetters;
    layOut();
}

void BendableTextField::setBendFactor(float factor) {
    _bendFactor = factor;
    layOut();
}

void BendableTextField::rebuild() {
    removeChildren();
    for (std::size_t at = 0, next = 0; at < _text.size(); at = next) {
        do ++next;
        while (next < _text.size() && (_text[next] & 0xc0) == 0x80);
        add<rt::TextField>(0, 0, _text.substr(at, next - at), _format)
            .setAutoSize(rt::TextField::AutoSize::Both);
    }
    layOut();
}

void BendableTextField::layOut() {
    float widest = 0;
    for (const auto& letter : children()) widest = std::max(widest, letter->localBounds().width);

    float x = 0, lineWidth = 0;
    for (const auto& letter : children()) {
        const float width = letter->localBounds().width;
        letter->setPivot({width / 2, 0});
        letter->setX(x + width / 2);
        lineWidth = x + width;
        x = lineWidth + _padding + (letter.as<rt::TextField>()->text() == " " ? widest / 2 : 0);
    }

    const float angle = _bendFactor * MAX_BEND_ANGLE;
    for (const auto& letter : children()) {
        letter->setRotation(lineWidth > 0 ? angle * (2 * letter->x() / lineWidth - 1) : 0);
        letter->setY(heightAt(letter->x(), lineWidth));
    }
    setPivot({lineWidth / 2, heightAt(lineWidth / 2, lineWidth)});
}

// The line's letters lie on a circle through both ends of the line.
float BendableTextField::heightAt(float x, float lineWidth) const {
    const float angle = std::abs(_bendFactor * MAX_BEND_ANGLE);
    if (angle < STRAIGHT_BELOW) return 0;
    const double half = lineWidth / 2, fromMiddle = half - x, radius = half / std::sin(angle);
    const double rise =
        std::sqrt(std::max(0.0, radius * radius - fromMiddle * fromMiddle)) - half / std::tan(angle);
    return float(_bendFactor >= 0 ? -rise : rise);
}

}  // namespace game
