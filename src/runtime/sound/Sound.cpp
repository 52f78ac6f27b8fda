#include "runtime/sound/Sound.h"

#include "data/Errors.h"

#include <mpg123.h>

namespace rt {

constexpr int FRAMES_BEFORE_A_SEEK = 12;  // an MP3 frame may need data from the frames before it

// The sound's bytes, as the file that the decoder expects.
struct SoundReader::Input {
    static ssize_t read(void* self, void* target, std::size_t wanted) {
        auto& reader = *static_cast<SoundReader*>(self);
        const std::size_t count = reader._sound._mp3.copy(static_cast<char*>(target), wanted, reader._offset);
        reader._offset += count;
        return ssize_t(count);
    }

    static off_t seek(void* self, off_t offset, int from) {
        auto& reader = *static_cast<SoundReader*>(self);
        const auto size = off_t(reader._sound._mp3.size());
        if (from != SEEK_SET) offset += from == SEEK_END ? size : off_t(reader._offset);
        if (offset < 0 || offset > size) return -1;
        reader._offset = std::size_t(offset);
        return offset;
    }
};

Sound Sound::fromMp3(StoredBytes bytes, std::string_view sourceName) {
    Sound sound;
    sound._mp3 = std::move(bytes);
    const SoundReader reader(sound);
    const off_t samples = mpg123_length(reader._decoder);
    if (samples <= 0) {
        const std::string place = ": byte " + std::to_string(reader._offset);
        throw LoadError(std::string(sourceName) + place + ": no MP3 sound was found");
    }
    sound._seconds = double(samples) / SAMPLE_RATE;
    return sound;
}

SoundReader::SoundReader(Sound sound) : _sound(std::move(sound)), _decoder(mpg123_new(nullptr, nullptr)) {
    require(_sound && _decoder, "a sound cannot be decoded");
    mpg123_param(_decoder, MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_GAPLESS | MPG123_SKIP_ID3V2, 0);
    mpg123_param(_decoder, MPG123_PREFRAMES, FRAMES_BEFORE_A_SEEK, 0);
    mpg123_format_none(_decoder);
    mpg123_format(_decoder, SAMPLE_RATE, MPG123_STEREO, MPG123_ENC_FLOAT_32);
    mpg123_param(_decoder, MPG123_FORCE_RATE, SAMPLE_RATE, 0);
    mpg123_replace_reader_handle(_decoder, Input::read, Input::seek, nullptr);
    mpg123_open_handle(_decoder, this);
}

SoundReader::~SoundReader() {
    mpg123_delete(_decoder);
}

std::size_t SoundReader::read(std::span<StereoSample> samples) {
    std::size_t count = 0;
    int status = MPG123_NEW_FORMAT;
    while (status == MPG123_NEW_FORMAT && count < samples.size()) {
        const auto rest = samples.subspan(count);
        std::size_t bytes = 0;
        status = mpg123_read(_decoder, rest.data(), rest.size_bytes(), &bytes);
        count += bytes / sizeof(StereoSample);
    }
    return count;
}

void SoundReader::seek(double seconds) {
    mpg123_seek(_decoder, off_t(seconds * SAMPLE_RATE), SEEK_SET);
}

}  // namespace rt
