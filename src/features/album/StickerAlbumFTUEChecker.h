#pragma once
#include "services/player/AbstractPersistableObject.h"

namespace game {

struct AlbumTutorialRecord {
    bool hasShownFTUEPart2 = false;

    static const rt::FieldList& fields() {
        static const rt::FieldList list{{"hasShownFTUEPart2", &AlbumTutorialRecord::hasShownFTUEPart2}};
        return list;
    }
};

// Whether this device has shown the second part of the album's tutorial, the one about the filters.
class StickerAlbumFTUEChecker : public AbstractPersistableObject<AlbumTutorialRecord> {
public:
    StickerAlbumFTUEChecker()
        : AbstractPersistableObject("com.fernlight.match.controller.StickerAlbumFTUEChecker") {}

    bool hasShownFTUEPart2() const { return _data.hasShownFTUEPart2; }
    void setHasShownFTUEPart2(bool shown) {
        _data.hasShownFTUEPart2 = shown;
        store();
    }
};

}  // namespace game
