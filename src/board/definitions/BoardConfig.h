#pragma once
#include "board/definitions/GameObjectDef.h"
#include "board/match/MatchType.h"
#include "board/model/Modifier.h"

#include <memory>
#include <unordered_map>

namespace game {

// The points of the game: the document "GameBoardConfig".
struct GameBoardConfigVO {
    void load(PieceData);
    int customerBonus(int movesToComplete) const;

    std::array<int, MODIFIER_TYPE_COUNT> object_score{};
    std::array<int, MATCH_TYPE_NAMES.size()> match_score{};
    PieceData customer_score_bonus;
};

// The switches of the features configuration that change the rules.
struct BoardFeatures {
    bool powerup_direction_change = false;
    int minTargetForMorph = 0;
    bool shakeBoard = false;
    bool magnetOn = false;
    bool krzdGreaseSwarm = false;

    bool operator==(const BoardFeatures&) const = default;
};

// What all levels share: the definitions of the pieces, the points and the switches. Constant, so boards on
// any number of threads can share one.
class BoardConfig {
public:
    // Takes the documents "GameObjectConfig" and "GameBoardConfig"; throws a LoadError that names a bad
    // entry.
    BoardConfig(const rt::Value& gameObjectConfig, const rt::Value& gameBoardConfig, BoardFeatures = {});

    const GameObjectDef* definition(rt::Name id) const;
    const GameObjectDef* definitionForTypeAndColor(rt::Name type, Color = Color::NONE) const;
    const GameObjectDef* anyDefinitionOf(rt::Name type) const;
    // Which pictures the buried targets have: 1 if there are special ones for this character, else 0.
    int targetSkin(rt::Name mode, rt::Name character) const;
    const std::vector<GameObjectDef>& definitions() const { return _definitions; }

    const GameBoardConfigVO& scores() const { return _scores; }
    const BoardFeatures& features() const { return _features; }

private:
    void linkColors();

    PieceDataStore _store;
    std::vector<GameObjectDef> _definitions;
    std::unordered_map<rt::Name, const GameObjectDef*> _byId;
    std::unordered_map<rt::Name, const GameObjectDef*> _byType;
    GameBoardConfigVO _scores;
    BoardFeatures _features;
};

}  // namespace game
