#pragma once
#include "features/rewards/RewardDef.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class Armature;
}

namespace game {

class HeistManager;
class RewardElement;

// A small door in the wall of a vault, and what stands behind it. It creaks open in green or red light, shows
// its reward or the trap, and can be nailed up.
class HeistDoor : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "HeistDoor";
    static constexpr rt::Message<> DOOR_OPEN{"doorOpen"}, DOOR_CLOSE{"doorClose"};
    static constexpr rt::Message<> DOOR_BARRICADE{"doorBarricade"};
    static constexpr rt::Message<> VOSSBERG_SHOWED{"vossbergShowed"};  // the trap has jumped out
    static constexpr std::string_view VOSSBERG_REWARD = "vossberg";
    enum class State { Closed, Open, Barricaded };

    HeistDoor(const HeistManager&, int doorId);

    int doorId() const { return _doorId; }
    State state() const { return _state; }
    bool isPicked = false;  // a picked door shows its reward or trap larger
    ContainerButton& doorButton() const { return *_doorButton; }

    // ---- what is behind the door ----
    void addReward(const std::optional<RewardDef>&);                           // no value: the trap
    rt::DisplayObject* rewardElement() const { return _rewardElement.get(); }  // null: nothing there
    const std::string& rewardName() const { return _rewardName; }

    // ---- opening and closing ----
    void changeToCorrectSkin(bool golden);
    void animationDoorGreenOpen();
    void animationDoorRedOpen();
    void animationDoorCloseIdle();  // closed, without an animation
    void setDoorInOpenState();      // shows the door open at once, with the trap behind it
    void barricadeDoorAnimation();
    void clearDoorAnimation();  // resets the door for a new floor

    void turnOffLights();
    void turnOnGreenLight();
    void turnOnRedLight();

private:
    void bind(rt::Binder&) override;
    void build() override;
    rt::Armature& addArmature(std::string_view role);
    void play(rt::Name animation, rt::Action then);
    void open(rt::Name opening, rt::Name idle);
    void stayOpen(rt::Name idle);
    void placeBehind(rt::Ref<rt::DisplayObject>);
    rt::Ref<RewardElement> makeReward(const RewardDef&);
    rt::Ref<rt::Armature> makeTrap();
    void removeReward();
    void showReward();
    void hideReward();
    double quickly() const;

    const HeistManager& _heist;
    int _doorId;
    State _state = State::Closed;
    std::string _rewardName;
    rt::Weak<rt::DisplayObject> _rewardElement;
    RewardElement* _reward = nullptr;  // the same object as _rewardElement; null for the trap

    ContainerButton* _doorButton = nullptr;
    rt::Image* _lightBackground = nullptr;
    rt::DisplayObject *_greenLight = nullptr, *_redLight = nullptr, *_rewardPlaceHolder = nullptr;
    rt::Armature *_plainDoor = nullptr, *_goldenDoor = nullptr, *_door = nullptr, *_planks = nullptr;
    rt::Scope _motion{*this}, _behind{*this};
};

}  // namespace game
