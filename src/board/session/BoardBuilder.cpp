#include "board/session/BoardBuilder.h"

#include "board/definitions/LevelDef.h"
#include "board/session/Board.h"

namespace game::BoardBuilder {
namespace {

void buildRequirements(Board& board) {
    const RoundOptions& options = board.options();
    board.goals = board.level().goals;
    board.limit = board.level().limit;
    const auto moves = std::ranges::find(board.limit, LevelRequirementDef::MOVE, &LevelRequirementDef::type);
    if (moves != board.limit.end()) moves->value += options.extraMoves;

    for (auto* requirements : {&board.goals, &board.limit})
        for (LevelRequirementDef& requirement : *requirements)
            if (requirement.type == LevelRequirementDef::MOVE && options.movesToReduce > 0)
                requirement.value = std::max(requirement.value - options.movesToReduce, 1);

    for (LevelRequirementDef& goal : board.goals) {
        goal.data.start_value = goal.data.current_value = goal.value;
        if (!isRandom(goal.color) || options.editor) continue;
        goal.color = board.colors().getRandomColor(goal.color);
        goal.target = board.config().definitionForTypeAndColor(goal.object_type, goal.color);
    }
}

rt::Value recordOf(const GameObject& object) {
    rt::Value record = rt::Value::object({
        {"id", object.definition().id.text()},
        {"type", object.type().text()},
        {"color", nameOf(object.color())},
    });
    if (object.hasModifier())
        record.set("modifierType", object.getModifierType().text())
            .set("modifierData", object.modifier.data.toValue());
    const PieceData data = object.data();
    if (data.isText() || data.isNumber() || !data.items().empty()) record.set("data", data.toValue());
    return record;
}

}  // namespace

void build(Board& board) {
    buildRequirements(board);
    for (const CreateData& piece : board.level().placed) board.addObject(board.factory().createModel(piece));
}

void save(const Board& board, LevelDef& level) {
    level.object_db.clear();
    for (int layer = 0; layer < GameObjectType::NUM_OF_LAYER; ++layer) {
        LevelLayer& cells = layer == Layer::PIECES ? level.objects : level.layers[layer];
        cells.clear();
        for (const GameObject* object : board.objectsByColumn(layer))
            cells.push_back(
                {object->cell().x, object->cell().y, level.getObjectIndexInDB(recordOf(*object))});
    }
}

rt::Value toJSONObject(const Board& board) {
    rt::Value objects = rt::Value::array();
    for (const GameObject* piece : board.objects()) {
        objects.add(rt::Value::object({
            {"type", piece->type().text()},
            {"xGrid", piece->cell().x},
            {"yGrid", piece->cell().y},
            {"color", nameOf(piece->color())},
        }));
    }
    return rt::Value::object({{"objects", objects}});
}

void fromJSONObject(Board& board, const rt::Value& data) {
    board.clear();
    for (const rt::Value& record : data["objects"].elements()) {
        const CreateData piece{
            .type = rt::Name::of(record["type"].text()),
            .color = colorNamed(record["color"].text()),
            .cell = {record["xGrid"].toInt(), record["yGrid"].toInt()},
        };
        if (board.contains(piece.cell)) board.addObject(board.factory().createModel(piece));
    }
}

}  // namespace game::BoardBuilder
