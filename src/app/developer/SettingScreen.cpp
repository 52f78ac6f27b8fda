#include "app/developer/SettingScreen.h"

#include "features/navigation/UIManager.h"
#include "runtime/controls/Button.h"
#include "services/device/HostMachine.h"
#include "ui/popups/GenericPopup.h"

namespace game {
namespace {

constexpr float BUTTON_WIDTH = 420;

void queueThreePopups() {
    for (const char* place : {"First", "Second", "Third"})
        rt::make<GenericPopup>(place, "Three popups were queued at once. They come one by one.")
            ->pushToQueue();
}

void toggleNetwork() {
    HostMachine& device = HostMachine::instance();
    device.setNetworkLink(!device.hasNetworkLink());
}

}  // namespace

void SettingScreen::initialize() {
    _buttons = &add<rt::Group>(rt::Arrangement{.kind = rt::Arrangement::Vertical,
                                               .gap = 16,
                                               .hAlign = rt::HAlign::Center,
                                               .vAlign = rt::VAlign::Center});
    addButton("popupsButton", "Queue three popups", &queueThreePopups);
    addButton("shakeButton", "Shake the screen", [] { Singleton::uiManager().shakeScreen(0.01, 1); });
    addButton("networkButton", "Unplug or plug in the network", &toggleNetwork);
}

void SettingScreen::addButton(std::string_view name, std::string_view label, rt::Action action) {
    auto& button = _buttons->add<rt::Button>(label);
    button.setName(name);
    button.setWidth(BUTTON_WIDTH);
    tap(&button, std::move(action));
}

void SettingScreen::layout(rt::Size box) {
    _buttons->setSize(box.width, box.height);
}

}  // namespace game
