#pragma once

#include "board/model/Cell.h"
#include "data/Random.h"
#include "data/Value.h"

#include <vector>

namespace game {

namespace LevelGeneratorType {

inline const std::vector<std::string> LEVEL_STYLES{"Corner", "Digging", "Corner_and_Middle", "Custom"};
constexpr std::string_view CUSTOM_STYLE = "Custom";
std::string getStartingValues(std::string_view style);
rt::Value OBSTACLE_LIST();  // name -> {type, color, data, grow_min, grow_max, new_min, new_max, cycles}

}  // namespace LevelGeneratorType

struct LevelGeneratorDef {
    std::string levelStyle = "Corner";
    std::string startingValuesString = "0_0,0_7,8_0,8_7";
    std::vector<std::string> startingValuesArray{"0_0", "0_7", "8_0", "8_7"};
    bool xSymmetry = true;  // mirrors across the horizontal middle line
    bool ySymmetry = true;  // mirrors across the vertical middle line
    bool zSymmetry = true;  // mirrors through the centre
    bool resetGrowList = true;
    rt::Value obstacleList = rt::Value::array({LevelGeneratorType::OBSTACLE_LIST()["empty"]});
};

// Grows holes and obstacles from starting cells on a board of the largest size, and mirrors them. A layout
// maps each cell's key to {type, color, data}.
class LevelGenerator {
public:
    explicit LevelGenerator(rt::Random& random) : _random(random) {}

    // Without settings, it uses those of the last call.
    const rt::Value& createNewLayout(const LevelGeneratorDef* = nullptr);
    const rt::Value& rerollObstacles(const LevelGeneratorDef* = nullptr);  // the holes stay

private:
    void place(const rt::Value& obstacle);
    double drawWeight(const rt::Value& least, const rt::Value& most);
    bool fillOneOf(const std::vector<std::string>& keys, const rt::Value& piece);
    void growFrom(Cell);

    rt::Random& _random;
    LevelGeneratorDef _settings;
    rt::Value _layout;
    std::vector<std::string> _growList;
};

}  // namespace game
