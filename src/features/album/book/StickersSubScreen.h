#pragma once
#include "features/album/AlbumBaseSubScreen.h"
#include "features/album/StickerFilteringController.h"

namespace rt {
class TextField;
}

namespace game {

class AlbumArrowScrollIndicator;
class AlbumAutoScrollIcon;
class AlbumChestElement;
class FilterBarElement;
class StickerPageElement;

// The sticker album. A page is built when the player reaches the one before it, and only the visible page and
// its neighbours have their pictures. The album opens without filters, at the first sticker to place.
class StickersSubScreen : public AlbumBaseSubScreen {
public:
    StickersSubScreen();

    void openScreen(rt::Container& parent) override;
    void closeScreen() override;
    bool hasNewNotifications() const override { return _filters.hasUnplacedStickers(); }
    Scenes getAssetsToLoad() const override;

private:
    void build() override;
    void addControls();
    void listen();

    // ---- pages ----
    int pageCount() const;
    Stickers stickersOfPage(int index) const;
    void refreshStickers();
    void buildPagesUpTo(int index);
    void onScrollStart() override;
    void onScrollComplete() override;
    void onLoadComplete() override;
    void showPageNumber();
    void autoScroll();

    void checkPageRewards();
    void onStickerPlaced();
    void claimPage();

    // ---- the tutorial ----
    void startTutorial();
    void checkTutorialPartTwo();

    StickerFilteringController _filters;
    Stickers _filtered;  // the stickers that match the filters, in the reverse order of the album
    std::vector<StickerPageElement*> _pages;
    FilterBarElement* _filterBar = nullptr;
    AlbumChestElement* _chest = nullptr;
    AlbumAutoScrollIcon* _autoScrollIcon = nullptr;
    AlbumArrowScrollIndicator* _arrow = nullptr;
    rt::Container* _pageNumber = nullptr;
    rt::Scope _whileOpen{*this};
};

}  // namespace game
