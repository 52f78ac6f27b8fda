#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"
#include "runtime/sound/Mixer.h"

#include <map>
#include <vector>

namespace rt {

class SoundSystem;

struct PlayOptions {
    float volume = 1;
    bool looping = false;
    bool restart = false;  // false: if the sound is playing, only its volume changes
    bool overlap = true;   // a restart plays beside the running playback, not in its place
    double fadeIn = 0;     // seconds
};

// Sounds by id that are muted, paused and stopped together. Unknown ids are ignored.
class SoundGroup : public Object {
public:
    explicit SoundGroup(SoundSystem& system) : _system(system) {}

    void add(std::string_view id, Sound);  // replaces the sound of a known id
    bool has(std::string_view id) const { return _sounds.contains(id); }

    void play(std::string_view id, PlayOptions = {});
    bool isPlaying(std::string_view id) const;            // also while it is paused or muted
    void whenComplete(std::string_view id, Action once);  // the next time that it plays to its end
    void stop(std::string_view id);

    void stopAll();
    void pauseAll();
    void resumeAll();

    bool muted() const { return _muted; }
    void setMuted(bool);
    float volume() const { return _volume; }
    void setVolume(float);  // multiplies the volume that each sound is played at

private:
    friend class SoundSystem;

    struct Playback {
        Mixer::VoiceId voice;
        std::string id;
        Sound sound;
        PlayOptions options;
        float crowd;             // above 1 if copies of the sound began just before; this one is then softer
        Milliseconds startedAt;  // the real start plus the length of all pauses
        std::optional<Milliseconds> pausedAt;
        Handle completion;
    };

    void awaitCompletion(Playback&);
    void complete(Mixer::VoiceId);
    void silence(const Playback&);
    void makeAudible(const Playback&);
    void steerAll();
    Mixer::Controls controlsOf(const Playback&) const;

    SoundSystem& _system;
    std::map<std::string, Sound, std::less<>> _sounds;
    std::map<std::string, std::vector<Action>> _awaiting;
    std::vector<Playback> _playbacks;
    bool _muted = false;
    float _volume = 1;
};

}  // namespace rt
