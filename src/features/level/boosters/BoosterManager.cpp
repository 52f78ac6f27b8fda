#include "features/level/boosters/BoosterManager.h"

#include "board/boosters/TapBoosters.h"
#include "board/session/GameController.h"
#include "features/level/boosters/effects/BonusDetonatorEffect.h"
#include "features/level/boosters/effects/BreakerEffects.h"
#include "features/level/boosters/effects/SwapGemsEffect.h"
#include "features/quests/GenericQuestManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/GameCommandDispatcher.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/gesture/GestureManager.h"

namespace game {
namespace {

using namespace NotificationType;

}  // namespace

void BoosterManager::injectDependencies(ServicesManager&) {
    listenTo(Singleton::gameController().bus());
    on(Singleton::gameCommandDispatcher(), GameCommandEvent{BOOSTER.name},
       [this](const GameCommand& command) { start(rt::Name::of(command.param["type"].text())); });
    on(Singleton::gameCommandDispatcher(), GameCommandEvent{CANCEL_BOOSTER.name}, [this] { cancel(); });
    on(bus(), COMPLETE_BOOSTERS, [this] {
        if (_current) _current->forceComplete();
    });
    on(bus(), FAIL_GAME, [this] { closeCounters(); });
    on(bus(), COMPLETE_GAME, [this] {
        cancel();
        closeCounters();
    });
    on(bus(), rt::Message<>{START_GAME.name}, [this] {
        cancel();
        _inGameBoostersUsed = preGameBoostersUsed = 0;
    });
}

void BoosterManager::showOn(GameView& view) {
    _view = view;
    _gestures = rt::make<GestureManager>(view);
    _gestures->addGestureRecognizer(rt::make<TapGestureRecognizer>());
    on(*_gestures, GestureEvent::TAP, [this](const GestureEvent& tap) {
        if (_current && _view) _current->onTap(_view.get()->cellAtGlobal(tap.beginPoint));
    });
}

void BoosterManager::start(rt::Name boosterType) {
    GameController& game = Singleton::gameController();
    if (_current || !game.board().hasLevel()) return;
    _current = AbstractBooster::create(boosterType.empty() ? BoosterType::SINGLE_BLOCK_BREAKER : boosterType,
                                       game.board(), *this);
    if (!_current) return;
    game.clickSelector().reset();
    bus().send(CURRENT_BOOSTER_CHANGE);
    if (_current) _current->start();
}

void BoosterManager::cancel() {
    if (!_current) return;
    _spent = std::move(_current);
    _spent->dispose();
    dropEffect();
    bus().send(CURRENT_BOOSTER_CHANGE);
}

TapBooster* BoosterManager::testInstance() const {
    return dynamic_cast<TapBooster*>(_current.get());
}

void BoosterManager::closeCounters() {
    _usedInLastLevel = {std::exchange(_inGameBoostersUsed, 0), std::exchange(preGameBoostersUsed, 0)};
}

// ---- what the booster reports ----

void BoosterManager::onBoosterStart() {
    bus().send(BOOSTER_START);
}

void BoosterManager::onBoosterTap() {
    bus().send(TAP);
}

void BoosterManager::onComplete() {
    const rt::Name type = _current->type;
    bus().send(BOOSTER_USED, type.text());
    Singleton::trackingManager().gamePowerup("ingame", type);  // reports the stock after this use
    ++_inGameBoostersUsed;
    cancel();
}

void BoosterManager::onCancel() {
    bus().send(BOOSTER_CANCELLED, std::string(_current->type.text()));
    cancel();
}

// ---- the booster's animation ----

template <class Effect> Effect& BoosterManager::newEffect() {
    dropEffect();
    Effect& effect = _view.get()->addEffect(rt::make<Effect>(*_view.get()));
    _effect = effect;
    on(effect, BoosterAnimationEffect::BURST, [this] {
        _current->playBurst();
        bus().send(UPDATE_BOSS_VIEW);
    });
    on(effect, rt::COMPLETE, [this] { _current->onEffectComplete(); });
    return effect;
}

void BoosterManager::dropEffect() {
    std::exchange(_effect, nullptr).with([](BoosterAnimationEffect& effect) { effect.dispose(); });
}

void BoosterManager::playEffect(AbstractBooster& booster, const GameObject& origin) {
    if (!_view) return BoosterStage::playEffect(booster, origin);
    if (booster.type == BoosterType::ROW_BREAKER)
        newEffect<RowBreakerEffect>().start(origin.cell());
    else if (booster.type == BoosterType::COLUMN_BREAKER)
        newEffect<ColumnBreakerEffect>().start(origin.cell());
    else
        newEffect<SingleBlockBreakEffect>().start(origin.cell());
}

void BoosterManager::playDetonation(AbstractBooster& booster) {
    bus().send(BoardEventType::BONUS_DETONATE);
    if (_view) return newEffect<BonusDetonatorEffect>().begin();
    bus().send(BONUS_DETONATOR_ANIMATION_COMPLETE);
    BoosterStage::playDetonation(booster);
}

void BoosterManager::playSwap(AbstractBooster& booster, const GameObject& first, const GameObject& second) {
    bus().send(BOOSTER_ANIMATION_START);
    if (!_view) return BoosterStage::playSwap(booster, first, second);
    newEffect<SwapGemsEffect>().beginSwap(first.cell(), second.cell());
}

void BoosterManager::mark(const GameObject* piece) {
    if (piece && _view) return newEffect<SwapGemsEffect>().selectGem(piece->cell());
    if (const auto hand = _effect.lock().as<SwapGemsEffect>()) hand->deselect();
}

// ---- for other features ----

std::pair<int, int> GenericQuestManager::boostersUsed() {
    const BoosterManager& boosters = BoosterManager::instance();
    return {boosters.inGameBoostersUsed(), boosters.preGameBoostersUsed};
}

}  // namespace game
