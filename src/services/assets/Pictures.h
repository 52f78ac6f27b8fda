// PNG, JPEG, WebP, GIF and compressed textures, told apart by their first bytes. Damage, and a side longer
// than a texture's, are thrown as an rt::LoadError that names the source.
#pragma once
#include "runtime/paint/Texture.h"

namespace game {

rt::Bitmap decodePicture(std::string_view bytes, const std::string& sourceName);

// Reads only the size now, and the pixels when they are first drawn and after each loss of the graphics
// context. WebP goes to the phone's decoder.
rt::Texture textureOfPicture(std::string bytes, float scale, const std::string& sourceName);

// What a downloaded picture shows: an animated WebP frame after frame, and any other file all the time.
struct Clip {
    std::vector<rt::Texture> frames;
    float fps = 0;  // 0 for a picture that stands still

    bool moves() const { return fps > 0; }
};

// Its frames, which any thread may decode. Any damage is found now. Few clips are seen soon, so each frame is
// packed again: it takes a tenth of its pixels.
struct DecodedClip {
    struct Still {
        std::string png;
        int milliseconds;
    };
    std::string bytes, sourceName;
    std::vector<Still> stills;  // none for a picture that stands still
};
DecodedClip decodeClip(std::string bytes, const std::string& sourceName);
Clip clipOf(DecodedClip);

}  // namespace game
