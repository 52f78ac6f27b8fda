#pragma once
#include "features/diorama/IAlbumDioramaController.h"
#include "features/pages/IMainMapScreen.h"

namespace game {

// What the hub needs from the diorama, for the form (star or timed) that the configuration chooses.
struct DioramaHome {
    static DioramaHome make();

    rt::Ref<IMainMapScreen> page;
    rt::Ref<IAlbumDioramaController> albumController;
};

}  // namespace game
