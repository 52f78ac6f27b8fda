#include "ui/popups/UIBuilderPopup.h"

#include "ui/effects/particles/ParticleField.h"

namespace game {

void UIBuilderPopup::bind(rt::Binder& b) {
    BaseUIBuilderPopup::bind(b);
    const auto bindBackgrounds = [&b](ModeBackgrounds& modes, const std::string& suffix) {
        b.maybe("quadSprite" + suffix, modes.quadSprite);
        b.maybe("zelvinMode" + suffix, modes.zelvinMode);
        b.maybe("orderFulfillmentMode" + suffix, modes.orderFulfillmentMode);
        b.maybe("vessaMode" + suffix, modes.vessaMode);
        b.maybe("bossMode" + suffix, modes.bossMode);
        b.maybe("quillonMode" + suffix, modes.quillonMode);
        b.maybe("krzdMode" + suffix, modes.krzdMode);
        b.maybe("bibboMode" + suffix, modes.bibboMode);
    };
    bindBackgrounds(_backgrounds, "");
    bindBackgrounds(_hardBackgrounds, "Hard");
}

ParticleField& UIBuilderPopup::addParticleField() {
    _particleField = &_sprite->add<ParticleField>();
    _particleField->run(ParticleField::POPUP);
    return *_particleField;
}

}  // namespace game
