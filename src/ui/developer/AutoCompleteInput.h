#pragma once
#include "runtime/controls/TextInput.h"

namespace rt {
class VirtualList;
}

namespace game {

// A text input that suggests known texts as soon as something is typed. A tap on one of them enters it.
class AutoCompleteInput : public rt::TextInput {
public:
    void setSource(std::vector<std::string> choices) { _choices = std::move(choices); }

private:
    void build() override;
    void suggest();
    void take(int index);
    void close();

    std::vector<std::string> _choices, _suggestions;
    rt::Ref<rt::Control> _panel;  // on the popup layer while it is open
    rt::VirtualList* _list = nullptr;
};

}  // namespace game
