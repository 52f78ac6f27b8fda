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
    Rewards rewards;
    for (const rt::Value& written : _rewards)
        if (RewardDef reward =
                written.has("asset") ? RewardDef::fromJSONObject(written) : parseGSReward(written);
            !reward.empty())
            rewards.push_back(std::move(reward));
    for (const RewardDef& reward : rewards)
        _rewardContainer->add<RewardElement>(reward, RewardElement::LEVEL_LAYOUT);
    Singleton::rewardGeneralSystem().showPopup(rewards);
    _title->setText(localized(_titleKey));
    tap(_okButton, [this] { onExit(); });
}

void FakeClaimPopup::onExit() {
    Singleton::localPersist().edit([](LocalData& data) { data.pendingRewards.clear(); });
    closePopUp();
}

}  // namespace game
