#pragma once

#include "data/Value.h"

namespace game {

class Diorama;
struct DioramaStickerDef;

// The star form's analytics. The functions with a result return the parameters that they sent.
class DioramaTracker {
public:
    static constexpr std::string_view DIORAMA_START = "snapshot_unlock",
                                      DIORAMA_PROGRESS = "snapshot_progress";
    static constexpr std::string_view DIORAMA = "snapshot";

    rt::Value trackDioramaStart(const Diorama&) const;
    rt::Value trackDioramaProgress(const Diorama&, const DioramaStickerDef&) const;
    rt::Value trackOpenDioramaStickerPack(const DioramaStickerDef&) const;
    rt::Value trackSpendStars(const DioramaStickerDef&, int starsLeft) const;
    void trackMarkStickerAsPlaced(const Diorama&, const DioramaStickerDef&, int starsLeft) const;
    void trackClick(std::string_view itemId) const;
};

}  // namespace game
