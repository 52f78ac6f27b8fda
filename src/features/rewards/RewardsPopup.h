#pragma once
#include "features/rewards/OnDemandRewardsLoader.h"
#include "runtime/controls/Group.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class SkelrigElement;

// Reveals rewards that were already granted, one tap after the other: first the ordinary ones, together or
// one by one; then, if there are stickers, their pack, which a tap opens; then each sticker.
class RewardsPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "RewardsPopup";
    enum class Reveal { Together, OneByOne };

    explicit RewardsPopup(const Rewards&, rt::Action onCloseCallback = nullptr, Reveal = Reveal::Together);

private:
    enum class Phase { Arriving, Common, PackWaiting, PackTapped, PackOpening, Stickers };

    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void onExitCallback() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;

    void onTap();
    void revealNext();
    void fillGrid();
    void showSingle(const RewardDef&);
    void tintFor(const RewardDef&);
    void setEffectsVisible(bool);

    void showPack();
    void onPackTapped();
    void openPack();

    Rewards _rewards, _stickers;  // the stickers replace `_rewards` when their pack appears
    std::size_t _next = 0;
    Reveal _reveal;
    Phase _phase = Phase::Arriving;
    bool _stickersLoaded = false;
    OnDemandRewardsLoader _loader;
    rt::Scope _wiggling{*this};

    ContainerButton* _claimButton = nullptr;
    rt::Image* _rewardImage = nullptr;
    rt::Rect _imageFrame;
    rt::TextField *_rewardAmount = nullptr, *_tapAnywhereText = nullptr;
    rt::Group* _allRewardsContainer = nullptr;
    rt::Container *_placeholder = nullptr, *_glowBackground = nullptr;
    rt::Container *_starsOver = nullptr, *_starsBelow = nullptr, *_starsFlash = nullptr;
    rt::DisplayObject* _backdrop = nullptr;
    SkelrigElement* _pack = nullptr;
};

}  // namespace game
