// The vocabulary of the board: piece types, the layers they live on, and the level modes.
#pragma once
#include "data/Name.h"

#include <array>

namespace game {

namespace GameObjectType {

inline constexpr rt::Name MATCH_OBJECT = "match_object";
inline constexpr rt::Name ROW_BREAKER = "row_breaker";
inline constexpr rt::Name COLUMN_BREAKER = "column_breaker";
inline constexpr rt::Name GENERIC_LINE_BREAKER = "generic_linebreaker";
inline constexpr rt::Name RAINBOW = "rainbow";
inline constexpr rt::Name DOUBLE_RAINBOW = "rainbow_double";
inline constexpr rt::Name MAGNET = "magnet";
inline constexpr rt::Name ROCKET = "butterfly";
inline constexpr rt::Name BUTTERFLY = "butterfly";
inline constexpr rt::Name BISCUIT = "biscuit";
inline constexpr rt::Name BISCUIT_DIRT = "biscuit_dirt";
inline constexpr rt::Name GENERIC_BOMB_BREAKER = "generic_bomb_breaker";
inline constexpr rt::Name GENERIC_BOMB_BREAKER_GOAL = "generic_bomb_breaker_goal";
inline constexpr rt::Name BOMB_BREAKER = "bomb_breaker";
inline constexpr rt::Name GENERIC_X_BREAKER = "generic_x_breaker";
inline constexpr rt::Name GENERIC_X_BREAKER_GOAL = "generic_x_breaker_goal";
inline constexpr rt::Name X_BREAKER = "x_breaker";
inline constexpr rt::Name CLEARABLE = "clearable";
inline constexpr rt::Name INVISIBLE_BRICK = "invisible_brick";
inline constexpr rt::Name EMPTY = "empty";
inline constexpr rt::Name SUGAR = "sugar";
inline constexpr rt::Name COW = "cow";
inline constexpr rt::Name DIRT = "dirt";
inline constexpr rt::Name COLLECTIBLE_DIRT = "collectible_dirt";
inline constexpr rt::Name CREEP = "yogurt";
inline constexpr rt::Name CREEP_SPAWNER = "yogurt_cup";
inline constexpr rt::Name MUFFIN = "muffin";
inline constexpr rt::Name PORTAL_INLET = "portal_inlet";
inline constexpr rt::Name PORTAL_OUTLET = "portal_outlet";
inline constexpr rt::Name SPAWNER = "spawner";
inline constexpr rt::Name GREASE = "grease";
inline constexpr rt::Name COLOR_CHANGER = "color_changer";
inline constexpr rt::Name OBJECT_SPINNER = "object_spinner";
inline constexpr rt::Name PIECE_SWAPPER = "piece_swapper";
inline constexpr rt::Name BROWNIE_PLATE = "brownie_plate";
inline constexpr rt::Name DONUT = "donut";
inline constexpr rt::Name COLOR_PIE = "color_pie";
inline constexpr rt::Name COLOR_PIE_5 = "color_pie_5";
inline constexpr rt::Name ICE_CUBE = "ice_cube";
inline constexpr rt::Name FOUNTAIN = "fountain";
inline constexpr rt::Name FOUNTAIN_PATH_GEMS = "fountain_path_gems";
inline constexpr rt::Name FOUNTAIN_PATH_GEMS_TARGET = "fountain_path_gems_target";
inline constexpr rt::Name FOUNTAIN_HONEY = "fountain_honey";
inline constexpr rt::Name BUSH_BLOCKER = "bush_blocker";
inline constexpr rt::Name BEE = "bee";
inline constexpr rt::Name HONEY = "honey";
inline constexpr rt::Name HONEYCOMB = "honeycomb";
inline constexpr rt::Name CONVEYOR_BELT = "conveyor_belt";
inline constexpr rt::Name SPRING = "spring";
inline constexpr rt::Name SPRING_TARGET = "spring_target";
inline constexpr rt::Name COLLECT_TARGET = "target";
inline constexpr rt::Name OBSTRUCTION = "obstruction";
inline constexpr rt::Name MATCH_DOUBLER = "match_doubler";
inline constexpr rt::Name DRAGON_FRUIT = "dragon_fruit";
inline constexpr rt::Name THIN_WALL = "thin_wall";
inline constexpr rt::Name SPLASHER = "splasher";
inline constexpr rt::Name BLOOD_ORANGE_SLICE = "blood_orange_slice";
inline constexpr rt::Name BLOOD_ORANGE_RIND = "blood_orange_rind";
inline constexpr rt::Name PRIZE_BOX = "prize_box";
inline constexpr rt::Name PUMPKIN = "pumpkin";
inline constexpr rt::Name VINE_PATH = "vine_path";
inline constexpr rt::Name VINE = "vine";
inline constexpr rt::Name ROCKET_POP = "rocket_pop";
inline constexpr rt::Name ROCKET_POP_OTHER = "rocket_pop_other";
inline constexpr rt::Name POPSICLE = "popsicle";
inline constexpr rt::Name POPSICLE_OTHER = "popsicle_other";
inline constexpr rt::Name PEANUT = "peanut";
inline constexpr rt::Name PEANUT_BUTTER = "peanut_butter";
inline constexpr rt::Name SEED_FRUIT = "seed_fruit";
inline constexpr rt::Name SEED = "seed";
inline constexpr rt::Name SPINACH = "spinach";
inline constexpr rt::Name SPINACH_CANNON = "spinach_cannon";
inline constexpr rt::Name DISCO_SQUARE = "disco_square";
inline constexpr rt::Name CHOCOLATE_FOUNTAIN = "chocolate_fountain";
inline constexpr rt::Name CHOCOLATE_MODIFIER = "chocolate_modifier";
inline constexpr rt::Name CHERRY_BOMB = "cherry_bomb";
inline constexpr rt::Name SURPRISE_BOX = "surprise_box";
inline constexpr rt::Name SNAIL_SHELL = "snail_shell";
inline constexpr rt::Name SNAIL_SHELL_SPAWNER = "snail_shell_spawner";
inline constexpr rt::Name SNAIL_HEAD = "snail_head";
inline constexpr rt::Name SNAIL_BODY = "snail_body";
inline constexpr rt::Name SNAIL_TAIL = "snail_tail";
inline constexpr rt::Name SNAIL_BLOCKER = "snail_blocker";
inline constexpr rt::Name SNAIL_SPAWN_BLOCKER = "snail_spawn_blocker";
inline constexpr rt::Name TRANS_MACHINE = "trans_machine";
inline constexpr rt::Name TRANS_MACHINE_MOLECULE = "trans_machine_molecule";
inline constexpr rt::Name CAGE_MOD = "timelock";
inline constexpr rt::Name PATH_GEMS = "path_gems";
inline constexpr rt::Name PATH_CHARACTER = "path_character";
inline constexpr rt::Name PATH_CHASE = "path_chase";
inline constexpr rt::Name PATH_END = "path_end";
inline constexpr rt::Name EXTINGUISHER = "extinguisher";
inline constexpr rt::Name FIRE = "fire";
inline constexpr rt::Name CONTROLLABLE_TILE = "controllable_tile";
inline constexpr rt::Name BOSS_OBSTACLE = "boss_obstacle";
inline constexpr rt::Name SHIELD = "shield";
inline constexpr rt::Name SKIDDER = "skidder";
inline constexpr rt::Name SKIDDER_HEAD = "skidder_head";
inline constexpr rt::Name SKIDDER_HEAD_SIDEWAYS = "skidder_head_sideways";
inline constexpr rt::Name DEFAULT = "default";
inline constexpr rt::Name CRACKER = "cracker";
inline constexpr rt::Name COLLECTABLE_VESSA = "collectable_vessa";
inline constexpr rt::Name CAPSULE = "capsule";
inline constexpr rt::Name CRYO_CHAMBER = "cryo_chamber";

inline constexpr std::array MODIFIERS{CAGE_MOD, SPINACH, CHOCOLATE_MODIFIER, CRYO_CHAMBER};

// Layer 0 is drawn lowest. Each layer holds at most one object in a cell.
inline constexpr int NUM_OF_LAYER = 20;
inline constexpr int TUTORIAL_HIGHLIGHT_LAYER_ID = 13;
inline constexpr int DEFAULT_OBJECT_LAYER_ID = 14;
inline constexpr int MASK_LAYER_ID = 15;

// The layers whose objects are moved by belts, spinners and swappers. All others stay in their cell.
inline constexpr std::array LAYERS_TO_MOVE{4, 6, 8, 9, 10, 11, 12, 14, 17};

struct LayerOfType {
    rt::Name type;
    int layer;
};
inline constexpr LayerOfType LAYERS[]{
    {DISCO_SQUARE, 1},
    {CONVEYOR_BELT, 2},
    {PATH_CHASE, 2},
    {OBJECT_SPINNER, 2},
    {SPRING, 2},
    {SPRING_TARGET, 3},
    {PIECE_SWAPPER, 3},
    {"conveyor_beltwrap_start", 3},
    {"path_chasewrap_start", 3},
    {COLLECT_TARGET, 4},
    {SKIDDER, 4},
    {MATCH_DOUBLER, 6},
    {"conveyor", 6},
    {OBSTRUCTION, 8},
    {CONTROLLABLE_TILE, 8},
    {BOSS_OBSTACLE, 9},
    {SHIELD, 9},
    {CLEARABLE, 10},
    {BISCUIT, 10},
    {COLOR_CHANGER, 11},
    {HONEY, 12},
    {PEANUT_BUTTER, 12},
    {BUSH_BLOCKER, 15},
    {SNAIL_SHELL_SPAWNER, 15},
    {PORTAL_INLET, 16},
    {PORTAL_OUTLET, 16},
    {THIN_WALL, 17},
    {VINE, 17},
    {VINE_PATH, 17},
    {SPAWNER, 18},
    {"collector", 18},
    {SNAIL_BLOCKER, 19},
    {"molecule", 19},
};

constexpr int getLayerIdFromType(rt::Name type) {
    for (const LayerOfType& entry : LAYERS)
        if (entry.type == type) return entry.layer;
    return DEFAULT_OBJECT_LAYER_ID;
}

}  // namespace GameObjectType

// The layers that the rules look at all the time.
namespace Layer {
inline constexpr int TARGETS = GameObjectType::getLayerIdFromType(GameObjectType::COLLECT_TARGET);
inline constexpr int DOUBLERS = GameObjectType::getLayerIdFromType(GameObjectType::MATCH_DOUBLER);
inline constexpr int OBSTRUCTIONS = GameObjectType::getLayerIdFromType(GameObjectType::OBSTRUCTION);
inline constexpr int PIECES = GameObjectType::DEFAULT_OBJECT_LAYER_ID;
inline constexpr int PORTALS = GameObjectType::getLayerIdFromType(GameObjectType::PORTAL_INLET);
inline constexpr int WALLS = GameObjectType::getLayerIdFromType(GameObjectType::THIN_WALL);
inline constexpr int SPAWNERS = GameObjectType::getLayerIdFromType(GameObjectType::SPAWNER);
}  // namespace Layer

// The source of a hit is the type of a piece, or one of these.
namespace ExplodeSource {
inline constexpr rt::Name SCATTER = "scatter";
inline constexpr rt::Name SINGLE_BLOCK_BREAKER = "SingleBlockBreaker";
inline constexpr rt::Name SNAIL_MOVEMENT = "snail_movement";
inline constexpr rt::Name PROXIMITY_EXPLODE = "proximityExplode";
}  // namespace ExplodeSource

namespace ObjectiveType {
inline constexpr rt::Name ORDER_FULFILLMENT = "order_fulfillment";
inline constexpr rt::Name CLEAR_TILES = "clear_tiles";
inline constexpr rt::Name COLLECT_TARGET = "collect_target";
inline constexpr rt::Name DIG = "dig";
inline constexpr rt::Name PATH = "path";
inline constexpr rt::Name BOSS_BATTLE = "boss_battle";
inline constexpr rt::Name KITCHEN_FIRE = "kitchen_fire";
inline constexpr rt::Name KRZD = "krzd";
inline constexpr rt::Name UNLIMITED_BOOSTER = "unlimited_booster";

inline constexpr rt::Name ALL[] = {ORDER_FULFILLMENT, CLEAR_TILES, COLLECT_TARGET,   DIG, PATH, BOSS_BATTLE,
                                   KITCHEN_FIRE,      KRZD,        UNLIMITED_BOOSTER};
}  // namespace ObjectiveType

}  // namespace game
