#pragma once
#include "data/Random.h"
#include "services/ServicesManager.h"
#include "services/sound/SoundConfigVO.h"
#include "services/sound/SoundIds.h"
#include "services/sound/SoundNotification.h"

#include <set>

namespace rt {
class SoundGroup;
}

namespace game {

struct SoundOptions {
    double delay = 0;                // seconds
    bool multiple = true;            // whether the first playback continues when the sound is restarted
    bool interruptable = false;      // whether a request restarts the sound while it plays
    std::function<void()> callback;  // called at the end of the sound
};

// Plays effects and music by id, as defined in "SoundsConfig".
class Sounds : public IService, public SoundIds {
public:
    static constexpr rt::Name NAME = "Sounds";
    static constexpr auto SOUND_NOTIFICATION = SoundNotification::MESSAGE;
    static constexpr auto SOUND_NOTIFICATION_SOUND_ADDED = SoundAdded::MESSAGE;
    static constexpr rt::Name SCENE_PERM = "perm";  // the scene is "sounds-" followed by this
    static constexpr rt::Name SCENE_MAP_HEIST_SCREEN = "map_heist";

    Sounds();
    void init();  // call it when the configuration exists, and before sounds are loaded

    void playSound(std::string_view soundName, SoundOptions = {});
    void playMapMusic();
    void stopMusic();
    void setResumeMusic(std::string_view track) { _resumeMusic = track; }
    void onVignetteTriggered();

    bool isMusicOn() const;
    bool isSoundOn() const;
    void toggleMusic();
    void toggleSound();

    void deactivate();  // in the background, and during adverts
    void activate();

    void addSound(std::string_view soundName, const rt::Sound&);
    void addMusic(std::string_view musicName, const rt::Sound&);
    // Sounds that were not loaded when they were requested.
    const std::set<std::string>& soundsNotLoaded() const { return _soundsNotLoaded; }

protected:
    virtual GenericSoundConfig getSoundConfig() const;

private:
    struct Choice {
        std::string id;  // after resolving aliases and variants
        SoundDef definition;
    };

    // Defined in UIManager.cpp, PopupAnswers.cpp and ContainerButton.cpp.
    static bool levelIsUp();
    static bool advertIsPlaying();
    static bool hasItsOwnSound(const rt::EventDispatcher& button);

    void listen();
    void registerSound(const SoundAdded&);
    Choice choose(std::string id);
    void play(const Choice&, SoundOptions);
    void playMusic(const std::string& id, const SoundDef&);
    void followWithTheMapMusic(const std::string& tune);
    void playEffect(const std::string& id, const SoundDef&, const SoundOptions&);
    void playLevelMusic();
    void playAndRemember(std::string_view track);
    void playUnlessPlaying(std::string_view track);
    void playButtonPress(const rt::Event&);

    rt::SoundGroup& _effects;
    rt::SoundGroup& _music;
    GenericSoundConfig _soundConfig;
    rt::Random _chance;  // a separate generator, so that sounds never affect a game's results
    std::set<std::string> _soundsNotLoaded;
    std::string _resumeMusic;  // the latest track of a level, a boss or the heist
    std::string _wantedMusic;  // the loop that plays while music is on
    std::set<std::string> _tunesFollowed;
    bool _vignetteCooldown = false;
    rt::Handle _volumeRestore;
};

}  // namespace game
