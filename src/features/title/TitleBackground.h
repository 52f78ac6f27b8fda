#pragma once
#include "runtime/navigation/Screen.h"
#include "runtime/paint/Texture.h"

namespace game {

class ParticleField;
class Scenery;

// The pier at sunset. The logo drops in and settles with a burst of stars, the sign below it lights up, and
// Orlo cheers.
class TitleBackground : public rt::Screen {
public:
    static std::string layoutName();  // the Russian logo has its own layout
    static rt::Texture SeasonalBackground();
    static void queueAssets();  // queues the cast and the season's picture for the next load

private:
    void initialize() override;
    void layout(rt::Size) override;
    void placeLogo(rt::Size);
    void dropLogo();
    void celebrate();

    rt::Container* _backdrop = nullptr;
    Scenery* _pier = nullptr;
    rt::Container* _lights = nullptr;
    rt::Container* _crest = nullptr;  // the logo, its sign and their sparks; the origin is the logo's middle
    rt::DisplayObject* _logo = nullptr;
    rt::DisplayObject* _sign = nullptr;
    ParticleField* _sparks = nullptr;
};

}  // namespace game
