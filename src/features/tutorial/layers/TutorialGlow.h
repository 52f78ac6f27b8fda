#pragma once
#include "features/tutorial/layers/HoleShapes.h"
#include "runtime/display/Container.h"

namespace game {

// A pulsing ring with two turning sparkles, round the middle of an area.
class TutorialGlow : public rt::Container {
public:
    static constexpr std::string_view IMAGE_GLOW_NAME = "siwa_glow_01", IMAGE_SPARK_NAME = "starFlashPS";
    explicit TutorialGlow(const rt::Rect& area) { setPosition(area.center()); }

private:
    void build() override;
};

// A glow for each hole.
class UIGlowOverlay : public rt::Container {
public:
    explicit UIGlowOverlay(hole::Holes holes) : _holes(std::move(holes)) {}

private:
    void build() override;

    hole::Holes _holes;
};

}  // namespace game
