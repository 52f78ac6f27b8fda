#include "sound/Mp3.h"

#include "data/Errors.h"

#include <lame/lame.h>
#include <memory>

namespace pack {
namespace {

constexpr std::size_t MARGIN = 1152;  // samples: one frame

Samples withMargins(const Samples& loop) {
    Samples longer(loop.size() + 2 * MARGIN);
    for (std::size_t i = 0; i < longer.size(); ++i)
        longer[i] = loop[(i + MARGIN * (loop.size() - 1)) % loop.size()];
    return longer;
}

// The encoder's tag has two 12-bit numbers: how many samples a decoder drops at the start and at the end.
void dropMargins(std::string& mp3) {
    constexpr std::size_t COUNTS_IN_TAG = 21;
    auto* counts = reinterpret_cast<std::uint8_t*>(&mp3.at(mp3.find("LAME") + COUNTS_IN_TAG));
    const std::size_t both = (counts[0] << 16 | counts[1] << 8 | counts[2]) + (MARGIN << 12 | MARGIN);
    for (int i = 0; i < 3; ++i) counts[i] = std::uint8_t(both >> (16 - 8 * i));
}

}  // namespace

// The first frame is written last: it tells the decoder the exact length, without which no loop would close.
std::string encodeMp3(const Stereo& sound) {
    constexpr int QUALITY = 4;  // 0 is the best of 10
    const std::unique_ptr<lame_global_flags, int (*)(lame_t)> encoder(lame_init(), lame_close);
    lame_set_in_samplerate(encoder.get(), SAMPLE_RATE);
    lame_set_out_samplerate(encoder.get(), SAMPLE_RATE);
    lame_set_VBR(encoder.get(), vbr_default);
    lame_set_VBR_q(encoder.get(), QUALITY);
    if (lame_init_params(encoder.get()) < 0) throw rt::LoadError("the MP3 encoder does not start");

    std::string bytes(sound.size() * 2 + 16384, 0);
    auto* out = reinterpret_cast<unsigned char*>(bytes.data());
    const int capacity = int(bytes.size());
    int size = lame_encode_buffer_ieee_float(encoder.get(), sound.left.data(), sound.right.data(),
                                             int(sound.size()), out, capacity);
    if (size < 0) throw rt::LoadError("the MP3 encoder fails");
    size += lame_encode_flush(encoder.get(), out + size, capacity - size);
    lame_get_lametag_frame(encoder.get(), out, std::size_t(size));
    bytes.resize(std::size_t(size));
    return bytes;
}

// An encoder blurs a sudden start and a sudden end. So it is given a little of what comes before and after,
// and the decoder is told to leave that out.
std::string encodeLoop(const Stereo& loop) {
    std::string mp3 = encodeMp3({withMargins(loop.left), withMargins(loop.right)});
    dropMargins(mp3);
    return mp3;
}

}  // namespace pack
