#include "features/level/round/TransMachineRemote.h"

#include "board/model/GameObjectUtil.h"
#include "board/pieces/classes/TransMachineObject.h"
#include "board/session/Board.h"
#include "services/Singleton.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/NotificationType.h"
#include "services/bus/TutorialNotifications.h"

namespace game {
namespace {

void pointAt(Cell target) {
    const rt::Value cells = rt::Value::array({target.position()});
    GameCommandDispatcher& tutorial = Singleton::gameCommandDispatcher();
    tutorial.executeCommand(GameCommand{"hideNarration"});
    tutorial.executeCommand(GameCommand{"hideOverlay"});
    tutorial.executeCommand(GameCommand{
        "showOverlay", rt::Value::object({{"type", "board"}, {"objects", cells}, {"not_clickable", cells}})});
}

}  // namespace

void TransMachineRemote::build() {
    Object::build();
    on(bus(), NotificationType::TRANS_MACHINE_FIRE_MOLECULE_FTUE, [this] { fireMoleculeFTUE(); });
    on(bus(), NotificationType::EDITOR_UPDATE_ALL_TRANS_MACHINES,
       [this](const rt::Value& settings) { updateAll(settings); });
}

void TransMachineRemote::fireMoleculeFTUE() {
    for (GameObject* machine : GameObjectUtil::findAll(GameObjectType::TRANS_MACHINE, _board))
        if (const std::optional<Cell> target = TransMachineObject::fireMoleculeFTUE(*machine))
            pointAt(*target);
}

// Values that are missing in the settings stay unchanged.
void TransMachineRemote::updateAll(const rt::Value& settings) {
    for (GameObject* machine : GameObjectUtil::findAll(GameObjectType::TRANS_MACHINE, _board)) {
        rt::Value merged = machine->data().isRecord() ? machine->data().toValue() : rt::Value::object();
        for (const auto& [key, value] : settings.members()) merged.set(key, value);
        machine->setData(_settings.keep(merged));
        machine->showChange();
    }
}

}  // namespace game
