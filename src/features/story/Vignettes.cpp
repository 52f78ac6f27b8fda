#include "features/story/Vignettes.h"

namespace game {

VignettePopup::VignettePopup(std::string_view key, rt::Action closed)
    : GenericPopup("Hollowmere", localized(key)) {
    _kind = Kind::Vignette;
    setExitCallback([closed = std::move(closed)] {
        bus().send(NotificationType::MAP_ACTIVATED);
        closed();
    });
}

}  // namespace game
