/*
 * Lets a game run for a while, prints each sound with the time at which it starts, and saves the
 * recorded stereo samples as a WAV file.
 */
#include "Listening.h"

#include "runtime/sound/SoundSystem.h"

#include <fstream>

namespace shot {
namespace {

// Goes to the file byte for byte, so the order and sizes of the fields are the format. Each field
// lies on its natural alignment, which keeps padding out.
struct WavHeader {
    static constexpr std::uint16_t FLOATS = 3;

    // RIFF counts only what follows its size field, hence the 8 bytes less: 800 bytes of samples
    // give 44 - 8 + 800 = 836.
    explicit WavHeader(std::uint32_t bytes) : fileBytes(sizeof(WavHeader) - 8 + bytes), dataBytes(bytes) {}

    char riff[4] = {'R', 'I', 'F', 'F'};
    std::uint32_t fileBytes;
    char waveFormat[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    std::uint32_t formatBytes = 16;
    std::uint16_t encoding = FLOATS, channels = 2;
    std::uint32_t rate = rt::SAMPLE_RATE, bytesPerSecond = rt::SAMPLE_RATE * sizeof(rt::StereoSample);
    std::uint16_t bytesPerSample = sizeof(rt::StereoSample), bits = 32;
    char data[4] = {'d', 'a', 't', 'a'};
    std::uint32_t dataBytes;
};

void writeWav(std::span<const rt::StereoSample> samples, const std::string& path) {
    const WavHeader header(std::uint32_t(samples.size_bytes()));
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(&header), sizeof header);
    file.write(reinterpret_cast<const char*>(samples.data()), std::streamsize(samples.size_bytes()));
    if (!file.flush()) throw std::runtime_error("cannot write " + path);
}

}  // namespace

void listenTo(test::Game& game, double seconds, const std::string& wavFile) {
    auto& sound = game.runtime().get<rt::SoundSystem>();
    const auto now = [&] { return double(rt::sinceStart()) / 1000; };
    const double start = now();
    const auto ear = rt::make<test::Probe>();
    ear->on(sound, rt::SoundSystem::STARTED, [&](const rt::StartedSound& started) {
        std::printf("%7.3f %s\n", now() - start, started.id.c_str());
    });
    sound.startRecording();
    game.wait(seconds);
    writeWav(sound.takeRecording(), wavFile);
}

}  // namespace shot
