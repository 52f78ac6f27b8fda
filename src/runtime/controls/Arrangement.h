#pragma once
#include "runtime/display/DisplayObject.h"
#include "runtime/text/TextFormat.h"

#include <span>

namespace rt {

// How a group places its children. It uses their bounds, so their pivots may lie anywhere.
struct Arrangement {
    enum Kind {
        Free,        // the children stay where they are
        Horizontal,  // one row
        Vertical,    // one column
        Flow,        // rows, each as long as the width allows
        Grid,        // rows of equal cells
    };

    Kind kind = Free;
    float gap = 0;
    Margins padding;
    HAlign hAlign = HAlign::Left;
    VAlign vAlign = VAlign::Top;
    int columns = 0;  // of a grid; 0: as many as fit

    Size measure(std::span<DisplayObject* const> items, std::optional<float> width) const;
    void place(std::span<DisplayObject* const> items, Size box) const;
};

}  // namespace rt
