// STAND-IN
#pragma once
#include "features/diorama/IAlbumDioramaController.h"
#include "features/hub/ComingPage.h"

namespace game {

// There is no album to leaf through.
class CollectionsScreen : public ComingPage {
public:
    explicit CollectionsScreen(const rt::Ref<IAlbumDioramaController>&)
        : ComingPage("CollectionsScreen", "collections",
                     {0xf9505c,
                      0x8e1450,
                      "nubbley",
                      {"star_full", "juice_glass", "icon_album", "gem", "icon_trophy"}}) {}
};

}  // namespace game
