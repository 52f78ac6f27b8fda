// How a booster is used, from the tap on the bar to the player's stock
//
// The bar sends the command "booster -type row_breaker". The manager creates that booster (its rules are in
// board/boosters), passes the player's taps to it and plays its animation. After its use, "booster_used"
// tells the bar to take it from the stock; if it could not do anything, "booster_cancelled" is sent. A
// booster that the player puts back, or whose round ends, costs nothing and sends neither message.
#pragma once
#include "board/boosters/AbstractBooster.h"
#include "board/definitions/GameObjectType.h"
#include "board/stage/BoardListener.h"
#include "services/ServicesManager.h"

namespace game {

class BoosterAnimationEffect;
class GameView;
class GestureManager;
class TapBooster;

class BoosterManager : public IService, private BoosterStage, private BoardListener {
public:
    static constexpr rt::Name NAME = "BoosterManager";
    static constexpr rt::Name SINGLE_BLOCK_BREAKER = ExplodeSource::SINGLE_BLOCK_BREAKER;
    static BoosterManager& instance() { return Singleton::service<BoosterManager>(); }

    void injectDependencies(ServicesManager&) override;
    // Listens to taps on that view. Without a view, boosters work without animation.
    void showOn(GameView&);

    void start(rt::Name boosterType);  // does nothing while another booster is active, or for an unknown name
    void cancel();
    AbstractBooster* currentBooster() const { return _current.get(); }
    TapBooster* testInstance() const;  // the active booster if it waits for a tap on the board, else null
    bool activated() const { return _current && _current->activated; }

    int inGameBoostersUsed() const { return _inGameBoostersUsed; }  // in this level
    int preGameBoostersUsed = 0;
    int preGameBoostersSpent = 0;  // those of them that came from the player's stock
    struct Used {
        int inGame = 0, preGame = 0;
    };
    Used usedInLastLevel() const { return _usedInLastLevel; }  // in the level that ended last

private:
    void onBoosterStart() override;
    void onBoosterTap() override;
    void onComplete() override;
    void onCancel() override;
    void playEffect(AbstractBooster&, const GameObject& origin) override;
    void playDetonation(AbstractBooster&) override;
    void playSwap(AbstractBooster&, const GameObject& first, const GameObject& second) override;
    void mark(const GameObject*) override;
    void onBoardReset() override { cancel(); }

    template <class Effect> Effect& newEffect();
    void dropEffect();
    void closeCounters();

    std::unique_ptr<AbstractBooster> _current;
    std::unique_ptr<AbstractBooster> _spent;  // kept alive, since a booster ends within one of its own calls
    rt::Weak<GameView> _view;
    rt::Ref<GestureManager> _gestures;
    rt::Weak<BoosterAnimationEffect> _effect;
    int _inGameBoostersUsed = 0;
    Used _usedInLastLevel;
};

}  // namespace game
