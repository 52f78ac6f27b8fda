#include "ui/effects/Lightning.h"

#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {
namespace {

constexpr int FRAMES = 4;
constexpr float FRAMES_A_SECOND = 12;

std::vector<rt::Texture> framesOf(std::string_view color) {
    std::vector<rt::Texture> frames;
    for (int number = 1; number <= FRAMES; ++number)
        frames.push_back(Singleton::assetManager().getTexture(std::string(color) + std::to_string(number)));
    return frames;
}

}  // namespace

Lightning::Lightning(std::string_view color, Side side) : FrameClip(framesOf(color), FRAMES_A_SECOND) {
    if (side == Side::Right) reverse();
}

void Lightning::build() {
    FrameClip::build();
    setCurrentFrame(0);
    alignPivot();
}

}  // namespace game
