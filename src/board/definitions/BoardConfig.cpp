#include "board/definitions/BoardConfig.h"

#include "data/Value.h"

#include <charconv>

namespace game {
namespace {

int pointsOrDefault(PieceData table, PieceData entry) {
    return entry.asInt() != 0 ? entry.asInt() : table["default"].asInt();
}

}  // namespace

void GameBoardConfigVO::load(PieceData document) {
    for (int type = 1; type < MODIFIER_TYPE_COUNT; ++type)
        object_score[type] = document["object_score"][nameOf(ModifierType(type))].asInt();
    const PieceData matches = document["match_score"];
    for (std::size_t type = 0; type < match_score.size(); ++type)
        match_score[type] = pointsOrDefault(matches, matches[MATCH_TYPE_NAMES[type]]);
    customer_score_bonus = document["customer_score_bonus"];
}

int GameBoardConfigVO::customerBonus(int movesToComplete) const {
    char digits[16];
    const std::string_view key(digits, std::to_chars(digits, std::end(digits), movesToComplete).ptr);
    for (const PieceData& entry : customer_score_bonus.items())
        if (std::string_view(entry.key()) == key) return pointsOrDefault(customer_score_bonus, entry);
    return pointsOrDefault(customer_score_bonus, {});
}

BoardConfig::BoardConfig(const rt::Value& gameObjectConfig, const rt::Value& gameBoardConfig,
                         BoardFeatures features)
    : _features(features) {
    _scores.load(_store.keep(gameBoardConfig));
    for (const PieceData& entry : _store.keep(gameObjectConfig["definitions"]).items()) {
        try {
            _definitions.emplace_back().load(entry.key(), entry);
        } catch (const rt::LoadError& error) {
            throw rt::LoadError(std::string("GameObjectConfig, \"") + entry.key().text() +
                                "\": " + error.what());
        }
    }
    for (const GameObjectDef& definition : _definitions) _byId[definition.id] = &definition;
    linkColors();
}

void BoardConfig::linkColors() {
    for (GameObjectDef& each : _definitions) {
        if (!each.isColored) {
            each.inColor.fill(&each);
            _byType[each.id] = &each;
            continue;
        }
        _byType.emplace(each.type, &each);
        each.inColor[int(Color::NONE)] = definition(each.type);
        for (int color = 1; color < COLOR_COUNT; ++color) {
            const std::string_view suffix = nameOf(std::min(Color(color), Color::RANDOM));
            each.inColor[color] =
                definition(rt::Name::of(std::string(each.type) + "_" + std::string(suffix)));
        }
    }
}

const GameObjectDef* BoardConfig::definition(rt::Name id) const {
    const auto found = _byId.find(id);
    return found == _byId.end() ? nullptr : found->second;
}

const GameObjectDef* BoardConfig::anyDefinitionOf(rt::Name type) const {
    const auto found = _byType.find(type);
    return found == _byType.end() ? nullptr : found->second;
}

const GameObjectDef* BoardConfig::definitionForTypeAndColor(rt::Name type, Color color) const {
    const GameObjectDef* ofType = anyDefinitionOf(type);
    return ofType ? ofType->inColor[std::size_t(color)] : nullptr;
}

int BoardConfig::targetSkin(rt::Name mode, rt::Name character) const {
    const GameObjectDef* target = anyDefinitionOf(GameObjectType::COLLECT_TARGET);
    if (mode != ObjectiveType::COLLECT_TARGET || !target) return 0;
    const PieceData drawings = target->textures[GameObjectDef::GOAL_TEX];
    return drawings.isRecord() && drawings[character].given() ? 1 : 0;
}

}  // namespace game
