#include "app/developer/Console.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/bus/GameCommandDispatcher.h"

namespace game {

void Console::build() {
    TextInput::build();
    setName("console");
    setPrompt("A command, such as autoplay. F1 closes.");
    setVisible(false);
    spanStage();
    on(rt::runtime().stage(), rt::RESIZE, [this] { spanStage(); });
    on(rt::runtime().stage(), rt::KEY_DOWN, [this](const rt::KeyPress& press) {
        if (press.key == rt::Key::F1) toggle();
    });
    on(*this, rt::ENTER, [this] {
        const std::string line = text();
        setText("");
        Singleton::gameCommandDispatcher().executeCommandFromString(line);
    });
}

void Console::spanStage() {
    setWidth(rt::runtime().stage().stageWidth());
}

void Console::toggle() {
    setVisible(!visible());
    visible() ? setFocus() : clearFocus();
}

}  // namespace game
