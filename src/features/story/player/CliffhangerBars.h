// The bars that cover the theatre when the next part must be paid for. The story player owns them, so their
// references to it and to its controller stay valid.
#pragma once
#include "ui/UIBuilderUIElement.h"

namespace rt {
class ScrollContainer;
}

namespace game {

class NarrativeScene;
class NarrativeVignettes;
class NarrativeVignettesTVPopup;

// The episode's progress and chest, the help, and the way back to the seasons.
class NarrativeTopHUD : public UIBuilderUIElement {
public:
    NarrativeTopHUD(rt::Action leave, const NarrativeVignettes& controller)
        : UIBuilderUIElement("NarrativeTopHUD", "narrative_vignettes_top_hud", Scaling::ToParent),
          _leave(std::move(leave)), _controller(controller) {}

    void updateProgressBar();

private:
    void bind(rt::Binder&) override;
    void build() override;

    rt::Action _leave;
    const NarrativeVignettes& _controller;
    float _fullWidth = 0;
    ContainerButton *_helpButton = nullptr, *_seasonSelectionButton = nullptr, *_rewardChestButton = nullptr;
    rt::Image* _progressBar = nullptr;
    rt::TextField* _percent = nullptr;
};

// The card of a part that has a price: already paid, now for sale, or still locked.
class NarrativeCTAElement : public UIBuilderUIElement {
public:
    NarrativeCTAElement(NarrativeVignettes& controller, std::size_t index, NarrativeVignettesTVPopup& player,
                        std::string_view layoutName = "narrative_vignettes_cta");

    bool isClaimable() const { return _partsAhead == 1; }
    void postInit() { _glow->setScale(1); }

protected:
    void bind(rt::Binder&) override;
    void build() override;

    NarrativeVignettes& _controller;
    int _cost = 0;
    rt::DisplayObject* _glow = nullptr;

private:
    void pay();

    NarrativeVignettesTVPopup& _player;
    int _partsAhead = 0;  // how many parts after the reader's position
    std::string _picture;
    ContainerButton* _ctaButton = nullptr;
    rt::TextField* _ctaPriceText = nullptr;
    rt::Container *_claimedState = nullptr, *_claimState = nullptr, *_lockedState = nullptr;
};

class SeasonalNarrativeCTAElement : public NarrativeCTAElement {
public:
    SeasonalNarrativeCTAElement(NarrativeVignettes& controller, std::size_t index,
                                NarrativeVignettesTVPopup& player)
        : NarrativeCTAElement(controller, index, player, "seasonal_narrative_vignettes_cta") {}

private:
    void bind(rt::Binder&) override;
    void build() override;

    rt::Image *_lockImage = nullptr, *_priceIcon = nullptr;
};

// The cards of the scene's parts that have a price, and a line about the part that is now for sale.
class NarrativeBottomHUD : public UIBuilderUIElement {
public:
    NarrativeBottomHUD(NarrativeVignettes& controller, NarrativeVignettesTVPopup& player)
        : UIBuilderUIElement("NarrativeBottomHUD", "narrative_vignettes_bottom_hud", Scaling::ToParent),
          _controller(controller), _player(player) {}

private:
    void bind(rt::Binder&) override;
    void build() override;
    NarrativeCTAElement& addButton(std::size_t index, std::size_t count);

    NarrativeVignettes& _controller;
    NarrativeVignettesTVPopup& _player;
    rt::ScrollContainer* _ctaElementsScrollContainer = nullptr;
    rt::TextField* _ctaText = nullptr;
};

}  // namespace game
