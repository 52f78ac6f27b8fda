#include "app/developer/Console.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/device/phone/Phone.h"

namespace game {

// "open -url LINK": as if the player had tapped the link in another program.
static void openLink(const GameCommand& command) {
    rt::runtime().enterBackground();
    rt::runtime().enterForeground();
    Phone::instance().openUrl(command.param["url"].toString());
}

void Console::build() {
    Container::build();
    setName("console");
    setVisible(false);

    // Listens to the keys before TextInput does, because TextInput consumes them.
    class Line : public rt::TextInput {
    public:
        explicit Line(Console& console) : _console(console) {}

    private:
        void build() override {
            on(*this, rt::KEY_DOWN, [this](const rt::KeyPress& press) {
                if (press.key == rt::Key::Up) _console.recall(1);
                if (press.key == rt::Key::Down) _console.recall(-1);
            });
            TextInput::build();
        }
        Console& _console;
    };
    _input = &add<Line>(*this);
    _input->setName("input");
    _input->setPrompt("A command, such as autoplay. F1 closes.");
    _output = &add<rt::TextInput>();
    _output->setName("output");
    _output->setTouchable(false);
    _output->setY(_input->height());
    showOutput("");

    on(*_input, rt::ENTER, [this] { execute(); });
    on(Singleton::gameCommandDispatcher(), GameCommandEvent{"complete"}, [this](const GameCommand& command) {
        if (command.param.has("message")) showOutput(command.param["message"].toString());
    });
    on(Singleton::gameCommandDispatcher(), GameCommandEvent{"open"}, openLink);
    on(rt::runtime().stage(), rt::KEY_DOWN, [this](const rt::KeyPress& press) {
        if (press.key == rt::Key::F1) toggle();
    });
}

void Console::toggle() {
    setVisible(!visible());
    _whileOpen.end();
    if (!visible()) return _input->clearFocus();
    _input->setFocus();
    stayOnTop();
    _whileOpen.everyFrame([this](double) { stayOnTop(); });
}

void Console::stayOnTop() {
    parent()->setChildIndex(*this, parent()->numChildren() - 1);
    for (rt::TextInput* line : {_input, _output}) line->setWidth(rt::runtime().stage().stageWidth());
}

void Console::execute() {
    const std::string line = _input->text();
    _history.push_front(line);
    if (_history.size() > BUFFER_SIZE) _history.pop_back();
    _historyIndex = int(_history.size()) - 1;
    showOutput("");
    _input->setText("");
    Singleton::gameCommandDispatcher().executeCommandFromString(line);
}

void Console::recall(int step) {
    const int length = int(_history.size());
    if (length == 0) return;
    _historyIndex = (_historyIndex + step + length) % length;
    _input->setText(_history[std::size_t(_historyIndex)]);
}

void Console::showOutput(std::string_view message) {
    _output->setText(message);
    _output->setVisible(!message.empty());
}

}  // namespace game
