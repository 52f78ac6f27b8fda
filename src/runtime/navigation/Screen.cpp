#include "runtime/navigation/Screen.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace rt {

void Screen::build() {
    Control::build();
    on(runtime().stage(), RESIZE, [this] { invalidate(); });
    once(*this, ADDED_TO_STAGE, [this] {
        initialize();
        _initialized = true;
        invalidate();
        validate();
    });
}

Size Screen::measure() {
    return runtime().stage().size();
}

void Screen::arrange(Size box) {
    if (_initialized) layout(box);
}

}  // namespace rt
