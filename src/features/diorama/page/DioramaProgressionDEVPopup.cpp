#include "features/diorama/page/DioramaProgressionDEVPopup.h"

#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "features/diorama/page/ProgressionButton.h"
#include "features/navigation/UIManager.h"
#include "runtime/display/Quad.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {
namespace {

using namespace NotificationType;
using namespace PlumageUIUtil;

bool toolsAreOn() {
    return Singleton::localPersist().localData().dioramaTools;
}

void setStars(DioramaDEVController& controller, int stars) {
    controller.setUserStars(stars);
    bus().send(DIORAMA_SCREEN_FLOW_UPDATE, DioramaAnimationOrder::WIN_LEVEL_ANIMATION);
}

rt::Ref<rt::DisplayObject> numberInput(std::string_view text, rt::ScrollContainer& row) {
    const auto input = textInput({0, 0, 100, 48});
    input->setText(text);
    row.content().addChild(input);
    return input;
}

// Reads the number in a text input, corrects it, and writes it back.
int settle(const rt::Ref<rt::DisplayObject>& input, int (*understand)(int)) {
    const int number = understand(rt::Value(input.as<rt::TextInput>()->text()).toInt());
    input.as<rt::TextInput>()->setText(std::to_string(number));
    return number;
}

}  // namespace

DioramaDEVButtons::DioramaDEVButtons(rt::Ref<DioramaDEVController> controller, rt::DisplayObject& forceButton,
                                     rt::DisplayObject& menuButton, const ProgressionButton& owner)
    : _controller(std::move(controller)), _forceButton(forceButton), _owner(owner) {
    const bool developer = Singleton::user().devMenusEnabled();
    menuButton.setVisible(developer);
    _forceButton.setVisible(developer && toolsAreOn());
    if (!developer) return;
    on(bus(), DIORAMA_TOOLS_ON, [this] { _forceButton.setVisible(true); });
    on(bus(), DIORAMA_TOOLS_OFF, [this] { _forceButton.setVisible(false); });
    tap(&menuButton, [this] { rt::make<DioramaProgressionDEVPopup>(_controller)->addPopUp(); });
    tap(&_forceButton, [this] { setStars(*_controller, _owner.getStarsToUnlock()); });
}

void DioramaProgressionDEVPopup::build() {
    BasePopupDev::build();
    setBackgroundSkin(rt::make<rt::Quad>(1.f, 1.f, 0x2a1a78u));
    rt::ScrollContainer* rows = &addChild(scrollContainerWithVerticalLayout());
    rows->setPosition(2 * GAP, 2 * GAP);
    const auto newRow = [rows] { return &rows->content().addChild(scrollContainerWithHorizontalLayout()); };

    rt::ScrollContainer* row = newRow();
    labelWithText("Diorama Tools: ", row);
    createAndAddToggleSwitch(
        scope(), toolsAreOn(),
        [](bool selected) {
            Singleton::localPersist().edit([selected](LocalData& data) { data.dioramaTools = selected; });
            bus().send(selected ? DIORAMA_TOOLS_ON : DIORAMA_TOOLS_OFF);
        },
        row);

    labelWithText("Diorama stars: ", rows);
    _starStep = numberInput("0", *(row = newRow()));
    buttonWithLabelAndCallback(
        scope(), "+", [this] { changeStars(1); }, row);
    buttonWithLabelAndCallback(
        scope(), "-", [this] { changeStars(-1); }, row);
    buttonWithLabelAndCallback(
        scope(), "Reset current diorama",
        [this] {
            _controller->resetCurrentDiorama();
            needReload();
        },
        rows);
    buttonWithLabelAndCallback(
        scope(), "Reset All dioramas",
        [this] {
            _controller->resetAllDioramas();
            needReload();
        },
        rows);

    labelWithText("Go to X diorama: ", rows);
    _target = numberInput("1", *(row = newRow()));
    buttonWithLabelAndCallback(
        scope(), "Go to diorama",
        [this] {
            _controller->goToDiorama(settle(_target, [](int typed) { return std::max(typed, 1); }));
            needReload();
        },
        row);
    buttonWithLabelAndCallback(
        scope(), "Go to last diorama",
        [this] {
            _controller->goToLastDiorama();
            needReload();
        },
        rows);
    buttonWithLabelAndCallback(
        scope(), "Close", [this] { close(); }, rows);
    _note = labelWithText("Changes will apply on close", rows);
    _note->setVisible(false);
    bus().send(toolsAreOn() ? DIORAMA_TOOLS_ON : DIORAMA_TOOLS_OFF);
}

void DioramaProgressionDEVPopup::changeStars(int direction) {
    const int step =
        settle(_starStep, [](int typed) { return std::abs(std::clamp(typed, -1'000'000, 1'000'000)); });
    setStars(*_controller, _controller->getUserStars() + direction * step);
}

void DioramaProgressionDEVPopup::close() {
    if (_note->visible()) {
        Singleton::uiManager().resetMainScreen();
        bus().send(MAP_ACTIVATED);
    }
    removePopUp();
}

}  // namespace game
