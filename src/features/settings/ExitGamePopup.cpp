#include "features/settings/ExitGamePopup.h"

#include "runtime/Runtime.h"
#include "ui/popups/PopupClasses.h"

namespace game {

static const PopupClasses::Entry ENTRY{ExitGamePopup::NAME,
                                       [](const PopupContext&) { return rt::make<ExitGamePopup>(); }};

void ExitGamePopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("exitGameBtn", _exitGameBtn);
    b.need("continueGameBtn", _continueGameBtn);
}

void ExitGamePopup::init() {
    UIBuilderPopup::init();
    tap(_exitGameBtn, [] { rt::runtime().quit(); });  // quitting also saves the game
    tap(_continueGameBtn, [this] { closePopUp(); });
}

}  // namespace game
