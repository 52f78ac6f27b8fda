#include "board/pieces/classes/CherryBombObject.h"

#include "board/model/BoardUtils.h"
#include "board/session/Board.h"

namespace game {
namespace {

using SpawnEntry = CherryBombObject::SpawnEntry;

constexpr int HITS = 3;
constexpr int NUM_TO_SPAWN = 3;
constexpr std::size_t MOST_ENTRIES = 256;  // an entry's index must fit into ComponentState::variant

constexpr PieceData ONE(1);
constexpr SpawnEntry DEFAULT_ENTRIES[]{
    {"row_breaker,column_breaker,x_breaker", {}, "M80_icon_powerup"},
    {"rainbow", ONE, "M80_icon_rainbow"},
    {"path_gems", {}, "M80_icon_battery"},
    {"muffin", ONE, "M80_icon_chocolate"},
    {"butterfly", ONE, "M80_icon_rocket"},
    {"snail_shell", ONE, "M80_icon_snail_shell"},
    {"ice_cube", ONE, "M80_icon_ice_cube"},
    {"bee", ONE, "M80_icon_bee"},
    {"seed", ONE, "M80_icon_seed"},
    {"seed_fruit", ONE, "M80_icon_coffee"},
};
constexpr rt::Name EXPLOSION_FINAL[]{
    "m80_explode_smoke_grey",    "m80_explode_dust_brown",   "m80_explode_spark_orange",
    "m80_explode_sparks_trails", "m80_explode_sparks_stars", "m80_explode_fire_02",
    "m80_explode_smoke_red",     "m80_explode_fire_main",    "m80_explode_ember_stars",
    "m80_explode_flash_circle",  "m80_explode_flash_yellow"};

bool hasNumber(PieceData data) {
    return data.isText() || (data.given() && data.asInt() >= 0);
}

// The pieces that the level lists for this bomb; empty if it has no list.
std::span<const PieceData> spawnObjects(PieceData bomb, const AbstractBoard& board) {
    if (!hasNumber(bomb)) return {};
    const auto entries =
        board.level().extraData(GameObjectType::CHERRY_BOMB, bomb.asInt(), "objects")["objects"].items();
    return entries.first(std::min(entries.size(), MOST_ENTRIES));
}

// Null for an unknown type.
const GameObjectDef* pickType(std::string_view types, const Board& board) {
    for (int skipped = board.random().below(int(std::ranges::count(types, ',')) + 1); skipped > 0; --skipped)
        types.remove_prefix(types.find(',') + 1);
    const std::string_view type = types.substr(0, types.find(','));
    for (const GameObjectDef& definition : board.config().definitions())
        if (std::string_view(definition.type) == type) return &definition;
    return nullptr;
}

void throwEntry(const GameObject& bomb) {
    Board& board = bomb.board();
    const SpawnEntry entry = CherryBombObject::entryOnShow(bomb.look(), board);
    for (const GameObject* fruit : BoardUtils::findBareFruit(board, NUM_TO_SPAWN)) {
        const GameObjectDef* kind = pickType(entry.types, board);
        if (!kind) continue;
        const bool hasOwnColor =
            kind->type == GameObjectType::BEE || kind->type == GameObjectType::SEED_FRUIT;
        board.queueObjectSpawn({.type = kind->type,
                                .color = hasOwnColor ? Color::ANY : fruit->color(),
                                .cell = fruit->cell(),
                                .data = entry.data},
                               {Arrival::Launched, bomb.cell()});
    }
}

void tryToExplode(GameObject& bomb, double time) {
    if (std::exchange(bomb.exploded, true)) return;
    bomb.setAnimationOffset(time);
    ++bomb.explodeCount;
    bomb.doExplode();
    bomb.doViewExplode();
}

}  // namespace

SpawnEntry CherryBombObject::entryOnShow(const PieceLook& bomb, const AbstractBoard& board) {
    const std::span<const PieceData> entries = spawnObjects(bomb.data, board);
    if (entries.empty()) return DEFAULT_ENTRIES[bomb.variant % std::size(DEFAULT_ENTRIES)];
    const PieceData entry = entries[bomb.variant % entries.size()];
    return {entry["types"].asName(), entry["data"], entry["asset"].asName()};
}

bool CherryBombObject::throwsBlockers(const GameObject& bomb) {
    const rt::Name types = entryOnShow(bomb.look(), bomb.board()).types;
    return types == GameObjectType::MUFFIN || types == GameObjectType::SUGAR ||
           types == GameObjectType::CAGE_MOD;
}

void CherryBombObject::setData(GameObject& bomb, PieceData data) const {
    if (hasNumber(data)) bomb.explodeNum = HITS;
}

void CherryBombObject::doExplode(GameObject& bomb, rt::Name source) const {
    if (bomb.layerCount() > 0) return bomb.explodeComponents();
    bomb.explodeCount = bomb.explodeNum + 1;
    PieceClass::doExplode(bomb, source);
    throwEntry(bomb);
    for (const rt::Name preset : EXPLOSION_FINAL)
        bomb.board().show(bomb.animationOffset(), happened::Effect{preset, bomb.cell()});
}

void CherryBombObject::onExplode(GameObject& bomb, GameObject& source) const {
    if (bomb.isNearbyExplosion(source) && !bomb.hasModifier(ModifierType::CRYO_CHAMBER))
        tryToExplode(bomb, source.animationOffset());
    PieceClass::onExplode(bomb, source);
}

void CherryBombObject::hear(GameObject& bomb, Moment moment) const {
    if (moment == Moment::Swap) bomb.state.validSwap = hasNumber(bomb.data());
    if (moment != Moment::FinalizeMove || !std::exchange(bomb.state.validSwap, false)) return;
    const std::size_t entries = spawnObjects(bomb.data(), bomb.board()).size();
    bomb.state.variant =
        std::uint8_t((bomb.state.variant + 1) % (entries ? entries : std::size(DEFAULT_ENTRIES)));
    bomb.showChange();
}

}  // namespace game
