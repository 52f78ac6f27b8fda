#pragma once
#include "runtime/core/Object.h"

namespace game {

// Loads the pictures of a vignette that is about to play, behind a dark layer that stays for five seconds at
// most.
class AssetLoaderController : public rt::Object {
public:
    static constexpr rt::Name NAME = "AssetLoaderController";
    static constexpr std::string_view OVERLAY_NAME = "vignetteLoadingOverlay";
    enum class Overlay { Shown, None };

    static AssetLoaderController& instance();

    // Also those of the active events' vignettes. With nothing to load, `callBack` has run when this returns.
    void loadScenesForVignettesOnDemand(rt::Action callBack, std::string_view vignetteKey = {},
                                        Overlay = Overlay::Shown);
};

}  // namespace game
