#pragma once
#include "runtime/display/FrameClip.h"
#include "services/gs/popup/assets/Asset.h"

namespace game::gs::popup {

// Calculates how many frames of a clip are due. It uses the clock, so a late display frame skips some of the
// clip's frames.
class Stepper {
public:
    explicit Stepper(SystemServices& system) : _system(system) {}

    void start(double framesPerSecond);
    int framesDue();

private:
    SystemServices& _system;
    double _fps = 0, _owed = 0;  // frames
    rt::Milliseconds _last = 0;
};

// Plays a clip once, at the clip's own rate or another one, after a delay if there is one. Its settings may
// let it start again at random moments.
class Moviq : public Asset {
public:
    struct Settings {
        static const rt::FieldList& fields();

        double delay = 0;  // ms
        double frameRate = 0;
        double checkInterval = 0;  // ms
        double restartChance = 0;
    };

    Moviq(const Clip&, const rt::Value& settings, SystemServices&);

private:
    void build() override;
    void start();
    void step();
    void finish();

    const Settings _settings;
    SystemServices& _system;
    rt::FrameClip& _clip;
    Stepper _stepper;
    int _frame = 0;
    rt::Handle _stepping, _restarting;
};

}  // namespace game::gs::popup
