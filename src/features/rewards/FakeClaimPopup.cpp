#include "features/rewards/FakeClaimPopup.h"

#include "features/rewards/RewardElement.h"
#include "services/player/LocalPersist.h"

namespace game {

void FakeClaimPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("title", _title);
    b.need("okButton", _okButton);
    b.need("rewardContainer", _rewardContainer);
}

void FakeClaimPopup::init() {
    UIBuilderPopup::init();
    std::vector<RewardDef> rewards;
    std::ranges::transform(_rewards, std::back_inserter(rewards), parseGSReward);
    for (const RewardDef& reward : rewards) _rewardContainer->add<RewardElement>(reward);
    Singleton::rewardGeneralSystem().showPopup(rewards);
    _title->setText(localized(_titleKey));
    tap(_okButton, [this] { onExit(); });
}

void FakeClaimPopup::onExit() {
    LocalData data = Singleton::localPersist().localData();
    data.pendingRewards.clear();
    Singleton::localPersist().setLocalData(data);
    closePopUp();
}

}  // namespace game
