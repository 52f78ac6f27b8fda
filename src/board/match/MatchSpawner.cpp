#include "board/match/MatchSpawner.h"

#include "board/model/GameObjectUtil.h"
#include "board/pieces/components/MoleculeComponent.h"
#include "board/session/Board.h"

namespace game::MatchSpawner {
namespace {

using namespace GameObjectType;
using enum MatchType;

struct Earned {
    MatchType match;
    rt::Name type;
    rt::Name sound;
};

// A line of four earns the breaker that goes across it.
constexpr Earned REWARDS[]{
    {MATCH_4_SQUARE, ROCKET, "hm_sfx_create_rocket"},
    {MATCH_4_COLUMN, ROW_BREAKER, "hm_sfx_create_row_column"},
    {MATCH_4_ROW, COLUMN_BREAKER, "hm_sfx_create_row_column"},
    {MATCH_5, RAINBOW, "hm_sfx_create_rainbow"},
    {MATCH_6_7, RAINBOW, "hm_sfx_create_rainbow"},
    {MATCH_L, BOMB_BREAKER, "hm_sfx_create_bomb"},
    {MATCH_T, X_BREAKER, "hm_sfx_create_x"},
};
constexpr Earned MAGNET_REWARD{MATCH_6_7, MAGNET, "hm_sfx_create_magnet"};

const Earned* rewardFor(MatchType type, const BoardFeatures& features) {
    if (type == MATCH_6_7 && features.magnetOn) return &MAGNET_REWARD;
    const Earned* reward = std::ranges::find(REWARDS, type, &Earned::match);
    return reward == std::end(REWARDS) ? nullptr : reward;
}

enum class ColorFrom { Nothing, Match, Carrier };

struct Armament {
    MatchType combination;
    rt::Name marker;
    BreakType shape;
    ColorFrom color = ColorFrom::Nothing;
    std::span<const rt::Name> morphTypes = {};
};

constexpr rt::Name LINES[]{ROW_BREAKER, COLUMN_BREAKER};
constexpr rt::Name ROCKETS[]{ROCKET};
constexpr rt::Name BOMBS[]{BOMB_BREAKER};
constexpr rt::Name GENERIC_BOMBS[]{GENERIC_BOMB_BREAKER};
constexpr rt::Name GENERIC_XS[]{GENERIC_X_BREAKER};

constexpr Armament rocketCarrying(MatchType combination) {
    return {combination, nameOf(combination), BreakType::BUTTERFLY, ColorFrom::Match};
}

constexpr Armament ARMAMENTS[]{
    rocketCarrying(MATCH_ROCKET_ROCKET),
    rocketCarrying(MATCH_ROCKET_COLUMNBREAKER),
    rocketCarrying(MATCH_ROCKET_ROWBREAKER),
    rocketCarrying(MATCH_ROCKET_BOMBBREAKER),
    rocketCarrying(MATCH_ROCKET_XBREAKER),
    {MATCH_ROCKET_RAINBOW, RAINBOW, BreakType::RAINBOW, ColorFrom::Carrier, ROCKETS},
    {MATCH_MAGNET, MAGNET, BreakType::MAGNET, ColorFrom::Match},
    {MATCH_MAGNET_LINEBREAKER, MAGNET, BreakType::MAGNET, ColorFrom::Match, LINES},
    {MATCH_MAGNET_BOMB, MAGNET, BreakType::MAGNET, ColorFrom::Match, GENERIC_BOMBS},
    {MATCH_MAGNET_X, MAGNET, BreakType::MAGNET, ColorFrom::Match, GENERIC_XS},
    {MATCH_MAGNET_MAGNET, {}, BreakType::DOUBLE_MAGNET},
    {MATCH_MAGNET_RAINBOW, {}, BreakType::DOUBLE_MAGNET},
    {MATCH_RAINBOW, RAINBOW, BreakType::RAINBOW, ColorFrom::Match},
    {MATCH_RAINBOW_RAINBOW, RAINBOW, BreakType::DOUBLE_RAINBOW},
    {MATCH_RAINBOW_DOUBLE, RAINBOW, BreakType::DOUBLE_RAINBOW_BOOST},
    {MATCH_RAINBOW_LINEBREAKER, RAINBOW, BreakType::RAINBOW, ColorFrom::Match, LINES},
    {MATCH_RAINBOW_BOMB, RAINBOW, BreakType::RAINBOW, ColorFrom::Match, BOMBS},
    {MATCH_RAINBOW_X, RAINBOW, BreakType::RAINBOW, ColorFrom::Match, GENERIC_XS},
    {MATCH_LINEBREAKER_LINEBREAKER, {}, BreakType::CROSS},
    {MATCH_LINEBREAKER_BOMB, {}, BreakType::BIG_CROSS},
    {MATCH_BOMB_BOMB, {}, BreakType::BIG_BOMB},
    {MATCH_BOMB_X, {}, BreakType::BOMB_X},
    {MATCH_LINEBREAKER_X, {}, BreakType::EIGHT_DIRECTION},
    {MATCH_X_X, {}, BreakType::EIGHT_DIRECTION},
};

Color getMatchColor(const MatchCombo& match) {
    for (const GameObject* piece : match.matches) {
        const bool givesColor =
            GameObjectUtil::isMatchObject(*piece) || GameObjectUtil::isColoredFruit(*piece);
        if (givesColor && piece->color() != Color::ANY) return piece->color();
    }
    return Color::ANY;
}

Color colorOf(const Armament& armament, const MatchCombo& match) {
    if (armament.color == ColorFrom::Match) return getMatchColor(match);
    return armament.color == ColorFrom::Carrier ? match.matchPiece->color() : Color::ANY;
}

}  // namespace

GameObject* spawnFromMatch(const MatchCombo& match) {
    const GameObject* origin = match.matchPiece;
    if (!origin || origin->obstacle()) return nullptr;
    Board& board = origin->board();
    const Earned* reward = rewardFor(match.type, board.config().features());
    if (!reward) return nullptr;

    board.show(0, happened::Sound{reward->sound});
    const Color color = reward->type == RAINBOW ? Color::ANY : origin->color();
    GameObject& special =
        board.factory().createModel({.type = reward->type, .color = color, .cell = origin->cell()});
    board.bus().send(&BoardListener::onCreateMatchBonusFromMove, special, match);
    MoleculeComponent::handOver(*match.matchPiece, special);
    return &special;
}

void applyBreakerFromMatch(const MatchCombo& match) {
    const Armament* armament = std::ranges::find(ARMAMENTS, match.type, &Armament::combination);
    if (armament == std::end(ARMAMENTS)) return;
    GameObject& carrier = *match.matchPiece;
    if (!armament->marker.empty()) GameObjectComponentFactory::addMorphToObject(carrier, armament->marker);
    GameObjectComponentFactory::addBreakerToObject(carrier, armament->shape, colorOf(*armament, match),
                                                   armament->morphTypes);
}

}  // namespace game::MatchSpawner
