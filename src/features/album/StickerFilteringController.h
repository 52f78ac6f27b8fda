#pragma once
#include "features/album/StickerDef.h"

namespace game {

class StickerManager;

// The state of the filter bar: three filters, and the side of the album that is shown (plain or holo). A
// sticker must match all filters that are on.
class StickerFilteringController {
public:
    explicit StickerFilteringController(StickerManager& album) : _album(album) {}

    bool ownedFilterActive() const { return _owned; }  // the filter shows only placed stickers
    bool newFilterActive() const { return _new; }      // the filter shows only stickers still to be placed
    bool favoriteFilterActive() const { return _favorite; }
    bool hasFiltersEnabled() const { return _owned || _new || _favorite; }
    bool isHoloPageOn() const { return _holo; }

    void onOwnedFilter() { flip(_owned); }
    void onNewFilter() { flip(_new); }
    void onFavoriteFilter() { flip(_favorite); }
    void onHoloFilter() { flip(_holo); }
    void turnOffAllFilters();  // keeps the side of the album

    const Stickers& stickers() const { return _stickers; }  // the result of the last change of a filter
    Stickers getStickers() const;                           // empty while no filter is on
    Stickers getUnplacedStickers() const;                   // of both sides
    bool hasUnplacedStickers() const { return !getUnplacedStickers().empty(); }

private:
    void flip(bool& flag);

    StickerManager& _album;
    bool _owned = false, _new = false, _favorite = false, _holo = false;
    Stickers _stickers;
};

}  // namespace game
