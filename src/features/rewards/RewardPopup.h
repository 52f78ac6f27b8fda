#pragma once
#include "features/rewards/RewardDef.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

struct RewardPopupOptions {
    std::string eventId, goalID;  // the event may have its own texts
    rt::Action onClose;
    std::string extraLootId;  // offers one more reward, for a video or for coins
    std::string messageKey;   // a text key; replaces "This one is all yours"
};

// The common part of the two popups for a single reward. The reward was granted before. These popups stay
// open when a tutorial closes the others.
class SingleRewardPopup : public UIBuilderPopup {
public:
    using Options = RewardPopupOptions;
    const RewardDef& providedReward() const { return _reward; }

protected:
    SingleRewardPopup(rt::Name popupName, std::string_view layoutName, RewardDef, Options);

    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;
    void takeTheEventsWords();  // texts of the event's popup "reward"; see events/popups/EventPopup.cpp

    RewardDef _reward;
    Options _options;
    ContainerButton* _playButton = nullptr;
    rt::TextField* _title = nullptr;
    rt::TextField* _message = nullptr;
    rt::TextField* _amount = nullptr;
};

class RewardPopup : public SingleRewardPopup {
public:
    static constexpr rt::Name NAME = "RewardPopup";
    explicit RewardPopup(RewardDef, Options = {});

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onExitCallback() override;
    void offerExtraReward(const rt::Value& loot);  // see promotions/adverts/ExtraRewardOffer.cpp
    void explainEndlessHearts();                   // only the first time; see promotions/PopupFlowArrival.cpp
    static void continueTutorial();                // if a tutorial runs; see tutorial/TutorialManager.cpp

    rt::Image* _imageInstance = nullptr;
    rt::Container* _extraRewardsContainer = nullptr;
    ContainerButton* _yesButton = nullptr;
    ContainerButton* _noButton = nullptr;
};

// For a booster that can be used without limit for some time.
class UnlimitedRewardPopup : public SingleRewardPopup {
public:
    static constexpr rt::Name NAME = "UnlimitedRewardPopup";
    explicit UnlimitedRewardPopup(RewardDef reward, Options options = {})
        : SingleRewardPopup(NAME, "unlimited_booster_claim_reward", std::move(reward), std::move(options)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    rt::Image* _unlimitedMovesImage = nullptr;
    rt::Image* _unlimitedRainbowImage = nullptr;
    rt::Image* _unlimitedDoubleRainbowImage = nullptr;
};

}  // namespace game
