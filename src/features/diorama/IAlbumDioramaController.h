// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// No scene is ever completed.
class IAlbumDioramaController : public rt::Object {
public:
    virtual bool hasNewCompletedDiorama() const { return false; }
};

}  // namespace game
