// How sound works
//
// The groups decide, on the runtime's clock, what is playing and when it ends. The game therefore behaves the
// same with a loudspeaker, without one, and on a virtual clock. A Mixer merely makes the sounds audible, and
// exists only while its output is used: by the audio device, or by a test that records it.
#pragma once
#include "runtime/core/EventDispatcher.h"
#include "runtime/sound/SoundGroup.h"

namespace rt {

struct StartedSound {
    std::string id;
    float volume = 0;  // as heard: 0 in a muted group
};

// `runtime().get<SoundSystem>().group("music").play("title", {.looping = true});`
class SoundSystem : public EventDispatcher {
public:
    static constexpr Message<StartedSound> STARTED{"soundStarted"};

    SoundGroup& group(std::string_view name);  // made when it is first asked for

    // Only for a game without a window. Sounds that are already playing are recorded from where they are.
    void startRecording();
    std::vector<StereoSample> takeRecording();  // since the start, or since it was last taken

protected:
    void build() override;
    void ending() override;

private:
    friend class SoundGroup;
    Mixer* mixer() { return _mixer.get(); }
    Mixer::VoiceId newVoice() { return ++_lastVoice; }

    void openDevice();
    void record();

    std::unique_ptr<Mixer> _mixer;
    std::uint32_t _device = 0;
    Mixer::VoiceId _lastVoice = 0;
    std::map<std::string, Ref<SoundGroup>, std::less<>> _groups;
    std::vector<StereoSample> _recording;
    std::int64_t _recordedUpTo = 0;  // in samples since the runtime's start
};

}  // namespace rt
