#pragma once
#include "features/heist/play/HeistDoor.h"

namespace game {

class ParticleField;

// The wall of a vault: four doors behind a large one, the alarm, and the offer that Vossberg makes to a
// player he has caught. It plays the animations; HeistStage decides when.
class HeistDoorPickerElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "HeistDoorPickerElement";
    static constexpr rt::Message<> VAULT_DOOR_ANIMATION_START{"vaultDoorAnimationStart"};
    static constexpr rt::Message<> VAULT_DOOR_OPEN{"vaultDoorOpen"}, VAULT_DOOR_CLOSE{"vaultDoorClose"};
    static constexpr rt::Message<> VOSSBERG_HIT_COMPLETE{"vossbergHitComplete"};
    static constexpr int DOORS = 4;

    explicit HeistDoorPickerElement(const HeistManager&);

    // ---- the large door; while it moves, it cannot be opened or closed ----
    void openVaultDoor();
    void closeVaultDoor();
    void changeToCorrectSkin(bool golden);

    // ---- the four doors ----
    const std::array<HeistDoor*, DOORS>& doorList() const { return _doorList; }
    HeistDoor* doorPicked() const { return _doorPicked; }  // null until a door of this floor is picked
    void setPickedDoor(int id);
    void clearDoors();
    void redLightOverSelectedDoor(int id);  // also resets the other doors
    void setDoorInOpenState(int id) { _doorList[id]->setDoorInOpenState(); }

    // ---- the alarm, and Vossberg ----
    void turnOnRedLight();
    void turnOffRedLight();
    void showOffer(std::optional<int> price);  // no price: the player can only give up
    void hideOffer();
    ContainerButton& keepPlayingButton() const { return *_keepPlayingButton; }
    ContainerButton& keepPlayingLeaveButton() const { return *_keepPlayingLeaveButton; }
    void vossbergAnimationIdle();
    void vossbergAnimationHit();

    void burst(const rt::DisplayObject& at, std::initializer_list<rt::Name> particles);

private:
    void bind(rt::Binder&) override;
    void build() override;
    rt::Armature& addArmature(rt::Container& holder, std::string_view role) const;
    void startVault(rt::Name animation, rt::Action then);
    void playVault(rt::Name animation, rt::Action then);
    void endVault(bool isOpen);

    const HeistManager& _heist;
    std::array<HeistDoor*, DOORS> _doorList{};
    HeistDoor* _doorPicked = nullptr;
    bool _vaultMoves = false, _isGolden = false;

    rt::Container *_vaultDoor = nullptr, *_redLight = nullptr, *_vossbergArmatureHolder = nullptr;
    std::array<rt::Container*, DOORS> _doorContainers{};
    rt::Container *_keepPlayingContainer = nullptr, *_keepPlayingBackground = nullptr;
    ContainerButton *_keepPlayingButton = nullptr, *_keepPlayingLeaveButton = nullptr;
    rt::TextField* _keepPlayingAmount = nullptr;
    rt::Armature *_plainVault = nullptr, *_goldenVault = nullptr, *_vault = nullptr, *_vossberg = nullptr;
    ParticleField* _particles = nullptr;
    rt::Scope _vaultMotion{*this}, _alarm{*this};
};

}  // namespace game
