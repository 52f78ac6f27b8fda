#include "board/pieces/components/BreakerComponent.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/session/Board.h"

namespace game {

void BreakerComponent::applyBreakerToObject(BreakType shape, GameObject& piece, double start, Color color,
                                            std::span<const rt::Name> morphTypes) {
    using namespace ObjectBreakerUtil;
    const Wave wave{start, EXPLODE_DELAY_DURATION};
    // A rainbow clears the colour of the piece that set it off. If there is none, as in the bonus after a
    // win, it clears the colour that was rolled for the level's "random" pieces.
    if (!isMatchColor(color))
        color = piece.board().colors().getRandomColor(isRandom(color) ? color : Color::RANDOM);

    switch (shape) {
    case BreakType::COLUMN: return breakColumn(piece, 1, wave);
    case BreakType::ROW: return breakRow(piece, 1, wave);
    case BreakType::ROW_BREAKER_BOOST: return breakRow(piece, 1, {.start = 0.2});
    case BreakType::CROSS: return breakCross(piece, 1, wave);
    case BreakType::BIG_CROSS: return breakCross(piece, 3, wave);
    case BreakType::X: return breakX(piece, wave);
    case BreakType::SMALL_X: return breakXSmall(piece, wave);
    case BreakType::EIGHT_DIRECTION: return break8Direction(piece, wave);
    case BreakType::SMALL_BOMB: return breakDiamond(piece, 2, wave);
    case BreakType::BOMB: return breakDiamond(piece, 3, wave);
    case BreakType::BIG_BOMB: return breakDiamond(piece, 4, wave);
    case BreakType::BOMB_X: breakDiamond(piece, 4, wave); return break8Direction(piece, wave);
    case BreakType::BUTTERFLY: return butterflyEffectThenMorph(piece);
    case BreakType::RAINBOW: return breakTheSameColor(piece, color, morphTypes, start);
    case BreakType::MAGNET: return magnetizeTheSameColor(piece, color, morphTypes, start);
    case BreakType::DOUBLE_MAGNET: return magnetizeAllColors(piece, start);
    case BreakType::DOUBLE_RAINBOW:
    case BreakType::DOUBLE_RAINBOW_BOOST: return breakAllWithTime(piece);
    case BreakType::COLUMN_BREAKER_BOOST:
    case BreakType::SINGLE_BLOCK_BREAKER_BOOST:
    case BreakType::DEFAULT: return;
    }
}

void BreakerComponent::initializeFromData(GameObject& piece, const CreateData&) const {
    const ComponentSettings::Breaker& settings = piece.settings().breaker;
    ComponentState::Breaker& breaker = piece.state.breaker;
    breaker.shapes = {settings.shape};
    breaker.color = settings.color;
    breaker.morphTypes.clear();
    for (const rt::Name type : settings.morphTypes) breaker.morphTypes.push_back(type);
}

void BreakerComponent::explode(GameObject& piece, GameObject* source) const {
    if (!piece.hasLocation()) return;
    const ComponentState::Breaker& breaker = piece.state.breaker;
    const Color color = breaker.color == Color::ANY && source ? source->color() : breaker.color;
    const double start = ObjectBreakerUtil::hitTime(piece);
    for (const BreakType shape : breaker.shapes)
        applyBreakerToObject(shape, piece, start, color, breaker.morphTypes);
}

}  // namespace game
