#pragma once
#include "features/store/AbstractStoreObject.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// The player has missed a day of the login calendar: keep the streak for coins or a video, or start again.
class DailyLoginMissADayPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "DailyLoginMissADayPopup";
    static constexpr std::string_view VIDEO_ZONE = "QuestRewardBoost";
    DailyLoginMissADayPopup() : UIBuilderPopup(NAME, "daily_login_miss_a_day") {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(0.6f); }

    static bool offersVideo();
    void onPurchase();
    void onWatchVideo();
    void onSkip();

    AbstractStoreObject _item;
    bool _buying = false;
    ContainerButton* _skipButton = nullptr;
    ContainerButton* _purchaseButton = nullptr;
    ContainerButton* _adButton = nullptr;
    rt::TextField* _currencyText = nullptr;
    rt::TextField* _commentText = nullptr;
};

}  // namespace game
