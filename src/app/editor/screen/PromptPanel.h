#pragma once

#include "runtime/controls/Group.h"
#include "runtime/controls/TextInput.h"

namespace game {

// A question that is shown in place of the board: texts, inputs, a button to continue and "Cancel". It is
// hidden at first.
class PromptPanel : public rt::Control {
public:
    explicit PromptPanel(std::string_view confirmLabel) : _confirmLabel(confirmLabel) {}

    rt::TextInput& addInput(std::string_view name, std::string_view question);
    void open();  // focuses the first input; the panel's button and the enter key send COMPLETE
    void close();

    rt::DisplayObject* hitTest(rt::Point local) override { return hitWholeBox(local); }

private:
    void build() override;
    void arrange(rt::Size) override;

    std::string _confirmLabel;
    rt::DisplayObject* _ground = nullptr;
    rt::Group* _column = nullptr;
    std::vector<rt::TextInput*> _inputs;
};

}  // namespace game
