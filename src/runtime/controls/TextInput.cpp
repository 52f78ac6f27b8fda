#include "runtime/controls/TextInput.h"

#include "runtime/Runtime.h"
#include "runtime/controls/Theme.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Input.h"

namespace rt {

namespace {

constexpr double BLINK_SECONDS = 0.5;
constexpr float CARET_WIDTH = 2;
constexpr float PROMPT_ALPHA = 0.45f;

bool continuesLetter(char byte) {
    return (byte & 0xc0) == 0x80;
}

std::size_t letterAfter(std::string_view text, std::size_t byte) {
    if (byte < text.size()) ++byte;
    while (byte < text.size() && continuesLetter(text[byte])) ++byte;
    return byte;
}

std::size_t letterBefore(std::string_view text, std::size_t byte) {
    if (byte > 0) --byte;
    while (byte > 0 && continuesLetter(text[byte])) --byte;
    return byte;
}

std::vector<std::string_view> lettersOf(std::string_view text) {
    std::vector<std::string_view> letters;
    for (std::size_t at = 0; at < text.size(); at += letters.back().size()) {
        letters.push_back(text.substr(at, letterAfter(text, at) - at));
    }
    return letters;
}

}  // namespace

void TextInput::build() {
    Control::build();
    const Theme& theme = Theme::current();
    _face = &addChild(theme.makeSkin(Skin::Field));
    _window = &add<Container>();
    _field = &_window->add<TextField>(0, 0, "", theme.input);
    _field->setWordWrap(false);
    _field->setAutoSize(TextField::AutoSize::Horizontal);
    _caret = &_window->add<Quad>(CARET_WIDTH, theme.input.size, theme.input.color);
    _caret->setVisible(false);

    on(*this, TAPPED, [this](const Touch& touch) {
        setFocus();
        moveCaret(_field->byteAt(touch.in(*_field)));
    });
    on(*this, TEXT_INPUT, [this](const std::string& typed) { type(typed); });
    on(*this, KEY_DOWN, [this](const KeyPress& press, Event& event) { onKey(press, event); });
    on(*this, REMOVED_FROM_STAGE, [this] { clearFocus(); });
}

void TextInput::setText(std::string_view text) {
    if (_text == text) return;
    _text = text;
    moveCaret(_text.size());
    send(CHANGE);
}

void TextInput::setPrompt(std::string_view prompt) {
    _prompt = prompt;
    invalidate();
}

bool TextInput::hasFocus() const {
    return runtime().input().focus() == this;
}

void TextInput::setFocus() {
    if (!enabled() || hasFocus()) return;
    runtime().input().setFocus(this);
    _focused.end();
    _caret->setVisible(true);
    _focused.every(BLINK_SECONDS, [this] { _caret->setVisible(hasFocus() && !_caret->visible()); });
    _focused.on(runtime().stage(), TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::Began && !touch.isOn(*this)) clearFocus();
    });
}

void TextInput::clearFocus() {
    if (hasFocus()) runtime().input().setFocus(nullptr);
    _focused.end();
    _caret->setVisible(false);
}

void TextInput::type(std::string_view typed) {
    std::size_t room = _maxChars > 0 ? std::max(0, _maxChars - int(lettersOf(_text).size())) : typed.size();
    std::string taken;
    for (const std::string_view letter : lettersOf(typed)) {
        if (room == 0 || !allows(letter)) continue;
        taken += letter;
        --room;
    }
    if (taken.empty()) return;
    _text.insert(_caretByte, taken);
    moveCaret(_caretByte + taken.size());
    send(CHANGE);
}

// Letters compare by their bytes, which UTF-8 keeps in the order of the letters.
bool TextInput::allows(std::string_view letter) const {
    if (letter < " ") return false;
    const std::vector<std::string_view> allowed = lettersOf(_allowed);
    for (std::size_t i = 0; i < allowed.size(); ++i) {
        const std::string_view first = allowed[i];
        if (i + 2 < allowed.size() && allowed[i + 1] == "-") i += 2;
        if (first <= letter && letter <= allowed[i]) return true;
    }
    return allowed.empty();
}

void TextInput::onKey(const KeyPress& press, Event& event) {
    if (press.key >= Key::F1) return;  // function keys are nobody's text
    event.stop();
    if (press.control && press.key == Key('v')) return type(runtime().clipboard());
    if (press.control && press.key == Key('c')) return runtime().setClipboard(_text);
    switch (press.key) {
    case Key::Left: return moveCaret(letterBefore(_text, _caretByte));
    case Key::Right: return moveCaret(letterAfter(_text, _caretByte));
    case Key::Home: return moveCaret(0);
    case Key::End: return moveCaret(_text.size());
    case Key::Backspace: return erase(letterBefore(_text, _caretByte), _caretByte);
    case Key::Delete: return erase(_caretByte, letterAfter(_text, _caretByte));
    case Key::Enter: return send(ENTER);
    case Key::Back: return clearFocus();
    default: return;
    }
}

void TextInput::erase(std::size_t from, std::size_t to) {
    if (from == to) return;
    _text.erase(from, to - from);
    moveCaret(from);
    send(CHANGE);
}

void TextInput::moveCaret(std::size_t byte) {
    _caretByte = std::min(byte, _text.size());
    _caret->setVisible(hasFocus());
    invalidate();
}

Size TextInput::measure() {
    const float height = Theme::current().controlHeight;
    return {5 * height, height};
}

void TextInput::arrange(Size box) {
    const float padding = Theme::current().padding;
    const float room = std::max(box.width - 2 * padding, CARET_WIDTH);
    stretch(*_face, Rect::of(box));
    _window->setX(padding);
    _window->setClipRect(Rect{0, 0, room, box.height});

    _field->setText(_text.empty() ? _prompt : _text);
    _field->setAlpha(_text.empty() ? PROMPT_ALPHA : 1);
    _field->setHeight(box.height);
    const float caretX = _field->positionOf(_caretByte).x;
    _field->setX(std::min(0.f, room - CARET_WIDTH - caretX));
    _caret->setPosition(_field->x() + caretX, (box.height - _caret->height()) / 2);
}

}  // namespace rt
