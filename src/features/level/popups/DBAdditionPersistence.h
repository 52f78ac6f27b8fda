// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// Extra moves are not on sale, so there is no price to remember.
class DBAdditionPersistence : public rt::Object {
public:
    static constexpr rt::Name NAME = "DBAdditionPersistence";
    void addThreshold(int /*levelId*/, std::string_view /*sourceType*/) {}
    void resetBuyTier() {}
};

}  // namespace game
