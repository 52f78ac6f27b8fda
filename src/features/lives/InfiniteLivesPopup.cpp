#include "features/lives/InfiniteLivesPopup.h"

#include "services/player/LifeManager.h"

namespace game {

void InfiniteLivesPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("okButton", _okButton);
    b.need("body", _body);
    b.need("timer", _timer);
}

void InfiniteLivesPopup::init() {
    UIBuilderPopup::init();
    showTimeLeft();
    everyMs(1000, [this] { showTimeLeft(); });
    tap(_okButton, [this] { closePopUp(); });
}

void InfiniteLivesPopup::showTimeLeft() {
    _timer->setText(Singleton::lifeManager().timeLeftForInfinite());
}

}  // namespace game
