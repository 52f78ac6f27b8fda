#pragma once
#include "runtime/core/Message.h"

#include <string>

namespace rt {

// The key of a letter, digit or sign is its character, in lower case: `Key('a')`. Escape is Back.
enum class Key {
    Backspace = 8,
    Tab = 9,
    Enter = 13,
    Back = 27,
    Space = 32,
    Delete = 127,
    Left = 0x110000,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    F1,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
};

struct KeyPress {
    Key key{};
    bool shift = false, control = false, alt = false;
    bool repeated = false;
};

// These messages bubble from the object that has the focus (see Input). If none has it, they are sent on the
// stage. `event.stop()` consumes the key.
inline constexpr Message<KeyPress> KEY_DOWN{"keyDown"};
inline constexpr Message<KeyPress> KEY_UP{"keyUp"};
inline constexpr Message<std::string> TEXT_INPUT{"textInput"};  // UTF-8

}  // namespace rt
