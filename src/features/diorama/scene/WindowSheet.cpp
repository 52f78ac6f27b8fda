#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/layout/LayoutElement.h"

namespace game {
namespace {

// A quad as large as the window, for popups that take a tap anywhere.
//
//     {"cls": "WindowSheet", "at": [320, 568], "alpha": 0}
class WindowSheet : public rt::Quad {
public:
    WindowSheet() : Quad(1.f, 1.f) {
        everyFrame([this](double) {
            if (!stage()) return;
            const float shown = parent()->globalMatrix().a;
            if (shown > 0) setScale(stage()->size().width / shown, stage()->size().height / shown);
        });
    }
};

const rt::LayoutClasses::Entry ENTRY{"WindowSheet",
                                     [](rt::LayoutElement&) { return rt::make<WindowSheet>(); }};

}  // namespace
}  // namespace game
