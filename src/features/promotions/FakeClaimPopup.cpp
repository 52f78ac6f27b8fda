#include "features/promotions/FakeClaimPopup.h"

#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/rewards/RewardElement.h"
#include "services/player/LocalPersist.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

Rewards readAll(const std::vector<rt::Value>& written) {
    Rewards rewards;
    for (const rt::Value& entry : written)
        if (RewardDef reward = entry.has("asset") ? RewardDef::fromJSONObject(entry) : parseGSReward(entry);
            !reward.empty())
            rewards.push_back(std::move(reward));
    return rewards;
}

// Adds up rewards of the same kind, and shows the pack in place of the stickers from it.
Rewards summedUp(const Rewards& granted) {
    Rewards sums;
    for (const RewardDef& reward : granted) {
        const RewardDef listed = reward.parent.empty() ? reward : rewardNamed(reward.parent, 1);
        const auto same = std::ranges::find_if(sums, [&listed](const RewardDef& other) {
            return other.name == listed.name && other.type == listed.type;
        });
        if (same == sums.end())
            sums.push_back(listed);
        else
            same->amount += listed.amount;
    }
    return sums;
}

}  // namespace

FakeClaimPopup::FakeClaimPopup(const std::vector<rt::Value>& keptOnTheDevice, std::string_view titleKey)
    : UIBuilderPopup(NAME, "fake_rewards_popup"), _rewards(readAll(keptOnTheDevice)), _shownBehind(_rewards),
      _titleKey(titleKey) {}

FakeClaimPopup::FakeClaimPopup(Rewards granted, std::string_view titleKey)
    : UIBuilderPopup(NAME, "fake_rewards_popup"), _rewards(summedUp(granted)),
      _shownBehind(std::move(granted)), _titleKey(titleKey) {
    std::erase_if(_shownBehind, [](const RewardDef& reward) { return reward.parent.empty(); });
}

void FakeClaimPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("title", _title);
    b.need("okButton", _okButton);
    b.need("rewardContainer", _rewardContainer);
}

void FakeClaimPopup::init() {
    constexpr float WIDTH_OF_FOUR = 104, WIDTH_OF_MORE = 66;  // in one row, and in two rows
    UIBuilderPopup::init();
    const float width = _rewards.size() > 4 ? WIDTH_OF_MORE : WIDTH_OF_FOUR;
    for (const RewardDef& reward : _rewards) {
        const auto add = [this, reward, width] {
            _rewardContainer->add<RewardElement>(reward, RewardElement::PLAIN_LAYOUT).scaleToWidth(width);
        };
        const ComponentDef* piece = Singleton::collectibleManager().components().find(reward.name);
        if (piece)  // pictures of collections are not loaded at home
            Singleton::mysteryBoxLoaderController().loadSetId(piece->collectible_id, guarded(add));
        else
            add();
    }
    FLPopUpManager::letThrough([this] { Singleton::rewardGeneralSystem().showPopup(_shownBehind); });
    _title->setText(localized(_titleKey));
    tap(_okButton, [this] { onExit(); });
}

void FakeClaimPopup::onExit() {
    Singleton::localPersist().edit([](LocalData& data) { data.pendingRewards.clear(); });
    closePopUp();
}

}  // namespace game
