#include "runtime/sound/SoundGroup.h"

#include "runtime/Runtime.h"
#include "runtime/sound/SoundSystem.h"

namespace rt {
namespace {

// If copies of a sound start together, only the first is played, because the sum would be too loud. Copies
// that follow each other closely, like the blasts of the end bonus, are played more softly.
constexpr Milliseconds HEARD_AS_ONE = 25;
constexpr float CROWD_THINS_IN = 300;  // milliseconds

}  // namespace

void SoundGroup::add(std::string_view id, Sound sound) {
    _sounds.insert_or_assign(std::string(id), std::move(sound));
}

void SoundGroup::play(std::string_view id, PlayOptions options) {
    const auto sound = _sounds.find(id);
    if (sound == _sounds.end()) return;
    options.volume = options.volume > 0 ? std::min(options.volume, 1.0f) : 0;
    if (isPlaying(id) && !options.restart) {
        for (Playback& playback : _playbacks)
            if (playback.id == id) playback.options.volume = options.volume;
        return steerAll();
    }
    const auto latest = std::ranges::find(_playbacks.rbegin(), _playbacks.rend(), id, &Playback::id);
    float crowd = 1;
    if (latest != _playbacks.rend()) {
        const Milliseconds gap = sinceStart() - latest->startedAt;
        if (gap < HEARD_AS_ONE) return;
        if (!options.looping) crowd += latest->crowd * std::exp(-float(gap) / CROWD_THINS_IN);
    }
    if (!options.overlap) stop(id);

    Playback& playback = _playbacks.emplace_back(_system.newVoice(), sound->first, sound->second, options,
                                                 crowd, sinceStart());
    awaitCompletion(playback);
    makeAudible(playback);
    _system.send(SoundSystem::STARTED, {sound->first, controlsOf(playback).gain});
}

bool SoundGroup::isPlaying(std::string_view id) const {
    return std::ranges::find(_playbacks, id, &Playback::id) != _playbacks.end();
}

void SoundGroup::whenComplete(std::string_view id, Action once) {
    if (has(id)) _awaiting[std::string(id)].push_back(std::move(once));
}

void SoundGroup::stop(std::string_view id) {
    for (const Playback& playback : _playbacks)
        if (playback.id == id) silence(playback);
    std::erase_if(_playbacks, [id](const Playback& playback) { return playback.id == id; });
}

void SoundGroup::stopAll() {
    for (const Playback& playback : _playbacks) silence(playback);
    _playbacks.clear();
}

void SoundGroup::pauseAll() {
    for (Playback& playback : _playbacks) {
        if (!playback.pausedAt) playback.pausedAt = sinceStart();
        playback.completion.cancel();
    }
    steerAll();
}

void SoundGroup::resumeAll() {
    for (Playback& playback : _playbacks) {
        if (!playback.pausedAt) continue;
        playback.startedAt += sinceStart() - *playback.pausedAt;
        playback.pausedAt.reset();
        awaitCompletion(playback);
    }
    steerAll();
}

void SoundGroup::setMuted(bool muted) {
    _muted = muted;
    steerAll();
}

void SoundGroup::setVolume(float volume) {
    _volume = volume;
    steerAll();
}

void SoundGroup::awaitCompletion(Playback& playback) {
    if (playback.options.looping) return;
    const Milliseconds endsAt = playback.startedAt + std::llround(playback.sound.seconds() * 1000);
    playback.completion = afterMs(std::max<Milliseconds>(endsAt - sinceStart(), 0),
                                  [this, voice = playback.voice] { complete(voice); });
}

// Does not stop the voice: the audio device is a little behind the clock, and still plays the end.
void SoundGroup::complete(Mixer::VoiceId voice) {
    const auto playback = std::ranges::find(_playbacks, voice, &Playback::voice);
    const auto awaiting = _awaiting.extract(playback->id);
    _playbacks.erase(playback);
    if (!awaiting) return;
    for (const Action& action : awaiting.mapped()) action();
}

void SoundGroup::silence(const Playback& playback) {
    playback.completion.cancel();
    if (Mixer* mixer = _system.mixer()) mixer->stop(playback.voice);
}

void SoundGroup::makeAudible(const Playback& playback) {
    Mixer* mixer = _system.mixer();
    if (!mixer) return;
    const double played = double(playback.pausedAt.value_or(sinceStart()) - playback.startedAt) / 1000;
    mixer->start(playback.voice, playback.sound, controlsOf(playback),
                 std::fmod(played, playback.sound.seconds()), playback.options.fadeIn - played);
}

void SoundGroup::steerAll() {
    Mixer* mixer = _system.mixer();
    if (!mixer) return;
    for (const Playback& playback : _playbacks) mixer->steer(playback.voice, controlsOf(playback));
}

Mixer::Controls SoundGroup::controlsOf(const Playback& playback) const {
    return {.gain = _muted ? 0 : playback.options.volume * _volume / std::sqrt(playback.crowd),
            .looping = playback.options.looping,
            .paused = playback.pausedAt.has_value()};
}

}  // namespace rt
