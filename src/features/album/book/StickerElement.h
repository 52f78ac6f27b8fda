#pragma once
#include "features/album/StickerDef.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class TextField;
}

namespace game {

class StickerFilteringController;

// One sticker's place on a page. It shows the plain sticker or, on the album's holo side, its holo twin. A
// tap places a new sticker, or offers to sell the holo of a placed one. If there is no holo to sell, the
// picture just wobbles.
class StickerElement : public UIBuilderUIElement {
public:
    static constexpr rt::Color CAPPED_COLOR = 0x00ffff;

    StickerElement(const StickerDef& eitherTwin, const StickerFilteringController&);

    void refreshVisual();
    void hideImage();  // for a page whose pictures are not loaded
    void initSwapAnimation(double delay);

    static std::string_view artOfRarity(std::string_view rarity);  // as in "sticker_frame_<art>"

private:
    void bind(rt::Binder&) override;
    void build() override;
    StickerDef& shown() const;
    void dressFor(const StickerDef&);
    void continueSwapAnimation();
    void onTap();
    void onSticker();
    void onFavourite();
    void onOpenHoloConverterPopup();
    void onStickerFeedBack();
    void setAndEmitParticle();

    StickerDef &_stickerDef, &_stickerHoloDef;
    const StickerFilteringController& _filters;
    bool _feedbackAvailable = true, _flipping = false;
    rt::Color _countColor = 0;

    rt::Container *_stickerContainer = nullptr, *_stickerButton = nullptr, *_favoriteButton = nullptr,
                  *_countContainer = nullptr;
    rt::Image *_stickerAsset = nullptr, *_stickerSilhouetteAsset = nullptr, *_frame = nullptr,
              *_stars = nullptr;
    rt::DisplayObject *_lockedAsset = nullptr, *_newContainer = nullptr, *_favoriteCheckImage = nullptr,
                      *_loadingImage = nullptr, *_sheen = nullptr;
    rt::TextField* _duplicatedAmount = nullptr;
    rt::Scope _flip{*this};
};

// A page with up to eight stickers, ordered row by row.
class StickerPageElement : public UIBuilderUIElement {
public:
    static constexpr std::size_t SLOTS = 8;
    static constexpr double DELAY_BETWEEN_STICKER_SWAP = 0.02;

    // A page with the result of a filter has no number.
    StickerPageElement(Stickers stickers, std::string pageNumber, const StickerFilteringController& filters)
        : UIBuilderUIElement("StickerPageElement", "sticker_page_element", Scaling::ToParent),
          _stickers(std::move(stickers)), _pageNumber(std::move(pageNumber)), _filters(filters) {}

    const Stickers& stickers() const { return _stickers; }
    const std::string& getPageNumber() const { return _pageNumber; }
    void showScreen();
    void hidePage();

private:
    void bind(rt::Binder&) override;
    void build() override;
    void placeStickers();
    void noHoloSwap();

    Stickers _stickers;
    std::string _pageNumber;
    const StickerFilteringController& _filters;
    std::vector<StickerElement*> _stickerElements;
    rt::Container *_leftGroup = nullptr, *_rightGroup = nullptr;
    rt::DisplayObject *_holoPaper = nullptr, *_nothingFound = nullptr;
    rt::TextField *_title = nullptr, *_motto = nullptr;
    rt::Scope _whileShown{*this};
};

}  // namespace game
