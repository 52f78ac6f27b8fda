// PNG, JPEG, WebP, GIF and compressed textures, which are recognised by their first bytes. Damaged pictures,
// and pictures larger than a texture can be, throw an rt::LoadError that names the source.
#pragma once
#include "runtime/paint/Texture.h"

namespace game {

rt::Bitmap decodePicture(std::string_view bytes, const std::string& sourceName);

// Reads only the size now. The pixels are read when the texture is first drawn, and after each loss of the
// graphics context. WebP pictures are decoded by the phone (WebP.h).
rt::Texture textureOfPicture(std::string bytes, float scale, const std::string& sourceName);

// A downloaded picture: the frames of an animated WebP, or the one frame of any other file.
struct Clip {
    std::vector<rt::Texture> frames;
    float fps = 0;  // 0 for a still picture

    bool moves() const { return fps > 0; }
};

// A clip that waits to be shown, perhaps for long. So its frames are kept as PNGs, which need about a tenth
// of the memory of their pixels. decodeClip may run on any thread, and throws if any frame is damaged.
struct DecodedClip {
    struct Still {
        std::string png;
        int milliseconds;
    };
    std::string bytes, sourceName;
    std::vector<Still> stills;  // empty if nothing moves; then `bytes` has the picture
};
DecodedClip decodeClip(std::string bytes, const std::string& sourceName);
Clip clipOf(DecodedClip);

}  // namespace game
