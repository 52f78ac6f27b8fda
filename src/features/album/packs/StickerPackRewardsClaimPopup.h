#pragma once
#include "features/loading/SceneLease.h"
#include "features/rewards/RewardDef.h"
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class TextField;
}

namespace game {

class SkelrigElement;

// Opens a pack from the store: the first tap tears it open, and each further tap shows the next sticker, in
// the colours of its rarity. The stickers were granted before.
class StickerPackRewardsClaimPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "StickerPackRewardsClaimPopup";
    static constexpr double PACK_OPENING_ANIMATION_DURATION = 1, EFFECT_DURATION = 0.6;

    StickerPackRewardsClaimPopup(std::string packName, Rewards rewards)
        : UIBuilderPopup(NAME, "album_pack_claim_screen"), _packName(std::move(packName)),
          _rewards(std::move(rewards)) {}

private:
    enum class Phase { Closed, Tapped, Opening, Stickers };

    void bind(rt::Binder&) override;
    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(0.92f); }
    void onTap();
    void onPackTriggered();
    void onPackGone();
    void showNextReward();
    void tintFor(const RewardDef&);

    std::string _packName;
    Rewards _rewards;
    std::size_t _next = 0;
    Phase _phase = Phase::Closed;
    bool _rewardsLoaded = false;
    rt::Ref<SceneLease> _pictures;
    SkelrigElement* _pack = nullptr;

    rt::Container *_placeholder = nullptr, *_glowBackground = nullptr, *_starsOver = nullptr,
                  *_starsBelow = nullptr, *_starsFlash = nullptr, *_revealed = nullptr;
    rt::DisplayObject *_claimButton = nullptr, *_tapAnywhereText = nullptr, *_background = nullptr;
    rt::Image* _stickerImage = nullptr;
    rt::TextField *_stickerName = nullptr, *_counter = nullptr;
    rt::Scope _wiggling{*this};
};

}  // namespace game
