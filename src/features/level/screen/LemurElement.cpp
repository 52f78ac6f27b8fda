#include "features/level/screen/LemurElement.h"

#include "features/level/config/LevelFlowConfigs.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/bus/BoosterNotifications.h"
#include "services/sound/SoundIds.h"
#include "ui/effects/EffectManager.h"

namespace game {

void LemurElement::build() {
    UIBuilderUIElement::build();
    setTouchable(false);
    setVisible(false);
}

void LemurElement::tryToComeOut(int movesLeft) {
    const Config<QoLConfigVO> config = QoLConfigVO::get();
    if (movesLeft > config->lemurActivationMove()) {
        _shinePending = false;
        bus().send(NotificationType::BOOSTER_PARTICLES);
    } else if (movesLeft == config->lemurActivationMove()) {
        playSound(SoundIds::SOUND_LEMUR);
        config->lemurShow() ? comeOut() : startShine();
    }
}

void LemurElement::comeOut() {
    const Config<QoLConfigVO> config = QoLConfigVO::get();
    const rt::Size stage = rt::runtime().stage().size();
    _shinePending = true;
    rescale();
    setVisible(true);
    playLayoutTweens();

    const rt::Point room{stage.width - width(), stage.height - height()};
    setPosition(stage.width, room.y * float(config->lemurYInitialPositionPercent()));
    EffectManager::instance().moveTo(
        *this,
        {room.x * float(config->lemurXPositionPercent()), room.y * float(config->lemurYPositionPercent())},
        config->lemurTimeIn(), guarded([this] { shake(); }));
}

void LemurElement::shake() {
    const Config<QoLConfigVO> config = QoLConfigVO::get();
    EffectManager::instance().shakeMoveSimple(*this, float(config->lemurShake()), config->lemurDuration(),
                                              guarded([this] { leave(); }));
}

void LemurElement::leave() {
    const rt::Size stage = rt::runtime().stage().size();
    EffectManager::instance().moveTo(*this, {stage.width, stage.height}, QoLConfigVO::get()->lemurTimeOut(),
                                     guarded([this] {
                                         setVisible(false);
                                         _sprite->stopTweens();
                                         if (std::exchange(_shinePending, false)) startShine();
                                     }));
}

void LemurElement::startShine() {
    bus().send(NotificationType::BOOSTER_PARTICLES, rt::Value::object({{"start", true}}));
}

}  // namespace game
