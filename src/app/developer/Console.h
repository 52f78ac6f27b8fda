#pragma once
#include "runtime/controls/TextInput.h"

#include <deque>

namespace game {

// A line for text commands on top of the game. F1 shows and hides it; the arrow keys go through earlier
// commands.
class Console : public rt::Container {
public:
    static constexpr std::size_t BUFFER_SIZE = 5;

private:
    void build() override;
    void toggle();
    void stayOnTop();
    void execute();
    void recall(int step);
    void showOutput(std::string_view);

    rt::TextInput* _input = nullptr;
    rt::TextInput* _output = nullptr;
    std::deque<std::string> _history;  // newest first
    int _historyIndex = 0;
    rt::Scope _whileOpen{*this};
};

}  // namespace game
