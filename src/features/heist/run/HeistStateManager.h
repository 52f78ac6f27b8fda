// One run through the cellar, floor by floor
//
//     startHeist --> PickADoor --pick--> Win --goOn--> the next floor: PickADoor, or GoldenVault
//                        |                '-- after the last floor: over, and the loot is owed
//                        '-pick: the trap--> KeepPlaying --keepPlaying--> PostKeepPlaying --pick--> Win
//                                                 '--giveUp--> over, and the loot is lost
//
// This class decides, saves and sends notifications, and draws nothing. HeistPlayPopup shows the decisions at
// its own pace: it reads `currentState` when it is built, calls `pick` when a door is tapped, shows the
// result, and then calls `goOn`. The notification of a state has the state's id as its name, and is sent
// before the state is shown: "heistSetKeepPlayingState" comes before the trap jumps out.
//
// Every step is saved as soon as it is decided, not when it has been shown. So a game that is closed in the
// middle of an animation continues after it: on the next floor after a win, at the offer to play on after the
// trap, and at the second pick once the player has paid. Closing the game neither repeats a reward nor avoids
// the trap.
#pragma once
#include "features/heist/run/HeistPersistable.h"
#include "features/store/AbstractStoreObject.h"

namespace game {

enum class HeistState { None, PickADoor, GoldenVault, PostKeepPlaying, Win, KeepPlaying };

class HeistStateManager : public rt::Object {
public:
    using State = HeistState;
    static std::string_view stateId(State);  // "heistSetPickADoorState"; empty for None
    static constexpr int DOORS = 4;

    explicit HeistStateManager(HeistManager& manager) : _heist(manager) {}

    State currentState() const { return _state; }
    bool isOpen() const { return _state != State::None; }
    HeistPersistable& heistPersistable() const { return *_record; }

    // ---- a floor ----
    bool awaitsPick() const;
    bool canPick(int door) const;             // 0 to 3; never the one that is nailed up
    std::optional<RewardDef> pick(int door);  // no value: the trap. Also adds a reward to the bounty.
    // The door that was picked last on this floor; -1 if none was.
    int doorPicked() const { return _doorPicked; }

    struct OtherDoor {
        int door;
        std::optional<RewardDef> reward;  // no value: the trap was here
    };
    // After a win: the doors that were not picked, in the order in which they open.
    const std::vector<OtherDoor>& otherDoors() const { return _otherDoors; }

    // ---- after the trap ----
    std::optional<AbstractStoreObject> offer() const;  // show its price(); no value: only giving up is left
    // Takes the price of `shown`, even if a new offer would cost more by now. `answer` is called exactly
    // once. False: nothing was paid, and the offer stays.
    void keepPlaying(const AbstractStoreObject& shown, rt::Function<void(bool paid)> answer = nullptr);

    // ---- continuing and leaving ----
    bool goOn();           // in Win. False: it was the last floor; call showHeistEnd()
    void giveUp();         // in KeepPlaying
    void leaveWithLoot();  // only before a pick. Sets the current floor back by one, because it was not won

    // ---- for the manager ----
    void begin();
    void end();
    void recover(const HeistPersistable::Record&);

private:
    void build() override;
    void enter(State);
    void enterFloor();
    void drawFloorRewards();
    void decideOtherDoors(int nailedUp);
    void onPaid(int price);

    HeistManager& _heist;
    rt::Ref<HeistPersistable> _record;
    State _state = State::None;
    int _doorPicked = -1;
    std::vector<OtherDoor> _otherDoors;
    bool _isPaying = false;
};

}  // namespace game
