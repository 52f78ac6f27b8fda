#pragma once
#include "runtime/display/FrameClip.h"
#include "services/gs/popup/assets/Asset.h"

namespace game::gs::popup {

// Tells how many frames of a clip are due. It goes by the clock, so late display frames skip some of them.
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

// Plays a clip once, after a while if it is told so, at the clip's own rate or at another one. Then it may
// start again, at moments of its own choice.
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
