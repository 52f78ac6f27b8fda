// STAND-IN
// Every level is played as it was designed.
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

#include <optional>

namespace game {

class Board;
struct LevelDef;

// Leans the spawn weights towards a player who is behind.
class HMPIDController : public rt::Object {
public:
    HMPIDController(const LevelDef&, Board&) {}
    void applyServerValues(const rt::Value& /*response*/) {}
    rt::Value getValues() const { return rt::Value::object(); }
    void reset() {}
};

// Asks the tuning service about a round; it answers with "dts_response_received".
class DTSController : public rt::Object {
public:
    static constexpr rt::Name NAME = "DTSController";
    void roundStart(int /*levelId*/, int /*moves*/) {}
};

class EveryoneHardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EveryoneHardManager";
    bool canApply(const LevelDef&) const { return false; }
    int getMovesToReduce(const LevelDef&) const { return 0; }
    std::optional<std::string> currentStageDescription() const { return std::nullopt; }
};

}  // namespace game
