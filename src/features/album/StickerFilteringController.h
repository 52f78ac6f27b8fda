#pragma once
#include "features/album/StickerDef.h"

namespace game {

class StickerManager;

// What the filter bar says: three filters that all must pass, and the side of the album that shows.
class StickerFilteringController {
public:
    explicit StickerFilteringController(StickerManager& album) : _album(album) {}

    bool ownedFilterActive() const { return _owned; }  // placed ones
    bool newFilterActive() const { return _new; }      // those that wait to be placed
    bool favoriteFilterActive() const { return _favorite; }
    bool hasFiltersEnabled() const { return _owned || _new || _favorite; }
    bool isHoloPageOn() const { return _holo; }

    void onOwnedFilter() { flip(_owned); }
    void onNewFilter() { flip(_new); }
    void onFavoriteFilter() { flip(_favorite); }
    void onHoloFilter() { flip(_holo); }
    void turnOffAllFilters();  // the side stays

    const Stickers& stickers() const { return _stickers; }  // as of the last switch
    Stickers getStickers() const;                           // none while no filter is on
    Stickers getUnplacedStickers() const;                   // of both sides
    bool hasUnplacedStickers() const { return !getUnplacedStickers().empty(); }

private:
    void flip(bool& flag);

    StickerManager& _album;
    bool _owned = false, _new = false, _favorite = false, _holo = false;
    Stickers _stickers;
};

}  // namespace game
