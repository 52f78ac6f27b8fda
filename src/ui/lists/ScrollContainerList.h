#pragma once
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/Quad.h"

namespace game {

// A plain column on a dark background, whose scroll bar does not fade out. For the developers' panels.
class ScrollContainerList : public rt::ScrollContainer {
public:
    ScrollContainerList() : ScrollContainer({rt::Arrangement::Vertical, 3, {3, 3, 3, 3}}) {}

protected:
    void build() override;

private:
    void arrange(rt::Size) override;
    void placeThumb();

    rt::Quad* _ground = nullptr;
    rt::Quad* _track = nullptr;
    rt::Quad* _thumb = nullptr;
    float _range = 0;
};

}  // namespace game
