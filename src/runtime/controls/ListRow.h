#pragma once

#include "runtime/controls/Control.h"
#include "runtime/paint/Texture.h"

namespace rt {

class Image;
class Shape;
class TextField;

// A row of a list: a text, with a small picture before it if there is one. It lights up under the pointer.
class ListRow : public Control {
public:
    static constexpr float HEIGHT = 56;

    void show(std::string_view text, bool selected, Texture icon = {});

    DisplayObject* hitTest(Point local) override { return hitWholeBox(local) ? this : nullptr; }

protected:
    void build() override;
    void arrange(Size) override;

private:
    Shape* _ground = nullptr;
    Image* _icon = nullptr;
    TextField* _text = nullptr;
    bool _selected = false, _hovered = false;
};

}  // namespace rt
