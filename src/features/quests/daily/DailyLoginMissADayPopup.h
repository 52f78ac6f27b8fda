#pragma once
#include "features/store/AbstractStoreObject.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// A day of the login calendar was missed: keep the streak for coins or a video, or begin again.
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
