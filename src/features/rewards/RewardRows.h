// Small arrangements of rewards, for other features' popups.
#pragma once
#include "features/rewards/RewardElement.h"
#include "runtime/controls/Group.h"

namespace game {

// Fills a box with rewards, as large as they fit: in one row, or in two if there are many. The box is as
// large as what it held before.
void arrangeRewards(rt::Container& box, const Rewards&);

// A centred row, in a layout of the caller's that has a "layoutGroup".
class RewardLayoutElement : public UIBuilderUIElement {
public:
    RewardLayoutElement(Rewards rewards, std::string_view layoutName, int rewardsPerRow = 0)
        : UIBuilderUIElement("RewardLayoutElement", layoutName, Scaling::ToParent),
          _rewards(std::move(rewards)), _rewardsPerRow(rewardsPerRow) {}

    std::vector<RewardElement*> rewardsElements;
    rt::Image* badge = nullptr;

private:
    void bind(rt::Binder&) override;
    void build() override;

    Rewards _rewards;
    int _rewardsPerRow;
    rt::Group* _layoutGroup = nullptr;
};

// One of the things that a box may hold. The likeliest stands out.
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
