// The names of particle textures, and (ending in _pex) of emitter configurations.
#pragma once
#include "data/Name.h"

namespace game::ParticleName {

constexpr rt::Name particle1PS_pex = "particle1PS";
constexpr rt::Name texture1PS = "texture1PS";
constexpr rt::Name dotPS = "dotPS";
constexpr rt::Name starsRandomPS_pex = "starsRandomPS";
constexpr rt::Name starSharpPS = "starSharpPS";
constexpr rt::Name circlePS = "circlePS";
constexpr rt::Name rainbowPS = "rainbowPS";
constexpr rt::Name starOutlinePS = "starOutlinePS";
constexpr rt::Name rainbowCirclePS = "rainbowCirclePS";
constexpr rt::Name bigBang0PS = "starFlashPS";
constexpr rt::Name bigBang1PS = "orb";
constexpr rt::Name bigBang2PS = "circle_purple";
constexpr rt::Name whiteFlashPS = "whiteFlashPS";
constexpr rt::Name starFlashPS = "starFlashPS";
constexpr rt::Name jarMainPS = "blender_main";
constexpr rt::Name jarBackgroundPS = "blender_hole";
constexpr rt::Name jarLidPS = "blender_lid";
constexpr rt::Name selectCirclePS = "selectCirclePS";
constexpr rt::Name starsRotatingPS_pex = "starsRotatingPS";
constexpr rt::Name starsPopupPS_pex = "starsPopupPS";
constexpr rt::Name starPopupPS = "starPopupPS";
constexpr rt::Name dotsPopupPS_pex = "dotsPopupPS";
constexpr rt::Name starsRandomBiscaraPS_pex = "starsRandomBiscaraPS";
constexpr rt::Name starsLevelButtonUnlockPS_pex = "starsLevelButtonUnlockPS";
constexpr rt::Name whiteFlashCrossPS = "whiteFlashCrossPS";
constexpr rt::Name boostBigFlare = "BoostFlare1";
constexpr rt::Name boostFlare = "BoostFlare2";
constexpr rt::Name boostParticle = "BoostParticle";

}  // namespace game::ParticleName
