// How a floor of the heist is played on the screen
//
// The vault opens, and the player picks a door. If it has a reward, the other doors open too, the reward
// flies to the loot, the vault closes, and the next floor begins. If it has the trap, Vossberg makes his
// offer. If the player pays, he is hit, his door is nailed up, and the player picks another one.
//
// HeistStateManager has decided and saved each step before it is shown here, so this object may be destroyed
// at any moment. A stage that is built later, even after a restart, continues from the run's current state.
#pragma once
#include "features/store/AbstractStoreObject.h"
#include "runtime/display/Container.h"

namespace game {

class HeistDoorPickerElement;
class HeistManager;
class HeistStateManager;

class HeistStage : public rt::Container {
public:
    static constexpr rt::Message<> NEXT_FLOOR{"heistNextFloor"};  // the vault has closed; the run continues

    HeistStage(HeistManager&, const rt::DisplayObject& rewardPosition);

    void begin();
    void chooseRandomDoor();  // ignored unless the player may pick now
    HeistDoorPickerElement& doorPicker() const { return *_wall; }

private:
    void build() override;
    void after(double seconds, rt::Action then);
    void openFloor();
    void letPick();
    void pick(int door);
    void celebrate();
    void revealOtherDoors();
    void flyReward();
    void putIntoLoot(rt::DisplayObject& reward);
    void closeFloor();
    void goOn();

    void springTrap();
    void showOffer();
    void pay();
    void nailUp();

    HeistManager& _heist;
    HeistStateManager& _run;
    const rt::DisplayObject& _rewardPosition;
    HeistDoorPickerElement* _wall = nullptr;
    rt::Scope _taps{*this}, _step{*this};
    std::optional<AbstractStoreObject> _offer;  // whose price the player sees
    bool _letsPick = false;
};

}  // namespace game
