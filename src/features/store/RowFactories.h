// STAND-IN
// The store has no rows to make.
#pragma once
#include "runtime/core/Object.h"

namespace game {

class StoreRowFactory : public rt::Object {
public:
    static constexpr rt::Name NAME = "StoreRowFactory";
};

class UraniumStoreRowFactory : public rt::Object {
public:
    static constexpr rt::Name NAME = "UraniumStoreRowFactory";
};

}  // namespace game
