#include "features/title/LightString.h"

#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {
namespace {

// Measured in the drawing "title_wire".
constexpr float ARC_WIDTH = 640;
constexpr float HOOK_Y = 14;
constexpr float SAG = 46;

constexpr int BULBS_PER_ARC = 8;
constexpr std::string_view BULBS[] = {"title_bulb_yellow", "title_bulb_red", "title_bulb_blue",
                                      "title_bulb_green"};
constexpr float SWAY = rt::radians(9);
constexpr double SWAY_SECONDS = 1.7;
constexpr double PULSE_SECONDS = 0.8;
constexpr double LAG_SECONDS = 0.27;  // from each bulb to the next

rt::Image& addPicture(rt::Container& parent, std::string_view texture) {
    return parent.add<rt::Image>(Singleton::assetManager().getTexture(texture));
}

}  // namespace

void LightString::build() {
    Container::build();
    const int arcsEachSide = int(std::ceil((_width / ARC_WIDTH - 1) / 2 - 0.01f));
    for (int arc = -arcsEachSide; arc <= arcsEachSide; ++arc) addArc((float(arc) - 0.5f) * ARC_WIDTH);
}

void LightString::addArc(float left) {
    addPicture(*this, "title_wire").setX(left);
    for (int bulb = 1; bulb <= BULBS_PER_ARC; ++bulb) {
        const float along = float(bulb) / (BULBS_PER_ARC + 1);
        addBulb({left + along * ARC_WIDTH, HOOK_Y + 4 * SAG * along * (1 - along)});
    }
}

void LightString::addBulb(rt::Point at) {
    auto& socket = add<rt::Container>();
    socket.setPosition(at);
    rt::Image& light = addPicture(socket, "soft_light");
    light.alignPivot();
    light.setY(18);
    addPicture(socket, BULBS[_bulbs % std::size(BULBS)]).alignPivot(0.5f, 0.08f);

    const double lag = LAG_SECONDS * _bulbs++;
    socket.setRotation(-SWAY);
    tween(socket, SWAY_SECONDS).rotation(SWAY).ease(rt::ease::SineInOut).yoyo().endless().startAt(lag);
    light.setScale(0.5f);
    light.setAlpha(0.55f);
    tween(light, PULSE_SECONDS).scale(1.05f).alpha(1).ease(rt::ease::SineInOut).yoyo().endless().startAt(lag);
}

}  // namespace game
