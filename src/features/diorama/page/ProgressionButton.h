#pragma once

#include "features/diorama/DioramaControllers.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

class ContainerButton;
class DioramaDEVButtons;

// Shows the player's stars and the price of the next purchase. It counts the flying stars as they land, and
// offers the purchase when there are enough.
class ProgressionButton : public UIBuilderUIElement {
public:
    virtual int getStarsToUnlock() const = 0;
    virtual bool shouldUnlock() const = 0;
    void update();
    void press();

    static int starsLanded();  // the balance without the stars that are still flying in

protected:
    ProgressionButton(rt::Name className, std::string_view layoutName, DioramaControllers);
    ~ProgressionButton() override;
    virtual void claim() = 0;
    virtual void explain() const;

    DioramaControllers _controllers;

private:
    enum class Motion { None, Animated };

    void bind(rt::Binder&) override;
    void build() override;
    void fillTo(int stars, Motion);
    void offerClaim(bool offered);
    void onStarLanded();
    void onClaim();

    ContainerButton *_collectingButton = nullptr, *_claimButton = nullptr, *_devTool = nullptr,
                    *_devToolMenu = nullptr;
    rt::DisplayObject *_fill = nullptr, *_starContainer = nullptr;
    rt::TextField* _amountText = nullptr;
    rt::Ref<DioramaDEVButtons> _devButtons;
    int _shownStars = 0;
    bool _helpEnabled = true;
};

class StarsProgressionButton : public ProgressionButton {
public:
    explicit StarsProgressionButton(DioramaControllers controllers)
        : ProgressionButton("StarsProgressionButton", "snapshot_main_button", std::move(controllers)) {}

    int getStarsToUnlock() const override {
        return _controllers.diorama->currentDiorama().getStarsToUnlockNextSticker();
    }
    bool shouldUnlock() const override { return _controllers.diorama->canUnlockStickerCurrentDiorama(); }

private:
    void claim() override;
};

class ChestProgressionButton : public ProgressionButton {
public:
    explicit ChestProgressionButton(DioramaControllers controllers)
        : ProgressionButton("ChestProgressionButton", "snapshot_chest_button", std::move(controllers)) {}

    int getStarsToUnlock() const override { return _controllers.chest->getTier().cost; }
    bool shouldUnlock() const override { return _controllers.chest->canClaimChest(); }

private:
    void claim() override;
    void explain() const override;
};

}  // namespace game
