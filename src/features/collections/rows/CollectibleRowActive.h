#pragma once
#include "features/collections/rows/CollectibleRowBase.h"

namespace game {

// The front of a row. Its button makes the collectible once the player has all components.
class CollectibleRowActive : public CollectibleRowBase {
public:
    static constexpr rt::Name NAME = "CollectibleRowActive";
    enum class Use { InAList, RewardAnimation };  // RewardAnimation: no buttons, but a count of components

    explicit CollectibleRowActive(std::function<void()> onFlip = nullptr, Use use = Use::InAList)
        : CollectibleRowBase(NAME, "collection_row_active", std::move(onFlip)), _use(use) {}

    void init(std::string_view collectibleId) override;
    double animateUnlock(std::string_view componentId);  // returns after how many seconds it is over

private:
    void bind(rt::Binder&) override;
    void build() override;
    void toggleHelp(std::size_t slot);
    void craft();
    void celebrate(const Rewards& granted) const;

    Use _use;
    rt::Container *_infoBtn = nullptr, *_craftBtn = nullptr;
    rt::DisplayObject* _madeRosette = nullptr;
    rt::TextField* _actionTF = nullptr;
};

}  // namespace game
