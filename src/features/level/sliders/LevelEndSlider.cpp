#include "features/level/sliders/LevelEndSlider.h"

#include "features/level/screen/GameMainScreen.h"
#include "runtime/Runtime.h"
#include "services/bus/NotificationRecords.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"

namespace game {

LevelEndSlider::LevelEndSlider(rt::Name type, int levelId, int firstTryWinMultiplier)
    : BaseUIBuilderSlider(NAME, "losing_slide"), _type(type), _levelId(levelId),
      _firstTryWinMultiplier(firstTryWinMultiplier) {}

void LevelEndSlider::pushToQueue(rt::Action shown, TweenMotion motion, OverlayFactory overlay) {
    _queued = true;
    BaseUIBuilderSlider::pushToQueue(std::move(shown), std::move(motion), std::move(overlay));
}

void LevelEndSlider::bind(rt::Binder& b) {
    BaseUIBuilderSlider::bind(b);
    b.maybe("contemp_grey", _body);
    b.maybe("rizuz_header", _title);
}

void LevelEndSlider::init() {
    BaseUIBuilderSlider::init();
    _tweenMotion = [queued = _queued](BaseUIBuilderPopup& slider) {
        return queued ? TweenInFromLeftThenImage(slider) : TweenInFromLeft(slider);
    };
    if (_body) _body->setText(localized(bodyKey()));
    if (_title) _title->setText(localized(_type == WIN ? "levelendtitle_win" : "levelendtitle_lose"));
    if (GameMainScreen* screen = GameMainScreen::instance(); screen && _type != WIN)
        screen->showClosingTime();
}

std::string LevelEndSlider::bodyKey() const {
    constexpr int VARIANTS = 5;
    if (_type == SHUFFLE_FAIL) return "levelendbody_shuffleFail";

    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(_levelId);
    const std::string key = "levelendbody_" + (level ? level->mode : "") + "_" + _type.text() + "_" +
                            std::to_string(rt::runtime().random().below(VARIANTS));
    if (Singleton::textManager().hasKey(key)) return key;
    return _type == WIN ? "levelendbody_order_fulfillment_win_1" : "levelendbody_shuffleFail";
}

// After a loss only the board is darkened, so that the player sees the customers go home thirsty.
rt::Ref<rt::DisplayObject> LevelEndSlider::OverlayFactoryWithAlpha() {
    const bool screenShadesItself = _type != WIN && GameMainScreen::instance();
    return screenShadesItself ? makeOverlay(0) : BaseUIBuilderSlider::OverlayFactoryWithAlpha();
}

void LevelEndSlider::onExitCallback() {
    if (std::exchange(_resultSent, true)) return;
    _type == WIN ? sendWin() : bus().send(NotificationType::FAIL_GAME);
    BaseUIBuilderSlider::onExitCallback();
}

void LevelEndSlider::sendWin() const {
    const auto send = [win = LevelWon{_levelId, _firstTryWinMultiplier}] {
        bus().send(NotificationType::COMPLETE_GAME, win);
    };
    GameMainScreen* screen = GameMainScreen::instance();
    screen ? screen->whenNotPaused(send) : send();
}

}  // namespace game
