#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// The meter of a boss battle: a bar that fills tile by tile, the number of tiles still needed, and a bell
// with the number of the round.
class BossBattleUIElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "BossBattleUIElement";
    static constexpr double MOVE_SECONDS = 0.75;
    enum class Motion { Animated, AtOnce };

    explicit BossBattleUIElement(int goal)
        : UIBuilderUIElement(NAME, "mode_boss_score", Scaling::ToParent), _goalValue(goal) {}

    void init(int rounds);
    void moveMeter(int playerCount, Motion = Motion::Animated);
    void resetForKO(int goalValue, int playerValue, int round, int rounds,
                    double tweenDuration = MOVE_SECONDS);

    const rt::DisplayObject& goalImage() const { return *_goalImage; }

private:
    void bind(rt::Binder&) override;
    void build() override;

    void addDividers();
    void showRound(int round, int rounds);
    void showCount(int tiles);
    void showFill(float share);
    void slideToPlayerValue(double seconds);
    void glow(rt::DisplayObject& lit, rt::DisplayObject& plain, double seconds);
    float playerShare() const;

    int _goalValue, _playerValue = 0, _tweenablePlayerValue = 0;
    float _share = 0;
    rt::Container* _bellContainer = nullptr;
    rt::DisplayObject *_bg = nullptr, *_barBG = nullptr, *_playerFill = nullptr;
    rt::DisplayObject *_goalGlow = nullptr, *_goalImage = nullptr;
    rt::DisplayObject *_roundBellGlow = nullptr, *_bellImage = nullptr;
    rt::TextField *_goalCountTF = nullptr, *_roundCount = nullptr;
    rt::Scope _sliding{*this};
};

}  // namespace game
