#include "runtime/sound/SoundSystem.h"

#include "data/Log.h"
#include "runtime/Runtime.h"

#include <SDL.h>

namespace rt {
namespace {

constexpr Logger LOG = getLogger("Sound");
constexpr int DEVICE_BUFFER = 1024;  // samples: 23 ms

void fillDeviceBuffer(void* mixer, Uint8* buffer, int bytes) {
    static_cast<Mixer*>(mixer)->render(
        {reinterpret_cast<StereoSample*>(buffer), bytes / sizeof(StereoSample)});
}

std::int64_t samplesSinceStart() {
    return rt::sinceStart() * SAMPLE_RATE / 1000;
}

}  // namespace

void SoundSystem::build() {
    EventDispatcher::build();
    if (!runtime().options().offScreen) openDevice();
}

void SoundSystem::ending() {
    if (!_device) return;
    SDL_CloseAudioDevice(_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void SoundSystem::openDevice() {
    auto mixer = std::make_unique<Mixer>();
    const SDL_AudioSpec wanted{.freq = SAMPLE_RATE,
                               .format = AUDIO_F32SYS,
                               .channels = 2,
                               .samples = DEVICE_BUFFER,
                               .callback = fillDeviceBuffer,
                               .userdata = mixer.get()};
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
        _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!_device) return LOG.warn("Playing without sound: %s", SDL_GetError());
    _mixer = std::move(mixer);
    SDL_PauseAudioDevice(_device, 0);
}

SoundGroup& SoundSystem::group(std::string_view name) {
    Ref<SoundGroup>& group = _groups[std::string(name)];
    if (!group) group = make<SoundGroup>(*this);
    return *group;
}

void SoundSystem::startRecording() {
    require(!_device, "what a loudspeaker plays cannot be recorded");
    _recording.clear();
    if (_mixer) return;
    _mixer = std::make_unique<Mixer>();
    for (const auto& [name, group] : _groups)
        for (const auto& playback : group->_playbacks) group->makeAudible(playback);
    _recordedUpTo = samplesSinceStart();
    everyMs(1, [this] { record(); });
}

std::vector<StereoSample> SoundSystem::takeRecording() {
    return std::exchange(_recording, {});
}

void SoundSystem::record() {
    const auto due = std::size_t(samplesSinceStart() - _recordedUpTo);
    _recordedUpTo += std::int64_t(due);
    _recording.resize(_recording.size() + due);
    _mixer->render(std::span(_recording).last(due));
}

}  // namespace rt
