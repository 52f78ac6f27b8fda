#pragma once
#include "board/definitions/BreakType.h"
#include "board/model/Modifier.h"
#include "runtime/clock/Ease.h"
#include "ui/boardview/effects/FloatUpText.h"
#include "ui/effects/particles/ParticleEffects.h"

#include <map>

namespace rt {
class FrameClip;
}

namespace game {

class GameSprite;
class GameView;
class ParticleOptimizer;

// Shows the board's effects. Each one removes itself, and the board waits only for surpriseEffect. Points are
// in the board's space; without a board on screen nothing is shown.
class GameEffectManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "GameEffectManager";

    void init(GameView&);

    // ---- the board's only particle field ----
    ParticleField& particleField() const { return *_field; }
    void resetParticles();  // at the start of a level
    void burst(rt::Point, PresetKeys, double delay = 0);

    // ---- special pieces going off (MatchEffects.cpp) ----
    void createMatchEffectOnSprite(const GameSprite&, BreakType firstShape, rt::Name morphType);
    void createMatchEffect(rt::Point, BreakType);
    void powerupFlash(rt::Point);

    // ---- effects that a piece's definition names (PieceEffects.cpp) ----
    void debrisEffect(GameSprite&);                   // on every hit
    void explodeEffect(GameSprite&, int multiplier);  // on the last hit
    void modifierBreakEffect(const GameSprite&, ModifierType);
    double surpriseEffect(GameSprite& reward);  // returns the seconds that the board must wait

    // ---- clips, texts and highlights ----
    void showFloatUpText(rt::Container&, const FloatUpTextDef&, double delay = 0);
    void showMatchDoublerMultiplier(const GameSprite&, int multiplier);
    void showMatchDoublerEffect(const GameSprite&);
    rt::Ref<rt::FrameClip> addSplasherColumn(const GameSprite&, float radians, double delay);
    void colorPieEffect(const GameSprite&);
    void rainbowBurst(rt::Container& layer, rt::Point);
    void transitionPS(const GameSprite&);
    void bulgeEffect(GameSprite&);
    void tutorialBulgeEffect(GameSprite&);
    void stopTutorialBulgeEffect(GameSprite&);
    void growAndShrink(rt::DisplayObject&, rt::Ease, double duration, float upper);

private:
    void build() override;
    rt::Container& effectLayer() const;
    rt::FrameClip& playOnce(std::string_view framePrefix, float fps, rt::Point at, double delay = 0);
    void playExplosionClip(const GameSprite&);
    void liftCage(const GameSprite&);
    void showShape(rt::Point, BreakType);
    void doubleRainbowHiFive();
    void doubleRainbowLeap();

    rt::Weak<GameView> _view;
    rt::Ref<ParticleField> _field;
    rt::Ref<ParticleOptimizer> _optimizer;
    rt::Ref<FloatUpTextPool> _floatUpTexts;
    std::map<std::string, std::vector<rt::Texture>, std::less<>> _frames;
    bool _doubleRainbowLock = false;
};

}  // namespace game
