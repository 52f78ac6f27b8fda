#pragma once
#include "runtime/sound/Sound.h"

#include <list>
#include <mutex>

namespace rt {

// Mixes the sounds that are playing. The game's thread controls it; any thread may call `render` for samples.
// Its output never clicks or clips: volumes change gradually, a stopped voice fades out, and a limiter keeps
// the sum in range.
class Mixer {
public:
    using VoiceId = long;
    struct Controls {
        float gain = 1;
        bool looping = false;
        bool paused = false;
    };

    void start(VoiceId, const Sound&, Controls, double fromSeconds = 0, double fadeInSeconds = 0);
    void steer(VoiceId, Controls);
    void stop(VoiceId);

    void render(std::span<StereoSample>);

private:
    struct Voice {
        VoiceId id;
        Controls controls;
        float gain;  // glides towards wantedGain()
        SoundReader reader;
        float fadeInPerSample = 0;  // 0 once the fade-in is over
        bool stopped = false;
        bool ended = false;

        float wantedGain() const { return stopped || controls.paused ? 0 : controls.gain; }
        void addTo(std::span<StereoSample>);
    };

    void limit(std::span<StereoSample>);

    std::mutex _mutex;
    std::list<Voice> _voices;
    float _limiterGain = 1;
};

}  // namespace rt
