#include "features/level/screen/ParticleTestControl.h"

#include "services/Singleton.h"
#include "ui/PartButton.h"
#include "ui/boardview/GameView.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

void ParticleTestControl::build() {
    ScrollContainerList::build();
    setName("ParticleTestControl");
    const float width = LayoutUtils::stageWidth(), height = LayoutUtils::stageHeight();
    setSize(width / 3, 0.9f * height);
    addPad(0.05f * height, "CLOSE", [this] { removeFromParent(); });
    for (const rt::Name preset : Singleton::particleEffects().getPresetKeys())
        addPad(height / 30, preset.text(), [preset, at = rt::Point{width / 2, height / 4}] {
            Singleton::particleEffects().executePresetEffects(GameView::particleField(), at, {preset});
        });
}

void ParticleTestControl::addPad(float height, std::string_view label, rt::Action action) {
    content()
        .add<PartButton>(0.3f * LayoutUtils::stageWidth(), height, label, std::move(action))
        .setName(label);
}

}  // namespace game
