// The animated parts of the heist: "HeistConfig" names the skeleton for each. A skeleton's origin is in its
// middle, except for Vossberg with his offer, whose origin is at his feet.
#pragma once
#include "runtime/rig/Armature.h"

namespace game {

class HeistManager;

namespace HeistArmatureTypes {

inline constexpr std::string_view VAULT_DOOR = "vaultDoor", VAULT_DOOR_GOLD = "vaultDoorGold";
inline constexpr std::string_view IN_DOOR_VAULT = "inDoorsVault", IN_DOOR_VAULT_GOLD = "inDoorsVaultGold";
inline constexpr std::string_view IN_DOOR_VAULT_LOSE = "inDoorLose";  // the trap
inline constexpr std::string_view WOOD_ANIMATION = "woodPlankAnim";   // nails a door up
inline constexpr std::string_view KEEP_PLAYING = "keepPlaying";       // Vossberg makes his offer, or is hit

}  // namespace HeistArmatureTypes

// The rig of the season's skin, or the usual rig until the skin is downloaded.
rt::Ref<rt::Armature> makeHeistArmature(const HeistManager&, std::string_view type);

}  // namespace game
