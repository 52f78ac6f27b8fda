#pragma once
#include "features/diorama/IAlbumDioramaController.h"
#include "features/pages/IMainMapScreen.h"

namespace game {

// What the hub needs of the diorama, in the form that the configuration chooses.
struct DioramaHome {
    static DioramaHome make();

    rt::Ref<IMainMapScreen> page;
    rt::Ref<IAlbumDioramaController> albumController;
};

}  // namespace game
