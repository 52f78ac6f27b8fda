#include "board/breaks/ObjectBreakerUtil.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"

namespace game::ObjectBreakerUtil {
namespace {

constexpr double BEAM_SECONDS_PER_CELL = 0.125;
constexpr double PULL_INTERVAL = 0.02;
constexpr double PULL_DURATION = 0.75;
constexpr rt::Name MAGNET_SOUND = "hm_sfx_explode_magnet";

constexpr std::array SORT_COLOR_ORDER{Color::RED,  Color::ORANGE, Color::YELLOW, Color::GREEN,
                                      Color::BLUE, Color::PURPLE, Color::ANY};
constexpr std::array BREAK_ALL_LAYER_LIST{GameObjectType::getLayerIdFromType(GameObjectType::CLEARABLE),
                                          GameObjectType::getLayerIdFromType(GameObjectType::OBSTRUCTION),
                                          GameObjectType::getLayerIdFromType(GameObjectType::HONEY)};

struct Burst {
    Color color;
    rt::Name preset;
};
constexpr Burst COLOR_BURSTS[]{
    {Color::RED, "colorburst_red"},       {Color::GREEN, "colorburst_green"},
    {Color::BLUE, "colorburst_blue"},     {Color::YELLOW, "colorburst_yellow"},
    {Color::PURPLE, "colorburst_purple"}, {Color::ORANGE, "colorburst_orange"},
};

enum class Strike { Now, OnNextReduce };

GameObject& createInPlaceOf(const GameObject& piece, rt::Name type) {
    return piece.board().factory().createModel({.type = type, .color = piece.color(), .cell = piece.cell()});
}

// ---- the rainbow ----

void queueExplosion(const GameObject& piece) {
    piece.board().explodeQueue.push_back(piece.id());
}

// Replaces the fruit with `special` at `time`. If a match has broken the fruit by then and left
// another special piece in its cell, that other piece stays.
void replaceWhenBeamArrives(GameObject& piece, GameObject& special, double time) {
    piece.board().clock().at(time, [&piece, &special] {
        Board& board = piece.board();
        if (piece.isOnBoard())
            board.morphObject(piece, special, MorphEffect::Spark);
        else if (!board.getObject(special.cell()))
            board.addObject(special);
    });
}

void turnIntoSpecial(GameObject& piece, Types types, double time) {
    if (piece.hasModifier(ModifierType::CRYO_CHAMBER)) return queueExplosion(piece);
    const bool keepsType = GameObjectUtil::isPowerup(piece) || piece.is(GameObjectType::PATH_GEMS);
    GameObject& special =
        createInPlaceOf(piece, keepsType ? piece.type() : piece.board().random().pick(types));
    replaceWhenBeamArrives(piece, special, time);
    queueExplosion(special);
}

// Returns the time at which the beam arrives.
double sendBeam(const GameObject& origin, const GameObject& piece, double start) {
    const double duration = origin.cell().distanceTo(piece.cell()) * BEAM_SECONDS_PER_CELL;
    origin.board().show(start, happened::Flight{happened::Flight::RainbowTrail, origin.id(), origin.cell(),
                                                piece.id(), piece.cell(), piece.color(), duration});
    return start + duration;
}

void showBurst(const GameObject& origin, Color color, double time) {
    const auto play = [&](rt::Name preset) {
        origin.board().show(time, happened::Effect{preset, origin.cell()});
    };
    play("bombParticles_01");
    play("bombParticles_02");
    for (const auto& [burstColor, preset] : COLOR_BURSTS)
        if (burstColor == color) play(preset);
}

void clearColor(GameObject& origin, Color color, Types types, double start, Strike strike) {
    showBurst(origin, color, start);
    for (GameObject* piece : origin.board().objectsByColumn()) {
        if (!piece->isOnBoard() || !piece->matchable() || piece->color() != color) continue;
        if (piece->explodeFromSpecialCombo) continue;

        const double arrival = sendBeam(origin, *piece, start);
        piece->explodeFromPowerup = GameObjectUtil::isPowerup(origin) ? origin.type() : rt::Name();
        if (!types.empty())
            turnIntoSpecial(*piece, types, arrival);
        else if (strike == Strike::OnNextReduce)
            queueExplosion(*piece);
        else
            piece->explode(arrival);
    }
}

// ---- the magnet ----

bool yieldsToMagnet(const GameObject& piece) {
    return piece.matchable() && !piece.obstacle() && !piece.is(GameObjectType::MAGNET) &&
           !piece.is(GameObjectType::RAINBOW);
}

bool checkShouldMagnetize(const GameObject& piece) {
    return yieldsToMagnet(piece) && !isSpokenFor(piece);
}

bool canReplaceWithMagnetizedObject(const GameObject* piece) {
    return piece && yieldsToMagnet(*piece) && !piece->hasModifier();
}

// Searches along a square spiral round the magnet, so the nearest pieces come first.
ObjectList findReplacementSpots(const GameObject& magnet, int count) {
    const Board& board = magnet.board();
    const int side = 2 * std::max(board.width(), board.height());
    ObjectList spots;
    Cell offset;
    Cell step{0, -1};
    for (int i = 0; i < side * side && spots.size() < count; ++i) {
        GameObject* piece = board.getObject(magnet.cell() + offset);
        if (canReplaceWithMagnetizedObject(piece)) spots.push_back(piece);
        const auto [dx, dy] = offset;
        const bool atCorner = dx == dy || (dx < 0 && dx == -dy) || (dx > 0 && dx == 1 - dy);
        if (atCorner) step = {-step.y, step.x};
        offset = offset + step;
    }
    return spots;
}

// On screen a pulled piece flies to its spot. In the rules it explodes in its own cell, at the time of
// arrival.
void pull(GameObject& piece, Cell spot, double departure) {
    Board& board = piece.board();
    piece.explodeFromSpecialCombo = true;
    board.show(departure, happened::Moved{piece.id(), piece.cell(), {PathPoint::at(spot)}, Motion::Pulled});
    board.clock().at(departure + PULL_DURATION, [&piece] {
        if (piece.isOnBoard()) piece.explode();
    });
}

void magnetizeObjects(GameObject& magnet, const ObjectList& pulled, double start) {
    const ObjectList spots = findReplacementSpots(magnet, pulled.size());
    for (GameObject* piece : pulled) piece->explodeModifier();
    for (int i = 0; i < spots.size(); ++i) pull(*pulled[i], spots[i]->cell(), start + PULL_INTERVAL * i);
    for (GameObject* spot : spots)
        if (!pulled.contains(spot)) spot->explode(start);
    magnet.board().clock().at(start + PULL_DURATION + PULL_INTERVAL * spots.size(),
                              [&magnet] { magnet.explode(); });
}

int colorRank(const GameObject* piece) {
    const auto found = std::ranges::find(SORT_COLOR_ORDER, piece->color());
    return found == SORT_COLOR_ORDER.end() ? -1 : int(found - SORT_COLOR_ORDER.begin());
}

void sortByColor(ObjectList& pieces) {
    std::ranges::sort(pieces, {},
                      [](const GameObject* piece) { return std::pair(colorRank(piece), piece->key()); });
}

}  // namespace

void breakTheSameColor(GameObject& origin, Color color, Types types, double start) {
    clearColor(origin, color, types, start, Strike::Now);
}

void breakTheSameColorOnNextReduce(GameObject& origin, Color color, Types types) {
    clearColor(origin, color, types, 0, Strike::OnNextReduce);
}

void magnetizeTheSameColor(GameObject& magnet, Color color, Types types, double start) {
    Board& board = magnet.board();
    board.show(0.1, happened::Sound{MAGNET_SOUND});
    const bool sparks = magnet.state.morphType == GameObjectType::MAGNET;

    ObjectList pulled;
    for (GameObject* piece : board.objectsByColumn()) {
        if (!piece->isOnBoard()) continue;  // it broke together with an earlier piece
        if (!piece->matchable() || piece->color() != color || isSpokenFor(*piece)) continue;
        if (!types.empty() && !GameObjectUtil::isPowerup(*piece))
            piece = morphObjectTo(*piece, types, color, sparks ? MorphEffect::Spark : MorphEffect::None);
        pulled.push_back(piece);
        breakAllLayersBelow(*piece, start);
    }
    magnetizeObjects(magnet, pulled, start);
}

void magnetizeAllColors(GameObject& magnet, double start) {
    magnet.board().show(0, happened::Sound{.name = MAGNET_SOUND, .multiple = false, .interruptable = true});
    ObjectList pulled;
    for (GameObject* piece : magnet.board().objectsByColumn())
        if (piece != &magnet && checkShouldMagnetize(*piece)) pulled.push_back(piece);
    sortByColor(pulled);
    magnetizeObjects(magnet, pulled, start);
}

void breakAllLayersBelow(GameObject& piece, double time) {
    for (const int layer : BREAK_ALL_LAYER_LIST)
        if (GameObject* tile = piece.board().getObject(piece.cell(), layer)) tile->explode(time, &piece);
}

}  // namespace game::ObjectBreakerUtil
