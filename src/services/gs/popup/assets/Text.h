#pragma once
#include "runtime/text/DecoratedText.h"
#include "services/gs/popup/assets/Asset.h"

namespace rt {
class TextInput;
}

namespace game::gs::popup {

// A text, which may have a visible box, a glow and a shadow. As an input, it lets the player type, is emptied
// each time it gets the focus, and sends ENTER for the enter key.
class Text : public Asset {
public:
    struct Entry {
        static const rt::FieldList& fields();

        float x = 0, y = 0, width = 0, height = 0;
        std::string text;
        bool embedded = false;  // true: the game's font; false: this machine's
        bool input = false;
        rt::Value textbox, format, outline, shadow;
        float rotation = 0;  // degrees
    };

    explicit Text(const Entry&);

    const std::string& text() const;

private:
    void build() override;

    rt::TextField* _field = nullptr;  // null if the player can type; `_input` is set then
    rt::TextInput* _input = nullptr;
};

}  // namespace game::gs::popup
