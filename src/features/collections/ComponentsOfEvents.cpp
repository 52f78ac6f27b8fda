// The connection between live events and the collections: events pay components as prizes.
#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/collections/rows/CollectibleRowActive.h"
#include "features/events/popups/RewardScreenEffect.h"
#include "features/rewards/Rewarder.h"
#include "services/player/Components.h"

namespace game {

bool ownsComponent(std::string_view name) {
    return Singleton::collectibleManager().hasComponentByName(name);
}

std::string collectibleOf(std::string_view component) {
    return ComponentConfigVO::get()->definitions.get(component).collectible_id;
}

// Called only when the chest opens. A component in the chest may have been chosen at random just before, so
// its picture cannot be loaded in advance.
void RewardScreenEffect::loadPicturesOf(Rewards rewards, std::function<void()> loaded) {
    while (!rewards.empty() && rewards.back().type != Rewarder::REWARD_COMPONENT) rewards.pop_back();
    if (rewards.empty()) return loaded();
    const std::string set = collectibleOf(rewards.back().name);
    rewards.pop_back();
    Singleton::mysteryBoxLoaderController().loadSetId(
        set, guarded([this, rewards, loaded] { loadPicturesOf(rewards, loaded); }));
}

rt::DisplayObject& RewardScreenOverlay::addRowOf(std::string_view component) {
    constexpr std::size_t PREFIX = 3;  // length of "C1-", before the key of the collectible
    auto& row = _sprite->add<CollectibleRowActive>(nullptr, CollectibleRowActive::Use::RewardAnimation);
    row.init(component.substr(std::min(PREFIX, component.size())));
    return row;
}

}  // namespace game
