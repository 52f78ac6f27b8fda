// The strip of rewards
//
// One class for four popups. Before a level it shows what a win would pay, and the multiplier of the coming
// attempt. After a win it waits for "startBounceRewards". Then the multiplier goes up step by step, and the
// amounts beside the icons with it; at the end it sends "rewardsBounceFinish". When the moves have run out,
// it fades between the rewards and what playing on would give. (If `keepPlayingExtraMovesMode` is
// "dbAddition", each popup shows only one of the two.) If there is nothing to show, it is only a line.
#pragma once
#include "features/level/popups/shared/LevelRewards.h"
#include "features/level/popups/shared/RevampElement.h"

namespace rt {
class Group;
}

namespace game {

class Lightning;

class RewardsRevampElement : public RevampElement {
public:
    static constexpr rt::Name NAME = "RewardsRevampElement";
    static constexpr rt::Message<> VIDEO_REQUESTED{"videoRequested"};     // for the popup's statistics
    static constexpr int MIN_REWARDS_AMOUNT = 6, MAX_REWARDS_AMOUNT = 8;  // 6 to 8 rewards make rows of four

    struct KeepPlaying {
        int numFails = 1;
        bool oomAds = false;  // the moves are offered for a video
        std::function<rt::Ref<UIBuilderUIElement>(std::string_view itemName, bool oomAds)> showMoves;
    };
    struct Options {
        LevelRewards rewards;
        bool hard = false;
        bool videoAds = false;  // offer a bonus for a video
        bool pulse = false;
        bool shakeRewards = false;
        std::optional<KeepPlaying> keepPlaying;
    };
    RewardsRevampElement(const LevelDef&, Options);

    const std::vector<RewardDef>& rewards() const { return _rewards; }
    void resetKeepPlayingLayout();  // the video failed: show the offer for coins

private:
    struct Side {
        rt::Container* host = nullptr;
        Lightning* bolt = nullptr;
        rt::Image* glow = nullptr;
    };

    void bind(rt::Binder&) override;
    void build() override;
    void updateBackground();
    void addLightningsEffects();
    void setKeepPlayingLayout();
    void setRewardsLayout();
    void initVersion();
    void arrange();
    void alternate(bool toKeepPlaying);
    void startPulse();
    bool countsUp() const { return _options.rewards.parentPopup == GamePopupType::POSTGAME; }
    void countUp();
    void showMultiplier(int);
    int bonus() const;

    void handleAds();
    void onAddReward();

    Options _options;
    std::vector<RewardDef> _rewards;
    bool _isOnTheMap;
    std::array<Side, 2> _lightnings;  // left, right

    rt::DisplayObject *_rewardsBlue = nullptr, *_rewardsRed = nullptr;
    rt::DisplayObject *_lineBlue = nullptr, *_lineRed = nullptr, *_hadBefore = nullptr;
    rt::DisplayObject *_multiplier = nullptr, *_multiplierHard = nullptr;
    rt::DisplayObject *_warningRed = nullptr, *_warningRedGlow = nullptr;
    rt::DisplayObject *_lightningsHeader = nullptr, *_multiplierHeader = nullptr;
    rt::DisplayObject *_rewardsContainer = nullptr, *_bonusContainer = nullptr, *_adsPosition = nullptr;
    rt::Group *_rewardsLayout = nullptr, *_keepPlayingLayout = nullptr;
    rt::TextField *_oomText = nullptr, *_bonus = nullptr;
    ContainerButton* _ads = nullptr;
};

}  // namespace game
