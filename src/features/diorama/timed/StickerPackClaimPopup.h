#pragma once

#include "features/rewards/RewardDef.h"
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class Group;
}

namespace game {

class ContainerButton;
class SkelrigElement;

// Shows what is in a pack that the player has bought, tap by tap: first the rewards that are not stickers,
// then the stickers. After it has closed, the scene places the stickers.
class StickerPackClaimPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "StickerPackClaimPopup";
    static constexpr double PACK_OPENING_ANIMATION_DURATION = 1, EFFECT_DURATION = 0.6,
                            EFFECT_GLOW_DURATION = 1;
    static constexpr rt::Name STAR_PACK_ANIMATION = "starPack_open", EXTRA_PACK_ANIMATION = "extraPack_open";
    static constexpr std::string_view STAR_PACK_SPARKLES = "starPack_sparkles",
                                      EXTRA_PACK_SPARKLES = "extraPack_sparkles";
    enum class Pack { Star, Extra };

    StickerPackClaimPopup(std::vector<std::string> stickersIds, Rewards rewards, Pack pack,
                          rt::Name name = NAME)
        : UIBuilderPopup(name, "diorama_sticker_pack_claim"), _rewards(std::move(rewards)),
          _stickersIds(std::move(stickersIds)), _isExtraPack(pack == Pack::Extra) {}

    virtual void reproduceSound(std::string_view sound) { playSound(sound); }

protected:
    enum class Page { None, ShowReward, ShowSticker };

    void bind(rt::Binder&) override;
    void init() override;
    virtual void initAnimations();
    void awaitPackTap() { awaitTap(&StickerPackClaimPopup::onPackTriggered); }
    virtual void onPackTriggered();
    virtual void onAnimationEnd();
    void onExitCallback() override;

    Rewards _rewards;
    Page _popupState = Page::None;
    SkelrigElement* _packArmature = nullptr;
    ContainerButton* _packButton = nullptr;
    rt::Container *_packSprite = nullptr, *_sparkles = nullptr;
    rt::Group* _stickersLayoutGroup = nullptr;
    rt::DisplayObject *_stickerPlaceholder = nullptr, *_text = nullptr, *_wheelGlow = nullptr;

private:
    void showSticker();
    void setSticker(rt::Image&) const;
    void turnOnSparkles();
    void removeStickerPack();
    void awaitTap(void (StickerPackClaimPopup::*handler)());
    void onStickerTriggered();

    std::vector<std::string> _stickersIds;
    bool _isExtraPack;
    rt::Scope _tapping{*this};
};

}  // namespace game
