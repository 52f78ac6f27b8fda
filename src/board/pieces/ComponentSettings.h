#pragma once
#include "board/definitions/BreakType.h"
#include "board/definitions/ColorConfig.h"
#include "board/definitions/GameObjectComponentType.h"
#include "board/definitions/PieceData.h"
#include "board/model/Modifier.h"

#include <optional>
#include <vector>

namespace game {

// The settings of a definition's components, read once. Shared by all pieces of the definition.
struct ComponentSettings {
    void read(PieceData components);  // throws a LoadError for a setting that cannot work

    struct Breaker {
        BreakType shape = BreakType::DEFAULT;
        Color color = Color::ANY;
        std::vector<rt::Name> morphTypes;
    } breaker;

    struct Morph {
        rt::Name type;
    } morph;

    struct Collectible {
        bool repeatable = false;
        int layer = -1;  // the piece counts when it has fewer layers left than this; -1: at its first hit
    } collectible;

    struct Layered {
        bool repeatable = false;
        int explodeNum = 1;    // hits that the piece survives
        int explodeCount = 0;  // hits already taken, if the level gives the piece no `data`
    } layered;

    struct KillBreaker {
        bool standard = false;
        bool booster = false;
    } killBreaker;

    struct ProximityExplode {
        bool force = false;  // a match beside the piece, or a special piece, breaks all layers at once
    } proximityExplode;

    struct Countdown {
        int explodeNum = 0;  // the piece goes off after explodeNum + 1 moves
        std::optional<ComponentType> activates;
        std::vector<rt::Name> explodeParticle;
    } countdown;

    struct GoalThreshold {
        struct Action {
            ComponentType component;
            PieceData data;
        };
        int limit = 3;
        rt::Name objectType;
        std::vector<Action> actions;
    } goalThreshold;

    struct Creep {
        rt::Name spawnType;
    } creep;

    struct Molecule {
        int moleculeState = 1;
        int moleculeExplodesAt = 4;
    } molecule;

    bool showsAfterMove = false;  // the piece has particles or a sound for the end of every move

    struct SpawnOnExplode {
        enum class Strategy { ObjectLocation, Random, GoalBased, Nowhere };
        enum class Tween { None, Launch, CloningMachine };
        static constexpr rt::Name TARGET = "target";  // stands for the type or colour of the replaced piece

        Strategy strategy = Strategy::ObjectLocation;
        int count = 1;
        std::vector<rt::Name> types;
        std::vector<ModifierType> modifierTypes;
        Color color = Color::NONE;
        bool colorOfTarget = false;
        PieceData data;
        Tween tween = Tween::None;
        PieceData tweenInfo;
        std::vector<rt::Name> filterTypes;
        std::vector<int> blockedLayers;
        bool onlyWithoutModifier = true;  // false: only pieces with a modifier
        Color filterColor = Color::NONE;
        bool triggerByRainbow = false;
        bool ignoreExplodeCount = false;
        int explodeThreshold = 0;
    } spawnOnExplode;
};

}  // namespace game
