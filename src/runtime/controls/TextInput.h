#pragma once

#include "runtime/controls/Control.h"
#include "runtime/text/DecoratedText.h"
#include "runtime/touch/Keyboard.h"

namespace rt {

class Quad;
class Shape;
struct Touch;

inline constexpr Message<> ENTER{"enter"};
inline constexpr Message<> FOCUS_IN{"focusIn"};
inline constexpr Message<> FOCUS_OUT{"focusOut"};  // when a button is tapped, this comes before TRIGGERED

// One line to type in. It sends CHANGE for every change of its text and ENTER for the enter key. Text is
// selected by a drag, a double click, Ctrl+A, or Shift with a key that moves the caret. Tab goes on to the
// next input.
class TextInput : public Control {
public:
    const std::string& text() const { return _text; }
    void setText(std::string_view);
    void setPrompt(std::string_view);  // shows while the input is empty

    // These apply to typed and pasted text.
    void setAllowedCharacters(std::string_view ranges) { _allowed = ranges; }  // "0-9a-f_"; empty allows all
    void setMaxChars(int count) { _maxChars = count; }                         // 0: any number
    void setEditable(bool editable) { _editable = editable; }  // false: text can only be selected and copied

    bool hasFocus() const;
    void setFocus();
    void clearFocus();

    void select(std::size_t fromByte, std::size_t toByte);  // the caret goes to `toByte`
    void selectAll() { select(0, _text.size()); }
    std::string selectedText() const;

    float widthOfText();  // the width at which the whole text would show

    // Shows the text in this format, without the theme's background and padding.
    void setBare(const TextFormat&, const DecoratedText::Decoration&);

    DisplayObject* hitTest(Point local) override { return hitWholeBox(local) ? this : nullptr; }

protected:
    void build() override;
    Size measure() override;
    void arrange(Size) override;
    virtual bool hasManyLines() const { return false; }

private:
    enum class Selection { Drop, Extend };

    void onTouch(const Touch&);
    void onKey(const KeyPress&, Event&);
    void onShortcut(Key);
    std::optional<std::size_t> destinationOf(const KeyPress&);
    void type(std::string_view);
    void erase(std::size_t byteWithoutSelection);
    void replaceSelection(std::string_view);
    void moveCaret(std::size_t byte, Selection = Selection::Drop);
    void selectWordAt(std::size_t byte);
    void focusNeighbour(int step);
    bool allows(std::string_view letter) const;
    void scrollBy(Point);
    void markSelection();
    float lineHeight() const;
    float padding() const;
    std::pair<std::size_t, std::size_t> selection() const { return std::minmax(_anchorByte, _caretByte); }

    std::string _text, _prompt, _allowed;
    std::size_t _caretByte = 0, _anchorByte = 0;
    int _maxChars = 0;
    bool _editable = true, _caretMoved = false;
    std::optional<std::int64_t> _lastPressMs;
    DisplayObject* _face = nullptr;
    Container* _window = nullptr;
    Container* _sheet = nullptr;  // holds the text and the caret; moves to scroll them
    Shape* _marks = nullptr;
    DecoratedText* _field = nullptr;
    Quad* _caret = nullptr;
    Handle _blinking;
    Scope _focused{*this};
};

// An input for many lines, wrapped at its width. The enter key begins a new line, and the wheel scrolls.
class TextArea : public TextInput {
protected:
    bool hasManyLines() const override { return true; }
};

}  // namespace rt
