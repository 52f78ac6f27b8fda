#pragma once
#include "features/collections/rows/CollectibleRowBase.h"

namespace game {

// The back of a row: the collectible's description, and the rewards for making it.
class CollectibleRowFlipped : public CollectibleFace {
public:
    explicit CollectibleRowFlipped(std::function<void()> onFlip)
        : CollectibleFace("CollectibleRowFlipped", "collection_row_flipped", std::move(onFlip)) {}

    void init(std::string_view collectibleId);

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showPrizes(const Rewards&);

    rt::Container* _backBtn = nullptr;
    rt::TextField *_descriptionTF = nullptr, *_alsoClaimedText = nullptr;
    rt::DisplayObject* _collectionClaimed = nullptr;
};

}  // namespace game
