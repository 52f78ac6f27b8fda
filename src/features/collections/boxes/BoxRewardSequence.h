#pragma once
#include "features/collections/BoxStoreItemVO.h"
#include "features/rewards/RewardDef.h"
#include "ui/popups/BaseUIBuilderPopup.h"

#include <deque>

namespace game {

// Shows the prizes of a box, one popup after the other. Then, as long as the duplicate meter is full, opens
// the bonus box that the meter pays, and shows its prizes too. The current popup owns the rest of the
// sequence, so it continues however that popup is closed.
class BoxRewardSequence {
public:
    enum class DuplicateBoxes { Paid, Kept };  // kept: the meter stays as full as it is

    static void show(const BoxStoreItemVO&, const Rewards& granted, DuplicateBoxes = DuplicateBoxes::Paid);

private:
    BoxRewardSequence(const BoxStoreItemVO& box, DuplicateBoxes duplicates)
        : _name(box.game_store_name), _price(box.price), _vip(box.isVip()), _duplicates(duplicates) {}

    void showPopUps(const Rewards& granted, const std::string& titleKey = {});
    void showNextRewardPopup() &&;

    std::string _name;  // a text key
    int _price;
    bool _vip;
    DuplicateBoxes _duplicates;
    std::deque<rt::Ref<BaseUIBuilderPopup>> _popups;
};

}  // namespace game
