// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// Where an install came from: nobody is asked.
class AdjustManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "AdjustManager";
    void start(const rt::Value& /*settings*/) {}
    void onEntrance() {}
    void init() {}
};

}  // namespace game
