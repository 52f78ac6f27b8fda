#pragma once
#include "features/diorama/timed/StickerPackClaimPopup.h"
#include "features/loading/SceneLease.h"

namespace game {

// Opens a pack that the player got as a prize, and shows all its stickers at once.
class StickerPackClaimV2Popup : public StickerPackClaimPopup {
public:
    static constexpr rt::Name NAME = "StickerPackClaimV2Popup";
    enum class Occasion { Prize, Tutorial, Diorama };

    StickerPackClaimV2Popup(std::string_view packName, Rewards rewards, Occasion = Occasion::Prize);

private:
    void init() override;
    void initAnimations() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(0.88f); }
    void onAssetsReady();
    void addToRow(const RewardDef&);
    void onPackTriggered() override;
    void onExitCallback() override;

    std::string _packName;
    Occasion _occasion;
    bool _rewardsLoaded = false, _packTapped = false;
    rt::Ref<SceneLease> _stage, _pictures;
    rt::Scope _waiting{*this};
};

}  // namespace game
