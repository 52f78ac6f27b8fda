// STAND-IN
#pragma once
#include "features/diorama/IAlbumDioramaController.h"
#include "features/hub/IMainMapScreen.h"

namespace game {

// What the hub needs of the diorama. The page is the plain pier, with the way to the next level.
struct DioramaHome {
    static DioramaHome make();

    rt::Ref<IMainMapScreen> page;
    rt::Ref<IAlbumDioramaController> albumController;
};

}  // namespace game
