// The controls around the pages of the sticker album.
#pragma once
#include "runtime/display/Image.h"
#include "ui/ImageButton.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class TextField;
}

namespace game {

class StickerFilteringController;

// The three filters and the switch to the holo side. If no sticker can be placed, the filters start out
// stacked, and a tap spreads them.
class FilterBarElement : public UIBuilderUIElement {
public:
    static constexpr float EXPANDED_WIDTH = 367, CONTRACTED_WIDTH = 100;
    static constexpr float CONTRACTED_OWNED_POSITION = -16, CONTRACTED_ICON_DISTANCE = 10;
    static constexpr rt::Color ACTIVE_COLOR = 0xffffff, DISABLED_COLOR = 0x7c7c7c;

    FilterBarElement(StickerFilteringController& filters, rt::Action onFiltered)
        : UIBuilderUIElement("FilterBarElement", "filter_bar", Scaling::ToParent), _filters(filters),
          _onFiltered(std::move(onFiltered)) {}

    void init();  // call each time the album opens
    void forceSwap();
    void turnOffAllFilters();

private:
    void bind(rt::Binder&) override;
    void build() override;
    std::array<ContainerButton*, 3> filterButtons() const {
        return {_ownedButton, _newButton, _favoritesButton};
    }
    void expandFilterBar();
    void spread(float share);
    void onFilter(void (StickerFilteringController::*toggle)());
    void onHolo();
    void showStates();

    StickerFilteringController& _filters;
    rt::Action _onFiltered;
    bool _contracted = true;
    std::vector<float> _expandedX;
    ContainerButton *_ownedButton = nullptr, *_newButton = nullptr, *_favoritesButton = nullptr,
                    *_holoButton = nullptr;
    rt::DisplayObject *_bg = nullptr, *_newNotification = nullptr;
    rt::Scope _expanding{*this};
};

// Counts the placed stickers towards the next chest, on a panel that a tap opens and closes. If a chest is
// full, the tap claims it instead.
class AlbumChestElement : public UIBuilderUIElement {
public:
    AlbumChestElement() : UIBuilderUIElement("AlbumChestElement", "album_chest_button", Scaling::ToParent) {}

    void refreshVisual();
    bool isReady() const;
    void forceOpen() { changeState(Panel::Open, 0); }
    void forceClose() { changeState(Panel::Closed, 0); }

private:
    enum class Panel { Closed, Open };
    void bind(rt::Binder&) override;
    void build() override;
    void changeState(Panel, double seconds = 0.2);
    void onChestButton();

    Panel _panel = Panel::Open;
    float _openWidth = 0, _closedX = 0, _share = 1;
    rt::DisplayObject *_background = nullptr, *_chestContainer = nullptr, *_chestButton = nullptr,
                      *_chestGlow = nullptr, *_words = nullptr, *_claimText = nullptr;
    rt::TextField *_rewardTitle = nullptr, *_firstCounter = nullptr, *_secondCounter = nullptr;
    rt::Scope _sliding{*this};
};

// A button at the page's edge, shown while a sticker can be placed. A tap scrolls to that sticker's page.
class AlbumAutoScrollIcon : public TextureButton {
public:
    using TextureButton::TextureButton;
    void setInitialXValue(float x);
    void playEnterAnimation();
    void playExitAnimation();

    bool active = true;

private:
    void build() override;
    float _initialX = 0;
};

// Bobs up and down at the bottom of the page until the player first scrolls.
class AlbumArrowScrollIndicator : public rt::Image {
public:
    using Image::Image;
    void setInitialYValue(float y);
    void fadeIn();
    void fadeOut();

private:
    std::optional<float> _initialY;
    rt::Scope _bobbing{*this};
};

}  // namespace game
