#pragma once
#include "data/Value.h"
#include "runtime/core/Message.h"
#include "services/ServicesManager.h"

namespace game {

struct ExtraRewardOffer {
    rt::Value loot;                  // an entry of the loot configuration's extraQuestsReward
    std::function<void()> callback;  // called once the offer is accepted, unless the player lacks the coins
};

// Grants one more reward, for coins or for a video, if the player accepts the offer in a reward's popup.
class ExtraRewardManager : public IService {
public:
    static constexpr rt::Name NAME = "ExtraRewardManager";

    void injectDependencies(ServicesManager&) override;

private:
    static void answer(const ExtraRewardOffer&, int price);
};

}  // namespace game
