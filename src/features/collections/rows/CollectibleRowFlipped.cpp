#include "features/collections/rows/CollectibleRowFlipped.h"

#include "features/collections/CollectibleManager.h"
#include "features/collections/boxes/PrizeCycle.h"
#include "features/rewards/RewardElement.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"

namespace game {

// For one, two and three prizes: the group, and the prefix of the names of its parts.
constexpr std::pair<std::string_view, std::string_view> PRIZE_GROUPS[] = {
    {"onePrize", "opReward"}, {"twoPrize", "tpReward"}, {"threePrize", "thpReward"}};

void CollectibleRowFlipped::bind(rt::Binder& b) {
    CollectibleFace::bind(b);
    b.need("backBtn", _backBtn);
    b.need("descriptionTF", _descriptionTF);
    b.need("alsoClaimedText", _alsoClaimedText);
    b.need("collectionClaimed", _collectionClaimed);
}

void CollectibleRowFlipped::build() {
    CollectibleFace::build();
    tap(_backBtn, [this] { flip(); });
}

void CollectibleRowFlipped::init(std::string_view collectibleId) {
    takeCollectible(collectibleId);
    const bool isClaimed =
        CollectibleManager::hasComponents(_comps) && CollectibleManager::isMade(collectibleId);
    _descriptionTF->setText(localized(std::string(collectibleId).append("-desc")));
    _alsoClaimedText->setText(localized(isClaimed ? "quest_claimed" : "label_also"));
    _collectionClaimed->setVisible(isClaimed);
    setColourful(isClaimed);
    showPrizes(isClaimed ? Rewards() : _collectibleDef.rewards);
}

void CollectibleRowFlipped::showPrizes(const Rewards& prizes) {
    const std::size_t shown = std::min(prizes.size(), std::size(PRIZE_GROUPS));
    for (std::size_t i = 0; i < std::size(PRIZE_GROUPS); ++i)
        part(*_sprite, PRIZE_GROUPS[i].first).setVisible(i + 1 == shown);
    for (std::size_t i = 0; i < shown; ++i) {
        const std::string name = std::string(PRIZE_GROUPS[shown - 1].second).append(std::to_string(i + 1));
        RewardElement::showIcon(part<rt::Image>(*_sprite, name), prizes[i].asset);
        part<rt::TextField>(*_sprite, name + "TF").setText(amountText(prizes[i]));
    }
}

}  // namespace game
