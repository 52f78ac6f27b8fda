#pragma once
#include "runtime/controls/Control.h"
#include "runtime/text/TextField.h"
#include "runtime/touch/Keyboard.h"

namespace rt {

inline constexpr Message<> ENTER{"enter"};

// One line to type in. It sends CHANGE for every change of its text and ENTER for the enter key.
class TextInput : public Control {
public:
    const std::string& text() const { return _text; }
    void setText(std::string_view);
    void setPrompt(std::string_view);  // shows while it is empty

    // These hold for what is typed or pasted.
    void setAllowedCharacters(std::string_view ranges) { _allowed = ranges; }  // "0-9a-f_"; empty allows all
    void setMaxChars(int count) { _maxChars = count; }                         // 0: any number

    bool hasFocus() const;
    void setFocus();
    void clearFocus();

    DisplayObject* hitTest(Point local) override { return hitWholeBox(local) ? this : nullptr; }

protected:
    void build() override;
    Size measure() override;
    void arrange(Size) override;

private:
    void type(std::string_view);
    void onKey(const KeyPress&, Event&);
    void erase(std::size_t from, std::size_t to);
    void moveCaret(std::size_t byte);
    bool allows(std::string_view letter) const;

    std::string _text, _prompt, _allowed;
    std::size_t _caretByte = 0;
    int _maxChars = 0;
    DisplayObject* _face = nullptr;
    Container* _window = nullptr;
    TextField* _field = nullptr;
    DisplayObject* _caret = nullptr;
    Scope _focused{*this};
};

}  // namespace rt
