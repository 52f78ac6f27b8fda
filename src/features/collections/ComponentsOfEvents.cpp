// What live events ask of the collections: components are prizes there.
#include "features/collections/CollectibleManager.h"
#include "features/collections/rows/CollectibleRowActive.h"
#include "features/events/popups/RewardScreenEffect.h"
#include "services/player/Components.h"

namespace game {

bool ownsComponent(std::string_view name) {
    return Singleton::collectibleManager().hasComponentByName(name);
}

std::string collectibleOf(std::string_view component) {
    return ComponentConfigVO::get()->definitions.get(component).collectible_id;
}

rt::DisplayObject& RewardScreenOverlay::addRowOf(std::string_view component) {
    constexpr std::size_t PREFIX = 3;  // before its collectible's key
    auto& row = _sprite->add<CollectibleRowActive>(nullptr, CollectibleRowActive::Use::RewardAnimation);
    row.init(component.substr(std::min(PREFIX, component.size())));
    return row;
}

}  // namespace game
