#pragma once
#include "runtime/core/Object.h"

namespace game {

// Loads the pictures of a vignette before it plays. A dark layer covers the stage for up to five seconds.
class AssetLoaderController : public rt::Object {
public:
    static constexpr rt::Name NAME = "AssetLoaderController";
    static constexpr std::string_view OVERLAY_NAME = "vignetteLoadingOverlay";
    enum class Overlay { Shown, None };

    static AssetLoaderController& instance();

    // Loads the pictures of this vignette and of those of active events, then runs `callBack`. If no picture
    // is missing, `callBack` runs before this function returns.
    void loadScenesForVignettesOnDemand(rt::Action callBack, std::string_view vignetteKey = {},
                                        Overlay = Overlay::Shown);
};

}  // namespace game
