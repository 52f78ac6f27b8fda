#pragma once
#include "data/formats/StoredBytes.h"

#include <span>

struct mpg123_handle_struct;

namespace rt {

inline constexpr int SAMPLE_RATE = 44100;

struct StereoSample {
    float left = 0, right = 0;
};

// A recorded sound. It stays compressed in memory, copies share it, and any thread may use it.
class Sound {
public:
    Sound() = default;
    static Sound fromMp3(StoredBytes, std::string_view sourceName);  // throws a LoadError

    explicit operator bool() const { return bool(_mp3); }
    double seconds() const { return _seconds; }

private:
    friend class SoundReader;
    StoredBytes _mp3;
    double _seconds = 0;
};

// Decodes a sound while it is heard. The silence that the format adds at both ends is left out, so a loop
// repeats without a gap. Damaged data ends the sound early.
class SoundReader {
public:
    SoundReader(Sound);
    SoundReader(const SoundReader&) = delete;
    ~SoundReader();

    std::size_t read(std::span<StereoSample>);  // fills the span, except at the end; returns the count
    void seek(double seconds);

private:
    friend class Sound;
    struct Input;

    Sound _sound;
    std::size_t _offset = 0;
    mpg123_handle_struct* _decoder;
};

}  // namespace rt
