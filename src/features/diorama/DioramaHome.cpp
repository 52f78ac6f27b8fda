#include "features/diorama/DioramaHome.h"

#include "features/diorama/page/DioramaProgressionScreen.h"
#include "features/diorama/progression/AlbumDioramaController.h"
#include "features/diorama/timed/AlbumDioramaControllerWithSingleton.h"
#include "features/diorama/timed/DioramaScreen.h"

namespace game {

DioramaHome DioramaHome::make() {
    if (!DioramaProgressionSettings::get().enabled)
        return {rt::make<DioramaScreen>(), rt::make<AlbumDioramaControllerWithSingleton>()};

    const DioramaControllers controllers = DioramaControllers::make();
    return {
        rt::make<DioramaProgressionScreen>(controllers),
        rt::make<AlbumDioramaController>(controllers.model, DioramaProgressionPersistence::getInstance())};
}

}  // namespace game
