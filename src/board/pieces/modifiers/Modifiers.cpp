#include "board/pieces/modifiers/Modifiers.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

using namespace GameObjectFlags;

struct TimedEffect {
    double delay;
    rt::Name preset;
};
constexpr TimedEffect CAGE_OPENS[]{
    {0, "timeLock_spack"},     {0, "timeLock_glow"},      {0.2, "02_orange_glow_L"},
    {0.2, "02_orange_glow_R"}, {0.23, "timeLock_pieces"}, {0.23, "timeLock_puff"},
};

constexpr std::array MATCHABLE_IN_CHAMBER{
    GameObjectType::MATCH_OBJECT, GameObjectType::COLUMN_BREAKER, GameObjectType::ROW_BREAKER,
    GameObjectType::BOMB_BREAKER, GameObjectType::X_BREAKER,      GameObjectType::BUTTERFLY,
    GameObjectType::PATH_GEMS,    GameObjectType::SEED_FRUIT,     GameObjectType::BEE,
};

void setChamberDoor(GameObject& piece, bool open) {
    const bool matchable = std::ranges::count(MATCHABLE_IN_CHAMBER, piece.type()) > 0;
    piece.modifier.open = open;
    piece.setModifierFlags(open ? OBSTACLE | BREAKABLE | EXPLODABLE | (matchable ? MATCHABLE : 0) : OBSTACLE);
}

void toggleChamber(GameObject& piece) {
    setChamberDoor(piece, !piece.modifier.open);
    piece.showChange();
    const rt::Name sound = piece.modifier.open ? rt::Name("hm_sfx_cryochamber_open_02")
                                               : rt::Name("hm_sfx_cryochamber_close_02");
    piece.board().show(0, happened::Sound{.name = sound, .multiple = false});
    piece.board().resettle();
}

// The special piece also appears when the hit has broken the fruit together with the leaf.
void unwrap(GameObject& piece, rt::Name powerup) {
    Board& board = piece.board();
    if (piece.isOnBoard())
        ObjectBreakerUtil::morphObjectTo(piece, {&powerup, 1}, Color::NONE, MorphEffect::Spark);
    else if (!board.getObject(piece.cell()))
        board.addObject(
            board.factory().createModel({.type = powerup, .color = piece.color(), .cell = piece.cell()}));
}

}  // namespace

// ---- the cage ----

void CageModifier::attach(GameObject& piece) const {
    piece.modifier.explodeNum = piece.modifier.data.asInt();
    piece.setModifierFlags(SPLASHABLE | EXPLODE_FROM_MATCH | EMPTY | OBSTACLE | BREAKABLE);
}

void CageModifier::explode(GameObject& piece) const {
    Board& board = piece.board();
    if (++piece.modifier.explodeCount < piece.modifier.explodeNum)
        return board.show(0, happened::Sound{.name = "hm_sfx_explode_cage", .multiple = false});
    AbstractGameObjectModifier::explode(piece);
    if (board.options().editor) return;
    for (const auto& [delay, preset] : CAGE_OPENS)
        board.show(board.clock().now() + delay, happened::Effect{preset, piece.cell()});
    board.show(0, happened::Sound{.name = "hm_sfx_timelocks_clear", .multiple = false});
    board.resettle();
}

// Every move is a hit on a cage that has a count. A cage without one opens only when something hits it.
void CageModifier::hear(GameObject& piece, Moment moment) const {
    if (!piece.modifier.data.truthy()) return;
    if (moment == Moment::Swap) piece.modifier.swapSeen = true;
    if (moment == Moment::FinalizeMove && std::exchange(piece.modifier.swapSeen, false))
        piece.explodeModifier();
}

// ---- spinach ----

void SpinachModifier::explode(GameObject& piece) const {
    FixedList<rt::Name, POWERUPS.size()> powerups;
    for (std::size_t i = 0; i < POWERUPS.size(); ++i)
        if (piece.modifier.powerups >> i & 1) powerups.push_back(POWERUPS[i]);
    Board& board = piece.board();
    board.bus().send(&BoardListener::onModifierExplode, piece);
    board.show(0, happened::Sound{.name = "hm_sfx_explode_bush", .multiple = false});
    piece.removeComponentByType(ComponentType::MORPH);
    AbstractGameObjectModifier::explode(piece);
    if (powerups.empty()) return;
    board.clock().at(piece.animationOffset(),
                     [&piece, type = board.random().pick(powerups)] { unwrap(piece, type); });
}

void SpinachModifier::onExplode(GameObject& piece, GameObject& source) const {
    if (piece.isNearbyExplosion(source)) piece.explodeModifier();
}

double SpinachModifier::getAdjacentScoreIncentive(const LevelRequirementDef& goal) const {
    return goal.object_type == GameObjectType::SPINACH ? 2 : 1;
}

// ---- the cryo chamber ----

void CryoChamberModifier::attach(GameObject& piece) const {
    if (piece.modifier.data.truthy()) setChamberDoor(piece, piece.modifier.data.asName() == rt::Name("open"));
}

void CryoChamberModifier::explode(GameObject& piece) const {
    AbstractGameObjectModifier::explode(piece);
    piece.board().show(0, happened::Sound{.name = "hm_sfx_cryochamber_destroy_start", .multiple = false});
    piece.board().show(0, happened::Sound{.name = "hm_sfx_cryochamber_destroy_end", .multiple = false});
}

void CryoChamberModifier::onExplode(GameObject& piece, GameObject&) const {
    piece.exploded = true;
    piece.explodeModifier();
}

// The door moves once the swap's own match has broken, so an open chamber can be part of that match.
void CryoChamberModifier::hear(GameObject& piece, Moment moment) const {
    if (!piece.modifier.data.truthy()) return;
    if (moment == Moment::Swap) piece.modifier.swapSeen = true;
    if (moment != Moment::Reduced) return;

    if (piece.board().matchManager().complete()) {
        piece.explodeModifier();
        piece.board().resettle();
    } else if (std::exchange(piece.modifier.swapSeen, false) && !piece.exploded) {
        toggleChamber(piece);
    }
}

}  // namespace game
