// The clouds that cover the screen while an event's map opens or closes.
#include "features/events/maps/trail/MiniMapDisplayPopup.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/PopupLayer.h"
#include "services/ServicesManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/sound/Sounds.h"

namespace game {
namespace {

constexpr double SLIDE = 1, PAUSE = 0.5;

// Outlives the popup, and blocks touches until the clouds have parted.
class MiniMapClouds : public rt::Object {
public:
    static constexpr rt::Name NAME = "MiniMapClouds";

    void pass(rt::Action whenCovered) {
        Singleton::assetLoader().loadSceneAtOnce("worldTransition");
        Singleton::soundManager().playSound(Sounds::SOUND_WORLD_TRANSITION_CLOUDS);
        auto& sky = rt::runtime().stage().add<rt::Container>();
        sky.setName("minimapClouds");
        sky.setTouchable(false);
        for (int index = 0; index < MiniMapDisplayPopup::NUM_CLOUDS; ++index) addCloud(sky, index);
        after(SLIDE, std::move(whenCovered));
        after(2 * SLIDE + PAUSE, [lock = lockInput(), gone = rt::Weak(sky)]() mutable {
            lock.cancel();
            gone.with([](rt::Container& all) { all.dispose(); });
        });
    }

private:
    // Three clouds on each half of the stage, large enough to cover it.
    void addCloud(rt::Container& sky, int index) {
        constexpr int ROWS = MiniMapDisplayPopup::NUM_CLOUDS / 2;
        const rt::Size stage = rt::runtime().stage().size();
        const bool onTheLeft = index < ROWS;
        auto& cloud = sky.add<rt::Image>(Singleton::assetManager().getTexture("transition_cloud"));
        cloud.setScale(std::max(stage.width * 0.85f / cloud.width(), stage.height * 0.7f / cloud.height()));
        const float outside = onTheLeft ? -cloud.width() : stage.width;
        cloud.setPosition(outside, stage.height * (0.1f + 0.4f * float(index % ROWS)) - cloud.height() / 2);
        tween(cloud, SLIDE).x(stage.width * (onTheLeft ? 0.22f : 0.78f) - cloud.width() / 2);
        tween(cloud, SLIDE).x(outside).delay(SLIDE + PAUSE).ease(rt::ease::QuadIn);
    }
};

void setShown(BaseUIBuilderPopup& popup, bool shown) {
    popup.setVisible(shown);
    if (rt::DisplayObject* backdrop = rt::PopupLayer::current().overlayOf(popup)) backdrop->setVisible(shown);
}

}  // namespace

void MiniMapDisplayPopup::minimapTransition(BaseUIBuilderPopup& popup, Clouds clouds) {
    if (clouds == Clouds::Show) {
        popup.displayPopUp();
        setShown(popup, false);
    }
    Singleton::service<MiniMapClouds>().pass([behind = rt::Weak(popup), clouds] {
        behind.with([clouds](BaseUIBuilderPopup& it) {
            clouds == Clouds::Show ? setShown(it, true) : it.closePopUp(nullptr, NoTween);
        });
    });
}

}  // namespace game
