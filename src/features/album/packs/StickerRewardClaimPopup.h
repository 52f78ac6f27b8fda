#pragma once
#include "features/loading/SceneLease.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Shows one sticker that was granted without a pack.
class StickerRewardClaimPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "StickerRewardClaimPopup";
    explicit StickerRewardClaimPopup(std::string stickerId)
        : UIBuilderPopup(NAME, "sticker_reward", BackKey::Closes), _stickerId(std::move(stickerId)) {}

private:
    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(0.92f); }

    std::string _stickerId;
    rt::Ref<SceneLease> _picture;
};

}  // namespace game
