#include "board/model/Modifier.h"

#include "board/definitions/GameObjectType.h"
#include "data/Errors.h"

namespace game {
namespace {

constexpr std::array<rt::Name, MODIFIER_TYPE_COUNT> NAMES{
    rt::Name(),
    GameObjectType::CAGE_MOD,
    GameObjectType::SPINACH,
    GameObjectType::CHOCOLATE_MODIFIER,
    GameObjectType::CRYO_CHAMBER,
    "morph_modifier",
};

}  // namespace

rt::Name nameOf(ModifierType type) {
    return NAMES[std::size_t(type)];
}

ModifierType modifierTypeNamed(rt::Name name) {
    for (const auto type :
         {ModifierType::CAGE, ModifierType::SPINACH, ModifierType::CHOCOLATE, ModifierType::CRYO_CHAMBER})
        if (nameOf(type) == name) return type;
    throw rt::LoadError(std::string("Invalid modifier type: ") + name.text());
}

}  // namespace game
