#include "features/heist/popups/HeistHelpPopup.h"

#include "services/player/User.h"
#include "ui/popups/PopupClasses.h"

namespace game {

static const PopupClasses::Entry ENTRY{HeistHelpPopup::NAME,
                                       [](const PopupContext&) { return rt::make<HeistHelpPopup>(); }};

void HeistHelpPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    for (int i = 0; i < PAGES; ++i) {
        const std::string number = std::to_string(i + 1);
        b.need("helpLayout" + number, _pages[i]);
        b.need("exitButton" + number, _exitButtons[i]);
        if (i < PAGES - 1) b.need("oknext" + number, _nextButtons[i]);
    }
    b.need("repeatTutorial", _repeatTutorial);
    b.need("heistPlay", _heistPlay);
}

void HeistHelpPopup::init() {
    UIBuilderPopup::init();
    for (int i = 0; i < PAGES - 1; ++i) tap(_nextButtons[i], [this, i] { showPage(i + 1); });
    for (ContainerButton* exit : _exitButtons) tap(exit, [this] { closePopUp(); });
    tap(_repeatTutorial, [this] { showPage(0); });
    tap(_heistPlay, [this] { closePopUp(); });
    showPage(0);
    Singleton::user().recordPopupShownTime("HeistFTUE");
}

// The tweens of a page have the page's name as their trigger.
void HeistHelpPopup::showPage(int page) {
    for (int i = 0; i < PAGES; ++i) _pages[i]->setVisible(i == page);
    _sprite->stopTweens();
    playLayoutTweens("helpLayout" + std::to_string(page + 1));
}

}  // namespace game
