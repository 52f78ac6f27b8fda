// A clip of several scenes
//
// The popup's document names ranges of frames: an intro, any number of idle ones, and an outro. After the
// intro, idle ranges play at random, according to their weights, for as long as the popup is open. When the
// player clicks a button, the outro follows the current range. The click is reported after the outro.
#pragma once
#include "services/gs/popup/assets/Moviq.h"

namespace game::gs::popup {

// One range of frames. Sends COMPLETE each time it has been played.
class Phase : public rt::EventDispatcher {
public:
    Phase(const std::string& id, rt::FrameClip&, const rt::Value& settings, SystemServices&);

    void play();

private:
    struct Settings {
        static const rt::FieldList& fields();

        double frameRate = 0;
        double startDelay = 0;  // ms
    };
    void start();
    void step();

    rt::FrameClip& _clip;
    const Settings _settings;
    int _first = 0, _last = 0, _frame = 0;
    Stepper _stepper;
    rt::Handle _playing;
};

class PhasedMoviq : public Asset {
public:
    PhasedMoviq(const Clip&, const rt::Value& phases, const std::string& url, SystemServices&);

    bool hasOutro() const override { return bool(_outro); }
    void triggerOutro() override;

private:
    struct Idle {
        rt::Ref<Phase> phase;
        int weight;
    };
    void build() override;
    rt::Ref<Phase> makePhase(const std::string& id, const rt::Value& settings);
    void play(const rt::Ref<Phase>&);
    void playNext(const Phase& ended);
    rt::Ref<Phase> randomIdle();

    const rt::Value _phases;
    const std::string _url;
    SystemServices& _system;
    rt::FrameClip& _clip;
    rt::Ref<Phase> _intro, _outro;
    std::vector<Idle> _idles;
    int _sumOfWeights = 0;
    bool _playing = false, _outroWanted = false;
};

}  // namespace game::gs::popup
