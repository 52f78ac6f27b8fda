#pragma once
#include "runtime/display/Container.h"

#include <vector>

namespace rt {
class TextField;
}

namespace game {

struct FloatUpTextDef {
    std::string text;
    rt::Point position;   // top left corner of the text's box
    rt::Color color = 0;  // 0: green
    int fontSize = 0;     // 0: by the text's length
    rt::Size box{68, 68};
};

// A short text that pops up, rises a little and goes back to its pool.
class FloatUpText : public rt::Container {
public:
    static constexpr float yOffset = -34;

    void start(rt::Container&, const FloatUpTextDef&, double delay = 0);

private:
    void build() override;
    void rise();

    rt::TextField* _field = nullptr;
    rt::Scope _rising{*this};
};

// A text without a parent is idle. So a text is free again even if its screen is removed before it has faded.
class FloatUpTextPool : public rt::Object {
public:
    static constexpr int POOL_SIZE = 81;

    rt::Ref<FloatUpText> getFloatUpText();
    int size() const { return int(_texts.size()); }

private:
    void build() override;

    std::vector<rt::Ref<FloatUpText>> _texts;
};

}  // namespace game
