#include "runtime/controls/TextInput.h"

#include "runtime/Runtime.h"
#include "runtime/controls/Theme.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Shape.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Input.h"

namespace rt {

namespace {

constexpr double BLINK_SECONDS = 0.5;
constexpr float CARET_WIDTH = 2;
constexpr float PROMPT_ALPHA = 0.45f;
constexpr std::int64_t DOUBLE_CLICK_MS = 350;
constexpr Shape::Fill SELECTION_FILL{0x46b4f7, 0.45f};
constexpr float LINES_A_NOTCH = 3;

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

bool isInWord(char byte) {
    return byte == '_' || (byte & 0x80) || std::isalnum(byte);
}

void gatherInputs(DisplayObject& object, std::vector<TextInput*>& inputs) {
    if (!object.visible()) return;
    if (auto* input = dynamic_cast<TextInput*>(&object)) {
        if (input->enabled()) inputs.push_back(input);
    } else if (const auto* container = dynamic_cast<Container*>(&object)) {
        for (const Ref<DisplayObject>& child : container->children()) gatherInputs(*child, inputs);
    }
}

}  // namespace

void TextInput::build() {
    Control::build();
    const Theme& theme = Theme::current();
    TextFormat format = theme.input;
    if (hasManyLines()) format.vAlign = VAlign::Top;
    _face = &addChild(theme.makeSkin(Skin::Field));
    _window = &add<Container>();
    _sheet = &_window->add<Container>();
    _marks = &_sheet->add<Shape>();
    _field = &_sheet->add<DecoratedText>(0, 0, "", format);
    _field->setWordWrap(hasManyLines());
    _field->setAutoSize(hasManyLines() ? TextField::AutoSize::Vertical : TextField::AutoSize::Horizontal);
    _caret = &_sheet->add<Quad>(CARET_WIDTH, lineHeight(), format.color);
    _caret->setVisible(false);

    on(*this, TOUCH, [this](const Touch& touch) { onTouch(touch); });
    on(*this, TEXT_INPUT, [this](const std::string& typed) { type(typed); });
    on(*this, KEY_DOWN, [this](const KeyPress& press, Event& event) { onKey(press, event); });
    on(*this, REMOVED_FROM_STAGE, [this] { clearFocus(); });
    if (!hasManyLines()) return;
    on(*this, WHEEL, [this](float notches, Event& event) {
        const Point before = _sheet->position();
        scrollBy({0, notches * LINES_A_NOTCH * lineHeight()});
        if (_sheet->position() != before) event.stop();
    });
}

void TextInput::setText(std::string_view text) {
    if (_text == text) return;
    _text = text;
    _sheet->setPosition({});
    moveCaret(hasManyLines() ? 0 : _text.size());
    send(CHANGE);
}

void TextInput::setPrompt(std::string_view prompt) {
    _prompt = prompt;
    invalidate();
}

// ---- the focus ----

bool TextInput::hasFocus() const {
    return runtime().input().focus() == this;
}

void TextInput::setFocus() {
    if (!enabled() || hasFocus()) return;
    if (auto* other = dynamic_cast<TextInput*>(runtime().input().focus())) other->clearFocus();
    runtime().input().setFocus(this);
    _focused.end();
    _caret->setVisible(true);
    _blinking =
        _focused.every(BLINK_SECONDS, [this] { _caret->setVisible(hasFocus() && !_caret->visible()); });
    _focused.on(runtime().stage(), TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::Began && !touch.isOn(*this)) clearFocus();
    });
    send(FOCUS_IN);
}

void TextInput::clearFocus() {
    if (hasFocus()) runtime().input().setFocus(nullptr);
    if (!_blinking.active()) return;
    _focused.end();
    if (!hasManyLines()) _sheet->setPosition({});
    moveCaret(_caretByte);
    send(FOCUS_OUT);
}

// The focus stays within its popup or its screen.
void TextInput::focusNeighbour(int step) {
    DisplayObject* page = this;
    while (page->parent() && page->parent()->parent() && page->parent()->parent()->parent())
        page = page->parent();
    std::vector<TextInput*> inputs;
    gatherInputs(*page, inputs);
    const auto own = std::ranges::find(inputs, this);
    if (own == inputs.end()) return;
    const Ref<TextInput> next(
        inputs[std::size_t(own - inputs.begin() + std::ssize(inputs) + step) % inputs.size()]);
    next->setFocus();
    next->selectAll();
}

// ---- the selection ----

void TextInput::select(std::size_t fromByte, std::size_t toByte) {
    moveCaret(fromByte);
    moveCaret(toByte, Selection::Extend);
}

std::string TextInput::selectedText() const {
    const auto [from, to] = selection();
    return _text.substr(from, to - from);
}

void TextInput::selectWordAt(std::size_t byte) {
    std::size_t from = std::min(byte, _text.size()), to = from;
    while (from > 0 && isInWord(_text[from - 1])) --from;
    while (to < _text.size() && isInWord(_text[to])) ++to;
    select(from, to);
}

void TextInput::moveCaret(std::size_t byte, Selection selection) {
    _caretByte = std::min(byte, _text.size());
    if (selection == Selection::Drop) _anchorByte = _caretByte;
    _caretMoved = true;
    _caret->setVisible(hasFocus());
    invalidate();
}

void TextInput::onTouch(const Touch& touch) {
    if (!enabled()) return;
    if (touch.phase == TouchPhase::Moved && hasFocus())
        return moveCaret(_field->byteAt(touch.in(*_field)), Selection::Extend);
    if (touch.phase != TouchPhase::Began) return;

    setFocus();
    validate();
    const std::size_t byte = _field->byteAt(touch.in(*_field));
    const std::int64_t now = sinceStart();
    const bool isSecondClick = _lastPressMs && now - *_lastPressMs < DOUBLE_CLICK_MS && byte == _caretByte;
    _lastPressMs = now;
    isSecondClick ? selectWordAt(byte) : moveCaret(byte);
}

// ---- typing ----

void TextInput::type(std::string_view typed) {
    const int kept = int(lettersOf(_text).size() - lettersOf(selectedText()).size());
    std::size_t room = _maxChars > 0 ? std::max(0, _maxChars - kept) : typed.size();
    std::string taken;
    for (const std::string_view letter : lettersOf(typed)) {
        if (room == 0 || !allows(letter)) continue;
        taken += letter;
        --room;
    }
    if (!taken.empty()) replaceSelection(taken);
}

void TextInput::erase(std::size_t byteWithoutSelection) {
    if (_editable && _anchorByte == _caretByte) _anchorByte = byteWithoutSelection;
    if (_anchorByte != _caretByte) replaceSelection("");
}

void TextInput::replaceSelection(std::string_view text) {
    if (!_editable) return;
    const auto [from, to] = selection();
    _text.replace(from, to - from, text);
    moveCaret(from + text.size());
    send(CHANGE);
}

// Letters are compared byte by byte. That works for ranges, because UTF-8 keeps the order of the letters.
bool TextInput::allows(std::string_view letter) const {
    if (letter < " ") return letter == "\n" && hasManyLines();
    const std::vector<std::string_view> allowed = lettersOf(_allowed);
    for (std::size_t i = 0; i < allowed.size(); ++i) {
        const std::string_view first = allowed[i];
        if (i + 2 < allowed.size() && allowed[i + 1] == "-") i += 2;
        if (first <= letter && letter <= allowed[i]) return true;
    }
    return allowed.empty();
}

void TextInput::onKey(const KeyPress& press, Event& event) {
    if (press.key >= Key::F1) return;  // function keys type nothing
    event.stop();
    if (const std::optional<std::size_t> byte = destinationOf(press))
        return moveCaret(*byte, press.shift ? Selection::Extend : Selection::Drop);
    if (press.control) return onShortcut(press.key);

    switch (press.key) {
    case Key::Backspace: return erase(letterBefore(_text, _caretByte));
    case Key::Delete: return erase(letterAfter(_text, _caretByte));
    case Key::Enter: return hasManyLines() ? type("\n") : send(ENTER);
    case Key::Tab: return focusNeighbour(press.shift ? -1 : 1);
    case Key::Back: return clearFocus();
    default: return;
    }
}

void TextInput::onShortcut(Key key) {
    const std::string selected = selectedText();
    if (key == Key('a')) selectAll();
    if (key == Key('v')) type(runtime().clipboard());
    if (key == Key('c')) runtime().setClipboard(selected.empty() ? _text : selected);
    if (key != Key('x') || selected.empty()) return;
    runtime().setClipboard(selected);
    replaceSelection("");
}

// Returns where the key moves the caret, or nothing if the key does not move it.
std::optional<std::size_t> TextInput::destinationOf(const KeyPress& press) {
    validate();
    const auto [from, to] = selection();
    const bool leavesSelection = from != to && !press.shift;
    const bool withinLine = hasManyLines() && !press.control;
    const Point caret = _field->positionOf(_caretByte) + Point{0, lineHeight() / 2};
    switch (press.key) {
    case Key::Left: return leavesSelection ? from : letterBefore(_text, _caretByte);
    case Key::Right: return leavesSelection ? to : letterAfter(_text, _caretByte);
    case Key::Home: return withinLine ? _field->byteAt({0, caret.y}) : 0;
    case Key::End: return withinLine ? _field->byteAt({INFINITY, caret.y}) : _text.size();
    case Key::Up: return _field->byteAt(caret - Point{0, lineHeight()});
    case Key::Down: return _field->byteAt(caret + Point{0, lineHeight()});
    default: return std::nullopt;
    }
}

// ---- its looks ----

float TextInput::lineHeight() const {
    return _field->format().size * _field->format().lineHeight;
}

float TextInput::padding() const {
    return _face->visible() ? Theme::current().padding : 0;
}

void TextInput::setBare(const TextFormat& format, const DecoratedText::Decoration& decoration) {
    _face->setVisible(false);
    _field->setFormat(format);
    _field->setDecoration(decoration);
    _caret->setHeight(lineHeight());
    _caret->setColor(format.color);
    invalidate();
}

float TextInput::widthOfText() {
    validate();
    return _field->textBounds().width + 2 * padding() + 2 * CARET_WIDTH;
}

Size TextInput::measure() {
    const float height = Theme::current().controlHeight;
    return {5 * height, hasManyLines() ? 3 * height : height};
}

void TextInput::arrange(Size box) {
    const float padding = this->padding(), above = hasManyLines() ? padding : 0;
    const Size room{std::max(box.width - 2 * padding, CARET_WIDTH), std::max(box.height - 2 * above, 1.f)};
    stretch(*_face, Rect::of(box));
    _window->setPosition(padding, above);
    _window->setClipRect(Rect::of(room));
    _field->setText(_text.empty() ? _prompt : _text);
    _field->setAlpha(_text.empty() ? PROMPT_ALPHA : 1);
    hasManyLines() ? _field->setWidth(room.width - CARET_WIDTH) : _field->setHeight(room.height);
    _caret->setPosition(_field->positionOf(_caretByte));
    markSelection();

    if (!std::exchange(_caretMoved, false) || !hasFocus()) return scrollBy({});
    const Rect caret = _caret->boundsIn(*_window);
    scrollBy({std::max(-caret.x, 0.f) + std::min(room.width - caret.right(), 0.f),
              std::max(-caret.y, 0.f) + std::min(room.height - caret.bottom(), 0.f)});
}

void TextInput::scrollBy(Point way) {
    const Size room = _window->clipRect().value_or(Rect{}).size(), text = _field->box();
    const Point to = _sheet->position() + way;
    const float spare = room.width - text.width - CARET_WIDTH;
    const float aligned = std::max(0.f, spare) * float(_field->format().hAlign) / 2;
    _sheet->setPosition(std::clamp(to.x, aligned + std::min(0.f, spare), aligned),
                        std::clamp(to.y, std::min(0.f, room.height - text.height), 0.f));
}

void TextInput::markSelection() {
    _marks->clear();
    const auto [from, to] = selection();
    if (from == to) return;
    const Point first = _field->positionOf(from), last = _field->positionOf(to);
    const int lines = int(std::lround((last.y - first.y) / lineHeight())) + 1;
    for (int line = 0; line < lines; ++line) {
        const float top = first.y + float(line) * lineHeight();
        const float right = line == lines - 1 ? last.x : _field->box().width;
        _marks->addRect(Rect::between(line == 0 ? first.x : 0, top, right, top + lineHeight()),
                        SELECTION_FILL);
    }
}

}  // namespace rt
