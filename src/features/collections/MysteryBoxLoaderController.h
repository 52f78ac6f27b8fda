// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// No set of collectibles has pictures to load.
class MysteryBoxLoaderController : public rt::Object {
public:
    static constexpr rt::Name NAME = "MysteryBoxLoaderController";
    void loadSetId(std::string_view /*set*/, const rt::Action& loaded = nullptr) {
        loaded ? loaded() : void();
    }
    void unloadAllSets() {}
};

}  // namespace game
