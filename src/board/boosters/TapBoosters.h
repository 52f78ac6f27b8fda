// The boosters that the player aims. A tap on a busy board, or on a cell where they can hit nothing, does not
// use them up.
#pragma once
#include "board/boosters/AbstractBooster.h"
#include "board/model/ObjectId.h"

namespace game {

class TapBooster : public AbstractBooster {
public:
    using AbstractBooster::AbstractBooster;

    void onTap(Cell) override;
    void playBurst() override;
    void onEffectComplete() override;
    // For automated tests: taps a piece of the lowest row. Fraction 0 is its first, 1 the last before a gap.
    void testActivateBooster(double fraction);

    static bool checkSprite(const GameObject*);  // whether a booster can hit this piece

protected:
    virtual void onGameObjectTap(GameObject&);
    virtual GameObject* originFor(GameObject& tapped) const { return &tapped; }  // where the tool lands
    virtual void strike(GameObject& /*origin*/) {}

private:
    ObjectId _origin;
    bool _struck = false;
};

// Clears one cell through all its layers.
class SingleBlockBreakerBooster : public TapBooster {
public:
    using TapBooster::TapBooster;

private:
    void strike(GameObject&) override;
};

// Seconds from the shot of a row or column booster to its first hit. The shot then crosses the largest board
// in SWEEP_SECONDS.
inline constexpr double LINE_BOOSTER_RUN_UP = 0.6;

// Clears a row, from the right.
class RowBreakerBooster : public TapBooster {
public:
    static constexpr double SWEEP_SECONDS = 0.83;
    using TapBooster::TapBooster;

private:
    GameObject* originFor(GameObject& tapped) const override;
    void strike(GameObject&) override;
};

// Clears a column, from the bottom.
class ColumnBreakerBooster : public TapBooster {
public:
    static constexpr double SWEEP_SECONDS = 1.57;
    using TapBooster::TapBooster;

private:
    GameObject* originFor(GameObject& tapped) const override;
    void strike(GameObject&) override;
};

// Breaks the two rings round a piece, which itself stays.
class BombBreakerBooster : public TapBooster {
public:
    using TapBooster::TapBooster;
    void onTap(Cell) override;

private:
    void onGameObjectTap(GameObject&) override;
};

// Exchanges two pieces, wherever they lie and whether or not they then match.
class SwapAnywhereBooster : public TapBooster {
public:
    using TapBooster::TapBooster;
    void playBurst() override {}
    void onEffectComplete() override;

private:
    void onGameObjectTap(GameObject&) override;
    void choose(const GameObject* first);

    ObjectId _first, _second;
};

}  // namespace game
