#pragma once
#include "app/developer/ShortcutPanel.h"

namespace rt {
class TextField;
}

namespace game {

// Shows every uncaught error over the game until the developer presses Clear.
class UncaughtErrorOverlay : public rt::Object {
public:
    static constexpr rt::Name NAME = "UncaughtErrorOverlay";

    void init();
    void log(std::string_view line);

private:
    void ending() override;
    void buildOverlay();

    rt::Handle _listening;
    rt::Ref<rt::Container> _overlay;  // on the stage while there are errors to show
    rt::TextField* _text = nullptr;
};

// The debugging aids of a developer's build: errors on screen, the shortcut panel, Ctrl+D to log the display
// tree and Ctrl+P to log what lies under the next touch.
class WrenlightDebug : public rt::Object {
public:
    static constexpr rt::Name NAME = "WrenlightDebug";

    void install();

private:
    void armPinpoint();

    rt::Ref<ShortcutPanel> _panel;
    rt::Scope _pinpoint{*this};
};

}  // namespace game
