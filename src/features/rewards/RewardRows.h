// Small arrangements of rewards, for other features' popups.
#pragma once
#include "features/rewards/RewardElement.h"

namespace game {

// Replaces the content of `box` with rewards, in one row or, if there are more than five, in two. They fill
// the area that the old content covered.
void arrangeRewards(rt::Container& box, const Rewards&);

// One of the prizes that a box may contain. The most likely one is highlighted.
class RewardStoreElement : public UIBuilderUIElement {
public:
    enum class Chances { Usual, High };
    explicit RewardStoreElement(RewardDef reward, Chances chances = Chances::Usual)
        : UIBuilderUIElement("RewardStoreElement", "store_row_clear_element", Scaling::ToParent),
          _reward(std::move(reward)), _chances(chances) {}

private:
    void bind(rt::Binder&) override;
    void build() override;

    RewardDef _reward;
    Chances _chances;
    rt::Image* _image = nullptr;
    rt::DisplayObject* _background = nullptr;
    rt::TextField* _text = nullptr;
};

}  // namespace game
