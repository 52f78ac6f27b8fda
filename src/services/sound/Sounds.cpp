#include "services/sound/Sounds.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/sound/SoundSystem.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/HeistNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/player/GameSetting.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"

namespace game {
namespace {

constexpr double VIGNETTE_COOLDOWN = 1;
constexpr double SILENCE_AFTER_RETURN = 0.25;
constexpr double HOME_TUNE_FADES_IN = 3;  // seconds; softens the start after quieter tunes, such as a win's

rt::SoundGroup& group(std::string_view name) {
    return rt::runtime().get<rt::SoundSystem>().group(name);
}

rt::Name trackOf(const LevelDef& level) {
    constexpr std::pair<std::string_view, rt::Name> TRACKS[] = {
        {"boss_battle", Sounds::MUSIC_BOSS_MUSIC},
        {"clear_tiles", Sounds::MUSIC_KIWI_MUSIC},
        {"collect_target", Sounds::MUSIC_COLLECT_TARGET_MUSIC},
        {"path", Sounds::MUSIC_BIBBO_PATH},
        {"krzd", Sounds::MUSIC_KRZD_MODE},
    };
    const bool isForQuillon = !level.goals.empty() && level.goals[0]["armature"].text() == "quillon";
    if (level.mode == "collect_target" && isForQuillon) return Sounds::MUSIC_QUILLON_MODE;
    for (const auto& [mode, track] : TRACKS)
        if (mode == level.mode) return track;
    return Sounds::MUSIC_ORDER_MUSIC;
}

// Three rising notes, which are repeated three times.
rt::Name matchNoteOf(int cascadeStep) {
    constexpr rt::Name NOTES[] = {Sounds::SOUND_BOTTLE_MATCH_01, Sounds::SOUND_BOTTLE_MATCH_02,
                                  Sounds::SOUND_BOTTLE_MATCH_03};
    return cascadeStep >= 1 && cascadeStep <= 9 ? NOTES[(cascadeStep - 1) % 3] : NOTES[0];
}

}  // namespace

void fromValue(const rt::Value& data, SoundNotification& request) {
    const auto flag = [&data](const char* key, bool otherwise) {
        return data.has(key) ? data[key].toBool() : otherwise;
    };
    request.soundName = data.isText() ? data.text() : data["soundName"].text();
    request.soundDelay = data["soundDelay"].toDouble();
    request.soundMultiple = flag("soundMultiple", !data.isText());
    request.soundInterruptable = flag("soundInterruptable", false);
}

Sounds& Singleton::soundManager() {
    return service<Sounds>();
}

// ---- set-up ----

Sounds::Sounds() : _effects(group("sounds")), _music(group("music")) {}

void Sounds::init() {
    _soundConfig = getSoundConfig();
    listen();
    _effects.setMuted(!isSoundOn());
    _music.setMuted(!isMusicOn());
}

GenericSoundConfig Sounds::getSoundConfig() const {
    return *BootstrapConfig::getConfig<SoundConfigVO>(ConfigsNames::SOUNDS_CONFIG);
}

void Sounds::listen() {
    using namespace NotificationType;
    on(bus(), TAP, [this] { playSound(SOUND_BOTTLE_DRAG); });
    on(bus(), SWAP, [this] { playSound(SOUND_BOTTLE_DRAG); });
    on(bus(), SWAP_BACK, [this] { playSound(SOUND_BOTTLE_DRAG_FAIL); });
    on(bus(), BLOCKS_MATCH, [this](int step) { playSound(matchNoteOf(step)); });
    on(bus(), START_GAME_MUSIC, [this] { playLevelMusic(); });
    on(bus(), MAP_ACTIVATED, [this] { playMapMusic(); });
    on(bus(), FAIL_GAME, [this] { playSound(MUSIC_POPUP_LEVEL_FAILED, {.multiple = false}); });
    on(bus(), CONTINUED, [this] { playUnlessPlaying(_resumeMusic); });
    on(bus(), BOSS_NON_PANIC, [this] { playAndRemember(MUSIC_BOSS_MUSIC); });
    on(bus(), HEIST_PLAY_POPUP_SHOW, [this] { playAndRemember(HEIST_MUSIC); });
    on(bus(), SOUND_NOTIFICATION, [this](const SoundNotification& request) {
        playSound(request.soundName, {request.soundDelay, request.soundMultiple, request.soundInterruptable,
                                      request.soundCallback});
    });
    on(bus(), SOUND_NOTIFICATION_SOUND_ADDED, [this](const SoundAdded& added) { registerSound(added); });
    on(rt::runtime().stage(), rt::TRIGGERED, [this](rt::Event& event) { playButtonPress(event); });
}

void Sounds::registerSound(const SoundAdded& added) {
    const std::string id = added.soundName.substr(0, added.soundName.find('.'));
    const SoundDef* definition = _soundConfig.find(id);
    if (definition && definition->isMusic) return addMusic(id, added.soundFile);
    addSound(id, added.soundFile);
}

void Sounds::addSound(std::string_view soundName, const rt::Sound& sound) {
    _effects.add(soundName, sound);
}

void Sounds::addMusic(std::string_view musicName, const rt::Sound& sound) {
    _music.add(musicName, sound);
}

// ---- effects and music ----

void Sounds::playSound(std::string_view soundName, SoundOptions options) {
    if (soundName.empty()) return;
    const Choice choice = choose(std::string(soundName));
    if (_chance.uniform() <= choice.definition.frequency) play(choice, std::move(options));
}

Sounds::Choice Sounds::choose(std::string id) {
    const SoundDef* own = _soundConfig.find(id);
    if (own && !own->alias.empty()) id = own->alias;
    const SoundDef* found = _soundConfig.find(id);
    const SoundDef definition = found ? *found : own ? *own : SoundDef();
    return {definition.randomSounds.empty() ? id : _chance.pick(definition.randomSounds), definition};
}

void Sounds::play(const Choice& choice, SoundOptions options) {
    const auto& [id, definition] = choice;
    if (Singleton::sessionFlags().aiManyMode) return;
    if (!_effects.has(id) && !_music.has(id)) _soundsNotLoaded.insert(id);

    if (definition.isMusic) return playMusic(id, definition);
    if (!(options.delay > 0)) return playEffect(id, definition, options);
    // Does not call `playSound` again, which would apply the sound's probability a second time.
    const double delay = std::exchange(options.delay, 0);
    after(delay, [this, id = id, options] { play(choose(id), options); });
}

void Sounds::playEffect(const std::string& id, const SoundDef& definition, const SoundOptions& options) {
    if (!isSoundOn()) return;
    _effects.play(
        id,
        {.volume = float(definition.volume), .restart = options.interruptable, .overlap = options.multiple});
    if (options.callback) _effects.whenComplete(id, options.callback);
}

void Sounds::playMusic(const std::string& id, const SoundDef& definition) {
    if (!_music.has(id)) return;
    _wantedMusic = definition.looping ? id : "";
    if (!isMusicOn()) return;
    _music.stopAll();
    _music.play(id, {.volume = float(definition.volume),
                     .looping = definition.looping,
                     .fadeIn = id == MUSIC_TITLE_MUSIC.text() ? HOME_TUNE_FADES_IN : 0});
    if (!definition.looping) followWithTheMapMusic(id);
}

// Starts the map's music after the tune, so that there is no silence while the player looks at the result of
// a level.
void Sounds::followWithTheMapMusic(const std::string& tune) {
    if (!_tunesFollowed.insert(tune).second) return;
    _music.whenComplete(tune, guarded([this, tune] {
                            _tunesFollowed.erase(tune);
                            if (_wantedMusic.empty()) playSound(MUSIC_TITLE_MUSIC);
                        }));
}

void Sounds::stopMusic() {
    _wantedMusic.clear();
    _music.stopAll();
}

void Sounds::playMapMusic() {
    if (levelIsUp()) return;
    playUnlessPlaying(MUSIC_TITLE_MUSIC);
}

void Sounds::playLevelMusic() {
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(Singleton::user().currentLevelId());
    if (level) playAndRemember(trackOf(*level));
}

// If the track has variants, the same variant is played when the music resumes.
void Sounds::playAndRemember(std::string_view track) {
    _resumeMusic = choose(std::string(track)).id;
    playSound(_resumeMusic, {.multiple = false});
}

void Sounds::playUnlessPlaying(std::string_view track) {
    if (!_music.isPlaying(track)) return playSound(track, {.multiple = false});
    _wantedMusic = track;
}

void Sounds::playButtonPress(const rt::Event& press) {
    if (!_vignetteCooldown && !hasItsOwnSound(*press.target)) playSound(SOUND_BUTTON_PRESS);
}

void Sounds::onVignetteTriggered() {
    _vignetteCooldown = true;
    after(VIGNETTE_COOLDOWN, [this] { _vignetteCooldown = false; });
    playSound(SOUND_BUTTON_PRESS_VIGNETTE);
}

// ---- silence ----

bool Sounds::isMusicOn() const {
    return Singleton::gameSetting().musicOn();
}

bool Sounds::isSoundOn() const {
    return Singleton::gameSetting().soundOn();
}

void Sounds::toggleMusic() {
    _music.setMuted(!_music.muted());
    Singleton::gameSetting().setMusicOn(!_music.muted());
    if (!isMusicOn()) return;
    playUnlessPlaying(std::string(_wantedMusic));
    playMapMusic();
}

void Sounds::toggleSound() {
    _effects.setMuted(!_effects.muted());
    Singleton::gameSetting().setSoundOn(!_effects.muted());
}

void Sounds::deactivate() {
    _volumeRestore.cancel();
    for (rt::SoundGroup* each : {&_effects, &_music}) {
        each->pauseAll();
        each->setVolume(0);
    }
}

void Sounds::activate() {
    if (advertIsPlaying()) return;
    _effects.resumeAll();
    _music.resumeAll();
    _volumeRestore.cancel();
    _volumeRestore = after(SILENCE_AFTER_RETURN, [this] {
        _effects.setVolume(1);
        _music.setVolume(1);
    });
}

}  // namespace game
