#pragma once
#include "features/promotions/adverts/IronSourceManager.h"

namespace game {

// Video adverts in the social network's cloud games. The rules are the same, but there are no interstitials.
class FacebookAdvertisementManager : public IronSourceManager {
public:
    static constexpr rt::Name NAME = "FacebookAdvertisementManager";

    bool isRewardedVideoAvailable(Text) override { return true; }

private:
    bool hasANetwork() const override { return true; }
    void startNetwork() override {}
    bool needsTheNetwork() const override { return false; }
    void showVideo() override;
    void showLoadedVideo();
    std::string_view defaultKey() const override {
        return "com.fernlight.match.controller.FacebookAdvertisementManager";
    }
};

}  // namespace game
