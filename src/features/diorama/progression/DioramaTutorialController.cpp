#include "features/diorama/progression/DioramaTutorialController.h"

namespace game {

std::string DioramaTutorialController::getUserType() {
    if (_persistence.getUserType().empty())
        _persistence.setUserType(_model->getDioramaById(1).hasUnlockedSticker() ? USER_EXISTING : USER_NEW);
    return _persistence.getUserType();
}

}  // namespace game
