#include "ui/boardview/sprites/GameSpriteMap.h"

#include "data/Log.h"
#include "ui/boardview/sprites/AnimatedSprites.h"
#include "ui/boardview/sprites/CountingSprites.h"
#include "ui/boardview/sprites/PieceSprites.h"
#include "ui/boardview/sprites/SpanningSprites.h"
#include "ui/boardview/sprites/TransMachineSprite.h"
#include "ui/boardview/sprites/components/SmallComponents.h"

namespace game::GameSpriteMap {
namespace {

constexpr rt::Logger LOG = rt::getLogger("GameSpriteMap");

template <class Sprite> rt::Ref<GameSprite> make(const PieceLook& piece, const Board& board) {
    return rt::make<Sprite>(piece, board);
}

struct Entry {
    rt::Name name;
    SpriteClass spriteClass;
};

constexpr Entry BY_NAME[] = {
    {"ButterflySprite", make<ButterflySprite>},
    {"MatchDoublerSprite", make<MatchDoublerSprite>},
    {"SpawnerSprite", make<SpawnerSprite>},
    {"CollectTargetSprite", make<CollectTargetSprite>},
    {"RocketPopSprite", make<RocketPopSprite>},
    {"ControllableSprite", make<ControllableSprite>},
    {"AppearSprite", make<AppearSprite>},
    {"TweenImageAlphaSprite", make<TweenImageAlphaSprite>},
    {"TweenImageFloatingSprite", make<TweenImageFloatingSprite>},
    {"KRZDSprite", make<KRZDSprite>},
    {"BatterySpawnerSprite", make<BatterySpawnerSprite>},
};

constexpr Entry BY_TYPE[] = {
    {GameObjectType::DOUBLE_RAINBOW, make<DoubleRainbowBoostSprite>},
    {GameObjectType::PIECE_SWAPPER, make<PieceSwapperSprite>},
    {GameObjectType::TRANS_MACHINE, make<TransMachineSprite>},
    {GameObjectType::SPLASHER, make<SplasherSprite>},
    {GameObjectType::CHERRY_BOMB, make<CherryBombSprite>},
    {GameObjectType::SNAIL_SHELL, make<SnailShellSprite>},
    {GameObjectType::SNAIL_SHELL_SPAWNER, make<SnailShellSpawnerSprite>},
    {GameObjectType::PORTAL_INLET, make<PortalSprite>},
    {GameObjectType::PORTAL_OUTLET, make<PortalSprite>},
    {GameObjectType::COLOR_CHANGER, make<ColorChangerSprite>},
    {GameObjectType::PUMPKIN, make<PumpkinSprite>},
    {GameObjectType::DISCO_SQUARE, make<DiscoSquareSprite>},
    {GameObjectType::SPINACH_CANNON, make<SpinachCannonSprite>},
    {GameObjectType::SPRING, make<SpringSprite>},
    {GameObjectType::SPRING_TARGET, make<SpringTargetSprite>},
    {GameObjectType::PATH_CHARACTER, make<PathCharacterSprite>},
    {GameObjectType::DONUT, make<DonutSprite>},
    {GameObjectType::BROWNIE_PLATE, make<BrowniePlateSprite>},
    {GameObjectType::COLOR_PIE, make<ColorPieSprite>},
    {GameObjectType::COLOR_PIE_5, make<ColorPieSprite>},
    {GameObjectType::OBJECT_SPINNER, make<ObjectSpinnerSprite>},
    {GameObjectType::THIN_WALL, make<ThinWallSprite>},
    {GameObjectType::VINE, make<VineSprite>},
    {GameObjectType::VINE_PATH, make<VineSprite>},
    {GameObjectType::CONVEYOR_BELT, make<DirectionalGameObjectSprite>},
    {GameObjectType::PATH_CHASE, make<DirectionalGameObjectSprite>},
    {"conveyor_belt_wrap_start", make<WrapSprite>},
    {"conveyor_belt_wrap_end", make<WrapSprite>},
    {"path_chase_wrap_start", make<WrapSprite>},
    {"path_chase_wrap_end", make<WrapSprite>},
    {GameObjectType::SNAIL_HEAD, make<SnailHeadSprite>},
    {GameObjectType::SNAIL_BODY, make<SnailBodySprite>},
    {GameObjectType::SNAIL_TAIL, make<SnailBodySprite>},
};

SpriteClass find(std::span<const Entry> table, rt::Name name) {
    const auto found = std::ranges::find(table, name, &Entry::name);
    return found == table.end() ? nullptr : found->spriteClass;
}

SpriteClass spriteClassOf(const GameObjectDef& definition) {
    if (const SpriteClass own = find(BY_TYPE, definition.type)) return own;
    const rt::Name name = SpriteClassComponent::className(definition);
    if (const SpriteClass named = getSpriteClassByName(name)) return named;
    if (!name.empty())
        LOG.warn("%s names the sprite class %s, which does not exist", definition.id.text(), name.text());
    return definition.isPowerup ? make<SpecialSprite> : make<MatchSprite>;
}

}  // namespace

SpriteClass getSpriteClassByName(rt::Name name) {
    return find(BY_NAME, name);
}

rt::Ref<GameSprite> createSprite(const PieceLook& piece, const Board& board) {
    auto sprite = spriteClassOf(*piece.definition)(piece, board);
    if (piece.has(ComponentType::SPRITE_CLASS)) SpriteClassComponent::initView(*sprite);
    if (piece.hasToken) sprite->addTokenToSprite("token_" + seasonalSkin());
    return sprite;
}

}  // namespace game::GameSpriteMap
