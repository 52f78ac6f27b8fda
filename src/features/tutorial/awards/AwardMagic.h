#pragma once
#include "runtime/clock/Script.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {

// The light round an awarded booster in AwardBoosterFanfare and SolomirAwardPopup. This object contains the
// particles in front of the booster; the rays are in a second particle field, behind the booster.
class AwardMagic : public rt::Container {
public:
    static constexpr double REVEALED_AT = 1.6, HOLD_SECONDS = 2.5, FLIGHT_SECONDS = 1, FADE_SECONDS = 0.5;

    static rt::Texture pictureOf(std::string_view boosterType);
    static rt::Point middleOfStage();
    static float flightTargetX(std::string_view boosterType);  // in stage coordinates
    static float columnWidth();                                // the stage's width, at most that of a phone

    rt::Script conjure(ParticleField& back);  // ends when the booster is revealed
    void trail(rt::DisplayObject& booster);   // lasts as long as its flight

private:
    void build() override;

    ParticleField* _front = nullptr;
};

}  // namespace game
