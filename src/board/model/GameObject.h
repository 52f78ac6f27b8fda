#pragma once
#include "board/definitions/GameObjectFlags.h"
#include "board/model/PieceHooks.h"
#include "board/model/PieceLook.h"
#include "board/pieces/ComponentState.h"

namespace game {

class Board;
struct MatchCombo;

struct LocationComponent {
    Cell cell;
    std::uint64_t lastMove = 0;  // the higher, the more recently the piece came to its cell
};

enum class BreakBy { SpecialPiece, Booster };

// One piece, tile, blocker or marker. It lives in the board's pool: a pointer to it is good until the end of
// the pass in which it leaves the board; keep its id() for longer than that.
class GameObject {
public:
    GameObject(Board&, const GameObjectDef&, ObjectId);

    // ---- what it is ----
    ObjectId id() const { return _id; }
    Board& board() const { return *_board; }
    const GameObjectDef& definition() const { return *_definition; }
    const ComponentSettings& settings() const { return _definition->settings; }
    rt::Name type() const { return _definition->type; }
    bool is(rt::Name type) const { return _definition->type == type; }
    int boardLayer() const { return _definition->boardLayer; }
    int score() const { return _definition->score; }
    std::span<const rt::Name> goalTypes() const { return _definition->goalTypes; }
    Color color() const { return _color; }
    PieceData data() const { return _data; }
    int layerCount() const { return explodeNum - explodeCount; }
    bool spawned() const;  // made since the player's last swap

    void initFromDef(const GameObjectDef&);  // changes its colour or kind in place; it keeps its components
    void setColor(Color);
    void setData(PieceData);

    // ---- flags ----
    bool checkFlag(unsigned flag) const { return (_flags & flag) != 0; }
    bool empty() const { return checkFlag(GameObjectFlags::EMPTY); }
    bool obstacle() const { return checkFlag(GameObjectFlags::OBSTACLE); }
    bool breakable() const { return checkFlag(GameObjectFlags::BREAKABLE); }
    bool matchable() const { return checkFlag(GameObjectFlags::MATCHABLE); }
    bool movable() const { return checkFlag(GameObjectFlags::MOVABLE); }
    bool interactable() const { return checkFlag(GameObjectFlags::INTERACTABLE); }
    bool hasWallOn(Direction side) const { return (walledSides & bitOf(side)) != 0; }
    bool isHole() const { return isActive(ComponentType::EMPTY); }  // its cell is not part of the field
    bool canKillBreaker(BreakBy) const;

    // ---- where it is ----
    const LocationComponent& location() const { return _location; }
    Cell cell() const { return _location.cell; }
    int key() const { return _location.cell.key(); }
    bool hasLocation() const { return !_disposed; }  // still true after its last hit, until the pass ends
    bool isOnBoard() const { return _onBoard; }
    bool isAdjacentTo(const GameObject& other) const;  // also true if both are in the same cell
    void setPosition(Cell);  // sets the cell, but takes the piece off the board until AbstractBoard::place()
    void removeReference();  // takes the piece off its cell without telling the stage
    void dispose();

    // ---- components ----
    bool hasComponentOfType(ComponentType type) const { return (_components & bitOf(type)) != 0; }
    bool isActive(ComponentType type) const { return (_active & bitOf(type)) != 0; }
    void addComponent(ComponentType);  // active, and not yet initialised
    void removeComponentByType(ComponentType);
    void setActive(ComponentType, bool active);
    void initializeComponentsFromData(const CreateData&);
    void explodeComponents();
    void runPostMoveFX();
    void hear(Moment);

    // ---- modifier ----
    bool hasModifier() const { return modifier.type != ModifierType::NONE; }
    bool hasModifier(ModifierType type) const { return modifier.type == type; }
    rt::Name getModifierType() const { return nameOf(modifier.type); }
    void setModifier(ModifierType, PieceData = {});  // replaces the piece's modifier
    void removeModifier();
    void setModifierFlags(unsigned flags);
    void explodeModifier();  // one hit; notifies the stage
    int getModifierLayer() const;
    int getMatchMultiplier() const;
    double getModifiedScoreIncentive() const;
    double getAdjacentScoreIncentive(const LevelRequirementDef&) const;

    // ---- the explode chain; times are seconds from the start of the pass ----
    void explode(double animationOffset = 0, GameObject* explodeSource = nullptr, rt::Name source = {});
    void forceExplode(double animationOffset = 0, GameObject* explodeSource = nullptr, rt::Name source = {});
    void onExplode(GameObject& source);
    void onNeighborExploded(GameObject& source, rt::Name sourceId);
    bool ignoresHit(rt::Name source = {}) const;  // true in a closed chamber, for most sources
    void doExplode(rt::Name source = {});
    void doViewExplode();
    bool isNearbyExplosion(const GameObject& other) const;
    void onAnimationComplete();  // clears the marks of the pass

    double animationOffset() const { return _animationOffset; }
    void setAnimationOffset(double);  // the earliest positive offset stays
    GameObject* explodeSource() const { return _explodeSource; }
    void setExplodeSource(GameObject*);  // the first source stays

    // ---- for the stage and the editor ----
    PieceLook look() const;
    void showChange(double time = 0) const;  // shows its current look from that time on
    rt::Name textureName(int forcedLayer = -1) const;
    rt::Name getCollectGoalTarget() const;
    CreateData getCreateData() const;

    // Marks of the current pass.
    bool exploded = false;
    bool explodeFromDirectMatch = false;
    bool explodeFromSpecialCombo = false;
    bool explodeCreatedPowerup = false;
    bool playExplodeEffect = true;
    rt::Name explodeFromPowerup;  // the special piece that hit it; empty for a rocket or a double rainbow
    const MatchCombo* matchCombo = nullptr;

    int explodeNum = 0;  // the piece leaves the board with hit number explodeNum + 1
    int explodeCount = 0;
    int multiplier = 1;
    int numericId = 0;  // the id of the snail that it belongs to
    bool doubleEffect = false;
    bool hasToken = false;
    std::uint8_t walledSides = 0;
    Modifier modifier;
    struct {
        double butterflyScore = 0;  // the piece's worth when rockets last looked for a target
    } debug;

private:
    friend class AbstractBoard;
    friend class PieceClass;

    void takeHit(const Hit&);
    bool passHitToModifier(const Hit&);
    rt::Name switchDirection(rt::Name source);
    void carryOutHit(rt::Name source);
    void applyHit(rt::Name source);
    void finishHit();
    void feelExplosion(GameObject& source);
    bool letsExplosionThrough(GameObject& source);
    void feelNeighbor(GameObject& source, rt::Name sourceId);
    void setFlags(unsigned);
    template <class Visit> void forEachComponent(const ComponentMask& among, Visit);
    template <class Call> void runAtTimeOf(const Hit&, Call);

    Board* _board;
    const GameObjectDef* _definition;
    ObjectId _id;
    LocationComponent _location;
    unsigned _flags;
    ComponentMask _components = 0;
    ComponentMask _active = 0;
    int _bornAfterSwap;
    Color _color;
    bool _onBoard = false;
    bool _disposed = false;
    double _animationOffset = 0;
    GameObject* _explodeSource = nullptr;
    PieceData _data;

public:
    ComponentState state;  // last, because few pieces use it: better for the cache
};

using ObjectList = FixedList<GameObject*, MAX_CELLS>;  // room for all of one layer

}  // namespace game
