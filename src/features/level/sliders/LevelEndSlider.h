#pragma once
#include "ui/popups/BaseUIBuilderSlider.h"

namespace game {

// Shows that the level is won or lost. When it has left, it sends "completeGame" or "failGame".
class LevelEndSlider : public BaseUIBuilderSlider {
public:
    static constexpr rt::Name NAME = "LevelEndSlider";
    static constexpr rt::Name WIN = "win", LOSE = "lose", SHUFFLE_FAIL = "shuffleFail";

    LevelEndSlider(rt::Name type, int levelId, int firstTryWinMultiplier);

    void pushToQueue(rt::Action shown = nullptr, TweenMotion = nullptr, OverlayFactory = nullptr) override;
    void forceExit() { onExitCallback(); }  // sends the result without closing the slider

private:
    void bind(rt::Binder&) override;
    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;
    void onExitCallback() override;
    void sendWin() const;
    std::string bodyKey() const;

    rt::Name _type;
    int _levelId, _firstTryWinMultiplier;
    bool _queued = false, _resultSent = false;
    rt::TextField* _body = nullptr;
    rt::TextField* _title = nullptr;
};

}  // namespace game
