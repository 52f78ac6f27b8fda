#include "ui/boardview/EffectTools.h"

#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/sound/SoundNotification.h"
#include "ui/effects/particles/ParticleCommons.h"

namespace game {

rt::Ref<rt::Image> centredImage(std::string_view textureName, rt::Point at) {
    auto image = rt::make<rt::Image>(Singleton::assetManager().getTexture(textureName));
    image->alignPivot();
    image->setPosition(at);
    return image;
}

rt::Ref<rt::FrameClip> clipOf(std::string_view prefix, float fps) {
    return rt::make<rt::FrameClip>(Singleton::assetManager().getTextures(prefix), fps);
}

rt::Action removalOf(rt::DisplayObject& object) {
    return [object = rt::Weak<rt::DisplayObject>(object)] {
        object.with([](rt::DisplayObject& found) { found.removeFromParent(); });
    };
}

float randomBetween(float low, float high) {
    return float(ParticleCommons::instance().random.between(low, high));
}

rt::Color juiceColorOf(Color color) {
    constexpr rt::Color JUICES[] = {0xf32750, 0x78cf22, 0x356bf7, 0xffcf1c, 0x9d3fe6, 0xff9722};
    return isMatchColor(color) ? JUICES[int(color) - int(Color::RED)] : rt::WHITE;
}

rt::Name inColor(std::string_view prefix, Color color) {
    return rt::Name::of(std::string(prefix).append(nameOf(color)));
}

void playSound(rt::Name name, Playing playing) {
    if (name.empty()) return;
    bus().send(SoundNotification::MESSAGE, {.soundName = name.text(),
                                            .soundMultiple = playing.multiple,
                                            .soundInterruptable = playing.interruptable});
}

}  // namespace game
