#include "features/lives/OutOfLivesPopUp.h"

#include "services/player/LifeManager.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"

namespace game {

OutOfLivesPopUp::OutOfLivesPopUp(std::string_view origin)
    : GenericImagePopup(NAME, {"heart", localized("no_hearts_title"), localized("no_hearts_body")}, nullptr),
      _origin(origin) {
    _kind = Kind::Lives;
}

void OutOfLivesPopUp::init() {
    GenericImagePopup::init();
    showWait();
    every(0.25, [this] { showWait(); });
}

void OutOfLivesPopUp::showWait() {
    LifeManager& hearts = Singleton::lifeManager();
    const bool mustWait = hearts.numLife() == 0;
    if (!mustWait && std::exchange(_isWaiting, false)) return onExit();
    _isWaiting = mustWait;
    _warning_bg->setVisible(mustWait);
    _warning_text->setVisible(mustWait);
    const std::string wait = TimeFormat::formatTimeAbv(hearts.timeToSpawn(), {TimeFormat::MINUTES, true});
    _warning_text->setText(Singleton::textManager().getText("no_hearts_wait", wait));
}

}  // namespace game
