#include "runtime/sound/Mixer.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace rt {
namespace {

constexpr std::size_t BLOCK = 256;
constexpr std::size_t MOST_VOICES = 48;
constexpr float GLIDE_PER_SAMPLE = 1 / (0.12f * SAMPLE_RATE);

constexpr float LIMITER_THRESHOLD = 0.8f;
constexpr float LIMITER_ATTACK = 1 / (0.001f * SAMPLE_RATE);
constexpr float LIMITER_RELEASE = 1 / (0.25f * SAMPLE_RATE);

// Soft clipping: the limiter is too slow for sudden peaks, so this bends them to below 1.
float rounded(float sample) {
    constexpr float ROOM = 1 - LIMITER_THRESHOLD;
    const float excess = std::abs(sample) - LIMITER_THRESHOLD;
    if (excess <= 0) return sample;
    return std::copysign(LIMITER_THRESHOLD + ROOM * excess / (excess + ROOM), sample);
}

}  // namespace

void Mixer::start(VoiceId id, const Sound& sound, Controls controls, double fromSeconds,
                  double fadeInSeconds) {
    std::list<Voice> fresh;
    // A loop always fades in. Its recording begins with the echo of its own last notes, so that it repeats
    // without a gap. Without the fade, this echo would set in abruptly when the loop is started, and click.
    const bool fadesIn = controls.paused || controls.looping || fadeInSeconds > 0;
    Voice& voice = fresh.emplace_back(id, controls, fadesIn ? 0 : controls.gain, sound);
    if (fromSeconds > 0) voice.reader.seek(fromSeconds);
    if (fadeInSeconds > 0) voice.fadeInPerSample = float(1 / (fadeInSeconds * SAMPLE_RATE));

    const std::lock_guard guard(_mutex);
    _voices.remove_if([](const Voice& old) { return old.ended; });
    if (_voices.size() < MOST_VOICES || controls.looping) _voices.splice(_voices.end(), fresh);
}

void Mixer::steer(VoiceId id, Controls controls) {
    const std::lock_guard guard(_mutex);
    for (Voice& voice : _voices)
        if (voice.id == id) voice.controls = controls;
}

void Mixer::stop(VoiceId id) {
    const std::lock_guard guard(_mutex);
    for (Voice& voice : _voices)
        if (voice.id == id) voice.stopped = true;
}

void Mixer::render(std::span<StereoSample> samples) {
    std::ranges::fill(samples, StereoSample{});
    const std::lock_guard guard(_mutex);
    for (Voice& voice : _voices)
        for (std::size_t at = 0; at < samples.size(); at += BLOCK)
            voice.addTo(samples.subspan(at, std::min(BLOCK, samples.size() - at)));
    limit(samples);
}

void Mixer::Voice::addTo(std::span<StereoSample> sum) {
    if (stopped && gain == 0) ended = true;
    if (ended || (controls.paused && gain == 0)) return;

    std::array<StereoSample, BLOCK> block;
    const auto own = std::span(block).first(sum.size());
    std::size_t count = reader.read(own);
    if (count < own.size() && controls.looping) {
        reader.seek(0);
        count += reader.read(own.subspan(count));
    }
    ended = count < own.size();

    const float wanted = wantedGain();
    if (gain >= wanted) fadeInPerSample = 0;
    const float rise = fadeInPerSample > 0 ? fadeInPerSample : GLIDE_PER_SAMPLE;
    for (std::size_t i = 0; i < count; ++i) {
        gain = std::clamp(wanted, gain - GLIDE_PER_SAMPLE, gain + rise);
        sum[i].left += own[i].left * gain;
        sum[i].right += own[i].right * gain;
    }
}

void Mixer::limit(std::span<StereoSample> samples) {
    for (StereoSample& sample : samples) {
        const float peak = std::max({std::abs(sample.left), std::abs(sample.right), LIMITER_THRESHOLD});
        const float allowed = LIMITER_THRESHOLD / peak;
        _limiterGain +=
            (allowed - _limiterGain) * (allowed < _limiterGain ? LIMITER_ATTACK : LIMITER_RELEASE);
        sample = {rounded(sample.left * _limiterGain), rounded(sample.right * _limiterGain)};
    }
}

}  // namespace rt
