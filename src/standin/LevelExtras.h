// What will join the level screen: difficulty tuning, first-time cards, the booster bar and the small helpers.
// None of it changes a level or shows anything.
#pragma once
#include "levels/LevelDef.h"
#include "runtime/display/Container.h"

namespace game {

class BaseUIBuilderPopup;
class Board;

// Leans the spawn weights towards a player who is behind.
class HMPIDController : public rt::Object {
public:
    HMPIDController(const LevelDef&, Board&) {}
    void applyServerValues(const rt::Value& /*response*/) {}
    void reset() {}
};

// Asks the tuning service about a round; it answers with "dts_response_received".
class DTSController : public rt::Object {
public:
    static constexpr rt::Name NAME = "DTSController";
    void roundStart(int /*levelId*/, int /*moves*/) {}
};

class FtueLocator : public rt::Object {
public:
    static constexpr rt::Name NAME = "FtueLocator";
    // The card that introduces something new in this level; closing it sends "startGameSliderEndCallback".
    rt::Ref<BaseUIBuilderPopup> getFTUE(const LevelDef&) { return nullptr; }
};

class BoostsElement : public rt::Container {
public:
    enum class Mode { Normal, Unlimited };
    BoostsElement(rt::Value /*amounts*/, const std::vector<std::string>& /*ofTheLevel*/, Mode) {}
    void update() {}
};

class LemurElement : public rt::Container {
public:
    void tryToComeOut(int /*movesLeft*/) {}
};

class SpeedKingElement : public rt::Container {};

class TrucksView : public rt::Object {
public:
    static constexpr rt::Name NAME = "TrucksView";
    void sendMoves(rt::Point /*to*/) {}
};

}  // namespace game
