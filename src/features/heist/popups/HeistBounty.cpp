#include "features/heist/popups/HeistBounty.h"

#include "features/heist/HeistManager.h"
#include "features/heist/play/HeistFloorElement.h"
#include "features/rewards/Rewarder.h"
#include "runtime/controls/ScrollContainer.h"

namespace game {

void HeistBounty::fill(rt::ScrollContainer& list) {
    list.setOptions({.horizontal = false, .scrollBar = false});
    rt::Group& tiles = list.content();
    const float width = (list.width() - 5 * tiles.arrangement().gap) / TILES_IN_A_ROW - 0.1f;
    for (const RewardDef& reward : Singleton::heistManager().currentBounty())
        addTile(tiles, reward, "zivuzodedu_reward_element", width);
    tiles.invalidate();
}

RewardElement::Options HeistBounty::optionsFor(const RewardDef& reward, std::string_view layout) {
    RewardElement::Options options{.layout = layout};
    if (reward.type == Rewarder::REWARD_AVATAR) options.fixedAmount = amountText(1);
    if (reward.type == Rewarder::REWARD_COLLECTION_STICKER) options.fixedAmount = amountText(reward);
    return options;
}

RewardElement& HeistBounty::addTile(rt::Group& tiles, const RewardDef& reward, std::string_view layout,
                                    float width) {
    RewardElement::Options options = optionsFor(reward, layout);
    options.fixedScale = 0;
    auto& tile = tiles.add<RewardElement>(reward, std::move(options));
    tile.scaleToWidth(width);
    return tile;
}

void HeistBounty::showFloor(rt::Container& place, int floor) {
    auto& plate = place.add<HeistFloorElement>(Singleton::heistManager(), floor);
    plate.setCurrentVault();
    plate.alignPivot();
}

}  // namespace game
