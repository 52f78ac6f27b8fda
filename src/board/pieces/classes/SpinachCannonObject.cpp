#include "board/pieces/classes/SpinachCannonObject.h"

#include "board/model/BoardUtils.h"
#include "board/pieces/modifiers/Modifiers.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr double FLIGHT_SECONDS = 0.8;

// In the order of SpinachModifier::POWERUPS.
constexpr rt::Name POWERUP_KEYS[]{"spawn_rainbow", "spawn_bomb", "spawn_x_breaker", "spawn_row_breaker",
                                  "spawn_col_breaker"};
constexpr std::uint8_t LINE_BREAKERS = 0b11000;

struct Settings {
    int turnsToFire = 3;
    int splatsPerShot = 1;
    std::uint8_t powerUps = LINE_BREAKERS;
};

Settings settingsOf(const GameObject& cannon) {
    if (!cannon.data().given()) return {};
    const PieceData record = cannon.board().level().extraData(cannon.type(), cannon.data().asInt());
    if (!record.given()) return {};
    std::uint8_t powerUps = 0;
    for (std::size_t i = 0; i < std::size(POWERUP_KEYS); ++i)
        powerUps |= record[POWERUP_KEYS[i]].asBool() << i;
    return {record["turns_to_shoot"].asInt(), record["splats_per_shot"].asInt(),
            powerUps ? powerUps : LINE_BREAKERS};
}

void setTurnCount(GameObject& cannon, int turns) {
    cannon.state.turnCount = turns;
    cannon.state.variant = turns == 1;
}

void launch(const GameObject& cannon, const Settings& settings) {
    Board& board = cannon.board();
    for (GameObject* fruit : BoardUtils::findBareFruit(board, settings.splatsPerShot)) {
        fruit->setModifier(ModifierType::SPINACH);
        fruit->modifier.powerups = settings.powerUps;
        fruit->showChange();
        board.show(0, happened::Flight{happened::Flight::Leaf, cannon.id(), cannon.cell(), fruit->id(),
                                       fruit->cell(), fruit->color(), FLIGHT_SECONDS});
    }
}

void onMoveComplete(GameObject& cannon) {
    const bool wasRocking = cannon.state.variant;
    setTurnCount(cannon, cannon.state.turnCount - 1);
    if (cannon.state.turnCount == 0) {
        const Settings settings = settingsOf(cannon);
        setTurnCount(cannon, settings.turnsToFire);
        launch(cannon, settings);
    }
    if (wasRocking || cannon.state.variant) cannon.showChange();
}

}  // namespace

void SpinachCannonObject::create(GameObject& cannon, const CreateData&) const {
    setTurnCount(cannon, Settings().turnsToFire);
}

void SpinachCannonObject::setData(GameObject& cannon, PieceData) const {
    setTurnCount(cannon, settingsOf(cannon).turnsToFire);
}

void SpinachCannonObject::hear(GameObject& cannon, Moment moment) const {
    if (moment == Moment::ReduceCompleteLowerPriority) onMoveComplete(cannon);
}

}  // namespace game
